#include "game/services/adverts/AdvertisingData.h"

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "game/foundation/data/ZRXmlResourceContainer.h"
#include "game/foundation/data/ZRXmlResources.h"

namespace {

struct BoundAdvertisingData {
    std::shared_ptr<AdvertisingData> data;
};

}  // namespace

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

void AdvertisingData::Init() {
    constexpr std::string_view kName = "AdvertisingData";
    if (!ZRXmlResources::Instance().Get(kName)) ZRXmlResourceContainer::Load(kName);
    const auto loaded = ZRXmlResources::Instance().Find<AdvertisingData>(kName);
    PerRun<BoundAdvertisingData>().data = loaded ? loaded : std::make_shared<AdvertisingData>();
}

AdvertisingData& AdvertisingData::Get() {
    if (!PerRun<BoundAdvertisingData>().data) Init();
    return *PerRun<BoundAdvertisingData>().data;
}
