#pragma once

#include <array>
#include <optional>
#include <vector>

#include "game/items/crafting/WargearAdvisorAction.h"

// Judges the player's gear against the challenge that is selected on the mission screens: what falls short, whether
// the knight may enter, and what to do about it. A screen calls Activate when it is entered and Refresh whenever gear
// has changed; nothing is worked out again by itself. The front end owns it. It never counts or chooses a crate.
class WargearAdvisor {
public:
    using Conditions = GameDataLevelEntryConditions;
    static const Conditions* GetSelectedConditions();  // of the selected mission; may be none

    void Activate();
    void Deactivate();
    void UpdateSubTypeConditions(const Conditions* conditions);
    void Refresh(bool evaluateActions);  // also marks every item as good enough, good enough once upgraded, or neither
    static void AssessItemForMissionEntry(InventoryItem& item);  // one item, also while the advisor is not active

    // What falls short
    bool CanPlayerEnterMission() const { return m_playerCanEnterMission; }
    int GetNumRequirementsRemaining() const { return static_cast<int>(m_evaluations.size()); }
    const ItemPtr& GetRequirementItem(int index) const { return m_evaluations.at(index).m_item; }
    ItemPtr GetCurrentRequirementItem() const;
    void ChangeCurrentRequirement(int requirementIndex, bool evaluateActions);
    void ChangeCurrentRequirement(ItemSlot slot, bool evaluateActions);  // none, if that slot has none
    bool DoesRequirementExistForSlot(ItemSlot slot) const { return FindRequirement(slot) >= 0; }
    bool DoesItemPassSlotRequirement(const InventoryItem& item) const;
    static const ItemSlotCondition* GetLowestSlotCondition(ItemSlot slot);
    static ItemSubType GetMostSuitableSubTypeForSlot(ItemSlot slot);
    static ItemSubType GetBestCraftingOptionSubType(ItemSlot slot) { return GetMostSuitableSubTypeForSlot(slot); }
    int GetTargetGearScore(ItemSubType subType) const;  // for a craft; 0 unless its slot has a requirement
    const ItemPtr& GetLowestGearScoreEquippedItem() const { return m_lowestGearScoreEquippedItem; }

    // What to do about the current requirement; on the crafting screen, where to find better ingredients
    int GetNumActions() const { return static_cast<int>(m_suggestedActions.size()); }
    const WargearAdvisorAction& GetAction(int index) const { return m_suggestedActions.at(index); }
    bool WillAnUpgradeHelpUnblockThisMission(ItemSlot& slot) const;
    void DetermineBestUpgradeOption(ItemSlot slot);  // the cheapest that meets a condition
    void ClearBestUpgradeOption() { m_bestUpgrade = {}; }
    const ItemPtr& GetBestUpgradeOption() const { return m_bestUpgrade.item; }
    int GetCostOfUpgradingItemToMeetRequirements() const { return m_bestUpgrade.cost; }
    int GetNumUpgradesForItemToMeetRequirements() const { return m_bestUpgrade.numUpgrades; }
    int GetBestUpgradeOptionGearScore() const;

    // How the crafting screen should open
    void SetUpForQuest(ItemSubType subType);
    ItemSubType GetTemplateSubType() const { return m_templateSubType; }
    ItemSlot GetTemplateSlotFilter() const { return m_templateSlotFilter; }
    int GetPreSelectedPipelineIndex() const { return m_preSelectedPipelineIndex; }
    void SetPreSelectedPipelineIndex(int index) { m_preSelectedPipelineIndex = index; }
    void SetCraftingCostHighAdvised() { m_craftingCostHighAdvised = true; }
    static bool IsItPossibleToCraftItems();
    static bool AreThereSufficientItemsForCrafting(bool excludeEquippedItems);

    // Equipping, for the selected challenge, or for duels while the wargear screen is in that mode
    static bool CanAutoEquip(bool returnTrueIfNoConditions);
    static bool AutoEquip();  // true when nothing had to change
    static bool CanAutoEquipBetterItems();
    static bool CanAutoEquipBetterItems(const Conditions& conditions);
    static bool IsStrongerInStore(ItemSlot slot);  // something there has more gear score than what is worn
    static int CountSlotsWithStrongerItems();
    static ItemPtr GetBestEquippableItem(ItemSlot slot, const Conditions& conditions);  // even one that falls short
    static ItemPtr GetBestEquippableItemForCondition(ItemSlot slot, const Conditions& conditions);
    static ItemPtr GetBestEquippableItemThatMeetsRequirements(ItemSlot slot);
    static ItemPtr GetBestEquippableItem_Multiplayer(ItemSlot slot);

private:
    struct UpgradeOption {
        ItemPtr item{};
        int cost = 0;  // soft currency; the largest int when a search found nothing
        int numUpgrades = 0;
    };

    const ItemSlotCondition* GetCondition(ItemSubType subType) const;
    std::vector<ItemSlotCondition> GetConditions(ItemSlot slot) const;
    int FindRequirement(ItemSlot slot) const;
    const WargearAdvisorEvaluation* GetCurrentRequirement() const;
    void AssessAllItems();
    void UpdateEntryCheck();
    void RebuildRequirements();

    void EvaluateActions();
    void SuggestForRequirement();
    bool SuggestCollecting(ItemSlot slot);
    bool SuggestHurrying(ItemSlot slot);
    void SuggestForCrafting();
    bool SuggestNextChapter();

    bool m_active = false;
    bool m_conditionsExist = false;
    std::array<std::optional<ItemSlotCondition>, static_cast<size_t>(ItemSubType::Count)> m_subTypeConditions;
    std::vector<WargearAdvisorEvaluation> m_evaluations;
    int m_currentEvaluation = -1;
    bool m_playerCanEnterMission = false;
    ItemSlot m_slotWhichCanBeUpgradedToUnlockMission = ItemSlot::None;
    ItemPtr m_lowestGearScoreEquippedItem;
    std::vector<WargearAdvisorAction> m_suggestedActions;
    UpgradeOption m_bestUpgrade;

    ItemSubType m_templateSubType = ItemSubType::None;
    ItemSlot m_templateSlotFilter = ItemSlot::None;
    int m_preSelectedPipelineIndex = -1;
    bool m_craftingCostHighAdvised = false;
};
