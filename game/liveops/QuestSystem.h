#pragma once

enum class EQuestEvent { PeriodicChallenge };

// The player's quests. They rest while a borrowed knight is played.
class QuestSystem {
public:
    bool IsActive() const { return m_active; }
    void SetActive(bool active) { m_active = active; }
    void HandleQuestEvent(EQuestEvent) {}
    void ResetToInitialState() {}

private:
    bool m_active = true;
};
