#include "engine/data/ClassRegistry.h"
#include "engine/effects/CanvasParticles.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/effects/ParticleRenderer.h"
#include "engine/effects/RibbonRenderer.h"
#include "engine/effects/SpriteRenderer.h"

void RegisterEffectClasses() {
    ClassRegistry::Add<CanvasParticles>();
    ClassRegistry::Add<LineRenderer>();
    ClassRegistry::Add<ParticleEmitter>();
    ClassRegistry::Add<ParticleRenderer>();
    ClassRegistry::Add<SpriteRenderer>();
    ClassRegistry::Add<TrailRenderer>();
}
