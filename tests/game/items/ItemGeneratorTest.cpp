/*
 * Pins down how items are generated, upgraded and unpacked, down to the number and order of random
 * draws, because a seed must keep giving the same item. Most tests write small loot documents,
 * install a generator that reads them, and compare its items with values worked out by hand or
 * replayed from a copy of the random source. Others run on the game's own documents and check that
 * these are complete. Author has to come before the items are made, and its effect lasts until the
 * game restarts.
 */
#include "game/items/generation/ItemGenerator.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <set>

#include "engine/assets/Assets.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/XmlFile.h"
#include "game/combat/AttackDef.h"
#include "game/foundation/data/XmlUtil.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/TestGame.h"

namespace {

// The three levels give capacity two different slopes, two per level up to 20 and one per level
// after that at the best quality, so a test can tell which segment was used. The second template
// has a minimum level and no values at all.
constexpr std::string_view kTestGuns = R"(
    <Template id="gun" slot="Weapon_Gun" subtype="Brennet" name="GUN" quality="012345">
      <Stats Level="10"><LowQ damage="10" capacity="10"/><HighQ damage="20" speed="4" reloadtime="2" capacity="20" statbudget="0.5"/></Stats>
      <Stats Level="20"><LowQ capacity="20"/><HighQ damage="20" speed="4" reloadtime="2" capacity="40" statbudget="0.5"/></Stats>
      <Stats Level="30"><LowQ capacity="20"/><HighQ damage="20" speed="4" reloadtime="2" capacity="50" statbudget="0.5"/></Stats>
    </Template>
    <Template id="late" slot="Weapon_Gun" subtype="Scorva" name="LATE" set="WT1_C" quality="012345" minlevel="40"/>)";

struct ItemGeneratorTest : TestGame {
    using enum ItemQuality;

    // Gives the running game a generator of other documents, until it is restarted.
    static void Author(std::string_view armour, std::string_view weapons = {}, std::string_view namedItems = {}) {
        GameData& hub = Hub();
        // All three documents are replaced in every call, so an argument that is left out empties
        // its document and does not keep the game's own.
        for (const auto& [root, body] : {std::pair{"ArmorItemGenerator", armour},
                                         {"WeaponItemGenerator", weapons},
                                         {"ItemDatabase", namedItems}}) {
            // A document that is already loaded would hide the added text, so it is released
            // first.
            Assets::Release(fmt::format("LootSystem/{}", root));
            Assets::AddFile(fmt::format("data/LootSystem/{}.xml", root), fmt::format("<{0}>{1}</{0}>", root, body));
        }
        // Built last, because a generator reads the documents that are in place when it is made.
        hub.SetItemGenerator(std::make_shared<ItemGenerator>());
    }
    static ItemGenerator& Generator() { return Hub().GetItemGenerator(); }
    static ItemPtr Make(ItemSlot slot, ItemQuality quality, int level, ZRRandom* random = nullptr, char bias = 0,
                        float pvpChance = 0, ItemSubType subType = ItemSubType::None) {
        // Named items are switched off here, so tests that want them call GenerateItem or
        // GenerateNamedItem directly.
        return Generator().GenerateItem(slot, quality, level, subType, random, bias, false, pvpChance);
    }
    static ItemPtr MakeGun(ItemQuality quality, int level, ZRRandom* random = nullptr) {
        return Make(ItemSlot::Weapon_Gun, quality, level, random, 0, 0, ItemSubType::Brennet);
    }
    // Counts the draws that lead from one state of a random source to a later one, by stepping the
    // start until it yields the same next number. After three draws, the fourth number of the
    // start matches and the result is 3. Both sources are copies, so measuring does not advance
    // the caller's. A result of 100 means that no match was found.
    static int DrawsSince(ZRRandom start, ZRRandom now) {
        const uint32_t next = now.Next();
        int draws = 0;
        while (draws < 100 && start.Next() != next) ++draws;
        return draws;
    }
    // The letters of the statistics that it has.
    static std::string Letters(const InventoryItem& item) {
        const ItemStats& s = *item.GetStats();
        // The order must match the string of letters below, since both are read with the same
        // index. X stands for an effect of whatever type.
        const float values[] = {s.m_fStrength,
                                s.m_fToughness,
                                s.m_fCritChance,
                                s.m_fCritDamage,
                                s.m_fEffectValue,
                                s.m_fMultiplayerOpponentDmgMultiplier,
                                s.m_fMultiplayerOpponentDmgResistance,
                                s.m_fMultiplayerFuryBuildupMultiplier,
                                s.m_fMultiplayerFuryBuildupResistance};
        std::string letters;
        for (int i = 0; i < 9; ++i)
            if (values[i] > 0) letters += "stcdXprgf"[i];
        return letters;
    }
    static bool HasReadableName(const InventoryItem& item) {
        return item.GetNameText_NoColour().find("MISSING") == std::string::npos;
    }
};

}  // namespace

TEST_F(ItemGeneratorTest, SeedsGiveTheSameSoundItemsOnEveryRun) {
    const auto generate = [](uint64_t sharedSeed) {
        // The shared source is seeded differently for the two runs, so the items can only agree if
        // nothing in them comes from it.
        SharedRandom::Seed(sharedSeed);
        ItemList items;
        for (int i = 0; i < 20'000; ++i) {
            ZRRandom random(i + 1, true);
            // Slot, quality and level step at different rates to mix the combinations. For
            // example, i = 125 gives slot 5, quality 12 % 6 = 0 and level 59.
            items.push_back(Generator().GenerateItem(kWornSlots[i % 10], static_cast<ItemQuality>(i / 10 % 6),
                                                     i % 67 + 1, ItemSubType::None, &random, 0, true, 0.3f));
        }
        return items;
    };
    const ItemList first = generate(1);
    world.Restart();
    const ItemList second = generate(2);

    std::set<std::string> names;
    for (size_t i = 0; i < first.size(); ++i) {
        ASSERT_TRUE(first[i] && second[i] && *first[i] == *second[i]) << i;
        const InventoryItem& item = *first[i];
        ASSERT_TRUE(HasReadableName(item)) << item.ToXmlText();
        // A weapon needs damage and armour needs at least one statistic. Only a shield may have
        // none.
        ASSERT_TRUE(item.IsWeapon() ? item.GetStats()->m_fWeaponDamage > 0
                                    : item.GetSlot() == ItemSlot::Shield || !Letters(item).empty())
            << item.ToXmlText();
        names.insert(item.GetFullStrNameById());
    }
    // So many items are made that each entry allowed to drop has to turn up, while the others must
    // not appear even once.
    for (const ItemDatabaseItem& entry : Generator().GetItemDatabase().GetItems())
        EXPECT_EQ(names.contains(entry.m_name), entry.m_randomDrop) << entry.m_id;
}

TEST_F(ItemGeneratorTest, ArmourDrawsInItsFixedOrder) {
    // Of the prefixes only P fits a Superior helm of level 5: LOW ends at level 4 and POOR is for
    // lower qualities. DUEL is left out because no duel roll was asked for.
    Author(R"(
        <Name slot="Helm" text="OLD{0}"/> <Name slot="Legs" text="L{0}"/> <Name slot="Helm" text="H{0}" count="9"/>
        <Prefix text="P" quality="2"/> <Prefix text="LOW" quality="2" maxlevel="4"/> <Prefix text="POOR" quality="01"/>
        <Suffix text="S" quality="12" stats="stscd"/> <Suffix text="DUEL" quality="2" stats="p"/>)");
    // The copy is taken before generating, so it can repeat the same draws one by one alongside
    // the checks.
    ZRRandom random(123456), replay = random;
    const ItemPtr helm = Make(ItemSlot::Helm, Superior, 5, &random);

    // Each matching family of names draws its number, and the last one supplies the name. The draw
    // for OLD is therefore spent although its text is not used.
    replay.Next();  // the first family of names
    EXPECT_EQ(helm->GetFullStrNameById(), fmt::format("PH0{}S", replay.Range(0, 9) + 1));
    replay.Next(), replay.Next();  // the prefix and the suffix, each from a list of one
    float weights[5];
    for (float& weight : weights) weight = replay.Range(0.8f, 1.2f);  // also for the refused 'd'
    // The letter s occurs twice and collects both of its weights. The d is refused as a fourth
    // statistic, so its weight is drawn but does not enter the sum.
    const float strength = weights[0] + weights[2];
    EXPECT_EQ(helm->GetStats()->m_fStrength,
              strength / (strength + weights[1] + weights[3]) * GameDataLevelling::GetItemScalingData(5).fItemBudget);
    EXPECT_EQ(Letters(*helm), "stc");
    EXPECT_EQ(DrawsSince(replay, random), 3) << "the effect roll, the set and the colour";
    EXPECT_TRUE(helm->IsNew() && helm->GetSetID() == "AT1" && helm->GetSecondaryColor() == "none");

    // A prefix without a maxlevel still has an end that comes from the quality: for Reinforced it
    // holds at level 60 and is gone at 61.
    EXPECT_EQ(Make(ItemSlot::Legs, Reinforced, 60)->GetFullStrNameById(), "POORL01");
    EXPECT_EQ(Make(ItemSlot::Legs, Reinforced, 61)->GetFullStrNameById(), "L01");
    EXPECT_EQ(Letters(*Make(ItemSlot::Legs, Superior, 1, nullptr, 0, /*pvpChance*/ 1)).back(), 'p');
    // DUEL is authored for Superior only, so even a certain duel roll finds nothing for
    // Reinforced.
    EXPECT_EQ(Letters(*Make(ItemSlot::Legs, Reinforced, 1, nullptr, 0, /*pvpChance*/ 1)), "");
    EXPECT_FALSE(Make(ItemSlot::None, Common, 1));
}

TEST_F(ItemGeneratorTest, ABiasPicksTheSuffixWithoutADraw) {
    Author(R"(<Suffix text="A" quality="2" stats="sst"/> <Suffix text="B" quality="2" stats="stt"/>
                                    <Suffix text="C" quality="2" stats="ttc"/>)");
    // The suffix with the most of the wanted letter wins, and the first one wins a tie. B and C
    // both have two t, so B is taken. Nothing has a d, so the choice falls on A.
    for (const auto& [bias, suffix] : {std::pair{'t', "B"}, {'c', "C"}, {'d', "A"}}) {
        ZRRandom random(123456);
        EXPECT_EQ(Make(ItemSlot::Helm, Superior, 1, &random, bias)->GetFullStrNameById(), suffix);
        // Three weights, the effect roll, the set and the colour make six. A draw for the suffix
        // would make seven.
        EXPECT_EQ(DrawsSince(ZRRandom(123456), random), 6);
    }
}

TEST_F(ItemGeneratorTest, TheRollsForDuelAndNamedItemsDrawOnlyWhenAskedAndThePicksNever) {
    Author(R"(<Suffix quality="5" stats="s"/> <Suffix quality="5" stats="p"/>)", kTestGuns, R"(
        <Item id="a" slot="Helm" quality="5"><Details stats="sX"/></Item>
        <Item id="b" slot="Helm" quality="5"><Details stats="tX"/></Item>
        <Item id="gun" quality="5"><Details stats="s"/><Style set="WT1"/><Weapon template="gun"/></Item>)");
    // Makes the named roll certain for the highest quality. The roll still costs its draw.
    Tuning().Loot.NamedItemChance.back() = 1;
    const struct {
        const char* what;
        ItemSlot slot;
        bool named;
        float pvpChance;
        int draws;
    } cases[] = {
        {"suffix, weight, effect roll, its weight, colour", ItemSlot::Legs, false, 0, 5},
        {"and the duel roll", ItemSlot::Legs, false, 1, 6},
        {"and the named roll, which finds nothing", ItemSlot::Legs, true, 1, 7},
        {"named roll, two weights, set, colour", ItemSlot::Helm, true, 0, 5},
        {"named roll, seven jitters, weight, colour", ItemSlot::Weapon_Gun, true, 0, 10},
        {"both rolls, for no item", ItemSlot::None, true, 1, 2},
    };
    for (const auto& c : cases) {
        ZRRandom random(123456);
        Generator().GenerateItem(c.slot, Mythical, 20, ItemSubType::None, &random, 0, c.named, c.pvpChance);
        EXPECT_EQ(DrawsSince(ZRRandom(123456), random), c.draws) << c.what;
    }
}

TEST_F(ItemGeneratorTest, BudgetsAreSharedAmongTheLettersThatFit) {
    const auto apply = [](std::string_view letters, int limit, ItemQuality quality = Common) {
        InventoryItem item(ItemSlot::Helm, quality, 1);
        // The 10 is the budget for ordinary statistics and the 20 the one for duel statistics.
        Generator().ApplyStats(item, letters, 1, 10, 20, limit, true, Generator().GetRNG());
        return item;
    };
    const struct {
        const char* letters;
        int limit;
        ItemQuality quality;
        // Ordinary and duel letters share one count of kept statistics. An ordinary letter fits
        // while that count is below the limit, a duel letter while it is below the limit plus two.
        // With a limit of 1, "stp" keeps s, refuses t and still takes p, while "ps" has no room
        // left for s. Mythical adds its effect beyond the limit, and an unknown letter is skipped.
        const char* kept;
    } cases[] = {{"stp", 1, Common, "sp"},  {"prgf", 1, Common, "prg"},  {"ps", 1, Common, "p"},
                 {"sprg", 0, Common, "pr"}, {"stc", 2, Mythical, "stX"}, {"s?", 2, Common, "s"}};
    for (const auto& c : cases) EXPECT_EQ(Letters(apply(c.letters, c.limit, c.quality)), c.kept) << c.letters;

    // Repeats of a letter take one place and together receive the whole budget, whatever their
    // weights.
    EXPECT_FLOAT_EQ(apply("sss", 1).GetStats()->m_fStrength, 10);
    // The full 10 reaches c at 50 per point, so the g beside it takes nothing away. It is paid
    // from the duel budget.
    EXPECT_FLOAT_EQ(apply("cg", 1).GetStats()->m_fCritChance, 500);
    EXPECT_FLOAT_EQ(apply("cg", 1).GetStats()->m_fMultiplayerFuryBuildupMultiplier, 0.4f);
    EXPECT_FLOAT_EQ(apply("d", 1).GetStats()->m_fCritDamage, 1000);
    // An item has room for one effect type only, so two effect letters end up as a single effect.
    const InventoryItem twoEffects = apply("LH", 2);
    EXPECT_EQ(twoEffects.GetStats()->m_eEffectType, EItemEffectType::IncreaseItemDropRate);
    EXPECT_FLOAT_EQ(twoEffects.GetStats()->m_fEffectValue, 1250);
}

TEST_F(ItemGeneratorTest, WeaponValuesFollowLevelAndQuality) {
    Author({}, std::string(kTestGuns) + R"(<Suffix text="S" quality="012345" stats="st"/>)");
    // Between two authored levels the value is interpolated: level 15 lies halfway from 20 to 40.
    // Outside them the last segment is continued in both directions, so level 40 gives 50 + 10 =
    // 60 and level 5 gives 50 - 25 = 25.
    for (const auto& [level, capacity] : {std::pair{10, 20.f}, {15, 30.f}, {25, 45.f}, {40, 60.f}, {5, 25.f}})
        EXPECT_FLOAT_EQ(MakeGun(Mythical, level)->GetStats()->m_fWeaponCapacity, capacity) << level;

    const ItemStats best = *MakeGun(Mythical, 20)->GetStats();
    EXPECT_FLOAT_EQ(best.m_fWeaponDamage, 20 * GameDataLevelling::GetItemScalingData(20).fBaseDamageScale);
    // Speed is authored in attacks per second and stored as milliseconds between attacks: 1000 / 4
    // = 250. Reload time goes from seconds to milliseconds.
    EXPECT_FLOAT_EQ(best.m_fAttackRate, 250);
    EXPECT_FLOAT_EQ(best.m_fReloadRate, 2000);

    ZRRandom random(777777), replay = random;
    const ItemPtr gun = MakeGun(Reinforced, 10, &random);
    // Each value draws a jitter of its own, even the blast that this template does not give, so
    // the draws do not depend on what is authored.
    for (int i = 0; i < 3 + 4; ++i) replay.Next();  // sub-type, template, set; damage, blast, speed, reload
    // Reinforced sits a quarter of the way from the low value to the high one, at 12.5 here, and
    // the jitter shifts that by up to 0.5.
    EXPECT_FLOAT_EQ(gun->GetStats()->m_fWeaponCapacity, 10 + 10 * (0.25f + replay.Range(-0.05f, 0.05f)));
    EXPECT_EQ(DrawsSince(replay, random), 7) << "block, budget, suffix, two weights, the effect roll, the colour";
    // The suffix and its weights were drawn all the same, so the quality changes the statistics
    // and not the number of these draws.
    EXPECT_EQ(Letters(*gun), "");

    // One level below the template's minimum, and then a slot without any template: a weapon
    // cannot be made without one, so both give null.
    EXPECT_FALSE(Make(ItemSlot::Weapon_Gun, Common, 39, nullptr, 0, 0, ItemSubType::Scorva));
    EXPECT_FALSE(Make(ItemSlot::Weapon_Cannon, Common, 39));
    const ItemPtr bare = Make(ItemSlot::Weapon_Gun, Common, 40, nullptr, 0, 0, ItemSubType::Scorva);
    // An absent speed stays 0 and is not divided into 1000.
    EXPECT_TRUE(bare->GetSetID() == "WT1_C" && bare->GetStats()->m_fAttackRate == 0);
}

TEST_F(ItemGeneratorTest, AValueThatIsAuthoredAlikeEverywhereStaysWhole) {
    // Low and high agree at both levels, so neither interpolation nor jitter may move the value.
    // The comparison is exact, since even a tiny rounding error would show up in a capacity.
    Author({}, R"(<Template slot="Weapon_Gun" subtype="Brennet" quality="012345">
        <Stats Level="1"><LowQ capacity="3"/><HighQ capacity="3"/></Stats>
        <Stats Level="67"><LowQ capacity="3"/><HighQ capacity="3"/></Stats></Template>)");
    ZRRandom random(777777);
    for (int level = 1; level <= 67; ++level)
        for (const ItemQuality quality : EnumValues<ItemQuality>())
            ASSERT_EQ(MakeGun(quality, level, &random)->GetStats()->m_fWeaponCapacity, 3) << level;
}

TEST_F(ItemGeneratorTest, AWeaponOnTheShoulderNamesTheBlastThatItsAttackHasAndNoRateOfFire) {
    for (const ItemSubType weapon :
         {ItemSubType::RocketLauncher, ItemSubType::MissileLauncher, ItemSubType::AutoCannon}) {
        // The attack's own definition is the reference, so the figure on the item and the real
        // blast cannot drift apart. The item stores it in centimetres, the same at each level and
        // quality tried here.
        const float metres = Assets::Load<AttackDef>(fmt::format("attacks/{}", EnumName(weapon)))->BlastRadius;
        for (const auto& [quality, level] : {std::pair{Common, 1}, {Superior, 30}, {Mythical, 67}}) {
            const ItemPtr item = Make(ItemSlot::Weapon_Carapace, quality, level, nullptr, 0, 0, weapon);
            EXPECT_EQ(item->GetStats()->m_fBlastRadius, metres * 100);
            EXPECT_EQ(item->GetStats()->m_fAttackRate, 0) << "its bursts fire at a pace of their own";
        }
    }
}

TEST_F(ItemGeneratorTest, NamedItemsBendTheirTemplateAndUnusableOnesAreReported) {
    // A plain number replaces the template's value, a sign adds to it, and x or * multiplies it. A
    // value that cannot be read, such as the block here, leaves the item usable.
    Author({}, kTestGuns, R"(
        <Item id="gun" slot="Helm" quality="54" name="N"><Details stats="s" maxlevel="20"/><Style set="WT1_C" colb="red"/>
          <Weapon template="gun" damage="7" speed="x2" reload="-0.5" capacity="+1" statbudget="*3" block="lots"/></Item>
        <Item id="helm" slot="Helm" quality="23"><Details stats="t"/></Item>
        <Item id="kept" slot="Helm" quality="2"><Details drop="FALSE"/></Item>
        <Item id="helm" slot="Legs"><Details/></Item> <Item id="bare"/>
        <Item id="lost"><Details/><Weapon template="none"/></Item>)");
    const ItemPtr gun = Generator().GenerateNamedItem("gun", 20, Mythical, true, nullptr);
    EXPECT_EQ(world.TakeErrors().size(), 5u);  // the second helm also has a slot that nothing reads
    const ItemStats& stats = *gun->GetStats();
    // Damage is replaced by 7, speed becomes 4 * 2 and so 1000 / 8 = 125, reload (2 - 0.5) * 1000
    // = 1500, and capacity 40 + 1 = 41.
    EXPECT_THAT((std::array{stats.m_fWeaponDamage, stats.m_fAttackRate, stats.m_fReloadRate, stats.m_fWeaponCapacity}),
                testing::ElementsAre(7, 125, 1500, 41));
    EXPECT_FLOAT_EQ(stats.m_fStrength, GameDataLevelling::GetItemScalingData(20).fItemBudget * 1.6f * 3);
    // The slot comes from the weapon template, not from the Helm written on the entry.
    EXPECT_TRUE(gun->GetSlot() == ItemSlot::Weapon_Gun && gun->GetSetID() == "WT1_C" &&
                gun->GetSecondaryColor() == "red");

    // Without a quality argument the item is Common, although the entry lists only the two highest
    // for random drops.
    EXPECT_EQ(Generator().GenerateNamedItem("gun", 1, true, nullptr)->GetQuality(), Common);
    // An entry that is barred from dropping can still be made by its id.
    EXPECT_EQ(Generator().GenerateNamedItem("kept", 1, true, nullptr)->GetSetID(), "AT1");
    // Its template does not exist, so there is nothing to build the weapon from.
    EXPECT_FALSE(Generator().GenerateNamedItem("lost", 1, true, nullptr));

    const struct {
        ItemSlot slot;
        ItemSubType subType;
        ItemQuality quality;
        int level;
        bool pvp;
        // The empty string stands for no pick. The entry "kept" fits the first case too, but is
        // never offered because its drop is off. Without a maxlevel, a Superior entry is offered
        // up to level 50 and no further.
        const char* id;
    } picks[] = {{ItemSlot::Helm, ItemSubType::None, Superior, 50, false, "helm"},
                 {ItemSlot::Helm, ItemSubType::None, Superior, 51, false, ""},
                 {ItemSlot::Helm, ItemSubType::None, Superior, 1, true, ""},
                 {ItemSlot::Helm, ItemSubType::None, Artifact, 1, false, ""},
                 {ItemSlot::Helm, ItemSubType::Helm, Superior, 1, false, ""},
                 {ItemSlot::Weapon_Gun, ItemSubType::Brennet, Artifact, 1, false, "gun"},
                 {ItemSlot::Weapon_Gun, ItemSubType::Scorva, Artifact, 1, false, ""}};
    for (const auto& p : picks) {
        const ItemDatabaseItem* entry = Generator().PickNamedItem(p.slot, p.subType, p.quality, p.level, p.pvp);
        EXPECT_EQ(entry ? entry->m_id : "", p.id) << &p - picks;
    }
}

TEST_F(ItemGeneratorTest, UpgradesOnlyImprove) {
    const ItemPtr armour = MakeItem(ItemSubType::Chest, {.m_iLevel = 65, .m_fToughness = 100}, Artifact);
    // Five levels from 65 would give 70, but the level stops at 67.
    armour->Upgrade(5);
    EXPECT_EQ(armour->GetLevel(), 67);
    // The upgrade adds the difference between the two budgets, so what the item had above or below
    // a normal roll is kept. All of it goes to the one statistic the item already has.
    EXPECT_NEAR(armour->GetStats()->m_fToughness,
                100 + ItemGenerator::GetItemBudget(67, Artifact) - ItemGenerator::GetItemBudget(65, Artifact), 0.01f);
    EXPECT_EQ(Letters(*armour), "t");

    const ItemPtr gun =
        MakeItem(ItemSubType::Brennet,
                 {.m_fWeaponDamage = 1, .m_fWeaponCapacity = 999, .m_fAttackRate = 5, .m_fReloadRate = 999});
    // Taken once and read after each upgrade, so Upgrade has to change the statistics in place.
    const ItemStats& stats = *gun->GetStats();
    gun->Upgrade(1);
    EXPECT_TRUE(stats.m_iLevel == 2 && stats.m_fWeaponDamage > 1 && stats.m_fReloadRate < 999);
    // These two are already better than the new level would give: more capacity is better, but for
    // the attack interval and the reload time less is. A value changes only if that improves it.
    EXPECT_TRUE(stats.m_fWeaponCapacity == 999 && stats.m_fAttackRate == 5);
    EXPECT_EQ(stats.m_fCritChance + stats.m_fCritDamage, 10) << "it had nothing else to raise";
    gun->Upgrade(1);
    // The second upgrade finds the critical statistic that the first one gave and raises it
    // further.
    EXPECT_GT(stats.m_fCritChance + stats.m_fCritDamage, 10);
}

TEST_F(ItemGeneratorTest, AMakeWithASetOfItsOwnKeepsItsValuesInAnUpgrade) {
    Author({}, std::string(kTestGuns) + R"(
        <Template slot="Weapon_Gun" subtype="Brennet" set="WT2" quality="012345">
          <Stats Level="1"><LowQ capacity="5"/><HighQ capacity="5"/></Stats></Template>)");
    // Upgrading to level 20 looks for the template of the item's sub-type and set. WT2 has one of
    // its own with a capacity of 5, while WT1 falls back to the template without a set, which
    // gives 40 at that level.
    for (const auto& [set, capacity] : {std::pair{"WT1", 40}, {"WT2", 5}}) {
        const ItemPtr gun = MakeItem(ItemSubType::Brennet, 19, Mythical);
        gun->SetSetID(set);
        gun->Upgrade(1);
        EXPECT_EQ(gun->GetStats()->m_fWeaponCapacity, capacity) << set;
    }
}

TEST_F(ItemGeneratorTest, AWeaponCrateIsNeverLost) {
    Author({}, kTestGuns);  // at level 1 half of all draws find no gun, and none finds a cannon
    Inventory& inventory = Hub().GetInventory();
    const int owned = inventory.GetNumNonCrates();
    for (int i = 0; i < 50; ++i) {
        const ItemPtr crate = MakeCrate(ItemSlot::Weapon_Gun, 1);
        inventory.AddItem(crate);
        // Opening has to try the other sub-types when the drawn one has no template for this
        // level. Otherwise about half of these crates would fail.
        ASSERT_TRUE(inventory.CreateItemFromCrate(crate));
    }
    EXPECT_EQ(inventory.GetNumNonCrates(), owned + 50);

    const ItemPtr stuck = MakeCrate(ItemSlot::Weapon_Cannon, 1);
    inventory.AddItem(stuck);
    // Empties the list of warnings, so the count below covers only the two attempts that follow.
    world.TakeWarnings();
    EXPECT_FALSE(inventory.CreateItemFromCrate(stuck));
    EXPECT_FALSE(inventory.CreateItemFromCrate(stuck));
    // The second attempt fails quietly, so a crate that cannot be opened does not warn each time.
    EXPECT_EQ(world.TakeWarnings().size(), 1u);
    // The crate is still owned but hidden from the counts and lists, so the player is not offered
    // something that will not open.
    EXPECT_EQ(inventory.GetNumCrates(), 0);
    EXPECT_TRUE(inventory.GetAllCrates().empty() && inventory.GetCrates(Superior).empty());

    SaveAndRestart();  // with the game's own templates again
    // The crate was saved in spite of being hidden, and after loading it is offered again. The
    // inventory is fetched anew because the earlier reference belongs to the game before the
    // restart.
    const ItemList crates = Hub().GetInventory().GetAllCrates();
    ASSERT_EQ(crates.size(), 1u);
    EXPECT_EQ(crates[0]->GetSubType(), ItemSubType::None) << "trying each sub-type has not narrowed it";
    EXPECT_EQ(Hub().GetInventory().CreateItemFromCrate(crates[0])->GetSlot(), ItemSlot::Weapon_Cannon);
}

TEST_F(ItemGeneratorTest, CratesGiveWhatTheyName) {
    const ItemPtr duel = MakeCrate(ItemSlot::Helm, 3);
    duel->SetAsCrate(ItemCrateType::ValourChest, true);
    // The flag on the crate makes duel statistics certain, with no roll that could fail.
    EXPECT_TRUE(Generator().GenerateItemFromCrate(duel, nullptr)->HasPVPStats());

    const ItemPtr named = MakeCrate(ItemSlot::None, 9, Artifact);
    // Without a slot or an id the crate does not say what to make, so the result is null.
    EXPECT_FALSE(Generator().GenerateItemFromCrate(named, nullptr));
    named->SetItemId("hailstorm");
    const ItemPtr item = Generator().GenerateItemFromCrate(named, nullptr);
    EXPECT_EQ(item->GetNameText_NoColour(), "Hailstorm");
    // The named item takes over the crate's level and quality: Artifact scores seven per level,
    // and 9 * 7 = 63.
    EXPECT_EQ(item->CalcGearScore(), 63);
}

TEST_F(ItemGeneratorTest, DamagedDocumentsGiveBareArmourAndNoWeapons) {
    // The name and the suffix are well formed and come before the unclosed element. They must
    // still not be used, because a document that fails to parse is dropped as a whole.
    const char* const damaged = R"(<Name slot="Helm" text="H"/><Suffix quality="2" stats="s"/><Open>)";
    Author(damaged, damaged, damaged);
    const ItemPtr helm = Make(ItemSlot::Helm, Superior, 1);
    EXPECT_EQ(helm->GetFullStrNameById() + Letters(*helm), "");
    // The set does not come from the documents, so even bare armour has one.
    EXPECT_EQ(helm->GetSetID(), "AT1");
    EXPECT_FALSE(MakeGun(Superior, 1));
    EXPECT_EQ(world.TakeErrors().size(), 3u);
}

TEST_F(ItemGeneratorTest, TheLootDataIsComplete) {
    EXPECT_EQ(Hub().GetInventory().GetEquippedItems().size(), 9u);
    const auto sets = Assets::FindFile("LootSystem/DefaultInventory", ".xml")->ReadXml();
    // Each id in the starting sets must exist, since loading skips unknown ids and the player
    // would begin without that item.
    for (const pugi::xml_node set : sets->Root().children("Inventory"))
        for (const pugi::xml_node item : set.children("Item"))
            EXPECT_TRUE(Generator().DoesNamedItemExist(item.attribute("id").value())) << item.attribute("id").value();

    const WargearDatabase& catalogue = *WargearDatabase::GetInstance();
    for (const ItemDatabaseItem& entry : Generator().GetItemDatabase().GetItems()) {
        const ItemPtr item = Generator().GenerateNamedItem(entry.m_id, 1, true, nullptr);
        EXPECT_TRUE(HasReadableName(*item)) << entry.m_id;
        EXPECT_TRUE(entry.m_setId.empty() || item->GetSetID() == entry.m_setId) << entry.m_id;
        // Looking a colour up has to lead back to the same id, which shows that the catalogue
        // really contains it.
        EXPECT_EQ(catalogue.GetWargearColor(WargearColorUsage::Primary, item->GetMainColor())->m_id,
                  item->GetMainColor());
    }

    for (const WargearItemDef& def : WargearDatabase::GetItemDefs())
        for (const ItemQuality quality : EnumValues<ItemQuality>())
            for (const float pvpChance : {0.f, 1.f}) {
                // At a chance of 1 each sub-type and quality must get duel statistics, so the
                // documents need a fitting suffix for every combination. At 0 none may slip in.
                const ItemPtr item = Make(def.slot, quality, 1, nullptr, 0, pvpChance, def.subType);
                ASSERT_TRUE(item && item->GetSubType() == def.subType) << def.id;
                EXPECT_EQ(item->HasPVPStats(), pvpChance == 1) << item->ToXmlText();
            }
}
