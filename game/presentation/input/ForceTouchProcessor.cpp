/*
 * Polls a pressure device each frame and derives two values from its raw force: a normalised
 * force, where 1 is the firing force, and a zoom that moves towards the curve's answer at a
 * limited speed. The zoom then drives the size and strength of the blur mask. Other code reads the
 * results through static methods that go by the single s_instance, set on creation.
 */
#include "game/presentation/input/ForceTouchProcessor.h"

#include <cmath>

#include "engine/data/Fields.h"
#include "engine/render/Screen.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameFeatures.h"
#include "game/player/Player.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/presentation/rendering/ZRMultiPostFX.h"
#include "game/ui/input/ControlsManager.h"
#include "game/ui/input/ZRMouse.h"

namespace {

constexpr float kForceWhileFiring = 0.2f;  // a press that fires the cannon does not zoom

}  // namespace

void ForceTouchProcessor::Describe(Fields<ForceTouchProcessor>& f) {
    f.Base<Component>();
    FIELD(m_forceEffectCurve);
    OPERATION(TurnOnForceTouch);
    OPERATION(TurnOffForceTouch);
}

bool ForceTouchProcessor::Is3DTouchActive() {
    return s_instance && s_instance->m_deviceType == DeviceTypes::A3DTouchDevice &&
           s_instance->m_cachedForceTouchSupportedAndEnabled;
}

void ForceTouchProcessor::SetForceCurve(const ForceTouchCurve& curve) {
    if (s_instance) s_instance->m_forceEffectCurve = curve;
}

void ForceTouchProcessor::OnCreated() {
    s_instance = this;
    CheckForceTouchStatus();
}

void ForceTouchProcessor::SetDevice(std::unique_ptr<PressureDevice> device) {
    m_device = std::move(device);
    CheckForceTouchStatus();
}

void ForceTouchProcessor::CheckForceTouchStatus() {
    PullContextVarsFromNative();
    // The type is asked for only here, on creation, with a new device and on resuming; OnFrame
    // refreshes just the cached flags.
    m_deviceType = m_device->DeviceType();
}

void ForceTouchProcessor::PullContextVarsFromNative() {
    if (m_deviceType == DeviceTypes::PencilDevice) m_cachedPencilInUse = m_device->LastTouchWasPencil();
    m_cachedForceTouchSupportedAndEnabled = m_device->ForceTouchSupportedAndEnabled();
}

void ForceTouchProcessor::TurnOffForceTouch() {
    m_forceTouchOn = false;
    // OnFrame returns early while this is off, so nothing would bring the zoom back down later.
    m_currentZoomNorm = 0;
    m_normalisedForce = 0;
}

void ForceTouchProcessor::OnFrame(float) {
    PullContextVarsFromNative();
    // With a stylus device this decides anew each frame and overrides earlier calls; other devices
    // stay as TurnOnForceTouch or TurnOffForceTouch left them.
    if (m_deviceType == DeviceTypes::PencilDevice) {
        if (m_cachedPencilInUse)
            TurnOnForceTouch();
        else
            TurnOffForceTouch();
    }
    if (!m_forceTouchOn) return;

    m_rawForce = m_device->LatestMaxTouchForce();
    // With the default firing force of 4.8, a raw force of 2.4 gives 0.5.
    m_normalisedForce = Math::InverseLerp(0, ForceToFireCannon(), m_rawForce);
    UpdateZoom();
    // Comes after UpdateZoom because it reads the new zoom.
    UpdateZoomBlur();
}

void ForceTouchProcessor::UpdateZoom() {
    const GameFeatures& features = GameFeatures::GetInstance();
    if (!features.IsZoomAvailable()) {
        m_currentZoomNorm = 0;
        return;
    }
    const bool firing =
        features.IsWeaponAvailable(SelectedWeaponType::PrimaryCannon) && m_rawForce >= ForceToFireCannon();
    // By default 0.2 is the very end of the dead zone, so the effect is 0 and a firing press lets
    // the zoom sink back. Without the cannon, the same press zooms fully.
    const float desired = m_forceEffectCurve.Evaluate(firing ? kForceWhileFiring : m_rawForce);
    // At 3 per second and a frame of 0.02 s, the zoom moves by at most 0.06.
    const float limit = ZR::ControlsManager::ZoomAttributes().m_maxZoomDeltaPerSec * RealTime::deltaTime();
    const float step = Math::Clamp(desired - m_currentZoomNorm, -limit, limit);
    // A NaN added once would stay in the zoom, since each later sum would be NaN too.
    if (!std::isnan(step)) m_currentZoomNorm += step;
}

void ForceTouchProcessor::UpdateZoomBlur() {
    const Player* walker = Game::GetWalker();
    if (!walker) return;

    const auto& zoom = ZR::ControlsManager::ZoomAttributes();
    const float blur = zoom.m_zoomBlurByZoom.Evaluate(m_currentZoomNorm);
    const bool shown = walker->IsShootingAllowed() && PlayerWeaponControl::GetInstance().m_playerZoomingAllowed;
    // The mask is set even when the blur is not to be shown, with intensity 0, so that the last
    // frame's blur does not linger.
    SetZoomBlurPosition(Vec2(ZRMouse::Position()) / Screen::Size(),
                        Math::LerpUnclamped(zoom.m_zoomBlurWideSize, zoom.m_zoomBlurNarrowSize, blur),
                        shown ? blur * zoom.m_zoomBlurMaxIntensity : 0);
}

void ForceTouchProcessor::SetZoomBlurPosition(Vec2 normalizedPos, float holeScale, float alpha) {
    if (ZRMultiPostFX* effects = ZRMultiPostFX::GetInstance())
        effects->SetMaskPosition(normalizedPos, holeScale, alpha);
}
