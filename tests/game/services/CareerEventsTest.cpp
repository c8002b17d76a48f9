#include <gtest/gtest.h>

#include <functional>
#include <map>

#include "engine/core/Files.h"
#include "engine/core/Strings.h"
#include "engine/session/Session.h"
#include "game/foundation/diagnostics/ZRCrashLogger.h"
#include "game/services/analytics/Analytics.h"
#include "tests/support/RecordedEvents.h"
#include "tests/support/TestGame.h"

namespace career_events_test {

// Every event that there is, and its values in their order. In brackets: it may be missing.
const std::map<std::string, std::string> kShared = {
    {"WARGEAR",
     "itemSlotHelm itemSlotCarapace itemSlotPauldrons itemSlotChest itemSlotLegs itemSlotShield itemSlotWeaponGun "
     "itemSlotWeaponCannon itemSlotWeaponCarapace itemSlotWeaponMelee"},
    {"DEFAULTS",
     "platform softCurrencyBalance hardCurrencyBalance wargearRating medalsCampaign medalsPatrol loyaltyTokens "
     "integrity inventoryCount forceTouchEnabled userLevel [multiplayerSeason]"},
    {"SEED", "[patrolSeed]"},
    {"MP",
     "[multiplayerStatPower] [multiplayerStatResistance] [multiplayerStatGeneration] [multiplayerStatSuppression] "
     "[multiplayerRank]"},
    {"STATS",
     "timeTaken userHealth missesCount userScore shieldUses cannonUses cannonUsesDualTouch cannonUsesForceTouch "
     "carapaceUses overheatCount killCount destructibleCount highestMultiplier"},
    {"DEVICE",
     "deviceName deviceType hardwareVersion operatingSystem manufacturer timezoneOffset userLanguage "
     "graphicsDeviceName graphicsDeviceVendor systemMemorySize processorCount resolutionX resolutionY qualitySetting "
     "resolutionSetting fpsCapSetting"},
    {"TUTORIAL", "missionName missionID tutorialName tutorialID DEFAULTS"},
    {"AD", "supersonicAdType supersonicAdPoint supersonicSdkVersion"},
    {"CONTESTS", "isPhotoCompetitionLive isARPhotoCompetitionLive"},
    {"PHOTO", "photoModeAccessor photoModeARAvailable CONTESTS photoModeAROn photoModeKnightScale"},
    {"PAINTS", "[paint1] [paint2] [paint3] [paint4] [paint5] [paint6] [paint7] [paint8] [paint9] [paint10]"},
};
const std::map<std::string, std::string> kEvents = {
    // Missions, lessons, progress and screens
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
    {"customisation", "[layout] [trim] [pattern] [emblem] [livery] PAINTS DEFAULTS"},
    {"nameUpdated", "knightName DEFAULTS"},
    {"questActivated", "questID questName questType questCount DEFAULTS"},
    {"questCompleted", "questID questName questType questCount DEFAULTS"},
    {"achievement", "achievementName achievementID DEFAULTS"},
    {"recommendedActivities", "recommendedActivityName DEFAULTS"},
    {"uiInteraction",
     "activeUIScreen uiButton furthestCompleted [missionName] [missionID] SEED [frontEndID] [activeUIDialog] DEFAULTS"},
    {"challengeEnded", "challengeEventID challengeID rewardTier nakamaID userPosition DEFAULTS"},
    {"multiplayerMatchStarted", "multiplayerDifficulty multiplayerIndexInOpponentList multiplayerSeason"},

    // Purchases and adverts
    {"transaction",
     "DEFAULTS transactionName transactionID [transactorID] [productID] [transactionServer] [transactionReceipt] "
     "[transactionReceiptSignature] transactionType [productsReceived] [productsSpent]"},
    {"serverRewardAccepted", "DEFAULTS rewardType"},
    {"purchaseStarted", "purchaseItem restoreState DEFAULTS"},
    {"purchaseEnded", "purchaseItem restoreState DEFAULTS"},
    {"purchaseError", "errorMessage [errorCode]"},
    {"purchaseCancelled", "errorMessage"},
    {"purchaseFailed", "errorMessage"},
    {"win10Purchase", "purchaseItem transactionID result"},
    {"win10Fulfilment", "purchaseItem transactionID result"},
    {"freeSupplyDropAwarded", "freeSupplyDropType"},
    {"supersonicAdShow", "AD [missionName] [activeUIScreen] DEFAULTS"},
    {"supersonicAdClosed", "AD supersonicAdRewarded supersonicAdActiveTime [missionName] [activeUIScreen] DEFAULTS"},
    {"offerwallState",
     "DEFAULTS offerwallType [offerwallLocation] [offerGoldValue] offerwallVisitsCount offerwallSuccessCount"},
    {"ironSourceError", "errorMessage"},
    {"ironSourcePlacement", "ironSourcePlacementName ironSourceRewardName ironSourceRewardAmount"},
    {"interventionDeal", "dealName dealState DEFAULTS"},

    // Other players, photos, and the game as a program
    {"socialConnect", "socialEventID socialPlatform socialAlias connectedUserID DEFAULTS"},
    {"social", "socialEventID socialPlatform socialType socialResult socialPosition [socialNumber] DEFAULTS"},
    {"socialReward", "socialEventID socialPlatform reward DEFAULTS"},
    {"nakama", "nakamaLoginType nakamaID DEFAULTS"},
    {"photoModeEntered", "photoModeAccessor photoModeARAvailable CONTESTS"},
    {"photoModePhotoTaken", "PHOTO"},
    {"photoModePhotoShareInit", "PHOTO photoModeShareDest"},
    {"photoModePhotoShareSuccess", "PHOTO photoModeShareDest"},
    {"photoModePhotoShareFailure", "PHOTO photoModeShareDest errorMessage"},
    {"photoModeARPlaneFound", "CONTESTS"},
    {"photoModeARKnightPlaced", "CONTESTS timeSincePlaneFound"},
    {"photoModePlayCinematic", "PHOTO"},
    {"cloudSaveDataLoad",
     "cloudKitMigrationPhase cloudSaveType cloudSaveIsSame [cloudSaveDiffReason] iNumiCloudDocuments"},
    {"cloudSaveDataSave", "cloudKitMigrationPhase cloudSaveType cloudSaveResult [cloudSaveFailReason]"},
    {"cloudConflictDialogShown", "conflictDialogActivity"},
    {"gamePaused", "paused timeSinceLastPause timeSinceAppStart activeUIScreen DEFAULTS"},
    {"gameEnded", "timeSinceLastPause timeSinceAppStart DEFAULTS"},
    {"crashLastSession", "crashType clientVersion DEVICE"},
    {"support", "supportType supportResult ticketID"},
    {"notificationOpened", "notificationLaunch notificationId notificationGUID notificationName notificationType"},

    // For the attribution service, whose values have no order
    {"af_tutorial_completion", "af_content_id af_success"},
    {"af_update", "af_content_id"},
};

// No career has these.
constexpr std::string_view kNobodyCalls = "nothing in the game records it", kNoAR = "this platform has no AR mode",
                           kRunning = "one that is opened while the game runs is not recorded",
                           kNoMigration = "this platform has one kind of cloud storage";
const struct {
    std::string event;
    std::string_view why;
    std::function<void(Analytics&)> record;
} kOutsideACareer[] = {
    {"purchaseFailed", kNobodyCalls, [](Analytics& a) { a.RecordEvent_PurchaseFailed("no"); }},
    {"win10Purchase", kNobodyCalls, [](Analytics& a) { a.RecordEvent_Windows10Purchase("1", "2", ""); }},
    {"win10Fulfilment", kNobodyCalls, [](Analytics& a) { a.RecordEvent_Windows10Fulfillment("1", "2", ""); }},
    {"ironSourceError", kNobodyCalls, [](Analytics& a) { a.RecordEvent_IronSourceError("no"); }},
    {"ironSourcePlacement", kNobodyCalls, [](Analytics& a) { a.RecordEvent_IronSourcePlacement("a", "b", 3); }},
    {"photoModeARPlaneFound", kNobodyCalls, [](Analytics& a) { a.RecordEvent_PhotoModeARPlaneFound(); }},
    {"photoModeARKnightPlaced", kNoAR, [](Analytics& a) { a.RecordEvent_PhotoModeARKnightPlaced(3); }},
    {"photoModePlayCinematic", kNoAR, [](Analytics& a) { a.RecordEvent_PhotoModePlayCinematic(); }},
    {"uiInteraction", kNoAR, [](Analytics& a) { a.RecordEvent_UIInteraction("RecommendedArPhotoMode", true); }},
    {"cloudSaveDataLoad", kNoMigration,
     [](Analytics& a) { a.RecordEvent_CloudSaveDataLoad("Phase1", "iCloud", false, "older", -2); }},
    {"cloudSaveDataSave", kNobodyCalls,
     [](Analytics& a) { a.RecordEvent_CloudSaveDataSave("Phase1", "iCloud", "", ""); }},
    {"notificationOpened", kRunning,
     [](Analytics& a) {
         Analytics::UserInfo info;
         a.AddAnalyticsToInfoDict(info, "Patrol");
         a.RecordEvent_NotificationOpenedLocal(info);
     }},
};

// Every kind of trade: how its name begins, what its product names, and what changes hands.
const struct {
    std::string name, product, spent, received, type = "PURCHASE";
} kTrades[] = {
    {"600 Gold", "gold_medium_base", "realCurrency", "Hard Currency"},
    {"MP Rescan Opponents", "Gold", "Hard Currency", "Soft Currency"},
    {"Supersonic Ad", "supersonic_free_revive", "Hard Currency", "Consumable"},
    {"Supersonic Ad", "supersonic_free_ore", "Hard Currency", ""},
    {"Customisation", "paint_beacon_yellow", "Soft Currency", "paint_beacon_yellow"},
    {"offerwall_reward", "gold_", "Soft Currency", "Hard Currency", "REWARD"},
    {"Scrapping", "", "itemName", "Soft Currency", "SALE"},
    {"Unlock Chapter Gate", "Chapter 2", "Hard Currency", "Soft Currency"},
    {"Salvage Team (FREE)", "Reward Tier: ", "Hard Currency", ""},
    {"Salvage Team", "Reward Tier: ", "Hard Currency", ""},
    {"Valour Chest", "Amount: 1", "Valour Medal Currency", ""},
    {"Patrol Mission Scan", "Hurry PatrolPL01", "Hard Currency", "Soft Currency"},
    {"Structural Integrity", "30%", "Hard Currency", "Soft Currency"},
    {"Periodic Challenge", " Reward - Tier ", "Soft Currency", ""},
    {"Multiplayer Daily Participation", " Daily Participation Reward - Tier ", "Soft Currency", ""},
    {"Daily Retention", "DlyRtn_D_3_reg", "Soft Currency", ""},
    {"mission_complete", "", "Soft Currency", "Soft Currency"},
    {"Supply Drops", " SUPPLY DROP", "Hard Currency", ""},
    {"Crafting", "Pipeline unlocked [1]", "Hard Currency", "Soft Currency"},
    {"Forging [Helm] [", "", "Currency", "Helm"},
    {"Upgrading", "", "Soft Currency", ""},
    {"LB_", "Purchased Reattempt - Attempt ", "Hard Currency", "Soft Currency"},
    {"Quest Collect", "progress_", "Soft Currency", ""},
};

constexpr std::string_view kCareer = R"lines(
# A new player: the prologue, the name, the paint.
rate 30
service store succeed
wait reachable "Accept"
tap "Accept"
wait scene FD01 within 90
deploy
finish skilled
wait screen EnterName within 60
hear out UJ00Welcome
tap "EnterName/Card/Name"
type "Ashmark"
key Return
tap "Done"
wait screen Customise
tap "oathblood_red"
tap "Finish"
wait screen Home
hear out UJ01Campaign_01
set guidance heard
set fitting gear

# The stories.
mission RS01
finish skilled
come home
mission RS02
autoplay skilled
wait text "A shot is coming" within 120  # the shield's lesson, which ends when the knight falls
autoplay off
fell the knight
wait screen FailureScreen
wait 1
tap Revive
deploy
finish skilled
come home
mission RS03
finish skilled
come home

# The first crate is a gift.
tap "ToCrafting"
wait screen Crafting
tap "Supply Drops"
wait screen SupplyDrops
wait reachable "Open Free"
tap "Open Free"
wait crates open within 60
tap "OpenSalvage/Continue"
wait screen SupplyDrops
wait 1
go to screen Home
wait screen Home

mission RS04
finish skilled
come home

# The gate to the next chapter is opened for gold, and its first story won.
earn Hard 3000
earn Soft 20000
tap "ToCampaignMap"
wait screen CampaignMap
wait reachable "OpenNow"
tap "OpenNow"
wait dialog
tap "ButtonA"
wait reachable "MissionButtonHB01"
wait 3
tap "Back"
wait screen Home

# Behind it the game goes online: a notice, and a gift.
wait dialog DialogDef_ServerNotice within 15
wait 0.5
tap "ButtonA"
wait dialog UIDialog_ServerRewardsPending within 10
wait 0.5
tap "Accept"
come home
mission HB01
finish skilled
come home

# A patrol, left from the pause menu; its slot is scouted anew for gold.
patrol 4711
key Escape
wait screen PauseMenu
tap "Return to Hangar"
wait screen Home
wait dialog UIDialog_GenericRewardsPending  # the livery for the duels
wait 0.5
tap "Accept"
come home
tap "ToCampaignMap"
wait screen CampaignMap
tap "TogglePatrols"
wait reachable "MissionButtonPL01"
tap "MissionButtonPL01"
wait screen MissionDetails
tap "Rescan"
wait reachable "ButtonA"
tap "ButtonA"
wait screen CampaignMap
wait text "Scouting a new sector"
tap "MissionButtonPL01"
wait dialog UIDialog_PatrolRescan
wait 0.7
tap "Pay"
wait 1
tap "ButtonA"
wait no dialog
wait 3
tap "Back"
wait screen Home

# Salvage for nothing, for a video and for gold, the day's supplies, and what a quest pays.
tap "ToLootScreen"
wait screen LootScreen
tap "Supply Run"
wait screen SupplyRun
wait reachable "Send the Team"
tap "Send the Team"
wait crates open within 60
tap "OpenSalvage/Continue"
wait screen SupplyRun
wait reachable "Advert"
service adverts pay
tap "Advert"
wait crates open within 60
tap "OpenSalvage/Continue"
wait screen SupplyRun
tap "SalvageButtons/Buy"
wait dialog DialogDef_ConfirmSpendDialogDef
wait 0.5
tap "Confirm"
wait crates open within 60
tap "OpenSalvage/Continue"
wait screen SupplyRun
key Escape
wait screen LootScreen
set daily rewards to day 3
key Escape
wait screen Home
go to screen LootScreen
wait screen LootScreen
wait reachable "ToDailyRewards"
tap "ToDailyRewards"
wait dialog UIDialog_DailyRewards
wait 1
tap "Claim"
wait crates open
tap "OpenSalvage/Continue"
wait screen LootScreen
key Escape
wait screen Home
finish quest Progress
wait 1
go to screen Quests
wait screen Quests
wait reachable Collect
tap Collect
wait crates open
tap "OpenSalvage/Continue"
wait screen Quests
go to screen Home
wait screen Home

# A mission begun again with a blessing for a video, lost, revived for a video, lost again and given up.
mission RS01
key Escape
wait screen PauseMenu
wait 0.5
tap "Restart"
wait screen PreMission within 60
wait 2
tap "Advert"
wait dialog UIDialog_AdReward
wait 0.7
tap "Close"
deploy
autoplay skilled
wait text "Checkpoint reached" within 200
autoplay off
fell the knight
wait screen FailureScreen
wait 1
tap "Advert"
wait dialog UIDialog_AdReward
wait 0.7
tap "Close"
deploy
fell the knight
wait screen FailureScreen
wait 1
tap Leave
come home

# The forge: one blade is hurried, another furnace bought, an item made stronger, and one scrapped. How good a forged helm
# gets is luck.
seed 1
give item Brennet Superior 9 3
give item Helm Reinforced 8 3
give item Chest Superior 9 3
give item Legs Masterwork 10 2
go to screen Crafting
wait screen Crafting
tap "Template (Helm)"
wait text "Add two items or more"
wait 0.5
tap AutoFill
wait 0.3
tap Preparing/Forge
wait text "Ready in"
tap InProgress/Hurry
wait dialog DialogDef_ConfirmSpendDialogDef
wait 0.5
tap Confirm
wait reachable Completed/Equip
tap Completed/Equip
wait crates open
tap Continue
wait screen Crafting
tap Pipeline1
wait 0.5
tap Unlock
wait dialog DialogDef_ConfirmSpendDialogDef
wait 0.5
tap Confirm
wait no dialog
wait 0.5
tap Bar/Upgrades
wait text "Ore makes an item stronger."
wait 0.3
tap Offer/Upgrade
wait reachable Done/OK
tap Done/OK
wait 0.3
tap Back
wait screen Home
give item Scorva Common 1  # the last of its kind would bring a question
go to screen Wargear
wait screen Wargear
wait 1
tap "Grid/Gun"
wait 1
finger 0 at 1185 325
wait 1.2
finger 0 up
wait 1

# A repair, a colour that has to be bought, and a photo for the friends.
wear knight to 0.3
go to screen Home
wait screen Home
tap "Repairs"
wait text "30%"
wait 0.5
tap "UIDialog_RepairKnight/Panel/Buttons/Repair"
wait dialog DialogDef_ConfirmSpendDialogDef
wait 0.5
tap "Confirm"
wait no dialog
wait 0.5
promote player to 6
tap "ToViewKnight"
wait screen ViewKnight
tap "ToCustomise"
wait screen Customise
tap "beacon_yellow"
wait reachable "Unlock"
tap "Unlock"
wait dialog DialogDef_ConfirmSpendDialogDef
wait 0.3
tap "ButtonA"
wait no dialog
wait reachable "Finish"
tap "Finish"
wait screen ViewKnight
tap "ToKnightPhoto"
wait screen KnightPhoto
service social accept
tap "Shutter"
wait reachable "ShowToFriends"
tap "ShowToFriends"
wait reachable "Post"
tap "Post"
wait text "Photo Posted"
wait 0.5
tap "OK"
wait reachable "Shutter"
service social fail
tap "Shutter"
wait reachable "ShowToFriends"
tap "ShowToFriends"
wait reachable "Post"
tap "Post"
wait dialog
wait 1
tap "OK"
wait no dialog
wait 1
service social ask
go to screen ViewKnight
wait screen ViewKnight
tap "ShowFriends"
wait reachable "Friends/Invite"
tap "Friends/Invite"
wait 1
tap "Row/Act"
key Escape
wait 1
go to screen Home
wait screen Home

# The day's event: won, and another try bought.
wear the least for HB02 Protect
tap "ToEventsOverview"
wait screen SocialLogin
wait reachable "Continue"
tap "Continue"
wait screen EventsOverview
tap "EventOverViewPanel_DailyChallenge"
wait screen EventDetails
tap "Solo/Deploy"
deploy
finish skilled
wait screen PeriodicChallengeResultsScreen
wait no text "worked out" within 10
tap "Onward"
wait screen EventDetails within 60
wait 1
tap "Solo/Deploy"
wait 1
tap "ButtonA"
deploy
fell the knight
wait screen PeriodicChallengeFailureScreen
wait 1
tap "Onward"
wait scene FrontEnd within 30
wait screen EventDetails
key Escape
wait screen EventsOverview
key Escape
wait screen Home

# A duel, after another look at who there is, and a chest for its medals.
tap "ToMultiplayer"
wait screen EventDetails
wait reachable "ToMultiplayer_SelectOpponent"
tap "ToMultiplayer_SelectOpponent"
wait screen Multiplayer_SelectOpponent
wait 5
tap "Buttons/Rescan"
wait dialog
wait 0.5
tap "ButtonA"
wait no dialog
wait 5
tap "Buttons/Deploy"
wait scene MP01 within 30
deploy
finish skilled
wait screen MultiplayerResultsScreen
wait text "Rank points now"
wait 0.5
tap "Onward"
wait scene FrontEnd within 30
wait 3
go to screen Home
come home
earn ValourMedal 200
go to screen LootScreen
wait screen LootScreen
wait reachable "ToValourChests"
tap "ToValourChests"
wait screen SupplyRun
wait reachable "ValourButtons/One"
tap "ValourButtons/One"
wait crates open within 30
tap "Continue"
wait screen SupplyRun
key Escape
wait screen LootScreen
key Escape
wait 2
wait screen Home

# A day later: two prizes, and a crate that is free again.
pause
step 1
skip 25 hours
resume
wait dialog UIDialog_ServerRewardsPending within 60
wait 0.5
tap "Accept"
come home
wait dialog UIDialog_ServerRewardsPending within 60
wait 0.5
tap "Accept"
come home
tap "ToCrafting"
wait screen Crafting
tap "Supply Drops"
wait screen SupplyDrops
wait reachable "Open Free"
tap "Open Free"
wait crates open within 60
tap "OpenSalvage/Continue"
wait screen SupplyDrops
go to screen Home
come home and see to all

# A pack bought, one cancelled, one refused, and small favours for gold.
buy gold_medium
wait text "Thank you!"
wait reachable "DefaultDialog/Panel/Buttons/ButtonB"
tap "DefaultDialog/Panel/Buttons/ButtonB"
wait no dialog
service store cancel
buy gold_medium
wait text "Nothing was charged"
wait reachable "DefaultDialog/Panel/Buttons/ButtonB"
tap "DefaultDialog/Panel/Buttons/ButtonB"
wait no dialog
service store PaymentDeclined
buy gold_small
wait text "payment was declined"
wait reachable "DefaultDialog/Panel/Buttons/ButtonB"
tap "DefaultDialog/Panel/Buttons/ButtonB"
wait no dialog
wait 1
tap "ToShop"
wait screen Shop
tap "FreeGold"
wait text "Small Favours"
tap "Row/Act"
wait reachable "Other"
tap "Other"
wait 0.5
key Escape
wait dialog DialogDef_OfferwallWarning
wait 0.7
key Escape
wait no dialog
wait reachable "Shop/Header/Back"
tap "Shop/Header/Back"
wait dialog UIDialog_AdReward
wait 0.7
tap "Close"
come home

# Help is looked up, and a card on Home followed.
tap "ToSettings"
wait screen Settings
wait 0.5
tap "Store/Support"
wait screen WebPage
key Escape
wait dialog
wait 0.5
tap "ButtonA"
wait no dialog
wait 1
key Escape
wait screen Home
wait 1
tap "Recommended"
wait 1
go to screen Home
wait screen Home

# The first days' offer is missed.
pause
step 1
skip 25 hours
resume
wait 3
go to screen Quests
wait screen Quests
key Escape
wait screen Deal

# A second device knows nothing of it until it takes the cloud's game.
restart
set option events EVENTS
set new device Tablet
set player past
wait dialog UIDialog_SaveConflict
wait 0.5
tap "Cloud/Choose"
wait dialog DialogDef_ConfirmCloudSave
wait 0.5
tap "ButtonA"
wait 2
)lines";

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

std::string TextOf(const JsonValue& values, std::string_view key) {
    const JsonValue* value = values.Find(key);
    return value ? value->ToText() : "";
}

// Its place in the table.
std::ptrdiff_t FindTrade(const JsonValue& values) {
    const auto has = [&](std::string_view key, const std::string& part) {
        const JsonValue* value = values.Find(key);
        return part.empty() || (value && value->ToJson().find(part) != std::string::npos);
    };
    return std::ranges::find_if(kTrades,
                                [&](const auto& trade) {
                                    return TextOf(values, "transactionName").starts_with(trade.name) &&
                                           TextOf(values, "transactionType") == trade.type &&
                                           has("productID", trade.product) && has("productsSpent", trade.spent) &&
                                           has("productsReceived", trade.received);
                                }) -
           std::begin(kTrades);
}

struct CareerEvents : TestGame {};

// From an empty saved game through all that there is to do.
TEST_F(CareerEvents, EachIsRecordedWithItsValuesInTheirOrder) {
    const TemporaryFolder folder;
    const std::string file = folder.Path() + "/events.txt";
    std::string lines = "set option events EVENTS" + std::string(kCareer);
    for (size_t at; (at = lines.find("EVENTS")) != std::string::npos;) lines.replace(at, 6, file);
    // How much loot the fights bring is luck, and a full armoury would ask in between.
    const auto widenArmoury = [] { Tuning().InventoryLimits.Low = 1000; };
    widenArmoury();
    const auto killAndRestart = [&] {
        world.Restart();
        widenArmoury();
        ZRCrashLogger::MarkNotReadyForClose();
    };
    Session session({.name = "career", .firstScene = "Preloader", .restart = killAndRestart});
    ASSERT_EQ(session.Run(lines), "");
    world.Restart();

    std::map<std::string, int> counts;
    std::map<std::ptrdiff_t, int> trades;
    const std::string events = Files::Read(file).value();
    for (const std::string_view line : Strings::Words(events, "\n")) {
        const std::string name(line.substr(0, line.find(' ')));
        const std::optional<JsonValue> values = JsonValue::Parse(line.substr(name.size() + 1));
        ASSERT_TRUE(values) << line;
        EXPECT_EQ(FirstOutOfPlace(name, *values->As<JsonValue::Object>()), "") << line;
        ++counts[name];
        if (name != "transaction") continue;
        const std::ptrdiff_t trade = FindTrade(*values);
        EXPECT_LT(trade, std::ssize(kTrades)) << "no such trade: " << line;
        ++trades[trade];
    }
    for (const auto& [event, keys] : kEvents) {
        const bool isOutside = std::ranges::count(kOutsideACareer, event, [](const auto& row) { return row.event; });
        EXPECT_NE(counts[event] > 0, isOutside) << event;
    }
    for (std::ptrdiff_t i = 0; i < std::ssize(kTrades); ++i)
        EXPECT_GT(trades[i], 0) << kTrades[i].name << ", " << kTrades[i].product;
}

TEST_F(CareerEvents, ThoseThatNoCareerHasAreInOrderToo) {
    for (const auto& [event, why, record] : kOutsideACareer) {
        SCOPED_TRACE(why);
        RecordedEvents service;
        record(Analytics::GetCastedInstance());
        ASSERT_EQ(service.All().size(), 1u) << event;
        const auto& [name, parameters] = service.All().front();
        EXPECT_EQ(name, event);
        const std::optional<JsonValue> values = JsonValue::Parse(parameters.ToJson());
        EXPECT_EQ(FirstOutOfPlace(name, *values->As<JsonValue::Object>()), "") << event;
    }
}

}  // namespace career_events_test
