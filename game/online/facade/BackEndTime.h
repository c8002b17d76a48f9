#pragma once

#include "game/foundation/data/DateTime.h"

class NTypedResponse;

// Keeps the game's clock in step with its server's, so that a wrong clock in the device moves no event and no timer.
// The server is asked once after each login and each return to the game.
class BackEndTime {
public:
    // The clock of all saved timers: the device's, until the server has told the time.
    static DateTime GetCurrentSyncedUTCTime();
    static DateTime GetCurrentSyncedLocalTime();
    static TimeSpan TimeUntil(DateTime utc);  // never negative
    // A past moment that is to come in more than a day was noted by a clock that was ahead. Nothing may wait for it.
    static bool IsImpossiblyLate(DateTime pastUtc, DateTime nowUtc = GetCurrentSyncedUTCTime());

    void CheckTime() { m_bTimeCheckValid = false, m_bTimeCheckNeeded = true, m_noRequestBefore = 0; }
    void InvalidateTimeCheck() { m_bTimeCheckValid = false; }
    bool IsSyncedTimeValid() const { return m_bTimeCheckValid; }
    void Update();  // while logged in
    void OnGetTime(const NTypedResponse* reply);
    DateTime ServerTime() const;  // by the last answer

private:
    bool m_bTimeCheckValid = false;
    bool m_bTimeCheckNeeded = true;
    double m_noRequestBefore = 0;      // unscaled seconds; after a request that failed
    double m_dLocalClockOffsetMS = 0;  // the server's time less the device's when the answer came; both UTC
};
