// What the WargearAdvisor tells the player to do.

#include <algorithm>
#include <limits>

#include "engine/core/Log.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/screens/knight/UIScreen_Crafting.h"

namespace {

using ActionType = WargearAdvisorActionType;

// Serves as the starting cost in the search for the cheapest upgrade, so that an option with a
// real price beats it.
constexpr int kUnlimited = std::numeric_limits<int>::max();
constexpr int kFewestIngredients = 2;

bool IsUpgradingUnlocked() { return GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::CraftingUpgrade); }

WargearAdvisorAction PipelineAction(ActionType type, int pipeline) {
    return {type, GameData::GetInstance().GetCraftingData().GetPipelineItem(pipeline), pipeline};
}

}  // namespace

// The suggestions are rebuilt from nothing on each call, because the methods below only append.
// While the crafting screen exists the list is about finding ingredients, and the current
// requirement plays no part in it.
void WargearAdvisor::EvaluateActions() {
    m_suggestedActions.clear();
    if (UIScreen_Crafting::IsInstanced())
        SuggestForCrafting();
    else
        SuggestForRequirement();
}

// Tries the steps in order of effort: collect a finished item, then hurry one in progress, and
// only if neither exists offer upgrading and crafting together. Without a requirement the old
// upgrade option is dropped too, so that its getters do not go on reporting it.
void WargearAdvisor::SuggestForRequirement() {
    const WargearAdvisorEvaluation* requirement = GetCurrentRequirement();
    if (!m_conditionsExist || !requirement) return ClearBestUpgradeOption();
    Log::Info("Advisor redoing actions!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!");

    const ItemSlot slot = requirement->m_item->GetSlot();
    // Must come before the early return below, since the getters for the best upgrade read this
    // result even when collecting or hurrying is what gets suggested.
    DetermineBestUpgradeOption(slot);
    if (SuggestCollecting(slot) || SuggestHurrying(slot)) return;

    if (m_bestUpgrade.item)
        m_suggestedActions.push_back({.m_actionType = ActionType::UpgradeItem,
                                      .m_item = m_bestUpgrade.item,
                                      .m_targetGearScore = GetBestUpgradeOptionGearScore()});
    // Crafting is offered whether or not an upgrade was found. The pipeline index is negative when
    // no pipeline is free, so whoever carries out the action has to check it.
    m_suggestedActions.push_back(
        {.m_actionType = ActionType::CraftNewItem,
         .m_pipelineOrMissionIndex = GameData::GetInstance().GetCraftingData().GetFirstFreePipeline(),
         .m_targetGearScore = requirement->m_condition.m_gearScore,
         .m_targetSubType = requirement->m_condition.m_subType});
}

bool WargearAdvisor::SuggestCollecting(ItemSlot slot) {
    const GameDataCrafting& forge = GameData::GetInstance().GetCraftingData();
    std::vector<ItemSlotCondition> conditions = GetConditions(slot);
    // The most demanding condition is asked first: with conditions of 100 and 140, a finished item
    // that satisfies the 140 is offered before one that satisfies only the 100. The first hit ends
    // the search, so at most one item is suggested.
    std::ranges::stable_sort(conditions, std::greater(), &ItemSlotCondition::m_gearScore);
    for (const ItemSlotCondition& condition : conditions) {
        const int pipeline = forge.FindPipelineWithCompletedItem(condition.m_subType, condition.m_gearScore);
        if (pipeline < 0) continue;
        m_suggestedActions.push_back(PipelineAction(ActionType::CollectItem, pipeline));
        return true;
    }
    return false;
}

bool WargearAdvisor::SuggestHurrying(ItemSlot slot) {
    const GameDataCrafting& forge = GameData::GetInstance().GetCraftingData();
    int cheapest = -1;
    for (const ItemSlotCondition& condition : GetConditions(slot)) {
        const int pipeline = forge.FindInProgressPipelineWithItem(condition.m_subType, condition.m_gearScore);
        // Compares across all conditions of the slot and keeps the earlier pipeline on a tie:
        // costs of 30, 20 and 20 give the second. The test for a negative index comes first
        // because there is no cost to compare with yet.
        if (pipeline >= 0 && (cheapest < 0 || forge.GetHurryCost(pipeline) < forge.GetHurryCost(cheapest)))
            cheapest = pipeline;
    }
    if (cheapest >= 0) m_suggestedActions.push_back(PipelineAction(ActionType::HurryPipeline, cheapest));
    return cheapest >= 0;
}

void WargearAdvisor::SuggestForCrafting() {
    const GameData& data = GameData::GetInstance();
    if (data.GetInventory().UpdateAndCheckLimitStatus(Inventory::LimitStatus::SuperHard) &&
        SupplyDrop::IsSupplyDropAvailable())
        m_suggestedActions.push_back({ActionType::GoToSupplyDrop});
    // A supply drop suggested above stays in the list, but the next chapter takes the place of
    // both patrols and chapter missions.
    if (SuggestNextChapter()) return;

    if (const int patrol = data.SuggestMission(/*includePatrols*/ true, /*includeChapters*/ false); patrol != -1)
        m_suggestedActions.push_back({ActionType::GoToPatrols, nullptr, patrol});
    if (const int mission = data.SuggestMission(/*includePatrols*/ false, /*includeChapters*/ true); mission != -1)
        m_suggestedActions.push_back({ActionType::GoToChapter, nullptr, mission});
}

// For a knight that has all but outgrown the forge, whose tier only the next chapter raises.
bool WargearAdvisor::SuggestNextChapter() {
    const GameData& data = GameData::GetInstance();
    const int expected =
        data.GetCraftingData().GetFacilityLevelCap() * static_cast<int>(data.GetInventory().GetEquippedItems().size());
    // Compares the knight with one whose worn items all stand at the forge's level cap. With a cap
    // of 100 and 10 items, 1000 is expected; a gear score of 960 leaves a deficit of 40, or 0.04,
    // which passes if the limit is 0.05, while 900 gives 0.1 and fails. The test for less than 1
    // also comes before the division, which keeps an expected score of 0, with nothing worn, from
    // being a divisor.
    const int deficit = expected - data.GetPlayerData().GetGearScore();
    if (deficit < 1 || static_cast<float>(deficit) / static_cast<float>(expected) >= CoreValues::Get().FacilityTestPerc)
        return false;

    const int next = GameDataUnlocking::GetNextLockedChapter();
    // A next chapter of 0 is refused as well, because the check below looks at the chapter before
    // it.
    if (next < 1 || next >= data.GetNumAvailableChapters() || next >= data.GetNumChapters()) return false;
    const GameDataChapter& chapter = data.GetChapter(next);
    // The chapter needs at least one level, since the suggestion points to its first, and the
    // previous chapter must be completed.
    if (chapter.GetNumLevels() == 0 || !GameDataUnlocking::GetAllChapterLevelsCompleted(next - 1, 0)) return false;
    m_suggestedActions.push_back({ActionType::ViewNextLockedChapter, nullptr, chapter.GetLevelIndex(0)});
    return true;
}

// The slot is written on every call, and is None exactly when the result is false, so a caller
// need not set it beforehand.
bool WargearAdvisor::WillAnUpgradeHelpUnblockThisMission(ItemSlot& slot) const {
    slot = IsUpgradingUnlocked() ? m_slotWhichCanBeUpgradedToUnlockMission : ItemSlot::None;
    return slot != ItemSlot::None;
}

void WargearAdvisor::DetermineBestUpgradeOption(ItemSlot slot) {
    if (!IsUpgradingUnlocked()) return ClearBestUpgradeOption();

    // A search that finds nothing leaves a null item with the largest cost, whereas the locked
    // case above leaves a cost of 0. Test the item, not the cost, to learn whether there is an
    // option.
    m_bestUpgrade = {.cost = kUnlimited};
    const Inventory& inventory = GameData::GetInstance().GetInventory();
    for (const ItemPtr& item : inventory.GetItemListForUpgrading(/*sort*/ false, kUnlimited, false)) {
        // Each item is measured against the condition for its own sub-type, so two items in one
        // slot may have different targets. It may be null, which the next line rules out before
        // using it.
        const ItemSlotCondition* condition = GetCondition(item->GetSubType());
        if (item->GetSlot() != slot || !condition || !item->CanBeUpgradedToGearScore(condition->m_gearScore)) continue;
        UpgradeOption option{item};
        // The call also fills in the number of upgrades, which GetBestUpgradeOptionGearScore needs
        // later.
        option.cost = item->GetCostOfUpgradingToGearScore(condition->m_gearScore, option.numUpgrades);
        if (option.cost < m_bestUpgrade.cost) m_bestUpgrade = option;
    }
}

int WargearAdvisor::GetBestUpgradeOptionGearScore() const {
    const ItemPtr& item = m_bestUpgrade.item;
    // Works out the score at the level the item would reach: level 12 with 3 upgrades is scored as
    // level 15, at unchanged quality.
    return item ? InventoryItem::CalcGearScore(item->GetLevel() + m_bestUpgrade.numUpgrades, item->GetQuality()) : 0;
}

bool WargearAdvisor::IsItPossibleToCraftItems() {
    return GameData::GetInstance().GetCraftingData().GetFirstFreePipeline() >= 0 &&
           AreThereSufficientItemsForCrafting(/*excludeEquippedItems*/ true);
}

bool WargearAdvisor::AreThereSufficientItemsForCrafting(bool excludeEquippedItems) {
    ItemList items = GameData::GetInstance().GetInventory().GetItemListForCrafting(/*sort*/ false, kUnlimited);
    // Removes from the local list only; the inventory is untouched. Of three usable items with two
    // worn, one remains, which is too few, though with the worn ones counted there would be
    // enough.
    if (excludeEquippedItems) std::erase_if(items, [](const ItemPtr& item) { return item->IsEquipped(); });
    return std::ssize(items) >= kFewestIngredients;
}
