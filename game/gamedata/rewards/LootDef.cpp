#include "game/gamedata/rewards/LootDef.h"

#include "engine/data/Fields.h"

void LootDef::Describe(Fields<LootDef>& f) {
    f.Base<DataAsset>();
    FIELD(LootTableDropChance);
    FIELD(ItemQualityDropRates);
    FIELD(ItemQualityCurves);
}

void LootDef::Validate() {
    constexpr auto kQualities = static_cast<size_t>(ItemQuality::Count);
    if (ItemQualityCurves.size() == kQualities) return;
    ItemQualityCurves.assign(kQualities, Curve::Linear(0, 0, 1, 0));
    ItemQualityDropRates.assign(kQualities, 0);
}

float LootDef::GetDropChance(ItemQuality quality, int itemLevel) const {
    const auto index = static_cast<size_t>(quality);
    if (index >= ItemQualityDropRates.size() || index >= ItemQualityCurves.size()) return 0;
    return ItemQualityDropRates[index] * ItemQualityCurves[index].Evaluate(static_cast<float>(itemLevel));
}
