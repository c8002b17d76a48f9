#include "game/foundation/runtime/tweeners/ZRValueTweener.h"

#include "engine/core/Time.h"
#include "engine/math/Math.h"
#include "game/foundation/runtime/RealTime.h"

void ZRValueTweener::Update(bool realTime) {
    const float dt = realTime ? RealTime::deltaTime() : Time::Delta();
    // In a frame of no length, one that has only just left an end would count as having arrived there.
    if (m_change == 0 || dt == 0) return;
    m_value = Math::Clamp01(m_value + m_change * dt);
    if (m_value == 0 || m_value == 1) BounceLoopStop();
}

void ZRValueTweener::BounceLoopStop() {
    if (m_loop && m_bounce) {
        Reverse();
    } else if (m_loop) {
        m_value = 0;
    } else if (!m_bounce || m_value == 0) {
        m_change = 0;
    }
}
