#pragma once

#include <string>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Curve.h"
#include "game/combat/effects/Explosion.h"
#include "game/foundation/runtime/ZRPoolable.h"

class ZRPointLight;

// An effect that CharacterEffects plays, and takes back once it has finished. The plain one is a shake and a sound.
class CharacterEffect : public ZRPoolable {
public:
    enum class CameraShakeType { Small, Big, Custom };
    friend ENUM_NAMES(CameraShakeType, Small, Big, Custom);

    static void Describe(Fields<CharacterEffect>& f);

    virtual bool IsFinished() const { return true; }

    void OnAllocFromPool() override;

    CameraShakeType m_cameraShakeType = CameraShakeType::Small;
    float m_customShakeForce = 0;
    float m_customShakeDuration = 0;  // seconds
    std::string m_effectAudioID;
};

// Particles, with a flickering light and a sound that comes again and again while they last.
class CharacterEffectParticles final : public CharacterEffect {
public:
    static void Describe(Fields<CharacterEffectParticles>& f);

    bool IsFinished() const override;

    void OnAllocFromPool() override;
    void OnReturnToPool() override;
    void OnFrame(float dt) override;

    std::vector<Ref<ParticleEmitter>> Emitters;
    Ref<ZRPointLight> Light;
    Curve LightIntensity;        // over the light's life, 0 to 1
    float LightDuration = 0.5f;  // seconds
    float LightFlicker = 0.3f;   // the share by which it may dip
    std::string ParticleAudioID;
    float ParticleAudioRadius = 0;      // metres
    float ParticleAudioMinTime = 0.3f;  // seconds between two, both
    float ParticleAudioMaxTime = 0.6f;

private:
    void UpdateLight() const;

    float m_fLightTimer = 0;  // from 1 down to 0
    float m_fSoundTimer = 0;  // seconds
};

class CharacterEffectExplosion final : public CharacterEffect, public Explosion {
public:
    static void Describe(Fields<CharacterEffectExplosion>& f);

    bool IsFinished() const override { return !m_bActive; }
    void ApplyBlastAOE(Vec3 start, Vec3 end, int level);  // as ExplosionPooled's

    void OnAllocFromPool() override;
    void OnReturnToPool() override { Quench(); }
    void OnFrame(float /*dt*/) override { m_bActive = IsBurning(); }

private:
    bool m_bActive = false;
};
