#include "game/liveops/dailyrewards/ZRDailyRewardsList.h"

#include "engine/data/Fields.h"

void ZRDailyRewardsList::DailyRewardInfo::Describe(Fields<DailyRewardInfo>& f) {
    FIELD(RewardID);
    FIELD(VIPRewardID);
    FIELD(IsSpecial);
}

void ZRDailyRewardsList::Describe(Fields<ZRDailyRewardsList>& f) { FIELD(RewardsList); }

ZRDailyRewardsList::Days ZRDailyRewardsList::GetRewardsFromList(int today, int count, RewardsQueryTypes query) const {
    const int64_t length = std::ssize(RewardsList);
    if (today <= 0 || count <= 0 || length == 0) return {};
    int64_t day = 1;
    switch (query) {
    case RewardsQueryTypes::Past: day = int64_t{today} - count; break;
    case RewardsQueryTypes::Current: day = today; break;
    case RewardsQueryTypes::Future: day = int64_t{today} + 1; break;
    }
    Days days;
    for (int i = 0; i < count; ++i, ++day) days.push_back(RewardsList[((day - 1) % length + length) % length]);
    return days;
}

std::optional<ZRDailyRewardsList::DailyRewardInfo> ZRDailyRewardsList::GetTodaysReward(int today) const {
    const Days days = GetRewardsFromList(today, 1, RewardsQueryTypes::Current);
    return days.empty() ? std::nullopt : std::optional(days.front());
}

std::string ZRDailyRewardsList::GetTodaysVIPReward(int today) const {
    const std::optional<DailyRewardInfo> reward = GetTodaysReward(today);
    return reward ? reward->VIPRewardID : std::string();
}
