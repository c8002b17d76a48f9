/*
 * Runs the forge's page in one of two modes, forging or upgrading. What the page shows follows
 * from the State, which outlives a visit, and from the pipelines; RefreshAll reads both and sets
 * the panels to match. Handlers therefore change the mode, a pipeline or the inventory first and
 * call RefreshAll afterwards. Whoever opens the page leaves an entry mode behind, which Enter uses
 * once and GoBack resets. Items from the list pass the destroy checker before they go into a
 * crucible or are scrapped.
 */
#include "game/screens/knight/forge/UIScreen_Crafting.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

#include "engine/data/Fields.h"
#include "engine/input/Selection.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/CraftingRecipe.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/liveops/quests/CountingQuests.h"
#include "game/online/facade/BackEnd.h"
#include "game/screens/knight/forge/Crafting_LockedPipeline.h"
#include "game/screens/knight/forge/Crafting_MessageArea.h"
#include "game/screens/knight/forge/Crafting_PipelineSelectionArea.h"
#include "game/screens/knight/forge/Crafting_SourceArea.h"
#include "game/screens/knight/forge/Crafting_UnlockedPipeline.h"
#include "game/screens/knight/forge/Crafting_UpgradesArea.h"
#include "game/screens/knight/forge/ForgeAccess.h"
#include "game/screens/knight/wargear/DestroyItemChecker.h"
#include "game/screens/knight/wargear/DraggableInventoryItem.h"
#include "game/screens/knight/wargear/InventoryItemList.h"
#include "game/shell/widgets/UICurrencySpew.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/dialogs/ZRUIToolTip.h"
#include "game/ui/input/ControlsManager.h"
#include "game/ui/screens/UINavButton.h"

namespace forge_screen {

constexpr int kNoLimit = std::numeric_limits<int>::max();
constexpr int kGearScoreLimitOfLesson = 3;
constexpr int kOreOfScrap = 15;  // icons that fly to the currency bar

}  // namespace forge_screen

// The methods below use these parts without a null check. A part that may be missing from the page
// needs such checks before it can lose its Required.
void UIScreen_Crafting::Describe(Fields<UIScreen_Crafting>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_messageArea).Required();
    FIELD(m_forgingRightPanel).Required();
    FIELD(m_pipesRoot).Required();
    FIELD(m_castRoot).Required();
    FIELD(m_lockedPipeline).Required();
    FIELD(m_unlockedPipeline).Required();
    FIELD(m_pipelineSelectionArea).Required();
    FIELD(m_sourceItemsArea).Required();
    FIELD(m_upgradesArea).Required();
    FIELD(m_upgradesRoot).Required();
    FIELD(m_upgradesToggleButton).Required();
    FIELD(m_doneButton).Required();
    FIELD(m_supplyDropButton).Required();
    FIELD(m_upgradesToggleButtonText).Required();
    FIELD(m_titleText).Required();
    FIELD(m_subtitleText).Required();
    FIELD(m_unlockSlotDialogDef).Required();
    FIELD(m_unlockVIPSlotDialogDef).Required();
    FIELD(m_destroyItemChecker).Required();
    FIELD(m_draggableItem).Required();
    FIELD(m_itemDropArea).Required();
    FIELD(m_itemDropAreaTutorialObject).Required();
    FIELD(m_tutorialDragAnimation).Required();
    OPERATION(ToggleMode);
    OPERATION(GoBack);
}

// ---- Visits

void UIScreen_Crafting::SetEntryMode(CraftingScreenMode mode, ItemSlot hotlinkedSlot) {
    // The wish goes to s_entryMode and not to s_mode, so nothing changes until the next Enter. The
    // flag is what makes that Enter call SetUpEntry.
    State& state = Now();
    state.s_entryMode = mode;
    state.s_hotlinkedSlot = hotlinkedSlot;
    state.s_restartFlowOnReentry = true;
}

void UIScreen_Crafting::ForgetSavedGame() {
    Now().s_hotlinkedSlot = ItemSlot::None;
    Now().s_selectedCraftingQuest = nullptr;
}

void UIScreen_Crafting::OnCreated() {
    m_itemDropArea->SetActive(false);
    m_castRoot->SetActive(true);
    m_unlockedPipeline->Object().SetActive(true);
}

void UIScreen_Crafting::Enter() {
    // The instance is set before anything else, so that panels refreshed further down can already
    // find the screen. The pools are made before the first refresh of the list, and Exit destroys
    // them again.
    s_instance = this;
    m_sourceItemsArea->CreateObjectPools();
    WargearTutorialsChecker::UpdateTutorialFlags();
    forge::Advisor().Activate();
    const Quest& quest = Now().s_selectedCraftingQuest;
    // A quest with 3 items left gives 3. One with 0 left still gives 1, as does a visit without a
    // quest.
    m_unlockedPipeline->SetInitiateTemplateSelectorCounter(quest ? std::max(1, quest->GetRemainingItems()) : 1);
    // The exchange clears the flag as it reads it, so a later return to the page without a new
    // request keeps the mode and pipeline it had. The set-up must precede RefreshAll, which draws
    // what it has chosen.
    if (std::exchange(Now().s_restartFlowOnReentry, false)) SetUpEntry();
    RefreshAll();
    SelectBestUpgradeItem();
    m_unlockedPipeline->ClearCraftingCostIsHighFlag();
    // The callback holds a bare pointer to this screen, so Exit has to take it back.
    UIActions::SetScrapWorstItemsCallback([this](bool) { RefreshAll(); });
}

// Choosing a pipeline leads to forging, so a visit for an upgrade changes the mode after it.
void UIScreen_Crafting::SetUpEntry() {
    // Normal is just a way to enter. It is not passed on to SetMode, as the rest of the page knows
    // two modes only.
    switch (Now().s_entryMode) {
    case CraftingScreenMode::Normal: m_pipelineSelectionArea->SelectAppropriatePipeline(); break;
    case CraftingScreenMode::Crafting: SelectPipelineForCrafting(); break;
    case CraftingScreenMode::Upgrading:
        m_pipelineSelectionArea->SelectAppropriatePipeline();
        SetMode(CraftingScreenMode::Upgrading);
        break;
    }
    m_pipelineSelectionArea->Refresh();
}

void UIScreen_Crafting::SelectPipelineForCrafting() {
    GameDataCrafting& pipelines = forge::Pipelines();
    const WargearAdvisor& advisor = forge::Advisor();
    SetMode(CraftingScreenMode::Crafting);
    // The advisor's own choice of pipeline comes first, and a negative index means that it has
    // none. Its target is reset to None, which ShowPipeline does not count as preparing, so the
    // pipeline selection stays in view. A free pipeline instead gets the advisor's sub type at
    // once and opens ready to be filled.
    if (const int preSelected = advisor.GetPreSelectedPipelineIndex(); preSelected >= 0) {
        pipelines.SetTargetSubType(preSelected, ItemSubType::None);
        pipelines.SetCurrentlySelectedPipeline(preSelected);
    } else if (WargearAdvisor::IsItPossibleToCraftItems()) {
        const int free = pipelines.GetFirstFreePipeline();
        pipelines.SetCurrentlySelectedPipeline(free);
        pipelines.SetTargetSubType(free, advisor.GetTemplateSubType());
    } else {
        m_pipelineSelectionArea->SelectFirstPipeline();
    }
}

void UIScreen_Crafting::Exit() {
    m_sourceItemsArea->DestroyObjectPools();
    s_instance = nullptr;
    UIActions::SetScrapWorstItemsCallback(nullptr);
    // The back end may be absent, and then no profile is sent.
    if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->TriggerKnightProfileSend();
    UIFrontEndScreen::Exit();
}

// While a forging is being prepared, the first step back only empties that pipeline and stays on
// the page; the next one leaves. If the page was opened for crafting in the first place, a single
// step leaves it.
void UIScreen_Crafting::GoBack() {
    GameDataCrafting& pipelines = forge::Pipelines();
    const GameDataCraftingPipeline* pipeline = pipelines.GetCurrentlySelectedPipeline();
    State& state = Now();
    const bool isPreparing = state.s_mode == CraftingScreenMode::Crafting && pipeline && pipeline->IsIdle() &&
                             pipeline->GetTargetSubType() != ItemSubType::None;
    if (isPreparing && state.s_entryMode != CraftingScreenMode::Crafting) {
        pipelines.ClearPipeline(pipelines.GetCurrentlySelectedPipelineIndex());
        return RefreshAll();
    }
    // What the page was opened for ends here, so that the next visit does not inherit the linked
    // slot or the quest. Pipelines that were begun but not started are cleared before the screen
    // changes.
    state.s_entryMode = CraftingScreenMode::Normal;
    state.s_hotlinkedSlot = ItemSlot::None;
    forge::Advisor().ChangeCurrentRequirement(ItemSlot::None, /*evaluateActions*/ false);
    pipelines.ClearInactivePipelines();
    UIActions::GoToPreviousScreen();
    state.s_selectedCraftingQuest = nullptr;
}

void UIScreen_Crafting::AddSpecialItemForFirstVisit() {
    GameData& data = GameData::GetInstance();
    // The flag in the player's data makes this a one-time gift. It is set even if no item could be
    // generated, so there is no second attempt.
    if (data.GetPlayerData().GetDoneCrafting()) return;
    if (ItemPtr item = data.GetItemGenerator().GenerateNamedItem("default_helm", 1, /*assertOnFailure*/ true, nullptr))
        data.GetInventory().AddItem(std::move(item));
    data.GetPlayerData().SetDoneCrafting();
}

// ---- Which panels are seen

void UIScreen_Crafting::RefreshAll() {
    // Lost ingredients and the advisor are dealt with first, because the buttons and panels below
    // read the pipelines and the advisor.
    forge::Pipelines().GiveUpLostIngredients();
    forge::Advisor().Refresh(/*evaluateActions*/ true);
    RefreshButtons();
    if (GetMode() == CraftingScreenMode::Upgrading)
        ShowUpgrading();
    else
        ShowForging();

    // The state of the lesson is noted before UpdateTutorialFlags can change it. The code after
    // the return thus runs only in the one call in which the lesson ends: true before and complete
    // after. In later calls inLesson is false from the start.
    const bool inLesson = !WargearTutorialsChecker::IsCraftingTutorialComplete();
    ZRInterventionSystem::Refresh();
    WargearTutorialsChecker::UpdateTutorialFlags();
    if (!inLesson || !WargearTutorialsChecker::IsCraftingTutorialComplete()) return;
    // The forging is saved already. A game that is ended now must not begin the lesson anew, which asks for another.
    GameData::GetInstance().SaveGameIfRequired();
    RefreshButtons();  // the way back is free
    m_pipelineSelectionArea->Refresh();
}

void UIScreen_Crafting::RefreshButtons() {
    const bool inLesson = !WargearTutorialsChecker::IsCraftingTutorialComplete();
    const GameData& data = GameData::GetInstance();
    const bool fullCrafting = GameDataUnlocking::IsFullCraftingAvailable();
    WargearDatabase::UpdateItemSubTypeUnlocking(inLesson);
    m_supplyDropButton->SetSemiInteractible(false);
    m_supplyDropButton->SetInteractable(!inLesson && fullCrafting && SupplyDrop::IsSupplyDropAvailable());
    m_supplyDropButton->m_toolTip->SetEnabled(!inLesson && fullCrafting);  // it speaks of a full armoury
    m_upgradesToggleButton->SetInteractable(!inLesson && data.IsFeatureUnlocked(FeatureAccess::CraftingUpgrade));
    // In the lesson this button is locked only as long as the lesson can be finished. A player who
    // lacks the items or the ore is let out.
    m_doneButton->SetInteractable(!inLesson || !CanLessonBeFinished());
    // The lesson offers items up to the small limit and spares what is worn. After it, full
    // crafting lifts the limit, and without full crafting the limit is 0.
    m_sourceItemsArea->SetExclusions({.m_gearScoreLimit = inLesson       ? forge_screen::kGearScoreLimitOfLesson
                                                          : fullCrafting ? forge_screen::kNoLimit
                                                                         : 0,
                                      .m_excludeEquippedItems = inLesson});

    const GameDataCrafting& pipelines = forge::Pipelines();
    const int pipeline = pipelines.GetCurrentlySelectedPipelineIndex();
    // The hint to drag is shown in the lesson once a sub type is chosen, and goes away when a
    // second slot is filled. With 0 or 1 filled it plays, with 2 it stops. It is not shown on tvOS
    // or its emulation.
    m_tutorialDragAnimation->SetActive(
        inLesson && pipeline >= 0 && pipelines.GetTargetSubType(pipeline) != ItemSubType::None &&
        pipelines.GetNumFilledCraftingSlots(pipeline) <= 1 && !ZR::ControlsManager::OnOrEmulatingTVOS());
}

// The first lesson keeps the player here, but not without the means to end it.
bool UIScreen_Crafting::CanLessonBeFinished() {
    const GameDataCrafting& pipelines = forge::Pipelines();
    // An item that lies in a pipeline already is enough, whatever the player has left.
    for (int i = 0; i < GameDataCrafting::NumPipelines; ++i)
        if (pipelines.GetPipelineItem(i)) return true;

    // Without a chosen target the first definition that can be crafted stands in for it. Once
    // wanted is set, the remaining definitions no longer match the condition.
    ItemSubType wanted = pipelines.GetTargetSubType(pipelines.GetCurrentlySelectedPipelineIndex());
    for (const WargearItemDef& def : WargearDatabase::GetItemDefs())
        if (wanted == ItemSubType::None && def.availableForCrafting) wanted = def.subType;

    GameData& data = GameData::GetInstance();
    // The test is made with the worst items in the smallest number a recipe takes. Too few items,
    // no recipe, no parameters or too little ore each mean that the lesson cannot be finished.
    const ItemList ingredients = data.GetInventory().GetWorstItems(GameDataCrafting::kFewestIngredients);
    if (std::ssize(ingredients) < GameDataCrafting::kFewestIngredients) return false;
    std::optional<CraftingRecipe> recipe = CraftingRecipe::FindBest(ingredients);
    if (!recipe) return false;
    recipe->ParseIngredients(ingredients);
    const auto gearScore = static_cast<float>(forge::Advisor().GetTargetGearScore(wanted));  // it raises the price
    const auto parameters = recipe->CalculateParams(wanted, gearScore);
    return parameters && parameters->m_softCost <= data.GetPlayerData().GetCurrency(ECurrencyType::Soft);
}

void UIScreen_Crafting::ShowUpgrading() {
    m_titleText->SetText(GameText::Get("STR_UPGRADES"));
    m_subtitleText->SetText(GameText::Get("STR_UPGRADE_DESC"));
    m_upgradesToggleButtonText->SetText(GameText::Get("STR_CRAFTING"));
    // Panels are switched one by one, as both modes share the page. A new panel needs its line
    // here and in the forging paths, ShowPipeline and ShowMessage, or it stays visible from the
    // mode before.
    m_pipelineSelectionArea->Object().SetActive(false);
    m_forgingRightPanel->SetActive(false);
    m_messageArea->Object().SetActive(false);
    m_unlockedPipeline->Object().SetActive(false);
    m_lockedPipeline->Object().SetActive(false);
    m_pipesRoot->SetActive(false);
    m_castRoot->SetActive(false);
    m_sourceItemsArea->Object().SetActive(true);
    m_sourceItemsArea->Refresh(CraftingScreenMode::Upgrading);
    m_upgradesRoot->SetActive(true);
    m_upgradesArea->Object().SetActive(true);
    m_upgradesArea->Refresh();
}

void UIScreen_Crafting::ShowForging() {
    const int pipeline = forge::Pipelines().GetCurrentlySelectedPipelineIndex();
    const bool canCraft = WargearAdvisor::IsItPossibleToCraftItems();
    // SelectAppropriatePipeline has to leave a pipeline selected, or the two would call each other
    // without end. If nothing can be crafted, the index may stay negative, and the message is
    // shown instead.
    if (pipeline < 0 && canCraft) return m_pipelineSelectionArea->SelectAppropriatePipeline();  // which comes back here

    m_titleText->SetText(GameText::Get("STR_FORGE"));
    m_subtitleText->SetText(GameText::Get("STR_FORGE_DESC"));
    m_upgradesToggleButtonText->SetText(GameText::Get("STR_UPGRADES"));
    m_upgradesRoot->SetActive(false);
    m_upgradesArea->Object().SetActive(false);
    m_forgingRightPanel->SetActive(true);
    if (pipeline < 0)
        ShowMessage();
    else
        ShowPipeline(pipeline);
}

void UIScreen_Crafting::ShowPipeline(int pipelineIndex) {
    const GameDataCraftingPipeline& pipeline = forge::Pipelines().GetPipeline(pipelineIndex);
    // Preparing means that the pipeline is idle but has a target. Only then does the list of items
    // take the place of the pipeline selection; an idle pipeline without a target, or a busy one,
    // keeps the selection in view.
    const bool isPreparing = pipeline.IsIdle() && pipeline.GetTargetSubType() != ItemSubType::None;
    m_pipelineSelectionArea->Object().SetActive(!isPreparing);
    if (!isPreparing) m_pipelineSelectionArea->Refresh();
    m_sourceItemsArea->Object().SetActive(isPreparing);
    m_messageArea->Object().SetActive(false);
    m_castRoot->SetActive(true);

    const bool unlocked = pipeline.IsUnlocked();
    m_lockedPipeline->Object().SetActive(!unlocked);
    m_unlockedPipeline->Object().SetActive(unlocked);
    if (unlocked) {
        m_unlockedPipeline->Refresh();
    } else {
        m_pipesRoot->SetActive(true);
        m_lockedPipeline->Refresh();
    }
    if (isPreparing) m_sourceItemsArea->Refresh(CraftingScreenMode::Crafting);
}

void UIScreen_Crafting::ShowMessage() {
    m_sourceItemsArea->Object().SetActive(false);
    m_pipelineSelectionArea->Object().SetActive(true);
    m_unlockedPipeline->Object().SetActive(false);
    m_lockedPipeline->Object().SetActive(false);
    m_pipesRoot->SetActive(false);
    m_castRoot->SetActive(false);
    m_messageArea->Object().SetActive(true);
    m_messageArea->Refresh();
    m_pipelineSelectionArea->Refresh();
}

void UIScreen_Crafting::ToggleMode() {
    // The new mode must be set before the refresh, and the best item is selected after it, when
    // the list has been refreshed for upgrading. On the way back to forging the selection does
    // nothing.
    SetMode(GetMode() == CraftingScreenMode::Upgrading ? CraftingScreenMode::Crafting : CraftingScreenMode::Upgrading);
    RefreshAll();
    SelectBestUpgradeItem();
}

void UIScreen_Crafting::GoToPipeline(int pipelineIndex, ItemSubType subType) {
    // A negative index stands for no pipeline, and the call changes nothing, not even the mode.
    if (pipelineIndex < 0) return;
    SetMode(CraftingScreenMode::Crafting);
    forge::Pipelines().SetTargetSubType(pipelineIndex, subType);
    forge::Pipelines().SetCurrentlySelectedPipeline(pipelineIndex);
    RefreshAll();
}

void UIScreen_Crafting::GoToUpgrading(ItemSubType, int) {
    SetMode(CraftingScreenMode::Upgrading);
    RefreshAll();
}

void UIScreen_Crafting::UpgradingChanged(bool selectDefaultItem) {
    // Here the selection comes before the refresh, so that the upgrades area is drawn for the item
    // just chosen.
    if (selectDefaultItem) SelectBestUpgradeItem();
    RefreshAll();
}

void UIScreen_Crafting::SkipCrafting(int pipelineIndex) { m_unlockedPipeline->SkipCrafting(pipelineIndex); }

void UIScreen_Crafting::ShowSlotUnlockDialog(int slotIndex) {
    const CoreValues::CS& lock = CoreValues::Get().CrSlots.at(slotIndex);
    // The definition is shared between slots, so its message is written anew before each use. For
    // a VIP slot the number first picks a title, so that 3 looks up STR_VIP_TITLE_3; otherwise the
    // number itself goes into the message.
    ZRUIDialogDefinition& dialog = lock.VIP ? *m_unlockVIPSlotDialogDef : *m_unlockSlotDialogDef;
    dialog.SetExtendedMessage(lock.VIP ? GameText::Format("STRDLG_CRAFTING_SLOT_AT_VIP",
                                                          GameText::Get(fmt::format("STR_VIP_TITLE_{}", lock.FL)))
                                       : GameText::Format("STRDLG_CRAFTING_SLOT_AT_X", lock.FL));
    ZRUIDialogManager::QueueDialog(&dialog, ZRUIDialogManager::BackgroundMode::Blur, 0);
}

bool UIScreen_Crafting::ItemHotlinkedAndMeetsRequirement(const ItemPtr& item) const {
    if (!item || !HasHotlinked() || item->GetSlot() != Now().s_hotlinkedSlot) return false;
    // An item that is worn is judged in any case, but one that is not worn counts only while the
    // advisor still has a requirement for its slot. The assessment has to come before its result
    // is read from the item.
    if (!item->IsEquipped() && !forge::Advisor().DoesRequirementExistForSlot(item->GetSlot())) return false;
    WargearAdvisor::AssessItemForMissionEntry(*item);
    return item->GetSatisfiesMissionEntryConditions();
}

// ---- The list of items

bool UIScreen_Crafting::InventoryListContainsOneOrMoreItems() const {
    return m_sourceItemsArea->GetLastItemCount() > 0;
}

void UIScreen_Crafting::SelectBestUpgradeItem() {
    // This guard lets callers ask in either mode. In forging, a selected row could otherwise be
    // taken for an item to melt, since OnItemSelected hears of selections too.
    if (GetMode() != CraftingScreenMode::Upgrading) return;
    m_sourceItemsArea->GetList().SelectByItem(forge::Advisor().GetBestUpgradeOption());
}

void UIScreen_Crafting::OnItemSelected(InventoryItemListEntry& entry) {
    if (GetMode() == CraftingScreenMode::Upgrading) return m_upgradesArea->SelectItem(entry.GetItem());
    // Keys and pads cannot pull the row onto the crucibles.
    if (Selection::IsMarked() && m_destroyItemChecker->EarlyCheck(DestroyItemChecker::Mode::Crafting, entry, {}))
        OnItemDroppedOnSlots(entry);
}

void UIScreen_Crafting::OnItemDragStart(InventoryItemListEntry& entry) {
    const auto letListScroll = [this](InventoryItemListEntry&) {
        m_sourceItemsArea->GetList().EnableListScrolling(true);
    };
    // If the item may not be used, the drag ends before it has begun: the row's button is made
    // usable again and the drop area stays hidden.
    if (!m_destroyItemChecker->EarlyCheck(DestroyItemChecker::Mode::Crafting, entry, letListScroll)) {
        if (ZRUIScreenButton* button = entry.GetMainButton()) button->SetInteractable(true);
        return;
    }
    m_draggableItem->Show(entry, /*showRequirementWarning*/ false);
    m_itemDropArea->SetActive(true);
    m_itemDropAreaTutorialObject->SetActive(!WargearTutorialsChecker::IsCraftingTutorialComplete());
}

void UIScreen_Crafting::OnItemDragEnd(InventoryItemListEntry&) { m_itemDropArea->SetActive(false); }

void UIScreen_Crafting::OnItemDroppedOnSlots(InventoryItemListEntry& entry) {
    // Dragged rows and rows chosen by keys or pad meet here, both after an early check. The item
    // is put in a slot by the first callback and not directly, so the late check has the last
    // word.
    m_destroyItemChecker->LateCheck(
        DestroyItemChecker::Mode::Crafting, entry,
        [this](InventoryItemListEntry& row) { PutInCraftingSlot(row.GetItem()); },
        [this](InventoryItemListEntry&) { m_sourceItemsArea->GetList().EnableListScrolling(true); });
}

// What the knight wears leaves a slot that something else must fill.
void UIScreen_Crafting::PutInCraftingSlot(const ItemPtr& item) {
    GameDataCrafting& pipelines = forge::Pipelines();
    const int pipeline = pipelines.GetCurrentlySelectedPipelineIndex();
    // Nothing happens without an item, a selected pipeline, a target or an empty slot, so callers
    // need not test for these.
    if (!item || pipeline < 0 || pipelines.GetTargetSubType(pipeline) == ItemSubType::None ||
        pipelines.GetNumAvailableCraftingSlots(pipeline) == 0)
        return;
    Inventory& inventory = GameData::GetInstance().GetInventory();
    // The search is given the items that already lie in slots, so that none of them is proposed as
    // the replacement. If a worn item has none, it is refused and the knight keeps it.
    const ItemPtr replacement =
        item->IsEquipped() ? inventory.FindBestReplacementItem(*item, pipelines.GetAllSlotItems()) : nullptr;
    if (item->IsEquipped() && !replacement) return;
    m_unlockedPipeline->PutItemInNextAvailableCraftingSlot(item);  // which notes whether it was worn
    if (replacement) inventory.EquipByChoice(replacement);
    // The cost is checked after the refresh, when the panel shows the new ingredient.
    RefreshAll();
    m_unlockedPipeline->CheckCraftingCostIsHigh();
}

void UIScreen_Crafting::OnItemScrapStart(InventoryItemListEntry& entry) {
    const auto endGesture = [this](InventoryItemListEntry& row) { m_sourceItemsArea->GetList().EndScrapItem(row); };
    // A refused item has its scrap gesture closed at once, so that the row does not remain half
    // scrapped.
    if (!m_destroyItemChecker->EarlyCheck(DestroyItemChecker::Mode::Scrapping, entry, endGesture)) endGesture(entry);
}

void UIScreen_Crafting::OnItemScrapped(InventoryItemListEntry& entry) {
    InventoryItemList& list = m_sourceItemsArea->GetList();
    // This is asked before the late check, because ScrapItem refreshes the page and the item is
    // gone by then.
    const bool wasSelected = list.IsItemSelected(entry.GetItem());
    const bool scrapped = m_destroyItemChecker->LateCheck(
        DestroyItemChecker::Mode::Scrapping, entry, [this](InventoryItemListEntry& row) { ScrapItem(row); },
        [this](InventoryItemListEntry& row) { m_sourceItemsArea->GetList().EndScrapItem(row); });
    // In forging no more is needed, as ScrapItem has refreshed the page itself. In upgrading the
    // choice of item has to be settled as well.
    if (!scrapped || GetMode() != CraftingScreenMode::Upgrading) return;

    SelectBestUpgradeItem();
    RefreshAll();
    if (!wasSelected) return;
    list.Select(nullptr);
    m_upgradesArea->SelectItem(nullptr);
}

void UIScreen_Crafting::ScrapItem(InventoryItemListEntry& entry) {
    // The row is used up to EndScrapItem, so RefreshAll, which may refill the list, comes last.
    // The save is requested only after the item has been scrapped.
    m_sourceItemsArea->GetList().ShowScrapped(entry);
    UIActions::ScrapItem(entry.GetItem());
    GameData::GetInstance().RequestSaveGame();
    m_sourceItemsArea->GetList().EndScrapItem(entry);
    if (UICurrencySpew* spew = UICurrencySpew::GetInstance())
        spew->SpewAtMousePos(ECurrencyType::Soft, /*instantaneous*/ true, forge_screen::kOreOfScrap);
    RefreshAll();
}
