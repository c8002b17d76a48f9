#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "game/foundation/data/DateTime.h"
#include "game/gamedata/rewards/RewardInstance.h"

class SupplyRunScaner;

enum class SingleCrateScreen { SupplyRun, ValourCrates };
ENUM_NAMES(SingleCrateScreen, SupplyRun, ValourCrates);

// The supply run, in which salvage teams bring back six rewards one at a time, and the season's valour chests, which
// share its screen. The static operations are their rules and need no scene; the component is the map that is scanned.
class SupplyRun final : public Component {
public:
    static constexpr int kOwnSeed = -1;  // the server's, for valour chests

    static void Describe(Fields<SupplyRun>& f);

    // None for a position that does not exist. The seed matters to valour chests only.
    static RewardPtr GetReward(int rewardIndex, int seed, SingleCrateScreen mode);
    static int GetRewardEntryCount_Valor();
    static int GetNumberCollectedRewards(SingleCrateScreen mode);
    static bool IsCollectedAllRewards(SingleCrateScreen mode);

    // The position that is won next, or -1 when all are collected. The lists are by position and may have gaps.
    static int GetRandomRewardIndex_SupplyRun(const RewardList& rewardInstances);
    static int GetRandomRewardIndex_Valour(const RewardList& rewardInstances,
                                           const std::vector<int>& rewardCollectedCounts);
    static float GetRewardsTotalWeight_SupplyRun(const RewardList& rewardInstances);
    static float GetRewardsTotalWeight_Valour(const RewardList& rewardInstances,
                                              const std::vector<int>& rewardCollectedCounts);
    static float GetChanceOfGettingItem(float itemWeight, float totalWeight);  // per cent

    // The renewal of the rewards, and the free team.
    static bool CanReset(SingleCrateScreen mode);
    static void Reset(SingleCrateScreen mode);
    static bool IsFreeSalvageAvailable();
    static DateTime GetResetTime();  // UTC; when the free team is back
    static TimeSpan GetLeftTime();
    static void SetNextFreeSalvage();  // sends it off
    static void CreateDeviceNotification();
    static void CheckSalvageTeamAvailable();  // every frame of the front end; tells the player once for each wait
    static void CreateLocalNotification();

    void StartScanning();
    void HideDropsites();
    SupplyRunScaner* GetScaner() const { return m_scaner; }
    const std::vector<Ref<SceneObject>>& GetDropsites() const { return m_dropsites; }

private:
    Ref<SupplyRunScaner> m_scaner;
    std::vector<Ref<SceneObject>> m_dropsites;
};
