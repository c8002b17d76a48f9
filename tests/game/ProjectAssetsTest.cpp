#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/scene/SceneBuilder.h"
#include "tests/support/TestWorld.h"

// The world fails the test on any error, so a slip in any authored field of the project shows here.
TEST(ProjectAssets, EveryAssetAndTemplateLoadsWithoutASlip) {
    TestWorld world;
    Assets::LoadEverything();
    EXPECT_EQ(world.TakeWarnings(), std::vector<std::string>());
}

TEST(ProjectAssets, EverySceneIsBuiltWithoutASlip) {
    TestWorld world;
    for (const std::string& path : Assets::ListFiles(".scene")) {
        const auto file = Assets::FindFile(path, ".scene")->ReadXml();
        ASSERT_TRUE(file) << path;
        Scene scene(path, Scene::State::Building);
        SceneBuilder(*file, scene).Finish();
        EXPECT_FALSE(scene.Roots().empty()) << path;
    }
    EXPECT_EQ(world.TakeWarnings(), std::vector<std::string>());
}
