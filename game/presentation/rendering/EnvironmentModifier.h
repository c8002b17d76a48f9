#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

// Tells all shaders of a place's fog and canopy, and of the light of the player's room in augmented reality.
// What it has set holds until the next one starts.
class EnvironmentModifier final : public Component {
public:
    static constexpr float tempKelvinMin = 3000;
    static constexpr float tempKelvinMax = 9000;

    static void Describe(Fields<EnvironmentModifier>& f);

    void SetFogColors();
    void ToggleARKitAmbientLight(bool on);
    void ToggleARKitAmbientLightOn() { ToggleARKitAmbientLight(true); }
    void ToggleARKitAmbientLightOff() { ToggleARKitAmbientLight(false); }
    void SetAmbientColorTemperature(float kelvin);
    void SetAmbientIntensity(float lumens);  // 1000 is neutral
    Color CalculateColorFromKelvin(float kelvin) const;

    void OnFirstFrame() override;
    void OnFrame(float dt) override;

    bool m_fogEnabled = true;  // in place of the Environment's
    Color m_fogColor = Color::White();
    float m_fogRange = 500;                // metres at which nothing can be made out
    Color m_canopyColor = Color::White();  // multiplies what lies under the canopy
    float m_canopyRange = 10;              // its height in metres
    float m_canopyFallOff = 3;             // metres below that in which the shade deepens
    float m_canopyMul = 0.01f;             // clearings per metre
    bool m_ambientTemperatureEnabled = true;

    Color m_arkitAmbientLightTestValue = Color::White();  // as last worked out
    float m_arKitAmbientIntensity = 1;
    float m_arKitAmbientColorTemperature = 1;  // kelvin

private:
    bool m_ARKitAmbientLightEnabled = false;
};

// The wind that sways foliage. It blows along its object's +z.
class WindZoneModifier final : public Component {
public:
    static void Describe(Fields<WindZoneModifier>& f);

    void OnFirstFrame() override;

    float m_windMain = 1;  // above 1.75 it blows no harder
};

// Snow, moss or ash on all that faces up and has the material "Scenery" or "Foliage", so that one set of scenery serves
// many lands.
class GroundCover final : public Component {
public:
    static void Describe(Fields<GroundCover>& f);

    void OnEnabled() override;
    void OnDisabled() override;

    Color m_color = Color::White();                 // its alpha is how thickly it lies
    Color m_trodden = Color::White().WithAlpha(0);  // the same for the material "Road"
};

// Keeps a sky's mesh round the mission's camera.
class Skydome final : public Component {
public:
    static void Describe(Fields<Skydome>& f);

    void OnLateFrame(float dt) override;

    float XZScale = 1;
    float YScale = 1;
    float YShift = 0;  // metres
};
