#pragma once

#include "engine/core/PerRun.h"

// The map on which the player picks a mission.
class UIScreen_CampaignMap {
public:
    // Where it opens the next time.
    struct Opening {
        bool s_goToFurthestChapter = false;
        bool s_scrollFromPreviousChapter = false;
    };

    static Opening& NextOpening() { return PerRun<Opening>(); }
    static void GoToFurthestChapter(bool scrollFromPreviousChapter) {
        NextOpening() = {true, scrollFromPreviousChapter};
    }
};
