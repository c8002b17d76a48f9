/*
 * Plays out what a knight does between missions, working on the hub, inventory and profile that
 * the test game holds globally. Opening crates ends in dressing, so good finds are worn at once.
 * WorkTowards and ImproveWeakest gather offers through OffersFor, choose one by their own measure
 * and hand it to Take, which pays, upgrades or crafts, and then opens crates again. The tally is
 * all the class keeps for itself. ImproveWeakest needs a knight who already wears something.
 */
#include "tests/game/gamedata/rewards/CareerWorkshop.h"

#include <algorithm>

#include "game/items/ItemOrderings.h"
#include "game/items/crafting/CraftingRecipe.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "tests/game/gamedata/rewards/RewardGame.h"

namespace {

// One pipeline is enough, since Craft waits for its item before it returns.
constexpr int kPipeline = 0;

Inventory& Hold() { return TestGame::Hub().GetInventory(); }
GameDataCrafting& Forge() { return TestGame::Hub().GetCraftingData(); }
int Ore() { return TestGame::Profile().GetCurrency(ECurrencyType::Soft); }

// The best of the kind that is asked for, or of any kind.
ItemPtr BestFor(ItemSlot slot, const GameDataLevelEntryConditions& conditions) {
    return Hold().FindBestWearableItem(slot, conditions.GetSubTypeForAutoLoadout(slot, ItemSubType::None));
}

// Gives 0 when nothing is asked of the slot, which even an empty slot meets.
int AskedOf(ItemSlot slot, const GameDataLevelEntryConditions& conditions) {
    const ItemSlotCondition* condition = conditions.GetLowestSlotCondition(slot);
    return condition ? condition->m_gearScore : 0;
}

// Both value() calls insist on a result, so the ingredients must fit a recipe; OffersFor asks with
// two or more.
CraftingRecipe::Parameters Quote(const ItemList& ingredients, ItemSubType subType, int target) {
    CraftingRecipe recipe = CraftingRecipe::FindBest(ingredients).value();
    recipe.ParseIngredients(ingredients);
    return recipe.CalculateParams(subType, static_cast<float>(target)).value();
}

}  // namespace

void CareerWorkshop::OpenCrates() {
    RewardGame::OpenAllPending();
    for (const ItemPtr& crate : Hold().GetAllCrates()) {
        // Crafted crates stay out of this count, because Craft counts its own.
        if (crate->GetCrateType() != ItemCrateType::Crafted)
            ++m_tally.crates.at(static_cast<size_t>(crate->GetQuality()));
        // The check does the unpacking itself, so it cannot be dropped as a mere assertion.
        EXPECT_NE(Hold().CreateItemFromCrate(crate), nullptr) << crate->ToXmlText();
    }
    DressFor({});
}

void CareerWorkshop::ScrapSurplus() {
    // With 45 unpacked items and a low limit of 40, the five worst go.
    const int surplus = Hold().GetNumNonCrates() - TestGame::Tuning().InventoryLimits.Low;
    if (TestGame::Hub().IsFeatureUnlocked(FeatureAccess::Scrapping))
        for (const ItemPtr& item : Hold().GetWorstItems(surplus)) {
            ECurrencyType paidIn{};
            TestGame::Hub().ScrapItemForCurrency(item, paidIn);
            ++m_tally.scrapped;
        }
    // Asked even while scrapping is still locked, when nothing has been removed above.
    EXPECT_TRUE(Hold().UpdateAndCheckLimitStatus(Inventory::LimitStatus::Hard)) << "a full hold stops all loot";
}

bool CareerWorkshop::DressFor(const GameDataLevelEntryConditions& conditions) {
    bool met = true;
    for (const ItemSlot slot : kWornSlots) {
        const ItemPtr best = BestFor(slot, conditions);
        const ItemPtr worn = Hold().GetEquippedItem(slot);
        if (best && best != worn) Hold().EquipItem(best);
        // One slot that falls short settles the answer, but the loop goes on so that the other
        // slots are dressed too.
        met &= (best ? best->CalcGearScore() : 0) >= AskedOf(slot, conditions);
    }
    return met;
}

bool CareerWorkshop::WorkTowards(const GameDataLevelEntryConditions& conditions) {
    std::optional<Offer> cheapest;
    for (const ItemSlot slot : kWornSlots) {
        const ItemPtr best = BestFor(slot, conditions);
        const int asked = AskedOf(slot, conditions);
        // An empty slot is passed over, since OffersFor has to start from an item.
        if (!best || best->CalcGearScore() >= asked) continue;
        for (const Offer& offer : OffersFor(best, asked))
            if (offer.gearScore >= asked && (!cheapest || offer.cost < cheapest->cost)) cheapest = offer;
    }
    // If the cheapest is too dear, so are the others, and Take refuses without changing anything.
    return Take(cheapest);
}

bool CareerWorkshop::ImproveWeakest() {
    const ItemPtr weakest = Hold().GetWorstEquippedItem();
    std::optional<Offer> bargain;
    float bestValue = 0;
    for (const Offer& offer : OffersFor(weakest, 0)) {
        const float value =
            static_cast<float>(offer.gearScore - weakest->CalcGearScore()) / static_cast<float>(offer.cost);
        // Of 12 points for 60 ore (0.2) and 5 points for 20 ore (0.25) the second wins. Starting
        // at 0 drops an offer that costs ore and gains nothing.
        if (value <= bestValue) continue;
        bestValue = value;
        bargain = offer;
    }
    return Take(bargain);
}

std::vector<CareerWorkshop::Offer> CareerWorkshop::OffersFor(const ItemPtr& item, int target) {
    std::vector<Offer> offers;
    if (TestGame::Hub().IsFeatureUnlocked(FeatureAccess::CraftingUpgrade) && item->HasUpgradesLeft()) {
        Offer& upgrade = offers.emplace_back(Offer{.item = item});
        // The call also fills in the number of upgrades, which the next line needs: level 10 with
        // 3 upgrades scores as level 13.
        upgrade.cost = item->GetCostOfUpgradingToGearScore(target, upgrade.upgrades);
        upgrade.gearScore = InventoryItem::CalcGearScore(item->GetLevel() + upgrade.upgrades, item->GetQuality());
    }
    if (!TestGame::Hub().IsFeatureUnlocked(FeatureAccess::Crafting)) return offers;

    // The best spares, alone or with the item itself, which then comes back a level or two higher.
    Forge().SetUpCraftingLevel();
    ItemList spares = Hold().GetNonCrates(true);
    // The item need not be worn, so it could be among the spares, and the second round below would
    // then use it twice.
    std::erase_if(spares, [&](const ItemPtr& spare) { return spare->IsEquipped() || spare == item; });
    // With three slots and spares A, B and C this quotes A+B, A+B+C, item+A and item+A+B.
    for (ItemList ingredients : {ItemList{}, ItemList{item}})
        for (const ItemPtr& spare : spares) {
            if (std::ssize(ingredients) == Forge().GetNumAvailableCraftingSlots(kPipeline)) break;
            ingredients.push_back(spare);
            if (ingredients.size() < 2) continue;
            const CraftingRecipe::Parameters quote = Quote(ingredients, item->GetSubType(), target);
            // The minimum score is what counts as promised, and 0 upgrades is how Take knows a
            // craft.
            offers.push_back({item, quote.m_minGearScore, quote.m_softCost, 0, ingredients, target});
        }
    return offers;
}

bool CareerWorkshop::Take(const std::optional<Offer>& offer) {
    if (!offer || offer->cost > Ore()) return false;
    TestGame::Profile().SubtractCurrency(offer->cost, ECurrencyType::Soft);
    m_tally.oreSpent += offer->cost;
    m_tally.upgrades += offer->upgrades;
    if (offer->upgrades > 0)
        offer->item->Upgrade(offer->upgrades);
    else
        Craft(*offer);
    // A craft comes back as a crate, and an upgraded item may now be the best for its slot.
    OpenCrates();
    return true;
}

// The player waits for it.
void CareerWorkshop::Craft(const Offer& offer) {
    // The offer carries only the soft price, so the hard cost and the time are worked out again
    // from the same ingredients.
    const CraftingRecipe::Parameters quote = Quote(offer.ingredients, offer.item->GetSubType(), offer.target);
    for (const ItemPtr& ingredient : offer.ingredients) Hold().RemoveItem(ingredient);
    Forge().StartPipeline(kPipeline, CraftingRecipe::CreateItem(quote), quote.m_hardCost, quote.m_timeInSeconds);
    // One second over the crafting time, so that the pipeline is done when it is updated and its
    // item can become a crate.
    TestGame::Pass(TimeSpan::FromSeconds(quote.m_timeInSeconds + 1));
    Forge().UpdatePipelines();
    EXPECT_TRUE(Forge().ConvertCraftedItemsToCrates());
    ++m_tally.crafts;
}
