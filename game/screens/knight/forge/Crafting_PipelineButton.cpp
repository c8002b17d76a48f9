#include "game/screens/knight/forge/Crafting_PipelineButton.h"

#include <utility>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/screens/knight/forge/Crafting_PipelineSelectionArea.h"
#include "game/screens/knight/forge/ForgeAccess.h"
#include "game/screens/knight/forge/ItemIcons.h"
#include "game/ui/screens/ZRUIScreenButton.h"

void Crafting_PipelineButton::Describe(Fields<Crafting_PipelineButton>& f) {
    f.Base<Component>();
    FIELD(m_parentArea);
    FIELD(m_availableText).Required();
    FIELD(m_lockedText).Required();
    FIELD(m_inProgressText).Required();
    FIELD(m_timeRemainingText).Required();
    FIELD(m_completedText).Required();
    FIELD(m_itemIconBG).Required();
    FIELD(m_itemIcon).Required();
    FIELD(m_selected).Required();
    FIELD(m_pipelineIndex);
    OPERATION(Select);
    OPERATION(Hurry);
}

void Crafting_PipelineButton::Refresh(bool selected) {
    m_selected->SetActive(selected);
    const GameDataCraftingPipeline& pipeline = forge::Pipelines().GetPipeline(m_pipelineIndex);
    if (pipeline.Completed()) return ShowState(State::Completed);
    if (pipeline.IsInProgress()) return ShowState(State::InProgress);
    if (pipeline.IsUnlocked()) return ShowState(State::Available);
    ShowState(State::Locked);
    ShowLock();
}

void Crafting_PipelineButton::ShowState(State state) {
    m_state = state;
    m_lockedText->Object().SetActive(state == State::Locked);
    m_availableText->Object().SetActive(state == State::Available);
    m_completedText->Object().SetActive(state == State::Completed);
    const bool forging = state == State::InProgress;
    m_inProgressText->Object().SetActive(forging);
    m_timeRemainingText->Object().SetActive(forging);
    if (ZRUIScreenButton* button = Object().Get<ZRUIScreenButton>()) button->SetInteractable(true);
    if (!forging) return ItemIcons::Hide(*m_itemIconBG, *m_itemIcon);

    ItemIcons::Show(*m_itemIconBG, *m_itemIcon, forge::Pipelines().GetPipelineItem(m_pipelineIndex)->GetSubType());
    m_shownSeconds = -1;
    UpdateInProgressState();
}

// Only the next one can be opened, and it says what for.
void Crafting_PipelineButton::ShowLock() {
    ZRUIScreenButton* button = Object().Get<ZRUIScreenButton>();
    const auto show = [&](std::string_view text, bool interactable) {
        m_lockedText->SetText(text);
        if (button) button->SetInteractable(interactable);
    };
    if (m_pipelineIndex != forge::Pipelines().GetFirstLockedPipeline())
        return show(GameText::Get("STR_FORGE_LOCKED"), false);

    const CoreValues::PUC& price = CoreValues::Get().PUCSlots.at(m_pipelineIndex);
    if (!price.VIP)
        return show(GameText::Format("STR_PIPELINE_AVAILABLE_FOR_X", price.H),
                    WargearTutorialsChecker::IsCraftingTutorialComplete());
    if (GameData::GetInstance().GetPlayerData().GetVIPLevel() < price.H)
        return show(GameText::Format("STR_ADDITIONAL_FORGE_PIPELINE", price.H), false);
    forge::Pipelines().UnlockPipeline(m_pipelineIndex);
    Refresh(false);
}

void Crafting_PipelineButton::Select() {
    if (m_parentArea) m_parentArea->SelectPipeline(m_pipelineIndex);
}

void Crafting_PipelineButton::Hurry(int pipelineIndex) {
    if (m_parentArea) m_parentArea->SkipCrafting(pipelineIndex);
}

void Crafting_PipelineButton::OnFrame(float) {
    if (m_state == State::InProgress) UpdateInProgressState();
}

void Crafting_PipelineButton::UpdateInProgressState() {
    const GameDataCrafting& pipelines = forge::Pipelines();
    if (!pipelines.GetPipelineIsInProgress(m_pipelineIndex)) {
        if (m_parentArea) m_parentArea->Refresh();
        return;
    }
    const int seconds = pipelines.GetPipelineTimeRemainingInSeconds(m_pipelineIndex);
    if (std::exchange(m_shownSeconds, seconds) == seconds) return;
    m_timeRemainingText->SetText(GameText::GetDaysHoursMinsSecs(pipelines.GetPipelineTimeRemaining(m_pipelineIndex)));
}
