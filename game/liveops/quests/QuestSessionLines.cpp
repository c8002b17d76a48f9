/*
 * Provides session lines that set, finish and check quests in the running game.
 * RegisterQuestSessionLines ties each wording to a function, which reads its arguments by position
 * and reaches the slots through GameData's QuestSystem. Actions report trouble through
 * Session::Fail, while checks return a Finding with the result and a text.
 */
#include <algorithm>

#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/gamedata/hub/GameData.h"
#include "game/liveops/quests/QuestSystem.h"

namespace quest_lines {

void SetQuest(Session& session, const SessionArguments& line) {
    const QuestSystem& quests = GameData::GetInstance().GetQuestSystem();
    const QuestTypeBase* definition = quests.GetQuestDef(line.Text(0));
    if (!definition) return session.Fail("there is no such quest");
    // The first slot that accepts the quest's type gets it, and TakeQuest replaces whatever that
    // slot held.
    for (const auto& slot : quests.GetQuestSlots())
        if (definition->IsQuestValidForSlot(slot->GetQuestSlotType()))
            return slot->TakeQuest(definition->Instantiate(slot->GetQuestSlotType()));
    session.Fail("no slot takes that quest");
}

// Returns null when no slot has the named type, which each caller has to handle.
QuestSlot* SlotOfLine(const SessionArguments& line) {
    const auto& slots = GameData::GetInstance().GetQuestSystem().GetQuestSlots();
    const auto found = std::ranges::find(slots, EnumFromName<EQuestSlot>(line.Text(0)), &QuestSlot::GetQuestSlotType);
    return found == slots.end() ? nullptr : found->get();
}

void FinishQuest(Session& session, const SessionArguments& line) {
    if (QuestSlot* slot = SlotOfLine(line)) return slot->CheatSkip();
    session.Fail("there is no such slot");
}

Finding CheckQuest(Session&, const SessionArguments& line) {
    const QuestSlot* slot = SlotOfLine(line);
    if (!slot || !slot->GetQuest()) return {false, "that slot is empty"};
    const std::string& id = slot->GetQuest()->GetQuestDefID();
    // Without an ID any quest will do. The text names the quest found, whether the check passes or
    // not.
    return {!line.Has(1) || id == line.Text(1), "it holds " + id};
}

Finding CheckBegun(Session&, const SessionArguments& line) {
    const QuestSlot* slot = SlotOfLine(line);
    if (!slot || !slot->GetQuest()) return {false, "that slot is empty"};
    // A finished quest counts as begun even if its bar is empty, as with a mission that has no
    // star goal.
    return {slot->IsCompleted() || slot->GetQuest()->GetProgressBarValue() > 0,
            slot->GetQuest()->GetFormattedDescription() + ": " + slot->GetQuest()->GetFormattedProgress()};
}

Finding CheckDone(Session&, const SessionArguments& line) {
    const QuestSlot* slot = SlotOfLine(line);
    // A missing slot is reported as not done rather than as an error of its own.
    const bool isDone = slot && slot->IsCompleted();
    return {isDone, isDone ? "it is done" : "it is not done"};
}

}  // namespace quest_lines

void RegisterQuestSessionLines() {
    // SLOT and ID mark the arguments, which the functions read from index 0; the ID in brackets
    // may be left out.
    SessionTable::AddAction("set quest ID", quest_lines::SetQuest);
    SessionTable::AddAction("finish quest SLOT", quest_lines::FinishQuest);
    SessionTable::AddCheck("quest SLOT [ID]", quest_lines::CheckQuest);
    SessionTable::AddCheck("quest begun SLOT", quest_lines::CheckBegun);
    SessionTable::AddCheck("quest done SLOT", quest_lines::CheckDone);
}
