#pragma once

#include <stdexcept>

#include "engine/session/Session.h"
#include "game/screens/mission/map/MapElements.h"
#include "game/screens/mission/map/MissionModel.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"
#include "game/shell/FrontEnd.h"
#include "tests/support/TestWorld.h"

// The campaign map with all of its eleven buttons on the last two pages. Chapter 2 has borrowed the missions of
// chapter 1.
struct BusyMap {
    BusyMap() {
        Do("set player past HB02 \n scene FrontEnd \n wait screen Home \n go to screen CampaignMap \n wait screen "
           "CampaignMap");
        const MapElements& map = *FrontEnd::GetInstance()->GetMapElements();
        SceneObject* second = map.GetMissionModel(1, 0)->Object().Parent();
        for (int mission = 0; mission < 4; ++mission)
            map.GetMissionModel(0, mission)->Object().Copy({.parent = second});
        Do("wait 20");  // until all that is new has opened
        Page().ForceScrollPosition(2, true);
        Do("wait 2");
    }

    static UIScreen_CampaignMap& Page() { return *UIScreen_CampaignMap::GetInstance(); }
    static void Do(std::string_view lines) {
        if (const std::string failure = Session().Run(lines); !failure.empty()) throw std::runtime_error(failure);
    }

    // Goes to and fro between the two pages without a rest.
    void StepTurning() {
        if (Page().ScreenIsSettled())
            Page().DisplayedChapterIsPatrols() ? Page().GoToPrevChapter() : Page().GoToNextChapter();
        world.Step();
    }

    TestWorld world;
};
