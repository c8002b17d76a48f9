#include "game/gamedata/hub/GameDataTimer.h"

#include <algorithm>
#include <string>

#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/online/BackEndTime.h"

void GameDataTimer::Begin(TimeSpan duration) {
    m_timeRemaining = std::max(duration, TimeSpan::Zero());
    m_lastUpdateTimestamp = BackEndTime::GetCurrentSyncedUTCTime();
    m_timesStarted = SaturatingAdd(m_timesStarted, 1);
}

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
    if (now < m_lastUpdateTimestamp) m_lastUpdateTimestamp = now;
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

void GameDataTimer::Load(const ZRKeyValueStore& store, std::string_view prefix) {
    const std::string key(prefix);
    *this = {};
    m_timeRemaining = TimeSpan::FromSeconds(std::max(0, store.GetInt(key + ".m_secondsRemaining")));
    m_lastUpdateTimestamp = store.GetDateTime(key + ".m_lastUpdate", m_lastUpdateTimestamp);
    m_timesStarted = std::max(0, store.GetInt(key + ".m_timesStarted"));
    UpdateTimer();
}

void GameDataTimer::Save(ZRKeyValueStore& store, std::string_view prefix) const {
    const std::string key(prefix);
    store.SetInt(key + ".m_secondsRemaining", m_timeRemaining.WholeSeconds());
    store.SetDateTime(key + ".m_lastUpdate", m_lastUpdateTimestamp);
    store.SetInt(key + ".m_timesStarted", m_timesStarted);
}
