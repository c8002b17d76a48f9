#include "game/gamedata/rewards/SupplyDropsData.h"

#include "engine/data/Fields.h"
#include "game/foundation/data/BoundResource.h"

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

void SupplyDropsData::Init() { BoundResource<SupplyDropsData>::Init("SupplyDropsData"); }
const SupplyDropsData& SupplyDropsData::Get() { return BoundResource<SupplyDropsData>::Get(); }
