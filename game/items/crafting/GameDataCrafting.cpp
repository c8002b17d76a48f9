/*
 * Keeps the forge's pipelines and takes each through a craft: idle while ingredients are placed,
 * in progress once StartPipeline gets the item, ended when UpdatePipelines finds no time left, and
 * cleared when the item goes to the inventory as a crate. While a pipeline is idle its ingredients
 * still belong to the player, so they are checked against the inventory and given back on
 * clearing. GetPipeline throws for an index out of range.
 */
#include "game/items/crafting/GameDataCrafting.h"

#include <algorithm>
#include <utility>

#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"

namespace {

using Pipeline = GameDataCraftingPipeline;

constexpr int kChaptersOfFirstTier = 2;  // the prologue and the first chapter
constexpr int kPlayerLevelOfExtraTier = 56;

int FirstPipelineWhere(const auto& pipelines, const auto& wanted) {
    const auto found = std::ranges::find_if(pipelines, wanted);
    return found == pipelines.end() ? -1 : static_cast<int>(found - pipelines.begin());
}

// Sub-type None matches any item, and a score equal to the minimum passes. A pipeline without an
// item never matches, so callers can use the item after this test.
bool HoldsItemOf(const Pipeline& pipeline, ItemSubType subType, int minimumGearScore) {
    const ItemPtr& item = pipeline.GetCraftedItem();
    return item && (subType == ItemSubType::None || item->GetSubType() == subType) &&
           item->CalcGearScore() >= minimumGearScore;
}

}  // namespace

GameDataCrafting::GameDataCrafting() { GameData::GetInstance().RegisterSaveGameHandlers(*this); }

void GameDataCrafting::Load(const ZRKeyValueStore& store) {
    for (int i = 0; i < NumPipelines; ++i) m_pipelines[i].Load(store, i);
    m_currentlySelectedPipeline = 0;  // which the game opens next, whatever was only looked at
    UIScreen_Crafting::ForgetSavedGame();
}

void GameDataCrafting::Save(ZRKeyValueStore& store) {
    for (int i = 0; i < NumPipelines; ++i) m_pipelines[i].Save(store, i);
}

void GameDataCrafting::UnlockPipeline(int i) {
    GetPipeline(i).Unlock();
    GameData::GetInstance().RequestSaveGame();
}

// The item is already made when it gets here, so the outcome of a craft is fixed from its start
// and not rolled at its end.
void GameDataCrafting::StartPipeline(int i, ItemPtr item, int hardCost, int secondsToCompletion) {
    GetPipeline(i).StartPipeline(std::move(item), hardCost, secondsToCompletion, i);
    GameData::GetInstance().SaveGameNow();
}

void GameDataCrafting::UpdatePipelines() {
    for (int i = 0; i < NumPipelines; ++i)
        if (GetPipelineIsInProgress(i) && GetPipelineTimeRemaining(i) <= TimeSpan::Zero()) EndPipelineNow(i);
}

void GameDataCrafting::EndPipelineNow(int i) {
    GetPipeline(i).EndCrafting(i);
    GameData::GetInstance().RequestSaveGame();
}

ItemPtr GameDataCrafting::ConvertCraftedItemToCrate(int i) {
    if (!GetPipelineCompleted(i)) return nullptr;
    // A copy of the pointer, since GetPipelineItem returns a reference into the pipeline that is
    // cleared below.
    ItemPtr item = GetPipelineItem(i);
    GameData::GetInstance().GetInventory().AddGeneratedItemAsCrate(item, ItemCrateType::Crafted);
    ClearPipeline(i);
    return item;
}

bool GameDataCrafting::ConvertCraftedItemsToCrates() {
    bool any = false;
    // Unlike ||, the |= does not stop at the first success, so each completed pipeline is
    // converted.
    for (int i = 0; i < NumPipelines; ++i) any |= ConvertCraftedItemToCrate(i) != nullptr;
    return any;
}

void GameDataCrafting::ClearPipeline(int i) {
    // Only an idle pipeline has ingredients to give back. This has to come before Clear, while the
    // slots still hold them.
    if (GetPipeline(i).IsIdle())
        for (int s = 0; s < Pipeline::NumSlots; ++s) GiveBackSlotItem(i, s);
    GetPipeline(i).Clear(true);
}

void GameDataCrafting::ClearInactivePipelines() {
    for (int i = 0; i < NumPipelines; ++i)
        if (GetPipeline(i).IsIdle()) ClearPipeline(i);
}

std::string GameDataCrafting::GetHurryCostText(int i) const {
    const int cost = GetHurryCost(i);
    return cost == 0 ? GameText::Get("STR_NO_COST") : GameText::GetCurrencyString(ECurrencyType::Hard, cost);
}

Pipeline* GameDataCrafting::GetCurrentlySelectedPipeline() {
    return m_currentlySelectedPipeline < 0 ? nullptr : &GetPipeline(m_currentlySelectedPipeline);
}

void GameDataCrafting::UnlockCurrentlySelectedPipeline() {
    if (Pipeline* pipeline = GetCurrentlySelectedPipeline()) pipeline->Unlock();
}

int GameDataCrafting::GetFirstFreePipeline() const {
    return FirstPipelineWhere(m_pipelines, [](const Pipeline& p) { return p.IsUnlocked() && p.IsIdle(); });
}

int GameDataCrafting::GetFirstCompletedPipeline() const {
    return FirstPipelineWhere(m_pipelines, [](const Pipeline& p) { return p.IsUnlocked() && p.Completed(); });
}

int GameDataCrafting::GetFirstLockedPipeline() const {
    return FirstPipelineWhere(m_pipelines, [](const Pipeline& p) { return !p.IsUnlocked(); });
}

int GameDataCrafting::FindPipelineWithCompletedItem(ItemSubType subType, int minimumGearScore) const {
    // An item has to score above 0 to be found, and equal scores keep the lower index: 120, 150
    // and 150 give pipeline 1.
    int best = -1, bestScore = 0;
    for (int i = 0; i < NumPipelines; ++i) {
        if (!GetPipelineCompleted(i) || !HoldsItemOf(m_pipelines[i], subType, minimumGearScore)) continue;
        const int score = GetPipelineItem(i)->CalcGearScore();
        if (score <= bestScore) continue;
        best = i;
        bestScore = score;
    }
    return best;
}

int GameDataCrafting::FindInProgressPipelineWithItem(ItemSubType subType, int minimumGearScore) const {
    int cheapest = -1;
    for (int i = 0; i < NumPipelines; ++i) {
        if (!GetPipelineIsInProgress(i) || !HoldsItemOf(m_pipelines[i], subType, minimumGearScore)) continue;
        // The test for a first find has to come first, as GetHurryCost(-1) would throw. Equal
        // costs keep the lower index.
        if (cheapest < 0 || GetHurryCost(i) < GetHurryCost(cheapest)) cheapest = i;
    }
    return cheapest;
}

int GameDataCrafting::GetNumCompletedPipelines() const {
    return static_cast<int>(std::ranges::count_if(m_pipelines, &Pipeline::Completed));
}

ItemSubType GameDataCrafting::GetTargetSubType(int i) const {
    return i >= 0 && i < NumPipelines ? GetPipeline(i).GetTargetSubType() : ItemSubType::None;
}

ItemList GameDataCrafting::GetSlotItems(int i) const {
    ItemList items;
    for (int s = 0; s < Pipeline::NumSlots; ++s) items.push_back(GetSlotItem(i, s));
    return items;
}

ItemList GameDataCrafting::GetAllSlotItems() const {
    ItemList items;
    for (int i = 0; i < NumPipelines; ++i)
        for (const ItemPtr& item : GetSlotItems(i))
            if (item) items.push_back(item);
    return items;
}

ItemList GameDataCrafting::LeaveOutSlotItems(ItemList items) const {
    const ItemList placed = GetAllSlotItems();
    // Compares pointers, so another item of the same kind and level stays in the list.
    std::erase_if(items, [&](const ItemPtr& item) { return std::ranges::count(placed, item) > 0; });
    return items;
}

void GameDataCrafting::GiveBackSlotItem(int i, int s) {
    // Comes first so that an ingredient scrapped or put on in the meantime is dropped from its
    // slot, not equipped below.
    GiveUpLostIngredients();
    const GameDataCraftingSlot slot = std::exchange(GetSlot(i, s), {});
    if (!slot.WasWorn()) return;
    Inventory& inventory = GameData::GetInstance().GetInventory();
    const ItemPtr worn = inventory.GetEquippedItem(slot.GetItem()->GetSlot());
    // A tie goes to the item from the slot: with a score of 140 it replaces a worn 140, but not a
    // worn 150.
    if (!worn || worn->CalcGearScore() <= slot.GetItem()->CalcGearScore()) inventory.EquipByChoice(slot.GetItem());
}

bool GameDataCrafting::GiveUpLostIngredients() {
    const ItemList& owned = GameData::GetInstance().GetInventory().GetAllItems();
    bool any = false;
    for (Pipeline& pipeline : m_pipelines) {
        if (!pipeline.IsIdle()) continue;
        for (int s = 0; s < Pipeline::NumSlots; ++s) {
            const ItemPtr& item = pipeline.GetSlotItem(s);
            // An ingredient stays only while it is in the inventory and not worn, so an item has
            // to be taken off when it goes into a slot. Pipelines that are not idle are skipped
            // above, which leaves started crafts alone.
            if (!item || (!item->IsEquipped() && std::ranges::count(owned, item) > 0)) continue;
            pipeline.GetSlot(s).UnassignItem();
            any = true;
        }
    }
    return any;
}

int GameDataCrafting::GetNumAvailableCraftingSlots(int i) const {
    int available = 0;
    for (int s = 0; s < Pipeline::NumSlots; ++s) available += IsSlotAvailable(i, s);
    return available;
}

int GameDataCrafting::GetNumFilledCraftingSlots(int i) const {
    return Pipeline::NumSlots - static_cast<int>(std::ranges::count(GetSlotItems(i), nullptr));
}

void GameDataCrafting::SetUpCraftingLevel() {
    const bool extraTier = GameData::GetInstance().GetPlayerData().GetCurrentLevel() >= kPlayerLevelOfExtraTier;
    // Five chapters give tier 3, or 4 from player level 56 on; one chapter gives -1, which is
    // raised to 0. The upper bound is the last index of FacilityGL, so that list needs at least
    // one entry.
    const int tier = GameDataUnlocking::GetNumChaptersUnlocked() - kChaptersOfFirstTier + (extraTier ? 1 : 0);
    m_craftingLevel = std::clamp(tier, 0, static_cast<int>(CoreValues::Get().FacilityGL.size()) - 1);
}

int GameDataCrafting::GetFacilityLevelCap() const {
    // Never below 1, because CalculateParams cuts the crafted level to this cap and the price
    // tables start at level 1.
    return std::max(1, CoreValues::Get().FacilityGL.at(m_craftingLevel));
}

bool GameDataCrafting::DoesSlotUnlockAtLevel(int level) {
    // Locks marked VIP are passed over, so a level that only such a lock names gives false.
    return std::ranges::any_of(CoreValues::Get().CrSlots,
                               [&](const CoreValues::CS& lock) { return !lock.VIP && lock.FL == level; });
}
