#include "game/gamedata/hub/CoreValues.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "game/foundation/data/ZRXmlResourceContainer.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/gamedata/hub/GameDataLevelling.h"

namespace {

struct BoundCoreValues {
    std::shared_ptr<CoreValues> s_data;
};

template <class T>
void RequireEntries(std::string_view name, std::vector<T>& list, int count) {
    if (std::ssize(list) >= count) return;
    Log::Error(fmt::format("CoreValues: {} needs {} entries and has {}", name, count, list.size()));
    const T filler = list.empty() ? T{} : list.back();
    list.resize(count, filler);
}

void RequireDivisor(std::string_view name, float& value) {
    if (value > 0) return;
    Log::Error(fmt::format("CoreValues: {} must be above 0", name));
    value = 1;
}

}  // namespace

void CoreValues::Init() {
    ZRXmlResourceContainer::Load("CoreValues");
    auto values = ZRXmlResources::Instance().Find<CoreValues>("CoreValues");
    if (!values) {
        Log::Error("CoreValues: the resource could not be loaded");
        values = std::make_shared<CoreValues>();
        values->PostLoad();
    }
    PerRun<BoundCoreValues>().s_data = std::move(values);
}

const CoreValues& CoreValues::Get() {
    const BoundCoreValues& bound = PerRun<BoundCoreValues>();
    if (!bound.s_data) Init();
    return *bound.s_data;
}

void CoreValues::PostLoad() {
    constexpr int kQualities = static_cast<int>(ItemQuality::Count);
    constexpr int kCraftableQualities = kQualities - 1;
    constexpr int kMostIngredients = 6;
    constexpr int kMostUpgrades = 6;                                                     // of a Mythical item
    constexpr int kItemLevels = GameDataLevelling::k_iItemLevelCap + kMostUpgrades - 1;  // at which one can be bought
    constexpr int kPatrolRanks = 5;

#define REQUIRE_ENTRIES(list, count) RequireEntries(#list, list, count)
    REQUIRE_ENTRIES(FacilityGL, 1);
    REQUIRE_ENTRIES(PUCSlots, 1);
    REQUIRE_ENTRIES(CrSlots, kMostIngredients);
    REQUIRE_ENTRIES(CrBase.Mods, kMostIngredients + 1);
    REQUIRE_ENTRIES(CrBase.CostMods, kMostIngredients + 1);
    REQUIRE_ENTRIES(CrBase.QPs, kQualities);
    REQUIRE_ENTRIES(CrBase.QTs, kCraftableQualities);
    REQUIRE_ENTRIES(CrBase.CPens, 1);
    REQUIRE_ENTRIES(CrBase.SCG, kItemLevels);
    REQUIRE_ENTRIES(CrBase.HCG, GameDataLevelling::k_iItemLevelCap);
    REQUIRE_ENTRIES(CrBase.QCMs, kQualities);
    REQUIRE_ENTRIES(CrBase.QTMs, kCraftableQualities);
    REQUIRE_ENTRIES(CrBase.UM, kMostUpgrades);
    REQUIRE_ENTRIES(CrRe, 1);
    REQUIRE_ENTRIES(Loot.NamedItemChance, kQualities);
    REQUIRE_ENTRIES(SupplyRunCosts, 1);
    REQUIRE_ENTRIES(SupplyRunChances, 4);
    REQUIRE_ENTRIES(VIPBens, 1);
    REQUIRE_ENTRIES(Patrols.PointsForRank, kPatrolRanks);
    REQUIRE_ENTRIES(Patrols.SoftCurrencyMult, kPatrolRanks);
    REQUIRE_ENTRIES(Patrols.BonusHealthPercentage, 4);
    REQUIRE_ENTRIES(Patrols.BonusKillsPercentage, 4);
    REQUIRE_ENTRIES(Patrols.BonusTimeDiffPercentage, 5);
    REQUIRE_ENTRIES(Patrols.EnemyLevel, 1);
    REQUIRE_ENTRIES(Patrols.EnemyPatrolDamageModifier, 2);
    REQUIRE_ENTRIES(Patrols.EnemyPatrolDamageModifierLevelCompleted, 2);
    REQUIRE_ENTRIES(ScrappingRates, kQualities);
    REQUIRE_ENTRIES(DailyChallengeBonusHealthPercentage, 2);
    REQUIRE_ENTRIES(DailyChallengeBonusTimeDiffPercentage, 5);
    REQUIRE_ENTRIES(DailyChallengeTimeBonusPercentage, 5);
    REQUIRE_ENTRIES(MeleeSequenceFailVals, 4);
#undef REQUIRE_ENTRIES

    RequireDivisor("StrInt.RTPPP", StrInt.RTPPP);
    for (VIPBen& benefits : VIPBens) {
        RequireDivisor("VIPBens.RR", benefits.RR);
        RequireDivisor("VIPBens.CrSp", benefits.CrSp);
        RequireDivisor("VIPBens.PReg", benefits.PReg);
    }
}

const CoreValues::VIPBen& CoreValues::GetVIPBenefits(int vipLevel) const {
    return VIPBens[std::clamp(vipLevel, 0, static_cast<int>(VIPBens.size()) - 1)];
}
