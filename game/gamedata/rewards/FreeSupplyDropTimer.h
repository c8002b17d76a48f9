#pragma once

#include "engine/core/EnumNames.h"
#include "game/foundation/data/TimeSpan.h"

class GameDataTimer;

enum class SupplyDropType { Undefined, Uncommon, Rare, Epic };  // numbered as the qualities of their crates
ENUM_NAMES(SupplyDropType, Undefined, Uncommon, Rare, Epic);

// The wait for the free supply crate of one quality. Its state is in GameDataFreeSupplyDrops.
class FreeSupplyDropTimer {
public:
    FreeSupplyDropTimer(int interval, ::SupplyDropType type) : m_supplyDropInterval(interval), m_supplyDropType(type) {}

    int SupplyDropInterval() const { return m_supplyDropInterval; }  // seconds
    ::SupplyDropType SupplyDropType() const { return m_supplyDropType; }
    bool IsOfType(::SupplyDropType type) const { return m_supplyDropType == type; }

    void Start();
    void CompletelyReset();
    bool IsActive() const;
    bool IsReady() const { return !IsActive() && GetNumTimesStarted() > 0; }
    TimeSpan GetTimeRemaining() const;
    int GetNumTimesStarted() const;
    void ScheduleLocalNotification() const;

private:
    GameDataTimer& SavedTimer() const;  // never kept: a reset replaces it

    int m_supplyDropInterval;
    ::SupplyDropType m_supplyDropType;
};
