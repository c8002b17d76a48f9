/*
 * Builds a reward from its set id, index, scaling level and seed, and saves and loads those four
 * values under a key prefix. Both constructors end in Refresh, which finds the definition in the
 * RewardSystem and has it create and fill fresh instance data. Award and Open hand over to the
 * definition and do nothing when there is none.
 */
#include "game/gamedata/rewards/RewardInstance.h"

#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/rewards/RewardKinds.h"
#include "game/gamedata/rewards/RewardSystem.h"

namespace {

// Builds the four keys in one place, so that saving, loading and removing agree. The prefix
// "chest" gives "chest.rewardSetId" and so on. Renaming a key cuts off existing saves.
struct RewardKeys {
    explicit RewardKeys(std::string_view prefix)
        : setId(std::string(prefix) + ".rewardSetId"),
          idx(std::string(prefix) + ".rewardIdx"),
          scalingLevel(std::string(prefix) + ".scalingLevel"),
          randomSeed(std::string(prefix) + ".randomSeed") {}

    std::string setId, idx, scalingLevel, randomSeed;
};

}  // namespace

RewardInstance::RewardInstance(std::string setId, int idx, int scalingLevel, int randomSeed)
    : m_rewardSetId(std::move(setId)), m_rewardIdx(idx), m_scalingLevel(scalingLevel), m_randomSeed(randomSeed) {
    Refresh();
}

RewardInstance::RewardInstance(const ZRKeyValueStore& kvs, std::string_view prefix) { Load(kvs, prefix); }

void RewardInstance::Load(const ZRKeyValueStore& kvs, std::string_view prefix) {
    const RewardKeys keys(prefix);
    m_rewardSetId = kvs.GetString(keys.setId);
    m_rewardIdx = kvs.GetInt(keys.idx, 0);
    m_scalingLevel = kvs.GetInt(keys.scalingLevel, 1);
    m_randomSeed = kvs.GetInt(keys.randomSeed, 0);
    // Must come last, since the definition and its data follow from all four values.
    Refresh();
}

void RewardInstance::Save(ZRKeyValueStore& kvs, std::string_view prefix) const {
    const RewardKeys keys(prefix);
    kvs.SetString(keys.setId, m_rewardSetId);
    kvs.SetInt(keys.idx, m_rewardIdx);
    kvs.SetInt(keys.scalingLevel, m_scalingLevel);
    kvs.SetInt(keys.randomSeed, m_randomSeed);
}

bool RewardInstance::IsSaved(const ZRKeyValueStore& kvs, std::string_view prefix) {
    // The set id alone stands for the whole record, as Save writes all four keys together.
    return kvs.ContainsKey(RewardKeys(prefix).setId);
}

void RewardInstance::RemoveSaved(ZRKeyValueStore& kvs, std::string_view prefix) {
    const RewardKeys keys(prefix);
    for (const std::string& key : {keys.setId, keys.idx, keys.scalingLevel, keys.randomSeed}) kvs.Remove(key);
}

void RewardInstance::Award(ItemCrateType crateType) {
    if (m_def) m_def->Award(*this, crateType);
}

void RewardInstance::Open() {
    if (m_def) m_def->Open(*this);
}

void RewardInstance::OverrideCurrencyValue(int currency) {
    // Changes only the data in memory. Save does not store it, and a later Load draws the amount
    // afresh.
    if (auto* data = GetInstanceData<RewardInstanceDataCurrency>()) data->m_count = currency;
}

void RewardInstance::Refresh() {
    const RewardSet* set = GameData::GetInstance().GetRewardSystem().GetRewardSet(m_rewardSetId);
    m_def = set ? set->GetRewardDef(m_rewardIdx) : nullptr;
    m_instData = m_def ? m_def->CreateInstanceData() : nullptr;
    // The definition has to be in place by now, because Fill asks this instance for it.
    if (m_instData) m_instData->UpdateData(*this, m_randomSeed, m_scalingLevel);
}
