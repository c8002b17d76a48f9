#include <gtest/gtest.h>

#include <map>

#include "engine/render/Texture.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "tests/support/Guide.h"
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

// An unlock id that is not defined would make its entry free.
TEST(WargearDatabase, EveryUnlockIdIsDefined) {
    TestWorld world;
    const WargearDatabase& catalogue = *WargearDatabase::GetInstance();
    const auto check = [](const auto& list) {
        for (const auto& entry : list)
            EXPECT_EQ(GameData::GetInstance().GetUnlockDefs().GetUnlockDef(entry.m_unlockId).m_unlockId,
                      entry.m_unlockId);
    };
    check(catalogue.GetLiveries());
    check(catalogue.GetEmblems());
    for (const WargearLiveryData& livery : catalogue.GetLiveries()) check(livery.m_patternMaps);
    for (const WargearColorUsage usage : EnumValues<WargearColorUsage>()) check(catalogue.GetPalette(usage));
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

TEST(WargearDatabase, UnlocksOrderListsAndLimitDraws) {
    TestWorld world;
    UnlockDefs& defs = GameData::GetInstance().GetUnlockDefs();
    const auto lock = [&](const char* id, int level, int soft, int hard) {
        UnlockDef& def = defs.GetUnlockDef(id);
        def = {};
        def.m_level = level;
        def.m_softCurrency = soft;
        def.m_hardCurrency = hard;
        return id;
    };
    WargearDatabase catalogue;
    catalogue.m_colorsTrim = {{.m_id = "p", .m_unlockId = lock("premiumlivery_44", 50, 0, 0), .m_validForLoot = true},
                              {.m_id = "h", .m_unlockId = lock("premiumlivery_45", 0, 0, 5)},
                              {.m_id = "s", .m_unlockId = lock("premiumlivery_47", 0, 5, 0)},
                              {.m_id = "1"},
                              {.m_id = "2", .m_validForLoot = true}};
    std::string order;
    for (const WargearColor* color : catalogue.GetSortedPalette(WargearColorUsage::Trim)) order += color->m_id;
    EXPECT_EQ(order, "12shp");
    ZRRandom random(9);
    for (int i = 0; i < 20; ++i) {
        EXPECT_EQ(catalogue.GetRandomDropColor(WargearColorUsage::Trim, random)->m_id, "2");
        EXPECT_EQ(catalogue.GetRandomColor(WargearColorUsage::Trim)->m_unlockId, "");
    }
    EXPECT_EQ(catalogue.GetRandomDropColor(WargearColorUsage::Primary, random), nullptr);

    catalogue.m_liveries = {{.m_type = WargearLiveryType::Premium, .m_id = "hidden", .m_hidden = true},
                            {.m_type = WargearLiveryType::ItemSet, .m_id = "set"},
                            {.m_type = WargearLiveryType::Premium, .m_id = "offered"}};
    order.clear();
    for (const WargearLiveryData* livery : catalogue.GetLiveriesForCustomisationScreen()) order += livery->m_id + " ";
    EXPECT_EQ(order, "custom001 offered ");
}

TEST(WargearDatabase, TheLessonsMissionLetsARendbladeBeCrafted) {
    TestWorld world;
    const Guide guide;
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
