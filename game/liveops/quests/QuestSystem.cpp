/*
 * Fills a fixed set of slots with quests drawn from a shared list of definitions, and passes on to
 * those quests what happens in the game. The definitions belong to the caller and carry the mark
 * of a spent quest, while the slots hold the quests in play. Process must run regularly, for it is
 * what makes the unlocked slots look for a finished quest and then for a new one. Saving and
 * loading go through the definitions first and the slots after them.
 */
#include "game/liveops/quests/QuestSystem.h"

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/rewards/WeightedDraw.h"

namespace quest_system {

// One slot is made for each entry, and this order is also the order in which slots are processed,
// saved and listed. Designated initialisers have to follow the order of the fields in Rules.
constexpr QuestSlot::Rules kSlots[] = {
    {.slot = EQuestSlot::Progress,
     .unlockLevel = 1,
     .slotNameStringId = "STR_QUESTSLOT_PROGRESSION",
     .rewardSetId = "Quest_Progress"},
    {.slot = EQuestSlot::Daily,
     .unlockLevel = 5,
     .slotNameStringId = "STR_QUESTSLOT_DAILY",
     .slotUnlockStringId = "STR_LEVELUPREWARD_QUESTSLOT_DAILY",
     .rewardSetId = "Quest_Daily",
     .usesTimer = true},
    {.slot = EQuestSlot::Weekly,
     .unlockLevel = 15,
     .slotNameStringId = "STR_QUESTSLOT_WEEKLY",
     .slotUnlockStringId = "STR_LEVELUPREWARD_QUESTSLOT_WEEKLY",
     .rewardSetId = "Quest_Weekly",
     .usesTimer = true},
    {.slot = EQuestSlot::VIP,
     .unlockLevel = 10,
     .slotNameStringId = "STR_QUESTSLOT_VIP",
     .slotUnlockStringId = "STR_LEVELUPREWARD_QUESTSLOT_VIP",
     .rewardSetId = "Quest_VIP"},
};

}  // namespace quest_system

// Both the list of definitions and this object are held by reference, by the system and by its
// slots, so the list must outlive the system.
QuestSystem::QuestSystem(QuestDefs& questDefs) : m_questDefs(questDefs) {
    ResetToInitialState();
    GameData::GetInstance().RegisterSaveGameHandlers(*this);
    for (const QuestSlot::Rules& rules : quest_system::kSlots)
        m_questSlots.push_back(std::make_shared<QuestSlot>(*this, rules));
}

// Screens may keep a slot alive beyond this point, and its reference to the system would then
// dangle, so each slot is told while the system still exists.
QuestSystem::~QuestSystem() {
    for (const auto& slot : m_questSlots) slot->Abandon();
}

void QuestSystem::ResetToInitialState() {
    for (const auto& definition : m_questDefs) definition->Reset();
}

void QuestSystem::Load(const ZRKeyValueStore& store) {
    for (const auto& definition : m_questDefs) definition->LoadDef(store);
    for (const auto& slot : m_questSlots) slot->Load(store);
}

void QuestSystem::Save(ZRKeyValueStore& store) {
    for (const auto& definition : m_questDefs) definition->SaveDef(store);
    for (const auto& slot : m_questSlots) slot->Save(store);
}

bool QuestSystem::IsRunning() const {
    return m_active && GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::Quests);
}

void QuestSystem::Process() {
    if (!IsRunning()) return;
    for (const auto& slot : m_questSlots) {
        if (!slot->IsUnlocked()) continue;
        slot->CheckForCompletion();
        slot->CheckForNewQuest();
    }
}

// Goes by the slot's own flag, so a quest that has just reached its target still counts as active
// until its slot has noted it. Empty and locked slots count in neither number.
int QuestSystem::CountQuests(bool completed) const {
    return static_cast<int>(std::ranges::count_if(m_questSlots, [&](const auto& slot) {
        return slot->GetQuest() && slot->IsCompleted() == completed && slot->IsUnlocked();
    }));
}

void QuestSystem::HandleQuestEvent(EQuestEvent evt, const QuestEventParam& param1, const QuestEventParam& param2) {
    if (!IsRunning()) return;
    // Here the quest itself is asked, so it gets no more events once it reports that it is done,
    // even if its slot has not noted it yet.
    for (const auto& slot : m_questSlots)
        if (slot->GetQuest() && slot->IsUnlocked() && !slot->GetQuest()->IsCompleted())
            slot->GetQuest()->HandleQuestEvent(evt, param1, param2);
}

void QuestSystem::OnDeath() {
    if (!m_active) return;
    for (const auto& slot : m_questSlots)
        if (slot->GetQuest() && !slot->IsCompleted() && slot->GetQuest()->IsResetOnDeath()) slot->GetQuest()->Reset();
}

QuestTypeBase* QuestSystem::GetQuestDef(std::string_view id) const {
    const auto found = std::ranges::find(m_questDefs, id, &QuestTypeBase::GetQuestDefID);
    return found == m_questDefs.end() ? nullptr : found->get();
}

bool QuestSystem::CanBeDrawn(const QuestTypeBase& definition, EQuestSlot slot) const {
    // Compared by ID, since a slot's quest is a different object from its definition. A completed
    // quest that is still in its slot blocks a second draw too.
    const auto isHeld = [&](const auto& other) {
        return other->GetQuest() && other->GetQuest()->GetQuestDefID() == definition.GetQuestDefID();
    };
    return definition.IsQuestValidForSlot(slot) && std::ranges::none_of(m_questSlots, isHeld) &&
           definition.IsQuestValid();
}

std::shared_ptr<QuestTypeBase> QuestSystem::CreateQuest(EQuestSlot slot) const {
    std::vector<const QuestTypeBase*> candidates;
    for (const auto& definition : m_questDefs) {
        if (!CanBeDrawn(*definition, slot)) continue;
        // The first definition that passes wins: if the first is held and the second is not yet
        // valid, the third is handed out.
        if (slot == EQuestSlot::Progress) return definition->Instantiate(slot);  // these come in their order
        candidates.push_back(definition.get());
    }
    const int drawn = WeightedDraw(
        candidates, [](const auto*) { return true; }, [](const auto* quest) { return quest->GetWeight(); },
        [](float total) { return SharedRandom::Range(0.f, total); });
    // A negative index means that nothing was drawn and must not reach the list. The result is
    // also null for a quest class that keeps the base Instantiate.
    return drawn < 0 ? nullptr : candidates[drawn]->Instantiate(slot);
}

std::string_view QuestSystem::GetQuestSlotUnlockStringId(int playerLevel) const {
    // Only an exact match counts: level 5 gives the daily slot's text, level 6 gives none, and
    // level 1 finds the progress slot, whose text is empty.
    const auto found = std::ranges::find(m_questSlots, playerLevel, &QuestSlot::UnlockLevel);
    return found == m_questSlots.end() ? std::string_view() : (*found)->GetUnlockDescriptionId();
}
