#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/enemies/AttackableWaypointNPC.h"
#include "game/mission/scripting/Spawner.h"
#include "tests/support/WalkerStage.h"

// Where a unit comes in, and its way. By default it stands 60 m before the walker and drives at it.
struct UnitRoute {
    std::string waypoints = R"(<point at="0 0 0"/><point at="0 0 500"/>)";
    std::string position = "0 0 60";
    float heading = 180;   // degrees
    std::string settings;  // further attributes of the spawner
    std::string children;  // of its object
};

// The walker's stage with all that other units need: bullets, marks, sounds, and spawners to bring them in.
class UnitField : public WalkerStage {
public:
    explicit UnitField(float framesPerSecond = 60);

    // No frame passes in these. A rig is a unit made of these components and children, with a tank's armour.
    AttackableWaypointNPC& Spawn(std::string_view name, const UnitRoute& route = {});
    AttackableWaypointNPC& SpawnRig(std::string_view parts, const UnitRoute& route = {});
    AttackableWaypointNPC& SpawnAgain();
    Spawner& LastSpawner() const { return *m_spawner; }

    static void Hit(AttackableObject& unit, AttackType type, float damage = 1e5f);  // from the walker's place
    const std::vector<float>& Watch(class NPCWeapon& weapon);  // the seconds from now at which it shoots
    Vec3 OnRoute(const AttackableObject& unit) const;          // its place in the last spawner's space
    static int CountActive(std::string_view templateName);     // of a pool

private:
    Ref<Spawner> m_spawner;
    int m_rigs = 0;
    std::vector<std::unique_ptr<std::vector<float>>> m_shots;
};
