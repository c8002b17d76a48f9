#pragma once

#include <string>
#include <vector>

#include "game/combat/shots/Projectile.h"

class ParticleEmitter;
class SoundSource;

// A shell or bomb that is lobbed in an arc. With an AttackableProjectile beside it, it can be shot down.
class ProjectileBomb final : public Projectile {
public:
    static constexpr float k_fOffScreenYThreshold = -100;  // metres; below it, it has missed the world
    static constexpr float k_fTimeBeforeDespawn = 2;       // seconds

    static void Describe(Fields<ProjectileBomb>& f);

    void Launch(AttackableObject& parent, const Shot& shot) override;
    void OnKilled(const AttackInfo* attack) override;
    void SetVisible(bool enable);

    void OnReturnToPool() override;
    void OnCreated() override;
    void OnFrame(float dt) override;

    Ref<Renderer> MainRenderer;
    Ref<ParticleEmitter> SmokeParticles;         // may be none
    Ref<SceneObject> ShotDownExplosionTemplate;  // may be none
    Ref<SceneObject> ThreatIndicator;            // a child that fades in and faces the camera; may be none
    // The arc: see GetVelocityForShot.
    float Gravity = 9.81f;  // metres per second squared
    float BaseTrajectoryHeight = 5;
    float HeightScaleByRange = 0.35f;
    float TargetHeightAdjust = -3;
    float m_clampVelocity = 0;  // metres per second; 0 is no limit
    bool FreefallBomb = false;  // points along its way and rolls
    bool Skull = false;         // points along its way; with neither it tumbles
    std::string ZRAudioID;
    std::string LoopingAudioID;

private:
    HitRules GetHitRules() const override { return {.passesParent = true}; }
    void OnDeath() override;
    void Fly(float dt);
    void SetTargetable(bool targetable);
    void UpdateOrientation();
    void UpdateThreatIndicator();
    void StopLoop();

    struct Arc {
        Vec3 velocity;
        float flightTime = 0;  // seconds, both
        float expectedFlightTime = 0;
        Ref<Renderer> marker;
        Ref<SoundSource> loop;
    } m_arc;
    std::vector<Ref<Collider>> m_colliders;
};
