#include <gtest/gtest.h>

#include "engine/scene/Scenes.h"
#include "game/liveops/guidance/activities/RecommendedActivities.h"
#include "game/liveops/guidance/activities/RecommendedMissions.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace recommendations_test {

struct Recommendations : TestGame {
    template <class Card>
    static Card& Refreshed() {
        Card& card = *Scenes::Find<Card>(Hidden::Include);
        card.Refresh();
        card.CalculatePriority();
        return card;
    }
};

TEST_F(Recommendations, APatrolComesBeforeTheStoryWhenItsMedalsAreTheWiderGap) {
    PlayLines("set player past RS03 \n scene FrontEnd \n wait screen Home");
    const int next = GameDataUnlocking::GetNextLockedChapter();
    const int stars = GameDataUnlocking::GetStarsRequiredForChapter(next);
    const int medals = GameDataUnlocking::GetPatrolMedalsRequiredForChapter(next);
    ASSERT_TRUE(stars > 0 && medals > 0);
    Profile().SetUseFakeMedalCounts(true, stars, 0);
    EXPECT_EQ(Refreshed<RecommendedPatrol>().GetPriority(), 10);
    Profile().SetUseFakeMedalCounts(true, stars - medals - 1, 0);
    EXPECT_EQ(Refreshed<RecommendedPatrol>().GetPriority(), 20);
    EXPECT_EQ(Refreshed<RecommendedPatrol>().GetAnalyticsName(), "Patrol(Free)");
}

TEST_F(Recommendations, EachLeadsToWhatItSuggests) {
    PlayLines("set player past RS04 \n scene FrontEnd \n wait screen Home \n wait 1");
    auto& objective = Refreshed<RecommendedMissionObjective>();
    ASSERT_TRUE(objective.ActivityWantsToBeShown());
    objective.ActivitySelected();
    PlayLines("wait screen MissionDetails \n key Escape \n wait screen CampaignMap \n key Escape \n wait screen Home");
    Refreshed<RecommendedPatrol>().ActivitySelected();
    PlayLines("wait screen CampaignMap \n wait text \"Shardmoor Sector\" \n key Escape \n wait screen Home");
    EXPECT_FALSE(Refreshed<RecommendedForgeItemReady>().ActivityWantsToBeShown());
}

}  // namespace recommendations_test
