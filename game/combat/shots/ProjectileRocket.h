#pragma once

#include <string>
#include <vector>

#include "game/combat/shots/Projectile.h"

class ParticleEmitter;

// A shell or rocket that flies straight.
class ProjectileRocket final : public Projectile {
public:
    static constexpr float k_fFlightTimeBeforeDespawn = 3;  // seconds, both
    static constexpr float k_fTimeBeforeDespawn = 2;

    static void Describe(Fields<ProjectileRocket>& f);

    void Launch(AttackableObject& parent, const Shot& shot) override;
    void SetVisible(bool enable);

    void OnReturnToPool() override;
    void OnFrame(float dt) override;

    float Speed = 10;  // metres per second
    Ref<ParticleEmitter> SmokeParticles;
    std::vector<Ref<ParticleEmitter>> m_extraParticleSystems;
    bool m_delayParticleEmission = false;  // no smoke in the first frames, where it would hide the muzzle
    Ref<Renderer> MainRenderer;
    std::vector<Ref<Renderer>> ExtraRenderers;
    std::vector<Ref<SceneObject>> Glows;
    std::string TrailAudioID;

private:
    HitRules GetHitRules() const override { return {.passesParent = true}; }
    void OnDeath() override { SetVisible(false); }
    void Fly(float dt);
    void SetSmokeEmission(bool on);

    int m_framesUntilSmoke = 0;
};
