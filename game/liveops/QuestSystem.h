#pragma once

class AttackableObject;
struct AttackInfo;

enum class EQuestEvent { Kill, PeriodicChallenge };

struct QuestTypeKill {
    enum class EType { Any, SmallHumanoid, Vehicle, Melee };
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

private:
    bool m_active = true;
};
