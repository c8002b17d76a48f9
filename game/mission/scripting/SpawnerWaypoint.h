#pragma once

#include <string>
#include <vector>

#include "game/mission/Path.h"
#include "game/mission/scripting/KeyEventResponder.h"
#include "game/mission/scripting/WaypointCommand.h"

class SpawnerBase;

struct SpawnerPathPoint : PathPoint {
    static void Describe(Fields<SpawnerPathPoint>& f);

    int m_iWaypoint = -1;
    float m_fWidthScale = 1;  // of the spawner's half width
};

// An authored point of a spawner's path, with what a unit does when it passes it.
struct SpawnerWaypoint : SpawnerPathPoint {
    static void Describe(Fields<SpawnerWaypoint>& f);

    KeyEventResponder& GetKeyEventResponder() { return m_KeyEventResponder; }
    bool HasCommand(EWPCommand kind) const;

    std::vector<WaypointCommand> lWaypointCommand;
    KeyEventResponder m_KeyEventResponder;  // heard from the first command on, until the next waypoint
    std::string CoverPointID;               // these three are notes for authors
    bool FindNearestCover = false;
    Ref<SpawnerBase> UnitsSpawnerBase;

private:
    bool ReadCommands(std::string_view text);
    bool ReadListener(std::string_view text);
};
