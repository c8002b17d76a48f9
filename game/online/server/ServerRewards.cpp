#include "game/online/server/ServerRewards.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "game/foundation/text/GameText.h"
#include "game/online/server/GameServerData.h"
#include "game/online/server/ServerBoard.h"
#include "game/online/server/ServerEvents.h"
#include "game/online/server/ServerRivals.h"
#include "game/online/server/ServerState.h"

namespace server_rewards {

constexpr int kOccurrencesKept = 60;  // so that rivals are still a match for a player who comes back after weeks

const std::vector<std::string>& SetsOf(const ServerEventDef& event, int tier, bool forDay) {
    static const std::vector<std::string> kNone;
    if (tier < 1 || tier > std::ssize(event.Tiers)) return kNone;
    const ServerTierDef& reached = event.Tiers[tier - 1];
    return forDay ? reached.EachDay : reached.Rewards;
}

void Welcome(ServerAccount& player) {
    if (std::exchange(player.WasWelcomed, true)) return;
    const GameServerData& data = GameServerData::GetInstance();
    player.Rewards.push_back({.ID = "welcome",
                              .Source = "Support",
                              .Message = GameText::Get(data.WelcomeMessage),
                              .Sets = data.WelcomeGift});
}

void RewardSeasonDay(ServerAccount& player, DateTime now) {
    const DateTime day = player.SeasonDay;
    if (day == DateTime() || day.AddDays(1) > now) return;
    player.SeasonDay = {};
    const auto season = ServerOccurrence::OfSeason(day);
    if (!season) return;
    const ServerBoard board(player, season->LeaderboardID(), day.AddDays(1));
    const int rank = board.RankOfPlayer();
    const int tier = board.TierOf(rank);
    const std::string key = day.ToString("ddMMyyyy");
    player.Rewards.push_back({.ID = fmt::format("{}.{}", season->LeaderboardID(), key),
                              .TimeStamp = key,
                              .Source = "Multiplayer_Daily_Participation",
                              .Challenge = season->event->Name,
                              .Sets = SetsOf(*season->event, tier, true),
                              .Tier = tier,
                              .Rank = rank,
                              .Participants = board.Participants()});
}

void RewardEvent(ServerAccount& player, ServerResult& result, const ServerOccurrence& occurrence) {
    result.Rewarded = true;
    const ServerBoard board(player, result.Board, occurrence.end);
    const ServerBoard::Row& best = board.Rows().front();
    const int rank = board.RankOfPlayer();
    const int tier = board.TierOf(rank);
    player.Rewards.push_back(
        {.ID = result.Board,
         .TimeStamp = occurrence.Key(),
         .Source = occurrence.event->ID == "DailyChallenge" ? "DailyChallenge" : "PeriodicChallenge",
         .Challenge = occurrence.event->Name,
         .Sets = SetsOf(*occurrence.event, tier, false),
         .Tier = tier,
         .Rank = rank,
         .Participants = board.Participants(),
         .Score = result.Best,
         .BestName = best.rival ? best.rival->name : player.DisplayName,
         .BestScore = best.score,
         .IsOfEvent = true});
}

}  // namespace server_rewards

void ServerRewards::GrantWhatIsDue(ServerAccount& player, DateTime now) {
    using namespace server_rewards;
    Welcome(player);
    RewardSeasonDay(player, now);
    for (ServerResult& result : player.Results) {
        const auto occurrence = ServerOccurrence::Find(result.Board);
        if (occurrence && !result.Rewarded && occurrence->end <= now) RewardEvent(player, result, *occurrence);
    }
    std::erase_if(player.Results, [now](const ServerResult& result) {
        const auto occurrence = ServerOccurrence::Find(result.Board);
        if (!occurrence || !result.Rewarded) return false;
        return occurrence->number + server_rewards::kOccurrencesKept <
               ServerOccurrence::At(*occurrence->event, now).number;
    });
}

bool ServerRewards::Remove(ServerAccount& player, std::string_view rewardID) {
    return std::erase_if(player.Rewards, [rewardID](const ServerReward& reward) { return reward.ID == rewardID; }) > 0;
}

// A game that asks again for what it was given never heard of it.
bool ServerRewards::CanClaim(const ServerAccount& player, DateTime now) {
    return player.CalendarDay != now.Date() ||
           (player.CalendarPlace > 0 && player.CalendarPlace == player.CalendarPlaceAsked);
}

bool ServerRewards::CanClaimVIP(const ServerAccount& player, DateTime now) {
    return player.CalendarDayVIP != now.Date() ||
           (player.CalendarPlaceVIP > 0 && player.CalendarPlaceVIP == player.CalendarPlaceAsked);
}

bool ServerRewards::ClaimToday(ServerAccount& player, bool regular, bool vip, DateTime now) {
    if (regular && !CanClaim(player, now)) return false;
    if (vip && !CanClaimVIP(player, now)) return false;
    if (regular) player.CalendarDay = now.Date(), player.CalendarPlace = player.CalendarPlaceAsked;
    if (vip) player.CalendarDayVIP = now.Date(), player.CalendarPlaceVIP = player.CalendarPlaceAsked;
    return regular || vip;
}
