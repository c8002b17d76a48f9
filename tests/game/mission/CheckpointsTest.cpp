#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/scene/Scenes.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/host/GameplayRoot.h"
#include "game/mission/host/LevelActions.h"
#include "tests/support/MissionWorld.h"

namespace checkpoints_test {

struct Fall {
    const char* before;  // lines of a session
    const char* after;
};

std::vector<int> CheckpointsOfThePath() {
    std::vector<int> points;
    for (GameSplineControlPoint& point : Scenes::Find<GameplayRoot>()->StartGameSpline->GetControlPoints())
        if (std::ranges::any_of(point.GetLevelActions(), [](const auto& action) {
                return dynamic_cast<const LevelAction_Checkpoint*>(action.get());
            }))
            points.push_back(point.m_iControlPoint);
    return points;
}

void FallAndWin(const char* level, std::initializer_list<Fall> falls) {
    MissionWorld mission;
    mission.Do(std::string("rate 30 \n mission ") + level);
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

TEST(Checkpoints, TheFirstMissionGoesOnFromEachAndIsWon) {
    FallAndWin(
        "RS01",
        {{"wait units Pit", "wait object Waking/LeftScaffold inactive within 1 \n wait units Pit"},
         {"wait point 11 within 90 \n wait units Yard",
          "expect point 10 \n expect objective ClearThePit Success \n expect no units Yard \n wait music Fight"},
         {"wait point 15 within 120", "expect point 13 \n expect no point 14 \n expect objective HoldTheYard Success"},
         {"wait units Captain within 60", "expect point 18 \n expect no units Captain"}});
}

TEST(Checkpoints, TheCausewayGoesOnFromEachAndIsWon) {
    FallAndWin("RS02",
               {{"wait units Ferry within 60", "expect no units Ferry \n expect no objective HoldTheFerry Success"},
                {"wait units Train within 200", "expect objective HoldTheFerry Success \n expect no units Train"},
                {"wait units Skiffs within 120", "expect objective ClearTheTrain Success"},
                {"wait units Mill within 120", "wait music Fight \n expect no units Mill"},
                {"wait units Wheels within 150",
                 "expect objective BlowUpThePowder Success \n "
                 "expect object Clearing active \n expect object MillSails/Wheel inactive"}});
}

TEST(Checkpoints, TheTitheTrainGoesOnFromEachAndIsWon) {
    FallAndWin("RS04",
               {{"wait units Rider within 40", "expect point 1 \n wait units Rider"},
                {"wait units Halt within 60", "expect no point 4 \n expect no units Rider \n wait units Halt"},
                {"wait units Mortar within 120", "expect objective ClearTheHalt Success \n expect no units Mortar"},
                {"wait units Train within 90", "expect objective SilenceTheMortars Success \n wait units Train"},
                {"wait units Border within 90", "expect no units Train \n wait units Border"},
                {"wait units Carrier within 120", "expect objective StopTheConvoy Success \n expect no units Train"}});
}

// A fall two seconds after each checkpoint of the path, and then the victory.
TEST(Checkpoints, TheOtherStoriesGoOnFromEachAndAreWon) {
    for (const std::string level : {"RS03", "HB01", "HB02"}) {
        SCOPED_TRACE(level);
        MissionWorld mission;
        mission.Do("rate 30 \n set fitting gear \n mission " + level);
        for (const int point : CheckpointsOfThePath()) {
            SCOPED_TRACE(point);
            mission.Do(fmt::format("autoplay skilled \n wait point {} within 200 \n wait 2", point));
            mission.Do("autoplay off \n fell the knight \n wait screen FailureScreen");
            mission.Host().ExitUI(EExitUIType::Revive);
            mission.Deploy();
            mission.Do(fmt::format("expect no point {}", point + 1));
        }
        mission.Do("finish skilled \n expect outcome Success");
    }
}

// Its checkpoint lies within the actions of the stop.
TEST(Checkpoints, WhoeverFallsAtTheBorderStandsThereAgain) {
    MissionWorld mission;
    mission.Do("rate 30 \n mission RS04 Kill");
    mission.MoveKnight({50, 0, 607});
    mission.Do("wait units BorderGuard \n fell the knight \n wait screen FailureScreen");
    mission.Host().ExitUI(EExitUIType::Revive);
    mission.Deploy();
    mission.Do("wait units BorderGuard \n wait 8 \n expect no point 12");
}

TEST(Checkpoints, WhoeverFallsLateInABulwarkGoesOnFromHalfWay) {
    for (const auto& [level, saved] :
         {std::pair{"RS03", "SaveTheEngineers"}, {"HB01", "SaveTheTank"}, {"HB02", "SaveTheWardens"}}) {
        SCOPED_TRACE(level);
        MissionWorld mission;
        mission.Do(fmt::format("rate 30 \n set fitting gear \n mission {} Protect \n autoplay skilled", level));
        mission.Do(fmt::format("wait objective {} Success within 100 \n wait 8", saved));
        mission.Do("autoplay off \n fell the knight \n wait screen FailureScreen");
        mission.Host().ExitUI(EExitUIType::Revive);
        mission.Deploy();
        mission.Do(fmt::format("expect objective {} Success \n finish skilled \n expect outcome Success", saved));
    }
}

TEST(Checkpoints, WhoeverFallsToTheRagewraithHasStillSavedTheEngineers) {
    MissionWorld mission;
    mission.Do(
        "rate 30 \n set fitting gear \n mission RS03 Protect \n autoplay skilled \n wait units Wraith within 200");
    mission.Do("autoplay off \n fell the knight \n wait screen FailureScreen");
    mission.Host().ExitUI(EExitUIType::Revive);
    mission.Deploy();
    mission.Do("expect objective SaveTheEngineers Success \n wait units Wraith within 20");
}

TEST(Checkpoints, ABrokenBarrierDoesNotStandAgainWhereTheRaceGoesOn) {
    for (const auto& [place, z] : {std::pair{"Cutting", 437.f}, {"Border", 775.f}}) {
        MissionWorld mission;
        mission.Do("rate 30 \n mission RS04 Time");
        mission.MoveKnight({50, 0, z});
        mission.Do("step 5 \n fell the knight \n wait screen FailureScreen");
        mission.Host().ExitUI(EExitUIType::Revive);
        mission.Deploy();
        mission.Do(fmt::format("expect object {}/ScrapGate/Whole inactive", place));
    }
}

}  // namespace checkpoints_test
