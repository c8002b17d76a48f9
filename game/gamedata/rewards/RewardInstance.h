#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/gamedata/rewards/RewardInstanceData.h"
#include "game/items/ItemEnums.h"

class RewardDef;
class ZRKeyValueStore;

// One concrete reward. Its set, index, level and seed decide what it is and how much, so those four are all that is
// saved. Held by RewardPtr, since it puts itself on the pending list when it is awarded.
class RewardInstance : public std::enable_shared_from_this<RewardInstance> {
public:
    RewardInstance(std::string setId, int idx, int scalingLevel, int randomSeed);
    RewardInstance(const ZRKeyValueStore& kvs, std::string_view prefix);

    void Load(const ZRKeyValueStore& kvs, std::string_view prefix);
    void Save(ZRKeyValueStore& kvs, std::string_view prefix) const;
    static bool IsSaved(const ZRKeyValueStore& kvs, std::string_view prefix);
    static void RemoveSaved(ZRKeyValueStore& kvs, std::string_view prefix);

    // An item goes into the inventory as a crate. Anything else waits for RewardSystem::OpenPendingReward.
    void Award(ItemCrateType crateType);
    void Open();

    // None when the set or the index no longer exists; such a reward gives nothing.
    RewardDef* GetRewardDef() const { return m_def.get(); }
    RewardInstanceData* GetInstanceData() const { return m_instData.get(); }
    template <class Data>
    Data* GetInstanceData() const {  // none also when it is of another kind
        return dynamic_cast<Data*>(m_instData.get());
    }

    const std::string& GetRewardSetID() const { return m_rewardSetId; }
    int GetRewardIndex() const { return m_rewardIdx; }
    int GetScalingLevel() const { return m_scalingLevel; }
    int RandomSeed() const { return m_randomSeed; }
    ItemCrateType GetCrateType() const { return m_crateType; }
    void SetCrateType(ItemCrateType crateType) { m_crateType = crateType; }
    void OverrideCurrencyValue(int currency);  // of a currency reward only

private:
    void Refresh();

    std::string m_rewardSetId;
    int m_rewardIdx = 0;
    int m_scalingLevel = 1;
    int m_randomSeed = 0;
    std::shared_ptr<RewardDef> m_def;  // shared, since a screen may still show the reward after the game was reset
    std::unique_ptr<RewardInstanceData> m_instData;
    ItemCrateType m_crateType = ItemCrateType::Invalid;
};

using RewardPtr = std::shared_ptr<RewardInstance>;
using RewardList = std::vector<RewardPtr>;
