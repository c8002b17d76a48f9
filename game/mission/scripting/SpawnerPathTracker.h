#pragma once

#include "engine/core/Ref.h"
#include "game/mission/PathTracker.h"

class Spawner;
enum class EWPCommand;

// How far along its spawner's path a unit has come.
class SpawnerPathTracker : public PathTracker {
public:
    void Init(Spawner& spawner);
    void Update(Vec3 position);  // in the world

    int GetFurthestWaypointPassed() const { return m_iFurthestWaypointPassed; }
    int GetLastPointIndex() const;
    bool EndReached() const { return m_iFurthestPointPassed >= GetLastPointIndex(); }
    // In the world, from the furthest waypoint passed onwards; zero when there is none.
    Vec3 GetPositionNextWaypointWithCommand(EWPCommand kind) const;

    Ref<Spawner> m_Spawner;
    int m_iFurthestWaypointPassed = -1;
};
