#pragma once

#include <memory>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/scene/Layers.h"
#include "game/combat/AttackInfo.h"

class AttackDef;
class ExplosionDebris;
class ParticleEmitter;
class SceneObject;
class VolumeExplosion;
class VolumeTrails;
template <class T>
class Fields;

// The pieces of an explosion, for the components that run one.
class Explosion {
public:
    static void Describe(Fields<Explosion>& f);
    static AttackInfo GetAttackInfo(const AttackDef& def, int level);

    std::vector<Ref<ParticleEmitter>> m_particles;            // it lasts as long as they play
    std::vector<Ref<ParticleEmitter>> m_particleSubEmitters;  // only stopped with the others
    std::vector<Ref<VolumeExplosion>> m_subVolumes;
    std::vector<Ref<VolumeTrails>> m_subTrails;
    std::shared_ptr<AttackDef> m_AttackDef;  // of its blast; none is harmless
    LayerMask m_iCollisionLayers;            // on which the blast looks for a direct hit

protected:
    void Ignite(const SceneObject& object);
    bool IsBurning() const;
    void Quench();
    void Blast(Vec3 centre, Vec3 start, Vec3 end, int level) const;

private:
    Ref<ExplosionDebris> m_Debris;
};
