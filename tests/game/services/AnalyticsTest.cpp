#include "game/services/analytics/Analytics.h"

#include <gmock/gmock.h>

#include <map>

#include "engine/core/Files.h"
#include "engine/core/Strings.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/scenery/AttackableSceneryItem.h"
#include "game/items/knight/KnightState.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/services/analytics/SimulatedAnalytics.h"
#include "tests/support/MissionWorld.h"
#include "tests/support/RecordedEvents.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Systems = Analytics::AnalyticsSystems;
using State = Analytics::BlockedState;

// What follows stands in the order of the event. In brackets: it may be missing.
const std::map<std::string, std::string> kShared = {
    {"WARGEAR",
     "itemSlotHelm itemSlotCarapace itemSlotPauldrons itemSlotChest itemSlotLegs itemSlotShield itemSlotWeaponGun "
     "itemSlotWeaponCannon itemSlotWeaponCarapace itemSlotWeaponMelee"},
    {"DEFAULTS",
     "platform softCurrencyBalance hardCurrencyBalance wargearRating medalsCampaign medalsPatrol loyaltyTokens "
     "integrity "
     "inventoryCount forceTouchEnabled userLevel [multiplayerSeason]"},
    {"SEED", "[patrolSeed]"},
    {"MP",
     "[multiplayerStatPower] [multiplayerStatResistance] [multiplayerStatGeneration] [multiplayerStatSuppression] "
     "[multiplayerRank]"},
    {"STATS",
     "timeTaken userHealth missesCount userScore shieldUses cannonUses cannonUsesDualTouch cannonUsesForceTouch "
     "carapaceUses overheatCount killCount destructibleCount highestMultiplier"},
    {"DEVICE",
     "deviceName deviceType hardwareVersion operatingSystem manufacturer timezoneOffset userLanguage "
     "graphicsDeviceName "
     "graphicsDeviceVendor systemMemorySize processorCount resolutionX resolutionY qualitySetting resolutionSetting "
     "fpsCapSetting"},
    {"TUTORIAL", "missionName missionID tutorialName tutorialID DEFAULTS"},
    {"AD", "supersonicAdType supersonicAdPoint supersonicSdkVersion"},
};
const std::map<std::string, std::string> kEvents = {
    {"missionStarted",
     "isTutorial missionName missionID userXP furthestCompleted [patrolEnv] WARGEAR DEFAULTS SEED MP"},
    {"missionCompleted",
     "isTutorial missionName missionID furthestCompleted [patrolEnv] WARGEAR DEFAULTS SEED STATS MP"},
    {"missionBenchmark", "missionName missionID [patrolEnv] SEED DEVICE averageFPS minFPS maxFPS missionLoadingTime"},
    {"missionFailed",
     "isTutorial missionName missionID lastSplinePoint furthestCompleted [patrolEnv] WARGEAR DEFAULTS SEED "
     "[objectiveProgress] STATS MP"},
    {"missionAbandoned",
     "missionName missionID lastSplinePoint furthestCompleted [patrolEnv] WARGEAR DEFAULTS SEED [objectiveProgress] "
     "STATS"},
    {"tutorialStarted", "TUTORIAL"},
    {"tutorial", "tutorialTimeTaken TUTORIAL"},
    {"tutorialAborted", "[tutorialAbandonReason] TUTORIAL"},
    {"levelUp", "missionName missionID levelUpName furthestCompleted DEFAULTS SEED WARGEAR"},
    {"frontEnd", "frontEndID DEFAULTS"},
    {"nameUpdated", "knightName DEFAULTS"},
    {"questActivated", "questID questName questType questCount DEFAULTS"},
    {"questCompleted", "questID questName questType questCount DEFAULTS"},
    {"achievement", "achievementName achievementID DEFAULTS"},
    {"recommendedActivities", "recommendedActivityName DEFAULTS"},
    {"transaction",
     "DEFAULTS transactionName transactionID [transactorID] [productID] [transactionServer] [transactionReceipt] "
     "[transactionReceiptSignature] transactionType [productsReceived] [productsSpent]"},
    {"serverRewardAccepted", "DEFAULTS rewardType"},
    {"freeSupplyDropAwarded", "freeSupplyDropType"},
    {"supersonicAdShow", "AD [missionName] [activeUIScreen] DEFAULTS"},
    {"supersonicAdClosed", "AD supersonicAdRewarded supersonicAdActiveTime [missionName] [activeUIScreen] DEFAULTS"},
    {"nakama", "nakamaLoginType nakamaID DEFAULTS"},
    {"photoModeEntered", "photoModeAccessor photoModeARAvailable isPhotoCompetitionLive isARPhotoCompetitionLive"},
    {"gamePaused", "paused timeSinceLastPause timeSinceAppStart activeUIScreen DEFAULTS"},
    {"gameEnded", "timeSinceLastPause timeSinceAppStart DEFAULTS"},
    {"crashLastSession", "crashType clientVersion DEVICE"},
    {"af_tutorial_completion", "af_content_id af_success"},
};

void Expand(std::string_view keys, std::vector<std::string>& list) {
    for (const std::string_view key : Strings::Words(keys, " ")) {
        const auto shared = kShared.find(std::string(key));
        if (shared == kShared.end())
            list.emplace_back(key);
        else
            Expand(shared->second, list);
    }
}

// Empty when the values are those of the table, in its order; else the first that is not.
std::string FirstOutOfPlace(const std::string& event, const JsonValue::Object& values) {
    const auto known = kEvents.find(event);
    if (known == kEvents.end()) return "no such event";
    std::vector<std::string> keys;
    Expand(known->second, keys);
    size_t at = 0;
    for (const std::string& key : keys) {
        const bool isOptional = key.front() == '[';
        const std::string name = isOptional ? key.substr(1, key.size() - 2) : key;
        if (at < values.size() && values[at].first == name)
            ++at;
        else if (!isOptional)
            return "without " + name;
    }
    return at < values.size() ? "unexpected " + values[at].first : "";
}

struct AnalyticsTest : TestGame {};

// A mission won, one lost and given up, and the game closed.
TEST_F(AnalyticsTest, EveryEventOfACareerHasItsValuesInTheirOrder) {
    const TemporaryFolder folder;
    const std::string file = folder.Path() + "/events.txt";
    PlayLines("set option events " + file + R"(
        set player past RS01
        scene Preloader
        wait screen Home within 60
        mission RS01
        finish skilled
        mission RS02
        fell the knight
        wait screen FailureScreen
        wait 0.5
        tap Leave
        wait scene FrontEnd
        wait screen Home)");
    world.Restart();
    const std::string events = Files::Read(file).value();
    std::map<std::string, int> counts;
    for (const std::string_view line : Strings::Split(events, '\n')) {
        if (line.empty()) continue;
        const std::string name(line.substr(0, line.find(' ')));
        const std::optional<JsonValue> values = JsonValue::Parse(line.substr(name.size() + 1));
        ASSERT_TRUE(values) << line;
        EXPECT_EQ(FirstOutOfPlace(name, *values->As<JsonValue::Object>()), "") << line;
        ++counts[name];
    }
    for (const char* expected : {"frontEnd", "missionStarted", "missionCompleted", "missionBenchmark", "missionFailed",
                                 "missionAbandoned", "transaction", "gameEnded"})
        EXPECT_GT(counts[expected], 0) << expected;
}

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
