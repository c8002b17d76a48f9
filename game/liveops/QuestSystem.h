#pragma once

// The player's quests. They rest while a borrowed knight is played.
class QuestSystem {
public:
    bool IsActive() const { return m_active; }
    void SetActive(bool active) { m_active = active; }
    void ResetToInitialState() {}

private:
    bool m_active = true;
};
