#pragma once

#include <optional>

#include "game/combat/AttackableObject.h"
#include "game/mission/scripting/SpawnerPathTracker.h"

class Animator;

// A simple unit that walks its spawner's path and then keeps its distance in front of the walker. It only steers: its
// clips carry it.
class AttackableMeleeOpponent final : public AttackableObject {
public:
    enum class EState { Idle, WaypointFollowing, Melee, Dying };

    static constexpr float c_fSteeringTargetDistFowards = 8;  // metres
    static constexpr float c_fTurnRate = 100;                 // degrees per second

    static void Describe(Fields<AttackableMeleeOpponent>& f);

    void Init(bool forceReinitMaterials) override;
    void OnSpawn(Spawner& spawner) override;
    void PlaySoundEvent(const std::string& soundID);  // an event of its clips

    void OnReturnToPool() override;
    void OnFrame(float dt) override;

    float TargetDistanceFromPlayer = 10;  // metres

private:
    void Walk(float dt);

    Ref<Animator> m_Animator;
    std::optional<SpawnerPathTracker> m_PathTracker;
    EState m_eState = EState::Idle;
};
