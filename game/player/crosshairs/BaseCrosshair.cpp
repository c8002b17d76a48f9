#include "game/player/crosshairs/BaseCrosshair.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/foundation/text/GameText.h"

namespace base_crosshair {
constexpr float kFadeOutRate = 4;  // alpha per second
constexpr float kWidestScale = 3;
}  // namespace base_crosshair

void BaseCrosshair::Describe(Fields<BaseCrosshair>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_CanvasGroup);
    FIELD(m_surroundWidget);
    FIELD(m_aImages);
    FIELD(m_Grad);
    FIELD(m_NoAmmoText);
    FIELD(Spin);
    FIELD(RotationParent);
    FIELD(m_maxRotSpeed);
    FIELD(m_minRotSpeed);
    FIELD(m_fMaxRotJigger);
    FIELD(m_fRotAccel);
}

void BaseCrosshair::SetState(const State& state) {
    m_life.active = state.active;
    m_life.switchingOff = !state.active;
    m_life.position = state.position;
    m_life.colorLerp = state.colorLerp;
    m_life.overheatFactor = state.overheatFactor;
    m_life.zoomTimer = state.zoomTimer;
    if (m_surroundWidget) m_surroundWidget->SetEnabled(state.showSurround);
    if (m_NoAmmoText && m_noAmmoID != state.noAmmoID) {
        m_noAmmoID = state.noAmmoID;
        m_NoAmmoText->SetText(GameText::Get(m_noAmmoID));
    }
    if (state.deactivateImmediately) SwitchOffBehaviour(true);
}

void BaseCrosshair::SwitchOffBehaviour(bool immediate) {
    m_life.alpha = immediate ? 0 : m_life.alpha - base_crosshair::kFadeOutRate * RealTime::deltaTime();
    if (m_CanvasGroup) m_CanvasGroup->SetAlpha(m_life.alpha);
    if (m_life.alpha <= 0) ZRPoolManager::ReturnToPool(Object());
}

// One that was fading out when a cinematic hid it does not finish that afterwards.
void BaseCrosshair::OnEnabled() {
    m_life.alpha = 0;
    if (m_CanvasGroup) m_CanvasGroup->SetAlpha(0);
}

void BaseCrosshair::OnFrame(float) {
    UpdateRotation(RealTime::deltaTime());
    if (m_life.active) {
        Object().SetLocalPosition(Vec3(m_life.position, 0));
        m_life.scale = m_life.alpha = m_life.zoomTimer;
    } else {
        SwitchOffBehaviour(false);
    }
    Object().SetLocalScale(Vec3(Math::Lerp(base_crosshair::kWidestScale, 1.f, ZRMath::EaseIn(m_life.scale))));
    if (m_CanvasGroup) m_CanvasGroup->SetAlpha(m_life.alpha);
    if (m_life.active || m_life.switchingOff) Tint();
}

void BaseCrosshair::UpdateRotation(float dt) {
    if (Spin && m_life.active) {
        const float topSpeed = Math::Lerp(m_maxRotSpeed, m_minRotSpeed, m_life.overheatFactor);
        m_life.rotSpeed = std::min(topSpeed, m_life.rotSpeed + m_fRotAccel * dt);
        const float stutter = m_life.rotSpeed != 0 ? Math::Lerp(0.f, m_fMaxRotJigger, m_life.overheatFactor) : 0;
        m_life.rot -= 180 * dt * (m_life.rotSpeed + SharedRandom::Range(-stutter, stutter));
    } else {
        m_life.rot = 0;
    }
    if (RotationParent) RotationParent->SetLocalRotation(Math::AngleAxis(m_life.rot, Math::kForward));
}

void BaseCrosshair::Tint() {
    const Color color = m_Grad.Evaluate(m_life.colorLerp);
    for (Image* image : m_aImages)
        if (image) image->SetColor(color);
    if (!m_NoAmmoText) return;
    m_NoAmmoText->SetColor(color);
    m_NoAmmoText->SetEnabled(m_life.colorLerp >= 1);
}
