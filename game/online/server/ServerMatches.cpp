#include "game/online/server/ServerMatches.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/core/LetterCase.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/online/server/GameServerData.h"
#include "game/online/server/ServerBoard.h"
#include "game/online/server/ServerEvents.h"
#include "game/online/server/ServerRivals.h"
#include "game/online/server/ServerState.h"

namespace server_matches {

constexpr size_t kCandidates = 5;  // of the rivals whose gear fits best, one of so many is drawn
constexpr size_t kMatchesKept = 10;
constexpr int kLeadPerPoint = 50;  // a victory over who leads by so many rank points brings one more
constexpr int kMostForLead = 5;
constexpr std::array kDifficulties = {EDifficulty::Easy, EDifficulty::Medium, EDifficulty::Hard};

EDifficulty DifficultyAt(size_t place, const std::vector<std::string>& wanted) {
    for (const EDifficulty difficulty : kDifficulties)
        if (place < wanted.size() && wanted[place] == LowerCase(EnumName(difficulty))) return difficulty;
    return kDifficulties[place];
}

const ServerRival* Draw(int gearScore, const std::vector<std::string>& taken, ZRRandom& random) {
    std::vector<const ServerRival*> free;
    for (const ServerRival& rival : ServerRivals::All())
        if (std::ranges::count(taken, rival.userID) == 0) free.push_back(&rival);
    if (free.empty()) return nullptr;
    const size_t count = std::min(kCandidates, free.size());
    std::ranges::partial_sort(free, free.begin() + static_cast<ptrdiff_t>(count), {},
                              [gearScore](const ServerRival* rival) { return std::abs(rival->gearScore - gearScore); });
    return free[static_cast<size_t>(random.Range(0, static_cast<int>(count)))];
}

// Nobody has much better gear than a player with the best, so the lots alone do not see to it.
void LetTheStrongerBeHarder(std::vector<ServerMatches::Opponent>& opponents) {
    for (auto& harder : opponents)
        for (auto& easier : opponents)
            if (harder.difficulty > easier.difficulty && harder.rival->gearScore < easier.rival->gearScore)
                std::swap(harder.rival, easier.rival);
}

}  // namespace server_matches

std::vector<ServerMatches::Opponent> ServerMatches::Offer(ServerAccount& player, const MultiplayerOpponentQuery& query,
                                                          DateTime now) {
    using namespace server_matches;
    const auto season = ServerOccurrence::OfSeason(now);
    if (!season) return {};
    const GameServerData& data = GameServerData::GetInstance();
    const ServerBoard board(player, season->LeaderboardID(), now);
    const ServerResult* own = player.FindResult(season->LeaderboardID());
    const int ownPoints = own ? own->Best : data.SeasonStartPoints;

    std::vector<std::string> taken = query.idsNotInList;
    taken.insert(taken.end(), query.specificIDs.begin(), query.specificIDs.end());
    ZRRandom random(static_cast<uint32_t>((now - DateTime::UnixEpoch()).TotalSeconds()), true);
    std::vector<Opponent> opponents;
    for (size_t place = 0; place < kDifficulties.size(); ++place) {
        Opponent opponent{.difficulty = DifficultyAt(place, query.difficulties)};
        if (place < query.specificIDs.size()) opponent.rival = ServerRivals::Find(query.specificIDs[place]);
        if (!opponent.rival)
            opponent.rival = Draw(static_cast<int>(data.MatchOf(opponent.difficulty).GearShare *
                                                   static_cast<float>(query.playerWargearScore)),
                                  taken, random);
        if (!opponent.rival) break;
        taken.push_back(opponent.rival->userID);
        opponents.push_back(opponent);
    }
    LetTheStrongerBeHarder(opponents);

    player.Offers.clear();
    for (Opponent& opponent : opponents) {
        const ServerMatchDef& match = data.MatchOf(opponent.difficulty);
        const int rank = board.RankOf(opponent.rival);
        opponent.points = rank > 0 ? board.Rows()[rank - 1].score : data.SeasonStartPoints;
        opponent.tier = rank > 0 ? board.TierOf(rank) : static_cast<int>(season->event->Tiers.size());
        const int forLead = std::clamp((opponent.points - ownPoints) / kLeadPerPoint, -kMostForLead, kMostForLead);
        opponent.pointsWon = match.PointsWon + forLead;
        opponent.pointsLost = match.PointsLost - forLead;
        player.Offers.push_back({.Opponent = opponent.rival->userID,
                                 .Points = opponent.pointsWon,
                                 .PointsLost = opponent.pointsLost,
                                 .Medals = match.Medals,
                                 .OpponentPoints = opponent.points});
    }
    return opponents;
}

void ServerMatches::Start(ServerAccount& player, std::string_view opponentID, DateTime now) {
    const auto season = ServerOccurrence::OfSeason(now);
    const auto offer = std::ranges::find(player.Offers, opponentID, &ServerMatch::Opponent);
    if (offer != player.Offers.end()) {
        player.Match = *offer;
    } else {  // proposed before the game was last started
        const ServerMatchDef& usual = GameServerData::GetInstance().MatchOf(EDifficulty::Medium);
        player.Match = {.Opponent = std::string(opponentID),
                        .Points = usual.PointsWon,
                        .PointsLost = usual.PointsLost,
                        .Medals = usual.Medals,
                        .OpponentPoints = GameServerData::GetInstance().SeasonStartPoints};
    }
    if (season) player.Match.Season = season->number;
}

ServerMatches::Result ServerMatches::Stop(ServerAccount& player, std::string_view opponentID, bool won, DateTime now) {
    using namespace server_matches;
    const auto season = ServerOccurrence::OfSeason(now);
    if (!season) return {.error = "failed_to_find_multiplayer_periodic_challenge"};
    if (player.Match.Opponent.empty() || player.Match.Opponent != opponentID)
        return {.error = "no_active_matches_found"};
    ServerMatch match = std::exchange(player.Match, {});
    if (match.Season != season->number) return {.error = "match_challenge_index_mismatch"};

    const GameServerData& data = GameServerData::GetInstance();
    const std::string board = season->LeaderboardID();
    ServerResult* own = player.FindResult(board);
    if (!own) {
        ServerBoard::Post(player, board, data.SeasonStartPoints, now);
        own = player.FindResult(board);
    }
    const int before = own->Best;
    own->Best = std::max(before + (won ? match.Points : -match.PointsLost), 1);
    player.SeasonDay = now.Date();

    match.Won = won;
    match.Points = own->Best - before;
    player.Matches.insert(player.Matches.begin(), match);
    player.Matches.resize(std::min(player.Matches.size(), kMatchesKept));

    const ServerBoard standing(player, board, now);
    return {.points = own->Best,
            .change = match.Points,
            .tier = standing.TierOf(standing.RankOfPlayer()),
            .medals = won ? match.Medals : data.MedalsForDefeat};
}
