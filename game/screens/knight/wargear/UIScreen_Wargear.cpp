/*
 * Drives the screen on which a player picks a slot of the knight, looks through the stored items
 * for it, compares, wears or scraps one, and goes on to the mission, the campaign map or the
 * forge. Presses and list events write to m_visit, the state of one stay, and then call Refresh or
 * RefreshItemPanels, which work out from it what is shown. Process runs between those events to
 * slide the panels, count the gear score and follow the forge timers. Enter has to reset m_visit
 * before the first Refresh, and Exit gives back what Enter took. The same code serves deploying,
 * multiplayer and the plain visit, and it works without an advisor.
 */
#include "game/screens/knight/wargear/UIScreen_Wargear.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/canvas/UIRect.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/input/Selection.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataWargear.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/guidance/Intervention.h"
#include "game/liveops/guidance/InterventionData.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/online/facade/BackEnd.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/input/Haptics.h"
#include "game/screens/knight/customisation/CustomisationWidgets.h"
#include "game/screens/knight/forge/Crafting_ItemsToCollectNotification.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"
#include "game/screens/knight/status/OverviewPanel.h"
#include "game/screens/knight/wargear/DestroyItemChecker.h"
#include "game/screens/knight/wargear/DraggableInventoryItem.h"
#include "game/screens/knight/wargear/InventoryItemList.h"
#include "game/screens/knight/wargear/ItemCompareLayout.h"
#include "game/screens/knight/wargear/WargearAdvisorHotlinks.h"
#include "game/screens/knight/wargear/WargearItemInfoPanel.h"
#include "game/screens/knight/wargear/WargearItemSlotButton.h"
#include "game/screens/knight/wargear/WargearRequirements.h"
#include "game/services/analytics/Analytics.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/widgets/UICurrencySpew.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace {

// Appended to a name from the table of cameras, so that Wargear_Helm becomes
// Wargear_Helm_Multiplayer.
constexpr std::string_view kMultiplayerView = "_Multiplayer";
constexpr std::string_view kShieldLessonLevel = "RS02";  // asks for a better shield than the first
constexpr std::string_view kForgingLessonLevel = "RS03";
constexpr float kRequirementsOverlap = 20;  // canvas units that the requirements lie over the list
constexpr int kScrapIcons = 15;

// By slot, the whole knight first.
constexpr std::array<std::string_view, kNumItemSlots> s_slotCameras = {
    "FEScreen_Wargear", "Wargear_Helm",           "Wargear_Carapace",   "Wargear_Pauldrons",
    "Wargear_Chest",    "Wargear_Legs",           "Wargear_Shield",     "Wargear_Gun",
    "Wargear_Cannon",   "Wargear_CarapaceWeapon", "Wargear_MeleeWeapon"};
// Metres to the side on a 4:3 screen, where the list takes more of the width.
constexpr std::array<float, kNumItemSlots> s_aspectRatioOffsets = {0, 1, 1, 1.5f, 1.3f, 2.1f, 1.5f, 1, 3.1f, 2, 3};

GameData& Data() { return GameData::GetInstance(); }
// Read from UIActions at each call and not kept. When this and IsMultiplayer are both false, the
// visit is the plain one that RefreshButtonBar calls normal.
bool IsDeploying() { return UIActions::GetWargearScreenMode() == WargearScreenMode::Deploy; }
bool IsMultiplayer() { return UIActions::GetWargearScreenMode() == WargearScreenMode::Multiplayer; }

// None away from the hangar, as when the screen is looked at by itself.
WargearAdvisor* Advisor() { return FrontEnd::GetInstance() ? &FrontEnd::GetInstance()->GetWargearAdvisor() : nullptr; }

// Without an advisor the answer is no, so a screen looked at by itself does not offer the mission
// as ready.
bool CanEnterMission() { return Advisor() && Advisor()->CanPlayerEnterMission(); }

// An empty text stands for no selected level. IsCraftingAllowed counts on that and lets it pass,
// while IsBackAllowed compares with a lesson level that an empty text cannot match.
std::string SelectedLevelId() {
    const GameDataLevel* level = Data().GetLevel(UIActions_Missions::GetSelectedMissionIndex());
    return level ? level->GetID() : "";
}

bool HasBetterShield() {
    const ItemList shields = Data().GetInventory().GetItemListForSlot(ItemSlot::Shield, false, false);
    return std::ranges::any_of(shields, [](const ItemPtr& item) { return item->GetSatisfiesMissionEntryConditions(); });
}

// Takes the first worn item that fails the mission's conditions and has no stored item to take its
// place. With a weak helm that can be replaced and weak legs that cannot, the answer is the legs.
// None means that each failing item has a replacement.
ItemSlot SlotThatBarsEntry() {
    for (const ItemPtr& item : Data().GetInventory().GetEquippedItems())
        if (!item->GetSatisfiesMissionEntryConditions() &&
            !WargearAdvisor::GetBestEquippableItemThatMeetsRequirements(item->GetSlot()))
            return item->GetSlot();
    return ItemSlot::None;
}

// Worn and stored items count alike. With 4 helms and 9 shields the result is 9, and with no items
// it is 0. The slot's value is the index, so it has to stay below kNumItemSlots.
int LongestSlotList() {
    std::array<int, kNumItemSlots> counts{};
    for (const ItemPtr& item : Data().GetInventory().GetAllItems()) ++counts[static_cast<size_t>(item->GetSlot())];
    return std::ranges::max(counts);
}

void RefreshPlayersKnight() { WargearManagers::Get(KnightInstance::Player).RefreshKnight(); }

void Ask(ZRUIDialogDefinition* dialog) {
    ZRUIDialogManager::QueueDialog(dialog, ZRUIDialogManager::BackgroundMode::Blur, 0);
}

}  // namespace

// What is marked Required is used further down without a null test. The sparks and the two
// notifications are optional, and the code that uses them tests them first.
void UIScreen_Wargear::Describe(Fields<UIScreen_Wargear>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_inventoryItemList).Required();
    FIELD(m_inventoryListWindow).Required();
    FIELD(m_noOtherItemsMessage).Required();
    FIELD(m_advisorWindow).Required();
    FIELD(m_inventoryPanel).Required();
    FIELD(m_requirementsPanel).Required();
    FIELD(m_inventoryTitle).Required();
    FIELD(m_inventoryStartX);
    FIELD(m_slotPanelMoveSpeed);
    FIELD(m_inventoryHeightChangeSpeed);
    FIELD(m_draggableItem).Required();
    FIELD(m_itemDropArea).Required();
    FIELD(m_tutorialDropBoundary).Required();
    FIELD(m_tutorialFinger).Required();
    FIELD(m_equippedItemInfo).Required();
    FIELD(m_missionRequirements).Required();
    FIELD(m_comparingItemInfo).Required();
    FIELD(m_comparisonCancelButton).Required();
    FIELD(m_equipButton).Required();
    FIELD(m_slotButtonHolder).Required();
    FIELD(m_equipSparks);
    FIELD(m_totalGearScoreText).Required();
    FIELD(m_carapaceWeaponCallout).Required();
    FIELD(m_repaintButton).Required();
    FIELD(m_deploymentBar).Required();
    FIELD(m_enterMissionButton).Required();
    FIELD(m_enterMissionText).Required();
    FIELD(m_backButton).Required();
    FIELD(m_customisationButton).Required();
    FIELD(m_craftingButton).Required();
    FIELD(m_autoEquipButton).Required();
    FIELD(m_craftingNotification);
    FIELD(m_customisationNotification);
    FIELD(m_destroyItemChecker).Required();
    FIELD(m_warnLoadoutDialog);
    FIELD(m_warnLoadoutAutoEquipDialog);
    FIELD(m_warnLoadoutManualEquipDialog);
    FIELD(m_alreadyEquippedDialog);
    OPERATION(Refresh);
    OPERATION(OverviewButtonPressed);
    OPERATION(UI_EquipButtonPressed);
    OPERATION(CloseComparisonPanel);
    OPERATION(ReapplyLivery);
    // GoToCrafting has two overloads, so the one that takes a text is picked out here by its
    // argument type.
    f.Operation<std::string_view>("GoToCrafting", &UIScreen_Wargear::GoToCrafting);
    OPERATION(DeployButtonPressed);
    OPERATION(AutoEquipButtonPressed);
    OPERATION(BackButtonPressed);
    OPERATION(CarapaceWeaponCallout_OnScreenEnter);
    OPERATION(CarapaceWeaponCallout_OnScreenExit);
    OPERATION(CarapaceWeaponCallout_OnClickCWSlot);
    OPERATION(LootButtonPressed);
    OPERATION(CheatButtonPressed);
}

// ---- Coming and going

void UIScreen_Wargear::OnCreated() {
    m_compareLayout = Object().Get<ItemCompareLayout>();
    // Measured once, before PlaceSlidingPanels starts to shorten the panel. Measured later, a
    // shortened height could pass for the full one, and the list would stay too small.
    m_inventoryFullHeight = m_inventoryPanel->Height();
    // From here on the list reports taps, drags and scrapping to the OnItem methods of this
    // screen.
    m_inventoryItemList->SetReceiver(this);
    SceneUtil::SetActive(m_advisorWindow, false);
}

void UIScreen_Wargear::BeginEnter() {
    OverrideSceneCamera(std::string(s_slotCameras[0]).append(IsMultiplayer() ? kMultiplayerView : ""));
    // Those views are of the knight as it stands beside a rival, and a look at the shop puts it back.
    if (FrontEnd* frontEnd = FrontEnd::GetInstance(); frontEnd && IsMultiplayer())
        frontEnd->SetupKnight(FEKnightLocation::Multiplayer, nullptr, false);
    UIFrontEndScreen::BeginEnter();
}

// The order matters. Pools come before Refresh fills the list, the new m_visit before its sliders
// are set, the tutorial flags before the button bar reads them, and Refresh before
// PlaceSlidingPanels, because Refresh decides which way the requirements move.
void UIScreen_Wargear::Enter() {
    m_inventoryItemList->CreateObjectPools();
    if (FrontEnd* frontEnd = FrontEnd::GetInstance(); frontEnd && IsMultiplayer())
        frontEnd->DisableAllNPCKnightObjects();
    if (IsDeploying() && Advisor()) Advisor()->Activate();
    WargearTutorialsChecker::UpdateTutorialFlags();

    Intervention::ForgetWargearSelection();
    m_itemDropArea->SetActive(false);
    SceneUtil::SetActive(m_draggableItem, false);  // of a drag that the last visit did not see to its end
    // Drops the slot, the item and the list of the last stay. The lines that write to m_visit have
    // to follow, or this would wipe what they set.
    m_visit = {};
    m_visit.slotPanel = {m_slotPanelMoveSpeed, false, false};
    m_visit.inventoryHeight = {m_inventoryHeightChangeSpeed, false, false};

    if (IsDeploying() && Advisor()) Advisor()->Refresh(true);  // the lesson's way back depends on the shields
    SetUpButtonBar();
    m_inventoryItemList->EnableDragAndDrop(true);
    m_inventoryListWindow->SetActive(false);
    m_inventoryItemList->SetMode(IsDeploying() ? InventoryItemListMode::WargearWithRequirements
                                               : InventoryItemListMode::WargearNoRequirements);
    // Counted once a visit, as the upper limit for the rows that Process has made ahead.
    m_visit.longestSlotList = LongestSlotList();
    // The stats are worked out anew before the score is read. The shown score starts at the true
    // one, so that nothing counts up on arrival.
    Data().GetPlayerData().RecalcStats();
    m_visit.shownGearScore = static_cast<float>(Data().GetPlayerData().GetGearScore());
    Refresh();
    // Done at once and not left to the first Process, so that no frame shows the panels where the
    // last visit left them.
    PlaceSlidingPanels();
    ShowCarapaceWeaponCalloutIfRequired();
    // The warning of a full armoury may come after the page that caused it.
    UIActions::SetScrapWorstItemsCallback([screen = Ref(this)](bool) {
        // The callback can outlive the screen, and the reference is then empty.
        if (!screen) return;
        // The selected item may be among those scrapped, so it is let go before Refresh could
        // compare with it.
        screen->ChangeSelectedItem(nullptr);
        screen->Refresh();
    });
}

void UIScreen_Wargear::Exit() {
    // An empty callback replaces the one from Enter, so that later scrapping no longer reaches a
    // screen that has been left.
    UIActions::SetScrapWorstItemsCallback({});
    m_inventoryItemList->DestroyObjectPools();
    // Leaving counts as having seen the pointer, if it was shown.
    HideCarapaceWeaponCallout();
    if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->TriggerKnightProfileSend();
}

// While the supply drop lesson runs, the way back and the forge are open and the other three
// buttons are locked. It relies on flags that UpdateTutorialFlags has brought up to date, so
// callers run that first.
void UIScreen_Wargear::SetUpButtonBar() {
    const bool learnsSupplyDrops = WargearTutorialsChecker::IsSupplyDropTutorialActive();
    m_backButton->SetInteractable(learnsSupplyDrops || IsBackAllowed());
    m_customisationButton->SetInteractable(Data().IsFeatureUnlocked(FeatureAccess::Customisation) &&
                                           !learnsSupplyDrops);
    // The lesson opens the forge even where IsCraftingAllowed would refuse it.
    m_craftingButton->SetInteractable(learnsSupplyDrops || IsCraftingAllowed());
    m_enterMissionButton->SetInteractable(!learnsSupplyDrops);
    m_autoEquipButton->SetInteractable(!learnsSupplyDrops);
}

// The first lesson holds the player here until the better shield is worn, so there has to be one.
bool UIScreen_Wargear::IsBackAllowed() const {
    const bool learnsToEquip = IsDeploying() && !WargearTutorialsChecker::IsWargearDragEquipTutorialComplete();
    // Back is locked when all of this holds: the player is deploying, has not finished the drag
    // lesson, has the shield level selected, cannot enter it yet and owns a shield that would do.
    // If one part fails, the way is free; a player without such a shield, for example, could not
    // finish the lesson and may leave.
    return !learnsToEquip || SelectedLevelId() != kShieldLessonLevel || CanEnterMission() || !HasBetterShield();
}

bool UIScreen_Wargear::IsCraftingAllowed() const {
    if (!Data().IsFeatureUnlocked(FeatureAccess::Crafting)) return false;
    // After the lesson the forge is open in each mode. Before it, the player has to be deploying
    // with no level selected or with the forging level; with RS02 selected the button stays
    // locked.
    if (WargearTutorialsChecker::IsCraftingTutorialComplete()) return true;
    const std::string level = SelectedLevelId();
    return IsDeploying() && (level.empty() || level == kForgingLessonLevel);
}

// ---- What is shown

void UIScreen_Wargear::Refresh() {
    // The advisor and the auto-equip button come first, since the mission button and the slot
    // buttons below read m_autoEquipHighlighted.
    if (IsDeploying()) {
        if (Advisor()) Advisor()->Refresh(true);
        RefreshAutoEquipButton();
    } else {
        // Cleared so that a highlight from an earlier deployment does not carry over to the slot
        // buttons in another mode.
        m_autoEquipHighlighted = false;
    }
    SceneUtil::SetActive(m_customisationButton, !IsMultiplayer());
    RefreshEnterMissionButton();
    RefreshItemPanels();
    for (SceneObject* child : m_slotButtonHolder->Children())
        if (auto* button = child->Get<WargearItemSlotButton>())
            button->Refresh(m_visit.selectedSlot, !IsDeploying(), m_autoEquipHighlighted);
    RefreshInventoryItemList();
    RefreshTotalGearScore();
}

void UIScreen_Wargear::RefreshAutoEquipButton() {
    // Before the crafting lesson is done, the button works just when the stored items can meet the
    // mission. Afterwards it works even if they cannot, and AutoEquipButtonPressed then tells the
    // player how things stand.
    const bool interactable =
        Data().IsFeatureUnlocked(FeatureAccess::OtherWargearButtons) &&
        (WargearTutorialsChecker::IsCraftingTutorialComplete() || WargearAdvisor::CanAutoEquip(true)) &&
        !WargearTutorialsChecker::IsSupplyDropTutorialActive();
    m_autoEquipButton->SetInteractable(interactable);
    if (!interactable) return;
    m_autoEquipHighlighted = WargearAdvisor::CanAutoEquipBetterItems();
    m_autoEquipButton->SetHighlighted(m_autoEquipHighlighted);
}

void UIScreen_Wargear::RefreshEnterMissionButton() {
    auto* look = m_enterMissionButton->As<UINavButton>();
    if (!look) return;
    const bool ready =
        IsDeploying() && CanEnterMission() && Data().GetPlayerData().IsStructuralIntegrityAboveMinimumAllowed();
    // A deploying player who is not ready gets the half-enabled look. DeployButtonPressed still
    // deals with that case and picks the dialog that fits.
    look->SetSemiInteractible(IsDeploying() && !ready);
    // Wearing better items comes before leaving, so the mission button gives up its highlight
    // while auto-equip has one.
    look->SetHighlighted(ready && !m_autoEquipHighlighted);
}

// Three states are told apart: no slot, which leaves room for the mission's requirements; a slot
// alone, which shows the worn item under the slot's name; and a slot with a selected item, which
// sets the two side by side.
void UIScreen_Wargear::RefreshItemPanels() {
    const ItemSlot slot = m_visit.selectedSlot;
    const bool isSlotSelected = slot != ItemSlot::None;
    const bool learnsToCompare = WargearTutorialsChecker::IsDetailEquipTutorialActive();
    // Without DetailedEquip a tapped item stays selected, but the panels look as if it were not.
    const bool compares =
        isSlotSelected && m_visit.selectedItem && Data().IsFeatureUnlocked(FeatureAccess::DetailedEquip);

    SceneUtil::SetActive(m_equippedItemInfo, isSlotSelected);
    SceneUtil::SetActive(m_missionRequirements,
                         IsDeploying() && !isSlotSelected && OverviewPanel::MissionAsksForGear());
    m_missionRequirements->Refresh();
    SceneUtil::SetActive(m_comparisonCancelButton, compares);
    if (isSlotSelected) m_comparisonCancelButton->SetInteractable(!learnsToCompare);
    // Dragging is off while two items are compared. In the lesson on comparing it is also off as
    // soon as a slot is chosen, so that tapping is the way left to equip.
    m_inventoryItemList->EnableDragAndDrop(!compares && (!isSlotSelected || !learnsToCompare));

    const ItemPtr equippedItem = isSlotSelected ? Data().GetInventory().GetEquippedItem(slot) : nullptr;
    if (compares) {
        m_equippedItemInfo->ShowItem(equippedItem, WargearItemInfoPanel::TitleModes::Equipped);
        m_comparingItemInfo->ShowItem(m_visit.selectedItem, WargearItemInfoPanel::TitleModes::Selected);
        // The comparison opens from the row last tapped and, below, closes towards the same place.
        m_compareLayout->RevealComparison(m_inventoryItemList->LastSelectedWorldPos());
    } else {
        if (isSlotSelected) {
            m_equippedItemInfo->ShowItem(equippedItem, WargearItemInfoPanel::TitleModes::SlotName);
            m_compareLayout->RepositionEquippedStatPanel();
        }
        m_compareLayout->HideComparison(m_inventoryItemList->LastSelectedWorldPos());
    }
    // The deployment bar makes way for the comparison.
    RefreshButtonBar(!compares);
}

void UIScreen_Wargear::RefreshButtonBar(bool deploymentBarOn) {
    // One button serves two ends: on a plain visit it reads as the way to the campaign, when
    // deploying as the way into the mission, and in a match it is hidden. Auto-equip is hidden on
    // the plain visit alone.
    const bool normal = !IsDeploying() && !IsMultiplayer();
    SceneUtil::SetActive(m_autoEquipButton, !normal);
    m_enterMissionText->SetText(GameText::Get(normal ? "STR_CAMPAIGN" : "STR_DEPLOY"));
    SceneUtil::SetActive(m_enterMissionButton, !IsMultiplayer());
    m_deploymentBar->SetActive(deploymentBarOn);
    RefreshTutorialObjects();
}

void UIScreen_Wargear::RefreshTutorialObjects() {
    const ItemPtr shield = Data().GetInventory().GetEquippedItem(ItemSlot::Shield);
    // The finger asks the player to drag a shield, so it needs an open shield list, nothing
    // selected, an unfinished lesson, a worn shield that falls short and a stronger one in store.
    // The shield is tested for null before its conditions are read.
    const bool shown =
        m_visit.selectedSlot == ItemSlot::Shield && !m_visit.selectedItem && m_visit.inventoryShownOrShowing &&
        !WargearTutorialsChecker::IsWargearDragEquipTutorialComplete() && shield &&
        !shield->GetSatisfiesMissionEntryConditions() && WargearAdvisor::IsStrongerInStore(ItemSlot::Shield);
    m_tutorialDropBoundary->SetActive(shown);
    m_tutorialFinger->SetActive(shown);
}

void UIScreen_Wargear::RefreshInventoryItemList() {
    m_repaintButton->SetActive(false);
    if (m_visit.selectedSlot != ItemSlot::None) return ShowInventoryOf(m_visit.selectedSlot);
    m_inventoryListWindow->SetActive(false);
    SceneUtil::SetActive(m_noOtherItemsMessage, false);
    SceneUtil::SetActive(m_advisorWindow, false);
    m_inventoryItemList->ClearItemList();
    // Lets the requirements fold up over the next frames, while the list is emptied at once.
    m_visit.inventoryHeight.Backward();
    m_inventoryTitle->SetText(GameText::Get("STR_INVENTORY"));
}

void UIScreen_Wargear::ShowInventoryOf(ItemSlot slot) {
    ItemList items = Data().GetInventory().GetItemListForSlot(slot, true, true);
    // The worn item is looked up in the list itself, so the list has to be fetched with it.
    // PopulateItemList leaves it out again further down.
    const auto worn = std::ranges::find_if(items, [](const ItemPtr& item) { return item->IsEquipped(); });
    const ItemPtr equippedItem = worn == items.end() ? nullptr : *worn;
    const bool advises = DoesForgeAdvisorReplaceList(items, equippedItem);

    // One item in the list, and that one worn, means there is nothing to change to. With one more
    // in store the size is 2 and the rows are shown instead.
    SceneUtil::SetActive(m_noOtherItemsMessage, equippedItem && items.size() == 1 && !advises);
    const bool fallsShort = IsDeploying() && equippedItem && !equippedItem->GetSatisfiesMissionEntryConditions();
    // The requirements are filled just when the worn item falls short, and they unfold if their
    // Refresh reports something to show.
    if (fallsShort && m_requirementsPanel->Refresh(equippedItem))
        m_visit.inventoryHeight.Forward();
    else
        m_visit.inventoryHeight.Backward();

    ShowForgeAdvisor(advises);
    // The exchange stores the new slot and hands back the old one. Shield after shield keeps the
    // place in the list, as after scrapping a row; helm after shield does not. It runs even when
    // the advisor takes over, so that the stored slot stays true.
    const bool keepsPlace = std::exchange(m_visit.listedSlot, slot) == slot;
    if (advises)
        m_inventoryItemList->ClearItemList();
    else
        m_inventoryItemList->PopulateItemList(items, /*removeEquipped*/ true, keepsPlace);
}

bool UIScreen_Wargear::DoesForgeAdvisorReplaceList(const ItemList& items, const ItemPtr& equippedItem) const {
    const auto satisfies = [](const ItemPtr& item) { return item->GetSatisfiesMissionEntryConditions(); };
    const bool hasAdvice = Advisor() && Advisor()->GetNumActions() > 0;  // none on a kind that the mission doesn't take
    // The advisor takes the place of the list when no item of the slot would satisfy the mission.
    // The worn item is among those tested, so one good item, worn or stored, keeps the list.
    return IsDeploying() && WargearTutorialsChecker::IsCraftingTutorialComplete() && equippedItem && hasAdvice &&
           std::ranges::none_of(items, satisfies);
}

void UIScreen_Wargear::ShowForgeAdvisor(bool shown) {
    // The list window and the advisor's window share the place, so one goes off as the other comes
    // on.
    m_inventoryListWindow->SetActive(!shown);
    SceneUtil::SetActive(m_advisorWindow, shown);
    if (shown) m_advisorWindow->Refresh();
    m_inventoryTitle->SetText(GameText::Get(shown ? "STR_FORGE_ADVISOR" : "STR_INVENTORY"));
}

// It counts towards what the player's knight has now.
void UIScreen_Wargear::CountGearScore() {
    constexpr float kPace = 6;  // share of the way, per second
    const auto score = static_cast<float>(Data().GetPlayerData().GetGearScore());
    if (m_visit.shownGearScore == score) return;
    // At 60 frames a second the share is 0.1: from 100 towards 160 the first step is 6, the next
    // 5.4. The clamp keeps a long frame from going past the goal.
    const float step = (score - m_visit.shownGearScore) * Math::Clamp01(Time::Delta() * kPace);
    // As the gap closes the steps shrink, so they are held to at least 0.2 in the direction of the
    // goal. A gap of 1.5 would give 0.15 and gets 0.2.
    m_visit.shownGearScore += std::abs(step) < 0.2f ? std::copysign(0.2f, score - m_visit.shownGearScore) : step;
    // The last half point is taken in one go. That makes the two values equal, which the test at
    // the top needs in order to stop the counting and the rewriting of the text.
    if (std::abs(score - m_visit.shownGearScore) < 0.5f) m_visit.shownGearScore = score;
    RefreshTotalGearScore();
}

void UIScreen_Wargear::RefreshTotalGearScore() {
    const int size = static_cast<int>(m_totalGearScoreText->FontSize());
    // The cast cuts the fraction off: a font size of 30 gives 37, not 37.5.
    const int numberSize = static_cast<int>(size * 1.25f);
    m_totalGearScoreText->SetText(
        fmt::format("<size={}>{}", size,
                    GameText::Format("STR_TOTAL_GEAR_SCORE_X", fmt::format("<size={}>{}", numberSize, GEAR_ICON_CODE),
                                     Math::RoundToInt(m_visit.shownGearScore))));
}

// Only what has moved is written: each time, the canvas places all rows of the list anew.
void UIScreen_Wargear::PlaceSlidingPanels() {
    m_visit.slotPanel.Update(false);
    // While sliding out, the panel stays active until the slider is back at 0; otherwise it would
    // vanish at the press.
    SceneUtil::SetActive(m_inventoryPanel, m_visit.inventoryShownOrShowing || m_visit.slotPanel.GetValue() > 0);
    SceneObject& panel = m_inventoryPanel->Object();
    Vec3 place = panel.LocalPosition();
    // The value runs from 0 to 1 and moves the panel from m_inventoryStartX to 0, slowly at both
    // ends.
    const float x = Math::SmoothStep(m_inventoryStartX, 0, m_visit.slotPanel.GetValue());
    if (std::exchange(place.x, x) != x) panel.SetLocalPosition(place);
    // The exchange runs only after the panel is fully open, because the test before it fails until
    // then. The wish to steer into the list thus outlasts the slide and is used up once.
    if (m_visit.slotPanel.GetValue() >= 1 && std::exchange(m_visit.steersToList, false)) {
        if (m_advisorWindow->Object().IsActive())
            m_advisorWindow->SteerToFirstRow();
        else
            m_inventoryItemList->SteerToFirstRow();
    }

    // Taken before the slider is moved on below, so that the scale and the height of this frame
    // fit together.
    const float opened = m_visit.inventoryHeight.GetValue();
    SceneObject& requirements = m_requirementsPanel->Object();
    requirements.SetActive(opened > 0);
    if (requirements.LocalScale().y != opened) requirements.SetLocalScale({1, opened, 1});
    m_visit.inventoryHeight.Update(false);
    const float room = UIRect::Of(requirements).Height() - kRequirementsOverlap;
    // The list gives up what the requirements take. With a full height of 600 and requirements 120
    // high, the room is 100: half open leaves 550, fully open 500.
    const float height = m_inventoryFullHeight - opened * room;
    if (m_inventoryPanel->Height() != height) m_inventoryPanel->SetSize(Axis::Vertical, height);
}

// Takes up changes that come without a press, such as a finished forge item or a changed score.
void UIScreen_Wargear::Process(float fTimeStep) {
    UIFrontEndScreen::Process(fTimeStep);
    PlaceSlidingPanels();
    RefreshEnterMissionButton();
    RefreshAdvisorHotlinks();
    CountGearScore();
    if (m_craftingNotification) m_craftingNotification->Refresh();
    if (m_customisationNotification) m_customisationNotification->Refresh();
    ShowOffNewlyEquippedSlots();
    // Sized for the longest list, so that it covers whichever slot is opened next.
    m_inventoryItemList->MakeRowsAhead(m_visit.longestSlotList);
}

// The countdown of an item that is being forged, until it is done.
void UIScreen_Wargear::RefreshAdvisorHotlinks() {
    WargearAdvisor* advisor = Advisor();
    if (!advisor || !m_advisorWindow->Object().IsActiveInHierarchy()) return;
    for (int i = 0; i < advisor->GetNumActions(); ++i) {
        const WargearAdvisorAction& action = advisor->GetAction(i);
        // A negative index names no pipeline, and asking for its state would make no sense.
        if (action.m_actionType != WargearAdvisorActionType::HurryPipeline || action.m_pipelineOrMissionIndex < 0)
            continue;
        // The first action with a running pipeline settles the matter, and a new timer text is
        // enough for it.
        if (!Data().GetCraftingData().GetPipelineCompleted(action.m_pipelineOrMissionIndex))
            return m_advisorWindow->RefreshHurryTimerOnly();
        // The item is done, so the advice itself changes. The method returns right after, because
        // the refresh may replace the actions that the loop walks through.
        advisor->Refresh(true);
        return m_advisorWindow->Refresh();
    }
}

void UIScreen_Wargear::ShowOffNewlyEquippedSlots() {
    Inventory& inventory = Data().GetInventory();
    // A reference to the inventory's own list, which is why the marks are cleared last, after the
    // slots have been used.
    const std::vector<ItemSlot>& slots = inventory.GetSlotsMarkedAsNewlyEquipped();
    // Until the screen is active the marks stay where they are, so that the pulse is not spent
    // during the change of screens. The test for empty also guards the random index below.
    if (GetState() != ZRUIScreenState::Active || slots.empty()) return;
    WargearManager& knight = WargearManagers::Get(KnightInstance::Player);
    for (const ItemSlot slot : slots) knight.PulseSlot(slot);
    // The slots pulse together, but one of them, drawn at random, supplies the movement.
    knight.PlayEquippedAnim(slots[SharedRandom::Range(0, static_cast<int>(slots.size()))]);
    inventory.ClearSlotsMarkedAsNewlyEquipped();
}

// ---- Choosing a slot and an item

WargearItemSlotButton* UIScreen_Wargear::GetSlotButton(ItemSlot slot) const {
    for (const SceneObject* child : m_slotButtonHolder->Children())
        if (auto* button = child->Get<WargearItemSlotButton>(); button && button->GetSlotType() == slot) return button;
    return nullptr;
}

void UIScreen_Wargear::OnSlotButtonPressed(ItemSlot slot) {
    // A second press on the chosen slot closes it.
    if (slot == m_visit.selectedSlot) slot = ItemSlot::None;
    // Reached when None is asked for and nothing was open, as AutoEquipButtonPressed may do.
    // Nothing is refreshed in that case.
    if (slot == m_visit.selectedSlot) return;

    m_visit.selectedSlot = slot;
    m_visit.selectedItem = nullptr;
    m_visit.inventoryShownOrShowing = slot != ItemSlot::None;
    // Set for those who steer by pad or keys. PlaceSlidingPanels acts on it when the panel has
    // arrived.
    m_visit.steersToList = m_visit.inventoryShownOrShowing && Selection::IsMarked();
    if (m_visit.inventoryShownOrShowing)
        m_visit.slotPanel.Forward();
    else
        m_visit.slotPanel.Backward();
    if (m_visit.inventoryShownOrShowing) SceneUtil::SetActive(m_inventoryPanel, true);  // a list is filled in sight

    // The slot's value picks from both tables, so their order has to follow ItemSlot, and a new
    // slot needs an entry in each. An offset of 2.1 with an aspect modifier of 0.5 moves the
    // camera 1.05 metres.
    const auto index = static_cast<size_t>(slot);
    if (FrontEnd* frontEnd = FrontEnd::GetInstance())
        frontEnd->ChangeCameraWithOffset(
            std::string(s_slotCameras[index]).append(IsMultiplayer() ? kMultiplayerView : ""),
            {s_aspectRatioOffsets[index] * FrontEnd::GetAspectModifier(), 0, 0}, false);
    // Comes before Refresh, while the list still holds the rows of the slot being left.
    m_inventoryItemList->ClearNewFlags();
    // Also before Refresh, since the number of the advisor's actions decides there whether its
    // window replaces the list.
    if (Advisor()) Advisor()->ChangeCurrentRequirement(slot, true);
    Refresh();
    Intervention::SetWargearSlotSelected(slot);
    RefreshTutorialObjects();
    // Opening the slot is what the pointer asked for, so it is hidden and noted as seen.
    if (slot == ItemSlot::Weapon_Carapace) HideCarapaceWeaponCallout();
    // Beside another slot it would lie on the numbers of what is worn there.
    if (m_carapaceWeaponCalloutShownJustNow) m_carapaceWeaponCallout->SetActive(slot == ItemSlot::None);
}

void UIScreen_Wargear::OnItemSelected(InventoryItemListEntry& entry) {
    // Without a chosen slot there is nothing to compare with, so the tap is ignored.
    if (m_visit.selectedSlot == ItemSlot::None) return;
    const ItemPtr item = entry.GetItem();
    ChangeSelectedItem(item);
    if (Data().IsFeatureUnlocked(FeatureAccess::DetailedEquip)) Intervention::SetWargearItemSelected(item);
}

void UIScreen_Wargear::OnItemDeselected(InventoryItemListEntry&) { ChangeSelectedItem(nullptr); }

void UIScreen_Wargear::ChangeSelectedItem(ItemPtr item) {
    if (m_visit.selectedItem == item) return;
    // Set before the list is told, so that a call coming back with the same item ends at the test
    // above.
    m_visit.selectedItem = item;
    m_inventoryItemList->Select(item);
    RefreshItemPanels();
    // Whoever steers by pad or keys goes on with the button that came up.
    if (item && Selection::IsMarked() && m_equipButton->CanAct()) m_equipButton->Select();
}

void UIScreen_Wargear::CloseComparisonPanel() {
    // Read before the panels change, as the cancel button that may hold the mark is about to be
    // hidden. The list is already open, so the next frame moves the mark to its first row.
    m_visit.steersToList = Selection::IsMarked();
    Data().RequestSaveGame();
    m_visit.selectedItem = nullptr;
    RefreshItemPanels();
}

// ---- Putting on

void UIScreen_Wargear::UI_EquipButtonPressed() {
    m_visit.steersToList = Selection::IsMarked();
    if (m_visit.selectedItem) {
        // A pointer of its own is needed: EquipItem takes a reference and clears
        // m_visit.selectedItem, which would empty the item in its hands.
        const ItemPtr item = m_visit.selectedItem;
        EquipItem(item, false);
        if (Haptics* haptics = Haptics::Instance()) haptics->TriggerImpact(Haptics::ImpactTypes::Medium);
    }
    // The knight's state is brought in line with the inventory before the figure is drawn from it.
    Data().GetMainKnightState()->RefreshFromInventoryAndGameData();
    RefreshPlayersKnight();
}

// Wears the item at once but leaves the new picture to FinishEquipping. A dragged item has no
// comparison open, so that follows directly; a tapped one first lets the compare layout play its
// movement, and the player can go on tapping meanwhile.
void UIScreen_Wargear::EquipItem(const ItemPtr& item, bool wasDragged) {
    Analytics::GetCastedInstance().RecordEvent_WargearUpdated(*item);
    Data().GetInventory().EquipByChoice(item);
    ZRAudio::Play("FrontEnd_Equip", Vec3());
    ThrowSparksFrom(item->GetSlot());
    m_visit.selectedItem = nullptr;
    if (wasDragged)
        FinishEquipping();
    else
        m_compareLayout->EquipComparedItem([this] { FinishEquipping(); });
}

void UIScreen_Wargear::ThrowSparksFrom(ItemSlot slot) const {
    const WargearItemSlotButton* button = GetSlotButton(slot);
    if (!button || !m_equipSparks) return;
    // Moved before the restart, so that the burst begins at the slot's button.
    m_equipSparks->Object().SetPosition(button->Object().Position());
    m_equipSparks->Restart();
}

void UIScreen_Wargear::FinishEquipping() {
    ChangeSelectedItem(nullptr);  // one that was tapped meanwhile
    if (IsDeploying() && Advisor()) {
        // The advice has to be right before Refresh, which chooses between list and advisor by it.
        Advisor()->Refresh(false);
        RetakeRequirement();  // of what is worn now
    }
    Refresh();
    RefreshPlayersKnight();
    Intervention::SetWargearItemEquipped();
    // Updated before SetUpButtonBar, which reads these flags.
    WargearTutorialsChecker::UpdateTutorialFlags();
    SetUpButtonBar();  // the lesson may have ended, and gives the way back free
    // SetUpButtonBar has just set this button by the supply drop lesson alone, so the fuller test
    // is made again.
    if (IsDeploying()) RefreshAutoEquipButton();
}

void UIScreen_Wargear::OnItemDragStart(InventoryItemListEntry& entry) {
    m_draggableItem->Show(entry, IsDeploying());
    // The area takes drops just while a row is in the air; OnItemDragEnd switches it off again.
    m_itemDropArea->SetActive(true);
    if (Haptics* haptics = Haptics::Instance()) haptics->TriggerImpact(Haptics::ImpactTypes::Light);
}

void UIScreen_Wargear::OnItemDragEnd(InventoryItemListEntry&) { m_itemDropArea->SetActive(false); }

void UIScreen_Wargear::OnItemDragEquipped(InventoryItemListEntry& entry) {
    const ItemPtr item = entry.GetItem();
    if (!item) return;
    // True, because nothing is being compared that would have to be folded away first.
    EquipItem(item, true);
    if (Haptics* haptics = Haptics::Instance()) haptics->TriggerImpact(Haptics::ImpactTypes::Medium);
    RefreshTutorialObjects();
}

void UIScreen_Wargear::ReapplyLivery() {
    // The livery is put back in the data first, and the figure is then drawn from it.
    Data().GetWargearData().ReapplyCurrentCustomisation();
    RefreshPlayersKnight();
}

void UIScreen_Wargear::AutoEquipButtonPressed() {
    // True is the answer when the best is already worn. The player is told so, and the screen
    // stays as it is.
    if (WargearAdvisor::AutoEquip()) {
        const bool suffices = IsMultiplayer() || WargearAdvisor::CanAutoEquip(true);  // a match asks for nothing
        if (m_alreadyEquippedDialog)
            m_alreadyEquippedDialog->SetExtendedMessage(
                GameText::Get(suffices ? "STRDLG_MISSION_WARNING_BEST_EQUIPPED"
                                       : "STRDLG_MISSION_WARNING_BEST_EQUIPPED_BUT_NOT_SUFFICIENT"));
        return Ask(m_alreadyEquippedDialog);
    }
    // Closes an open list and turns the camera to the whole knight. With no slot open it returns
    // early, which is why Refresh is called again below.
    OnSlotButtonPressed(ItemSlot::None);
    if (Haptics* haptics = Haptics::Instance()) haptics->TriggerNotification(Haptics::NotificationTypes::Success);
    Refresh();
}

// ---- Scrapping

void UIScreen_Wargear::OnItemScrapStart(InventoryItemListEntry& entry) {
    // The first of two checks, made as the scrapping of a row begins. OnItemScrapped makes the
    // second when it is completed.
    m_destroyItemChecker->EarlyCheck(DestroyItemChecker::Mode::Scrapping, entry,
                                     [this](InventoryItemListEntry& row) { EndScrapItem(row); });
}

void UIScreen_Wargear::OnItemScrapped(InventoryItemListEntry& entry) {
    // Two ways out are handed over: one scraps the item, the other just ends the scrapping of the
    // row. A false result stops here, without the shower of coins.
    const bool done = m_destroyItemChecker->LateCheck(
        DestroyItemChecker::Mode::Scrapping, entry, [this](InventoryItemListEntry& row) { ScrapItem(row); },
        [this](InventoryItemListEntry& row) { EndScrapItem(row); });
    if (!done) return;
    RetakeRequirement();
    if (UICurrencySpew* spew = UICurrencySpew::GetInstance())
        spew->SpewAtMousePos(ECurrencyType::Soft, true, kScrapIcons);
    Refresh();
}

// Complete in itself, with its own refresh and save, so that it also works if the checker calls it
// after OnItemScrapped has returned. The row is marked first, while it still shows the item.
void UIScreen_Wargear::ScrapItem(InventoryItemListEntry& entry) {
    m_inventoryItemList->ShowScrapped(entry);
    UIActions::ScrapItem(entry.GetItem());
    // Cleared before Refresh, which would otherwise set the scrapped item beside the worn one.
    m_visit.selectedItem = nullptr;
    RetakeRequirement();
    Refresh();
    ChangeSelectedItem(nullptr);
    Data().RequestSaveGame();
}

void UIScreen_Wargear::EndScrapItem(InventoryItemListEntry& entry) { m_inventoryItemList->EndScrapItem(entry); }

void UIScreen_Wargear::RetakeRequirement() {
    // The slot stays the same; setting it again makes the advisor weigh its actions anew after the
    // items have changed.
    if (Advisor()) Advisor()->ChangeCurrentRequirement(m_visit.selectedSlot, true);
}

// ---- Leading on

void UIScreen_Wargear::DeployButtonPressed() {
    // Outside a deployment the button leads to the campaign map, and the way back from there is
    // set to the home screen.
    if (!IsDeploying()) {
        ZRUIScreenManager::GoBackToScreen("CampaignMap");
        ZRUIScreenManager::GetInstance().SetBackScreen("CampaignMap", ZRUIScreenManager::HOME_SCREEN_ID);
        return;
    }
    // The check of the knight's integrity comes first and decides whether the rest runs.
    Data().GetPlayerData().DoIntegrityCheckForMissionStart([this] {
        if (CanEnterMission()) return UIActions_Missions::EnterMission();
        // Not even the stored items would do, so the dialog points to the forge.
        if (!WargearAdvisor::CanAutoEquip(true)) {
            // So that the forge, to which the dialog leads, opens on what falls short.
            if (WargearAdvisor* advisor = Advisor()) {
                advisor->SetPreSelectedPipelineIndex(-1);
                // A slot that the player has open already gives a requirement, and that choice is
                // kept. With none, the first slot that bars the entry is taken.
                if (!advisor->GetCurrentRequirementItem())
                    advisor->ChangeCurrentRequirement(SlotThatBarsEntry(), /*evaluateActions*/ false);
            }
            return Ask(m_warnLoadoutDialog);
        }
        // Here the stored items would suffice. The dialog offers auto-equip if its button can be
        // used, and otherwise asks the player to change by hand.
        Ask(m_autoEquipButton->InteractableFlag() ? m_warnLoadoutAutoEquipDialog : m_warnLoadoutManualEquipDialog);
    });
}

void UIScreen_Wargear::BackButtonPressed() { ZRUIScreenManager::GoBackToPreviousScreen(); }

void UIScreen_Wargear::GoToCrafting(std::string_view modeName) {
    // A name that fits no mode opens the forge in its normal one.
    GoToCrafting(EnumFromName<CraftingScreenMode>(modeName).value_or(CraftingScreenMode::Normal));
}

void UIScreen_Wargear::GoToCrafting(CraftingScreenMode mode) {
    // Stays None when no requirement is known, and the forge then opens without a slot from here.
    ItemSlot linkedSlot = ItemSlot::None;
    // On a visit without a mission the challenge is dropped, so that the forge is not tied to what
    // a level asks for.
    if (!IsDeploying() && GameDataUnlocking::IsFullCraftingAvailable()) {
        UIActions_Missions::SelectNoChallenge();
    } else if (WargearAdvisor* advisor = Advisor()) {
        // Until full crafting is available the requirement is set to the melee weapon, whatever
        // slot was open. It is set before the item is read, so that the link follows it.
        if (!GameDataUnlocking::IsFullCraftingAvailable())
            advisor->ChangeCurrentRequirement(ItemSlot::Weapon_Melee, false);
        if (const ItemPtr item = advisor->GetCurrentRequirementItem()) linkedSlot = item->GetSlot();
    }
    // Handed over before the change of screen, so that the forge finds it on entry.
    UIScreen_Crafting::SetEntryMode(mode, linkedSlot);
    UIActions::GoToScreen(ZRUIScreenManager::CRAFTING_SCREEN_ID);
}

// ---- The pointer at the first carapace weapon

bool UIScreen_Wargear::IsCarapaceWeaponCalloutRequired() {
    // Once seen, the pointer stays away for good, as the flag is saved.
    if (InterventionData::ExtraSavedFlags().NewCarapaceWeaponCalloutSeen) return false;
    if (Data().GetInventory().GetItemListForSlot(ItemSlot::Weapon_Carapace, true, false).empty()) return false;
    // The earliest of the three unlocking levels counts. With 12, 7 and 15 it is 7, and once level
    // 7 has been completed the player is taken to know the slot.
    const int unlockLevel = std::min({Data().GetItemSubTypeUnlocked(ItemSubType::RocketLauncher),
                                      Data().GetItemSubTypeUnlocked(ItemSubType::MissileLauncher),
                                      Data().GetItemSubTypeUnlocked(ItemSubType::AutoCannon)});
    return !GameDataUnlocking::GetLevelCompleted(unlockLevel, 0, 0);
}

void UIScreen_Wargear::ShowCarapaceWeaponCalloutIfRequired() {
    const bool required = IsCarapaceWeaponCalloutRequired();
    m_carapaceWeaponCallout->SetActive(required);
    // Remembered so that hiding can tell a pointer that was shown from one that was not.
    if (required) m_carapaceWeaponCalloutShownJustNow = true;
}

void UIScreen_Wargear::HideCarapaceWeaponCallout() {
    m_carapaceWeaponCallout->SetActive(false);
    // Hands back whether it was shown and clears the mark at once. Leaving without having shown it
    // saves nothing, and hiding it twice saves once.
    if (!std::exchange(m_carapaceWeaponCalloutShownJustNow, false)) return;
    InterventionData::ExtraSavedFlags().NewCarapaceWeaponCalloutSeen = true;
    Data().RequestSaveGame();
}
