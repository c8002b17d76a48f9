#pragma once

#include "game/foundation/data/ZRXmlResource.h"

// How much adverts may pay for, from assets/data/AdvertisingData.xml.
class AdvertisingData final : public ZRXmlResource {
public:
    static void Describe(Fields<AdvertisingData>& f);
    static void Init();             // loads and binds the resource
    static AdvertisingData& Get();  // calls Init if nobody has; without the resource adverts pay for nothing

    int RandomBlessingsPerMission = 0;
    float RestoreIntegrityPercentage = 0;
    int RestoreIntegrityHours = 0;  // not used
    int PatrolsPerDay = 0;
    int ReviveAmount = 0;  // in ReviveHours
    int ReviveHours = 0;
    int FreeSoftCurrencyHours = 0;  // from one advert for ore to the next
};
