#include "game/online/server/ServerMatches.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/core/LetterCase.h"
#include "game/foundation/runtime/PickOne.h"
#include "game/online/server/GameServerData.h"
#include "game/online/server/ServerBoard.h"
#include "game/online/server/ServerEvents.h"
#include "game/online/server/ServerRivals.h"
#include "game/online/server/ServerState.h"

namespace server_matches {

constexpr size_t kCandidates = 5;  // of the rivals who fit best, one of so many is drawn
// An even rival is so many levels below the player; or higher, if forged gear has made the player stronger than that: a
// rival of each further level is worth so much gear score. Whatever he wears, his shots and hit points follow from his
// level alone.
constexpr float kLevelsBelow = 3;
constexpr float kScoreOfALevel = 72;
constexpr size_t kMatchesKept = 10;
constexpr int kLeadPerPoint = 50;  // a victory over who leads by so many rank points brings one more
constexpr int kMostForLead = 3;    // any more, and an easy victory might bring as much as a harder one
constexpr std::array kDifficulties = {EDifficulty::Easy, EDifficulty::Medium, EDifficulty::Hard};

EDifficulty DifficultyAt(size_t place, const std::vector<std::string>& wanted) {
    for (const EDifficulty difficulty : kDifficulties)
        if (place < wanted.size() && wanted[place] == LowerCase(EnumName(difficulty))) return difficulty;
    return kDifficulties[place];
}

// The highest levels have few rivals, so the lots alone do not see to it.
void LetTheStrongerBeHarder(std::vector<ServerMatches::Opponent>& opponents) {
    for (auto& harder : opponents)
        for (auto& easier : opponents)
            if (harder.difficulty > easier.difficulty && harder.rival->level < easier.rival->level)
                std::swap(harder.rival, easier.rival);
}

}  // namespace server_matches

std::vector<const ServerRival*> ServerMatches::Candidates(EDifficulty difficulty,
                                                          const MultiplayerOpponentQuery& query) {
    using namespace server_matches;
    const float even = std::max(static_cast<float>(query.playerLevel) - kLevelsBelow,
                                static_cast<float>(query.playerWargearScore) / kScoreOfALevel);
    const float level = even + GameServerData::GetInstance().MatchOf(difficulty).LevelsAbove;
    std::vector<const ServerRival*> rivals;
    for (const ServerRival& rival : ServerRivals::All())
        if (std::ranges::count(query.idsNotInList, rival.userID) == 0) rivals.push_back(&rival);
    std::ranges::stable_sort(rivals, {}, [&](const ServerRival* rival) {
        return std::pair(std::abs(static_cast<float>(rival->level) - level),
                         std::abs(rival->gearScore - query.playerWargearScore));
    });
    rivals.resize(std::min(kCandidates, rivals.size()));
    return rivals;
}

std::vector<ServerMatches::Opponent> ServerMatches::Offer(ServerAccount& player, MultiplayerOpponentQuery query,
                                                          DateTime now) {
    using namespace server_matches;
    const auto season = ServerOccurrence::OfSeason(now);
    if (!season) return {};
    const GameServerData& data = GameServerData::GetInstance();
    const ServerBoard board(player, season->LeaderboardID(), now);
    const ServerResult* own = player.FindResult(season->LeaderboardID());
    const int ownPoints = own ? own->Best : data.SeasonStartPoints;

    std::vector<std::string>& taken = query.idsNotInList;
    taken.insert(taken.end(), query.specificIDs.begin(), query.specificIDs.end());
    ZRRandom random(static_cast<uint32_t>((now - DateTime::UnixEpoch()).TotalSeconds()), true);
    std::vector<Opponent> opponents;
    for (size_t place = 0; place < kDifficulties.size(); ++place) {
        Opponent opponent{.difficulty = DifficultyAt(place, query.difficulties)};
        if (place < query.specificIDs.size()) opponent.rival = ServerRivals::Find(query.specificIDs[place]);
        if (!opponent.rival) {
            const std::vector<const ServerRival*> candidates = Candidates(opponent.difficulty, query);
            if (candidates.empty()) break;
            opponent.rival = PickOne(candidates, random);
        }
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
