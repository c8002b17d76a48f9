#include <gmock/gmock.h>

#include <filesystem>

#include "game/foundation/data/ZRVersionNumber.h"
#include "game/foundation/save/ZRFile.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/online/ServerSettingsInterface.h"
#include "tests/support/FakeCloud.h"
#include "tests/support/TestGame.h"

namespace {

struct SavedGameTest : TestGame {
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

TEST_F(SavedGameTest, ANewPlayerHasThePrologueAndFiveGold) {
    EXPECT_EQ(Profile().GetCurrentLevel(), 1);
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Hard), 5);
    EXPECT_EQ(Profile().GetKnightName(), "Aldreth");
    EXPECT_THAT(GameDataUnlocking::GetUnlockedLevels(), testing::ElementsAre(&Level("FD01")));
    EXPECT_FALSE(Hub().IsPrologueDone());
    EXPECT_FALSE(Hub().GetDisplayNewFeatures());
}

TEST_F(SavedGameTest, ACareerComesBackWhole) {
    PlayACareer();
    SaveAndRestart();  // the first load of a patrol slot sets it up
    const Values before = Snapshot();
    SaveAndRestart();
    EXPECT_EQ(Snapshot(), before);
    EXPECT_EQ(Profile().GetKnightName(), "<b>Old = Iron {0}");
    EXPECT_EQ(Profile().GetTotalCumulativeXP(), 9000);
    EXPECT_THAT(Profile().GetValourChestsCollectCounts(), testing::ElementsAre(0, 5, 0));
    EXPECT_EQ(Level("RS02").GetCurrentStars(), 5);
    EXPECT_TRUE(Hub().GetChapter(2).GetNeedToPlayUnlockAnim());
    EXPECT_TRUE(Hub().HaveBeenInFrontEnd());
}

TEST_F(SavedGameTest, AnotherGameLoadedOverThisOneKeepsNothingOfIt) {
    const Values fresh = SnapshotWithoutItems();
    PlayACareer();
    Hub().GetPatrolEnvironment(2)->SetUsed();
    LoadText("SaveVersion=I:15\n");
    EXPECT_EQ(SnapshotWithoutItems(), fresh);
    EXPECT_FALSE(Hub().GetPatrolEnvironment(2)->GetUsed());
}

TEST_F(SavedGameTest, AResetGivesANewGameInWhichEverythingIsStillSaved) {
    const Values fresh = SnapshotWithoutItems();
    PlayACareer();
    Hub().SaveGameNow();
    Hub().BeginPrologue();
    int resets = 0;
    const Subscription listening = Hub().OnReset.Listen([&] { ++resets; });

    Hub().ResetToDefaults();
    EXPECT_EQ(SnapshotWithoutItems(), fresh);
    EXPECT_EQ(resets, 1);
    EXPECT_FALSE(Hub().GetSelectedLevel() || Hub().GetSelectedChallenge() || Hub().IsLoadoutSwapActive());
    SaveAndRestart();
    EXPECT_EQ(SnapshotWithoutItems(), fresh);
}

TEST_F(SavedGameTest, TheCloudsCopyIsKeptWhenChosenAfterAReset) {
    PlayACareer();
    const std::string career = TextOfGame();
    Hub().ResetToDefaults();
    Store().LoadMemoryStreamIntoCloudData(career);
    Hub().OnSetUseCloudData(true);
    SaveAndRestart();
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

TEST_F(SavedGameTest, ASaveThatCannotBeReadIsSetAsideAndNoneOfItIsUsed) {
    LoadText("SaveVersion=I:15\nPlayer.Level=I:9\ntorn off he");
    world.TakeErrors();
    EXPECT_EQ(Profile().GetCurrentLevel(), 1);
    EXPECT_TRUE(ZRFile::FileExists("savedata.dat.damaged"));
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

// Each key by itself, and then all of them at once.
TEST_F(SavedGameTest, HostileSavesLoadAndCanBePlayedOn) {
    PlayACareer();
    const Values career = Snapshot();
    const std::string text = TextOfGame();
    const auto loadAndPlay = [&](const std::string& what) {
        Store().SetInt("SaveVersion", GameData::GetSaveVersion());
        Hub().OnLoadSuccess();
        GameDataUnlocking::UpdateChapterAndLevelUnlocking();
        Profile().AddXPAndCheckForLevelUp(1000);
        Profile().RecalcStats();
        Level("RS03").GetChallenge(0)->ScaleBonusItemDropChance(1);
        EXPECT_GE(Profile().GetCurrency(ECurrencyType::Hard), 0) << what;
        EXPECT_GE(Profile().GetStructuralIntegrityRepairTime(), TimeSpan::Zero()) << what;
        EXPECT_LE(GameDataUnlocking::GetCurrentTotalStars(), GameDataUnlocking::GetMaxPossibleStars()) << what;
        world.TakeErrors();
    };
    const char* hostile[] = {
        "2147483647", "-2147483648",      "-1", "2143289344" /* as a float, not a number */, "99999999999999999999", "",
        "x*y",        "99991231 23:59:59"};
    for (const char* value : hostile) {
        for (const auto& [key, good] : career) Store().SetString(key, value);
        loadAndPlay(value);
        Hub().SaveGameNow();
    }
    size_t turn = 0;
    for (const auto& [key, good] : career) {
        if (key.starts_with("Lv.") && !key.starts_with("Lv.RS03.Story") && !key.starts_with("Lv.PL01")) continue;
        if (key.starts_with("UnlockDefs.") && ++turn % 16 != 0) continue;
        Store().Load(text);
        Store().Remove(key);
        loadAndPlay(key);
        for (const char* value : {hostile[0], hostile[1]}) {
            Store().SetString(key, value);
            loadAndPlay(key);
        }
    }
    LoadText(text + text);
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Soft), 1234);
}

}  // namespace
