/*
 * Exercises the player's inventory from outside: a test hands over items or crates, calls the
 * operations under test, and reads the outcome from the inventory, the knight who wears the items
 * and the player's data. The fixture inherits an ItemWorld, so every test starts with a world of
 * its own. Many expected values rest on gear scores, which come to five per level at the default
 * quality and three at Common. The last tests turn to knights who are lent a set, where equal
 * seeds have to give equal items.
 */
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/items/ItemOrderings.h"
#include "game/items/PlayerStats.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "tests/support/ItemWorld.h"

namespace {

struct InventoryTest : testing::Test, ItemWorld {
    using enum ItemSubType;
};

}  // namespace

TEST_F(InventoryTest, TheFirstItemOfASlotIsWornAndEquippingReachesStatsAndModel) {
    const ItemPtr first = Give(MakeItem(Rendblade, {.m_fWeaponDamage = 10}));
    const ItemPtr second = Give(MakeItem(PowerFist, {.m_fWeaponDamage = 25}));
    // Neither the repeated item nor the null adds an entry, so the list still has two.
    Give(second);
    Give(nullptr);
    EXPECT_EQ(inventory.GetAllItems(), (ItemList{first, second}));
    EXPECT_EQ(knight.GetEquippedItems(), ItemList{first});
    EXPECT_TRUE(data.GetPlayerData().HasEverOwnedAPowerFist());

    int refreshes = 0;
    // Counting starts after the gifts, so the one refresh expected below belongs to EquipItem.
    const Subscription counting =
        WargearManagers::Get(KnightInstance::Player).OnKnightRefresh.Listen([&] { ++refreshes; });
    // Set by hand so that the check below can show that wearing an item clears the flag.
    second->SetNew(true);
    inventory.EquipItem(second);
    EXPECT_EQ(inventory.GetEquippedItems(), ItemList{second});
    EXPECT_FALSE(second->IsNew());
    // The result is 25 and not 35, because the first weapon stops counting once it loses the slot.
    EXPECT_EQ(data.GetPlayerData().GetStats().m_fMeleeDamage, 25);
    EXPECT_EQ(inventory.GetSlotsMarkedAsNewlyEquipped(), std::vector{ItemSlot::Weapon_Melee});
    EXPECT_EQ(refreshes, 1);
}

TEST_F(InventoryTest, ACrateCountsAsOwnedButIsNeverWorn) {
    const ItemPtr crate = Give(MakeCrate(ItemSlot::Weapon_Gun, 30));
    EXPECT_FALSE(inventory.CanEquipBestItem(ItemSlot::Weapon_Gun, None));
    // The crate is already the first possession of this slot, so the gun is not put on by itself
    // as a first item would be.
    const ItemPtr gun = Give(MakeItem(Brennet, 2));
    EXPECT_FALSE(gun->IsEquipped());

    // This search includes crates, and the crate wins by 150 to 10. Its result is therefore not
    // always something that can be worn.
    EXPECT_EQ(inventory.FindCurrentBestItem(ItemSlot::Weapon_Gun, None), crate);
    // The gun scores 2 * 5 = 10, one short of the 11 asked for, so nothing is put on and null
    // comes back.
    EXPECT_EQ(inventory.EquipBestItemOfGearScore(ItemSlot::Weapon_Gun, None, 11), nullptr);
    EXPECT_EQ(inventory.EquipBestItem(ItemSlot::Weapon_Gun, None), gun);
    // Both direct ways of wearing something ignore a crate and leave the gun in place.
    inventory.EquipItem(crate);
    inventory.ReplaceItem(ItemSlot::Weapon_Gun, crate);
    EXPECT_EQ(inventory.GetEquippedItems(), ItemList{gun});
}

TEST_F(InventoryTest, ReplacingTakesTheWornItemsPlaceOnce) {
    Give(MakeItem(Helm));
    const ItemPtr legs = Give(MakeItem(Legs));
    const ItemPtr spare = Give(MakeItem(Helm));
    // The spare moves from the third position to the first, where the worn helm was. The old helm
    // leaves the inventory, and the spare is not listed a second time at its former position.
    inventory.ReplaceItem(ItemSlot::Helm, spare);
    EXPECT_EQ(inventory.GetAllItems(), (ItemList{spare, legs}));
    EXPECT_EQ(knight.GetEquippedItem(ItemSlot::Helm), spare);
}

TEST_F(InventoryTest, AnOpenedCrateGivesWayToItsItem) {
    const ItemPtr packed = MakeItem(Helm, 7);
    // Taken before boxing, because AddGeneratedItemAsCrate turns this very object into the crate
    // instead of wrapping it.
    const std::string unpacked = packed->ToXmlText();
    Give(MakeItem(Helm));
    inventory.AddGeneratedItemAsCrate(packed, ItemCrateType::Crafted);
    EXPECT_EQ(inventory.CreateItemFromCrate(packed), packed);
    EXPECT_EQ(inventory.GetNumNonCrates(), 2);
    ItemQuality best;
    // The helm given first is not new, so only the unpacked one is listed. The call also reports
    // the best quality among the listed items through its second argument.
    EXPECT_EQ(inventory.GetNewItemListForSlot(ItemSlot::Helm, best), ItemList{packed});
    EXPECT_EQ(best, ItemQuality::Superior);
    // Opening marks the item as new. With that flag cleared, its text has to match the one from
    // before boxing, so nothing of the crate may stay behind in it.
    packed->SetNew(false);
    EXPECT_EQ(packed->ToXmlText(), unpacked);

    // This crate was made without an item inside, so opening it generates one at the crate's
    // level: 9 * 5 gives the score of 45.
    const ItemPtr cannon = inventory.CreateItemFromCrate(Give(MakeCrate(ItemSlot::Weapon_Cannon, 9)));
    EXPECT_EQ(knight.GetEquippedItem(ItemSlot::Weapon_Cannon), cannon) << "the first of its slot";
    EXPECT_EQ(cannon->CalcGearScore(), 45);
    EXPECT_EQ(inventory.GetNumItemsIfKnownToBeNoCrates(), 3);
}

TEST_F(InventoryTest, GiftsArriveBoxedAndUnworn) {
    const ItemPtr helm = MakeItem(Helm);
    inventory.AddGeneratedItemsAsCrates({helm, nullptr}, ItemCrateType::Supply);
    EXPECT_TRUE(helm->IsAlreadyGenerated());
    for (int i = 0; i < 30; ++i) inventory.GivePlayerRandomCrates();
    // Each of the 30 calls gives three crates, and the boxed helm makes 91. The null in the list
    // adds nothing.
    EXPECT_EQ(inventory.GetNumCrates(), 91);
    EXPECT_TRUE(inventory.GetCrates(ItemQuality::Mythical).empty());
    EXPECT_TRUE(inventory.GetEquippedItems().empty());
    for (const ItemPtr& crate : inventory.GetAllCrates()) EXPECT_EQ(crate->GetLevel(), 1);
}

TEST_F(InventoryTest, TheLimitGradeCountsCratesAndChangesOnlyWhenAsked) {
    using enum Inventory::LimitStatus;
    const auto& limits = CoreValues::Get().InventoryLimits;
    auto before = Below;
    // Each round fills up to one below a limit, asks for the grade, then adds the crate that
    // reaches the limit. The inventory is never emptied, so the limits have to be visited in
    // rising order.
    for (const auto& [count, status] : {std::pair(limits.Low, Soft),
                                        {limits.Mid, Severe},
                                        {limits.Hard, Hard},
                                        {limits.SuperHard, SuperHard},
                                        {limits.UltraHard, UltraHard}}) {
        while (inventory.GetNumItemsIfKnownToBeNoCrates() < count - 1) Give(MakeCrate(ItemSlot::Helm, 1));
        // True means that the count is still under the limit of the given grade.
        EXPECT_TRUE(inventory.UpdateAndCheckLimitStatus(status));
        Give(MakeCrate(ItemSlot::Helm, 1));
        // The grade is stored and not worked out on reading, so it lags behind the new crate until
        // UpdateAndCheckLimitStatus runs again.
        EXPECT_EQ(inventory.GetLimitStatus(), before);
        EXPECT_FALSE(inventory.UpdateAndCheckLimitStatus(status));
        before = status;
    }
}

TEST_F(InventoryTest, ListsFilterAndOrder) {
    // Scores in order of giving: 20, 60, 60, 20 and 5 for the items, then 50, 90 and 36 for the
    // crates. The two helms tie on purpose at 12 * 5 and 20 * 3.
    const ItemPtr worn = Give(MakeItem(Helm, 4));
    const ItemPtr tieA = Give(MakeItem(Helm, 12));
    const ItemPtr tieB = Give(MakeItem(Helm, 20, ItemQuality::Common));
    const ItemPtr wornGun = Give(MakeItem(Brennet, 4));
    const ItemPtr rovededu = Give(MakeItem(Rovededu, 1));
    const ItemPtr fine = Give(MakeCrate(ItemSlot::Legs, 10));
    const ItemPtr high = Give(MakeCrate(ItemSlot::Legs, 30, ItemQuality::Common));
    const ItemPtr low = Give(MakeCrate(ItemSlot::Legs, 12, ItemQuality::Common));

    // The tie goes to tieB here but to tieA in FindBestReplacementItem, so the two searches cannot
    // stand in for each other.
    EXPECT_EQ(inventory.FindCurrentBestItem(ItemSlot::Helm, None), tieB);
    EXPECT_EQ(inventory.FindCurrentBestItem(ItemSlot::Weapon_Gun, Rovededu), rovededu);
    EXPECT_EQ(inventory.FindBestReplacementItem(*worn), tieA);
    EXPECT_EQ(inventory.FindBestReplacementItem(*worn, {tieA}), tieB);
    EXPECT_EQ(inventory.GetWorstEquippedItem(), worn);
    // Quality ranks before score: both Common crates come ahead of the finer one, although one of
    // them scores 90 against its 50.
    EXPECT_EQ(inventory.GetAllCrates(), (ItemList{low, high, fine}));
    EXPECT_EQ(inventory.GetItemListForSlot(ItemSlot::Helm, true, true), (ItemList{tieA, tieB, worn}));
    EXPECT_EQ(inventory.GetItemListBySubType(Helm, false, false), (ItemList{tieA, tieB}));
    // A bound of 59 shuts out both helms at 60. The crate that scores 36 is left out as well,
    // because it is a crate.
    EXPECT_EQ(inventory.GetItemListForCrafting(true, 59), (ItemList{rovededu, wornGun, worn}));
    // The distances from 30 are 25, 30 and 30. The worn items would be nearer at 10, but are left
    // out here.
    EXPECT_EQ(inventory.GetItemsNearestToGearScore(30, false), (ItemList{rovededu, tieA, tieB}));
    tieA->SetCanBeUpgradedToSatisfyEntryConditions(true);
    // Both spare helms score 60, yet only the flagged one gets in under this bound. Worn items
    // lead the list, and the last argument moves the flagged item to the front instead.
    EXPECT_EQ(inventory.GetItemListForUpgrading(true, 60, false), (ItemList{wornGun, worn, rovededu, tieA}));
    EXPECT_EQ(inventory.GetItemListForUpgrading(true, 60, true), (ItemList{tieA, wornGun, worn, rovededu}));
    // Worn items and crates are passed over, which leaves the spare gun and then one of the tied
    // helms.
    EXPECT_EQ(inventory.GetWorstItems(2), (ItemList{rovededu, tieB}));
    EXPECT_TRUE(inventory.GetWorstItems(-1).empty());
}

TEST_F(InventoryTest, HintsAtNewMultiplayerItemsThatAreWorthWearing) {
    // Worn as the first of its slot, it scores 50, and a newcomer needs at least 50 - 20 = 30 to
    // be worth a hint.
    Give(MakeItem(Helm, 10))->SetName("worn");
    const auto hintsAt = [&](int level, const char* name) {
        const ItemPtr item = Give(MakeItem(Helm, {.m_iLevel = level, .m_fMultiplayerOpponentDmgMultiplier = 1}));
        item->SetName(name);
        item->SetNew(true);
        const bool hint = inventory.CheckForPotentUnequippedPVPItems();
        // Clearing the flag keeps this item from causing the hint in a later call, so each result
        // speaks for its own item alone.
        item->SetNew(false);
        return hint;
    };
    EXPECT_FALSE(hintsAt(5, "a")) << "more than 20 behind";
    // This refused item also scores 30, but it does not count as seen, since the next one with
    // that score still raises a hint.
    EXPECT_FALSE(hintsAt(6, "worn")) << "level with the bar, and of the same name";
    EXPECT_TRUE(hintsAt(6, "a"));
    EXPECT_FALSE(hintsAt(6, "a")) << "one as good has been seen";
    EXPECT_TRUE(hintsAt(7, "a"));
}

TEST_F(InventoryTest, SavesInOrderAndRemovesLeftovers) {
    const ItemPtr crate = Give(MakeCrate(ItemSlot::Helm, 30));
    const ItemPtr common = Give(MakeItem(Helm, 20, ItemQuality::Common));
    const ItemPtr artifact = Give(MakeItem(Helm, 20, ItemQuality::Artifact));
    const ItemPtr worn = Give(MakeItem(Legs, 5));
    ZRKeyValueStore store;
    inventory.Save(store);
    // Saving sorts the inventory itself: worn items first, then the others from the best down, and
    // crates last even when, as here, the crate has the highest score of 150.
    EXPECT_EQ(inventory.GetAllItems(), (ItemList{worn, artifact, common, crate}));

    inventory.RemoveItem(common);
    inventory.RemoveItem(crate);
    inventory.Save(store);
    // One key for the count and two for the items. The first save wrote five, so the second has to
    // delete the entries beyond the new end.
    EXPECT_EQ(store.GetNumKeys(), 3);
    EXPECT_EQ(store.GetString("Inventory.Items[000001]"), artifact->ToXmlText());

    inventory.Load(store);
    ASSERT_EQ(inventory.GetAllItems().size(), 2u);
    EXPECT_EQ(*inventory.GetAllItems()[0], *worn);
}

TEST_F(InventoryTest, LoadsWhatIsReadableWhateverTheCount) {
    ZRKeyValueStore store;
    // The stored count cannot serve as a size to reserve or as proof that entries exist.
    store.SetInt("Inventory.NumItems", std::numeric_limits<int>::max());
    store.SetString("Inventory.Items[000000]", "<Item slot=");
    store.SetString("Inventory.Items[000001]", "<Other/>");
    // Entry 2 is absent, so a gap must not end the loading. The broken text and the foreign
    // element before it are skipped in the same way.
    store.SetString("Inventory.Items[000003]", R"(<Item slot="Legs"/>)");
    inventory.Load(store);
    EXPECT_EQ(inventory.GetAllItems().size(), 1u);
}

TEST_F(InventoryTest, DefaultSetsGoToTheInventoryOrToAKnight) {
    // The loaded document has to be released first, or the text added below would not be read.
    Assets::Release("LootSystem/DefaultInventory");
    AddFile("data/LootSystem/DefaultInventory.xml", R"(<Inventories>
        <Inventory name="default"><Item id="default_helm" equipped="true"/><Item id="unknown"/></Inventory>
        <Inventory name="lent"><Item id="parade_scorva"/></Inventory>
        <Inventory name="default"><Item id="default_legs"/></Inventory></Inventories>)");
    // An empty store leads to the default set. Both blocks of that name contribute, and the
    // unknown id is skipped.
    inventory.Load(ZRKeyValueStore());
    EXPECT_EQ(inventory.GetAllItems().size(), 2u);
    // Only the helm is marked as equipped. The legs stay unworn although they are the first of
    // their slot, unlike an item that is given during play.
    EXPECT_EQ(knight.GetEquippedItems(), ItemList{inventory.GetAllItems().at(0)});
    EXPECT_TRUE(inventory.GetSlotsMarkedAsNewlyEquipped().empty());

    KnightState lent;
    lent.m_level = 40;
    // With a knight passed in, the items go to him and are made for his level: 40 * 3 = 120. The
    // player's own list stays at two.
    inventory.LoadDefaultInventory("lent", &lent);
    EXPECT_EQ(lent.CalcTotalGearScore(), 120);
    EXPECT_EQ(inventory.GetAllItems().size(), 2u);
}

TEST_F(InventoryTest, AChallengeKnightsArmourAndWeaponsEachDrawFromTheSeedInAFixedOrder) {
    KnightState lent;
    Inventory::GeneratePeriodicChallengeSpecialKnightInventory({.Level = 12}, 77,
                                                               {Scorva, ThermalCannon, AutoCannon, PowerFist}, lent);
    for (const auto& order : {std::vector{Chest, Helm, Legs, Pauldrons, Shield, Carapace},
                              std::vector{Scorva, ThermalCannon, AutoCannon, PowerFist}}) {
        // Starting again from the seed for each list keeps the armour the same whatever weapons
        // are chosen. Within a list the items share one stream, so a changed order would alter
        // every later item.
        ZRRandom random(77);
        for (const ItemSubType subType : order) {
            const WargearItemDef& def = *WargearDatabase::GetItemDef(subType);
            // Armour is requested by slot alone, because a request that names an armour sub-type
            // finds no named items.
            const ItemPtr expected = data.GetItemGenerator().GenerateItem(
                def.slot, ItemQuality::Masterwork, 12, def.weapon ? subType : None, &random, 0, true, 0);
            EXPECT_EQ(*lent.GetEquippedItem(expected->GetSlot()), *expected) << EnumName(subType);
        }
    }
    EXPECT_TRUE(inventory.GetAllItems().empty());
}

TEST_F(InventoryTest, APeekShowsTheWeaponsThatTheChallengeWillLend) {
    // Without an active challenge the result still has four entries, all null, so callers must
    // check each one.
    EXPECT_EQ(Inventory::PeakAtDailyChallengeWeapons(ItemQuality::Mythical, 30, 1), ItemList(4)) << "none is active";

    const auto description = std::make_shared<PeriodicChallengeData>();
    description->m_ChallengeKnight = {.UsePlayerKnight = false, .Level = 30, .Quality = ItemQuality::Mythical};
    const auto event = std::make_shared<GameDataPeriodicChallengeBase>();
    event->Init(description);
    data.SetActivePeriodicChallenge(event);
    for (int seed = 1000; seed < 1050; ++seed) {  // enough for named weapons and random effects
        // The event shares this description, so the seed must be in place before
        // PopulateKnightState draws the items.
        description->m_ChallengeState.Seed = seed;
        event->PopulateKnightState();
        const ItemList weapons = Inventory::PeakAtDailyChallengeWeapons(ItemQuality::Mythical, 30, seed);
        ASSERT_EQ(weapons.size(), 4u);
        // The peek generates items of its own, so they are compared by value with those the knight
        // wears.
        for (const ItemPtr& weapon : weapons)
            ASSERT_EQ(*weapon, *event->GetKnightState()->GetEquippedItem(weapon->GetSlot())) << seed;
    }
}
