#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "game/gamedata/rewards/RewardDef.h"

class ZRRandom;

// Rewards that are drawn from together. Saved games know a definition by its position: add new ones at the end.
class RewardSet {
public:
    explicit RewardSet(pugi::xml_node element);

    std::shared_ptr<RewardDef> GetRewardDef(int idx) const;  // none outside the set
    const std::vector<std::shared_ptr<RewardDef>>& GetAllRewardDef() const { return m_rewardDefs; }
    int GetNumRewardDefs() const { return static_cast<int>(m_rewardDefs.size()); }

    // Both give a position in the whole set, or -1. An empty source stands for any.
    int GetWeightedRandomRewardDefIdx(std::string_view source, ZRRandom* rng) const;  // unseeded without `rng`
    int GetNthRewardDefIdx(std::string_view source, int n) const;

private:
    std::vector<std::shared_ptr<RewardDef>> m_rewardDefs;
};
