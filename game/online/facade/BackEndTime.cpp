#include "game/online/facade/BackEndTime.h"

#include "game/foundation/data/Invariant.h"
#include "game/foundation/text/ZRTimeZone.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/transport/NData.h"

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

DateTime BackEndTime::ServerTime() const { return DateTime::Now().AddMilliseconds(m_dLocalClockOffsetMS); }

void BackEndTime::Update() {}

void BackEndTime::OnGetTime(const NData& reply) {
    const std::optional<std::string> utc = reply.GetString("utc");
    const std::optional<double> milliseconds = utc ? Invariant::ParseDouble(*utc) : std::nullopt;
    if (!milliseconds) return;
    m_dLocalClockOffsetMS =
        (DateTime::UnixEpoch().AddMilliseconds(*milliseconds) - DateTime::Now()).TotalMilliseconds();
    m_bTimeCheckValid = true;
}
