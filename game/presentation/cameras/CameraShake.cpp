#include "game/presentation/cameras/CameraShake.h"

#include <cmath>

#include "engine/core/SharedRandom.h"

namespace {

constexpr float kShakeFadeRate = 2;    // how much both timers lose per second
constexpr float kWobbleSize = 0.015f;  // metres
constexpr float kLatestWobbleStart = 1000;
constexpr float kJoltRate = 16;    // radians per second
constexpr float kJoltDamping = 8;  // the swing shrinks by e to this power each second
constexpr float kJoltGain = 2;     // makes up for what the first swing loses to the damping
constexpr float kJoltLength = 1;   // seconds

// Waves that share no beat, so that the eye finds no pattern.
Vec3 WobbleAt(float seconds) {
    const auto waves = [&](float first, float second) {
        return std::sin(first * seconds) + std::cos(second * seconds);
    };
    return {waves(15, 39), 2 * waves(23, 37), waves(17, 22)};
}

}  // namespace

void CameraShake::TriggerJolt(Vec3 push) {
    if (glm::length(push) < glm::length(m_vJolt) * std::exp(-kJoltDamping * m_fJoltAge)) return;
    m_vJolt = push;
    m_fJoltAge = 0;
}

void CameraShake::Process(float fTimeStep) {
    m_vPosOfs = {};
    if (m_fShakeTimer > 0) {
        m_vPosOfs = SharedRandom::InsideSphere() * m_fCurrentShakeForce * m_fShakeTimer;
        m_fShakeTimer -= kShakeFadeRate * fTimeStep;
    }
    if (m_fWobbleTimer > 0) {
        m_fWobbleCycle += fTimeStep;
        m_fWobbleTimer -= kShakeFadeRate * fTimeStep;
        m_vPosOfs += WobbleAt(m_fWobbleCycle) * m_fWobbleTimer * kWobbleSize;
    } else {
        m_fWobbleCycle = SharedRandom::Range(0.f, kLatestWobbleStart);
    }
    m_fJoltAge += fTimeStep;
    if (m_fJoltAge < kJoltLength)
        m_vPosOfs += m_vJolt * (kJoltGain * std::exp(-kJoltDamping * m_fJoltAge) * std::sin(kJoltRate * m_fJoltAge));
}
