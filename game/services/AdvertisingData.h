#pragma once

#include "engine/core/PerRun.h"

// How much adverts may pay for. Without advertising data there are no allowances.
struct AdvertisingData {
    static AdvertisingData& Get() { return PerRun<AdvertisingData>(); }

    int PatrolsPerDay = 0;
    int ReviveAmount = 0;  // in ReviveHours
    int ReviveHours = 0;
    int FreeSoftCurrencyHours = 0;
    int RandomBlessingsPerMission = 0;
    float RestoreIntegrityPercentage = 0;
};
