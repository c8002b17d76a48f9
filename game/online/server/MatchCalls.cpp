#include "engine/core/LetterCase.h"
#include "game/foundation/data/ZRJSONUtil.h"
#include "game/items/knight/KnightState.h"
#include "game/online/server/ServerCall.h"
#include "game/online/server/ServerMatches.h"
#include "game/online/server/ServerRivals.h"
#include "game/online/server/ServerState.h"

namespace match_calls {

JsonValue GetOpponentList(const ServerCall& call) {
    const MultiplayerOpponentQuery query{
        .specificIDs = ZRJSONUtil::GetStringList(call.attributes, "SpecificOpponentIDs"),
        .difficulties = ZRJSONUtil::GetStringList(call.attributes, "DifficultyList"),
        .playerLevel = ZRJSONUtil::GetInt(call.attributes, "Level"),
        .playerWargearScore = ZRJSONUtil::GetInt(call.attributes, "WargearScore"),
        .idsNotInList = ZRJSONUtil::GetStringList(call.attributes, "PlayerIDNotInList"),
    };
    JsonValue::List opponents;
    for (const ServerMatches::Opponent& opponent : ServerMatches::Offer(call.account, query, call.now))
        opponents.push_back(
            {JsonValue::Object{{"playerID", {opponent.rival->userID}},
                               {"rankPoints", {opponent.points}},
                               {"rank", {opponent.tier}},
                               {"rankpointWin", {opponent.pointsWon}},
                               {"rankpointLoss", {-opponent.pointsLost}},
                               {"knightState", {opponent.rival->MakeKnight()->SerialiseAsBase64EncodedXML()}},
                               {"KnightLevel", {opponent.rival->level}},
                               {"difficulty", {LowerCase(EnumName(opponent.difficulty))}}}});
    return {JsonValue::Object{{"OpponentList", {std::move(opponents)}}}};
}

JsonValue StartMatch(const ServerCall& call) {
    ServerMatches::Start(call.account, ZRJSONUtil::GetString(call.attributes, "OpponentID"), call.now);
    return {JsonValue::Object{}};
}

JsonValue StopMatch(const ServerCall& call) {
    const ServerMatches::Result result =
        ServerMatches::Stop(call.account, ZRJSONUtil::GetString(call.attributes, "OpponentID"),
                            ZRJSONUtil::GetInt(call.attributes, "PlayerWonMatch") != 0, call.now);
    if (!result.error.empty()) return ServerRefusal("StopMultiplayerMatch", call.attributes, result.error);
    return {JsonValue::Object{{"newRankPointTotal", {result.points}},
                              {"differenceFromOldRankPoints", {result.change}},
                              {"rank", {result.tier}},
                              {"valourMedalsEarned", {result.medals}}}};
}

JsonValue GetMatchHistory(const ServerCall& call) {
    JsonValue::List matches;
    for (const ServerMatch& match : call.account.Matches)
        if (const ServerRival* rival = ServerRivals::Find(match.Opponent))
            matches.push_back({JsonValue::Object{{"MatchVictory", {match.Won}},
                                                 {"RankPointsChange", {match.Points}},
                                                 {"OpponentID", {match.Opponent}},
                                                 {"OpponentName", {rival->name}},
                                                 {"OpponentLevel", {rival->level}},
                                                 {"OpponentMPRankPoints", {match.OpponentPoints}},
                                                 {"OpponentGearscore", {rival->gearScore}}}});
    return {JsonValue::Object{{"multiplayerMatchHistory", {std::move(matches)}}}};
}

// Its knights come from this very version of the game, so there is none to take out.
JsonValue ReportInvalidOpponents(const ServerCall&) { return {JsonValue::Object{}}; }

}  // namespace match_calls

std::span<const ServerFunction> MatchCalls() {
    using namespace match_calls;
    static constexpr ServerFunction kCalls[] = {
        {"GetMultiplayerOpponentList", GetOpponentList},
        {"StartMultiplayerMatch", StartMatch},
        {"StopMultiplayerMatch", StopMatch},
        {"GetMultiplayerMatchHistory", GetMatchHistory},
        {"ReportInvalidOpponents", ReportInvalidOpponents},
    };
    return kCalls;
}
