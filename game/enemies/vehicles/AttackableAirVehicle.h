#pragma once

#include <optional>
#include <vector>

#include "engine/scene/Layers.h"
#include "game/enemies/vehicles/AttackableVehicle.h"

class Turret;

// An aircraft. Shot down, it dives, rolling, at whatever lies ahead and below, and blows up there. At the end of its
// path it is gone. Its turrets fire if its spawner has the flag WeaponsActive.
class AttackableAirVehicle final : public AttackableVehicle {
public:
    enum class EState { Flying, Dead };

    static void Describe(Fields<AttackableAirVehicle>& f);

    AttackableLockType BaseType() const override { return AttackableLockType::Flying; }
    void Init(bool forceReinitMaterials) override;
    void OnSpawn(Spawner& spawner) override;
    void OnKilled(const AttackInfo* attack) override;
    void OnReturnToPool() override;
    void OnFrame(float dt) override;

private:
    struct Crash {
        Vec3 startPos;
        Vec3 pos;
        float totalTime = 0;  // seconds; 0 blows it up at once
        float timeFallen = 0;
    };
    struct Life {
        EState state = EState::Flying;
        std::optional<Crash> crash;
    };

    void MoveToStartOfSpline(const Spawner& spawner);
    bool HasOutflownItsPath() const;
    void Dive(float dt);
    Crash SetupCrash() const;
    Crash SetupFixedCrash() const;
    Crash SetupImmediateCrashExplosion() const;

    Ref<SceneObject> m_FirstExplosionTemplate;   // when it is hit
    Ref<SceneObject> m_SecondExplosionTemplate;  // at the end of the dive, with a blast
    std::vector<Ref<Turret>> m_Turrets;
    LayerMask RaycastMask;  // what it can dive into

    Life m_life;
};
