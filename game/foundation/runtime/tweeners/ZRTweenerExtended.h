#pragma once

#include <functional>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Curve.h"
#include "game/foundation/runtime/tweeners/ZRTweenerTrigger.h"

// Drives a progress from 0 to 1 with a start delay, loops, and sounds and particles on the way; or shows the progress
// of another tweener. A subclass applies the progress to something.
class ZRTweenerExtended : public Component {
public:
    enum class BeginType {
        FirstFrame,
        WhenEnabled,
        Manual,
        Boot,  // in step with the clock, and so with all others of its kind
    };
    friend ENUM_NAMES(BeginType, FirstFrame, WhenEnabled, Manual, Boot);
    enum class LoopType { None, Loop, PingPong };
    friend ENUM_NAMES(LoopType, None, Loop, PingPong);

    static void Describe(Fields<ZRTweenerExtended>& f);

    virtual void Init();               // a subclass fetches what it moves here, then calls this one
    virtual void Play(bool bForward);  // from where it is
    virtual void Skip();
    virtual void Reset();
    virtual void RestartWithDelay(bool forwards);
    virtual void Update(float deltaTime);
    virtual void InternalUpdate(float fTimeStep);

    // These answer for the tweener whose progress it shows.
    bool IsTweening() const { return Leader().m_fRate != 0 && !Leader().m_delaying; }
    float GetRate() const { return Leader().m_fRate; }
    float GetRawValue() const { return Leader().m_fValue; }
    virtual float GetTweenValue() const { return GetRawValue(); }

    // For a tool that shows the tween while the game stands still.
    virtual void EDITOR_InitForPreview();
    virtual void EDITOR_ResetToEnd();
    virtual void EDITOR_UpdatePreview(float deltaTime);

    void OnCreated() override;
    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnFrame(float) override { Update(DeltaTime()); }

    BeginType startType = BeginType::WhenEnabled;
    float duration = 0.5f;  // seconds
    LoopType loop = LoopType::None;
    bool loopDelay = false;  // waits `delay` before every round of a Loop
    bool useRealtime = true;
    float delay = 0;     // seconds
    float deltaCap = 0;  // unless 0, the most progress that one frame makes
    Ref<ZRTweenerExtended> syncWith;

    std::function<void()> OnTweenFinish;  // called once, when a run without a loop ends

protected:
    virtual void ApplyValue() = 0;

private:
    float DeltaTime() const;
    double CurrentTime() const;
    const ZRTweenerExtended& Leader() const;
    bool OnlyFollows();
    void JumpTo(float value);
    void CheckTriggers();
    void OnEndReached(bool forwards, float overhang);

    std::vector<ZRTweenerTriggerSFX> m_triggerSFX;
    std::vector<ZRTweenerTriggerPFX> m_triggerPFX;

    std::vector<ZRTweenerTrigger*> m_triggers_combined;
    bool m_synchedWithOther = false;
    float m_startTime = 0;     // seconds
    float m_internalTime = 0;  // seconds since the last restart
    bool m_delaying = false;
    bool m_waitingForReenable = false;
    float m_fValue = 0;
    float m_fRate = 0;  // progress per second, signed
    bool m_isInitialised = false;
};

// Passes the progress through a curve.
class ZRTweenerWithCurve : public ZRTweenerExtended {
public:
    static void Describe(Fields<ZRTweenerWithCurve>& f);

    float GetTweenValue() const override { return m_animCurve.Evaluate(GetRawValue()); }

    Curve m_animCurve;
};
