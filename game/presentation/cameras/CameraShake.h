#pragma once

#include "engine/math/Math.h"

// How far the main camera is thrown off its place: a jagged shake for blasts and a soft wobble, which both fade
// linearly, and a jolt for the walker's own weight, which swings out like a spring.
class CameraShake {
public:
    static constexpr float c_fSmallShakeForce = 0.25f;  // metres
    static constexpr float c_fBigShakeForce = 0.5f;

    // A shake replaces the running one. It starts at `force` times `duration` metres and lasts half of `duration`.
    void TriggerCustomShake(float force, float duration) { m_fCurrentShakeForce = force, m_fShakeTimer = duration; }
    void TriggerSmallShake() { TriggerCustomShake(c_fSmallShakeForce, 1); }
    void TriggerBigShake() { TriggerCustomShake(c_fBigShakeForce, 2); }
    void TriggerWobble() { m_fWobbleTimer = 1; }
    void TriggerJolt(Vec3 push);  // metres, about as far as the first swing goes; a weaker one leaves the running one

    void Process(float fTimeStep);
    Vec3 GetPositionOffset() const { return m_vPosOfs; }

private:
    Vec3 m_vPosOfs;
    float m_fCurrentShakeForce = c_fSmallShakeForce;
    float m_fShakeTimer = 0;
    float m_fWobbleTimer = 0;
    float m_fWobbleCycle = 0;  // seconds
    Vec3 m_vJolt;
    float m_fJoltAge = 0;  // seconds
};
