#pragma once

#include <string_view>

#include "game/foundation/data/DateTime.h"

class ZRKeyValueStore;

// A countdown by the synced wall clock, which goes on while the game is closed. Asking it brings it up to date.
class GameDataTimer {
public:
    void Begin(TimeSpan duration);
    void Skip();
    void CompletelyReset();  // also forgets how often it was started
    int GetNumTimesStarted() const { return m_timesStarted; }

    // In steps of at least a second. A clock that goes back gives no time back.
    void UpdateTimer() const;
    TimeSpan GetTimeRemaining() const;
    DateTime GetCompletionTime() const;  // UTC
    bool IsActive() const { return GetTimeRemaining() > TimeSpan::Zero(); }

    // Smoothly, for progress bars. A clock that goes back lengthens the wait.
    void UpdateTimerContinuously() const;
    TimeSpan GetContinuousTimeRemaining() const;

    void Load(const ZRKeyValueStore& store, std::string_view prefix);
    void Save(ZRKeyValueStore& store, std::string_view prefix) const;

private:
    static void VisitKeys(auto& self, const auto& visit, int& secondsRemaining);
    void CatchUpTo(DateTime now) const;

    mutable TimeSpan m_timeRemaining;  // as of the stamp
    mutable DateTime m_lastUpdateTimestamp{2000, 1, 1};
    int m_timesStarted = 0;
};
