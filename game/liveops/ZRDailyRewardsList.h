#pragma once

#include <optional>
#include <string>
#include <vector>

// The calendar of daily rewards, which repeats from its beginning when it is over. Days count from 1.
class ZRDailyRewardsList {
public:
    struct DailyRewardInfo {
        std::string RewardID;     // a reward set; may be empty
        std::string VIPRewardID;  // the same, for a VIP
        bool IsSpecial = false;   // a milestone
    };
    using Days = std::vector<DailyRewardInfo>;

    Days GetPastRewards(int count, int today) const { return GetRewardsFromList(today, count, today - count); }
    std::optional<DailyRewardInfo> GetTodaysReward(int today) const {
        const Days days = GetRewardsFromList(today, 1, today);
        return days.empty() ? std::nullopt : std::optional(days.front());
    }
    Days GetFutureRewards(int count, int today) const { return GetRewardsFromList(today, count, today + 1); }

    Days RewardsList;

private:
    Days GetRewardsFromList(int today, int count, int firstDay) const {
        Days days;
        const int length = static_cast<int>(RewardsList.size());
        for (int i = 0; today > 0 && length > 0 && i < count; ++i)
            days.push_back(RewardsList[((firstDay + i - 1) % length + length) % length]);
        return days;
    }
};

// What the player may claim today, as the server or the game itself answers.
struct DailyRewardResponse {
    ZRDailyRewardsList::Days GetPastRewards(int count) const {
        return RewardsList.GetPastRewards(count, IndexOfCurrentReward);
    }
    std::optional<ZRDailyRewardsList::DailyRewardInfo> GetTodaysReward() const {
        return RewardsList.GetTodaysReward(IndexOfCurrentReward);
    }
    ZRDailyRewardsList::Days GetFutureRewards(int count) const {
        return RewardsList.GetFutureRewards(count, IndexOfCurrentReward);
    }

    bool RegRewardIsAvailable = false;
    bool VIPRewardIsAvailable = false;
    int IndexOfCurrentReward = -1;  // the day; -1: unknown
    int SecondsUntilNextDay = -1;
    ZRDailyRewardsList RewardsList;
};
