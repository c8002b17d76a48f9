#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/gamedata/rewards/FreeSupplyDropTimer.h"

// Gives away a supply crate of each of three qualities on a timer, once the player has bought a first one. The
// intervals are server settings; until those are there, there are no timers and no free crates.
class FreeSupplyDropManager final : public Component {
public:
    using SupplyDropType = ::SupplyDropType;

    static void Describe(Fields<FreeSupplyDropManager>& f);
    static FreeSupplyDropManager* Instance() { return s_Instance; }

    bool HasValidSupplyDropTimerDuration() const { return !m_freeSupplyDropTimers.empty(); }
    FreeSupplyDropTimer* GetFreeSupplyDropTimer(SupplyDropType type);
    void StartTimersWhenCratesAreAvailable();  // the first wait of each quality that is on sale
    void CancelSupplyDropTimers();

    int GetNumFreeSupplyDropsForCollection(SupplyDropType type);  // 0 or 1
    int GetTotalFreeSupplyDropsForCollection() const;             // -1 before the first crate was bought
    // Of the waits that are running. The time is the largest there is when there is no such wait.
    SupplyDropType GetNextFreeSupplyDrop(TimeSpan& timeUntilThisSupplyDrop) const;
    TimeSpan TimeRemainingUntilNextFreeClaimable(SupplyDropType type);
    // 0 when it was ready, and its next wait has begun; else -1. The caller awards the crate, which saves both.
    int ClaimFreeSupplyDrop(SupplyDropType type);

    void OnCreated() override { s_Instance = this; }
    void OnFrame(float dt) override;

private:
    void ReadIntervals();

    static inline Ref<FreeSupplyDropManager> s_Instance;

    std::string_view m_durationSourceDebug = "?";
    std::vector<FreeSupplyDropTimer> m_freeSupplyDropTimers;
};
