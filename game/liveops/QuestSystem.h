#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/data/DateTime.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/liveops/QuestTypes.h"

class AttackableObject;
class InventoryItem;
struct AttackInfo;

enum class EQuestSlot { Progress, AlwaysOn, Daily, Weekly, VIP };

// Holds one quest at a time.
class QuestSlot {
public:
    bool IsUnlocked() const;
    bool IsCompleted() const { return m_completed; }

    std::string GetTitle() const;
    std::string GetLockedMessage() const;
    std::string GetNoQuestMessage() const;
    std::string GetTimerString() const;

    void CollectReward();  // of a completed quest, which makes room for the next
    void CheatSkip() { m_completed = m_activeQuest != nullptr; }

    EQuestSlot m_slot = EQuestSlot::Progress;
    int m_unlockLevel = 1;  // of the player
    std::string m_slotNameStringId = "STR_QUESTSLOT_PROGRESSION";
    bool m_usesTimer = false;
    DateTime m_expiryTime;  // UTC
    std::shared_ptr<QuestTypeBase> m_activeQuest;
    bool m_completed = false;  // and not yet collected
    RewardPtr m_reward;
};

// The player's quests. They rest while a borrowed knight is played. None are handed out yet.
class QuestSystem {
public:
    bool IsActive() const { return m_active; }
    void SetActive(bool active) { m_active = active; }
    void HandleQuestEvent(EQuestEvent) {}
    void HandleQuestEvent(EQuestEvent, const AttackableObject& /*killed*/, const AttackInfo*) {}
    void HandleQuestEvent(EQuestEvent, QuestTypeKill::EType) {}
    void HandleQuestEvent(EQuestEvent, const InventoryItem& /*crafted*/) {}
    void HandleQuestEvent(EQuestEvent, QuestTypeComplete::EComplete, std::string_view /*what*/ = {}) {}
    void ResetToInitialState() {}
    void Process() {}
    void OnDeath() {}

    // Shared, since a screen may still show a slot after the game was reset.
    std::vector<std::shared_ptr<QuestSlot>>& GetSlots() { return m_slots; }
    int GetNumActiveQuests() const { return CountQuests(false); }
    int GetNumCompletedQuests() const { return CountQuests(true); }
    std::string_view GetQuestSlotUnlockStringId(int /*playerLevel*/) const { return {}; }

private:
    int CountQuests(bool completed) const {
        return static_cast<int>(std::ranges::count_if(m_slots, [&](const auto& slot) {
            return slot->IsUnlocked() && slot->m_activeQuest && slot->m_completed == completed;
        }));
    }

    bool m_active = true;
    std::vector<std::shared_ptr<QuestSlot>> m_slots;
};
