/*
 * Counts down a duration against the synced UTC clock, with no tick of its own. It keeps the time
 * left and the moment that figure was last brought up to date, and reading the timer subtracts
 * what has passed since. That is why const methods change these two fields. Saving stores both, so
 * the countdown goes on while the game is closed.
 */
#include "game/gamedata/hub/GameDataTimer.h"

#include <algorithm>
#include <string>

#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/online/facade/BackEndTime.h"

// A negative duration gives a timer that has already run out, but the start is still counted.
void GameDataTimer::Begin(TimeSpan duration) {
    m_timeRemaining = std::max(duration, TimeSpan::Zero());
    m_lastUpdateTimestamp = BackEndTime::GetCurrentSyncedUTCTime();
    m_timesStarted = SaturatingAdd(m_timesStarted, 1);
}

// Ends the countdown but keeps the number of starts, which CompletelyReset also clears.
void GameDataTimer::Skip() {
    m_timeRemaining = TimeSpan::Zero();
    m_lastUpdateTimestamp = BackEndTime::GetCurrentSyncedUTCTime();
}

void GameDataTimer::CompletelyReset() {
    Skip();
    m_timesStarted = 0;
}

void GameDataTimer::UpdateTimer() const {
    if (m_timeRemaining <= TimeSpan::Zero()) return;
    const DateTime now = BackEndTime::GetCurrentSyncedUTCTime();
    // If the clock went back, counting resumes from the new time; otherwise the timer would stand
    // still until the old stamp was reached again.
    if (now < m_lastUpdateTimestamp) m_lastUpdateTimestamp = now;
    // Under a second nothing moves, the stamp included, so the fraction is charged later.
    if (now - m_lastUpdateTimestamp >= TimeSpan::FromSeconds(1)) CatchUpTo(now);
}

void GameDataTimer::UpdateTimerContinuously() const {
    if (m_timeRemaining > TimeSpan::Zero()) CatchUpTo(BackEndTime::GetCurrentSyncedUTCTime());
}

void GameDataTimer::CatchUpTo(DateTime now) const {
    m_timeRemaining = std::max(m_timeRemaining - (now - m_lastUpdateTimestamp), TimeSpan::Zero());
    m_lastUpdateTimestamp = now;
}

TimeSpan GameDataTimer::GetTimeRemaining() const {
    UpdateTimer();
    return m_timeRemaining;
}

TimeSpan GameDataTimer::GetContinuousTimeRemaining() const {
    UpdateTimerContinuously();
    return m_timeRemaining;
}

DateTime GameDataTimer::GetCompletionTime() const {
    return BackEndTime::GetCurrentSyncedUTCTime() + GetTimeRemaining();
}

// Load and Save share this list, which keeps their keys the same. The seconds come separately
// because the member is a TimeSpan.
void GameDataTimer::VisitKeys(auto& self, const auto& visit, int& secondsRemaining) {
    visit(".m_secondsRemaining", secondsRemaining, kSavedCount);
    visit(".m_lastUpdate", self.m_lastUpdateTimestamp);
    visit(".m_timesStarted", self.m_timesStarted, kSavedCount);
}

void GameDataTimer::Load(const ZRKeyValueStore& store, std::string_view prefix) {
    *this = {};
    int seconds = 0;
    VisitKeys(*this, SavedKeyReader{.store = store, .prefix = std::string(prefix), .keepsMissing = true}, seconds);
    m_timeRemaining = TimeSpan::FromSeconds(seconds);
    // Charges the time that passed since the save.
    UpdateTimer();
}

void GameDataTimer::Save(ZRKeyValueStore& store, std::string_view prefix) const {
    int seconds = m_timeRemaining.WholeSeconds();
    VisitKeys(*this, SavedKeyWriter{store, std::string(prefix)}, seconds);
}
