#include "game/presentation/rendering/EnvironmentModifier.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/ShaderValues.h"
#include "engine/scene/SceneObject.h"
#include "game/shell/Global.h"

void EnvironmentModifier::Describe(Fields<EnvironmentModifier>& f) {
    f.Base<Component>();
    FIELD(m_fogEnabled);
    FIELD(m_fogColor);
    FIELD(m_fogRange);
    FIELD(m_canopyColor);
    FIELD(m_canopyRange);
    FIELD(m_canopyFallOff);
    FIELD(m_canopyMul);
    FIELD(m_ambientTemperatureEnabled);
    FIELD(m_arKitAmbientIntensity);
    FIELD(m_arKitAmbientColorTemperature);
    OPERATION(SetFogColors);
    OPERATION(ToggleARKitAmbientLight);
    OPERATION(ToggleARKitAmbientLightOn);
    OPERATION(ToggleARKitAmbientLightOff);
    OPERATION(SetAmbientColorTemperature);
    OPERATION(SetAmbientIntensity);
}

void EnvironmentModifier::OnFirstFrame() {
    SetFogColors();
    ToggleARKitAmbientLightOff();
}

void EnvironmentModifier::OnFrame(float) {
    if (!m_ARKitAmbientLightEnabled) return;
    m_arkitAmbientLightTestValue = CalculateColorFromKelvin(m_arKitAmbientColorTemperature);
    Graphics::Globals().SetColor("_ARKitAmbientColour", m_arkitAmbientLightTestValue);
}

void EnvironmentModifier::SetFogColors() {
    ShaderValues& globals = Graphics::Globals();
    globals.SetKeyword("ZR_VERTEX_FOG", m_fogEnabled);
    globals.SetKeyword("ZR_NO_VERTEX_FOG", !m_fogEnabled);
    if (m_fogEnabled) {
        globals.SetFloat("_FogRange", m_fogRange);
        globals.SetColor("_FogColor", m_fogColor);
    }
    globals.SetKeyword("CANOPY", m_canopyColor != Color::White());
    globals.SetFloat("_CanopyRange", m_canopyRange);
    globals.SetFloat("_CanopyMul", m_canopyMul);
    globals.SetFloat("_CanopyFallOff", m_canopyFallOff);
    globals.SetColor("_CanopyColor", m_canopyColor);
}

void EnvironmentModifier::ToggleARKitAmbientLight(bool on) {
    m_ARKitAmbientLightEnabled = on;
    Graphics::Globals().SetKeyword("ARKIT_AMBIENT_ON", on);
    OnFrame(0);  // the colour must be there when the keyword is
}

void EnvironmentModifier::SetAmbientColorTemperature(float kelvin) {
    m_arKitAmbientColorTemperature = Math::Clamp(kelvin, tempKelvinMin, tempKelvinMax);
}

void EnvironmentModifier::SetAmbientIntensity(float lumens) {
    constexpr float kNeutralLumens = 1000, kDimmest = 0.15f, kBrightest = 3.5f;
    m_arKitAmbientIntensity = Math::Clamp(lumens / kNeutralLumens, kDimmest, kBrightest);
}

// The usual curves fitted to the colour of a glowing black body.
Color EnvironmentModifier::CalculateColorFromKelvin(float kelvin) const {
    const float t = std::max(kelvin, 1.f) / 100;
    const float red = t <= 66 ? 255 : 329.69873f * std::pow(t - 60, -0.13320476f);
    const float green = t <= 66 ? 99.4708f * std::log(t) - 161.11957f : 288.12216f * std::pow(t - 60, -0.075514846f);
    const float blue = t >= 66 ? 255 : t <= 19 ? 0 : 138.51773f * std::log(t - 10) - 305.0448f;
    const Color hue{Math::Clamp01(red / 255), Math::Clamp01(green / 255), Math::Clamp01(blue / 255)};
    return ((m_ambientTemperatureEnabled ? hue : Color::White()) * m_arKitAmbientIntensity).WithAlpha(1);
}

void WindZoneModifier::Describe(Fields<WindZoneModifier>& f) {
    f.Base<Component>();
    FIELD(m_windMain);
}

void WindZoneModifier::OnFirstFrame() {
    constexpr float kStrengthOfWind = 0.2f, kStrongest = 0.35f;
    Graphics::Globals().SetVector("_WindDirection", Vec4(Object().Forward(), 0));
    Graphics::Globals().SetFloat("_WindStrength", std::min(m_windMain * kStrengthOfWind, kStrongest));
}

void GroundCover::Describe(Fields<GroundCover>& f) {
    f.Base<Component>();
    FIELD(m_color);
    FIELD(m_trodden);
}

void GroundCover::OnEnabled() {
    Graphics::Globals().SetColor("_GroundCover", m_color);
    Graphics::Globals().SetColor("_RoadCover", m_trodden);
}

void GroundCover::OnDisabled() {
    for (const char* name : {"_GroundCover", "_RoadCover"}) Graphics::Globals().SetColor(name, m_color.WithAlpha(0));
}

void Skydome::Describe(Fields<Skydome>& f) {
    f.Base<Component>();
    FIELD(XZScale);
    FIELD(YScale);
    FIELD(YShift);
}

void Skydome::OnLateFrame(float) {
    const Camera* camera = Global::GetMainCamera();
    if (!camera) return;
    Object().SetPosition(camera->Object().Position() + Vec3(0, YShift, 0));
    Object().SetLocalScale({XZScale, YScale, XZScale});
}
