#pragma once

#include <vector>

#include "engine/assets/Asset.h"
#include "engine/math/Curve.h"
#include "game/items/ItemEnums.h"

// How likely one kind of enemy is to drop a crate of each quality. See assets/data/loot/.
class LootDef final : public DataAsset {
public:
    static void Describe(Fields<LootDef>& f);
    void OnLoaded() override { Validate(); }

    void Validate();  // without a curve for each quality it drops nothing
    // Per cent, before the mission's and the player's factors. It counts the better qualities in.
    float GetDropChance(ItemQuality quality, int itemLevel) const;

    float LootTableDropChance = 100;          // not used
    std::vector<float> ItemQualityDropRates;  // by quality, per cent
    std::vector<Curve> ItemQualityCurves;     // by quality: a factor over the item level
};
