#pragma once

#include <string_view>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class Graphic;
class Image;
class ParticleEmitter;
class Player;
class UIRect;
struct AttackInfo;

// The walker's health, and the glow at the screen's edges that tells of hits and of danger. The fill rises along the
// bar's own y.
class HUDHealthBar final : public Component {
public:
    static constexpr float m_structuralIntegrityWarningTime = 3;  // seconds

    static void Describe(Fields<HUDHealthBar>& f);

    void Process(const Player& walker);
    void TriggerHitFlash(const AttackInfo* attack);
    void TriggerWarningFlash() { m_life.warningPulseTimer = m_structuralIntegrityWarningTime; }
    void Reset();

    void OnLoaded() override;

private:
    struct Life {
        float hitFlash = 0;
        float currentFill = -1;         // below 0 until the first frame
        float particleTimer = 0;        // seconds
        float shakeTime = 0;            // seconds
        float shakeTimer = 0;           // seconds
        float warningPulseTimer = 0;    // seconds
        float lowHealthPulseTimer = 0;  // radians
        bool lowHealthReached = false;
        bool criticalHealthReached = false;
    };

    void UpdateFill(float health, float dt);
    float PulseAtLowHealth(float health, float dt);  // gives how much of the warning colour the edges take
    void Shake();

    Ref<UIRect> m_healthBarShakeRoot;
    std::vector<Ref<Image>> m_colourableImages;
    Ref<Image> m_barFill;
    std::vector<Ref<Graphic>> m_edgeVignetteImages;
    Color m_barColorNormal, m_barColorLowHealth;
    Color m_vignetteColorNormal, m_vignetteColorHitFlash, m_vignetteColorLowHealth;
    float m_lowHealthThreshold = 0.4f;  // shares of full health
    float m_criticalHealthThreshold = 0.2f;
    float m_lowHealthPulseRate = 6;          // radians per second
    float m_criticalHealthPulseRate = 10;    // radians per second
    float m_IntegrityWarningPulseRate = 15;  // radians per second
    float m_fillValueMin = 0, m_fillValueMax = 1;
    Ref<ParticleEmitter> m_healthLossParticles;                   // at the end of the fill
    Curve m_healthLossParticlesWidth, m_healthLossParticlesXOfs;  // over the fill
    Color m_particleStartColorRed, m_particleStartColorGreen;
    Color m_structuralIntegrityWarningDarkColor = Color::Black();
    Color m_structuralIntegrityWarningLightColor{1, 0, 0};

    Vec2 m_healthBarAnchoredPos;
    std::string_view m_strAudioID;  // the alarm; it changes only when a threshold is first crossed
    Life m_life;
};
