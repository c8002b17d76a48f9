#pragma once

#include <vector>

// One step by which the player is guided through the front end.
struct ZRUIIIntervention {
    bool IsCompleted() const { return m_completed; }

    int m_saveID = 0;
    bool m_completed = false;
};

// All interventions of the game.
struct ZRUIIInterventionData {
    const ZRUIIIntervention* GetInterventionBySaveID(int saveID) const {
        for (const ZRUIIIntervention& intervention : m_interventions)
            if (intervention.m_saveID == saveID) return &intervention;
        return nullptr;
    }

    std::vector<ZRUIIIntervention> m_interventions;
};
