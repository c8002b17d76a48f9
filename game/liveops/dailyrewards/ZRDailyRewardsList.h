#pragma once

#include <optional>
#include <string>
#include <vector>

template <class T>
class Fields;

// The calendar of daily rewards, which repeats from its beginning when it is over. Days count from 1.
class ZRDailyRewardsList {
public:
    struct DailyRewardInfo {
        static void Describe(Fields<DailyRewardInfo>& f);

        std::string RewardID;     // a reward set; may be empty
        std::string VIPRewardID;  // the same, for a VIP
        bool IsSpecial = false;   // a milestone
    };
    using Days = std::vector<DailyRewardInfo>;
    enum class RewardsQueryTypes { Past, Current, Future };

    static void Describe(Fields<ZRDailyRewardsList>& f);

    // None without a calendar, or before the first day.
    Days GetRewardsFromList(int today, int count, RewardsQueryTypes query) const;
    Days GetPastRewards(int count, int today) const {
        return GetRewardsFromList(today, count, RewardsQueryTypes::Past);
    }
    Days GetFutureRewards(int count, int today) const {
        return GetRewardsFromList(today, count, RewardsQueryTypes::Future);
    }
    std::optional<DailyRewardInfo> GetTodaysReward(int today) const;
    std::string GetTodaysVIPReward(int today) const;

    Days RewardsList;
};

// What the player may claim today, as the server or the game itself answers.
struct DailyRewardResponse {
    ZRDailyRewardsList::Days GetPastRewards(int count) const {
        return RewardsList.GetPastRewards(count, IndexOfCurrentReward);
    }
    std::optional<ZRDailyRewardsList::DailyRewardInfo> GetTodaysReward() const {
        return RewardsList.GetTodaysReward(IndexOfCurrentReward);
    }
    std::string GetTodaysVIPRewardID() const { return RewardsList.GetTodaysVIPReward(IndexOfCurrentReward); }
    ZRDailyRewardsList::Days GetFutureRewards(int count) const {
        return RewardsList.GetFutureRewards(count, IndexOfCurrentReward);
    }

    bool RegRewardIsAvailable = false;
    bool VIPRewardIsAvailable = false;
    int IndexOfCurrentReward = -1;  // the day; -1: unknown
    int SecondsUntilNextDay = -1;
    ZRDailyRewardsList RewardsList;
};
