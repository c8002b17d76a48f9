// What the panel shows. Paying, crafting and collecting are in Crafting_UnlockedPipelinePurchases.cpp.

#include "game/screens/knight/forge/Crafting_UnlockedPipeline.h"

#include <fmt/format.h>

#include <utility>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameDataEnums.h"
#include "game/hud/tutorials/TutorialCallOut.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/screens/knight/forge/CraftingPanels.h"
#include "game/screens/knight/forge/CraftingSlot.h"
#include "game/screens/knight/forge/CraftingTemplate.h"
#include "game/screens/knight/forge/Crafting_ForgeAnimator.h"
#include "game/screens/knight/forge/ForgeAccess.h"
#include "game/screens/knight/forge/ItemIcons.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"
#include "game/screens/knight/wargear/WargearItemInfoPanel.h"
#include "game/shell/dialogs/UIDialog_StoryPopup.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/widgets/UIScrollRectFocus.h"
#include "game/ui/widgets/ZRScrollPanelHintArrows.h"

namespace crafting_unlocked_pipeline {

constexpr int kSecondsWithoutGuidance = 4;  // before a craft of the first lesson ends

std::string NameOf(ItemSubType subType) {
    const WargearItemDef* def = WargearDatabase::GetItemDef(subType);
    return def ? GameText::Get(def->GetStringID()) : "";
}

// At what was asked for, or else at the weakest piece. A lesson leaves one thing open, and keeps the list from
// scrolling.
ItemSubType WhereToOpenTheList() {
    if (!WargearTutorialsChecker::IsCraftingTutorialComplete())
        for (const WargearItemDef& def : WargearDatabase::GetItemDefs())
            if (def.availableForCrafting) return def.subType;
    const ItemSubType wanted = forge::Advisor().GetTemplateSubType();
    const ItemPtr& weakest = forge::Advisor().GetLowestGearScoreEquippedItem();
    return wanted == ItemSubType::None && weakest ? weakest->GetSubType() : wanted;
}

void SetButton(UINavButton& button, bool interactable, bool highlighted) {
    button.SetInteractable(interactable);
    button.SetHighlighted(highlighted);
}

}  // namespace crafting_unlocked_pipeline

void Crafting_UnlockedPipeline::Describe(Fields<Crafting_UnlockedPipeline>& f) {
    f.Base<Component>();
    FIELD(m_templatesPanel).Required();
    FIELD(m_templatesPanelLowestGearScore).Required();
    FIELD(m_templatesButtonTemplate).Required();
    FIELD(m_templatesList).Required();
    FIELD(m_templateSortOrder);
    FIELD(m_slotsParent).Required();
    FIELD(m_pipelineHeadingText).Required();
    FIELD(m_pipelineSubHeadingText).Required();
    FIELD(m_commonElements).Required();
    FIELD(m_PreCraftingPanel).Required();
    FIELD(m_InProgressPanel).Required();
    FIELD(m_completedPanel).Required();
    FIELD(m_pipesRoot).Required();
    FIELD(m_castRoot).Required();
    FIELD(m_autoFillSlotButton).Required();
    FIELD(m_hardCurrencyButton).Required();
    FIELD(m_softCurrencyButton).Required();
    FIELD(m_skipCraftingCurrencyButton).Required();
    FIELD(m_hardCurrencyButtonText).Required();
    FIELD(m_softCurrencyButtonText).Required();
    FIELD(m_skipCraftingCurrencyButtonText).Required();
    FIELD(m_collectButton).Required();
    FIELD(m_collectAndEquipButton).Required();
    FIELD(m_qualityChance).Required();
    FIELD(m_chanceBars).Required();
    FIELD(m_mythicalBar).Required();
    FIELD(m_pvpChanceRoot).Required();
    FIELD(m_pvpItemChance).Required();
    FIELD(m_minGearScore).Required();
    FIELD(m_facilities).Required();
    FIELD(m_chanceBarWidth);
    FIELD(m_targetItemIconBG).Required();
    FIELD(m_targetItemIcon).Required();
    FIELD(m_completedItemHolder).Required();
    FIELD(m_completedGlows).Required();
    FIELD(m_parentScreen).Required();
    FIELD(m_animator).Required();
    OPERATION(BeginCrafting);
    OPERATION(SkipSelectedCrafting);
    OPERATION(CollectItem);
    OPERATION(AutoFillSlots);
    OPERATION(ClearTemplate);
}

void Crafting_UnlockedPipeline::OnCreated() {
    for (CraftingSlot* slot : m_slotsParent->GetAllBelow<CraftingSlot>(Hidden::Include)) m_slots.push_back(slot);
    if (m_chanceBarWidth <= 0) m_chanceBarWidth = m_chanceBars.front()->GetRect().Width();
}

// A locked pipeline shows the same mould, with nothing in it.
void Crafting_UnlockedPipeline::OnDisabled() {
    if (m_targetItemIconBG && m_targetItemIcon) ItemIcons::Hide(*m_targetItemIconBG, *m_targetItemIcon);
}

void Crafting_UnlockedPipeline::Refresh() {
    GameDataCrafting& pipelines = forge::Pipelines();
    pipelines.SetUpCraftingLevel();
    const GameDataCraftingPipeline* pipeline = pipelines.GetCurrentlySelectedPipeline();
    if (!pipeline) return;

    m_shownSeconds = -1;
    const ItemPtr item = pipeline->GetCraftedItem();
    if (pipeline->Completed())
        ShowCompleted(item);
    else if (item)
        ShowProgress(*item);
    else if (pipeline->GetTargetSubType() == ItemSubType::None)
        RefreshTemplateSelector();
    else
        ShowPreparation(pipeline->GetTargetSubType());
    m_refresh = pipeline->IsInProgress();  // it may complete before the next frame
}

void Crafting_UnlockedPipeline::ShowStage(Stage stage) {
    const bool choosing = stage == Stage::ChoosingTemplate;
    const bool works = stage == Stage::Preparing || stage == Stage::InProgress;
    m_templatesPanel->SetActive(choosing);
    m_castRoot->SetActive(!choosing);
    m_pipelineSubHeadingText->Object().SetActive(!choosing);
    m_commonElements->SetActive(works);
    m_pipesRoot->SetActive(works);
    m_PreCraftingPanel->SetActive(stage == Stage::Preparing);
    m_InProgressPanel->SetActive(stage == Stage::InProgress);
    m_completedPanel->SetActive(stage == Stage::Completed);
}

void Crafting_UnlockedPipeline::ShowCompleted(const ItemPtr& item) {
    // Each as strong as its animation has left it.
    for (Graphic* glow : m_completedGlows) glow->SetColor(item->GetQualityColor().WithAlpha(glow->GetColor().a));
    ItemIcons::Show(*m_targetItemIconBG, *m_targetItemIcon, *item);
    ShowStage(Stage::Completed);
    m_pipelineHeadingText->SetText(GameText::Get("STR_COLLECT_ITEM"));
    m_pipelineSubHeadingText->SetText(GameText::Get("STR_NEW_ITEM_TO_COLLECT"));
    m_completedItemHolder->GetItemInfo().ShowItem(item);

    if (!WargearTutorialsChecker::IsCraftingCollectTutorialComplete()) {
        ZRInterventionSystem::Refresh();  // the lesson's last word leaves the player the choice
        WargearTutorialsChecker::UpdateTutorialFlags();
    }
    crafting_unlocked_pipeline::SetButton(*m_collectAndEquipButton,
                                          WargearTutorialsChecker::IsCraftingCollectTutorialComplete(), true);
    m_collectButton->SetHighlighted(!m_parentScreen->ItemHotlinkedAndMeetsRequirement(item));
}

void Crafting_UnlockedPipeline::ShowProgress(const InventoryItem& item) {
    const GameDataCrafting& pipelines = forge::Pipelines();
    const int pipeline = pipelines.GetCurrentlySelectedPipelineIndex();
    ShowStage(Stage::InProgress);
    UpdatePipelineTimer();
    ShowPromise(m_begunWith[pipeline] ? &*m_begunWith[pipeline] : nullptr);
    m_pipelineHeadingText->SetText(
        GameText::Format("STR_CRAFTING_NEW_X", crafting_unlocked_pipeline::NameOf(item.GetSubType())));
    ItemIcons::Show(*m_targetItemIconBG, *m_targetItemIcon, item.GetSubType());
    RefreshSlots(/*pipelineInProgress*/ true);
    m_skipCraftingCurrencyButton->SetHighlighted(!pipelines.IsCraftingTimeMoreThanHurryThreshold(pipeline));
}

void Crafting_UnlockedPipeline::ShowPreparation(ItemSubType subType) {
    const GameDataCrafting& pipelines = forge::Pipelines();
    const int pipeline = pipelines.GetCurrentlySelectedPipelineIndex();
    ShowStage(Stage::Preparing);
    m_pipelineHeadingText->SetText(
        GameText::Format("STR_PREPARING_NEW_X", crafting_unlocked_pipeline::NameOf(subType)));
    ItemIcons::Show(*m_targetItemIconBG, *m_targetItemIcon, subType);
    RefreshSlots(/*pipelineInProgress*/ false);

    const bool canFill = pipelines.GetNumAvailableCraftingSlots(pipeline) > 0;
    m_autoFillSlotButton->SetInteractable(canFill);
    const int targetGearScore = forge::Advisor().GetTargetGearScore(subType);
    const bool enough = pipelines.GetNumFilledCraftingSlots(pipeline) >= GameDataCrafting::kFewestIngredients;
    m_autoFillSlotButton->SetHighlighted(canFill && !enough);
    if (enough)
        ShowPreview(subType, targetGearScore);
    else
        ShowTooFewIngredients(targetGearScore);
}

void Crafting_UnlockedPipeline::ShowPreview(ItemSubType subType, int targetGearScore) {
    const ItemList ingredients = GetItemsInCraftingSlots();
    std::optional<CraftingRecipe> recipe = CraftingRecipe::FindBest(ingredients);
    if (recipe) recipe->ParseIngredients(ingredients);
    m_craftingParameters =
        recipe ? recipe->CalculateParams(subType, static_cast<float>(targetGearScore)) : std::nullopt;
    if (!m_craftingParameters) return ShowTooFewIngredients(targetGearScore);

    const CraftingRecipe::Parameters& parameters = *m_craftingParameters;
    m_pipelineSubHeadingText->SetText(
        GameText::GetFormattedDaysHoursMinsSecs("STR_CRAFTING_TIME", parameters.m_timeInSeconds));
    crafting_unlocked_pipeline::SetButton(*m_hardCurrencyButton, WargearTutorialsChecker::IsCraftingTutorialComplete(),
                                          true);
    crafting_unlocked_pipeline::SetButton(*m_softCurrencyButton, true, true);
    m_hardCurrencyButtonText->SetText(GameText::GetCurrencyString(ECurrencyType::Hard, parameters.m_hardCost));
    m_softCurrencyButtonText->SetText(GameText::GetCurrencyString(ECurrencyType::Soft, parameters.m_softCost));
    ShowPromise(&parameters);
}

void Crafting_UnlockedPipeline::ShowTooFewIngredients(int targetGearScore) {
    ShowPromise(nullptr);
    m_pipelineSubHeadingText->SetText(GameText::Get("STR_CRAFTING_ITEMS_TITLE_GOT_TEMPLATE"));
    m_minGearScore->Object().SetActive(targetGearScore > 0);
    m_minGearScore->SetText(GameText::Format("STR_NEED_GEAR_SCORE", targetGearScore));
    for (UINavButton* button : {m_hardCurrencyButton.Get(), m_softCurrencyButton.Get()})
        crafting_unlocked_pipeline::SetButton(*button, false, false);
    m_hardCurrencyButtonText->SetText("-");
    m_softCurrencyButtonText->SetText("-");
}

void Crafting_UnlockedPipeline::ShowPromise(const CraftingRecipe::Parameters* parameters) {
    m_qualityChance->SetActive(parameters);
    m_pvpChanceRoot->SetActive(parameters);
    m_minGearScore->Object().SetActive(parameters);
    m_facilities->Object().SetActive(parameters && parameters->m_wasCappedByForgeTier);
    if (!parameters) return;

    m_facilities->Refresh();
    const bool isMythical = parameters->m_quality == ItemQuality::Mythical;
    m_mythicalBar->SetActive(isMythical);
    for (size_t i = 0; i < m_chanceBars.size(); ++i) {
        const float chance = isMythical ? 0 : parameters->m_percentages[i];
        Image& bar = *m_chanceBars[i];
        bar.Object().Parent()->SetActive(chance > 0);
        bar.GetRect().SetSize(Axis::Horizontal, m_chanceBarWidth * chance);
    }
    m_pvpItemChance->SetFillAmount(parameters->m_pvpItemChance);
    m_minGearScore->SetText(GameText::Format("STR_MIN_GEAR_SCORE", parameters->m_minGearScore));
}

// The lesson's talks come first: the next one begins with the finished item, and only where none is still open.
void Crafting_UnlockedPipeline::OnFrame(float) {
    if (!WargearTutorialsChecker::IsCraftingCollectTutorialComplete()) EndGuidanceBeforeCompletion();
    UpdatePipelineTimer();
}

void Crafting_UnlockedPipeline::UpdatePipelineTimer() {
    const GameDataCrafting& pipelines = forge::Pipelines();
    const int pipeline = pipelines.GetCurrentlySelectedPipelineIndex();
    if (pipeline < 0) return;
    if (pipelines.GetPipelineCompleted(pipeline)) {
        if (!std::exchange(m_refresh, false)) return;
        m_parentScreen->RefreshAll();
        if (!WargearTutorialsChecker::IsCraftingCollectTutorialComplete()) TutorialCallOut::CloseCurrent();
        return;
    }
    if (!pipelines.GetPipelineIsInProgress(pipeline)) return;

    m_refresh = true;
    const int seconds = pipelines.GetPipelineTimeRemainingInSeconds(pipeline);
    if (std::exchange(m_shownSeconds, seconds) == seconds) return;
    m_pipelineSubHeadingText->SetText(GameText::GetFormattedDaysHoursMinsSecs("STR_TIME_REMAINING", seconds));
    m_skipCraftingCurrencyButtonText->SetText(pipelines.GetHurryCostText(pipeline));
}

// The new item of the first lesson must not appear behind what the armourer still says.
void Crafting_UnlockedPipeline::EndGuidanceBeforeCompletion() const {
    const GameDataCrafting& pipelines = forge::Pipelines();
    const int pipeline = pipelines.GetCurrentlySelectedPipelineIndex();
    if (pipeline < 0 || !pipelines.GetPipelineItem(pipeline) || !ZRUIDialogManager::IsDialogActive()) return;
    if (pipelines.GetPipelineTimeRemainingInSeconds(pipeline) > crafting_unlocked_pipeline::kSecondsWithoutGuidance)
        return;
    if (auto* popup = dynamic_cast<UIDialog_StoryPopup*>(ZRUIDialogManager::GetActiveDialog()))
        popup->CloseAndClearIntervention();
}

// ---- The crucibles

void Crafting_UnlockedPipeline::RefreshSlots(bool pipelineInProgress) {
    for (CraftingSlot* slot : m_slots) slot->Refresh(pipelineInProgress, /*forceLocked*/ false);
}

void Crafting_UnlockedPipeline::InitSlots() { RefreshSlots(/*pipelineInProgress*/ false); }

bool Crafting_UnlockedPipeline::PutItemInNextAvailableCraftingSlot(ItemPtr item) {
    GameDataCrafting& pipelines = forge::Pipelines();
    const int pipeline = pipelines.GetCurrentlySelectedPipelineIndex();
    for (CraftingSlot* slot : m_slots) {
        if (pipeline < 0 || !pipelines.IsSlotAvailable(pipeline, slot->GetIndex())) continue;
        pipelines.SetSlotItem(pipeline, slot->GetIndex(), std::move(item));
        slot->Refresh(/*pipelineInProgress*/ false, /*forceLocked*/ false);
        return true;
    }
    return false;
}

ItemList Crafting_UnlockedPipeline::GetItemsInCraftingSlots() const {
    const GameDataCraftingPipeline* pipeline = forge::Pipelines().GetCurrentlySelectedPipeline();
    ItemList items;
    if (!pipeline) return items;
    for (const CraftingSlot* slot : m_slots)
        if (const ItemPtr& item = pipeline->GetSlotItem(slot->GetIndex())) items.push_back(item);
    return items;
}

// ---- Choosing what to make

void Crafting_UnlockedPipeline::RefreshTemplateSelector() {
    ShowStage(Stage::ChoosingTemplate);
    m_pipelineHeadingText->SetText(GameText::Get("STR_CRAFTING_AREA_NO_TEMPLATE"));
    const ItemPtr& weakest = forge::Advisor().GetLowestGearScoreEquippedItem();
    if (m_initiateTemplateSelectorCounter > 0) BuildTemplateSelector();
    if (auto* area = m_templatesPanel->GetBelow<ScrollArea>(Hidden::Include))
        area->SetEnabled(WargearTutorialsChecker::IsCraftingTutorialComplete());
    MarkLowestGearScore(RefreshTemplatesAndFind(weakest ? weakest->GetSubType() : ItemSubType::None));
}

void Crafting_UnlockedPipeline::BuildTemplateSelector() {
    --m_initiateTemplateSelectorCounter;
    MarkLowestGearScore(nullptr);
    for (CraftingTemplate* old : m_templatesList->GetAllBelow<CraftingTemplate>(Hidden::Include))
        if (&old->Object() != m_templatesButtonTemplate) old->Object().DestroyNow();

    std::array<SceneObject*, InventoryItem::NumItemSubTypes> buttons{};
    for (int i = 0; i < InventoryItem::NumItemSubTypes; ++i) {
        const auto subType = static_cast<ItemSubType>(i);
        SceneObject& button = m_templatesButtonTemplate->Copy({.parent = m_templatesList});
        button.SetName(fmt::format("{} ({})", m_templatesButtonTemplate->Name(), EnumName(subType)));
        button.Get<CraftingTemplate>()->SetSubType(subType);
        buttons[i] = &button;
    }
    for (const ItemSubType subType : m_templateSortOrder)
        if (subType != ItemSubType::None)
            buttons.at(static_cast<size_t>(subType))->SetSiblingIndex(m_templatesList->ChildCount() - 1);

    const CraftingTemplate* focus = RefreshTemplatesAndFind(crafting_unlocked_pipeline::WhereToOpenTheList());
    if (auto* scrolling = m_templatesPanel->GetBelow<UIScrollRectFocus>(Hidden::Include); scrolling && focus)
        scrolling->SetSelectedItem(&focus->Object(), /*instant*/ true);
    if (auto* arrows = m_templatesPanel->GetBelow<ZRScrollPanelHintArrows>(Hidden::Include);
        arrows && !WargearTutorialsChecker::IsCraftingTutorialComplete())
        arrows->Hide();
}

CraftingTemplate* Crafting_UnlockedPipeline::RefreshTemplatesAndFind(ItemSubType subType) {
    CraftingTemplate* found = nullptr;
    for (CraftingTemplate* button : m_templatesList->GetAllBelow<CraftingTemplate>(Hidden::Include)) {
        if (&button->Object() == m_templatesButtonTemplate) continue;
        button->Refresh(/*filter*/ ItemSlot::None);
        if (button->GetSubType() == subType && button->Object().IsActive()) found = button;
    }
    return found;
}

void Crafting_UnlockedPipeline::MarkLowestGearScore(CraftingTemplate* button) {
    m_templatesPanelLowestGearScore->SetActive(button);
    m_templatesPanelLowestGearScore->SetParent(button ? &button->Object() : m_templatesPanel.Get(), Keep::LocalPlace);
}

void Crafting_UnlockedPipeline::ClearTemplate() {
    GameDataCrafting& pipelines = forge::Pipelines();
    const GameDataCraftingPipeline* pipeline = pipelines.GetCurrentlySelectedPipeline();
    if (!pipeline || !pipeline->IsIdle()) return;
    pipelines.ClearPipeline(pipelines.GetCurrentlySelectedPipelineIndex());
    m_parentScreen->RefreshAll();
}
