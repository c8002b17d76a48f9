/*
 * Runs a cycle of In, Wait, Out and Wait again from one OnFrame, whose hooks the subclasses fill
 * in. In a moving state the frame has the subclass step its value, then apply it, then say whether
 * it has arrived, which leads to the next state. The number and position tweeners also extend
 * Reset, which the base calls on enabling and at the end of a run.
 */
#include "game/foundation/runtime/tweeners/ZRBaseTweener.h"

#include "engine/data/Fields.h"

void ZRBaseTweener::Describe(Fields<ZRBaseTweener>& f) {
    f.Base<Component>();
    FIELD(m_id);
    FIELD(m_speed);
    FIELD(m_waitTime);
    FIELD(m_playOnAwake);
    FIELD(m_looping);
    OPERATION(StartTweening);
    OPERATION(StopTweening);
}

void ZRBaseTweener::Enter(State state, State previous) {
    m_currentState = state;
    m_previousState = previous;
    if (state == State::Wait || state == State::None) m_currentWaitTime = 0;
}

void ZRBaseTweener::BeginRun() {
    m_isTweening = true;
    Enter(State::In, State::Wait);
}

// A reversed start skips Reset, so the movement sets out from where the value stands.
void ZRBaseTweener::StartTweening() {
    if (!m_reverse) Reset();
    BeginRun();
}

void ZRBaseTweener::Reset() {
    m_isTweening = false;
    Enter(State::None, State::None);
}

// m_previousState tells the two waits apart: one that came from In leads to Out, one from Out
// leads to In. The moving states are entered with Wait as their previous state, so they fall
// through to a new wait.
void ZRBaseTweener::TransitionToNextStage() {
    if (m_previousState == State::Out) return Enter(State::In, State::Wait);
    if (m_previousState == State::In) return Enter(State::Out, State::Wait);
    Enter(State::Wait, m_currentState);
}

// Together with SetLooping this keeps the two flags from both being set.
void ZRBaseTweener::SetReverse(bool reverse) {
    if (!reverse || !m_looping) m_reverse = reverse;
}

void ZRBaseTweener::SetLooping(bool looping) {
    if (looping) m_reverse = false;
    m_looping = looping;
}

void ZRBaseTweener::OnEnabled() {
    Reset();
    if (m_playOnAwake) BeginRun();
}

void ZRBaseTweener::OnFrame(float dt) {
    switch (m_currentState) {
    case State::None: return;
    case State::In: ExecuteStateIn(dt); break;
    case State::Wait:
        m_currentWaitTime += dt;
        if (m_currentWaitTime >= m_waitTime) TransitionToNextStage();
        return;
    case State::Out:
        if (!m_looping) {
            Reset();
            m_reverse = m_isTweening = false;
        }
        ExecuteStateOut(dt);
        break;
    case State::Count: break;
    }
    ApplyValue();
    if (ReachedValue()) TransitionToNextStage();
}

void ZRBaseFromToValueTweener::Describe(Fields<ZRBaseFromToValueTweener>& f) {
    f.Base<ZRBaseTweener>();
    FIELD(m_fromValue);
    FIELD(m_toValue);
    FIELD(m_transformList);
}

void ZRBaseFromToValueTweener::Reset() {
    ZRBaseTweener::Reset();
    m_currentValue = m_fromValue;
}

bool ZRBaseFromToValueTweener::ReachedValue() const {
    // The sign makes one test serve both ways: from 1 to 0 Direction is -1, and a value of -0.02
    // gives 0.02, so it has arrived.
    if (m_currentState == State::In) return (m_currentValue - m_toValue) * Direction() >= 0;
    return m_currentState == State::Out && (m_currentValue - m_fromValue) * Direction() <= 0;
}

void ZRPositionTweener::Describe(Fields<ZRPositionTweener>& f) {
    f.Base<ZRBaseTweener>();
    FIELD(m_fromPosition);
    FIELD(m_fromOrigin);
    FIELD(m_toPosition);
    FIELD(m_smoothTween);
    FIELD(m_transform);
    FIELD(m_accelerationAmount);
    FIELD(m_smoothTime);
}

void ZRPositionTweener::OnEnabled() {
    // Position and speed are saved before the base call, since that runs Reset, which writes them
    // back to the object and to m_speed.
    m_originalPosition = Moved().LocalPosition();
    m_originalSpeed = m_speed;
    ZRBaseTweener::OnEnabled();
    if (m_fromOrigin) m_fromPosition = m_originalPosition;
}

void ZRPositionTweener::StartTweening() {
    ZRBaseTweener::StartTweening();
    if (!m_reverse) m_currentPosition = m_fromPosition;
    m_speed = m_originalSpeed;
}

void ZRPositionTweener::Reset() {
    ZRBaseTweener::Reset();
    Moved().SetLocalPosition(m_originalPosition);
    velocity = {};
    m_speed = m_originalSpeed;
}

void ZRPositionTweener::ApplyValue() { Moved().SetLocalPosition(m_currentPosition); }

void ZRPositionTweener::ExecuteStateIn(float dt) { MoveTowards(InTarget(), m_smoothTween != m_reverse, dt); }

void ZRPositionTweener::ExecuteStateOut(float dt) { MoveTowards(OutTarget(), true, dt); }

void ZRPositionTweener::MoveTowards(Vec3 target, bool smoothly, float dt) {
    // Grows by the frame, not by time: a speed of 2 and a factor of 1.5 give 3, then 4.5. Reset
    // and StartTweening restore the original.
    if (m_accelerationAmount != 0) m_speed = Math::Clamp(m_speed * m_accelerationAmount, 0.f, Math::kNoSpeedLimit);
    m_currentPosition = smoothly ? Math::SmoothDamp(m_currentPosition, target, velocity, m_smoothTime, dt, m_speed)
                                 : Math::MoveTowards(m_currentPosition, target, m_speed * dt);
}

bool ZRPositionTweener::ReachedValue() const {
    // Smoothing creeps up on its target, so an exact comparison might never hold.
    constexpr float kCloseEnough = 0.001f;
    if (m_currentState != State::In && m_currentState != State::Out) return false;
    return glm::distance(m_currentPosition, m_currentState == State::In ? InTarget() : OutTarget()) <= kCloseEnough;
}
