/*
 * Spin raises the speed while the gun is driven, and OnFrame turns the barrels and the blur by it,
 * then slows them if no call to Spin came since the last frame.
 */
#include "game/player/effects/GunGatlingSpin.h"

#include "engine/data/Fields.h"
#include "engine/render/Renderer.h"

void GunGatlingSpin::Describe(Fields<GunGatlingSpin>& f) {
    f.Base<Component>();
    FIELD(m_barrel);
    FIELD(m_blurredOverlay);
    FIELD(m_blurredOverlayRenderer);
    FIELD(m_accelRate);
    FIELD(m_decelRate);
    FIELD(m_topSpeed);
}

void GunGatlingSpin::OnCreated() {
    if (m_barrel) m_barrelAtRest = m_barrel->LocalRotation();
    if (!m_blurredOverlay) return;
    m_overlayAtRest = m_blurredOverlay->LocalRotation();
    m_blurredOverlay->SetActive(false);
}

void GunGatlingSpin::Spin(float fTimeStep) {
    m_isSpinning = true;
    m_speed = std::min(m_speed + m_accelRate * fTimeStep, 1.f);
}

void GunGatlingSpin::OnFrame(float dt) {
    if (m_speed > 0) {
        m_angle = Math::Repeat(m_angle + m_speed * m_topSpeed * dt, 360);
        const Quat turn = Math::AngleAxis(m_angle, Math::kForward);
        if (m_barrel) m_barrel->SetLocalRotation(m_barrelAtRest * turn);
        // The conjugate of a unit quaternion is its inverse, hence the opposite turn.
        if (m_blurredOverlay) m_blurredOverlay->SetLocalRotation(m_overlayAtRest * glm::conjugate(turn));
        if (m_blurredOverlayRenderer) m_blurredOverlayRenderer->color.a = m_speed;
    }
    // This stays outside the block above, since the overlay has to be hidden once the speed is 0.
    if (m_blurredOverlay) m_blurredOverlay->SetActive(m_speed > 0);
    // Reading the flag also clears it. From full speed, the default rate stops the barrels in half
    // a second.
    if (!std::exchange(m_isSpinning, false)) m_speed = std::max(m_speed - m_decelRate * dt, 0.f);
}
