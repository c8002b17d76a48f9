#include "game/gamedata/rewards/SupplyRun.h"

#include <algorithm>
#include <numeric>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/runtime/ZRProbability.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/rewards/RewardKinds.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/gamedata/rewards/SupplyNotice.h"
#include "game/gamedata/rewards/SupplyRunScaner.h"
#include "game/online/facade/BackEndTime.h"
#include "game/services/analytics/Analytics.h"
#include "game/shell/dialogs/UINotification.h"

namespace {

constexpr int kDrawnPositions = 2;

struct SalvageTeamToast {
    bool s_canDisplayLocalNotification = true;
};

GameDataPlayer& Salvager() { return GameData::GetInstance().GetPlayerData(); }

TimeSpan SupplyRunInterval() { return TimeSpan::FromHours(CoreValues::Get().SupplyRunInterval); }

std::string ValourSetID() {
    const GameDataMultiplayer& season = GameData::GetInstance().GetMultiplayerData();
    return season.IsValourCrateDataAvailable() ? season.GetValourCrateRewardID() : "unset";
}

const RewardDef* DefAt(const RewardList& rewards, size_t position) {
    return position < rewards.size() && rewards[position] ? rewards[position]->GetRewardDef() : nullptr;
}

// As authored: what is on offer here stays winnable when some other draw has used the same cosmetic up.
std::vector<float> UncollectedWeights(const RewardList& rewards) {
    const auto& collected = Salvager().GetSupplyRunRewardCollected();
    std::vector<float> weights(collected.size());
    for (size_t i = 0; i < weights.size(); ++i)
        if (const RewardDef* def = DefAt(rewards, i); def && !collected[i]) weights[i] = def->GetAuthoredWeight();
    return weights;
}

std::vector<float> RemainingPools(const RewardList& rewards, const std::vector<int>& collectedCounts) {
    std::vector<float> remaining(rewards.size());
    for (size_t i = 0; i < remaining.size(); ++i) {
        const int64_t collected = i < collectedCounts.size() ? collectedCounts[i] : 0;
        if (const RewardDef* def = DefAt(rewards, i))
            remaining[i] = static_cast<float>(SaturatingAdd(def->GetPoolSize(), -collected));
    }
    return remaining;
}

float SumOfWeights(const std::vector<float>& weights) { return std::accumulate(weights.begin(), weights.end(), 0.f); }

}  // namespace

void SupplyRun::Describe(Fields<SupplyRun>& f) {
    f.Base<Component>();
    FIELD(m_scaner);
    FIELD(m_dropsites);
    OPERATION(StartScanning);
    OPERATION(HideDropsites);
}

RewardPtr SupplyRun::GetReward(int rewardIndex, int seed, SingleCrateScreen mode) {
    const GameData& gameData = GameData::GetInstance();
    RewardSystem& system = gameData.GetRewardSystem();
    const int level = Salvager().GetCurrentLevel();
    if (mode == SingleCrateScreen::ValourCrates)
        return system.GetRewardInstance(ValourSetID(), {}, level,
                                        seed == kOwnSeed ? gameData.GetMultiplayerData().GetValourMedalSeed() : seed,
                                        rewardIndex);

    if (rewardIndex < 0 || rewardIndex >= GameDataPlayer::k_NumberOfSupplyRunRewards) return nullptr;
    const int drawn = rewardIndex - SupplyRunDraws::kFirstPosition;
    if (drawn >= 0 && drawn < kDrawnPositions) return system.GetSupplyRunDraws().Get(drawn);
    return system.GetRewardInstance("SupplyRunFixed", {}, level, 0,
                                    drawn < 0 ? rewardIndex : rewardIndex - kDrawnPositions);
}

int SupplyRun::GetRewardEntryCount_Valor() {
    const RewardSet* set = GameData::GetInstance().GetRewardSystem().GetRewardSet(ValourSetID());
    return set ? set->GetNumRewardDefs() : 0;
}

int SupplyRun::GetNumberCollectedRewards(SingleCrateScreen mode) {
    return static_cast<int>(mode == SingleCrateScreen::SupplyRun
                                ? std::ranges::count(Salvager().GetSupplyRunRewardCollected(), true)
                                : std::ranges::count(Salvager().GetValourChestsFullyCollected(), true));
}

bool SupplyRun::IsCollectedAllRewards(SingleCrateScreen mode) {
    const int all =
        mode == SingleCrateScreen::SupplyRun ? GameDataPlayer::k_NumberOfSupplyRunRewards : GetRewardEntryCount_Valor();
    return GetNumberCollectedRewards(mode) >= all;
}

int SupplyRun::GetRandomRewardIndex_SupplyRun(const RewardList& rewardInstances) {
    return ZRProbability::Random(UncollectedWeights(rewardInstances));
}

int SupplyRun::GetRandomRewardIndex_Valour(const RewardList& rewardInstances,
                                           const std::vector<int>& rewardCollectedCounts) {
    // Tokens come sooner than their share, and a season's first sooner still.
    const ZRCollectableCampaign* campaign = GameData::GetInstance().GetMultiplayerData().CurrentCollectableCampaign();
    const float tokenFactor = campaign && campaign->CurrentCollected == 0 ? 4 : 2;
    std::vector<float> weights = RemainingPools(rewardInstances, rewardCollectedCounts);
    for (size_t i = 0; i < weights.size(); ++i)
        if (dynamic_cast<const RewardDefCollectableToken*>(DefAt(rewardInstances, i))) weights[i] *= tokenFactor;
    return ZRProbability::Random(weights);
}

float SupplyRun::GetRewardsTotalWeight_SupplyRun(const RewardList& rewardInstances) {
    return SumOfWeights(UncollectedWeights(rewardInstances));
}

float SupplyRun::GetRewardsTotalWeight_Valour(const RewardList& rewardInstances,
                                              const std::vector<int>& rewardCollectedCounts) {
    return SumOfWeights(RemainingPools(rewardInstances, rewardCollectedCounts));
}

float SupplyRun::GetChanceOfGettingItem(float itemWeight, float totalWeight) {
    return totalWeight > 0 ? itemWeight / totalWeight * 100 : 0;
}

bool SupplyRun::CanReset(SingleCrateScreen mode) {
    if (mode == SingleCrateScreen::ValourCrates) {
        // While the new stock isn't known, nothing could be counted out from it.
        return GameData::GetInstance().GetMultiplayerData().GetFlagNeedToResetValourCrate() &&
               GetRewardEntryCount_Valor() > 0;
    }
    const DateTime last = Salvager().GetLastTimeSupplyRunReseted();
    const bool due = BackEndTime::GetCurrentSyncedUTCTime() >= last + SupplyRunInterval();
    return (due || BackEndTime::IsImpossiblyLate(last)) && IsFreeSalvageAvailable();
}

void SupplyRun::Reset(SingleCrateScreen mode) {
    GameDataPlayer& player = Salvager();
    if (mode == SingleCrateScreen::ValourCrates) return player.ResetValorChestCounts(GetRewardEntryCount_Valor());
    player.SetSalvageSpinCostIndex(0);
    player.SetSupplyRunSeed(static_cast<int>(static_cast<uint32_t>(player.GetSupplyRunSeed()) + 1));
    player.GetSupplyRunRewardCollected().fill(false);
    player.SetLastTimeSupplyRunReseted(BackEndTime::GetCurrentSyncedUTCTime());
    GameData::GetInstance().GetRewardSystem().GetSupplyRunDraws().Draw();
}

bool SupplyRun::IsFreeSalvageAvailable() { return !Salvager().GetSupplyRunTimer().IsActive(); }

DateTime SupplyRun::GetResetTime() { return Salvager().GetSupplyRunTimer().GetCompletionTime(); }

TimeSpan SupplyRun::GetLeftTime() { return BackEndTime::TimeUntil(GetResetTime()); }

void SupplyRun::SetNextFreeSalvage() {
    Salvager().RestartSupplyRunTimer(SupplyRunInterval());
    GameData::GetInstance().RequestSaveGame();
    CreateDeviceNotification();
    PerRun<SalvageTeamToast>().s_canDisplayLocalNotification = true;
}

void SupplyRun::CreateDeviceNotification() {
    constexpr SupplyNotice kNotice{.profile = "supplyrun",
                                   .key = "SupplyRun_Notification",
                                   .analyticsName = "Supply Run",
                                   .bodyID = "STR_SUPPLY_RUN_NOTIFICATION_OS_TITLE",
                                   .actionID = "STR_SUPPLY_RUN_NOTIFICATION_SUBTEXT"};
    kNotice.ScheduleFor(GetResetTime());
    Analytics::GetCastedInstance().RecordEvent_NotificationSentLocal(kNotice.analyticsName, Analytics::GenerateID());
}

void SupplyRun::CheckSalvageTeamAvailable() {
    bool& allowed = PerRun<SalvageTeamToast>().s_canDisplayLocalNotification;
    if (!allowed || !Salvager().HasUsedSupplyRunBefore() || !CanReset(SingleCrateScreen::SupplyRun)) return;
    CreateLocalNotification();
    allowed = false;
}

void SupplyRun::CreateLocalNotification() {
    UISimpleNotificationData::Queue(GameText::Get("STR_SUPPLY_RUN_NOTIFICATION_TITLE"),
                                    GameText::Get("STR_SUPPLY_RUN_NOTIFICATION_SUBTEXT"));
}

void SupplyRun::StartScanning() {
    if (!m_scaner) return;
    m_scaner->Object().SetActive(true);
    m_scaner->StartScanning();
}

void SupplyRun::HideDropsites() {
    for (const Ref<SceneObject>& site : m_dropsites)
        if (site) site->SetActive(false);
}
