#include "game/services/analytics/Analytics.h"

#include <gmock/gmock.h>

#include "game/combat/AttackInfo.h"
#include "game/combat/scenery/AttackableSceneryItem.h"
#include "game/items/knight/KnightState.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "tests/support/MissionWorld.h"
#include "tests/support/RecordedEvents.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Systems = Analytics::AnalyticsSystems;
using State = Analytics::BlockedState;

struct AnalyticsTest : TestGame {};

TEST_F(AnalyticsTest, TheServiceFollowsTheSettingOfEachFreshDownload) {
    RecordedEvents service;
    Analytics& analytics = Analytics::GetCastedInstance();
    EXPECT_EQ(analytics.GetAnalyticsServiceState(Systems::ugs), State::Unknown);
    analytics.OnServerSettingsChange(true, true);
    EXPECT_EQ(analytics.GetAnalyticsServiceState(Systems::ugs), State::Unknown) << "settings that came with the game";
    analytics.OnServerSettingsChange(true, false);
    EXPECT_NE(analytics.GetAnalyticsServiceState(Systems::ugs), State::Unknown);
    analytics.OnApplicationResume();
    EXPECT_EQ(analytics.GetAnalyticsServiceState(Systems::ugs), State::Unknown) << "until the next download";
}

TEST_F(AnalyticsTest, TheUserIsKnownOnceTheServiceHasStartedAndStaysInTheSavedGame) {
    Analytics::GetCastedInstance().StartAnalyticsSDK();
    Hub().SaveGameNow();
    EXPECT_FALSE(Store().ContainsKey("Analytics.DeltaDNAUserID"));
    EXPECT_EQ(Analytics::GenerateID().front(), '_');

    RecordedEvents service;
    Analytics::GetCastedInstance().StartAnalyticsSDK();
    EXPECT_TRUE(Hub().IsSaveRequested());
    Hub().SaveGameNow();
    EXPECT_EQ(Store().GetString("Analytics.DeltaDNAUserID"), "tester");
    EXPECT_THAT(Analytics::GenerateID(), testing::StartsWith("tester_"));
}

TEST_F(AnalyticsTest, AKillIsAUnitOrSceneryAndIsThePlayersOrNobodys) {
    SceneObject& object = SceneObject::Create("Unit");
    AttackableObject& soldier = object.Add<AttackableObject>();
    AttackableObject& crate = object.Add<AttackableSceneryItem>();
    crate.Faction = FactionType::DestructibleObject;
    const AttackInfo byPlayer(AttackType::Brennet, AttackSource::Player, 1);
    const AttackInfo byCannon(AttackType::ThermalCannon, AttackSource::Player, 1);
    const AttackInfo byEnemy(AttackType::GroundTroops, AttackSource::Enemy, 1);
    const struct {
        const char* what;
        const AttackInfo* attack;
        const AttackableObject* unit;
        int kills, destructibles, held;
    } cases[] = {
        {"a soldier shot by the player", &byPlayer, &soldier, 1, 0, 1},
        {"a soldier hit by the cannon", &byCannon, &soldier, 1, 0, 0},
        {"a soldier shot by his own side", &byEnemy, &soldier, 0, 0, 0},
        {"scenery shot by the player", &byPlayer, &crate, 0, 1, 0},
        {"a soldier who was run over", nullptr, &soldier, 1, 0, 0},
        {"scenery that was run over", nullptr, &crate, 0, 1, 0},
        {"one who never got out of his pod", &byPlayer, nullptr, 1, 0, 0},
        {"nobody", nullptr, nullptr, 0, 0, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        AnalyticsStatsTracker tracker;
        tracker.OnAttackableKilled(c.attack, c.unit);
        EXPECT_EQ(tracker.GetKills(), c.kills);
        EXPECT_EQ(tracker.GetDestructibles(), c.destructibles);
        EXPECT_EQ(tracker.GetBrennetKillsWithoutRelease(), c.held);
        tracker.OnLevelStarted();
        EXPECT_EQ(tracker.GetBrennetKillsWithoutRelease(), 0) << "the last mission was left with the trigger held";
    }
}

TEST_F(AnalyticsTest, PlayIsTimedBetweenPausesAndAnAdvertUntilItsEndOrClose) {
    AnalyticsStatsTracker tracker;
    tracker.OnApplicationPause();  // the first only begins the count
    const int before = tracker.GetTimeSinceAppStart();
    Pass(TimeSpan::FromSeconds(100));
    tracker.OnApplicationResume();
    EXPECT_EQ(tracker.GetTimeSinceLastPause(), 100);
    Pass(TimeSpan::FromSeconds(30));
    tracker.OnApplicationPause();
    EXPECT_EQ(tracker.GetTimeSinceAppStart(), before + 30) << "time away is no play";

    tracker.OnVideoAdvertStarted();
    Pass(TimeSpan::FromSeconds(5));
    tracker.OnVideoAdvertClosed();
    EXPECT_EQ(tracker.GetVideoAdvertWatchedTimeInSeconds(), 5);
    EXPECT_FALSE(tracker.IsVideoAdvertFinished());
    tracker.OnVideoAdvertStarted();
    Pass(TimeSpan::FromSeconds(8));
    tracker.OnVideoAdvertFinished();
    Pass(TimeSpan::FromSeconds(60));
    tracker.OnVideoAdvertClosed();
    EXPECT_EQ(tracker.GetVideoAdvertWatchedTimeInSeconds(), 8);
    EXPECT_TRUE(tracker.IsVideoAdvertFinished());
}

TEST_F(AnalyticsTest, AMissionTooShortToBeMeasuredHasNoFrameRate) {
    RecordedEvents service;
    Analytics::GetStatsTracker().OnLevelStarted();
    Analytics::GetCastedInstance().RecordEvent_MissionBenchmark();
    EXPECT_THAT(service.All().front().second.ToJson(),
                testing::HasSubstr(R"("averageFPS":0,"minFPS":-2147483648,"maxFPS":0,)"));
}

TEST_F(AnalyticsTest, ATransactionTellsWhatChangedHands) {
    using Products = ZRDeltaDNAProducts;
    const auto sent = [](const ZRDeltaDNATransaction& transaction, bool isStorePurchase) {
        RecordedEvents service;
        Analytics::GetCastedInstance().RecordEvent_Transaction(transaction, isStorePurchase);
        std::string text = service.All().front().second.ToJson();
        return text.substr(text.find("\"transactionName\""));
    };
    Products medals;
    medals.AddVirtualCurrency(AnalyticsHelper::CreateVirtualCurrency(ECurrencyType::ValourMedal, 30));
    medals.AddItem(AnalyticsHelper::CreateConsumableItem(EConsumable::Random, 1));  // nothing that it could name
    const ZRDeltaDNATransaction bought({.name = "Chest",
                                        .id = "7",
                                        .productID = "",
                                        .spent = medals,
                                        .received = Products(),
                                        .receipt = "paper",
                                        .receiptSignature = ""});
    const std::string products =
        R"("productsReceived":{},"productsSpent":{"virtualCurrencies":[{"virtualCurrencyName":"Valour Medal Currency",)"
        R"("virtualCurrencyType":"GRIND","virtualCurrencyAmount":30}]}})";
    EXPECT_EQ(sent(bought, true), R"("transactionName":"Chest","transactionID":"7","transactionServer":"GOOGLE",)"
                                  R"("transactionReceipt":"paper","transactionType":"PURCHASE",)" +
                                      products);
    EXPECT_EQ(sent(bought, false),
              R"("transactionName":"Chest","transactionID":"7","transactionType":"PURCHASE",)" + products);
    EXPECT_EQ(Products().ToString(), "{  } ");
}

TEST_F(AnalyticsTest, OfTheEventsThatHaveEndedOnlyTheFirstIsTold) {
    RecordedEvents service;
    Hub();
    ServerRewardManager::GetInstance().OnNRewardsPendingAvailable(
        {{.ServerRewardUID = "1", .RewardSource = "Support", .isFromPeriodicChallenge = false},
         {.ServerRewardUID = "2", .RewardSource = "DailyChallenge"},
         {.ServerRewardUID = "3", .RewardSource = "PeriodicChallenge"}});
    EXPECT_THAT(service.Take("challengeEventID"), ElementsAre("challengeEnded DailyChallenge"));
}

TEST_F(AnalyticsTest, EachPaintOfTheKnightIsToldOnce) {
    RecordedEvents service;
    KnightState knight;
    knight.GetSlot(ItemSlot::Helm).m_colA = "red";
    knight.GetSlot(ItemSlot::Chest).m_colA = "red";
    knight.GetSlot(ItemSlot::Legs).m_colA = "blue";
    Analytics::GetCastedInstance().RecordEvent_Customisation(knight);
    EXPECT_THAT(service.All().front().second.ToJson(), testing::StartsWith(R"({"paint1":"red","paint2":"blue",)"));
}

}  // namespace
