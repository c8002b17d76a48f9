/*
 * Starts, watches and ends the parts of an explosion on behalf of the component that owns it.
 * Ignite sets off shells, trails and particles, IsBurning is then polled until all are over, and
 * Quench clears the particles. Blast is separate and deals the damage when the owner asks for it.
 */
#include "game/combat/effects/Explosion.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/combat/AttackDef.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/effects/Effects.h"
#include "game/combat/effects/ExplosionDebris.h"
#include "game/combat/effects/Volumes.h"
#include "game/combat/shots/Projectile.h"

void Explosion::Describe(Fields<Explosion>& f) {
    FIELD(m_particles);
    FIELD(m_particleSubEmitters);
    FIELD(m_subVolumes);
    FIELD(m_subTrails);
    FIELD(m_AttackDef);
    FIELD(m_iCollisionLayers);
}

AttackInfo Explosion::GetAttackInfo(const AttackDef& def, int level) {
    AttackInfo attack;
    def.GetAttackInfo(attack, level);
    return attack;
}

void Explosion::Ignite(const SceneObject& object) {
    for (VolumeExplosion* shell : m_subVolumes)
        if (shell) shell->Trigger();
    for (VolumeTrails* trails : m_subTrails)
        if (trails) trails->Trigger();
    Effects::Play(m_particles);
    // Debris is optional and looked up at each ignition; IsBurning allows for none.
    m_Debris = object.Get<ExplosionDebris>();
}

bool Explosion::IsBurning() const {
    const auto isPlaying = [](const auto& volume) { return volume && volume->isPlaying; };
    return Effects::AnyPlaying(m_particles) || (m_Debris && m_Debris->IsActive()) ||
           std::ranges::any_of(m_subVolumes, isPlaying) || std::ranges::any_of(m_subTrails, isPlaying);
}

// Leaves shells and trails alone, since they end by their own timers.
void Explosion::Quench() {
    Effects::StopAndClear(m_particleSubEmitters);
    Effects::StopAndClear(m_particles);
}

void Explosion::Blast(Vec3 centre, Vec3 start, Vec3 end, int level) const {
    if (!m_AttackDef) return;
    AttackInfo attack = GetAttackInfo(*m_AttackDef, level);
    attack.HitPos = attack.SourcePos = attack.OriginPos = centre;
    attack.HitNormal = Math::kUp;
    // The ray runs twice the distance, so that a target at or just behind `end` is still met: from
    // 0 through 10 it reaches 20. Without a hit the damage is applied with no direct target.
    const std::optional<RayHit> hit = Physics::RaycastBetween(start, end + (end - start), m_iCollisionLayers);
    AttackableObjectManager::ApplyDamage(attack, hit ? Projectile::GetAttackable(hit->collider->Object()) : nullptr);
}
