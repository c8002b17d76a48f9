#include <gmock/gmock.h>

#include <thread>

#include "engine/core/Files.h"
#include "engine/platform/Preferences.h"
#include "game/foundation/runtime/ZRGameUpdate.h"
#include "game/foundation/save/CloudRequestQueue.h"
#include "game/foundation/save/ZRCloudFile.h"
#include "game/foundation/save/ZRCloudFileMigration.h"
#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/foundation/save/ZRCloudSaveManager.h"
#include "game/foundation/save/ZRDataEncryption.h"
#include "game/gamedata/hub/GameData.h"
#include "game/ui/screens/UINavButton.h"
#include "tests/support/FakeCloud.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestWorld.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct SaveFacts {
    int day = 10;  // of its stamp; 0 for none
    const char* device = "Tablet";
    const char* guid = "ours";
    const char* deviceGuid = "this one's";  // empty for none, as in older saves
    int version = GameData::GetSaveVersion();
    int level = 3;
    int otherKeys = 10;
};

void FillSave(ZRKeyValueStore& store, const SaveFacts& facts) {
    store.SetSaveInfo(DateTime(2026, 5, facts.day), facts.device);
    if (facts.day == 0) store.Remove("DateTimeStamp");
    store.SetString("SaveGUID", facts.guid);
    if (*facts.deviceGuid) store.SetString("DeviceGUID", facts.deviceGuid);
    store.SetInt("SaveVersion", facts.version);
    store.SetInt("Player.Level", facts.level);
    for (int i = 0; i < facts.otherKeys; ++i) store.SetInt("Key" + std::to_string(i), i);
}

std::string TextOfSave(const SaveFacts& facts) {
    ZRKeyValueStore store;
    FillSave(store, facts);
    return store.ConvertKeyValueDataToMemoryStream().value();
}

TEST(CloudConflictTest, Rule) {
    const struct {
        const char* what;
        SaveFacts cloud;
        bool conflict;
    } cases[] = {
        {"the save that was sent last", {}, false},
        {"an earlier one of ours", {.day = 9}, false},
        {"a later one of ours", {.day = 11}, true},
        {"an earlier one of another device", {.day = 9, .device = "Phone"}, true},
        {"an earlier one of another device that has the same name", {.day = 9, .deviceGuid = "another's"}, true},
        {"an earlier one from before devices had a GUID", {.day = 9, .deviceGuid = ""}, false},
        {"such a one of another device", {.day = 9, .device = "Phone", .deviceGuid = ""}, true},
        {"an earlier one of another game", {.day = 9, .guid = "theirs"}, true},
        {"no stamp, as many keys", {.day = 0, .otherKeys = 12}, false},
        {"no stamp, fewer keys", {.day = 0}, true},
    };
    TestWorld world;
    Preferences::SetString("DeviceGUID", SaveFacts().deviceGuid);
    for (const auto& c : cases) {
        ZRCloudSaveKeyValueStore store("");
        const std::string copiedFromAnother = TextOfSave({.deviceGuid = "another's"});
        store.Load(copiedFromAnother + "DateTimeStampCloud=T:20260510 00:00:00");
        store.LoadMemoryStreamIntoCloudData(TextOfSave(c.cloud));
        EXPECT_EQ(store.IsConflicted(), c.conflict) << c.what;
    }
}

struct CloudSaveTest : testing::Test {
    CloudSaveTest() {
        FillSave(Store(), {});
        SceneObject::Create("Cloud").Add<ZRCloudSaveManager>();
    }
    static ZRCloudSaveKeyValueStore& Store() { return *GameData::GetInstance().GetSaveData(); }
    static ZRCloudSaveManager& Manager() { return *ZRCloudSaveManager::GetInstance(); }

    bool FetchFindsConflict() {
        Manager().RequestCloudSaveRead();
        return ZRCloudSaveManager::NeedsResolve();
    }
    bool FindsConflictWith(const std::string& text) {
        cloud.savedGame = ZRDataEncryption::Encrypt(text);
        return FetchFindsConflict();
    }
    void Pause(const std::function<void()>& meanwhile = [] {}) {
        world.GetEngine().SetPaused(true);
        meanwhile();
        world.GetEngine().SetPaused(false);
    }
    static void SaveAtLevel(int level) {
        Store().SetInt("Player.Level", level);
        Store().Save(true);
    }
    static int LevelIn(const std::optional<std::string>& text) {
        ZRKeyValueStore store;
        store.Load(text.value_or(""));
        return store.GetInt("Player.Level", -1);
    }
    static int DeviceLevel() { return LevelIn(ZRFile::Load("savedata.dat")); }
    int CloudLevel() const { return LevelIn(ZRDataEncryption::Decrypt(cloud.savedGame.value_or(""))); }
    static std::optional<std::string> KeptAside(const std::string& label) {
        return ZRFile::AttemptLoad(ZRFile::GetSavePath("savedata.dat.cloud-" + label));
    }

    FakeCloud cloud;
    TestWorld world;
};

TEST_F(CloudSaveTest, CloudIsWrittenOnlyOnceItsCopyWasChecked) {
    cloud.status = FakeCloud::Status::InternalError;
    EXPECT_FALSE(FetchFindsConflict());
    EXPECT_THAT(world.TakeWarnings(), ElementsAre(HasSubstr("Error reading game: InternalError")));
    SaveAtLevel(4);
    cloud.status = FakeCloud::Status::Success;
    Manager().RequestCloudSaveRead();
    SaveAtLevel(5);
    EXPECT_EQ(DeviceLevel(), 5);
    EXPECT_FALSE(cloud.savedGame);

    EXPECT_FALSE(ZRCloudSaveManager::NeedsResolve());
    EXPECT_EQ(CloudLevel(), 5);
    SaveAtLevel(6);
    SaveAtLevel(6);
    EXPECT_THAT(cloud.requests, ElementsAre("read", "read", "commit", "commit"));
    EXPECT_EQ(CloudLevel(), 6);
    EXPECT_FALSE(FetchFindsConflict());
}

TEST_F(CloudSaveTest, DeviceFileIsWrittenWithoutWaitingForTheCloudOrAFrame) {
    FetchFindsConflict();
    cloud.slow = true;
    SaveAtLevel(4);
    EXPECT_EQ(DeviceLevel(), 4);
    EXPECT_THAT(*ZRFile::Load("savedata.dat"), HasSubstr("DateTimeStampCloud=T:20260510 00:00:00"));
}

TEST_F(CloudSaveTest, FailedCommitIsTriedAgainByTheNextSave) {
    FetchFindsConflict();
    cloud.status = FakeCloud::Status::InternalError;
    SaveAtLevel(4);
    EXPECT_THAT(world.TakeWarnings(), ElementsAre(HasSubstr("InternalError")));
    cloud.status = FakeCloud::Status::Success;
    Store().Save(true);
    EXPECT_EQ(CloudLevel(), 4);
}

TEST_F(CloudSaveTest, FailedDeviceWriteIsTriedAgainByTheNextSave) {
    const std::string obstacle = ZRFile::GetSavePath("savedata.dat.next");
    Files::Replace(obstacle + "/inside", "");
    SaveAtLevel(4);
    EXPECT_FALSE(world.TakeErrors().empty());
    std::rename(obstacle.c_str(), (obstacle + "-moved").c_str());
    Store().Save(false);
    EXPECT_EQ(DeviceLevel(), 4);
}

TEST_F(CloudSaveTest, TakingTheCloudsSaveReplacesTheDevices) {
    ASSERT_TRUE(FindsConflictWith(TextOfSave({.day = 2, .device = "Phone", .deviceGuid = "the phone's", .level = 20})));
    EXPECT_EQ(ZRCloudSaveManager::GetCloudSaveInfo().level, 20);
    EXPECT_EQ(ZRCloudSaveManager::GetCloudSaveInfo().device, "Phone");
    EXPECT_EQ(ZRCloudSaveManager::GetLocalSaveInfo().device, "Tablet");
    EXPECT_EQ(ZRCloudSaveManager::GetLocalSaveInfo().timeStamp, DateTime(2026, 5, 10));
    SaveAtLevel(4);
    EXPECT_EQ(CloudLevel(), 20);

    Manager().OnConfirmCloud();
    EXPECT_EQ(DeviceLevel(), 20);
    EXPECT_EQ(CloudLevel(), 20);
    EXPECT_FALSE(FetchFindsConflict());

    const std::string playedOnByASlowClock =
        TextOfSave({.day = 1, .device = "Desktop", .deviceGuid = "the phone's", .level = 21});
    EXPECT_TRUE(FindsConflictWith(playedOnByASlowClock));
}

TEST_F(CloudSaveTest, SavesFromBeforeDevicesHadAGuidAreKnownAsOurs) {
    Store().Load(TextOfSave({.deviceGuid = ""}) + "DateTimeStampCloud=T:20260510 00:00:00");
    SaveAtLevel(4);
    EXPECT_FALSE(FindsConflictWith(TextOfSave({.day = 9, .deviceGuid = ""})));
    EXPECT_EQ(CloudLevel(), 4);
}

TEST_F(CloudSaveTest, KeepingTheDevicesSaveDeletesTheCloudsAndThenWritesIt) {
    ASSERT_TRUE(FindsConflictWith(TextOfSave({.day = 2, .level = 20})));
    Store().Save(true);
    cloud.slow = true;
    Store().SetUseCloudData(false);
    Store().Save(true);
    EXPECT_THAT(cloud.requests, ElementsAre("read", "delete"));

    std::thread([this] { cloud.AnswerNext(); }).join();
    world.Step();
    cloud.AnswerNext();
    EXPECT_THAT(cloud.requests, ElementsAre("read", "delete", "commit"));
    EXPECT_EQ(CloudLevel(), 3);
}

struct CloudChoiceTest : CloudSaveTest {
    CloudChoiceTest() {
        Scenes::Load("UIScreenGroup_Dialogs", LoadMode::Additive);
        world.Step(2);
        EXPECT_TRUE(FindsConflictWith(TextOfSave({.day = 2, .device = "<b>Phone", .level = 20})));
    }
    static void Answer(const std::string& dialog, const std::string& button) {
        PlayLines("wait dialog " + dialog + "\n wait 0.3 \n tap " + button);
    }
};

TEST_F(CloudChoiceTest, PlayerBacksOutOfOneChoiceAndConfirmsTheCloud) {
    ZRCloudSaveManager::CheckConflicts();
    PlayLines("wait text \"<b>Phone\"");
    EXPECT_TRUE(world.Get<UINavButton>("Choose").IsHighlighted());
    Answer("UIDialog_SaveConflict", "Local/Choose");
    PlayLines("wait dialog DialogDef_ConfirmLocalSave \n wait 0.3 \n key Escape");
    EXPECT_TRUE(ZRCloudSaveManager::NeedsResolveOrResolveInProgress());
    Answer("UIDialog_SaveConflict", "Cloud/Choose");
    Answer("DialogDef_ConfirmCloudSave", "ButtonA");
    PlayLines("wait 0.5 \n expect no dialog");
    EXPECT_EQ(DeviceLevel(), 20);
    EXPECT_FALSE(ZRCloudSaveManager::NeedsResolveOrResolveInProgress());
}

TEST_F(CloudChoiceTest, PlayerConfirmsTheDevice) {
    ZRCloudSaveManager::CheckConflicts();
    Answer("UIDialog_SaveConflict", "Local/Choose");
    Answer("DialogDef_ConfirmLocalSave", "ButtonA");
    EXPECT_THAT(cloud.requests, testing::Contains("delete"));
    EXPECT_NE(DeviceLevel(), 20);
    EXPECT_FALSE(ZRCloudSaveManager::NeedsResolveOrResolveInProgress());
}

TEST_F(CloudChoiceTest, ChoiceBetweenKindsOfStorageRunsOnlyWhenConfirmed) {
    int runs = 0;
    Manager().StartCloudConflictFlow();
    for (const char* button : {"ButtonB", "ButtonA"}) {
        PlayLines("wait dialog UIDialog_CloudSaveConflict");
        ZRCloudSaveManager::ChooseCloudConflict([&] { ++runs; });
        Answer("DialogDef_ConfirmCloudConflict", button);
    }
    PlayLines("wait 0.5 \n expect no dialog");
    EXPECT_EQ(runs, 1);
}

TEST_F(CloudSaveTest, UnansweredRequestIsGivenUpAndItsLateAnswerIgnored) {
    cloud.slow = true;
    cloud.savedGame = ZRDataEncryption::Encrypt(TextOfSave({.day = 2}));
    Manager().RequestCloudSaveRead();
    Manager().RequestCloudSaveRead();
    world.Play(CloudRequestQueue::kPatience + 1);
    EXPECT_THAT(cloud.requests, ElementsAre("read", "read"));

    cloud.AnswerNext();
    world.Step();
    EXPECT_FALSE(ZRCloudSaveManager::NeedsResolve());
    cloud.AnswerNext();
    world.Step();
    EXPECT_TRUE(ZRCloudSaveManager::NeedsResolve());
}

TEST_F(CloudSaveTest, CopyOfAnOlderVersionIsKeptAsideAndDeleted) {
    const std::string older = TextOfSave({.day = 2, .version = 14});
    EXPECT_FALSE(FindsConflictWith(older));
    EXPECT_EQ(KeptAside("v14"), older);
    EXPECT_FALSE(cloud.savedGame);
}

TEST_F(CloudSaveTest, CopyOfANewerVersionIsLeftAlone) {
    const std::string newer = TextOfSave({.day = 2, .version = 99, .level = 20});
    EXPECT_FALSE(FindsConflictWith(newer));
    EXPECT_EQ(KeptAside("v99"), newer);
    SaveAtLevel(4);
    EXPECT_EQ(DeviceLevel(), 4);
    EXPECT_THAT(cloud.requests, ElementsAre("read"));
}

TEST_F(CloudSaveTest, SaveDuringALaterReadDoesNotReplaceWhatThatReadBrings) {
    EXPECT_FALSE(FetchFindsConflict());
    cloud.savedGame = ZRDataEncryption::Encrypt(TextOfSave({.day = 2, .version = 99, .level = 50}));
    cloud.slow = true;
    Manager().RequestCloudSaveRead();
    SaveAtLevel(4);
    cloud.slow = false;
    cloud.AnswerNext();
    world.Step();
    EXPECT_FALSE(ZRCloudSaveManager::NeedsResolve());
    SaveAtLevel(5);
    EXPECT_EQ(DeviceLevel(), 5);
    EXPECT_EQ(CloudLevel(), 50);
}

TEST_F(CloudSaveTest, WhatAnotherDeviceSavedDuringAPauseIsNotReplaced) {
    FetchFindsConflict();
    SaveAtLevel(4);
    Pause([this] {
        cloud.savedGame = ZRDataEncryption::Encrypt(TextOfSave({.day = 11, .device = "Phone", .level = 20}));
    });
    SaveAtLevel(5);
    EXPECT_EQ(CloudLevel(), 20);
    EXPECT_TRUE(FetchFindsConflict());
    EXPECT_EQ(CloudLevel(), 20);

    Pause();  // with the question open
    Manager().OnConfirmCloud();
    EXPECT_EQ(DeviceLevel(), 20);
    EXPECT_FALSE(FetchFindsConflict()) << "asked twice";
}

TEST_F(CloudSaveTest, WhatWasReadBeforeAPauseSaysNothingOfTheCloudAfterIt) {
    cloud.slow = true;
    Manager().RequestCloudSaveRead();
    Pause([this] {
        cloud.AnswerNext();
        cloud.savedGame = ZRDataEncryption::Encrypt(TextOfSave({.day = 11, .device = "Phone", .level = 20}));
    });
    world.Step();
    cloud.slow = false;
    EXPECT_FALSE(ZRCloudSaveManager::NeedsResolve());
    SaveAtLevel(5);
    EXPECT_EQ(CloudLevel(), 20);
}

TEST_F(CloudSaveTest, SaveThatWasHeldBackAfterAPauseIsSentWithTheNextCheck) {
    int day = 11;
    for (const bool closesTheGame : {false, true}) {
        FetchFindsConflict();
        SaveAtLevel(4);
        Pause();
        Store().SetSaveInfo(DateTime(2026, 5, ++day), "Tablet");
        SaveAtLevel(5);
        EXPECT_EQ(CloudLevel(), 4);
        if (closesTheGame) Store().Load(*ZRFile::Load("savedata.dat"));
        EXPECT_FALSE(FetchFindsConflict());
        EXPECT_EQ(CloudLevel(), 5);
    }
}

TEST_F(CloudSaveTest, CopyThatDoesNotParseCountsAsNoneButIsKept) {
    const std::string damaged = TextOfSave({.day = 2}) + "scribble";
    EXPECT_FALSE(FindsConflictWith(damaged));
    EXPECT_EQ(KeptAside("damaged"), damaged);
    SaveAtLevel(4);
    EXPECT_EQ(CloudLevel(), 4);
}

TEST_F(CloudSaveTest, OriginOfTheCloudsCopyIsWrittenAgain) {
    ZRFile::Header header;
    header.m_origin = ZRFile::Header::SavedataOrigin::CreatedTVOS;
    cloud.savedGame = ZRDataEncryption::Encrypt(TextOfSave({.day = 2}), header);
    FetchFindsConflict();
    Manager().OnConfirmCloud();

    ZRFile::Header written;
    ZRDataEncryption::Decrypt(*cloud.savedGame, written);
    EXPECT_NE(written.m_cryptoIV, header.m_cryptoIV);
    EXPECT_EQ(written.m_origin, header.m_origin);
}

TEST_F(CloudSaveTest, PlayerWhoIsNotSignedInSavesToTheDeviceAndPollsAgainAfterAPause) {
    cloud.signedIn = false;
    FetchFindsConflict();
    SaveAtLevel(4);
    EXPECT_EQ(DeviceLevel(), 4);
    EXPECT_THAT(cloud.requests, ElementsAre());
    EXPECT_EQ(ZRCloudSaveManager::GetLastCloudRetrieval(), DateTime::UtcNow());

    Pause();
    EXPECT_EQ(ZRCloudSaveManager::GetLastCloudRetrieval(), DateTime::MinValue());
}

TEST(CloudMigrationTest, TwoCopyLoadEndsInTheDispatchersNextStep) {
    TestWorld world;
    SceneObject::Create("Dispatcher").Add<ZRGameUpdate>();
    ZRCloudFileMigration::LoadPhase1("savedata.dat");
    EXPECT_FALSE(ZRCloudFileMigration::GetKeptCopy("savedata.dat"));
    world.Step(2);
    EXPECT_EQ(ZRCloudFileMigration::GetKeptCopy("savedata.dat"), "");
}

}  // namespace
