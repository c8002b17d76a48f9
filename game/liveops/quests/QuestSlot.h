#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "game/foundation/data/DateTime.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/liveops/quests/QuestTypeBase.h"

class QuestSystem;

// Holds one quest at a time, and the reward that was drawn with it. Moments are UTC, by the server's clock.
class QuestSlot {
public:
    struct Rules {
        EQuestSlot slot = EQuestSlot::Progress;
        int unlockLevel = 1;  // of the player
        std::string_view slotNameStringId;
        std::string_view slotUnlockStringId;  // for the level-up screen; may be empty
        std::string_view rewardSetId;
        bool usesTimer = false;  // a new quest comes every day or week, and takes the place of an unfinished one
    };

    QuestSlot(QuestSystem& questSystem, const Rules& rules);

    bool IsUnlocked() const;
    bool IsCompleted() const { return m_completed; }
    const std::shared_ptr<QuestTypeBase>& GetQuest() const { return m_activeQuest; }
    const RewardPtr& GetReward() const { return m_reward; }
    bool UsesTimer() const { return m_rules.usesTimer; }
    EQuestSlot GetQuestSlotType() const { return m_rules.slot; }
    int UnlockLevel() const { return m_rules.unlockLevel; }
    std::string_view GetUnlockDescriptionId() const { return m_rules.slotUnlockStringId; }

    std::string GetTitle() const;
    std::string GetLockedMessage() const;
    std::string GetNoQuestMessage() const;
    std::string GetTimerString() const;

    void CheckForCompletion();
    void CheckForNewQuest();
    void CreateQuest() { TakeQuest(nullptr); }
    void TakeQuest(std::shared_ptr<QuestTypeBase> quest);  // draws one if none is given
    void CollectReward();                                  // of a completed quest, which makes room for the next
    void CheatSkip() { m_cheatSkip = true; }
    void Abandon();  // when its system ends, for a screen may still show it

    void Load(const ZRKeyValueStore& store);
    void Save(ZRKeyValueStore& store) const;

private:
    void AnnounceCompletion() const;
    void RecordCollection() const;
    DateTime EndOfPeriod() const;
    bool IsPeriodOver() const;

    QuestSystem& m_questSystem;
    const Rules m_rules;
    const std::string m_savePrefix;
    std::shared_ptr<QuestTypeBase> m_activeQuest;  // may be none
    RewardPtr m_reward;                            // may be none
    DateTime m_expiryTime;
    bool m_completed = false;  // and not yet collected
    bool m_cheatSkip = false;  // a developer wants the quest done, or a new one in an empty slot
};
