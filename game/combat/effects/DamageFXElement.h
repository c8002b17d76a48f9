#pragma once

#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class ParticleEmitter;
class SoundSource;
class ZRPointLight;

struct DamageFXPosition {
    static void Describe(Fields<DamageFXPosition>& f);

    Vec3 pos;
    Quat rot;
    Vec3 scale{1};
};

// Smoke, fire or sparks on a unit, hidden until its hit points fall to a threshold. It plays the emitters and sounds at
// and below it, and flashes the light beside it.
class DamageFXElement final : public Component {
public:
    static void Describe(Fields<DamageFXElement>& f);

    void Init();
    void CheckForActivation(float healthFraction);
    void Stop();
    const std::vector<DamageFXPosition>& GetPositions() const { return Positions; }

    void OnFrame(float dt) override;

    float HPThreshold = 0.85f;  // share of the full hit points
    float RetriggerMin = 0;     // seconds until it plays again, somewhere else; 0 is never
    float RetriggerMax = 0;
    ColorGradient LightFlashGradient;
    float LightFlashDuration = 0.1f;          // seconds
    std::vector<DamageFXPosition> Positions;  // one is drawn each time; with none it stays where it is

    int CurrentPositionIdx = 0;

private:
    void Trigger();

    std::vector<Ref<ParticleEmitter>> m_particleSystems;
    std::vector<Ref<SoundSource>> m_audioSources;
    Ref<ZRPointLight> m_light;
    bool m_active = false;
    float m_retriggerTimer = 0;  // seconds
    float m_flashTimer = 0;      // from 1 down to 0
};
