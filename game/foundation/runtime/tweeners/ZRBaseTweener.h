#pragma once

#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// Moves something in, waits, moves it out and waits again, in game time. A subclass says what moves and when it has
// arrived. A run that does not loop ends where its Out would begin.
class ZRBaseTweener : public Component {
public:
    enum class State { None, In, Wait, Out, Count };

    static void Describe(Fields<ZRBaseTweener>& f);

    virtual void StartTweening();
    virtual void Reset();
    void StopTweening() { Reset(); }
    void TransitionToNextStage();

    bool IsTweening() const { return m_isTweening; }
    State GetState() const { return m_currentState; }
    int ID() const { return m_id; }
    bool Reverse() const { return m_reverse; }
    void SetReverse(bool reverse);  // a looping one refuses to be reversed
    bool Looping() const { return m_looping; }
    void SetLooping(bool looping);
    float Speed() const { return m_speed; }
    void SetSpeed(float speed) { m_speed = m_originalSpeed = speed; }

    void OnEnabled() override;
    void OnFrame(float dt) override;

protected:
    virtual void ApplyValue() {}
    virtual void ExecuteStateIn(float /*dt*/) {}
    virtual void ExecuteStateOut(float /*dt*/) {}
    virtual bool ReachedValue() const { return false; }

    int m_id = 0;
    float m_speed = 1;     // the subclass's unit per second
    float m_waitTime = 1;  // seconds
    bool m_playOnAwake = true;
    bool m_looping = true;

    State m_currentState = State::None;
    State m_previousState = State::None;
    float m_originalSpeed = 0;
    float m_currentWaitTime = 0;
    bool m_reverse = false;
    bool m_isTweening = false;

private:
    void Enter(State state, State previous);
    void BeginRun();
};

// Tweens a number at a steady speed; it may pass an end by one step.
class ZRBaseFromToValueTweener : public ZRBaseTweener {
public:
    static void Describe(Fields<ZRBaseFromToValueTweener>& f);

    void Reset() override;
    float CurrentValue() const { return m_currentValue; }

protected:
    void ExecuteStateIn(float dt) override { m_currentValue += Direction() * m_speed * dt; }
    void ExecuteStateOut(float dt) override { m_currentValue -= Direction() * m_speed * dt; }
    bool ReachedValue() const override;

    float m_fromValue = 0;
    float m_toValue = 1;
    std::vector<Ref<SceneObject>> m_transformList;  // what a subclass applies the value to
    float m_currentValue = 1;

private:
    float Direction() const { return m_fromValue < m_toValue ? 1 : -1; }
};

// Tweens a local position, straight or smoothed; it always comes back smoothed.
class ZRPositionTweener : public ZRBaseTweener {
public:
    static void Describe(Fields<ZRPositionTweener>& f);

    void StartTweening() override;
    void Reset() override;

    Vec3 FromPosition() const { return m_fromPosition; }
    void SetFromPosition(Vec3 position) { m_fromPosition = position; }
    Vec3 ToPosition() const { return m_toPosition; }
    void SetToPosition(Vec3 position) { m_toPosition = position; }

    void OnEnabled() override;
    void OnDisabled() override { Reset(); }

protected:
    void ApplyValue() override;
    void ExecuteStateIn(float dt) override;
    void ExecuteStateOut(float dt) override;
    bool ReachedValue() const override;

private:
    SceneObject& Moved() const { return m_transform ? *m_transform : Object(); }
    Vec3 InTarget() const { return m_reverse ? m_fromPosition : m_toPosition; }
    Vec3 OutTarget() const { return m_reverse ? m_toPosition : m_fromPosition; }
    void MoveTowards(Vec3 target, bool smoothly, float dt);

    Vec3 m_fromPosition;
    bool m_fromOrigin = true;  // starts where it stands when it is enabled
    Vec3 m_toPosition;
    bool m_smoothTween = true;
    Ref<SceneObject> m_transform;    // none: its own object
    float m_accelerationAmount = 0;  // unless 0, the speed is multiplied by it at every step
    float m_smoothTime = 0.2f;       // seconds

    Vec3 m_currentPosition;
    Vec3 m_originalPosition;
    Vec3 velocity;
};
