/*
 * Compares the player's gear with the entry conditions of the selected mission and turns the gaps
 * into suggestions or automatic equipping. Activate copies the conditions into a table by item
 * kind; Refresh then marks the items, checks whether the mission can be entered and lists the worn
 * pieces that fall short. One of those can be made current, and EvaluateActions builds the
 * suggestions for it, or a different set while the crafting screen is open. Some methods use the
 * copied table and others ask for the selected challenge afresh, so the copy must be renewed when
 * the selection changes. The equipping methods work from the live selection or from conditions
 * passed in, and don't need Activate.
 */
#include "game/items/crafting/WargearAdvisor.h"

#include <algorithm>
#include <limits>
#include "engine/core/Log.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/look/WargearManager.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"

namespace {

// AutoEquip and the checks that go with it walk this list, so a slot missing here is passed over
// by all of them.
constexpr std::array s_slotsToCheck = {
    ItemSlot::Weapon_Cannon, ItemSlot::Weapon_Gun, ItemSlot::Weapon_Carapace, ItemSlot::Weapon_Melee, ItemSlot::Helm,
    ItemSlot::Carapace,      ItemSlot::Pauldrons,  ItemSlot::Chest,           ItemSlot::Legs,         ItemSlot::Shield};

Inventory& PlayersInventory() { return GameData::GetInstance().GetInventory(); }

bool IsDressingForDuels() { return UIActions::GetWargearScreenMode() == WargearScreenMode::Multiplayer; }

// Null and worn items both fail, so a true result means that equipping the item would change
// something.
bool IsSpare(const ItemPtr& item) { return item && !item->IsEquipped(); }

// An old save may mark a crate as worn. Any item is better than that.
ItemPtr WornIn(ItemSlot slot) {
    ItemPtr worn = PlayersInventory().GetEquippedItem(slot);
    return worn && !worn->IsCrate() ? worn : nullptr;
}

ItemPtr StrongestOfSlot(ItemSlot slot) { return PlayersInventory().FindBestWearableItem(slot, ItemSubType::None); }

using ActionType = WargearAdvisorActionType;

// Doubles as the limit for item lists and as the starting cost that a first upgrade has to beat.
constexpr int kUnlimited = std::numeric_limits<int>::max();

bool IsUpgradingUnlocked() { return GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::CraftingUpgrade); }

WargearAdvisorAction PipelineAction(ActionType type, int pipeline) {
    return {type, GameData::GetInstance().GetCraftingData().GetPipelineItem(pipeline), pipeline};
}

}  // namespace

// Null when no challenge is selected. The conditions belong to the challenge, so the pointer is
// borrowed.
const WargearAdvisor::Conditions* WargearAdvisor::GetSelectedConditions() {
    const GameDataChallenge* challenge = GameDataUnlocking::GetChallenge(
        UIActions_Missions::GetSelectedMissionIndex(), UIActions_Missions::GetSelectedChallengeIndex());
    return challenge ? &challenge->GetEntryConditions() : nullptr;
}

// This prepares the conditions but looks at no items; the evaluations are not current until
// Refresh has run.
void WargearAdvisor::Activate() {
    UpdateSubTypeConditions(GetSelectedConditions());
    m_active = true;
    m_craftingCostHighAdvised = false;
}

void WargearAdvisor::Deactivate() {
    // With the conditions gone, the next Refresh empties the list of requirements.
    UpdateSubTypeConditions(nullptr);
    m_active = false;
    m_preSelectedPipelineIndex = -1;
}

void WargearAdvisor::UpdateSubTypeConditions(const Conditions* conditions) {
    m_subTypeConditions = {};
    // Kept apart from the table because a mission can have conditions that name no kind, such as a
    // total gear score alone.
    m_conditionsExist = conditions != nullptr;
    if (!conditions) return;
    for (size_t i = 0; i < m_subTypeConditions.size(); ++i)
        if (const ItemSlotCondition* condition = conditions->GetSubTypeCondition(static_cast<ItemSubType>(i)))
            m_subTypeConditions[i] = *condition;
}

const ItemSlotCondition* WargearAdvisor::GetCondition(ItemSubType subType) const {
    const auto index = static_cast<size_t>(subType);
    // A value outside the table gives null, just like a kind without a condition. The pointer
    // leads into the table, so UpdateSubTypeConditions makes it stale.
    return index < m_subTypeConditions.size() && m_subTypeConditions[index] ? &*m_subTypeConditions[index] : nullptr;
}

// A slot can have several conditions, one for each kind it accepts. They come back in the order of
// the kinds, not of their gear scores.
std::vector<ItemSlotCondition> WargearAdvisor::GetConditions(ItemSlot slot) const {
    std::vector<ItemSlotCondition> conditions;
    for (const auto& condition : m_subTypeConditions)
        if (condition && condition->m_slot == slot) conditions.push_back(*condition);
    return conditions;
}

void WargearAdvisor::Refresh(bool evaluateActions) {
    if (m_conditionsExist) {
        // The marks set on the items here are what UpdateEntryCheck reads, so this has to come
        // first.
        AssessAllItems();
        UpdateEntryCheck();
        RebuildRequirements();
    } else {
        m_evaluations.clear();
    }
    m_lowestGearScoreEquippedItem = GameData::GetInstance().GetInventory().GetWorstEquippedItem();
    if (evaluateActions) EvaluateActions();
}

void WargearAdvisor::AssessItemForMissionEntry(InventoryItem& item) {
    bool satisfies = false, upgradable = false;
    if (const Conditions* conditions = GetSelectedConditions()) {
        const ItemSlotCondition* own = conditions->GetSubTypeCondition(item.GetSubType());
        // An item is measured against the condition of its own kind. If it has none, it passes
        // only when its slot has no conditions at all. Say a slot accepts one kind at 300: an item
        // of that kind passes with 320 and fails with 280, and an item of another kind fails at
        // any score.
        satisfies =
            own ? item.CalcGearScore() >= own->m_gearScore : !conditions->GetLowestSlotCondition(item.GetSlot());
        // Upgrading can't change the kind, so an item without a condition of its own is no
        // candidate.
        upgradable = own && !satisfies && item.CanBeUpgradedToGearScore(own->m_gearScore);
    }
    // Both marks are written on each call, also without conditions, so those of an earlier mission
    // don't linger.
    item.SetSatisfiesMissionEntryConditions(satisfies);
    item.SetCanBeUpgradedToSatisfyEntryConditions(upgradable);
}

void WargearAdvisor::AssessAllItems() {
    m_slotWhichCanBeUpgradedToUnlockMission = ItemSlot::None;
    if (!GetSelectedConditions()) return;

    const Inventory& inventory = GameData::GetInstance().GetInventory();
    for (const ItemPtr& item : inventory.GetAllItems()) AssessItemForMissionEntry(*item);

    // True when nothing owned for the slot passes yet but something could after upgrades. Worn
    // pieces count too. A slot with no items fails the second test and is not picked.
    const auto onlyAnUpgradeHelps = [&](ItemSlot slot) {
        const ItemList items = inventory.GetItemListForSlot(slot, /*includeEquipped*/ true, /*sort*/ false);
        return std::ranges::none_of(items, &InventoryItem::GetSatisfiesMissionEntryConditions) &&
               std::ranges::any_of(items, &InventoryItem::CanBeUpgradedToSatisfyEntryConditions);
    };
    // The first such slot in the order of kWornSlots wins, even if others qualify.
    const auto found = std::ranges::find_if(kWornSlots, onlyAnUpgradeHelps);
    if (found != kWornSlots.end()) m_slotWhichCanBeUpgradedToUnlockMission = *found;
}

void WargearAdvisor::UpdateEntryCheck() {
    const GameData& data = GameData::GetInstance();
    const Conditions* conditions = GetSelectedConditions();
    // The total score and the single pieces are separate hurdles: a high total does not make up
    // for one worn piece that fails its condition.
    m_playerCanEnterMission =
        conditions && data.GetPlayerData().GetGearScore() >= conditions->GetRequiredGearScore() &&
        std::ranges::all_of(data.GetInventory().GetEquippedItems(), &InventoryItem::GetSatisfiesMissionEntryConditions);
}

void WargearAdvisor::RebuildRequirements() {
    // Fetched before the list is cleared, because the current requirement is stored as an index
    // into it.
    const ItemPtr selected = GetCurrentRequirementItem();
    m_evaluations.clear();
    m_currentEvaluation = -1;
    for (const ItemPtr& item : GameData::GetInstance().GetInventory().GetEquippedItems()) {
        const ItemSlotCondition* easiest = GetLowestSlotCondition(item->GetSlot());
        if (!easiest || DoesItemPassSlotRequirement(*item)) continue;
        // The index is found again by item. If the second of three failing pieces was current and
        // the first now passes, the current index goes from 1 to 0. If the current piece itself
        // passes, it stays at -1.
        if (item == selected) m_currentEvaluation = GetNumRequirementsRemaining();
        // The entry carries the easiest condition of the slot, which may be for another kind than
        // the worn piece.
        m_evaluations.push_back({item, *easiest, item->CalcGearScore()});
    }
}

const WargearAdvisorEvaluation* WargearAdvisor::GetCurrentRequirement() const {
    // The index can outlive the list, as when Refresh clears the evaluations without resetting it,
    // so both ends are checked.
    const bool exists = m_currentEvaluation >= 0 && m_currentEvaluation < GetNumRequirementsRemaining();
    return exists ? &m_evaluations[m_currentEvaluation] : nullptr;
}

ItemPtr WargearAdvisor::GetCurrentRequirementItem() const {
    const WargearAdvisorEvaluation* requirement = GetCurrentRequirement();
    return requirement ? requirement->m_item : nullptr;
}

// Returns an index for ChangeCurrentRequirement, or -1 when the slot has no failing piece.
int WargearAdvisor::FindRequirement(ItemSlot slot) const {
    for (int i = 0; i < GetNumRequirementsRemaining(); ++i)
        if (m_evaluations[i].m_item->GetSlot() == slot) return i;
    return -1;
}

void WargearAdvisor::ChangeCurrentRequirement(int requirementIndex, bool evaluateActions) {
    // An index outside the list throws here, before any state has changed.
    const ItemSlotCondition& condition = m_evaluations.at(requirementIndex).m_condition;
    m_currentEvaluation = requirementIndex;
    m_templateSubType = condition.m_subType;
    m_templateSlotFilter = condition.m_slot;
    // The suggestions depend on the current requirement, so they are worked out after it is set.
    if (evaluateActions) EvaluateActions();
}

void WargearAdvisor::ChangeCurrentRequirement(ItemSlot slot, bool evaluateActions) {
    // A slot with a failing piece is handled by index. What follows is for a slot that has none,
    // or for no slot.
    if (const int index = FindRequirement(slot); index >= 0) return ChangeCurrentRequirement(index, evaluateActions);

    const ItemPtr worn =
        slot == ItemSlot::None ? nullptr : GameData::GetInstance().GetInventory().GetEquippedItem(slot);
    // With no current requirement, evaluating outside the crafting screen yields no suggestions
    // and drops the best upgrade.
    m_currentEvaluation = -1;
    m_templateSubType = worn ? worn->GetSubType() : ItemSubType::None;
    // No better piece of a kind that the mission doesn't take would help.
    if (worn && m_conditionsExist && !GetCondition(worn->GetSubType()) && GetLowestSlotCondition(slot))
        m_templateSubType = GetMostSuitableSubTypeForSlot(slot);
    m_templateSlotFilter = ItemSlot::None;
    if (evaluateActions) EvaluateActions();
}

// Sets the template for a quest's kind. The current requirement and the suggestions stay as they
// were.
void WargearAdvisor::SetUpForQuest(ItemSubType subType) {
    m_templateSubType = subType;
    m_templateSlotFilter = ItemSlot::None;
    m_preSelectedPipelineIndex = -1;
}

// A kind without a condition passes here, even if its slot has conditions for other kinds.
// AssessItemForMissionEntry is stricter and fails such an item.
bool WargearAdvisor::DoesItemPassSlotRequirement(const InventoryItem& item) const {
    const ItemSlotCondition* condition = GetCondition(item.GetSubType());
    return !condition || item.CalcGearScore() >= condition->m_gearScore;
}

// Asks the selected challenge, not the copied table, so it works without Activate.
const ItemSlotCondition* WargearAdvisor::GetLowestSlotCondition(ItemSlot slot) {
    const Conditions* conditions = GetSelectedConditions();
    return conditions ? conditions->GetLowestSlotCondition(slot) : nullptr;
}

ItemSubType WargearAdvisor::GetMostSuitableSubTypeForSlot(ItemSlot slot) {
    const ItemSlotCondition* easiest = GetLowestSlotCondition(slot);
    return easiest ? easiest->m_subType : ItemSubType::None;
}

// 0 means there is nothing to aim for: either the kind has no condition, or no requirement is open
// for its slot.
int WargearAdvisor::GetTargetGearScore(ItemSubType subType) const {
    const ItemSlotCondition* own = GetCondition(subType);
    return own && DoesRequirementExistForSlot(own->m_slot) ? own->m_gearScore : 0;
}

// The conditions of a slot are alternatives, so the best item found for any one of them will do.
// Null means that no condition turned up an item; callers that want something regardless use
// GetBestEquippableItem.
ItemPtr WargearAdvisor::GetBestEquippableItemForCondition(ItemSlot slot, const Conditions& conditions) {
    const std::vector<ItemSlotCondition> ofSlot = conditions.GetSlotConditions(slot);
    if (ofSlot.empty()) return StrongestOfSlot(slot);

    ItemPtr best;
    for (const ItemSlotCondition& condition : ofSlot) {
        const ItemPtr item = PlayersInventory().FindBestWearableItem(slot, condition.m_subType,
                                                                     static_cast<float>(condition.m_gearScore));
        if (!item) continue;
        // With no best so far the lead is the item's whole score. After a find of 310, one of 340
        // leads by 30 and replaces it.
        const int lead = item->CalcGearScore() - (best ? best->CalcGearScore() : 0);
        // On a tie the worn item wins, which keeps AutoEquip from swapping it for an equal one.
        if (lead > 0 || (lead == 0 && item->IsEquipped())) best = item;
    }
    return best;
}

// Can return null when conditions exist, as it does not fall back on an item that misses them.
ItemPtr WargearAdvisor::GetBestEquippableItemThatMeetsRequirements(ItemSlot slot) {
    const Conditions* conditions = GetSelectedConditions();
    return conditions ? GetBestEquippableItemForCondition(slot, *conditions) : StrongestOfSlot(slot);
}

ItemPtr WargearAdvisor::GetBestEquippableItem(ItemSlot slot, const Conditions& conditions) {
    const ItemPtr best = GetBestEquippableItemForCondition(slot, conditions);
    // Falls back on the strongest item even though it does not meet the conditions, so a result is
    // no proof that the mission can be entered.
    return best ? best : StrongestOfSlot(slot);
}

ItemPtr WargearAdvisor::GetBestEquippableItem_Multiplayer(ItemSlot slot) {
    ItemPtr best = PlayersInventory().FindCurrentBestItem_Valor(slot);
    if (!best) best = StrongestOfSlot(slot);

    const ItemPtr worn = WornIn(slot);
    if (!best || !worn) return best;
    const int lead = worn->CalcGearScore() - best->CalcGearScore();
    const bool wornIsAsGood = lead == 0 && worn->HasPVPStats();
    // A worn piece must lead by more than PVP stats are worth to keep its place. If they are worth
    // 50, a worn 420 against a best of 360 leads by 60 and stays, while a worn 400 leads by 40 and
    // gives way. On equal scores it stays if it has PVP stats itself.
    return wornIsAsGood || lead > Inventory::GearValueOfPVPStats() ? worn : best;
}

bool WargearAdvisor::AutoEquip() {
    // Takes the place of the mission's conditions when none is selected, so that both cases run
    // through the same call.
    const Conditions none;
    const Conditions* selected = GetSelectedConditions();
    bool changed = false;
    for (const ItemSlot slot : s_slotsToCheck) {
        const ItemPtr item = IsDressingForDuels() ? GetBestEquippableItem_Multiplayer(slot)
                                                  : GetBestEquippableItem(slot, selected ? *selected : none);
        // Skips slots with nothing to wear and those where the best item is already on.
        if (!IsSpare(item)) continue;
        PlayersInventory().EquipByChoice(item);
        changed = true;
    }
    WargearManagers::Get(KnightInstance::Player).RefreshKnight();
    // Note the sense: true means that nothing had to be changed.
    return !changed;
}

// For duels one better spare piece is enough. For a mission, each slot in the list that has
// conditions must be able to meet at least one of them. The parameter matters only when a mission
// is selected but sets no conditions for these slots; with no mission selected the answer is
// false.
bool WargearAdvisor::CanAutoEquip(bool returnTrueIfNoConditions) {
    if (IsDressingForDuels())
        return std::ranges::any_of(s_slotsToCheck,
                                   [](ItemSlot slot) { return IsSpare(GetBestEquippableItem_Multiplayer(slot)); });

    const Conditions* conditions = GetSelectedConditions();
    if (!conditions) return false;
    const auto canBeMet = [](const ItemSlotCondition& condition) {
        return PlayersInventory().CanEquipBestItemOfGearScore(condition.m_slot, condition.m_subType,
                                                              static_cast<float>(condition.m_gearScore));
    };
    bool anyConditions = false;
    for (const ItemSlot slot : s_slotsToCheck) {
        const std::vector<ItemSlotCondition> ofSlot = conditions->GetSlotConditions(slot);
        if (ofSlot.empty()) continue;
        // One slot that can't meet any of its conditions settles it, whatever the others offer.
        if (std::ranges::none_of(ofSlot, canBeMet)) return false;
        anyConditions = true;
    }
    return anyConditions || returnTrueIfNoConditions;
}

bool WargearAdvisor::CanAutoEquipBetterItems() {
    const GameDataLevel* level = GameData::GetInstance().GetLevel(UIActions_Missions::GetSelectedMissionIndex());
    if (!level) return false;
    // The selected challenge may lie beyond what this level has, so it is held to the last one.
    const GameDataChallenge* challenge =
        level->GetChallenge(std::min(UIActions_Missions::GetSelectedChallengeIndex(), level->GetNumChallenges() - 1));
    return challenge && CanAutoEquipBetterItems(challenge->GetEntryConditions());
}

// Also true if the better item misses the conditions, because GetBestEquippableItem falls back on
// the strongest.
bool WargearAdvisor::CanAutoEquipBetterItems(const Conditions& conditions) {
    return std::ranges::any_of(s_slotsToCheck,
                               [&](ItemSlot slot) { return IsSpare(GetBestEquippableItem(slot, conditions)); });
}

bool WargearAdvisor::IsStrongerInStore(ItemSlot slot) {
    const ItemPtr strongest = StrongestOfSlot(slot), worn = WornIn(slot);
    // An equal score is not stronger, but with nothing proper worn in the slot any spare item
    // counts.
    return IsSpare(strongest) && (!worn || strongest->CalcGearScore() > worn->CalcGearScore());
}

int WargearAdvisor::CountSlotsWithStrongerItems() {
    return static_cast<int>(std::ranges::count_if(s_slotsToCheck, IsStrongerInStore));
}

void WargearAdvisor::EvaluateActions() {
    // The list is rebuilt from scratch, so suggestions from before don't pile up.
    m_suggestedActions.clear();
    if (UIScreen_Crafting::IsInstanced())
        SuggestForCrafting();
    else
        SuggestForRequirement();
}

void WargearAdvisor::SuggestForRequirement() {
    const WargearAdvisorEvaluation* requirement = GetCurrentRequirement();
    if (!m_conditionsExist || !requirement) return ClearBestUpgradeOption();
    Log::Info("Advisor redoing actions!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!");

    const ItemSlot slot = requirement->m_item->GetSlot();
    // Done ahead of the early return below, so that the best upgrade belongs to this slot even
    // when it is not suggested.
    DetermineBestUpgradeOption(slot);
    // An item that is finished or under way for this slot leaves no need for another, so upgrading
    // and crafting are offered only without one. Collecting comes before hurrying.
    if (SuggestCollecting(slot) || SuggestHurrying(slot)) return;

    if (m_bestUpgrade.item)
        m_suggestedActions.push_back({.m_actionType = ActionType::UpgradeItem,
                                      .m_item = m_bestUpgrade.item,
                                      .m_targetGearScore = GetBestUpgradeOptionGearScore()});
    // Offered next to the upgrade, not instead of it. The pipeline index is negative when none is
    // free.
    m_suggestedActions.push_back(
        {.m_actionType = ActionType::CraftNewItem,
         .m_pipelineOrMissionIndex = GameData::GetInstance().GetCraftingData().GetFirstFreePipeline(),
         .m_targetGearScore = requirement->m_condition.m_gearScore,
         .m_targetSubType = requirement->m_condition.m_subType});
}

bool WargearAdvisor::SuggestCollecting(ItemSlot slot) {
    const GameDataCrafting& forge = GameData::GetInstance().GetCraftingData();
    std::vector<ItemSlotCondition> conditions = GetConditions(slot);
    // The most demanding condition is tried first: with finished items for conditions of 300 and
    // 450, the one for 450 is suggested. Equal scores keep the order of the kinds.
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
        // Testing for a negative index first keeps the cost from being asked for a pipeline that
        // doesn't exist. On equal costs the earlier find stays.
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
    // If the next chapter is suggested, patrols and other missions are left out.
    if (SuggestNextChapter()) return;

    if (const int patrol = data.SuggestMission(/*includePatrols*/ true, /*includeChapters*/ false); patrol != -1)
        m_suggestedActions.push_back({ActionType::GoToPatrols, nullptr, patrol});
    if (const int mission = data.SuggestMission(/*includePatrols*/ false, /*includeChapters*/ true); mission != -1)
        m_suggestedActions.push_back({ActionType::GoToChapter, nullptr, mission});
}

// For a knight that has all but outgrown the forge, whose tier only the next chapter raises.
bool WargearAdvisor::SuggestNextChapter() {
    const GameData& data = GameData::GetInstance();
    // The score the knight would have with each worn piece at the forge's cap.
    const int expected =
        data.GetCraftingData().GetFacilityLevelCap() * static_cast<int>(data.GetInventory().GetEquippedItems().size());
    const int deficit = expected - data.GetPlayerData().GetGearScore();
    // With a cap of 100 and 10 worn pieces 1000 is expected. A score of 950 leaves a deficit of
    // 50, or 0.05, which is close enough if the limit is 0.1. At 1000 or more the deficit is below
    // 1 and there is no suggestion.
    if (deficit < 1 || static_cast<float>(deficit) / static_cast<float>(expected) >= CoreValues::Get().FacilityTestPerc)
        return false;

    const int next = GameDataUnlocking::GetNextLockedChapter();
    // The lower bound is 1 because the chapter before it is looked up next, and the upper bounds
    // must hold before GetChapter is called.
    if (next < 1 || next >= data.GetNumAvailableChapters() || next >= data.GetNumChapters()) return false;
    const GameDataChapter& chapter = data.GetChapter(next);
    if (chapter.GetNumLevels() == 0 || !GameDataUnlocking::GetAllChapterLevelsCompleted(next - 1, 0)) return false;
    // The action carries the index of the chapter's first level, not of the chapter.
    m_suggestedActions.push_back({ActionType::ViewNextLockedChapter, nullptr, chapter.GetLevelIndex(0)});
    return true;
}

// Writes the slot in either case, None when there is no help. It reads what AssessAllItems found,
// so Refresh must have run for the current mission.
bool WargearAdvisor::WillAnUpgradeHelpUnblockThisMission(ItemSlot& slot) const {
    slot = IsUpgradingUnlocked() ? m_slotWhichCanBeUpgradedToUnlockMission : ItemSlot::None;
    return slot != ItemSlot::None;
}

// Looks for the cheapest way to lift an owned item of this slot to the condition of its own kind.
// If none qualifies, the item stays null, which SuggestForRequirement takes as no upgrade to
// offer.
void WargearAdvisor::DetermineBestUpgradeOption(ItemSlot slot) {
    if (!IsUpgradingUnlocked()) return ClearBestUpgradeOption();

    m_bestUpgrade = {.cost = kUnlimited};
    const Inventory& inventory = GameData::GetInstance().GetInventory();
    for (const ItemPtr& item : inventory.GetItemListForUpgrading(/*sort*/ false, kUnlimited, false)) {
        const ItemSlotCondition* condition = GetCondition(item->GetSubType());
        if (item->GetSlot() != slot || !condition || !item->CanBeUpgradedToGearScore(condition->m_gearScore)) continue;
        UpgradeOption option{item};
        // This call also fills in the number of upgrades, which GetBestUpgradeOptionGearScore
        // needs later.
        option.cost = item->GetCostOfUpgradingToGearScore(condition->m_gearScore, option.numUpgrades);
        if (option.cost < m_bestUpgrade.cost) m_bestUpgrade = option;
    }
}

int WargearAdvisor::GetBestUpgradeOptionGearScore() const {
    const ItemPtr& item = m_bestUpgrade.item;
    // The score after the upgrades: an item at level 12 with 3 of them is rated as level 15 of the
    // same quality. Without an option it is 0.
    return item ? InventoryItem::CalcGearScore(item->GetLevel() + m_bestUpgrade.numUpgrades, item->GetQuality()) : 0;
}

bool WargearAdvisor::IsItPossibleToCraftItems() {
    return GameData::GetInstance().GetCraftingData().GetFirstFreePipeline() >= 0 &&
           AreThereSufficientItemsForCrafting(/*excludeEquippedItems*/ true);
}

bool WargearAdvisor::AreThereSufficientItemsForCrafting(bool excludeEquippedItems) {
    ItemList items = GameData::GetInstance().GetInventory().GetItemListForCrafting(/*sort*/ false, kUnlimited);
    // Thins out the local list; the inventory keeps its items.
    if (excludeEquippedItems) std::erase_if(items, [](const ItemPtr& item) { return item->IsEquipped(); });
    return std::ssize(items) >= GameDataCrafting::kFewestIngredients;
}
