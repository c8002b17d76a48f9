#pragma once

#include "engine/scene/Component.h"

// Drives a progress from 0 to 1 in real time, so also while a mission is paused, and switches itself off at either end.
// A subclass applies the progress to something.
class ZRTweener : public Component {
public:
    static void Describe(Fields<ZRTweener>& f);

    virtual void InternalUpdate(float fTimeStep);
    virtual void Play(bool bForward);  // from where it is
    virtual void Skip() { JumpTo(1); }
    virtual void Reset() { JumpTo(0); }
    virtual bool IsTweening() const { return m_fRate != 0; }

    float GetRate() const { return m_fRate; }
    float GetTweenValue() const { return m_fValue; }

    void OnFirstFrame() override { InternalUpdate(0); }
    void OnFrame(float dt) override;

    float duration = 0.5f;  // seconds

protected:
    virtual void ApplyValue() = 0;

    float m_fValue = 0;
    float m_fRate = 0;  // progress per second, signed

private:
    void JumpTo(float value);
};
