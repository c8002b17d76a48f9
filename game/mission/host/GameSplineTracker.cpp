#include "game/mission/host/GameSplineTracker.h"

#include "engine/scene/SceneObject.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/patrol/PatrolManager.h"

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

bool GameSplineTracker::PassedLastCheckpoint() const {
    if (!m_Spline) return false;
    const PatrolManager* patrol = PatrolManager::GetInstance();
    if (!patrol) {
        const int checkpoint = m_Spline->FindLastCheckpoint();
        return checkpoint >= 0 && checkpoint < m_iFurthestControlPointPassed;
    }
    const std::vector<GameSpline*> splines = patrol->GetGameSplines();
    const auto own = std::ranges::find(splines, m_Spline.Get());
    const ptrdiff_t walked = own == splines.end() ? 0 : own - splines.begin();
    for (ptrdiff_t section = std::ssize(splines) - 1; section >= 0; --section)
        if (const int checkpoint = splines[section]->FindLastCheckpoint(); checkpoint >= 0)
            return walked > section || (walked == section && m_iFurthestControlPointPassed >= checkpoint);
    return false;
}
