#include "game/gamedata/rewards/SupplyDropsData.h"

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "game/foundation/data/ZRXmlResourceContainer.h"
#include "game/foundation/data/ZRXmlResources.h"

namespace {

struct BoundSupplyDropsData {
    std::shared_ptr<const SupplyDropsData> data;
};

}  // namespace

void PremiumCrateRewardTemplate::Describe(Fields<PremiumCrateRewardTemplate>& f) {
    FIELD(ItemTiers).ItemsNamed("string");
}

void PremiumPack::Describe(Fields<PremiumPack>& f) {
    FIELD(Cost).AsElement();
    FIELD(NumberRewardsMultiplier).AsElement();
}

void PremiumCrate::Describe(Fields<PremiumCrate>& f) {
    FIELD(RewardTemplates).ItemsNamed("PremiumCrateRewardTemplate");
    FIELD(RandomItemsRewardSetID).AsElement();
    FIELD(GuaranteedItemsRewardSetID).AsElement();
    FIELD(UnlockAt).AsElement();
    FIELD(ImageReference).AsElement();
    FIELD(PremiumPacks).ItemsNamed("PremiumPack");
    FIELD(CurrencyType).AsElement();
    FIELD(ItemQuality).AsElement();
    FIELD(NumberRewards).AsElement();
    FIELD(ID).AsElement();
    FIELD(IsFree).AsElement();
}

void SupplyDropsData::Describe(Fields<SupplyDropsData>& f) {
    f.Base<ZRXmlResource>();
    FIELD(PremiumCrates).ItemsNamed("PremiumCrate");
}

void SupplyDropsData::Init() {
    constexpr std::string_view kName = "SupplyDropsData";
    if (!ZRXmlResources::Instance().Get(kName)) ZRXmlResourceContainer::Load(kName);
    const auto loaded = ZRXmlResources::Instance().Find<SupplyDropsData>(kName);
    PerRun<BoundSupplyDropsData>().data = loaded ? loaded : std::make_shared<SupplyDropsData>();
}

const SupplyDropsData& SupplyDropsData::Get() {
    if (!PerRun<BoundSupplyDropsData>().data) Init();
    return *PerRun<BoundSupplyDropsData>().data;
}
