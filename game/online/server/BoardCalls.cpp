/*
 * Takes scores for leaderboards and reads the boards out as rows. Scores go in through
 * ServerBoard::Post, and each reading builds a ServerBoard anew from the account, the board's id
 * and the moment of the call. LeaderboardData and AroundMeLeaderboard differ only in which
 * positions they choose; both get the board from BoardOf and turn a position into JSON with RowAt.
 */
#include <algorithm>

#include "game/foundation/data/Invariant.h"
#include "game/foundation/data/ZRJSONUtil.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/online/server/ServerBoard.h"
#include "game/online/server/ServerCall.h"
#include "game/online/server/ServerRivals.h"
#include "game/online/server/ServerState.h"

namespace board_calls {

JsonValue PostScore(const ServerCall& call) {
    const int score = ZRJSONUtil::GetInt(call.attributes, "score");
    // The short form is used for posting, for the board and in the reply, so all three speak of
    // the same board.
    const std::string id(ServerBoard::ShortID(ZRJSONUtil::GetString(call.attributes, "challengeID")));
    // Posting comes first, because what it returns is needed to find the friend who was overtaken.
    const int before = ServerBoard::Post(call.account, id, score, call.now);
    const ServerRival* overtaken = ServerBoard(call.account, id, call.now).FriendOvertaken(before, score);
    JsonValue::List friends;
    // The client gets a list, but it holds one friend at most.
    if (overtaken) friends.push_back({overtaken->userID});
    return {JsonValue::Object{{"score", {score}}, {"challengeID", {id}}, {"friendsOvertaken", {std::move(friends)}}}};
}

JsonValue SyncLeaderboards(const ServerCall& call) {
    const std::vector<std::string> boards = ZRJSONUtil::GetStringList(call.attributes, "leaderboards");
    const std::vector<std::string> scores = ZRJSONUtil::GetStringList(call.attributes, "scores");
    // Boards and scores are paired by position up to the end of the shorter list: with three
    // boards and two scores the third board is left alone. A score that is no number is skipped
    // without stopping the rest.
    for (size_t i = 0; i < std::min(boards.size(), scores.size()); ++i)
        if (const std::optional<int> score = Invariant::ParseInt(scores[i]))
            ServerBoard::Post(call.account, boards[i], *score, call.now);
    return {JsonValue::Object{}};
}

// The index counts from zero and must lie within the board's rows; the rank is one more. A row
// without a rival is the player's, so its name comes from the account and its level and gear from
// the game data.
JsonValue RowAt(const ServerCall& call, const ServerBoard& board, size_t index) {
    const ServerBoard::Row& row = board.Rows()[index];
    const GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    return {JsonValue::Object{{"userId", {row.rival ? row.rival->userID : call.account.UserID}},
                              {"userName", {row.rival ? row.rival->name : call.account.DisplayName}},
                              {"rank", {static_cast<int>(index) + 1}},
                              {"score", {row.score}},
                              {"level", {row.rival ? row.rival->level : player.GetCurrentLevel()}},
                              {"gearRating", {row.rival ? row.rival->gearScore : player.GetPlayerKnightGearScore()}},
                              {"avatar", {0}}}};
}

ServerBoard BoardOf(const ServerCall& call) {
    return {call.account, ZRJSONUtil::GetString(call.attributes, "leaderboardShortCode"), call.now};
}

// The best; with a list of friends, only those and the player.
JsonValue LeaderboardData(const ServerCall& call) {
    const ServerBoard board = BoardOf(call);
    // Negative counts are raised to 0 before the cast; as a size_t, -1 would become a huge number
    // and let the whole board through.
    const auto count = static_cast<size_t>(std::max(ZRJSONUtil::GetInt(call.attributes, "entryCount"), 0));
    // The presence of the attribute decides, not its content: an empty list of friends leaves just
    // the player's row.
    const bool friendsOnly = call.attributes.Find("friendIds") != nullptr;
    const std::vector<std::string> friends = ZRJSONUtil::GetStringList(call.attributes, "friendIds");
    JsonValue::List rows;
    // The count limits the rows taken, not those looked at. Ranks stay those of the full board:
    // friends at indexes 4 and 9 are shown as 5 and 10.
    for (size_t i = 0; i < board.Rows().size() && rows.size() < count; ++i) {
        const ServerRival* rival = board.Rows()[i].rival;
        if (!friendsOnly || !rival || std::ranges::count(friends, rival->userID) > 0)
            rows.push_back(RowAt(call, board, i));
    }
    return {JsonValue::Object{{"data", {std::move(rows)}}}};
}

JsonValue AroundMeLeaderboard(const ServerCall& call) {
    const ServerBoard board = BoardOf(call);
    const int reach = std::max(ZRJSONUtil::GetInt(call.attributes, "entryCount"), 0);
    JsonValue::List rows;
    // Rank 0 means that the player is not on the board, and the list stays empty. Otherwise there
    // are up to entryCount rows on each side, cut off at the ends: rank 5 with a reach of 2 gives
    // ranks 3 to 7, rank 1 gives 1 to 3.
    if (const int rank = board.RankOfPlayer())
        for (int i = std::max(rank - 1 - reach, 0); i < std::min(rank + reach, board.Participants()); ++i)
            rows.push_back(RowAt(call, board, static_cast<size_t>(i)));
    return {JsonValue::Object{{"data", {std::move(rows)}}}};
}

}  // namespace board_calls

std::span<const ServerFunction> BoardCalls() {
    using namespace board_calls;
    // The returned span refers to this table, which therefore has to outlive the call.
    static constexpr ServerFunction kCalls[] = {
        {"PostScoreWithFriendPush", PostScore},
        {"SyncLeaderboards", SyncLeaderboards},
        {"LeaderboardDataRequest", LeaderboardData},
        {"AroundMeLeaderboardRequest", AroundMeLeaderboard},
    };
    return kCalls;
}
