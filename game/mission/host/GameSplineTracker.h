#pragma once

#include "engine/core/Ref.h"
#include "game/mission/PathTracker.h"

class GameSpline;

// How far along its path the knight has come.
class GameSplineTracker : public PathTracker {
public:
    void Init(GameSpline* spline);
    void Update(Vec3 position);  // in the world

    int GetFurthestControlPointPassed() const { return m_iFurthestControlPointPassed; }
    bool EndReached() const;
    bool PassedLastCheckpoint() const;  // of the whole mission, over all sections of a patrol

    Ref<GameSpline> m_Spline;
    int m_iFurthestControlPointPassed = -1;
};
