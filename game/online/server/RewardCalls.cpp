#include "game/foundation/data/Guid.h"
#include "game/foundation/data/ZRJSONUtil.h"
#include "game/online/server/GameServerData.h"
#include "game/online/server/ServerCall.h"
#include "game/online/server/ServerRewards.h"
#include "game/online/server/ServerState.h"
#include "game/shell/dev/DeveloperMode.h"

namespace reward_calls {

JsonValue RequestPendingRewards(const ServerCall& call) {
    JsonValue::List rewards;
    for (const ServerReward& reward : call.account.Rewards)
        rewards.push_back({JsonValue::Object{{"_id", {JsonValue::Object{{"$oid", {reward.ID}}}}},
                                             {"PlayerID", {call.account.UserID}},
                                             {"RewardTimeStampRef", {reward.TimeStamp}},
                                             {"RewardSource", {reward.Source}},
                                             {"MessageString", {reward.Message}},
                                             {"ChallengeName", {reward.Challenge}},
                                             {"RewardIDs", ToJsonList(reward.Sets)},
                                             {"PlayerRankTier", {reward.Tier}},
                                             {"PlayerLBPos", {reward.Rank}},
                                             {"NumParticipants", {reward.Participants}},
                                             {"PlayerScore", {reward.Score}},
                                             {"BestPlayerName", {reward.BestName}},
                                             {"BestPlayerScore", {reward.BestScore}},
                                             {"IsFromPeriodicChallenge", {reward.IsOfEvent}}}});
    return {JsonValue::Object{{"RewardDataList", {std::move(rewards)}}}};
}

JsonValue RequestRemovePendingRewards(const ServerCall& call) {
    const std::string id = ZRJSONUtil::GetString(call.attributes, "PendingRewardToRemoveServerUID");
    if (!ServerRewards::Remove(call.account, id))
        return ServerRefusal("RequestRemovePendingRewards", call.attributes, "PendingReward_UID_Not_Found");
    return {JsonValue::Object{{"result", {"success"}}}};
}

// The game counts its claims, and asks for the next reward of the calendar.
JsonValue CheckDailyReward(const ServerCall& call) {
    JsonValue::List days;
    for (const ServerCalendarDay& day : GameServerData::GetInstance().Calendar)
        days.push_back(
            {JsonValue::Object{{"RewardID", {day.Reward}}, {"VIPRewardID", {day.VIP}}, {"Special", {day.Special}}}});
    const int place = ZRJSONUtil::GetInt(call.attributes, "RequestDailyReturnIndex", 1);
    call.account.CalendarPlaceAsked = place;
    return {JsonValue::Object{{"RewardAvailable_reg", {ServerRewards::CanClaim(call.account, call.now)}},
                              {"RewardAvailable_vip", {ServerRewards::CanClaimVIP(call.account, call.now)}},
                              {"CurrentIndex", {place}},
                              {"SecondsUntilNextDay", {ServerRewards::SecondsUntilNextDay(call.now)}},
                              {"FullRewardsList", {std::move(days)}}}};
}

JsonValue ClaimDailyReturnReward(const ServerCall& call) {
    const bool regular = ZRJSONUtil::GetInt(call.attributes, "RequestClaimRegular") != 0;
    const bool vip = ZRJSONUtil::GetInt(call.attributes, "RequestClaimVIP") != 0;
    return {
        JsonValue::Object{{"ClaimedSuccessfully", {ServerRewards::ClaimToday(call.account, regular, vip, call.now)}}}};
}

JsonValue GetValourCrateData(const ServerCall&) {
    const GameServerData& data = GameServerData::GetInstance();
    return {JsonValue::Object{{"rewardSetID", {data.ValourChestRewards}},
                              {"purchaseCosts", ToJsonList(data.ValourChestCosts)}}};
}

// The pass pays through the store.
JsonValue CheckMonthlyPassReward(const ServerCall&) { return {JsonValue::Object{}}; }

JsonValue ClearDailyRewards(const ServerCall& call) {
    if (!DeveloperMode::IsOn()) return ServerRefusal("z_DebugClearDailyRewards", call.attributes, "not_allowed");
    call.account.CalendarDay = call.account.CalendarDayVIP = {};
    call.account.CalendarPlace = call.account.CalendarPlaceVIP = 0;
    return {JsonValue::Object{}};
}

JsonValue AddSupportReward(const ServerCall& call) {
    if (!DeveloperMode::IsOn()) return ServerRefusal("AddSupportReward", call.attributes, "not_allowed");
    call.account.Rewards.push_back({.ID = NewGuid(),
                                    .Source = "Support",
                                    .Message = ZRJSONUtil::GetString(call.attributes, "MessageStringID"),
                                    .Sets = ZRJSONUtil::GetStringList(call.attributes, "RewardIDs")});
    return {JsonValue::Object{}};
}

}  // namespace reward_calls

std::span<const ServerFunction> RewardCalls() {
    using namespace reward_calls;
    static constexpr ServerFunction kCalls[] = {
        {"RequestPendingRewards", RequestPendingRewards}, {"RequestRemovePendingRewards", RequestRemovePendingRewards},
        {"CheckDailyReward", CheckDailyReward},           {"ClaimDailyReturnReward", ClaimDailyReturnReward},
        {"GetValourCrateData", GetValourCrateData},       {"CheckMonthlyPassReward", CheckMonthlyPassReward},
        {"z_DebugClearDailyRewards", ClearDailyRewards},  {"AddSupportReward", AddSupportReward},
    };
    return kCalls;
}
