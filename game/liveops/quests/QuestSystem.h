#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "game/gamedata/hub/ISaveGameHandler.h"
#include "game/liveops/quests/QuestSlot.h"

// The player's quests: it fills the four slots from QuestsData, and tells their quests what the player does. They rest
// during the prologue.
class QuestSystem final : public ISaveGameHandler {
public:
    using QuestDefs = ZRSerializableList<QuestTypeBase>;

    explicit QuestSystem(QuestDefs& questDefs);  // registers with the game data
    ~QuestSystem() override;

    void ResetToInitialState();  // the definitions, which outlive a reset of the game
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    void Process();  // every frame of the hangar and of a mission
    void HandleQuestEvent(EQuestEvent evt, const QuestEventParam& param1 = {}, const QuestEventParam& param2 = {});
    void OnDeath();  // of the player, in a mission
    bool IsActive() const { return m_active; }
    void SetActive(bool active) { m_active = active; }

    QuestTypeBase* GetQuestDef(std::string_view id) const;
    std::shared_ptr<QuestTypeBase> CreateQuest(EQuestSlot slot) const;  // none when there is nothing to do

    // Shared, since a screen may still show a slot after the game was reset.
    const std::vector<std::shared_ptr<QuestSlot>>& GetQuestSlots() const { return m_questSlots; }
    // In open slots. What is completed has yet to be collected.
    int GetNumActiveQuests() const { return CountQuests(false); }
    int GetNumCompletedQuests() const { return CountQuests(true); }
    std::string_view GetQuestSlotUnlockStringId(int playerLevel) const;  // empty when no slot opens

private:
    bool IsRunning() const;
    bool CanBeDrawn(const QuestTypeBase& definition, EQuestSlot slot) const;
    int CountQuests(bool completed) const;

    QuestDefs& m_questDefs;
    std::vector<std::shared_ptr<QuestSlot>> m_questSlots;
    bool m_active = true;
};
