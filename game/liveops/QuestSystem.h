#pragma once

#include <vector>

class AttackableObject;
struct AttackInfo;

enum class EQuestEvent { Kill, PeriodicChallenge, Massacre, Mission, MissionChallenge, PatrolMission };

struct QuestTypeKill {
    enum class EType { Any, SmallHumanoid, Vehicle, Melee };
};

struct QuestSlot {
    bool IsCompleted = false;
};

// The player's quests. They rest while a borrowed knight is played.
class QuestSystem {
public:
    bool IsActive() const { return m_active; }
    void SetActive(bool active) { m_active = active; }
    void HandleQuestEvent(EQuestEvent) {}
    void HandleQuestEvent(EQuestEvent, const AttackableObject& /*killed*/, const AttackInfo*) {}
    void HandleQuestEvent(EQuestEvent, QuestTypeKill::EType) {}
    void ResetToInitialState() {}
    void Process() {}
    std::vector<QuestSlot>& GetSlots() { return m_slots; }
    void OnDeath() {}

private:
    bool m_active = true;
    std::vector<QuestSlot> m_slots;
};
