/*
 * Maps the XML elements of the advert limits onto fields and leaves loading and access to
 * BoundResource, so that callers share one resource.
 */
#include "game/services/adverts/AdvertisingData.h"

#include "engine/data/Fields.h"
#include "game/foundation/data/BoundResource.h"

void AdvertisingData::Describe(Fields<AdvertisingData>& f) {
    f.Base<ZRXmlResource>();
    FIELD(RandomBlessingsPerMission).AsElement();
    FIELD(RestoreIntegrityPercentage).AsElement();
    FIELD(RestoreIntegrityHours).AsElement();
    FIELD(PatrolsPerDay).AsElement();
    FIELD(ReviveAmount).AsElement();
    FIELD(ReviveHours).AsElement();
    FIELD(FreeSoftCurrencyHours).AsElement();
}

// Binds under the same name as the class and its XML file.
void AdvertisingData::Init() { BoundResource<AdvertisingData>::Init("AdvertisingData"); }
AdvertisingData& AdvertisingData::Get() { return BoundResource<AdvertisingData>::Get(); }
