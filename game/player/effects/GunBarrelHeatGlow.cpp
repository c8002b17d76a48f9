/*
 * Each shot sets a target, OnFrame drives the heat up to it and then lets it fall, and Show copies
 * the heat to the renderer's alpha.
 */
#include "game/player/effects/GunBarrelHeatGlow.h"

#include "engine/data/Fields.h"
#include "engine/render/Renderer.h"

namespace gun_barrel_heat_glow {
constexpr float k_heatFadeUpRate = 6;  // heat per second
}

void GunBarrelHeatGlow::Describe(Fields<GunBarrelHeatGlow>& f) {
    f.Base<Component>();
    FIELD(m_glow);
    FIELD(m_heatPerShot);
    FIELD(m_heatCap);
    FIELD(m_cooldownDuration);
}

void GunBarrelHeatGlow::Trigger() {
    if (m_glow) m_targetHeat = Math::Clamp(m_heat + m_heatPerShot, 0.f, m_heatCap);
}

void GunBarrelHeatGlow::OnFrame(float dt) {
    if (dt <= 0 || (m_heat <= 0 && m_targetHeat <= 0)) return;
    if (m_heat < m_targetHeat) {
        m_heat = std::min(m_heat + gun_barrel_heat_glow::k_heatFadeUpRate * dt, m_targetHeat);
    } else {
        m_targetHeat = 0;
        // At the default 4 seconds, a heat of 1.5 takes 6 seconds to fade, the first 2 of them at
        // full alpha.
        m_heat = std::max(m_heat - dt / m_cooldownDuration, 0.f);
    }
    if (m_heat >= m_targetHeat) m_targetHeat = 0;
    Show();
}

void GunBarrelHeatGlow::Show() {
    if (!m_glow) return;
    m_glow->SetEnabled(m_heat > 0);
    m_glow->color.a = Math::Clamp01(m_heat);
}
