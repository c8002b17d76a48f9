#include "game/gamedata/rewards/SupplyRunDraws.h"

#include <utility>

#include "game/foundation/runtime/ZRRandom.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/gamedata/rewards/RewardDefCustomisation.h"
#include "game/gamedata/rewards/RewardSystem.h"

namespace {

constexpr std::string_view kDrawnForSeedKey = "SupplyRun.DrawnForSeed";
constexpr std::string_view kDrawPrefixes[] = {"SupplyRun.Reward2", "SupplyRun.Reward3"};

// Puts every weight back as it was, when it goes.
class KeptWeights {
public:
    explicit KeptWeights(const RewardSystem& system) {
        for (const auto& [id, set] : system.GetAllRewardSets())
            for (const auto& def : set.GetAllRewardDef()) m_weights.emplace_back(def.get(), def->GetWeight());
    }
    ~KeptWeights() {
        for (const auto& [def, weight] : m_weights) def->SetWeight(weight);
    }

private:
    std::vector<std::pair<RewardDef*, float>> m_weights;
};

bool GivesSomething(const RewardPtr& reward) { return reward && reward->GetRewardDef(); }

bool IsOwnedCosmetic(const RewardPtr& reward) {
    auto* cosmetic = reward ? dynamic_cast<RewardDefCustomisation*>(reward->GetRewardDef()) : nullptr;
    return cosmetic && GameData::GetInstance().GetUnlockDefs().IsDefUnlocked(cosmetic->GetUnlockId());
}

// One that differs from `other`. Changes weights.
RewardPtr DrawBeside(const RewardPtr& other, int seed) {
    GameData& gameData = GameData::GetInstance();
    if (GivesSomething(other)) other->GetRewardDef()->SetWeight(0);
    return gameData.GetRewardSystem().GetRewardInstance("SupplyRunRandom", {},
                                                        gameData.GetPlayerData().GetCurrentLevel(), seed, true);
}

}  // namespace

RewardPtr SupplyRunDraws::Get(int which) {
    GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    // A new player has had no renewal yet, and an update may have taken a drawn reward away.
    if (m_drawnForSeed != player.GetSupplyRunSeed() || !GivesSomething(m_rewards[0]) || !GivesSomething(m_rewards[1]))
        Draw();
    if (!player.GetSupplyRunRewardCollected().at(kFirstPosition + which) && IsOwnedCosmetic(m_rewards.at(which)))
        Replace(which);

    const RewardPtr& drawn = m_rewards.at(which);
    if (!GivesSomething(drawn)) return nullptr;
    return std::make_shared<RewardInstance>(drawn->GetRewardSetID(), drawn->GetRewardIndex(), player.GetCurrentLevel(),
                                            drawn->RandomSeed());
}

void SupplyRunDraws::Draw() {
    GameData& gameData = GameData::GetInstance();
    m_drawnForSeed = gameData.GetPlayerData().GetSupplyRunSeed();

    const KeptWeights keptWeights(gameData.GetRewardSystem());  // a cosmetic that is only on offer is not used up
    // Each renewal adds 1 to the seed, and neighbouring seeds begin with nearly the same draw unless they are mixed.
    ZRRandom seeds = ZRRandom(static_cast<uint32_t>(m_drawnForSeed)).Branch();
    auto& [first, second] = m_rewards;
    first = DrawBeside(nullptr, static_cast<int>(seeds.Next()));
    second = DrawBeside(first, static_cast<int>(seeds.Next()));
    if (GivesSomething(first) && GivesSomething(second) &&
        first->GetRewardDef()->GetAuthoredWeight() < second->GetRewardDef()->GetAuthoredWeight())
        std::swap(first, second);
    gameData.RequestSaveGame();
}

void SupplyRunDraws::Replace(int which) {
    GameData& gameData = GameData::GetInstance();
    const KeptWeights keptWeights(gameData.GetRewardSystem());
    ZRRandom seeds(static_cast<uint32_t>(m_rewards.at(which)->RandomSeed()));
    m_rewards.at(which) = DrawBeside(m_rewards.at(1 - which), static_cast<int>(seeds.Next()));
    gameData.RequestSaveGame();
}

void SupplyRunDraws::Load(const ZRKeyValueStore& store) {
    m_drawnForSeed = store.GetInt(kDrawnForSeedKey);
    for (size_t i = 0; i < m_rewards.size(); ++i)
        m_rewards[i] = std::make_shared<RewardInstance>(store, kDrawPrefixes[i]);
}

void SupplyRunDraws::Save(ZRKeyValueStore& store) const {
    store.SetInt(kDrawnForSeedKey, m_drawnForSeed);
    for (size_t i = 0; i < m_rewards.size(); ++i) {
        if (GivesSomething(m_rewards[i]))
            m_rewards[i]->Save(store, kDrawPrefixes[i]);
        else
            RewardInstance::RemoveSaved(store, kDrawPrefixes[i]);
    }
}
