/*
 * Keeps the records behind advert rewards: flags, use counters and timers that say whether a
 * reward is open now. Callers ask whether an allowance is available, hand out the reward, then
 * report the use so that the next question sees it. The availability questions that are not const
 * can change the record, so they are more than plain reads.
 */
#pragma once

#include <string>

#include "game/foundation/data/SaturatingAdd.h"
#include "game/gamedata/hub/GameDataTimer.h"
#include "game/gamedata/hub/ISaveGameHandler.h"

// How much the player has used of what adverts pay for. Asking for an allowance renews it when its period is over.
class GameDataAdvertising final : public ISaveGameHandler {
public:
    GameDataAdvertising();
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    // The debug mode answers ahead of the flag and does not touch it, so leaving the mode brings
    // the real answer back.
    bool IsFreeSalvageAvailable() const { return m_isDebug || m_isFreeSalvageAvailable; }
    void SetFreeSalvageAvailable(bool available) { m_isFreeSalvageAvailable = available; }

    bool IsAdBasedIntegrityRepairAvailable();
    void FinishedWatchingIntegrityRepairAdvert();

    bool IsFreePatrolAvailable();
    void IncrementUsedFreePatrolsCounter();
    TimeSpan GetFreePatrolsLeftTime() const;  // to the UTC midnight after the last one

    bool IsFreeReviveAvailable();
    void IncrementUsedFreeReviveCounter();
    TimeSpan GetFreeRevivesLeftTime() const;

    // No count is kept for this one: the offer is closed while its timer runs and open otherwise.
    bool IsFreeSoftCurrencyAvailable() const { return !m_freeSoftCurrencyTimer.IsActive(); }
    void SetFreeSoftCurrencyTime();
    TimeSpan GetFreeSoftCurrencyLeftTime() const;

    // The saturating sum stops at a limit, where a plain increment at the largest int would
    // overflow.
    void IncrementOfferwallVisitsCount() { m_offerwallVisitsCount = SaturatingAdd(m_offerwallVisitsCount, 1); }
    int GetOfferwallVisitsCount() const { return m_offerwallVisitsCount; }
    void IncrementOfferwallSuccessCount() { m_offerwallSuccessCount = SaturatingAdd(m_offerwallSuccessCount, 1); }
    int GetOfferwallSuccessCount() const { return m_offerwallSuccessCount; }

    // For developers. The mode opens the allowances, until the next load.
    void SetIsDebug(bool isDebug) { m_isDebug = isDebug; }
    bool IsDebug() const { return m_isDebug; }
    void SetDebugAdProvider(std::string name) { m_debugAdProvider = std::move(name); }
    const std::string& GetDebugAdProvider() const { return m_debugAdProvider; }

private:
    void VisitKeys(const auto& visit);

    std::string m_debugAdProvider;
    bool m_isDebug = false;
    bool m_isFreeSalvageAvailable = false;
    DateTime m_lastTimePatrolUsed;  // UTC
    GameDataTimer m_AdBasedIntegrityRepairUsesTimer;
    GameDataTimer m_freeReviveTimer;
    GameDataTimer m_freeSoftCurrencyTimer;
    int m_freePatrolsUsed = 0;
    int m_freeRevivesUsed = 0;
    int m_adBasedIntegrityRepairUsesConsumed = 0;
    int m_offerwallVisitsCount = 0;
    int m_offerwallSuccessCount = 0;
};
