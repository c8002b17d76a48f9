/*
 * Small helpers through which the effect components spawn templates and drive groups of emitters.
 * They keep no state, and empty entries in a group are passed over, so callers need not check
 * their lists.
 */
#include "game/combat/effects/Effects.h"

#include <algorithm>

#include "engine/effects/ParticleEmitter.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/cameras/CameraManager.h"

SceneObject* Effects::Spawn(const SceneObject* effectTemplate, Vec3 position, Quat rotation) {
    if (!effectTemplate) return nullptr;
    return &ZRPoolManager::AllocFromPool(*effectTemplate, ZRPoolManager::EObjectType::FX, position, rotation);
}

void Effects::Play(Emitters emitters) {
    for (ParticleEmitter* emitter : emitters)
        if (emitter) emitter->Play();
}

void Effects::SetPlaying(Emitters emitters, bool playing) {
    if (playing) return Play(emitters);
    // Only ends the emission; StopAndClear also removes the particles already in the air.
    for (ParticleEmitter* emitter : emitters)
        if (emitter) emitter->Stop();
}

void Effects::StopAndClear(Emitters emitters) {
    for (ParticleEmitter* emitter : emitters) {
        if (!emitter) continue;
        emitter->Stop();
        emitter->Clear();
    }
}

// False for an empty group, so an owner that waits on this alone is finished at once.
bool Effects::AnyPlaying(Emitters emitters) {
    return std::ranges::any_of(emitters, [](const ParticleEmitter* emitter) { return emitter && emitter->IsLive(); });
}

void Effects::ShakeCamera() {
    if (CameraManager* cameras = CameraManager::GetInstance()) cameras->TriggerSmallShake();
}
