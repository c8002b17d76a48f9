/*
 * Describes a patrol spawner's settings, and puts a given melee definition into each Melee command
 * of its waypoints, leaving other commands as they are.
 */
#include "game/mission/patrol/PatrolSpawner.h"

#include "engine/data/Fields.h"

void PatrolSpawner::Describe(Fields<PatrolSpawner>& f) {
    f.Base<Spawner>();
    FIELD(m_spawnerType);
    FIELD(IsEndMelee);
}

void PatrolSpawner::SetMeleeDef(const std::shared_ptr<DataAsset>& def) {
    for (SpawnerWaypoint& waypoint : m_Waypoints)
        for (WaypointCommand& command : waypoint.lWaypointCommand)
            if (command.eWaypointCommand == EWPCommand::Melee) command.oCommandAssetParam = def;
}
