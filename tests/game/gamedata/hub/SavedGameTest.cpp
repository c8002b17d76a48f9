#include <gmock/gmock.h>

#include <filesystem>

#include "engine/scene/SceneObject.h"
#include "engine/session/Session.h"
#include "game/foundation/data/ZRVersionNumber.h"
#include "game/foundation/save/ZRFile.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/records/GameDataAdvertising.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataFailureTips.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/records/GameDataSimpleCollectionsManager.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/gamedata/records/GameDataWargear.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/shell/Global.h"
#include "game/ui/actions/UIActions.h"
#include "tests/game/gamedata/rewards/RewardGame.h"
#include "tests/support/FakeCloud.h"
#include "tests/support/ItemWorld.h"

namespace {

struct SavedGameTest : RewardGame {
    using Values = std::map<std::string, std::string>;

    static void PlayACareer() {
        Reach("HB01");
        Win("RS02", 2, 1);
        Level("RS03").GetChallenge(0)->IncBonusItemLootedCount();
        Profile().AddXPAndCheckForLevelUp(9000);
        Profile().AddCurrency(1234, ECurrencyType::Soft);
        Profile().AddVIPTokens(12);
        Profile().IncPatrolMedals();
        Profile().SetKnightName("<b>Old = Iron {0}");
        Profile().SetStructuralIntegrity(0.7f);
        Profile().SetLootDropPityTimer(12.5f);
        Profile().RestartSupplyRunTimer(TimeSpan::FromHours(3));
        Profile().SetSupplyRunSeed(77);
        Profile().SetSalvageSpinCostIndex(2);
        Profile().GetSupplyRunRewardCollected()[4] = true;
        Profile().ResetValorChestCounts(3);
        Profile().GetValourChestsCollectCounts()[1] = 5;
        Profile().SetSupplyDropCratesToCollect("12,10");
        Profile().SetPurchasedFirstPremiumCrate();
        Hub().SetBeenInFrontEnd();

        Hub().GetInventory().GivePlayerRandomCrates();
        Hub().GetMainKnightState()->ApplySpecialLivery("LP7");
        Hub().GetWargearData().ReapplyCurrentCustomisation();
        Hub().GetUnlockDefs().UnlockAll();
        Hub().GetUnlockDefs().RefreshUnlocksSeen();
        Hub().GetConsumables().AddConsumables(EConsumable::BoostXP, 2);
        Hub().GetStatTracker().Increment("PlayerDeaths", 3);
        Hub().GetAdvertisingData().IncrementUsedFreePatrolsCounter();
        Hub().GetAdvertisingData().IncrementUsedFreeReviveCounter();
        Hub().GetSettings().RewardedInvitedFBFriendID = {"7", "8"};
        Hub().GetFailureTips().OnMissionEnded(false);
        Hub().GetSimpleCollectionsData().RefreshCollectableTokens();
        ZRCollectablesManager::Instance().OnCollectTokens("OstrevanKnight_S", 4);
        Rewards().AddPendingReward(Rewards().CreateRewardInstance("Patrol_Reward", "Patrol", 5));
        Rewards().AddPendingReward(Rewards().GetSupplyRunDraws().Get(0));
        Level("PL01").GetPatrol()->Refresh();
        Level("PL02").GetPatrol()->UpdatePatrolResult(true);
        Hub().GetCraftingData().SetSlotItem(0, 0, MakeItem(ItemSubType::Helm, 2));
        Hub().GetCraftingData().StartPipeline(0, MakeItem(ItemSubType::Helm, 4), 12, 3600);
    }

    // Puts what every record has loaded to use.
    static void PlayOn() {
        GameDataUnlocking::UpdateChapterAndLevelUnlocking();
        Profile().AddXPAndCheckForLevelUp(1000);
        Profile().AddVIPTokens(1);
        Profile().RecalcStats();
        Profile().GetSupplyRunTimer().GetCompletionTime();
        for (const auto& level : Hub().GetLevels()) {
            if (GameDataPatrol* patrol = level->GetPatrol(); patrol && level->GetUnlocked()) {
                if (patrol->NeedsRefresh()) patrol->Refresh();
                patrol->GetObfuscatedName();
                patrol->GetThreatLevel(false);
            }
            for (const auto& challenge : level->GetChallenges()) challenge->ScaleBonusItemDropChance(1);
        }
        Hub().GetConsumables().OnMissionStart();
        Hub().GetFailureTips().GetTip();
        Hub().GetWargearData().ReapplyCurrentCustomisation();
        Hub().GetUnlockDefs().GetNumUnlocksUnseen();
        Hub().GetMultiplayerData().FetchOpponentList({}, false, false);
        GameDataSimpleCollectionsManager::AwardItemsForCompleteCollections();
        SupplyDrop::GetPurchasedPremiumCrateID();
        SupplyRun::GetReward(2, SupplyRun::kOwnSeed, SingleCrateScreen::SupplyRun);
        SupplyRun::CanReset(SingleCrateScreen::SupplyRun);
        OpenAllPending();
        GameDataCrafting& forge = Hub().GetCraftingData();
        forge.GetPipelineProgressFraction(0, 0);
        EXPECT_GE(forge.GetHurryCost(0), 0);
        forge.UpdatePipelines();
        forge.ConvertCraftedItemsToCrates();

        EXPECT_GE(Profile().GetCurrency(ECurrencyType::Hard), 0);
        EXPECT_GE(Profile().GetStructuralIntegrityRepairTime(), TimeSpan::Zero());
        EXPECT_GE(Hub().GetAdvertisingData().GetFreePatrolsLeftTime(), TimeSpan::Zero());
        EXPECT_GE(Hub().GetAdvertisingData().GetFreeRevivesLeftTime(), TimeSpan::Zero());
        EXPECT_LE(GameDataUnlocking::GetCurrentTotalStars(), GameDataUnlocking::GetMaxPossibleStars());
    }

    // Each item that is worn, without what is rolled afresh in each new game.
    static std::vector<std::string> WornItems() {
        std::vector<std::string> worn;
        for (const ItemPtr& item : Hub().GetMainKnightState()->GetEquippedItems())
            worn.push_back(std::string(EnumName(item->GetSubType())) + " " + std::to_string(item->GetLevel()) + " " +
                           item->GetMainColor() + " " + std::string(EnumName(item->GetPaintState())));
        return worn;
    }

    // What the records hold now, whatever the store holds.
    static Values Snapshot() {
        ZRKeyValueStore store;
        Hub().WriteToStore(store);
        store.Remove(ZRKeyValueStore::SAVE_GUID_ID);
        store.Remove(ZRKeyValueStore::TIME_STAMP_ID);
        Values values;
        for (const auto& [key, value] : store.GetData()) values[key] = value.m_strValue;
        return values;
    }

    // Each new game rolls its first weapons afresh.
    static Values SnapshotWithoutItems() {
        Values values = Snapshot();
        std::erase_if(values, [](const auto& entry) { return entry.first.starts_with("Inventory.Items["); });
        return values;
    }

    static std::string TextOfGame() {
        ZRKeyValueStore store;
        Hub().WriteToStore(store);
        return *store.ConvertKeyValueDataToMemoryStream();
    }

    static void LoadText(const std::string& text) {
        ASSERT_TRUE(ZRFile::Save(GameData::c_filename, text));
        Hub().LoadGame();
    }
};

TEST_F(SavedGameTest, ANewPlayerHasThePrologueFiveGoldAndAKnightThatLacksOnlyItsCarapaceWeapon) {
    for (const ItemSlot slot : kWornSlots) {
        const ItemPtr item = Hub().GetInventory().GetEquippedItem(slot);
        ASSERT_EQ(item != nullptr, slot != ItemSlot::Weapon_Carapace) << EnumName(slot);
        EXPECT_EQ(Hub().GetMainKnightState()->GetEquippedItem(slot), item);
        EXPECT_TRUE(!item || item->GetLevel() == 1) << EnumName(slot);
    }
    EXPECT_GE(Profile().GetPlayerKnightGearScore(),
              Level("RS01").GetChallenge(0)->GetEntryConditions().GetRequiredGearScore());
    EXPECT_EQ(Profile().GetCurrentLevel(), 1);
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Hard), 5);
    EXPECT_EQ(Profile().GetKnightName(), "Aldreth");
    EXPECT_THAT(GameDataUnlocking::GetUnlockedLevels(), testing::ElementsAre(&Level("FD01")));
    EXPECT_FALSE(Hub().IsPrologueDone());
    EXPECT_FALSE(Hub().GetDisplayNewFeatures());
}

TEST_F(SavedGameTest, ACareerComesBackWhole) {
    Reach("HB01");
    SaveAndRestart();  // the first load of a patrol slot sets it up
    PlayACareer();
    const Values before = Snapshot();
    SaveAndRestart();
    EXPECT_EQ(Snapshot(), before);
    // The two also agree if both lack a value, or have it under a new name, under which an older save has none.
    for (const char* key :
         {"Settings.SFXVolume", "Settings.VOVolume", "Settings.UsrVisQualLvl[Workbench]", "Settings.NewsIndexRead",
          "Settings.PlayerDeclinedToRateGameCount", "Settings.PlayerDeclinedToRateGameForever", "Player.PatrolMedals",
          "Player.SalvageSpinCostIndex", "Player.SupplyRunCollectedReward4", "Player.OfferwallPendingGold",
          "Player.GiveFreeValor", "Player.ClaimedValChest", "Multiplayer.TokensCollected", "Advertising.PatrolsUsed",
          "Tutorials.Multiplayer_FirstBattle", "Lv.RS03.Story.bonusItemLootedCount"})
        EXPECT_TRUE(before.contains(key)) << key;
    EXPECT_EQ(Profile().GetKnightName(), "<b>Old = Iron {0}");
    EXPECT_EQ(Profile().GetTotalCumulativeXP(), 9000);
    EXPECT_THAT(Profile().GetValourChestsCollectCounts(), testing::ElementsAre(0, 5, 0));
    EXPECT_EQ(Level("RS02").GetCurrentStars(), 5);
    EXPECT_TRUE(Hub().GetChapter(2).GetNeedToPlayUnlockAnim());
    EXPECT_TRUE(Hub().HaveBeenInFrontEnd());
}

TEST_F(SavedGameTest, AnotherGameLoadedOverThisOneKeepsNothingOfIt) {
    const Values fresh = SnapshotWithoutItems();
    const std::vector<std::string> firstItems = WornItems();
    PlayACareer();
    Hub().GetPatrolEnvironment(2)->SetUsed();
    Level("RS01").SetSelectedChallenge(2);
    LoadText("SaveVersion=I:15\n");
    EXPECT_EQ(WornItems(), firstItems);
    EXPECT_EQ(SnapshotWithoutItems(), fresh);
    EXPECT_FALSE(Hub().GetPatrolEnvironment(2)->GetUsed());
    EXPECT_EQ(Level("RS01").GetSelectedChallenge(), -1) << "it may be locked in this one";
}

TEST_F(SavedGameTest, AResetGivesANewGameInWhichEverythingIsStillSaved) {
    const Values fresh = SnapshotWithoutItems();
    PlayACareer();
    Hub().SaveGameNow();
    Hub().BeginPrologue();

    Hub().ResetToDefaults();
    EXPECT_EQ(SnapshotWithoutItems(), fresh);
    EXPECT_FALSE(Hub().GetSelectedLevel() || Hub().GetSelectedChallenge() || Hub().IsLoadoutSwapActive());
    SaveAndRestart();
    EXPECT_EQ(SnapshotWithoutItems(), fresh);
}

TEST_F(SavedGameTest, TheCloudsCopyIsKeptWhenChosenAfterAReset) {
    PlayACareer();
    const std::string career = TextOfGame();
    Hub().ResetToDefaults();
    Store().LoadMemoryStreamIntoCloudData(career);
    ZRAudio::MuteSoundEffects(true);
    PerformanceManager::SetUserLimitTo30FPS(false);
    Hub().OnSetUseCloudData(true);
    EXPECT_FALSE(ZRAudio::IsMuted()) << "the career had sounds on";
    SaveAndRestart();
    EXPECT_EQ(Hub().GetSettings().UserFacingLimitTo30FPS, 0) << "the picture is this device's own matter";
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Soft), 1234);
}

TEST_F(SavedGameTest, TheCloudIsWrittenOnlyAfterThePrologueAndAfterItsCopyWasChecked) {
    FakeCloud cloud;
    const auto check = [] {
        Store().SetCloudSaveStatusKnown();
        Store().CheckCloudSaveIfNeedsChecking();
    };
    const auto saveReachesCloud = [&] {
        cloud.savedGame.reset();
        Profile().AddCurrency(1, ECurrencyType::Soft);
        Hub().SaveGameNow();
        return cloud.savedGame.has_value();
    };
    check();
    EXPECT_FALSE(saveReachesCloud());
    Win("FD01");
    EXPECT_TRUE(saveReachesCloud());
    Hub().LoadGame();
    Store().CheckCloudSaveIfNeedsChecking();
    EXPECT_FALSE(saveReachesCloud());
    check();
    EXPECT_TRUE(saveReachesCloud());
}

TEST_F(SavedGameTest, HandlersRunOnceInTheirOrderAndEndWithTheirOwner) {
    struct Probe : ISaveGameHandler {
        Probe(std::string& calls, char name) : calls(calls), name(name) { Hub().RegisterSaveGameHandlers(*this); }
        void Save(ZRKeyValueStore&) override { calls += name; }
        std::string& calls;
        char name;
    };
    std::string calls;
    Probe first(calls, 'a');
    auto gone = std::make_unique<Probe>(calls, 'b');
    Probe last(calls, 'c');
    Hub().RegisterSaveGameHandlers(first);
    gone.reset();
    Hub().SaveGameNow();
    EXPECT_EQ(calls, "ac");
}

TEST_F(SavedGameTest, ARequestIsWrittenAtTheNextSafePointAndAFailedWriteSomeSecondsLater) {
    Hub().SaveGameNow();
    EXPECT_FALSE(Hub().SaveGameIfRequired());
    const std::string obstacle = ZRFile::GetSavePath("savedata.dat.next");
    std::filesystem::create_directories(obstacle + "/full");
    Profile().AddCurrency(40, ECurrencyType::Soft);
    Hub().RequestSaveGame();

    EXPECT_TRUE(Hub().SaveGameIfRequired());
    EXPECT_FALSE(world.TakeErrors().empty());
    std::filesystem::remove_all(obstacle);
    world.Play(1);
    EXPECT_FALSE(Hub().SaveGameIfRequired());
    EXPECT_TRUE(world.PlayUntil([] { return Hub().SaveGameIfRequired(); }));
    EXPECT_FALSE(Hub().IsSaveRequested());
    world.Restart();
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Soft), 40);
}

TEST_F(SavedGameTest, ClosingTheGameDoesNotWaitToTryAFailedWriteAgain) {
    SceneObject::Create("Global").Add<Global>();
    const std::string obstacle = ZRFile::GetSavePath("savedata.dat.next");
    std::filesystem::create_directories(obstacle + "/full");
    Profile().AddCurrency(40, ECurrencyType::Soft);
    Hub().SaveGameNow();
    EXPECT_FALSE(world.TakeErrors().empty());
    std::filesystem::remove_all(obstacle);
    world.Restart();
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Soft), 40);
}

TEST_F(SavedGameTest, ASaveThatCannotBeReadIsSetAsideAndNoneOfItIsUsed) {
    LoadText("SaveVersion=I:15\nPlayer.Level=I:9\ntorn off he");
    world.TakeErrors();
    EXPECT_EQ(Profile().GetCurrentLevel(), 1);
    EXPECT_TRUE(ZRFile::FileExists("savedata.dat.damaged"));
}

TEST_F(SavedGameTest, ASaveOfAnotherVersionIsKeptAsideAndThePlayerHearsWhere) {
    const std::string newer = "Player.Level=I:9\nSaveVersion=I:16";
    LoadText(newer);
    for (int save = 0; save < 3; ++save) {
        Profile().AddCurrency(1, ECurrencyType::Soft);
        Hub().SaveGameNow();
    }
    EXPECT_EQ(ZRFile::Load("savedata.dat.v16"), newer);
    EXPECT_EQ(Session().Run(R"(set player past
                               scene FrontEnd
        wait text "a new game begins"
        expect text "savedata.dat.v16"
        wait 1
        tap "OK"
        wait no dialog)"),
              "");
}

TEST_F(SavedGameTest, TheSwitchesForMusicAndEffectsAskForASave) {
    for (const auto toggle : {UIActions::ToggleMusic, UIActions::ToggleSFX}) {
        Hub().SaveGameNow();
        toggle();
        EXPECT_TRUE(Hub().IsSaveRequested());
    }
}

TEST_F(SavedGameTest, VersionsDecideWhatIsKeptAndWhatIsNew) {
    const int running = ZRVersionNumber::GetCurrentVersionNumber().ToInt();
    const struct {
        int saveVersion, featuresVersion, level;
        bool news;
    } cases[] = {{15, running, 9, false},
                 {15, 0, 9, false},
                 {15, running - 1000, 9, true},
                 {14, running - 1000, 1, true},
                 {16, running, 1, false}};
    for (const auto& c : cases) {
        Hub().ClearDisplayNewFeatures();
        LoadText("Player.Level=I:9\nSaveVersion=I:" + std::to_string(c.saveVersion) +
                 "\nFeaturesVersion=I:" + std::to_string(c.featuresVersion));
        EXPECT_EQ(Profile().GetCurrentLevel(), c.level) << c.saveVersion;
        EXPECT_EQ(Hub().GetDisplayNewFeatures(), c.news) << c.featuresVersion;
    }
}

TEST_F(SavedGameTest, CheatsEndWithTheRunAndOneTimeTipsDoNot) {
    Hub().FakeMissionsEnabled = Hub().MeleeDebugTextEnabled = true;
    EXPECT_TRUE(Hub().ShouldShowOneTimeToolTip("Forge"));
    EXPECT_TRUE(Hub().IsSaveRequested());
    SaveAndRestart();
    EXPECT_FALSE(Hub().FakeMissionsEnabled);
    EXPECT_TRUE(Hub().MeleeDebugTextEnabled);
    EXPECT_FALSE(Hub().ShouldShowOneTimeToolTip("Forge"));
}

TEST_F(SavedGameTest, ANewerVersionIsAnnouncedEveryFourHours) {
    ServerSettingsInterface::Set("LatestVersion", ZRVersionNumber::GetAppVersion());
    EXPECT_FALSE(Hub().NewVersionNotificationRequired());
    ServerSettingsInterface::Set("LatestVersion", "99.0.0");
    EXPECT_TRUE(Hub().NewVersionNotificationRequired());
    Hub().NewVersionNotificationDone();
    Pass(TimeSpan::FromHours(3.9));
    EXPECT_FALSE(Hub().NewVersionNotificationRequired());
    Pass(TimeSpan::FromHours(0.2));
    EXPECT_TRUE(Hub().NewVersionNotificationRequired());
}

// Every key gets every value: all keys at once, and then a few at a time that lie far apart, so that the rest of a
// damaged record is sound and is read. With two spacings, no key always shares its turn with one that hides it.
TEST_F(SavedGameTest, HostileSavesLoadAndCanBePlayedOn) {
    PlayACareer();
    Hub().ShouldShowOneTimeToolTip("Forge");
    Store().SetStringList("Multiplayer.OpponentListIDs", {"a", "b", "c"});  // as a season leaves them
    Store().SetStringList("Multiplayer.OpponentDifficultyList", {"easy", "medium", "hard"});
    Store().SetInt("Multiplayer.ChallengeIndexForOpponentList", 3);
    Hub().SaveGameNow();
    const std::string text = *Store().ConvertKeyValueDataToMemoryStream();
    std::vector<std::string> keys;
    for (const auto& [key, value] : Store().GetData())
        if (key != "SaveVersion") keys.push_back(key);  // with another, nothing is read

    constexpr const char* kMissing = nullptr;
    constexpr const char* kNotANumber = "2143289344";  // as a float's bits
    for (const char* value : {kMissing, "2147483647", "-2147483648", "-1", kNotANumber, "99999999999999999999", "",
                              "x*y", "99991231 23:59:59"}) {
        for (const size_t spacing : {1, 23, 29}) {
            for (size_t first = 0; first < spacing; ++first) {
                SCOPED_TRACE(testing::Message() << value << " in " << keys[first] << " and every " << spacing);
                ASSERT_TRUE(Store().Load(text));
                for (size_t i = first; i < keys.size(); i += spacing) {
                    if (value)
                        Store().SetString(keys[i], value);
                    else
                        Store().Remove(keys[i]);
                }
                Hub().OnLoadSuccess();
                PlayOn();
                Hub().WriteToStore(Store());
                world.TakeErrors();
            }
        }
    }
    LoadText(text + text);
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Soft), 1234);
}

}  // namespace
