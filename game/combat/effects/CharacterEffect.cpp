/*
 * Starts an effect as it is taken from the pool and tells its owner when it is over.
 * OnAllocFromPool sets off sound, shake, particles, light or explosion, OnFrame advances them, and
 * CharacterEffects polls IsFinished to know when to give the object back. Since objects are used
 * again, each start must set the timers and flags afresh.
 */
#include "game/combat/effects/CharacterEffect.h"

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "game/combat/effects/Effects.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/rendering/ZRPointLight.h"

void CharacterEffect::Describe(Fields<CharacterEffect>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_cameraShakeType);
    FIELD(m_customShakeForce);
    FIELD(m_customShakeDuration);
    FIELD(m_effectAudioID);
}

void CharacterEffect::OnAllocFromPool() {
    ZRAudio::Play(m_effectAudioID, Object().Position());  // it outlasts the effect, so it does not ride on it
    CameraManager* cameras = CameraManager::GetInstance();
    // Without a camera manager the sound still plays, and only the shake is left out.
    if (!cameras) return;
    switch (m_cameraShakeType) {
    case CameraShakeType::Small: return cameras->TriggerSmallShake();
    case CameraShakeType::Big: return cameras->TriggerBigShake();
    case CameraShakeType::Custom: return cameras->TriggerCustomShake(m_customShakeForce, m_customShakeDuration);
    }
}

void CharacterEffectParticles::Describe(Fields<CharacterEffectParticles>& f) {
    f.Base<CharacterEffect>();
    FIELD(Emitters);
    FIELD(Light);
    FIELD(LightIntensity);
    FIELD(LightDuration);
    FIELD(LightFlicker);
    FIELD(ParticleAudioID);
    FIELD(ParticleAudioRadius);
    FIELD(ParticleAudioMinTime);
    FIELD(ParticleAudioMaxTime);
}

void CharacterEffectParticles::OnAllocFromPool() {
    CharacterEffect::OnAllocFromPool();
    // The timer is the share of the light's life that remains, and 0 stands for no light.
    // UpdateLight follows at once, so that the light does not begin with what its last use left.
    m_fLightTimer = Light ? 1 : 0;
    UpdateLight();
    // The first sound comes one second after the start; only the later gaps are drawn from the
    // minimum and maximum.
    m_fSoundTimer = ParticleAudioID.empty() ? 0 : 1;
    Effects::Play(Emitters);
}

void CharacterEffectParticles::UpdateLight() const {
    if (!Light) return;
    // The curve runs forward while the timer runs down. A flicker of 0.3 multiplies it by a new
    // random factor from 0.7 to 1 at each update.
    Light->LightData.fIntensity =
        SharedRandom::Range(1 - LightFlicker, 1.f) * LightIntensity.Evaluate(1 - m_fLightTimer);
    Light->SetEnabled(m_fLightTimer > 0);
}

void CharacterEffectParticles::OnFrame(float dt) {
    if (m_fLightTimer > 0) {
        // With a duration of 0.5 seconds, a step of 0.1 takes 0.2 off the timer. A duration of 0
        // ends the light in the first frame, and the update at 0 switches it off.
        m_fLightTimer = LightDuration > 0 ? std::max(0.f, m_fLightTimer - dt / LightDuration) : 0;
        UpdateLight();
    }
    // The light is advanced first because IsFinished reads its timer. The countdown is the last
    // test, so it stands still once the effect is over.
    if (m_fSoundTimer <= 0 || IsFinished() || (m_fSoundTimer -= dt) > 0) return;
    ZRAudio::Play(ParticleAudioID,
                  Object().Position() + SharedRandom::Range(-ParticleAudioRadius, ParticleAudioRadius));
    m_fSoundTimer = SharedRandom::Range(ParticleAudioMinTime, ParticleAudioMaxTime);
}

bool CharacterEffectParticles::IsFinished() const { return m_fLightTimer <= 0 && !Effects::AnyPlaying(Emitters); }

// CleanUp can return an effect in mid-flight, so light and particles are ended here whether or not
// they had run out.
void CharacterEffectParticles::OnReturnToPool() {
    if (Light) Light->SetEnabled(false);
    Effects::StopAndClear(Emitters);
}

void CharacterEffectExplosion::Describe(Fields<CharacterEffectExplosion>& f) {
    f.Base<CharacterEffect>();
    f.Base<Explosion>();
}

void CharacterEffectExplosion::OnAllocFromPool() {
    CharacterEffect::OnAllocFromPool();
    Ignite(Object());
    // Counts as running from the start; OnFrame then follows IsBurning, and the effect is finished
    // when that turns false.
    m_bActive = true;
}

void CharacterEffectExplosion::ApplyBlastAOE(Vec3 start, Vec3 end, int level) {
    Blast(Object().Position(), start, end, level);
}
