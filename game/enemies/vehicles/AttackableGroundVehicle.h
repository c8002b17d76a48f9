#pragma once

#include <string>

#include "game/enemies/vehicles/AttackableVehicle.h"

// A vehicle on wheels or tracks. It blows up where it stands, with its turrets and whoever is still on board, and
// leaves only a mark on the ground.
class AttackableGroundVehicle : public AttackableVehicle {
public:
    static void Describe(Fields<AttackableGroundVehicle>& f);

    AttackableLockType BaseType() const override { return AttackableLockType::LargeUnit; }
    void OnSpawn(Spawner& spawner) override;
    void OnKilled(const AttackInfo* attack) override;  // it is back in its pool when this returns

private:
    Ref<SceneObject> m_ExplosionTemplate;
    bool m_AOEExplosionOnKilled = false;  // the explosion hurts those around it
    std::string m_DeathDecal;
};
