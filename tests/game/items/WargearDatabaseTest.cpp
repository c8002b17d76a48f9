#include <gtest/gtest.h>

#include <map>

#include "engine/render/Texture.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "tests/support/ItemWorld.h"

TEST(WargearDatabase, TheCatalogueHasWhatTheGameNames) {
    TestWorld world;
    const WargearDatabase& catalogue = *WargearDatabase::GetInstance();
    for (const ItemSubType subType : EnumValues<ItemSubType>().subspan(1)) {
        const WargearItemDef& def = *WargearDatabase::GetItemDef(subType);
        EXPECT_EQ(def.subType, subType);
        EXPECT_TRUE(def.liveryItem ? catalogue.DoesLiveryExist(def.defaultSetId)
                                   : catalogue.DoesItemExist(def.id, def.defaultSetId));
        EXPECT_EQ(catalogue.DoesItemExist(def.id, "WT1_C"), def.weapon) << def.id;
    }
    for (const char* id : {"AT1_C", "AT1_M", "AT1_Q", "AT1_D", "AT10"})
        EXPECT_TRUE(catalogue.DoesItemExist("Helm", id));
    for (const char* id : {"LP1", "LP7", "LP47", "LP48", "LP49", "LP50"}) EXPECT_TRUE(catalogue.DoesLiveryExist(id));
    for (const WargearLiveryData& livery : catalogue.GetLiveries()) {
        EXPECT_TRUE(catalogue.GetWargearColor(WargearColorUsage::Primary, livery.m_primaryCol)) << livery.m_id;
        EXPECT_TRUE(catalogue.GetWargearColor(WargearColorUsage::Secondary, livery.m_secondaryCol)) << livery.m_id;
        EXPECT_TRUE(catalogue.GetWargearColor(WargearColorUsage::Trim, livery.m_trimCol)) << livery.m_id;
        EXPECT_TRUE(catalogue.GetItemSlotMaterials(livery.m_knightModelMeshType)->back()) << livery.m_id;
    }
    EXPECT_EQ(catalogue.GetDefaultColor(WargearColorUsage::Secondary), "none");
    EXPECT_EQ(catalogue.GetEmblem("")->m_bonusStatType, EItemEffectType::None);
    ZRRandom random(1);
    EXPECT_TRUE(catalogue.GetRandomDropColor(WargearColorUsage::Primary, random));
}

TEST(WargearDatabase, ASetIsDrawnOnceForEachModelThatFits) {
    TestWorld world;
    WargearDatabase catalogue;
    catalogue.m_sets = {{"twice", {"Scorva", "ScorvaLong"}, 1, 10},
                        {"once", {"Scorva", "Helm"}, 10, 20},
                        {"named", {"Scorva"}, 0, 100, true}};
    ZRRandom random(5);
    const auto select = [&](int level) {
        return catalogue.SelectValidSet(ItemSlot::Weapon_Gun, ItemSubType::Scorva, ItemQuality::Common, level, random);
    };
    EXPECT_EQ(select(21), "WT1");
    EXPECT_EQ(random.Next(), ZRRandom(5).Next()) << "the default set takes no draw";

    std::map<std::string, int> drawn;
    for (int i = 0; i < 3000; ++i) ++drawn[select(10)];
    EXPECT_EQ(drawn.size(), 2u);
    EXPECT_NEAR(drawn["twice"], 2000, 100);
    EXPECT_TRUE(catalogue.IsSetValid("named", ItemSlot::Weapon_Gun, ItemSubType::Scorva));
    EXPECT_FALSE(catalogue.IsSetValid("named", ItemSlot::Weapon_Gun, ItemSubType::None)) << "that means the last gun";
}

TEST(WargearDatabase, TheLessonsMissionLetsARendbladeBeCrafted) {
    TestWorld world;
    const auto craftableIn = [](const char* mission, bool checkRendblade) {
        UIActions_Missions::SetCurrentMission(GameData::GetInstance().GetLevelIndexByID(mission));
        WargearDatabase::UpdateItemSubTypeUnlocking(checkRendblade);
        return WargearDatabase::GetItemDef(ItemSubType::Rendblade)->availableForCrafting;
    };
    EXPECT_FALSE(craftableIn("RS03", false));
    EXPECT_TRUE(craftableIn("RS03", true));
    EXPECT_FALSE(craftableIn("RS02", true));
}

TEST(WargearDatabase, RampsReachTheirColourAtTheKneeAndTheIdlestIsDropped) {
    TestWorld world;
    WargearDatabase catalogue;
    for (int i = 0; i < 17; ++i)
        catalogue.m_colorsPrimary.push_back({.m_id = std::to_string(i), .m_uiColor = {1, 0, 0}});
    const auto ramp = [&](int i) {
        world.Step();
        return catalogue.GetColorGradient(WargearColorUsage::Primary, std::to_string(i));
    };
    const auto first = ramp(0), second = ramp(1);
    EXPECT_EQ(first->Pixel(0, 0), (Color32{0, 0, 0}));
    EXPECT_EQ(first->Pixel(220, 0), (Color32{255, 0, 0}));
    EXPECT_EQ(first->Pixel(238, 0), (Color32{255, 32, 32}));
    for (int i = 2; i < 16; ++i) ramp(i);
    EXPECT_EQ(ramp(0), first);
    ramp(16);
    EXPECT_EQ(ramp(0), first);
    EXPECT_NE(ramp(1), second);
    EXPECT_EQ(ramp(99), nullptr);

    catalogue.m_colorsTrim = catalogue.m_colorsPrimary;
    EXPECT_EQ(catalogue.GetColorGradient(WargearColorUsage::Trim, "0")->Pixel(218, 0), (Color32{255, 64, 64}));
}

TEST(WargearDatabase, CollectsSetsAndLiveriesFromAScene) {
    TestWorld world;
    WargearDatabase catalogue;
    catalogue.AddAuthoredBelow(world.Load(R"(<object name="WT2">
        <WargearSet m_minLevel="5"/><WargearLivery><m_data m_id="LP9"/></WargearLivery>
        <object name="Guns"><object name="Scorva"><WargearItem/><object name="Helm"><WargearItem/></object></object></object>
        <object name="Spoon"><WargearItem/></object></object>)"));
    EXPECT_EQ(catalogue.GetSets().at(0).m_items, std::vector<std::string>{"Scorva"});
    EXPECT_TRUE(catalogue.DoesItemExist("Scorva", "WT2"));
    EXPECT_TRUE(catalogue.DoesLiveryExist("LP9"));
    EXPECT_EQ(world.TakeWarnings().size(), 1u);
}
