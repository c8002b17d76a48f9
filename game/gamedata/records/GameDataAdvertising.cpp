/*
 * Keeps count of what the player may still get for watching adverts, and stores it with the saved
 * game. Integrity repairs run in periods that begin when somebody asks, patrols go by the UTC day,
 * and revives run from the first one used. Callers should ask whether something is available
 * before they count a use, because the asking is what clears a used-up counter.
 */
#include "game/gamedata/records/GameDataAdvertising.h"

#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/gamedata/hub/GameData.h"
#include "game/online/facade/BackEndTime.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/services/adverts/AdvertisingData.h"

namespace {

constexpr int kDefaultIntegrityPeriodHours = 12;
constexpr int kDefaultIntegrityUses = 6;

}  // namespace

GameDataAdvertising::GameDataAdvertising() { GameData::GetInstance().RegisterSaveGameHandlers(*this); }

// Loading and saving share this one list, so a key cannot be read under one name and written under
// another.
void GameDataAdvertising::VisitKeys(const auto& visit) {
    visit("Advertising.IsFreeSalvageAvailable", m_isFreeSalvageAvailable);
    visit("Advertising.IsDebug", m_isDebug);
    visit("Advertising.DebugAdProvider", m_debugAdProvider);
    visit("Advertising.LastTimePatrolUsed", m_lastTimePatrolUsed);
    visit("Advertising.AdBasedIntegrityRepairUsesTimer", m_AdBasedIntegrityRepairUsesTimer);
    visit("Advertising.FreeReviveTimer", m_freeReviveTimer);
    visit("Advertising.FreeSoftCurrencyTimer", m_freeSoftCurrencyTimer);
    visit("Advertising.PatrolsUsed", m_freePatrolsUsed, kSavedCount);
    visit("Advertising.RevivesUsed", m_freeRevivesUsed, kSavedCount);
    visit("Advertising.AdBasedIntegrityRepairUsesUsed", m_adBasedIntegrityRepairUsesConsumed, kSavedCount);
    visit("Advertising.OfferwallVisitsCount", m_offerwallVisitsCount, kSavedCount);
    visit("Advertising.OfferwallSuccessCount", m_offerwallSuccessCount, kSavedCount);
}

void GameDataAdvertising::Load(const ZRKeyValueStore& store) {
    VisitKeys(SavedKeyReader{store});
    m_isDebug = false;  // whatever the save says, since it opens every allowance
}

void GameDataAdvertising::Save(ZRKeyValueStore& store) { VisitKeys(SavedKeyWriter{store}); }

// Asking has an effect: if no period is running, it starts one and clears the counter, even if no
// advert is then watched.
bool GameDataAdvertising::IsAdBasedIntegrityRepairAvailable() {
    if (m_isDebug) return true;
    if (!m_AdBasedIntegrityRepairUsesTimer.IsActive()) {
        const int hours =
            ServerSettingsInterface::GetInt("Gameplay.IntegrityAdLimitPeriodInHours", kDefaultIntegrityPeriodHours);
        m_AdBasedIntegrityRepairUsesTimer.Begin(TimeSpan::FromHours(hours));
        m_adBasedIntegrityRepairUsesConsumed = 0;
    }
    return m_adBasedIntegrityRepairUsesConsumed <
           ServerSettingsInterface::GetInt("Gameplay.IntegrityAdUsesPerPeriod", kDefaultIntegrityUses);
}

void GameDataAdvertising::FinishedWatchingIntegrityRepairAdvert() {
    m_adBasedIntegrityRepairUsesConsumed = SaturatingAdd(m_adBasedIntegrityRepairUsesConsumed, 1);
}

bool GameDataAdvertising::IsFreePatrolAvailable() {
    if (m_isDebug) return true;
    // A last use that lies later than now still counts as today, so turning the clock back a day
    // does not refill the patrols. Only an impossibly late stamp is ignored.
    const bool today = BackEndTime::GetCurrentSyncedUTCTime().Date() <= m_lastTimePatrolUsed.Date();
    if (today && !BackEndTime::IsImpossiblyLate(m_lastTimePatrolUsed))
        return m_freePatrolsUsed < AdvertisingData::Get().PatrolsPerDay;
    m_freePatrolsUsed = 0;
    return true;
}

// Moves the stamp to now without looking at the day, so yesterday's count would carry over if
// IsFreePatrolAvailable had not cleared it first.
void GameDataAdvertising::IncrementUsedFreePatrolsCounter() {
    m_freePatrolsUsed = SaturatingAdd(m_freePatrolsUsed, 1);
    m_lastTimePatrolUsed = BackEndTime::GetCurrentSyncedUTCTime();
}

TimeSpan GameDataAdvertising::GetFreePatrolsLeftTime() const {
    // Runs until the midnight that ends the day of the last use.
    return BackEndTime::TimeUntil(m_lastTimePatrolUsed.Date().AddDays(1));
}

// With no timer running the answer is yes, and the counter starts again from 0.
bool GameDataAdvertising::IsFreeReviveAvailable() {
    if (m_freeReviveTimer.IsActive()) return m_freeRevivesUsed < AdvertisingData::Get().ReviveAmount;
    m_freeRevivesUsed = 0;
    return true;
}

void GameDataAdvertising::IncrementUsedFreeReviveCounter() {
    // Only the first revive starts the period; later ones do not extend it. The counter must have
    // been cleared by IsFreeReviveAvailable, or no new period would begin.
    if (m_freeRevivesUsed == 0) m_freeReviveTimer.Begin(TimeSpan::FromHours(AdvertisingData::Get().ReviveHours));
    m_freeRevivesUsed = SaturatingAdd(m_freeRevivesUsed, 1);
}

TimeSpan GameDataAdvertising::GetFreeRevivesLeftTime() const {
    return BackEndTime::TimeUntil(m_freeReviveTimer.GetCompletionTime());
}

void GameDataAdvertising::SetFreeSoftCurrencyTime() {
    const int hours = AdvertisingData::Get().FreeSoftCurrencyHours;
    // In debug mode the hours are taken as seconds, so a wait of 4 hours lasts 4 seconds.
    m_freeSoftCurrencyTimer.Begin(m_isDebug ? TimeSpan::FromSeconds(hours) : TimeSpan::FromHours(hours));
}

TimeSpan GameDataAdvertising::GetFreeSoftCurrencyLeftTime() const {
    return BackEndTime::TimeUntil(m_freeSoftCurrencyTimer.GetCompletionTime());
}
