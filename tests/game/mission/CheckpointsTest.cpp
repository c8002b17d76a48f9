#include <gtest/gtest.h>

#include "game/mission/host/Game.h"
#include "tests/support/MissionWorld.h"

namespace checkpoints_test {

TEST(Checkpoints, TheFirstMissionGoesOnFromEachAndIsWon) {
    struct Fall {
        const char* before;  // lines of a session
        const char* after;
    };
    const Fall falls[] = {
        {"wait units Pit", "wait object Waking/LeftScaffold inactive within 1 \n wait units Pit"},
        {"wait point 11 within 90 \n wait units Yard",
         "expect point 10 \n expect objective ClearThePit Success \n expect no units Yard \n wait music Fight"},
        {"wait point 15 within 120", "expect point 13 \n expect no point 14 \n expect objective HoldTheYard Success"},
        {"wait units Captain within 60", "expect point 18 \n expect no units Captain"},
    };
    MissionWorld mission;
    mission.Do("rate 30 \n mission RS01");
    for (const Fall& fall : falls) {
        SCOPED_TRACE(fall.before);
        mission.Do("autoplay skilled");
        mission.Do(fall.before);
        mission.Do("autoplay off \n fell the knight \n wait screen FailureScreen");
        mission.Host().ExitUI(EExitUIType::Revive);
        mission.Deploy();
        mission.Do(fall.after);
    }
    mission.Do("finish skilled \n expect outcome Success");
}

}  // namespace checkpoints_test
