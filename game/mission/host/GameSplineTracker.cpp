#include "game/mission/host/GameSplineTracker.h"

#include "engine/scene/SceneObject.h"
#include "game/mission/host/GameSpline.h"

void GameSplineTracker::Init(GameSpline* spline) {
    m_Spline = spline;
    m_iFurthestControlPointPassed = 0;
    Restart();
}

void GameSplineTracker::Update(Vec3 position) {
    if (m_Spline && Follow(m_Spline->GetPoints(), m_Spline->Object().PointToLocal(position)))
        m_iFurthestControlPointPassed = m_iFurthestPointPassed / m_Spline->GetNumSubdivSteps();
}

bool GameSplineTracker::EndReached() const {
    return m_Spline && m_iFurthestPointPassed >= std::ssize(m_Spline->GetPoints()) - 1;
}

bool GameSplineTracker::PassedLastCheckpoint() const { return false; }
