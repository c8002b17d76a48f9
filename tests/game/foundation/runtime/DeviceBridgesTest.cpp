#include "game/foundation/runtime/DeviceBridges.h"

#include <gtest/gtest.h>

#include "engine/core/Time.h"
#include "engine/platform/Device.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "tests/support/TestWorld.h"

namespace {

TEST(InternetTest, AnswersAtOnceAndThenOnceASecondOfGameTime) {
    TestWorld world;
    EXPECT_TRUE(ZRInternet::IsConnected());
    Device::Facts().networkReachable = false;
    world.Play(0.9f);
    Time::SetScale(0);
    world.Step(120);
    EXPECT_TRUE(ZRInternet::IsConnected());
    Time::SetScale(1);
    world.Play(0.2f);
    EXPECT_FALSE(ZRInternet::IsConnected());
}

struct BlockingPermissions final : PermissionService {
    int GetPermissionState(std::string_view) override { return -1; }
    void RequestPermission(int, const std::vector<std::string>&) override {}
};

TEST(PermissionTest, BlockedMeansFirstTimeUntilTheGameHasAsked) {
    TestWorld world;
    BlockingPermissions permissions;
    ZRAndroid::ClearFirstTimePermissionState("photos");
    world.Restart();
    EXPECT_EQ(ZRAndroid::GetPermissionState("photos"), ZRAndroid::PermissionState::Blocked);
    EXPECT_EQ(ZRAndroid::GetPermissionState("camera"), ZRAndroid::PermissionState::FirstTime);
}

struct OldExpansionFile final : ExpansionFileService {
    std::optional<std::string> GetDirectory() override { return "obb"; }
    std::optional<std::string> GetMainFilePath(const std::string& directory) override {
        return fetched ? std::optional(directory + "/main") : std::nullopt;
    }
    void RemoveOldFiles() override { hasOldFiles = false; }
    void Fetch() override { fetched = true; }

    bool hasOldFiles = true;
    bool fetched = false;
};

TEST(ExpansionFileTest, IsFetchedOnlyWhereThePlatformLacksIt) {
    TestWorld world;
    EXPECT_FALSE(ZRDownloadOBB::ShouldTriggerDownload());
    OldExpansionFile service;
    EXPECT_TRUE(ZRDownloadOBB::ShouldTriggerDownload());
    EXPECT_FALSE(service.hasOldFiles);
    ZRDownloadOBB::DownloadOBB();
    EXPECT_FALSE(ZRDownloadOBB::ShouldTriggerDownload());
}

}  // namespace
