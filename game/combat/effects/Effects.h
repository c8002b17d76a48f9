#pragma once

#include <span>

#include "engine/core/Ref.h"
#include "engine/math/Math.h"

class ParticleEmitter;
class SceneObject;

// What shots, explosions and wrecks all do with effects. Whatever is missing is skipped.
namespace Effects {

using Emitters = std::span<const Ref<ParticleEmitter>>;

// From the pool, and already in its place when it starts. None without a template.
SceneObject* Spawn(const SceneObject* effectTemplate, Vec3 position, Quat rotation = {});

void Play(Emitters emitters);
void SetPlaying(Emitters emitters, bool playing);  // off: what they have given off lives on
void StopAndClear(Emitters emitters);
bool AnyPlaying(Emitters emitters);

void ShakeCamera();  // a little

}  // namespace Effects
