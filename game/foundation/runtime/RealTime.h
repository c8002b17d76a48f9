#pragma once

#include "engine/scene/Component.h"

// A clock for whatever keeps moving while a mission is paused. It comes into being when it is first read. A frame is as
// long by it as by Time::UnscaledDelta, so it does not matter which of the two is asked.
class RealTime final : public Component {
public:
    static void Describe(Fields<RealTime>& f);
    static constexpr int kStepOrder = -300;

    static double time() { return Instance().m_fRealTime; }  // seconds since start-up, as of this frame
    static float deltaTime() { return Instance().m_fRealDeltaTime; }

    void OnFrame(float dt) override;

private:
    static RealTime& Instance();
    static inline Ref<RealTime> s_Instance;

    double m_fRealTime = 0;
    float m_fRealDeltaTime = 0;
};
