#include "game/mission/host/ActiveLevelActionList.h"

#include "game/mission/host/GameSpline.h"
#include "game/mission/host/LevelActions.h"

ActiveLevelActionList::ActiveLevelActionList(std::vector<std::shared_ptr<LevelAction>> actions, GameSpline& spline,
                                             int controlPoint)
    : m_Spline(&spline), m_iSplineControlPoint(controlPoint), m_Actions(std::move(actions)) {}

bool ActiveLevelActionList::Process(float fTimeStep) {
    for (; m_iCurrentAction < m_Actions.size(); ++m_iCurrentAction)
        if (!m_Actions[m_iCurrentAction]->InternalProcess(fTimeStep)) return false;
    for (size_t i = m_iFirstAction; i < m_Actions.size(); ++i) m_Actions[i]->OnEndOfEventList();
    return true;
}

bool ActiveLevelActionList::SkipToCheckpoint() {
    while (m_iCurrentAction < m_Actions.size())
        if (dynamic_cast<const LevelAction_Checkpoint*>(m_Actions[m_iCurrentAction++].get())) break;
    m_iFirstAction = m_iCurrentAction;
    return m_iCurrentAction < m_Actions.size();
}
