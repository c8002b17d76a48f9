#pragma once

#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "game/enemies/BehaviourHandlerBase.h"

class BehaviourHandlerWaypointMovement;
class CustomSpawnLocationData;
class Spawner;
class SpawnerBase;
enum class AttackSource;
enum class AttackType;

struct SpawnUnitsLife {
    enum class ESpawningState { Not, Spawning, Spawned };

    ESpawningState m_spawningState = ESpawningState::Not;
    Ref<Spawner> m_thisUnitSpawner;  // that of the carrier
    Ref<SpawnerBase> m_SpawnerBase;  // that of its passengers
    std::vector<Ref<CustomSpawnLocationData>> m_aCustomSpawnLocData;
    float CountdownTimer = 0;  // seconds until it closes
    bool m_bUnitsHaveMovedOut = false;
    std::optional<std::pair<AttackType, AttackSource>> m_killedBy;
};

// Makes its unit a carrier. On a SpawnUnits command it halts, the command's spawner fills the places on board (the
// CustomSpawnLocationData below it), and the "Spawn" clip plays, which lets them out with AllowSpawnedUnitsToMove.
// Until then the carrier has its armour buff.
class BehaviourHandlerSpawnUnits : public BehaviourHandlerBase, public SpawnUnitsLife {
public:
    static void Describe(Fields<BehaviourHandlerSpawnUnits>& f);
    static CustomSpawnLocationData* GetCustomSpawnLocationDataByID(
        std::span<const Ref<CustomSpawnLocationData>> locations, int id);

    void Init() override;
    void UnInit() override;
    void OnFrame(float dt) override;
    void ProcessCommand(const WaypointCommand& command) override;
    virtual void OnSpawned(Spawner& spawner);
    virtual void AllowSpawnedUnitsToMove();

    void KillAllSpawnedUnits(AttackType type, AttackSource source);  // those that are still on board
    bool HasFinishedSpawning() const { return m_bUnitsHaveMovedOut; }
    ESpawningState GetSpawningState() const { return m_spawningState; }
    std::string GetFirstSpawnerUnitID();  // empty for a carrier without passengers
    void FindFirstSpawnerBase();

protected:
    virtual void HandleWaypointCommand_SpawnUnits(const WaypointCommand& command);
    virtual void Update_SpawnUnits();

    void CollectSpawnLocations();
    void BeginSpawning();
    bool ProcessSpawning();  // whether the last passenger has now been placed
    void Halt();
    std::vector<Spawner*> PassengerSpawners() const;

    Ref<BehaviourHandlerWaypointMovement> m_movementBH;  // none on a drop pod

private:
    SpawnerBase* FindSpawnerBaseAlongSpline() const;
    void CountDownToClosing(float dt);

    std::string DeployAudioID;
    std::string CloseAudioID;
    float CloseTimer = 2;                        // seconds after the last passenger has been placed
    float m_delayRemoveArmorBuffAfterSpawn = 1;  // seconds after they are let out

    bool Closed = false;  // outlasts a life
};

// A carrier with an open bed: its passengers ride along from the start, and jump off once it stands.
class BehaviourHandlerSpawnVisibleUnits final : public BehaviourHandlerSpawnUnits {
public:
    static void Describe(Fields<BehaviourHandlerSpawnVisibleUnits>& f);

    void UnInit() override;
    void OnFrame(float dt) override;
    void OnSpawned(Spawner& spawner) override;

protected:
    void HandleWaypointCommand_SpawnUnits(const WaypointCommand& command) override;
    void Update_SpawnUnits() override;

private:
    float m_fVehicleUnitsArmorBuff = 10;  // the passengers take this much less damage while they ride
    std::string m_StopAudioID;

    bool m_unitsAllowedToMoveOut = false;
};
