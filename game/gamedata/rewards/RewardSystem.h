#pragma once

#include <map>
#include <string>
#include <string_view>

#include "game/gamedata/hub/ISaveGameHandler.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/gamedata/rewards/RewardScalingTable.h"
#include "game/gamedata/rewards/RewardSet.h"
#include "game/gamedata/rewards/SupplyRunDraws.h"

// Every reward outside a mission's own loot: the sets and scaling tables of assets/data/RewardSystem.xml, the draws
// from them, and the rewards that are won but not yet opened. See docs/rewards.md. An empty source stands for any. A
// draw gives none when the set, its subset or the source does not exist.
class RewardSystem final : public ISaveGameHandler {
public:
    using RewardSets = std::map<std::string, RewardSet, std::less<>>;

    RewardSystem();  // registers with the game data, whose item generator must exist

    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

    const RewardSet* GetRewardSet(std::string_view id) const;
    const RewardSets& GetAllRewardSets() const { return m_rewardSets; }
    int ScaleRewardValue(int unscaledValue, std::string_view scalingTableID, int scalingLevel) const;

    // The `idx`-th definition of that source, whatever the weights.
    RewardPtr GetRewardInstance(std::string_view setId, std::string_view source, int scalingLevel, int seed, int idx);
    // Weighted draws that follow subsets. They give a cosmetic once, and none that the player owns.
    RewardPtr GetRewardInstance(std::string_view setId, std::string_view source, int scalingLevel, int seed,
                                bool useZRRandom);
    RewardPtr GetRewardInstance(std::string_view setId, std::string_view source, int scalingLevel);
    // As many of those draws as the set has definitions, at the player's level.
    RewardList CreateAllRewardInstances(std::string_view setId, int seed);
    // A weighted draw that neither follows subsets nor changes weights. An unknown set is an error unless it is
    // allowed.
    RewardPtr CreateRewardInstance(std::string_view setId, std::string_view source, int scalingLevel,
                                   bool allowReturningNull = false) const;

    void AddPendingReward(RewardPtr rwd);  // once
    int GetNumPendingRewards() const { return static_cast<int>(m_pendingRewards.size()); }
    const RewardList& GetPendingRewards() const { return m_pendingRewards; }  // copy it before opening any
    void OpenPendingReward(RewardPtr inst);

    SupplyRunDraws& GetSupplyRunDraws() { return m_supplyRunDraws; }

private:
    void ReadResource();

    std::map<std::string, RewardScalingTable, std::less<>> m_scalingTables;
    RewardSets m_rewardSets;
    RewardList m_pendingRewards;
    SupplyRunDraws m_supplyRunDraws;
};
