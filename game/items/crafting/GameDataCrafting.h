#pragma once

#include <array>
#include <string>

#include "game/gamedata/hub/ISaveGameHandler.h"
#include "game/items/crafting/GameDataCraftingPipeline.h"

// The forge, where old items become a new one: the saved record of its pipelines. CraftingRecipe decides what a craft
// gives and costs. `i` is the index of a pipeline and `s` that of a slot; a search that finds no pipeline gives -1.
class GameDataCrafting final : public ISaveGameHandler {
public:
    static constexpr int NumPipelines = 5;
    static constexpr int kFewestIngredients = 2;

    GameDataCrafting();  // registers with the game data
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    // A craft's life
    void StartPipeline(int i, ItemPtr item, int hardCost, int secondsToCompletion);  // saves the game at once
    void UpdatePipelines();                                                          // each frame of the front end
    void EndPipelineNow(int i);
    ItemPtr ConvertCraftedItemToCrate(int i);  // into the inventory; null while it is not completed
    bool ConvertCraftedItemsToCrates();        // whether there were any
    // Both give back what was not melted.
    void ClearPipeline(int i);
    void ClearInactivePipelines();

    // Hurrying, in hard currency
    int GetHurryCost(int i) const { return GetPipeline(i).GetHurryCost(); }
    std::string GetHurryCostText(int i) const;
    bool IsCraftingTimeMoreThanHurryThreshold(int i) const {
        return GetPipeline(i).IsCraftingTimeMoreThanHurryThreshold();
    }
    float GetHardCostPerSecond(int i) const { return GetPipeline(i).GetHardCostPerSecond(); }

    // Choosing a pipeline
    GameDataCraftingPipeline& GetPipeline(int i) { return m_pipelines.at(i); }
    const GameDataCraftingPipeline& GetPipeline(int i) const { return m_pipelines.at(i); }
    int GetCurrentlySelectedPipelineIndex() const { return m_currentlySelectedPipeline; }
    void SetCurrentlySelectedPipeline(int i) { m_currentlySelectedPipeline = i; }  // negative: none
    GameDataCraftingPipeline* GetCurrentlySelectedPipeline();
    void UnlockPipeline(int i);
    void UnlockCurrentlySelectedPipeline();
    bool IsPipelineUnlocked(int i) const { return GetPipeline(i).IsUnlocked(); }
    int GetFirstFreePipeline() const;
    int GetFirstCompletedPipeline() const;
    int GetFirstLockedPipeline() const;
    // Sub-type None is any. The first gives the strongest item, the second the one that is cheapest to hurry.
    int FindPipelineWithCompletedItem(ItemSubType subType, int minimumGearScore) const;
    int FindInProgressPipelineWithItem(ItemSubType subType, int minimumGearScore) const;

    // How a pipeline stands
    const ItemPtr& GetPipelineItem(int i) const { return GetPipeline(i).GetCraftedItem(); }
    bool GetPipelineCompleted(int i) const { return GetPipeline(i).Completed(); }
    bool GetPipelineIsInProgress(int i) const { return GetPipeline(i).IsInProgress(); }
    int GetNumCompletedPipelines() const;
    int GetCompletedPipelinesTotal() const { return GetNumCompletedPipelines(); }
    ItemSubType GetTargetSubType(int i) const;  // None also when there is no such pipeline
    void SetTargetSubType(int i, ItemSubType subType) { GetPipeline(i).SetTargetSubType(subType); }
    TimeSpan GetPipelineTimeRemaining(int i) const { return GetPipeline(i).GetTimeRemaining(); }
    TimeSpan GetContinuousPipelineTimeRemaining(int i) const { return GetPipeline(i).GetContinuousTimeRemaining(); }
    int GetPipelineTimeRemainingInSeconds(int i) const { return GetPipeline(i).GetTimeRemainingInSeconds(); }
    float GetPipelineDuration(int i) const { return static_cast<float>(GetPipeline(i).GetDuration()); }
    float GetPipelineProgressFraction(int i, float durationOffset) const {
        return GetPipeline(i).GetProgressFraction(durationOffset);
    }

    // Ingredients
    GameDataCraftingSlot& GetSlot(int i, int s) { return GetPipeline(i).GetSlot(s); }
    const ItemPtr& GetSlotItem(int i, int s) const { return GetPipeline(i).GetSlotItem(s); }
    void SetSlotItem(int i, int s, ItemPtr item) { GetPipeline(i).SetSlotItem(s, std::move(item)); }
    // Before a craft starts. What the knight wore is worn again, unless something stronger is by then.
    void GiveBackSlotItem(int i, int s);
    ItemList GetSlotItems(int i) const;                // one for each slot, null for an empty one
    ItemList GetAllSlotItems() const;                  // of all pipelines, without nulls
    ItemList LeaveOutSlotItems(ItemList items) const;  // what lies in a crucible is as good as gone
    // Before a craft starts its ingredients can still be scrapped or worn, and are then none. Whether any was given up.
    bool GiveUpLostIngredients();
    ItemQuality GetSlotQuality(int i, int s) const { return GetPipeline(i).GetSlotQuality(s); }
    ItemSubType GetSlotSubType(int i, int s) const { return GetPipeline(i).GetSlotSubType(s); }
    bool IsSlotLocked(int i, int s) const { return GetPipeline(i).IsSlotLocked(s); }
    bool IsSlotAvailable(int i, int s) const { return GetPipeline(i).IsSlotAvailable(s); }
    bool IsSlotInProgress(int i, int s) const {
        return GetPipelineIsInProgress(i) && GetPipeline(i).DoesSlotContainItem(s);
    }
    int GetNumAvailableCraftingSlots(int i) const;
    int GetNumFilledCraftingSlots(int i) const;

    // The forge's tier, which rises with the chapters. It is as of the last SetUpCraftingLevel.
    void SetUpCraftingLevel();
    int GetCraftingLevel() const { return m_craftingLevel; }
    int GetFacilityLevelCap() const;  // the highest item level of that tier
    static bool DoesSlotUnlockAtLevel(int level);

private:
    std::array<GameDataCraftingPipeline, NumPipelines> m_pipelines;
    int m_currentlySelectedPipeline = 0;
    int m_craftingLevel = 0;
};
