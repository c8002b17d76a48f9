#include "game/gamedata/rewards/RewardSystem.h"

#include <fmt/format.h>

#include <algorithm>
#include <climits>

#include "engine/core/Log.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/XmlFile.h"
#include "game/foundation/data/XmlUtil.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/gamedata/rewards/RewardDefCustomisation.h"
#include "game/gamedata/rewards/RewardKinds.h"

namespace {

constexpr std::string_view kPendingCountKey = "PendingRewards.Count";

struct PendingRewardKeys {
    explicit PendingRewardKeys(int index)
        : prefix(fmt::format("PendingRewards.{}", index)),
          currency(prefix + ".currency"),
          crateType(prefix + ".crateType") {}

    std::string prefix, currency, crateType;
};

int FreshRewardSeed() { return SharedRandom::Range(INT_MIN, INT_MAX); }

template <class Map>
void ReadByID(pugi::xml_node root, const char* elementName, Map& map) {
    for (const pugi::xml_node element : root.children(elementName)) {
        const std::string id = XmlUtil::GetString(element, "ID");
        if (!map.try_emplace(id, element).second)
            Log::Error(fmt::format("RewardSystem: a second {} is called '{}'", elementName, id));
    }
}

// A cosmetic can be owned only once. With the last of its set, the entry that leads there is used up too.
void UseUpCosmetic(RewardDef& cosmetic, const RewardSet& set, RewardDef& top) {
    cosmetic.SetWeight(0);
    if (std::ranges::all_of(set.GetAllRewardDef(), [](const auto& def) { return def->GetWeight() <= 0; }))
        top.SetWeight(0);
}

// Those that the player has from before the game was started, or by another way.
void UseUpOwnedCosmetics(const RewardSet& set, RewardDef& top) {
    UnlockDefs& unlocks = GameData::GetInstance().GetUnlockDefs();
    for (const auto& def : set.GetAllRewardDef()) {
        auto* cosmetic = dynamic_cast<RewardDefCustomisation*>(def.get());
        if (cosmetic && unlocks.IsDefUnlocked(cosmetic->GetUnlockId())) UseUpCosmetic(*cosmetic, set, top);
    }
}

// Draws again when the player turns out to own all that an entry leads to.
int DrawIndex(const RewardSystem& system, const RewardSet& set, std::string_view source, ZRRandom* rng) {
    while (true) {
        const int idx = set.GetWeightedRandomRewardDefIdx(source, rng);
        RewardDef* top = set.GetRewardDef(idx).get();
        const RewardSet* subset = top ? system.GetRewardSet(top->GetSubset()) : nullptr;
        if (!subset) return idx;
        const bool wasOpen = top->GetWeight() > 0;
        UseUpOwnedCosmetics(*subset, *top);
        if (!wasOpen || top->GetWeight() > 0) return idx;
    }
}

}  // namespace

RewardSystem::RewardSystem() {
    ReadResource();
    GameData::GetInstance().RegisterSaveGameHandlers(*this);
}

void RewardSystem::ReadResource() {
    const ShippedXml document("RewardSystem");
    const pugi::xml_node root = document.Root("RewardSystem");
    ReadByID(root, "RewardScalingTable", m_scalingTables);
    ReadByID(root, "RewardSet", m_rewardSets);
    for (const pugi::xml_node set : root.children("RewardSet")) {
        for (const pugi::xml_node reward : set.children()) {
            const pugi::xml_attribute table = reward.attribute("Scaling");
            if (table && !m_scalingTables.contains(table.value()))
                document.File()->Slip(table, fmt::format("no such RewardScalingTable: '{}'", table.value()));
        }
    }
}

void RewardSystem::Load(const ZRKeyValueStore& store) {
    m_pendingRewards.clear();
    const int count = std::min(store.GetInt(kPendingCountKey), store.GetNumKeys());
    for (int i = 0; i < count; ++i) {
        const PendingRewardKeys keys(i);
        auto reward = std::make_shared<RewardInstance>(store, keys.prefix);
        if (!reward->GetRewardDef()) continue;  // an update has taken it out of the game
        if (auto* currency = reward->GetInstanceData<RewardInstanceDataCurrency>())
            currency->m_count = std::max(0, store.GetInt(keys.currency, currency->m_count));
        reward->SetCrateType(store.GetEnum(keys.crateType, ItemCrateType::Bonus));
        m_pendingRewards.push_back(std::move(reward));
    }
    m_supplyRunDraws.Load(store);
}

void RewardSystem::Save(ZRKeyValueStore& store) {
    store.SetInt(kPendingCountKey, GetNumPendingRewards());
    for (int i = 0; i < GetNumPendingRewards(); ++i) {
        const PendingRewardKeys keys(i);
        const RewardInstance& reward = *m_pendingRewards[i];
        const auto* currency = reward.GetInstanceData<RewardInstanceDataCurrency>();
        reward.Save(store, keys.prefix);
        store.SetInt(keys.currency, currency ? currency->m_count : 0);
        store.SetEnum(keys.crateType, reward.GetCrateType());
    }
    for (int opened = GetNumPendingRewards();; ++opened) {
        const PendingRewardKeys keys(opened);
        if (!RewardInstance::IsSaved(store, keys.prefix)) break;
        RewardInstance::RemoveSaved(store, keys.prefix);
        store.Remove(keys.currency);
        store.Remove(keys.crateType);
    }
    m_supplyRunDraws.Save(store);
}

const RewardSet* RewardSystem::GetRewardSet(std::string_view id) const {
    const auto found = m_rewardSets.find(id);
    return found != m_rewardSets.end() ? &found->second : nullptr;
}

int RewardSystem::ScaleRewardValue(int unscaledValue, std::string_view scalingTableID, int scalingLevel) const {
    const auto table = m_scalingTables.find(scalingTableID);
    if (scalingTableID.empty() || table == m_scalingTables.end()) return unscaledValue;
    return table->second.ScaleValue(unscaledValue, scalingLevel);
}

RewardPtr RewardSystem::GetRewardInstance(std::string_view setId, std::string_view source, int scalingLevel, int seed,
                                          int idx) {
    const RewardSet* set = GetRewardSet(setId);
    const int position = set ? set->GetNthRewardDefIdx(source, idx) : -1;
    return position < 0 ? nullptr : std::make_shared<RewardInstance>(std::string(setId), position, scalingLevel, seed);
}

RewardPtr RewardSystem::GetRewardInstance(std::string_view setId, std::string_view source, int scalingLevel, int seed,
                                          bool useZRRandom) {
    ZRRandom seeded(static_cast<uint32_t>(seed));
    ZRRandom* rng = useZRRandom ? &seeded : nullptr;

    const RewardSet* set = GetRewardSet(setId);
    int idx = set ? DrawIndex(*this, *set, source, rng) : -1;
    if (idx < 0) {
        Log::Warning(fmt::format("RewardSystem: nothing to draw from the set '{}' for the source '{}'", setId, source));
        return nullptr;
    }
    RewardDef& top = *set->GetRewardDef(idx);
    if (!top.GetSubset().empty()) {
        setId = top.GetSubset();
        set = GetRewardSet(setId);
        if (!set) {
            Log::Warning(fmt::format("RewardSystem: there is no subset '{}'", setId));
            return nullptr;
        }
        idx = set->GetWeightedRandomRewardDefIdx({}, rng);
    }
    if (auto* cosmetic = dynamic_cast<RewardDefCustomisation*>(set->GetRewardDef(idx).get()))
        UseUpCosmetic(*cosmetic, *set, top);
    return std::make_shared<RewardInstance>(std::string(setId), idx, scalingLevel, seed);
}

RewardPtr RewardSystem::GetRewardInstance(std::string_view setId, std::string_view source, int scalingLevel) {
    return GetRewardInstance(setId, source, scalingLevel, FreshRewardSeed(), false);
}

RewardList RewardSystem::CreateAllRewardInstances(std::string_view setId, int seed) {
    const RewardSet* set = GetRewardSet(setId);
    if (!set) return {};
    const int level = GameData::GetInstance().GetPlayerData().GetCurrentLevel();
    RewardList rewards;
    for (int i = 0; i < set->GetNumRewardDefs(); ++i)
        if (RewardPtr reward = GetRewardInstance(setId, {}, level, seed, false)) rewards.push_back(std::move(reward));
    return rewards;
}

RewardPtr RewardSystem::CreateRewardInstance(std::string_view setId, std::string_view source, int scalingLevel,
                                             bool allowReturningNull) const {
    const RewardSet* set = GetRewardSet(setId);
    if (!set) {
        if (!allowReturningNull) Log::Error(fmt::format("RewardSystem: there is no set '{}'", setId));
        return nullptr;
    }
    const int idx = set->GetWeightedRandomRewardDefIdx(source, nullptr);
    return idx < 0 ? nullptr
                   : std::make_shared<RewardInstance>(std::string(setId), idx, scalingLevel, FreshRewardSeed());
}

void RewardSystem::AddPendingReward(RewardPtr rwd) {
    if (rwd && std::ranges::find(m_pendingRewards, rwd) == m_pendingRewards.end())
        m_pendingRewards.push_back(std::move(rwd));
}

void RewardSystem::OpenPendingReward(RewardPtr inst) {
    // Off the list first: whoever hears of the reward may save the game, which must not hold it twice.
    if (std::erase(m_pendingRewards, inst) > 0) inst->Open();
}
