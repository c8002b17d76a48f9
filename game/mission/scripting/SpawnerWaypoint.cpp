/*
 * Describes the data fields of path points and waypoints, and reads the short text forms of a
 * waypoint's commands and listener. Each command's text is parsed by WaypointCommand itself.
 */
#include "game/mission/scripting/SpawnerWaypoint.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/mission/scripting/SpawnerBase.h"

void SpawnerPathPoint::Describe(Fields<SpawnerPathPoint>& f) {
    f.Base<PathPoint>();
    FIELD(m_iWaypoint);
    FIELD(m_fWidthScale);
}

void SpawnerWaypoint::Describe(Fields<SpawnerWaypoint>& f) {
    f.Base<SpawnerPathPoint>();
    f.Field("command", &SpawnerWaypoint::lWaypointCommand).Unwrapped();
    FIELD(m_KeyEventResponder).Unwrapped();
    FIELD(CoverPointID);
    FIELD(FindNearestCover);
    FIELD(UnitsSpawnerBase);
    f.Shorthand("do", &SpawnerWaypoint::ReadCommands);
    f.Shorthand("listener", &SpawnerWaypoint::ReadListener);
}

// The list is cleared first, so a second reading replaces the commands. Reading stops at the first
// command that fails, which stays in the list as its last entry, after those already read.
bool SpawnerWaypoint::ReadCommands(std::string_view text) {
    lWaypointCommand.clear();
    return std::ranges::all_of(Strings::Words(text, ","),
                               [&](std::string_view command) { return lWaypointCommand.emplace_back().Read(command); });
}

bool SpawnerWaypoint::ReadListener(std::string_view text) {
    m_KeyEventResponder.SetListenerID(std::string(text));
    // Any text will do as an ID, so this cannot fail.
    return true;
}

bool SpawnerWaypoint::HasCommand(EWPCommand kind) const {
    return std::ranges::count(lWaypointCommand, kind, &WaypointCommand::eWaypointCommand) > 0;
}
