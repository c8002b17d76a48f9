/*
 * Asks a player who is about to quit or restart whether to give up the loot at stake. Ask fills
 * the listed dialog through SetUp, ties the caller's goAhead to button A of the definition and
 * queues it; the wording depends on where the question is asked, on what the player wants to do
 * and on whether one item or several would be lost.
 */
#include "game/screens/mission/UIDialog_LootReviveNag.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/screens/mission/LostLootDisplay.h"
#include "game/shell/Global.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

void UIDialog_LootReviveNag::Describe(Fields<UIDialog_LootReviveNag>& f) {
    f.Base<ZRUIDefaultDialog>();
    FIELD(m_textMessage1).Required();
    FIELD(m_textMessage2).Required();
    FIELD(m_lostLootDisplay).Required();
}

bool UIDialog_LootReviveNag::Ask(ZRUIDialogDefinition& definition, const ItemList& loot, Question question) {
    // With nothing to lose, no dialog is queued and goAhead is dropped uncalled, so on false the
    // caller has to go ahead itself.
    if (loot.empty()) return false;
    auto* nag = ZRUIDialogManager::GetListedDialog<UIDialog_LootReviveNag>("UIDialog_LootReviveNag");
    definition.SetDialog(nag);
    if (nag) nag->SetUp(loot, question.location, question.function);
    // The definition may be used again, and an earlier goAhead left on the button would run as
    // well.
    definition.m_onButtonA.RemoveAllListeners();
    definition.m_onButtonA.Listen(definition, std::move(question.goAhead));
    ZRUIDialogManager::QueueDialog(&definition, ZRUIDialogManager::BackgroundMode::Blur, 0);
    return true;
}

void UIDialog_LootReviveNag::SetUp(ItemList loot, ELootNagLocation location, ELootNagFunction function) {
    m_location = location;
    m_function = function;
    // The base's own message is blanked, as the two labels below carry the text.
    SetMessage("", "");
    m_lostLootDisplay->Show(loot);
    const bool one = loot.size() == 1;
    const bool restart = function == ELootNagFunction::Restart;
    switch (location) {
    case ELootNagLocation::PauseScreen:
        m_textMessage1->SetText(
            GameText::Get(one ? "STR_SAVELOOT_QUITEARLY_RECOVER_1" : "STR_SAVELOOT_QUITEARLY_RECOVER_MANY"));
        m_textMessage2->SetText(
            GameText::Get(restart ? "STR_SAVELOOT_QUITEARLY_RESTART" : "STR_SAVELOOT_QUITEARLY_QUIT"));
        break;
    case ELootNagLocation::FailureScreen:
        m_textMessage1->SetText(
            GameText::Get(one ? "STR_SAVELOOT_FAILURE_RECOVER_1" : "STR_SAVELOOT_FAILURE_RECOVER_MANY"));
        m_textMessage2->SetText(GameText::Get(restart ? "STR_SAVELOOT_FAILURE_RESTART" : "STR_SAVELOOT_FAILURE_QUIT"));
        break;
    }
}

void UIDialog_LootReviveNag::OnFrame(float) {
    if (Global::BackButtonPressed()) Close();
}
