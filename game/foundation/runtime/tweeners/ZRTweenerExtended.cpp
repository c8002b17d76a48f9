/*
 * Advances a progress through delay, run and loop, and passes it to ApplyValue. Each frame Update
 * either counts down the delay or calls InternalUpdate, which steps the value, deals with an end,
 * sets off triggers and applies the result. A tweener synched with another skips all this and only
 * applies its leader's progress. Init has to run before anything is applied, so the entry points
 * call it if it has not run yet.
 */
#include "game/foundation/runtime/tweeners/ZRTweenerExtended.h"

#include <cmath>
#include <utility>

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/RealTime.h"

void ZRTweenerExtended::Describe(Fields<ZRTweenerExtended>& f) {
    f.Base<Component>();
    FIELD(startType);
    FIELD(duration);
    FIELD(loop);
    FIELD(loopDelay);
    FIELD(useRealtime);
    FIELD(delay);
    FIELD(deltaCap);
    FIELD(m_triggerSFX);
    FIELD(m_triggerPFX);
    FIELD(syncWith);
    OPERATION(Play);
    OPERATION(Skip);
    OPERATION(Reset);
    OPERATION(RestartWithDelay);
}

float ZRTweenerExtended::DeltaTime() const { return useRealtime ? RealTime::deltaTime() : Time::Delta(); }

double ZRTweenerExtended::CurrentTime() const { return useRealtime ? RealTime::time() : Time::Now(); }

const ZRTweenerExtended& ZRTweenerExtended::Leader() const {
    constexpr int kLongestChain = 32;  // a longer one is a circle in a scene file
    const ZRTweenerExtended* leader = this;
    for (int i = 0; i < kLongestChain && leader->m_synchedWithOther && leader->syncWith; ++i) leader = leader->syncWith;
    return *leader;
}

// One that shows another's progress does so at every call, and nothing else.
bool ZRTweenerExtended::OnlyFollows() {
    if (!m_isInitialised) Init();
    if (m_synchedWithOther) ApplyValue();
    return m_synchedWithOther;
}

void ZRTweenerExtended::Init() {
    m_isInitialised = true;
    // The list points into the two trigger vectors, so Init must run again after either changes
    // size. Clearing first keeps a second Init from entering a trigger twice.
    m_triggers_combined.clear();
    for (ZRTweenerTrigger& trigger : m_triggerPFX) m_triggers_combined.push_back(&trigger);
    for (ZRTweenerTrigger& trigger : m_triggerSFX) m_triggers_combined.push_back(&trigger);
}

void ZRTweenerExtended::OnCreated() {
    if (!m_isInitialised) Init();
    m_synchedWithOther = syncWith != nullptr;
}

void ZRTweenerExtended::OnEnabled() {
    if (OnlyFollows()) return;
    m_waitingForReenable = false;
    if (startType == BeginType::WhenEnabled) RestartWithDelay(true);
    if (startType != BeginType::Boot) return;
    // Derives the progress from the clock alone, so equal settings give equal progress whenever
    // each was enabled. At time 10.25 with duration 2 and delay 0.5, the remainder 0.25 less 0.5
    // is -0.25, which wraps to 1.75 and gives 0.875.
    if (duration > 0) m_fValue = Math::Repeat(std::fmod(CurrentTime(), duration) - delay, duration) / duration;
    Play(true);
}

void ZRTweenerExtended::OnFirstFrame() {
    if (!OnlyFollows() && startType == BeginType::FirstFrame) RestartWithDelay(true);
}

void ZRTweenerExtended::Play(bool bForward) {
    if (!m_isInitialised) Init();
    // Only Play arms the triggers again, so a Loop without loopDelay sets them off in its first
    // round only.
    for (ZRTweenerTrigger* trigger : m_triggers_combined) trigger->Pending = true;
    if (m_synchedWithOther) {
        CheckTriggers();
        return ApplyValue();
    }
    m_fRate = duration > 0 ? (bForward ? 1 : -1) / duration : 0;
    if (duration <= 0) m_fValue = bForward ? 1 : 0;
    SetEnabled(true);
    InternalUpdate(0);
}

void ZRTweenerExtended::Skip() {
    if (!OnlyFollows()) JumpTo(1);
}

void ZRTweenerExtended::Reset() {
    if (OnlyFollows()) return;
    m_internalTime = 0;
    JumpTo(0);
}

void ZRTweenerExtended::JumpTo(float value) {
    m_fValue = value;
    // With a rate of 0 InternalUpdate sees no end, so a jump neither loops nor calls
    // OnTweenFinish, but it still sets off pending triggers up to the new value.
    m_fRate = 0;
    InternalUpdate(0);
}

void ZRTweenerExtended::RestartWithDelay(bool forwards) {
    m_internalTime = 0;
    if (OnlyFollows()) return;
    m_fValue = forwards ? 0 : 1;
    if (delay <= 0) return Play(forwards);
    // Shows the starting value during the delay, not whatever the last run left.
    ApplyValue();
    m_delaying = true;
    m_startTime = delay;
    SetEnabled(true);
}

void ZRTweenerExtended::Update(float deltaTime) {
    m_internalTime += deltaTime;
    if (OnlyFollows() || m_waitingForReenable) return;
    if (!m_delaying) return InternalUpdate(deltaTime);
    if (m_internalTime < m_startTime) return;
    m_delaying = false;
    Play(true);
}

void ZRTweenerExtended::InternalUpdate(float fTimeStep) {
    // Reads m_fRate at each call, so the second use below follows a changed direction. At rate 2 a
    // frame of 0.25 seconds makes 0.5, or 0.1 with a deltaCap of 0.1.
    const auto step = [&] {
        return deltaCap > 0 ? Math::Clamp(m_fRate * fTimeStep, -deltaCap, deltaCap) : m_fRate * fTimeStep;
    };
    if (m_fRate > 0 && (m_fValue += step()) >= 1) OnEndReached(true, m_fValue - 1);
    // Not `else`: a ping-pong that has just turned takes its first step back in the same frame.
    if (m_fRate < 0 && (m_fValue += step()) <= 0) OnEndReached(false, -m_fValue);
    CheckTriggers();
    ApplyValue();
}

void ZRTweenerExtended::OnEndReached(bool forwards, float overhang) {
    // Drops whole rounds that a long frame ran past, so the value stays in range. A forward run
    // that reaches 1.25 has an overhang of 0.25: PingPong goes on from 0.75, Loop from 0.25.
    overhang = std::fmod(overhang, 1.f);
    switch (loop) {
    case LoopType::PingPong:
        m_fValue = forwards ? 1 - overhang : overhang;
        m_fRate = -m_fRate;
        return;
    case LoopType::Loop:
        m_fValue = forwards ? overhang : 1 - overhang;
        if (loopDelay) RestartWithDelay(forwards);
        return;
    case LoopType::None:
        m_fValue = forwards ? 1 : 0;
        m_fRate = 0;
        if (startType == BeginType::WhenEnabled) {
            // Stays enabled but idle, so that switching it off and on again brings OnEnabled and a
            // new run.
            m_waitingForReenable = true;
        } else {
            SetEnabled(false);
        }
        // Emptied before the call, so that the callback can set a new OnTweenFinish without losing
        // it.
        if (const auto finished = std::exchange(OnTweenFinish, nullptr)) finished();
        return;
    }
}

void ZRTweenerExtended::CheckTriggers() {
    for (ZRTweenerTrigger* trigger : m_triggers_combined) {
        // Compares with at least, since a frame can step over the exact point: from 0.4 to 0.6
        // still sets off a trigger at 0.5.
        if (!trigger->Pending || m_fValue < trigger->AtProgress) continue;
        trigger->TriggerNow();
        trigger->Pending = false;
    }
}

void ZRTweenerExtended::EDITOR_InitForPreview() {
    Init();
    OnCreated();
    RestartWithDelay(true);
    m_waitingForReenable = false;
}

void ZRTweenerExtended::EDITOR_ResetToEnd() {
    m_fValue = 1;
    ApplyValue();
}

void ZRTweenerExtended::EDITOR_UpdatePreview(float deltaTime) {
    // Otherwise a WhenEnabled tween that has finished would make Update return early.
    m_waitingForReenable = false;
    Update(deltaTime);
}

void ZRTweenerWithCurve::Describe(Fields<ZRTweenerWithCurve>& f) {
    f.Base<ZRTweenerExtended>();
    FIELD(m_animCurve);
}
