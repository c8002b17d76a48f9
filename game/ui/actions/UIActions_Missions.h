#pragma once

#include "engine/core/PerRun.h"

// Which mission the player has picked on the mission screens: a level index, -1 for none.
class UIActions_Missions {
public:
    static int GetSelectedMissionIndex() { return PerRun<UIActions_Missions>().m_selectedMissionIndex; }
    static void SetCurrentMission(int missionIndex) {
        PerRun<UIActions_Missions>().m_selectedMissionIndex = missionIndex;
    }

private:
    int m_selectedMissionIndex = -1;
};
