#pragma once

#include <string_view>

#include "game/foundation/runtime/tweeners/ZRValueTweener.h"
#include "game/items/Forward.h"
#include "game/items/ItemEnums.h"
#include "game/screens/knight/wargear/IInventoryItemListParent.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class Crafting_ItemsToCollectNotification;
class Customise_NewItemsUnlocked;
class DestroyItemChecker;
class DraggableInventoryItem;
class InventoryItemList;
class ItemCompareLayout;
class OverviewPanel;
class ParticleEmitter;
class TextLabel;
class UINavButton;
class UIRect;
class WargearAdvisorHotlinks;
class WargearItemInfoPanel;
class WargearItemSlotButton;
class WargearRequirements;
class ZRUIDialogDefinition;
class ZRUIScreenButton;
enum class CraftingScreenMode;

// Where the player equips the knight. A slot shows its items beside the knight, to be compared with what is worn, put
// on, dragged onto the knight or scrapped. How it opens is set by UIActions::SetWargearScreenMode.
class UIScreen_Wargear final : public UIFrontEndScreen, public IInventoryItemListParent {
public:
    static constexpr std::string_view GEAR_ICON_CODE = "<sprite=8>";

    static void Describe(Fields<UIScreen_Wargear>& f);
    static UIScreen_Wargear* GetInstance() { return s_instance; }  // while its scene is loaded

    void OnSlotButtonPressed(ItemSlot slot);  // that of the selected slot leads back to the whole knight, None
    WargearItemSlotButton* GetSlotButton(ItemSlot slot) const;
    void Refresh();
    void GoToCrafting(CraftingScreenMode mode);

    // What the page's buttons are bound to.
    void OverviewButtonPressed() { OnSlotButtonPressed(ItemSlot::None); }
    void UI_EquipButtonPressed();
    void CloseComparisonPanel();
    void ReapplyLivery();
    void GoToCrafting(std::string_view modeName);
    void DeployButtonPressed();
    void AutoEquipButtonPressed();
    void BackButtonPressed();
    void CarapaceWeaponCallout_OnScreenEnter() { ShowCarapaceWeaponCalloutIfRequired(); }
    void CarapaceWeaponCallout_OnScreenExit() { HideCarapaceWeaponCallout(); }
    void CarapaceWeaponCallout_OnClickCWSlot() { HideCarapaceWeaponCallout(); }
    void LootButtonPressed() {}
    void CheatButtonPressed() {}

    void OnItemSelected(InventoryItemListEntry& entry) override;
    void OnItemDeselected(InventoryItemListEntry& entry) override;
    void OnItemScrapStart(InventoryItemListEntry& entry) override;
    void OnItemScrapped(InventoryItemListEntry& entry) override;
    void OnItemDragStart(InventoryItemListEntry& entry) override;
    void OnItemDragEnd(InventoryItemListEntry& entry) override;
    void OnItemDragEquipped(InventoryItemListEntry& entry) override;

    void OnLoaded() override { s_instance = this; }
    void OnCreated() override;
    void BeginEnter() override;
    void Enter() override;
    void Process(float fTimeStep) override;
    void Exit() override;

private:
    void SetUpButtonBar();
    bool IsBackAllowed() const;
    bool IsCraftingAllowed() const;
    void RefreshAutoEquipButton();
    void RefreshEnterMissionButton();
    void RefreshItemPanels();
    void RefreshButtonBar(bool deploymentBarOn);
    void RefreshTutorialObjects();
    void RefreshInventoryItemList();
    void ShowInventoryOf(ItemSlot slot);
    bool DoesForgeAdvisorReplaceList(const ItemList& items, const ItemPtr& equippedItem) const;
    void ShowForgeAdvisor(bool shown);
    void CountGearScore();
    void RefreshTotalGearScore();
    void PlaceSlidingPanels();
    void RefreshAdvisorHotlinks();
    void ShowOffNewlyEquippedSlots();

    void ChangeSelectedItem(ItemPtr item);
    void EquipItem(const ItemPtr& item, bool wasDragged);
    void ThrowSparksFrom(ItemSlot slot) const;
    void FinishEquipping();
    void ScrapItem(InventoryItemListEntry& entry);
    void EndScrapItem(InventoryItemListEntry& entry);
    void RetakeRequirement();

    static bool IsCarapaceWeaponCalloutRequired();
    void ShowCarapaceWeaponCalloutIfRequired();
    void HideCarapaceWeaponCallout();  // and remember that it has been seen

    static inline Ref<UIScreen_Wargear> s_instance;

    // The list and what stands in its place.
    Ref<InventoryItemList> m_inventoryItemList;
    Ref<SceneObject> m_inventoryListWindow;
    Ref<TextLabel> m_noOtherItemsMessage;
    Ref<WargearAdvisorHotlinks> m_advisorWindow;
    Ref<UIRect> m_inventoryPanel;  // slides in, and makes room for the next
    Ref<WargearRequirements> m_requirementsPanel;
    Ref<TextLabel> m_inventoryTitle;
    float m_inventoryStartX = 0;             // canvas units from its place, while no slot is selected
    float m_slotPanelMoveSpeed = 4;          // share of the way, per second
    float m_inventoryHeightChangeSpeed = 4;  // the same
    Ref<DraggableInventoryItem> m_draggableItem;
    Ref<SceneObject> m_itemDropArea;
    Ref<SceneObject> m_tutorialDropBoundary, m_tutorialFinger;

    // The comparison, moved by the ItemCompareLayout beside this.
    Ref<WargearItemInfoPanel> m_equippedItemInfo, m_comparingItemInfo;
    Ref<OverviewPanel> m_missionRequirements;  // beside the slots, on the way to a mission
    Ref<ZRUIScreenButton> m_comparisonCancelButton;
    Ref<ZRUIScreenButton> m_equipButton;

    // Around the knight.
    Ref<SceneObject> m_slotButtonHolder;  // each child may carry a WargearItemSlotButton
    Ref<ParticleEmitter> m_equipSparks;   // fly from the slot's button
    Ref<TextLabel> m_totalGearScoreText;
    Ref<SceneObject> m_carapaceWeaponCallout;
    Ref<SceneObject> m_repaintButton;
    Ref<SceneObject> m_deploymentBar;
    Ref<ZRUIScreenButton> m_enterMissionButton;
    Ref<TextLabel> m_enterMissionText;
    Ref<ZRUIScreenButton> m_backButton, m_customisationButton, m_craftingButton;
    Ref<UINavButton> m_autoEquipButton;
    Ref<Crafting_ItemsToCollectNotification> m_craftingNotification;
    Ref<Customise_NewItemsUnlocked> m_customisationNotification;

    Ref<DestroyItemChecker> m_destroyItemChecker;
    Ref<ZRUIDialogDefinition> m_warnLoadoutDialog, m_warnLoadoutAutoEquipDialog, m_warnLoadoutManualEquipDialog;
    Ref<ZRUIDialogDefinition> m_alreadyEquippedDialog;

    Ref<ItemCompareLayout> m_compareLayout;
    float m_inventoryFullHeight = 0;

    // Of one visit.
    struct Visit {
        ItemSlot selectedSlot = ItemSlot::None;
        ItemSlot listedSlot = ItemSlot::None;  // the last whose items were listed
        ItemPtr selectedItem;
        bool inventoryShownOrShowing = false;
        bool steersToList = false;  // once it has arrived
        int longestSlotList = 0;
        float shownGearScore = 0;
        ZRValueTweener slotPanel{0, false, false};        // 0 the whole knight, 1 a slot
        ZRValueTweener inventoryHeight{0, false, false};  // 1 while the requirements are shown
    };
    Visit m_visit;
    bool m_autoEquipHighlighted = false;
    bool m_carapaceWeaponCalloutShownJustNow = false;
};
