/*
 * Adds the effect components to ClassRegistry, as one step of RegisterCombatClasses.
 * CharacterEffect is listed beside its two subclasses because it is also used by itself, as a
 * plain shake and sound.
 */
#include "engine/data/ClassRegistry.h"
#include "game/combat/effects/CharacterEffect.h"
#include "game/combat/effects/CharacterEffects.h"
#include "game/combat/effects/DamageFX.h"
#include "game/combat/effects/DamageFXElement.h"
#include "game/combat/effects/DecalManager.h"
#include "game/combat/effects/Disappearing_PoolObject.h"
#include "game/combat/effects/ExplosionDebris.h"
#include "game/combat/effects/ExplosionPooled.h"
#include "game/combat/effects/Fireball.h"
#include "game/combat/effects/LightningArc.h"
#include "game/combat/effects/ParticleObject.h"
#include "game/combat/effects/Volumes.h"

// CharacterEffectListEntry and DamageFXPosition have a Describe as well but are not listed: they
// are plain structs held in the fields of components, not components themselves.
void RegisterCombatEffectClasses() {
    ClassRegistry::Add<CharacterEffect>();
    ClassRegistry::Add<CharacterEffectExplosion>();
    ClassRegistry::Add<CharacterEffectParticles>();
    ClassRegistry::Add<CharacterEffects>();
    ClassRegistry::Add<DamageFX>();
    ClassRegistry::Add<DamageFXElement>();
    ClassRegistry::Add<DecalManager>();
    ClassRegistry::Add<Disappearing_PoolObject>();
    // Has no header of its own; it is declared in DamageFX.h.
    ClassRegistry::Add<EnemyDissolver>();
    ClassRegistry::Add<ExplosionDebris>();
    ClassRegistry::Add<ExplosionPooled>();
    ClassRegistry::Add<Fireball>();
    ClassRegistry::Add<LightningArc>();
    ClassRegistry::Add<ParticleObject>();
    ClassRegistry::Add<VolumeExplosion>();
    ClassRegistry::Add<VolumeTrails>();
}
