/*
 * Checks an item on its own: its gear score, upgrades and name, its XML form, and the texts and
 * grades made from its statistics. Items are built directly or read from XML, then compared with
 * exact text or with sums that can be redone by hand. Stored statistics are raw numbers, such as
 * milliseconds and hundredths of a percent, and the panel and comparison code turn them into what
 * is shown. The XML cases fix which attributes are written, in what order, and what replaces a
 * value that cannot be read.
 */
#include <gtest/gtest.h>

#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/items/ItemEffects.h"
#include "tests/support/ItemWorld.h"

TEST(InventoryItem, GearScoreIsAWholeMultipleOfTheLevel) {
    // A Superior item has quality 2, so level 10 gives 10 * 5 = 50. ASSERT stops at the first
    // wrong level instead of reporting a thousand.
    for (const ItemQuality quality : EnumValues<ItemQuality>())
        for (int level = 0; level < 1000; ++level)
            ASSERT_EQ(InventoryItem::CalcGearScore(level, quality), level * (3 + static_cast<int>(quality))) << level;
}

TEST(InventoryItem, UpgradesCostByTheTablesAndRunOut) {
    ItemWorld world;
    const auto& tables = CoreValues::Get().CrBase;
    // The lambda below indexes these tables directly, so their sizes are checked first; a short
    // table would otherwise be read past its end.
    ASSERT_GE(tables.SCG.size(), 72u);
    ASSERT_GE(tables.QCMs.size(), 6u);
    // Mirrors the price of one upgrade: the index is level - 1, the fraction is cut off and the
    // result is at least 1. The grouping of the factors matters, because another order could round
    // differently just before the cast.
    const auto cost = [&](int level, int done) {
        return std::max(1, static_cast<int>(tables.UM[done] * (tables.SCG[level - 1] * tables.QCMs[2].S)));
    };

    const ItemPtr helm = MakeItem(ItemSubType::Helm, 10);
    // Each upgrade adds a level and a Superior item takes three, so level 10 can reach 13 * 5 = 65
    // but not 66.
    EXPECT_TRUE(helm->CanBeUpgradedToGearScore(65));
    EXPECT_FALSE(helm->CanBeUpgradedToGearScore(66));
    int upgrades = 0;
    // A score of 60 needs level 12, which is two upgrades. Each is priced at the level it starts
    // from and with the number already done.
    EXPECT_EQ(helm->GetCostOfUpgradingToGearScore(60, upgrades), cost(10, 0) + cost(11, 1));
    EXPECT_EQ(upgrades, 2);
    // The item is already past a score of 1, yet the answer is the price of one upgrade and not
    // zero.
    EXPECT_EQ(helm->GetCostOfUpgradingToGearScore(1, upgrades), cost(10, 0));
    EXPECT_EQ(upgrades, 1);

    helm->Upgrade(3);
    // The limit is already reached, so this call must leave the count at 3.
    helm->Upgrade(1);
    EXPECT_EQ(helm->GetNumUpgrades(), 3);
    // Zero here means that no upgrade is left, not that the next one is free; 999 likewise yields
    // no price and no upgrades.
    EXPECT_EQ(helm->CalcUpgradeCost(), 0);
    EXPECT_EQ(helm->GetCostOfUpgradingToGearScore(999, upgrades), 0);
    EXPECT_EQ(upgrades, 0);
    EXPECT_EQ(MakeItem(ItemSubType::Helm, 10, ItemQuality::Common)->CalcUpgradeCost(), 0);
    EXPECT_GT(InventoryItem::CalcUpgradeCost(10, 5, ItemQuality::Mythical),
              InventoryItem::CalcUpgradeCost(10, 4, ItemQuality::Mythical))
        << "the sixth has a price of its own";
}

TEST(InventoryItem, TheLanguageOrdersTheName) {
    TestWorld world;
    GameText::Initialise();
    InventoryItem item;
    item.SetNamePrefix("STRI_QUALITY_Q2");
    item.SetName("STR_ITEMSLOTNAME_HELM");
    item.SetNameSuffix("STR_STRENGTH");
    // The item stores text keys, and the name is put together when it is asked for, so one item
    // can follow each change of language. Placeholder 0 is the prefix, 1 the name and 2 the
    // suffix.
    for (const auto& [language, order] : {std::pair(ZRLanguage::en_GB, "{0} {1} {2}"),
                                          {ZRLanguage::fr_FR, "{1} {0} {2}"},
                                          {ZRLanguage::pt_BR, "{1} {2} {0}"}}) {
        GameText::SetLanguage(language);
        EXPECT_EQ(item.GetNameText_NoColour(),
                  Culture::Format(order, GameText::Get("STRI_QUALITY_Q2"), GameText::Get("STR_ITEMSLOTNAME_HELM"),
                                  GameText::Get("STR_STRENGTH")));
    }
    // English has to be restored before the literal name below is compared.
    GameText::SetLanguage(ZRLanguage::en_GB);
    // An empty prefix must not leave a space at the front.
    item.SetNamePrefix("");
    EXPECT_EQ(item.GetNameText_NoColour(), "Helm Strength");
}

TEST(InventoryItem, ACrateNamesOnlyARecipeAndTheFirstSetIsRemembered) {
    InventoryItem item;
    item.SetName("name");
    item.SetAsCrate(ItemCrateType::Supply);
    item.SetAlreadyGenerated(true);
    item.SetAsCrate(ItemCrateType::Weapon);
    // Neither call has replaced the name, and the second came while the item was marked as
    // generated. Once that mark is removed, the ValourChest call does replace it.
    EXPECT_EQ(item.GetFullStrNameById(), "name");
    item.SetAlreadyGenerated(false);
    item.SetAsCrate(ItemCrateType::ValourChest);
    EXPECT_EQ(item.GetFullStrNameById(), "STRI_CRATE_BONUS");

    item.SetSetID("a");
    item.SetSetID("b");
    // The first set ID is kept as the original; the later "b" changes the current one only.
    item.ResetSetIDToOriginal();
    EXPECT_EQ(item.GetSetID(), "a");
}

TEST(ItemXml, WritesOnlyWhatDiffersFromTheDefaults) {
    // Slot, quality and subtype are written even at their defaults, and so is the empty Stats
    // element. Level 1 is the default and is left out, as are the State, Name and Appearance
    // elements.
    EXPECT_EQ(InventoryItem(ItemSlot::Helm, ItemQuality::Common, 1).ToXmlText(),
              R"(<Item slot="Helm" quality="Common" subtype="None"><Stats/></Item>)");
}

TEST(ItemXml, EveryAttributeIsReadAndWrittenInItsPlace) {
    // The numbers differ from one another, so two attributes that were swapped would show up. The
    // ampersand in the item ID also checks that escaping works in both directions.
    const std::string text =
        R"(<Item slot="Weapon_Gun" quality="Mythical" subtype="Scorva" itemid="a&amp;b">)"
        R"(<State equipped="1" crate="1" pvpCrate="1" alreadyGen="1" new="1" upgrades="3"/>)"
        R"(<Name main="m" prefix="p" suffix="s"/>)"
        R"(<Appearance icon="i" set="s1" originalSet="s0" setBeforeReset="s2" cola="a" colb="b" paint="Painted"/>)"
        R"(<Stats level="9" strength="1.5" toughness="2" critchance="3" critdamage="4" pvpOpponentDmgMult="5" )"
        R"(pvpOpponentDmgResist="6" pvpFuryBuildupMult="7" pvpFuryBuildupResist="8" effect="DamageIncrease" )"
        R"(effectval="10" weapondamage="11" capacity="12" attackrate="13" reloadrate="14" blastradius="15" block="16"/>)"
        R"(</Item>)";
    const ItemPtr item = InventoryItem::FromXmlText(text);
    EXPECT_EQ(item->ToXmlText(), text);
    // The order of the members is not that of the attributes: block 16 comes before blast radius
    // 15, and the effect value 10 follows them. Reading the struct as well catches a swap that the
    // reader and the writer make alike, which the text comparison would miss.
    EXPECT_EQ(*item->GetStats(),
              (ItemStats{9, 1.5f, 2, 3, 4, 11, 12, 13, 14, 16, 15, 10, EItemEffectType::DamageIncrease, 5, 6, 7, 8}));
}

TEST(ItemXml, AnAutocannonOfAnOlderVersionLosesTheRateOfFireThatItNeverHad) {
    // The stored 4 is dropped while reading, so the correction reaches old saves without a
    // separate conversion step.
    const ItemPtr item = InventoryItem::FromXmlText(R"(<Item subtype="AutoCannon"><Stats attackrate="4"/></Item>)");
    EXPECT_EQ(item->GetStats()->m_fAttackRate, 0);
}

TEST(ItemXml, WhatIsUnreadableGetsItsDefault) {
    // A bare number, or the enumerator name Count, is no valid slot, quality, subtype or effect,
    // and NaN must not get into the statistics. "TRUE" counts as true whatever its case, "yes"
    // does not, and an unknown element is passed over.
    const ItemPtr item = InventoryItem::FromXmlText(
        R"(<Item slot="7" quality="Count" subtype="Count"><Stats level="x" effect="Count" block="NaN"/>)"
        R"(<State equipped="TRUE" new="yes"/><Other/></Item>)");
    EXPECT_EQ(item->ToXmlText(),
              R"(<Item slot="None" quality="Common" subtype="None"><State equipped="1"/><Stats/></Item>)");
}

TEST(ItemXml, AnItemWithoutStatisticsIsHarmless) {
    ItemWorld world;
    // Without a Stats element the item has no statistics object at all, so code that asks for a
    // score, a copy, a price or a text has to cope with null.
    const ItemPtr item = world.Give(InventoryItem::FromXmlText(R"(<Item slot="Shield" quality="Mythical"/>)"));
    EXPECT_TRUE(item->IsEquipped());
    EXPECT_EQ(world.knight.CalcTotalGearScore(), 0);
    EXPECT_FALSE(item->HasPVPStats());
    EXPECT_FALSE(item->CreateCopy()->GetStats());
    EXPECT_GE(item->CalcUpgradeCost(), 1);
    EXPECT_EQ(item->GetItemStatsText(), "?");
    EXPECT_EQ(item->GetLevelText(false), "");
}

TEST(ItemStats, ThePanelShowsWhatTheItemHas) {
    TestWorld world;
    using enum ItemSubType;
    // Rates are in milliseconds: 500 gives 2 attacks a second, so 100 damage becomes 200. The
    // reload rate of the Brennet counts for each round, 30 * 50 = 1500 ms, while the shield's 2000
    // is its whole recharge. Fractions are cut before use: 12.7 becomes 12 and times level 5 gives
    // 60, not 63. Chances are in hundredths of a percent, so 250 is 2.5% and 1550 is shown as 15%.
    const std::pair<ItemPtr, std::string> cases[] = {
        {MakeItem(Helm), ""},
        {MakeItem(Brennet,
                  {.m_fWeaponDamage = 100, .m_fWeaponCapacity = 30, .m_fAttackRate = 500, .m_fReloadRate = 50}),
         "<#ffffffff>200</color> damage a second\nAttacks a second: <#ffffffff>2</color>\n"
         "Capacity: <#ffffffff>30</color>\n<#ffffffff>1.5 s</color> to reload\n"},
        {MakeItem(Rendblade, {.m_fWeaponDamage = 99.9f}), "<#ffffffff>99</color> damage\n"},
        {MakeItem(LightningCannon, {.m_fWeaponDamage = 70, .m_fBlastRadius = 400}),
         "<#ffffffff>70</color> damage a second\n<#ffffffff>400</color> arc reach\n"},
        {MakeItem(Shield, {.m_iLevel = 5, .m_fWeaponCapacity = 3, .m_fReloadRate = 2000, .m_fBlockPercent = 12.7f}),
         "<#ffffffff>60</color> block\nCharges: <#ffffffff>3</color>\n<#ffffffff>2.0 s</color> to recharge\n"},
        {MakeItem(Legs, {.m_fStrength = 7.9f,
                         .m_fCritChance = 250,
                         .m_fEffectValue = 1550,
                         .m_eEffectType = EItemEffectType::DamageIncrease,
                         .m_fMultiplayerFuryBuildupMultiplier = 1.25f}),
         "<#ffffffff>+7</color> strength\n<#22ff22>+2.5%</color> critical chance\n"
         "<#ffff44>A kill may raise damage by 15% for 3\u00A0s\n<#E0E449>+12</color> fury\n"},
    };
    for (const auto& [item, text] : cases) EXPECT_EQ(item->GetItemStatsText(), text);
    // One upgrade done out of three gives one sprite 13 followed by two sprites 14.
    EXPECT_EQ(ItemStats::GetCurrentUpgradeStateString(1, 3), "<sprite=13><sprite=14><sprite=14>");
    EXPECT_FALSE(MakeItem(Helm, 3, ItemQuality::Common)->GetInfoPanelText().ends_with(", \n"))
        << "a common item takes no upgrades";
}

TEST(ItemStats, AComparisonHasTheRowsOfBothItems) {
    TestWorld world;
    using enum ItemStats::StatID;
    const ItemPtr gun = MakeItem(ItemSubType::Scorva, {.m_fStrength = 3, .m_fWeaponDamage = 10, .m_fAttackRate = 400});
    const ItemPtr shield = MakeItem(ItemSubType::Shield, {.m_iLevel = 5, .m_fStrength = 1, .m_fBlockPercent = 12});
    std::vector<ItemStats::StatID> rows;
    // The inner call runs first and returns the list, to which the shield then adds its rows.
    // Strength, which both items have, appears once.
    shield->GetStats()->AddUsedStatIDs(gun->GetStats()->AddUsedStatIDs(rows));
    EXPECT_EQ(rows, (std::vector{Type, GearScore, Quality, WeaponDamagePerSecond, AttackRate, Strength, BlockPercent}));

    const auto column = [&](const InventoryItem& item) {
        std::string text;
        for (const auto row : rows) text += item.GetStats()->GetValueText(row, item) + "|";
        return text;
    };
    // An attack every 400 ms is 2.5 a second, hence 25 damage a second, while the row for the rate
    // itself shows the whole number 2. Rows that belong only to the other item show 0, so both
    // columns have equal length.
    EXPECT_EQ(column(*gun), "Slag Gun|5|Superior|25|2|+3|0 (0% at level 1)|");
    EXPECT_EQ(column(*shield), "Shield|25|Superior|0|0|+1|60 (12% at level 5)|");
}

TEST(ItemStats, GradesCountLeadsAndPreferShortTimes) {
    const ItemStats plain{.m_fAttackRate = 100};
    // The grade comes from leads minus losses. A shorter attack rate is a lead, and multiplayer
    // stats do not count. Three leads and a slower attack leave 2, which is grade 1; a net 3 or 4
    // gives grade 2, and from 5 on it stays at 3.
    const std::pair<ItemStats, int> cases[] = {
        {{.m_fAttackRate = 100, .m_fMultiplayerOpponentDmgMultiplier = 9}, 0},
        {{.m_fAttackRate = 50}, 1},
        {{1, 1, 1, 1, 0, 0, 0, 200}, 1},
        {{1, 1, 1, 1, 0, 0, 0, 100}, 2},
        {{1, 1, 1, 1, 1, 0, 0, 100}, 2},
        {{1, 1, 1, 1, 1, 1, 0, 100}, 3},
        {{1, 1, 1, 1, 1, 1, 1, 50, 0, 1, 1, 1}, 3},
    };
    for (const auto& [stats, grade] : cases) {
        EXPECT_EQ(stats.Compare(plain), grade);
        // Swapping the sides must only change the sign, so neither item gains from being asked
        // first.
        EXPECT_EQ(plain.Compare(stats), -grade);
    }
}

TEST(ItemStats, BiasesAreSharesOfStatPoints) {
    TestWorld world;
    ItemStats stats{.m_iLevel = 20, .m_fStrength = 30, .m_eEffectType = EItemEffectType::IncreaseItemDropRate};
    // Works backwards from points to the stored value, so that crit damage is worth 10 points at
    // level 20. The next line does the same for an effect worth 60.
    stats.m_fCritDamage = GameDataLevelling::GetItemScalingData(20).fCritDamageToPercentage * 10 * 10000;
    stats.m_fEffectValue = ItemEffects::GetInstance().StatValueToEffectChance(60, 20, stats.m_eEffectType);
    // With 30 points of strength the total is 30 + 10 + 60 = 100, so the shares are 0.3, 0.1 and
    // 0.6; the entries not listed are zero.
    const std::array<float, 9> expected = {0.3f, 0, 0, 0.1f, 0.6f};
    for (size_t i = 0; i < expected.size(); ++i) EXPECT_NEAR(stats.GetStatBiases()[i], expected[i], 1e-5f) << i;
    // With no points at all the total is zero, and the shares must be zeros and not the result of
    // a division by it.
    EXPECT_EQ(ItemStats().GetStatBiases(), (std::array<float, 9>{}));
}
