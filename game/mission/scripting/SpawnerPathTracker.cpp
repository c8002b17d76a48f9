/*
 * Follows a unit along its spawner's path. Each update takes the world position into the spawner's
 * own space, lets the base class advance along the path points, and derives the waypoint from the
 * furthest point.
 */
#include "game/mission/scripting/SpawnerPathTracker.h"

#include "game/mission/scripting/Spawner.h"

void SpawnerPathTracker::Init(Spawner& spawner) {
    m_Spawner = &spawner;
    Restart();
}

void SpawnerPathTracker::Update(Vec3 position) {
    if (!m_Spawner || !Follow(m_Spawner->GetPoints(), m_Spawner->Object().PointToLocal(position))) return;
    // With 2 steps between waypoints, point 5 gives waypoint 2. The maximum keeps the waypoint
    // from falling back.
    m_iFurthestWaypointPassed =
        std::max(m_iFurthestWaypointPassed, m_iFurthestPointPassed / m_Spawner->GetNumSubdivSteps());
}

int SpawnerPathTracker::GetLastPointIndex() const {
    return m_Spawner ? static_cast<int>(m_Spawner->GetPoints().size()) - 1 : -1;
}

Vec3 SpawnerPathTracker::GetPositionNextWaypointWithCommand(EWPCommand kind) const {
    if (!m_Spawner) return {};
    // Before the first waypoint the index is -1, so the search starts at 0; it ends where
    // GetWayPoint finds none.
    for (int i = std::max(0, m_iFurthestWaypointPassed); const SpawnerWaypoint* waypoint = m_Spawner->GetWayPoint(i);
         ++i)
        if (waypoint->HasCommand(kind)) return m_Spawner->SampleAtWayPoint(i).vPos;
    return {};
}
