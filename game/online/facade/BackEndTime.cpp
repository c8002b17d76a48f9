#include "game/online/facade/BackEndTime.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "game/foundation/text/ZRTimeZone.h"
#include "game/online/calls/NLogEventRequest.h"
#include "game/online/facade/BackEnd.h"

DateTime BackEndTime::GetCurrentSyncedUTCTime() {
    const BackEnd* backEnd = BackEnd::GetInstance();
    return backEnd && backEnd->GetTime().m_bTimeCheckValid ? backEnd->GetTime().ServerTime() : DateTime::UtcNow();
}

DateTime BackEndTime::GetCurrentSyncedLocalTime() {
    const BackEnd* backEnd = BackEnd::GetInstance();
    if (!backEnd || !backEnd->GetTime().m_bTimeCheckValid) return DateTime::Now();
    const DateTime utc = GetCurrentSyncedUTCTime();
    return utc + ZRTimeZone::GetUtcOffset(utc);
}

TimeSpan BackEndTime::TimeUntil(DateTime utc) { return std::max(utc - GetCurrentSyncedUTCTime(), TimeSpan::Zero()); }

bool BackEndTime::IsImpossiblyLate(DateTime pastUtc, DateTime nowUtc) {
    return pastUtc - nowUtc > TimeSpan::FromDays(1);
}

DateTime BackEndTime::ServerTime() const { return DateTime::UtcNow().AddMilliseconds(m_dLocalClockOffsetMS); }

void BackEndTime::Update() {
    if (!m_bTimeCheckNeeded || Time::UnscaledNow() < m_noRequestBefore) return;
    m_bTimeCheckNeeded = false;
    NLogEventRequest("GetTime").Send<NTypedResponse>([asked = DateTime::UtcNow()](const NTypedResponse* reply) {
        // An answer that was on its way while the game was put aside tells an old time.
        constexpr TimeSpan kStale = TimeSpan::FromMinutes(1);
        const bool isFresh = DateTime::UtcNow() - asked < kStale;
        if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->GetTime().OnGetTime(isFresh ? reply : nullptr);
    });
}

void BackEndTime::OnGetTime(const NTypedResponse* reply) {
    constexpr float kWaitAfterFailure = 30;  // seconds; events and duels are closed until then
    const std::optional<double> utc = reply ? reply->BaseData().GetDouble("utc") : std::nullopt;
    if (!utc) {
        m_bTimeCheckNeeded = !m_bTimeCheckValid;
        m_noRequestBefore = Time::UnscaledNow() + kWaitAfterFailure;
        return;
    }
    m_dLocalClockOffsetMS = (DateTime::UnixEpoch().AddMilliseconds(*utc) - DateTime::UtcNow()).TotalMilliseconds();
    m_bTimeCheckValid = true;
}
