#include "engine/platform/Preferences.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "engine/core/Files.h"
#include "tests/support/TestWorld.h"

namespace {

std::string PreferencesFile(TestWorld& world) { return world.GetEngine().DataFolder() + "/preferences.txt"; }

TEST(Preferences, OutlastTheRunWithTheirKinds) {
    const std::string awkward("a\tb\\n\nc\r\0d\\", 11);
    TestWorld world;
    Preferences::SetInt("Count", -7);
    Preferences::SetFloat("Volume", 0.1f);
    Preferences::SetString(awkward, awkward);
    Preferences::SetString("Empty", "");
    Preferences::SetInt("Gone", 1);
    Preferences::Save();
    Preferences::Delete("Gone");

    world.Restart();

    EXPECT_EQ(Preferences::GetInt("Count"), -7);
    EXPECT_EQ(Preferences::GetFloat("Volume"), 0.1f);
    EXPECT_EQ(Preferences::GetString(awkward), awkward);
    EXPECT_EQ(Preferences::GetString("Empty", "fallback"), "");
    EXPECT_EQ(Preferences::GetString("Count", "fallback"), "fallback");
    EXPECT_FALSE(Preferences::Has("Gone"));
    using std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(PreferencesFile(world)).permissions(), perms::owner_read | perms::owner_write);
}

TEST(Preferences, ADamagedFileCostsOnlyItsDamagedLines) {
    TestWorld world;
    Files::Replace(PreferencesFile(world), "int\tA\t1\nint\tB\t99999999999\n\xff\xfe\nfloat\tC\t1x\ntext\tD\tkept");

    world.Restart();

    EXPECT_EQ(Preferences::GetInt("A"), 1);
    EXPECT_FALSE(Preferences::Has("B") || Preferences::Has("C"));
    EXPECT_EQ(Preferences::GetString("D"), "kept");
    EXPECT_THAT(world.TakeWarnings(), testing::Contains(testing::HasSubstr("preferences.txt: left out 3")));
}

TEST(Preferences, ASaveThatFailsSaysSoAndIsMadeGoodByTheNext) {
    TestWorld world;
    std::filesystem::create_directories(PreferencesFile(world) + "/in the way");
    Preferences::SetInt("A", 1);
    EXPECT_FALSE(Preferences::Save());
    world.TakeErrors();

    std::filesystem::remove_all(PreferencesFile(world));
    world.Restart();
    EXPECT_EQ(Preferences::GetInt("A"), 1);
}

}  // namespace
