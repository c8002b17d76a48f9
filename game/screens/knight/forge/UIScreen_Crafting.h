#pragma once

#include <memory>

#include "engine/core/PerRun.h"
#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class Crafting_LockedPipeline;
class Crafting_MessageArea;
class Crafting_PipelineSelectionArea;
class Crafting_SourceArea;
class Crafting_UnlockedPipeline;
class Crafting_UpgradesArea;
class DestroyItemChecker;
class DraggableInventoryItem;
class InventoryItemListEntry;
class TextLabel;
class UINavButton;
class ZRUIDialogDefinition;
class ZRUIScreenButton;
class QuestTypeCrafting;

enum class CraftingScreenMode { Normal, Crafting, Upgrading };
ENUM_NAMES(CraftingScreenMode, Normal, Crafting, Upgrading);

// The forge, where spare items become a new one, and ore makes an item stronger. The screen decides which of its panels
// are seen, and hears what the player does with the items in its list.
class UIScreen_Crafting final : public UIFrontEndScreen {
public:
    using Quest = std::shared_ptr<const QuestTypeCrafting>;

    static void Describe(Fields<UIScreen_Crafting>& f);
    static UIScreen_Crafting* GetInstance() { return s_instance; }  // while it is entered
    static bool IsInstanced() { return s_instance.Get() != nullptr; }

    // For whoever opens it, right before. The linked slot is the one whose gear falls short of a mission.
    static void SetEntryMode(CraftingScreenMode mode, ItemSlot hotlinkedSlot);
    static void SetDoingQuestCrafting(Quest quest) { Now().s_selectedCraftingQuest = std::move(quest); }
    static void RestartFlowOnReentry() { Now().s_restartFlowOnReentry = true; }
    static CraftingScreenMode GetMode() { return Now().s_mode; }  // never Normal
    static void SetMode(CraftingScreenMode mode) { Now().s_mode = mode; }
    static void ForgetSavedGame();  // another one is loaded: what the forge was opened for belongs to the old one

    void RefreshAll();
    void SkipCrafting(int pipelineIndex);
    void GoToPipeline(int pipelineIndex, ItemSubType subType);
    void GoToUpgrading(ItemSubType subType, int gearScore);  // both are for whoever will open it at an item
    void UpgradingChanged(bool selectDefaultItem);
    void ShowSlotUnlockDialog(int slotIndex);
    bool HasHotlinked() const { return Now().s_hotlinkedSlot != ItemSlot::None; }
    bool ItemHotlinkedAndMeetsRequirement(const ItemPtr& item) const;  // of the mission that it was opened for
    bool InventoryListContainsOneOrMoreItems() const;
    void AddSpecialItemForFirstVisit();

    // What the page's buttons are bound to.
    void ToggleMode();
    void GoBack();

    // What the list of items tells.
    void OnItemSelected(InventoryItemListEntry& entry);
    void OnItemDragStart(InventoryItemListEntry& entry);
    void OnItemDragEnd(InventoryItemListEntry& entry);
    void OnItemDroppedOnSlots(InventoryItemListEntry& entry);
    void OnItemScrapStart(InventoryItemListEntry& entry);
    void OnItemScrapped(InventoryItemListEntry& entry);

    void OnCreated() override;
    void Enter() override;
    void Exit() override;

private:
    // How it opens next. It lasts from one visit to the next.
    struct State {
        CraftingScreenMode s_entryMode = CraftingScreenMode::Normal;
        ItemSlot s_hotlinkedSlot = ItemSlot::None;
        CraftingScreenMode s_mode = CraftingScreenMode::Crafting;
        bool s_restartFlowOnReentry = false;
        Quest s_selectedCraftingQuest;
    };
    static State& Now() { return PerRun<State>(); }

    void SetUpEntry();
    void SelectPipelineForCrafting();
    void RefreshButtons();
    static bool CanLessonBeFinished();
    void ShowUpgrading();
    void ShowForging();
    void ShowPipeline(int pipelineIndex);
    void ShowMessage();
    void SelectBestUpgradeItem();
    void PutInCraftingSlot(const ItemPtr& item);
    void ScrapItem(InventoryItemListEntry& entry);

    static inline Ref<UIScreen_Crafting> s_instance;

    Ref<Crafting_MessageArea> m_messageArea;
    Ref<SceneObject> m_forgingRightPanel;
    Ref<SceneObject> m_pipesRoot, m_castRoot;
    Ref<Crafting_LockedPipeline> m_lockedPipeline;
    Ref<Crafting_UnlockedPipeline> m_unlockedPipeline;
    Ref<Crafting_PipelineSelectionArea> m_pipelineSelectionArea;
    Ref<Crafting_SourceArea> m_sourceItemsArea;
    Ref<Crafting_UpgradesArea> m_upgradesArea;
    Ref<SceneObject> m_upgradesRoot;
    Ref<ZRUIScreenButton> m_upgradesToggleButton, m_doneButton;
    Ref<UINavButton> m_supplyDropButton;
    Ref<TextLabel> m_upgradesToggleButtonText;
    Ref<TextLabel> m_titleText, m_subtitleText;
    Ref<ZRUIDialogDefinition> m_unlockSlotDialogDef, m_unlockVIPSlotDialogDef;
    Ref<DestroyItemChecker> m_destroyItemChecker;
    Ref<DraggableInventoryItem> m_draggableItem;
    Ref<SceneObject> m_itemDropArea, m_itemDropAreaTutorialObject;
    Ref<SceneObject> m_tutorialDragAnimation;
};
