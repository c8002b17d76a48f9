#include <gmock/gmock.h>

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/scene/SceneBuilder.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/InventoryItem.h"
#include "tests/support/TestWorld.h"

// The world fails the test on any error, so a slip in any authored field of the project shows here.
TEST(ProjectAssets, EveryAssetAndTemplateLoadsWithoutASlip) {
    TestWorld world;
    Assets::LoadEverything();
    GameData::GetInstance();  // reads the campaign, the rewards and the loot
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

TEST(ProjectAssets, ASlipInDataThatIsReadByHandIsReportedWithItsLine) {
    const struct {
        std::string file, from, to, message;
    } cases[] = {
        {"GameData", "NPCDamage=", "NPCDamge=", "nothing reads NPCDamge of this <Level>"},
        {"GameData", "SlowTime=\"", "SlowTime=\"O", "cannot read SlowTime"},
        {"GameData", "Enabled=\"1", "Enabled=\"yes", "cannot read Enabled"},
        {"GameData", "<Level ID=\"HB02\"/>", "<Level ID=\"HB20\"/>", "no such Level: 'HB20'"},
        {"GameData", "UnlockAt=\"RS", "UnlockAt=\"SR", "no such Level: 'SR"},
        {"RewardSystem", "Type=\"Soft", "Type=\"Ore", "cannot read Type"},
        {"RewardSystem", "Scaling=\"", "Scaling=\"No", "no such RewardScalingTable: 'No"},
        {"LootSystem/WeaponItemGenerator", " minlevel=\"", " minLevel=\"", "nothing reads minLevel"},
        {"LootSystem/ArmorItemGenerator", "<Suffix ", "<Sufix ", "of this <Sufix>"},
        {"LootSystem/ItemDatabase", " drop=\"", " drops=\"", "nothing reads drops"},
        {"LootSystem/DefaultInventory", " equipped=\"", " equiped=\"", "nothing reads equiped"},
    };
    for (const auto& c : cases) {
        TestWorld world;
        std::string text = Assets::FindFile(c.file, ".xml")->ReadBytes().value();
        const size_t at = text.rfind(c.from);
        world.AddFile("data/" + c.file + ".xml", text.replace(at, c.from.size(), c.to));
        GameData::GetInstance();
        const std::string place = c.file + ".xml:" + std::to_string(1 + std::count(&text[0], &text[at], '\n'));
        EXPECT_THAT(world.TakeErrors(),
                    testing::Contains(testing::AllOf(testing::HasSubstr(place), testing::HasSubstr(c.message))));
    }
}

TEST(ProjectAssets, SavedXmlStaysLenient) {
    TestWorld world;
    const ItemPtr item =
        InventoryItem::FromXmlText("<Item slot='Helm' quality='Shiny' later='1'><Stats level='x'/></Item>");
    EXPECT_EQ(item->GetQuality(), ItemQuality::Common);
}
