#pragma once

#include <memory>
#include <string>

#include "game/combat/AttackableObject.h"
#include "game/mission/scripting/SpawnerWaypoint.h"
#include "game/mission/scripting/WaypointCommandSequencer.h"

class SpawnerPathTracker;

// How far a unit has come along its path and through its orders. It forgets this in its pool.
struct WaypointProgress {
    std::shared_ptr<SpawnerPathTracker> m_PathTracker;  // none on a path of fewer than two waypoints
    int m_iLastWaypointPassed = -1;                     // the last whose commands it has begun
    int m_iLastWaypointCommandExecuted = -1;            // the next of that one's commands to run
    const SpawnerWaypoint* m_SpawnerWaypointWithCommandsBeingProcessed = nullptr;
    WaypointCommandSequencer::Run m_currentWaypointCommandSequencer;
};

// A unit that follows its spawner's path, and carries out the commands of each waypoint that it passes.
class AttackableWaypointNPC : public AttackableObject, public WaypointProgress {
public:
    static void Describe(Fields<AttackableWaypointNPC>& f);

    void Init(bool forceReinitMaterials) override;
    void OnSpawn(Spawner& spawner) override;
    void OnProcessCommand(SceneObject* target, const WaypointCommand* command) override;
    void ListenToWaypoint(int index);  // to the key events that it names, in place of an earlier one's
    void OnUnregisterCurrentWaypointEvents();
    void HandleWaypointCommand_Despawn(const WaypointCommand& command);

    // Events of its clips.
    void OnStartMoving() { OnUnregisterCurrentWaypointEvents(); }
    void AllowSpawnedUnitsToMove();

    Vec3 GetSpawnOfset() const { return m_vSpawnOfs; }
    int GetLastWaypointPassed() const { return m_iLastWaypointPassed; }
    std::string GetSpawnerName() const;
    WaypointCommandSequencer::Run* GetWaypointCommandSequencer();  // none unless it is running a sequence

    void OnReturnToPool() override;
    void OnFrame(float dt) override;

private:
    bool RunCommand(const WaypointCommand& command, float dt);  // whether it is done
};

// Takes the event that ends an attack, on a model whose unit has no attack handler to hear it.
class AttackableAnimationEventDoNothing final : public Component {
public:
    static void Describe(Fields<AttackableAnimationEventDoNothing>& f);

    void OnAttackAnimFinished() {}
};
