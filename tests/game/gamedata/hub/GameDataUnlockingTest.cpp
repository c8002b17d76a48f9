#include "game/gamedata/hub/GameDataChapter.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"
#include "tests/support/SmallCampaign.h"
#include "tests/support/TestGame.h"

namespace {

struct GameDataUnlockingTest : TestGame {
    using Rules = GameDataUnlocking;

    GameDataUnlockingTest() { UseSmallCampaign(world); }

    static std::string OpenLevels() {
        std::string ids;
        for (const GameDataLevel* level : Rules::GetUnlockedLevels())
            if (!level->GetID().starts_with("PL")) ids += level->GetID() + " ";
        return ids;
    }
};

TEST_F(GameDataUnlockingTest, AStoryMissionOpensTheNextAndAnObjectiveDoesNot) {
    Win("FD01");
    EXPECT_EQ(OpenLevels(), "FD01 RS01 ");
    EXPECT_FALSE(Hub().GetChapter(1).GetNeedToPlayUnlockAnim());
    EXPECT_EQ(Rules::GetCurrentTotalStars(), 0);
    Win("RS01", 3, 1);
    EXPECT_EQ(OpenLevels(), "FD01 RS01 ");
    EXPECT_FALSE(Hub().IsFeatureUnlocked(FeatureAccess::Wargear));
    Win("RS01", 1);
    EXPECT_EQ(OpenLevels(), "FD01 RS01 RS02 ");
    EXPECT_TRUE(Level("RS02").GetNeedToPlayUnlockAnimOnMap());
    EXPECT_TRUE(Hub().IsFeatureUnlocked(FeatureAccess::Wargear));
}

TEST_F(GameDataUnlockingTest, AChapterNeedsStarsPatrolsAndEveryStoryBeforeIt) {
    const struct {
        int stars, patrols;
        bool lastStoryCleared, opens;
    } cases[] = {{9, 1, true, false}, {10, 0, true, false}, {99, 9, false, false}, {10, 1, true, true}};
    for (const auto& c : cases) {
        Hub().ResetToDefaults();
        Reach("RS04");
        Hub().GetPlayerData().SetUseFakeMedalCounts(true, c.stars, c.patrols);
        UIScreen_CampaignMap::NextOpening().s_goToFurthestChapter = false;
        Win("RS04", c.lastStoryCleared);
        EXPECT_EQ(Rules::GetNextLockedChapter(), c.opens ? 3 : 2) << c.stars;
        EXPECT_EQ(Rules::GetChapterIndexFurthestUnlocked(), c.opens ? 2 : 1);
        EXPECT_EQ(Hub().GetChapter(2).GetNeedToPlayUnlockAnim(), c.opens);
        EXPECT_EQ(UIScreen_CampaignMap::NextOpening().s_goToFurthestChapter, c.lastStoryCleared);
    }
}

TEST_F(GameDataUnlockingTest, AnEarlyChapterCostsWhatIsMissing) {
    Tuning().ChapMultStars = 5;
    Tuning().ChapMultPatrols = 15;
    Tuning().ChapMin = 20;
    EXPECT_EQ(Rules::GetCurrencyRequiredForChapter(2), 65);
    Profile().SetUseFakeMedalCounts(true, 50, 50);
    EXPECT_EQ(Rules::GetCurrencyRequiredForChapter(2), 20);
}

TEST_F(GameDataUnlockingTest, ObjectivesOpenInTurnAsFarAsTheirSlots) {
    Reach("RS02");
    EXPECT_FALSE(Hub().AnyObjectiveUnlocked());
    Win("RS02");
    Win("RS01", 1, 1);
    EXPECT_TRUE(Level("RS01").GetChallenge(1)->GetUnlocked());
    EXPECT_FALSE(Level("RS01").GetChallenge(2)->GetUnlocked());
    Reach("HB01");
    EXPECT_TRUE(Level("RS01").GetChallenge(2)->GetUnlocked());
    EXPECT_FALSE(Level("RS02").GetChallenge(2)->GetUnlocked());
}

TEST_F(GameDataUnlockingTest, TheFurthestLevelIsKnownFromFirstToLast) {
    const auto furthest = [] {
        return Rules::GetLevelIDFurthestCompleted() + "|" + Rules::GetLevelIDFurthestUnlocked();
    };
    EXPECT_EQ(furthest(), "|FD01");
    EXPECT_EQ(Rules::GetAmountOfLevelsLeftToUnlockBeforeMultiplayer(), 5);
    Reach("HB01");
    EXPECT_EQ(furthest(), "RS04|HB01");
    EXPECT_EQ(Rules::GetAmountOfLevelsLeftToUnlockBeforeMultiplayer(), 1);
    Win("HB01");
    Win("HB02");
    EXPECT_EQ(furthest(), "HB02|");
}

TEST_F(GameDataUnlockingTest, LevelsHaveAnOrderAndADistance) {
    EXPECT_EQ(Rules::CheckWhichLevelIsFirst("RS04", "HB01"), -1);
    EXPECT_EQ(Rules::CheckWhichLevelIsFirst("HB01", "RS04"), 1);
    EXPECT_EQ(Rules::CheckWhichLevelIsFirst("X", "Y"), -2);
    for (const auto& [id, distance] :
         {std::pair{"FD01", 0.f}, {"RS02", 0.25f}, {"HB01", 1.f}, {"HB02", 1.f}, {"X", -1.f}})
        EXPECT_EQ(Rules::GetDistanceOneLevelBetweenTwoOther(id, "RS01", "HB01"), distance) << id;
}

TEST_F(GameDataUnlockingTest, FakeResultsImproveByOneStar) {
    for (int stars : {1, 2, 3, 3}) {
        Rules::ApplyFakeMissionResults(0, 0);
        EXPECT_EQ(Level("FD01").GetCurrentStars(), stars);
    }
    EXPECT_TRUE(Hub().IsPrologueDone());
    Rules::UnlockLevel(Hub().GetLevelIndexByID("RS09"), false);
    EXPECT_TRUE(Rules::GetLevelUnlocked("RS09A"));
}

}  // namespace
