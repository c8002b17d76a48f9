#include "game/gamedata/rewards/RewardSet.h"

#include "engine/core/SharedRandom.h"
#include "game/gamedata/rewards/RewardDefCustomisation.h"
#include "game/gamedata/rewards/RewardDefItem.h"
#include "game/gamedata/rewards/RewardKinds.h"
#include "game/gamedata/rewards/WeightedDraw.h"

namespace {

std::shared_ptr<RewardDef> ReadRewardDef(pugi::xml_node element) {
    const std::string_view kind = element.name();
    if (kind == "Item") return std::make_shared<RewardDefItem>(element);
    if (kind == "Currency") return std::make_shared<RewardDefCurrency>(element);
    if (kind == "Consumable") return std::make_shared<RewardDefConsumable>(element);
    if (kind == "Customisation") return std::make_shared<RewardDefCustomisation>(element);
    if (kind == "VIPToken") return std::make_shared<RewardDefVIPToken>(element);
    if (kind == "CollectableToken") return std::make_shared<RewardDefCollectableToken>(element);
    return nullptr;
}

}  // namespace

RewardSet::RewardSet(pugi::xml_node element) {
    for (const pugi::xml_node child : element.children())
        if (std::shared_ptr<RewardDef> def = ReadRewardDef(child)) m_rewardDefs.push_back(std::move(def));
}

std::shared_ptr<RewardDef> RewardSet::GetRewardDef(int idx) const {
    return idx >= 0 && idx < GetNumRewardDefs() ? m_rewardDefs[idx] : nullptr;
}

int RewardSet::GetWeightedRandomRewardDefIdx(std::string_view source, ZRRandom* rng) const {
    return WeightedDraw(
        m_rewardDefs, [source](const auto& def) { return def->IsOfSource(source); },
        [](const auto& def) { return def->IsOfUse() ? def->GetWeight() : 0; },
        [rng](float total) { return rng ? rng->Range(0.f, total) : SharedRandom::Range(0.f, total); });
}

int RewardSet::GetNthRewardDefIdx(std::string_view source, int n) const {
    int seen = 0;
    for (int idx = 0; idx < GetNumRewardDefs(); ++idx)
        if (m_rewardDefs[idx]->IsOfSource(source) && seen++ == n) return idx;
    return -1;
}
