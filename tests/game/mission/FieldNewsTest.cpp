#include <gmock/gmock.h>

#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/mission/score/ScoreData.h"
#include "game/services/platform/AchievementManager.h"
#include "tests/support/RecordedEvents.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace field_news_test {

// What becomes of the knight in the field is told to the quests, the achievements, the career's statistics and the
// analytics.
struct FieldNews : TestGame {
    FieldNews() {
        PlayLines(
            "set player past HB02 \n scene Preloader \n wait screen Home within 60 \n promote player to 20 \n rate 30");
    }

    static int QuestCount(const std::string& slot) {
        Hub().SaveGameNow();
        return Store().GetInt("Quests." + slot + ".count", -1);
    }
    static int PatrolsWon() {
        return dynamic_cast<Achievement_Counter&>(
                   *AchievementManager::GetInstance().GetAchievement("Achievement_Patrol1"))
            .Counter();
    }
    static double Falls() { return Hub().GetStatTracker().GetValue("PlayerDeaths"); }
};

TEST_F(FieldNews, OfAPatrolWonAfterAFallAndOfOneThatIsGivenUp) {
    PlayLines("set quest weekly_patrols \n set quest vip_unfallen");
    const int xp = Profile().GetTotalCumulativeXP();
    RecordedEvents events;
    PlayLines("patrol 4711 RS HB02 1 \n autoplay skilled");
    ASSERT_TRUE(Session().PlayUntil([] { return ScoreData::GetInstance().HasValidCheckpoint(); }, 200));
    PlayLines(R"lines(autoplay off
        fell the knight
        wait screen FailureScreen
        tap Revive
        wait mission Active
        deploy
        finish skilled
        expect outcome Success
        come home)lines");
    EXPECT_THAT(events.Take("missionName"),
                testing::ElementsAre("missionStarted [PL01], Patrol", "missionFailed [PL01], Patrol",
                                     "missionStarted [PL01], Patrol", "missionCompleted [PL01], Patrol",
                                     "missionBenchmark [PL01], Patrol"));
    EXPECT_EQ(Falls(), 1);
    EXPECT_EQ(PatrolsWon(), 1);
    EXPECT_EQ(QuestCount("Weekly"), 1);
    const int gained = Profile().GetTotalCumulativeXP() - xp;
    EXPECT_GT(gained, 0);
    EXPECT_EQ(QuestCount("VIP"), gained);

    PlayLines("patrol 4712 \n fell the knight \n wait screen FailureScreen \n tap Leave \n wait screen Home");
    EXPECT_THAT(events.Take("missionName"),
                testing::ElementsAre("missionStarted [PL01], Patrol", "missionFailed [PL01], Patrol",
                                     "missionAbandoned [PL01], Patrol"));
    EXPECT_EQ(QuestCount("Weekly"), 1);
    EXPECT_EQ(QuestCount("VIP"), 0) << "the experience since the last fall";
    SaveAndRestart();
    EXPECT_EQ(Falls(), 2);
    EXPECT_EQ(PatrolsWon(), 1);
}

TEST_F(FieldNews, OfADuelOnceItIsWon) {
    PlayLines("set quest daily_duels \n mission Arena \n autoplay skilled \n wait duel within 100");
    EXPECT_EQ(QuestCount("Daily"), 0);
    PlayLines("finish skilled");
    EXPECT_EQ(QuestCount("Daily"), 1);
}

}  // namespace field_news_test
