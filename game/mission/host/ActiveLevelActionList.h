#pragma once

#include <memory>
#include <vector>

#include "engine/core/Ref.h"

class GameSpline;
class LevelAction;

// The actions of a control point while they run: in order, and as many in a frame as are done at once.
class ActiveLevelActionList {
public:
    ActiveLevelActionList(std::vector<std::shared_ptr<LevelAction>> actions, GameSpline& spline, int controlPoint);

    bool Process(float fTimeStep);  // whether it has finished
    bool SkipToCheckpoint();        // past its first checkpoint action; whether any remain

    GameSpline* GetSpline() const { return m_Spline; }
    int GetSplineControlPoint() const { return m_iSplineControlPoint; }
    int GetCurrentAction() const { return static_cast<int>(m_iCurrentAction); }

private:
    Ref<GameSpline> m_Spline;
    int m_iSplineControlPoint;
    std::vector<std::shared_ptr<LevelAction>> m_Actions;
    size_t m_iCurrentAction = 0;
    size_t m_iFirstAction = 0;
};
