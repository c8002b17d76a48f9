/*
 * Runs a timer from 1 to 0 after each shot and moves the barrel along half a sine wave from its
 * place at creation.
 */
#include "game/player/effects/GunBarrelRecoil.h"

#include "engine/data/Fields.h"

void GunBarrelRecoil::Describe(Fields<GunBarrelRecoil>& f) {
    f.Base<Component>();
    FIELD(m_barrel);
    FIELD(m_distance);
    FIELD(m_duration);
}

void GunBarrelRecoil::OnCreated() {
    if (m_barrel) m_initialPos = m_barrel->LocalPosition();
}

// The sine is the same at 0.3 and 0.7, so the flip reverses the barrel without a jump.
void GunBarrelRecoil::Trigger() { m_timer = std::max(m_timer, 1 - m_timer); }

void GunBarrelRecoil::OnFrame(float dt) {
    if (!m_barrel || m_timer <= 0 || dt <= 0) return;
    m_timer = std::max(m_timer - dt / m_duration, 0.f);
    m_barrel->SetLocalPosition(m_initialPos + Math::kForward * (std::sin(Math::kPi * m_timer) * m_distance));
}
