#pragma once

#include <string>

#include "engine/core/PerRun.h"
#include "game/foundation/data/TimeSpan.h"
#include "game/foundation/text/GameText.h"
#include "game/items/Forward.h"

// A mission's score, and how its times are written.
class ScoreData {
public:
    struct Results {
        int m_totalScore = 0;
    };

    static Results& GetResults() { return PerRun<Results>(); }  // of the last mission

    static std::string FormatTimeSpan(TimeSpan ts, bool forTimer) {
        if (ts.Days() != 0) return GameText::GetDays(ts.Days());
        return GameText::Format(forTimer ? "STR_TIMESPAN_BUTTON_TIMER" : "STR_TIMESPAN", ts.Hours(), ts.Minutes(),
                                ts.Seconds());
    }

    static ScoreData& GetInstance() { return PerRun<ScoreData>(); }
    bool HasValidCheckpoint() const { return m_checkpointIndex > 0; }
    void AddLootItem(ItemPtr item) { m_lootItems.push_back(std::move(item)); }

    int m_checkpointIndex = 0;
    ItemList m_lootItems;  // picked up in this mission
};
