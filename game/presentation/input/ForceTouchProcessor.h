#pragma once

#include <memory>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "game/presentation/input/ForceTouchCurve.h"
#include "game/presentation/input/PressureDevice.h"
#include "game/ui/input/IControlsState.h"

// Turns the pressure of a finger or a stylus into a zoom, with a blur around the touch, and into the force that fires
// the cannon. Without an instance the static questions answer as a device without pressure would.
class ForceTouchProcessor final : public Component {
public:
    static constexpr float MAX_RAW_FORCE = 6.66f;  // the most that a device reports

    static void Describe(Fields<ForceTouchProcessor>& f);
    static ForceTouchProcessor* Instance() { return s_instance; }
    static bool IsInitialised() { return s_instance != nullptr; }

    static bool ForceTouchActive() { return Is3DTouchActive() || (IsPencilAvailable() && IsPencilInUse()); }
    static bool ForceTouchAvailable() { return Is3DTouchActive() || IsPencilAvailable(); }
    static bool Is3DTouchActive();
    static bool IsPencilAvailable() { return s_instance && s_instance->m_deviceType == DeviceTypes::PencilDevice; }
    static bool IsPencilInUse() { return s_instance && s_instance->m_cachedPencilInUse; }
    // Touch or Stylus. Texts go by ZR::ControlsManager's answer instead.
    static InputMethod CurrentInputMethod() { return IsPencilInUse() ? InputMethod::Stylus : InputMethod::Touch; }

    static float GetNormForce() { return s_instance ? s_instance->m_normalisedForce : 0; }  // 1 fires the cannon
    static float GetNormZoom() { return s_instance ? s_instance->m_currentZoomNorm : 0; }
    static float DEBUG_GetRawForce() { return s_instance ? s_instance->m_rawForce : 0; }
    static float DEBUG_GetEvaluatedEffect() { return ForceCurve().Evaluate(DEBUG_GetRawForce()); }

    static ForceTouchCurve ForceCurve() { return s_instance ? s_instance->m_forceEffectCurve : ForceTouchCurve(); }
    static void SetForceCurve(const ForceTouchCurve& curve);
    float ForceToFireCannon() const { return m_forceEffectCurve.MaxForce; }

    void SetDevice(std::unique_ptr<PressureDevice> device);
    void CheckForceTouchStatus();
    void TurnOnForceTouch() { m_forceTouchOn = true; }  // a stylus does so by itself
    void TurnOffForceTouch();
    void SetZoomBlurPosition(Vec2 normalizedPos, float holeScale, float alpha);

    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnApplicationResumed() override { CheckForceTouchStatus(); }

private:
    void PullContextVarsFromNative();
    void UpdateZoom();
    void UpdateZoomBlur();

    static inline Ref<ForceTouchProcessor> s_instance;

    ForceTouchCurve m_forceEffectCurve;

    std::unique_ptr<PressureDevice> m_device = std::make_unique<PressureDevice>();
    DeviceTypes m_deviceType = DeviceTypes::Other;
    bool m_cachedForceTouchSupportedAndEnabled = false;
    bool m_cachedPencilInUse = false;
    bool m_forceTouchOn = false;
    float m_rawForce = 0;
    float m_normalisedForce = 0;
    float m_currentZoomNorm = 0;
};
