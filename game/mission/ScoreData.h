#pragma once

#include <string>

#include "game/foundation/data/TimeSpan.h"
#include "game/foundation/text/GameText.h"

// A mission's score, and how its times are written.
class ScoreData {
public:
    static std::string FormatTimeSpan(TimeSpan ts, bool forTimer) {
        if (ts.Days() != 0) return GameText::GetDays(ts.Days());
        return GameText::Format(forTimer ? "STR_TIMESPAN_BUTTON_TIMER" : "STR_TIMESPAN", ts.Hours(), ts.Minutes(),
                                ts.Seconds());
    }
};
