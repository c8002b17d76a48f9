#include <gtest/gtest.h>

#include "engine/core/SharedRandom.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scenes.h"
#include "engine/text/TextLabel.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/items/crafting/CraftingRecipe.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/liveops/guidance/activities/RecommendedActivities.h"
#include "game/liveops/guidance/activities/RecommendedMissions.h"
#include "game/liveops/guidance/activities/RecommendedSales.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/SessionLines.h"
#include "tests/support/Shop.h"
#include "tests/support/SmallCampaign.h"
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
    static bool WantsToBeShown(const std::string& name) {
        auto* card = Scenes::FindByName("Cards/" + name, Hidden::Include)->Get<ZRRecommendedActivityBase>();
        card->Refresh();
        return card->ActivityWantsToBeShown();
    }
    // On Home, after a look at the shop and its prices.
    void OpenHome() {
        PlayLines("set player past HB02 \n scene FrontEnd \n wait screen Home \n service store succeed");
        ASSERT_TRUE(world.PlayUntil([] { return ZRIAPs::GetInstance().IsStoreDataAvailable(); }));
        PlayLines("tap Purse \n wait screen Shop \n wait 1 \n key Escape \n wait screen Home");
    }
    static std::shared_ptr<PeriodicChallengeData> Season() {
        auto season = std::make_shared<PeriodicChallengeData>();
        season->m_ChallengeDef.SpecialType = season->m_challengeID = "Multiplayer";
        season->m_ChallengeDef.CollectablesType = "VezidIverod";
        season->m_ChallengeDef.CollectablesTotal = 15;
        season->m_ChallengeState.Active = true;
        season->m_ChallengeState.StartDate = DateTime::UtcNow().AddHours(-1);
        season->m_ChallengeState.EndDate = DateTime::UtcNow().AddDays(1);
        return season;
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
    Refreshed<RecommendedMonthlyPass>().ActivitySelected();
    PlayLines("wait screen MonthlyPass \n wait 0.5 \n key Escape \n wait screen Home");
    EXPECT_FALSE(Refreshed<RecommendedForgeItemReady>().ActivityWantsToBeShown());

    GameDataCrafting& forge = Hub().GetCraftingData();
    forge.UnlockPipeline(1);
    forge.StartPipeline(1, CraftingRecipe::CreateItem({.m_slot = ItemSlot::Helm}), 1, 0);
    forge.UpdatePipelines();
    Refreshed<RecommendedForgeItemReady>().ActivitySelected();
    PlayLines("wait screen Crafting \n wait reachable Completed/Collect");
}

TEST_F(Recommendations, HomeOpensOnWhatWasFinishedMeanwhile) {
    PlayLines("set player past RS04");
    QuestSlot& slot = *Hub().GetQuestSystem().GetQuestSlots().front();
    slot.CreateQuest();
    slot.CheatSkip();
    slot.CheckForCompletion();
    EXPECT_EQ(Hub().GetQuestSystem().GetNumCompletedQuests(), 1) << "also before the first frame of the hangar";

    GameDataCrafting& forge = Hub().GetCraftingData();
    forge.UnlockPipeline(0);
    forge.StartPipeline(0, CraftingRecipe::CreateItem({.m_slot = ItemSlot::Helm}), 1, 60);
    Pass(TimeSpan::FromMinutes(2));
    PlayLines("scene FrontEnd \n wait screen Home");
    EXPECT_TRUE(Scenes::FindByName("Cards/ForgeItemReady", Hidden::Include)->IsActive());
}

TEST_F(Recommendations, TheBriefingOpensOnTheTaskOfTheCard) {
    UseSmallCampaign(world);
    PlayLines("set player past RS04 \n scene FrontEnd \n wait screen Home \n wait 1");
    const GameDataChallenge* task = Level("RS02").GetChallenge(1);
    for (const char* id : {"RS01", "RS02", "RS03", "RS04"})
        for (const auto& challenge : Level(id).GetChallenges())
            challenge->UpdateHighScore(3000, challenge.get() == task ? 2 : 3);
    Refreshed<RecommendedMissionObjective>().ActivitySelected();
    PlayLines("wait screen MissionDetails");
    EXPECT_EQ(UIActions_Missions::GetSelectedMissionIndex(), Hub().GetLevelIndexByID("RS02"));
    EXPECT_EQ(UIActions_Missions::GetSelectedChallengeIndex(), 1);
}

TEST_F(Recommendations, EachComesAndGoesWithWhatItIsAbout) {
    OpenHome();
    const auto own = [](std::string_view id) {
        return [id] { Hub().GetUnlockDefs().GetUnlockDef(id).MarkAsUnlocked(); };
    };
    const auto play = [](std::string_view lines) { return [lines] { PlayLines(lines); }; };
    const auto forge = [] {
        const ItemPtr helm = CraftingRecipe::CreateItem({.m_slot = ItemSlot::Helm});
        Hub().GetCraftingData().StartPipeline(0, helm, 1, 0);
        Hub().GetCraftingData().UpdatePipelines();
    };
    const auto beginContest = [] {
        NakamaSalesManager::GetInstance()
            .GetTimedEvent(NakamaSalesManager::TimedEventTypes::XJPhotoCompAR)
            ->SetEndTimeUTC(DateTime::UtcNow().AddDays(1));
    };
    const auto beginSeason = [] { Hub().GetPeriodicChallengeCollection().Apply({Season()}); };
    const auto collectAll = [] { ZRCollectablesManager::Instance().OnCollectTokens("VezidIverod", 15); };
    const auto disconnect = [] {
        Device::Facts().networkReachable = false;
        PlayLines("wait 6");
    };
    // In this order: what happens for one stays for those after it.
    const struct {
        std::string card;
        bool isShownBefore;
        std::function<void()> happens;
    } cases[] = {
        {"ForgeItemReady", false, forge},
        {"QuestReward", false, play("set quest progress_paint \n finish quest Progress \n wait 0.1")},
        {"SalvageTeam", true, [] { Profile().RestartSupplyRunTimer(TimeSpan::FromHours(1)); }},
        {"Collection", false, [] { Profile().SetPurchasedFirstPremiumCrate(); }},
        {"Collection", true, own("premiumlivery_47")},
        {"LastBanner", true, own("premiumlivery_42")},
        {"Selvane", true, own("premiumlivery_48")},
        {"MonthlyPass", true, [] { HoldMonthlyPass(); }},
        {"Anniversary", false, beginContest},
        {"DailyEvents", false, beginSeason},
        {"SeasonCollection", true, collectAll},
        {"Sale", false, play("call sale gold_medium")},
        {"Sale", true, disconnect},
        {"Graviton", true, [] { Stock({}); }},
    };
    for (const auto& [card, isShownBefore, happens] : cases) {
        EXPECT_EQ(WantsToBeShown(card), isShownBefore) << card;
        happens();
        EXPECT_EQ(WantsToBeShown(card), !isShownBefore) << card;
    }
    for (const char* online : {"Friends", "Deal", "ThemedSale"}) EXPECT_FALSE(WantsToBeShown(online)) << online;
}

TEST_F(Recommendations, DuelsComeOnceADayAndNotOnADayWithAMatch) {
    OpenHome();
    const auto isShown = [] { return WantsToBeShown("Multiplayer"); };
    Pass(TimeSpan::FromHours(25));
    EXPECT_TRUE(isShown());
    Hub().SaveGameNow();
    Scenes::Find<RecommendedMultiplayer>(Hidden::Include)->OnAboutToShow();
    Hub().SaveGameIfRequired();
    Hub().LoadGame();
    EXPECT_FALSE(isShown());
    Pass(TimeSpan::FromHours(25));
    Profile().SetLastTimeStartedMultiplayerMatch(DateTime::UtcNow().AddHours(-23));
    EXPECT_FALSE(isShown());
    Pass(TimeSpan::FromHours(2));
    EXPECT_TRUE(isShown());
    Profile().SetLastTimeStartedMultiplayerMatch(DateTime::UtcNow().AddDays(400));
    EXPECT_TRUE(isShown()) << "the clock was ahead";
}

TEST_F(Recommendations, DuelsComeAlsoWhenTheServerTellsOfTheSeasonOnlyAfterHomeHasOpened) {
    FakeBackEnd server;
    PlayLines("set player past HB02 \n scene FrontEnd \n wait screen Home \n wait 1");
    const SceneObject* card = Scenes::FindByName("Cards/Multiplayer", Hidden::Include);
    EXPECT_FALSE(card->IsActive());
    Hub().GetPeriodicChallengeCollection().Apply({Season()});
    PlayLines("wait 0.5");
    EXPECT_TRUE(card->IsActive());
}

TEST_F(Recommendations, ASaleIsSuggestedAlsoWhenTheServerCallsItOnlyAfterHomeHasOpened) {
    FakeBackEnd server;
    PlayLines("set player past HB02 \n scene FrontEnd \n wait screen Home \n wait 1");
    Profile().RestartSupplyRunTimer(TimeSpan::FromHours(1));  // whose card comes before
    PlayLines("call sale pack_cos_ xj_customisation");
    const SceneObject* card = Scenes::FindByName("Cards/ThemedSale", Hidden::Include);
    EXPECT_TRUE(world.PlayUntil([card] { return card->IsActive(); }, 20));
}

TEST_F(Recommendations, ASaleShowsWhatCanStillBeBoughtAndHowLargeAHeapOfGoldIs) {
    OpenHome();
    PlayLines("call sale gold_medium");
    Refreshed<RecommendedSaleItems>().OnAboutToShow();
    for (const char* heap : {"Gold1", "Gold2", "Gold3", "Ore2"})
        EXPECT_EQ(Scenes::FindByName(std::string("Sale/Currency/Window/") + heap, Hidden::Include)->IsActive(),
                  heap == std::string("Gold2"))
            << heap;

    IAPSaleManager::GetInstance().KillAllSales();
    PlayLines("call sale pack_cos_");
    auto& sale = Refreshed<RecommendedSaleItems>();
    for (AS_IAPItem& pack : Hub().IAPCollection()->IAPList)
        pack.PreviouslyPurchased = pack.StoreConnectID().find("frost") == std::string::npos;
    for (int seed = 0; seed < 8; ++seed) {
        SharedRandom::Seed(seed);
        sale.OnAboutToShow();
        EXPECT_EQ(sale.GetAnalyticsName(), "SaleItem(pack_cos_frost_sale)");
    }

    IAPSaleManager::GetInstance().KillAllSales();
    PlayLines("call sale pack_cos_ xj_customisation");
    EXPECT_TRUE(WantsToBeShown("ThemedSale"));
    for (AS_IAPItem& pack : Hub().IAPCollection()->IAPList) pack.PreviouslyPurchased = true;
    EXPECT_FALSE(WantsToBeShown("ThemedSale")) << "nothing in it is left to buy";
}

TEST_F(Recommendations, GoldForInvitedFriendsIsPromisedUntilTheLastOneThatPays) {
    OpenHome();
    Profile().SetHasRecievedFacebookIncentive();
    const auto promise = [](int rewardedFriends) {
        Hub().GetSettings().RewardedInvitedFBFriendID.assign(rewardedFriends, "friend");
        Refreshed<RecommendedFacebook>().OnAboutToShow();
        return Scenes::FindByName("Cards/Friends/Text", Hidden::Include)->Get<TextLabel>()->Text();
    };
    const int most = Tuning().SocialValues.MaxRewardedFBInvite;
    EXPECT_NE(promise(most - 1), "Invite friends");
    EXPECT_EQ(promise(most), "Invite friends");
}

}  // namespace recommendations_test
