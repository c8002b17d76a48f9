/*
 * Describes the timed events to the client and takes scores for them. An event's definition and
 * the moment of the call give its current occurrence, and Describe joins what is fixed, what
 * changes with the occurrence, the knight to play and the prizes into one object.
 * GetRankAndPostScore finds the occurrence in the same way, and the client has to send back the
 * index it was given before a score is posted and the rank and tier are read from the board.
 */
#include <algorithm>

#include "game/foundation/data/ZRJSONUtil.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/online/server/GameServerData.h"
#include "game/online/server/ServerBoard.h"
#include "game/online/server/ServerCall.h"
#include "game/online/server/ServerEvents.h"
#include "game/online/server/ServerRivals.h"
#include "game/online/server/ServerState.h"

namespace event_calls {

// Used for the entry in the table and for refusals, so that both carry the same name.
constexpr std::string_view kRankCall = "GetPCRankAndTierAndParticipantCountAndOptionallyPostScore";
// Goes out as the upper gear limit of each event, beside a lower limit of 0.
constexpr int kMostGear = 100'000;

int PlayerLevel() { return GameData::GetInstance().GetPlayerData().GetCurrentLevel(); }

// Whole milliseconds since the start of 1970; a smaller remainder is dropped.
JsonValue Milliseconds(DateTime moment) {
    return {(moment - DateTime::UnixEpoch()).Ticks() / TimeSpan::kTicksPerMillisecond};
}

// The part that depends on the event and not on its occurrence. Levels run from 1 to the highest
// that the server's occurrences know.
JsonValue Definition(const ServerEventDef& event) {
    JsonValue::Object definition{{"ChallengeName", {event.Name}},
                                 {"ChallengeInfo", {event.Info}},
                                 {"ChallengeDesc", {event.Desc}},
                                 {"ChallengeListSortOrder", {event.SortOrder}},
                                 {"ChallengeImage", {event.Image}},
                                 {"xpMultiplier", {1}},
                                 {"MinLevel", {1}},
                                 {"MaxLevel", {ServerOccurrence::HighestLevel()}},
                                 {"MinGearRating", {0}},
                                 {"MaxGearRating", {kMostGear}},
                                 {"SpecialType", {event.SpecialType}},
                                 {"RetryCosts", ToJsonList(event.RetryCosts)},
                                 {"RetryAttemptsWithAdvert", {event.RetryAttemptsWithAdvert}},
                                 {"AllowLootDrops", {false}},
                                 {"AllowedGameplayIDs", ToJsonList(event.GameplayIDs)},
                                 {"AllowedAlternativeEnvironmentIDs", {JsonValue::List{}}}};
    // An event without tokens leaves the key out altogether instead of sending an amount of 0.
    if (event.TokenCount > 0)
        definition.push_back(
            {"CollectableTokens", {JsonValue::Object{{"Type", {event.Tokens}}, {"Amount", {event.TokenCount}}}}});
    return {std::move(definition)};
}

// The part that changes from one occurrence to the next. The seed comes in separately, because
// GetPCStateSpecificDate puts another in place of the occurrence's own.
JsonValue State(const ServerOccurrence& occurrence, int seed) {
    const GameServerData& data = GameServerData::GetInstance();
    JsonValue::List history;
    // The history ends with the current occurrence and reaches back kRemembered before it, but not
    // below number 1. If that constant were 3, number 10 would list 7, 8, 9 and 10, and number 2
    // would list 1 and 2.
    for (int number = std::max(occurrence.number - ServerOccurrence::kRemembered, 1); number <= occurrence.number;
         ++number)
        history.push_back({ServerOccurrence::Of(*occurrence.event, number).LeaderboardID()});
    return {JsonValue::Object{{"Active", {1}},
                              {"WasAutoRestarted", {false}},
                              {"StartDay", {occurrence.start.ToString("ddMMyyyy")}},
                              {"StartDate", Milliseconds(occurrence.start)},
                              {"EndDate", Milliseconds(occurrence.end)},
                              {"ChallengeIndex", {occurrence.number}},
                              {"Seed", {seed}},
                              {"Environment", {occurrence.Setup().Environment}},
                              {"History", {std::move(history)}},
                              {"LeaderboardID", {occurrence.LeaderboardID()}},
                              {"RescanOpponentListCost", {data.RescanOpponentListCost}},
                              {"MaxVideoAdsRescansPerDay", {data.MaxVideoAdsRescansPerDay}}}};
}

// Chooses between a knight lent for this occurrence, one lent to beginners and the player's own.
JsonValue Knight(const ServerOccurrence& occurrence) {
    const ServerEventDef& event = *occurrence.event;
    // A setup with a level above 0 lends its knight to everybody, whatever the player's level.
    const bool isLent = occurrence.Setup().Level > 0;
    // The beginners' knight is for players below its level: if that is 5, a player of level 4 gets
    // it and one of level 5 brings their own. With an own knight, Level is the player's level plus
    // the offset and at least 1, so level 2 with an offset of -4 gives 1.
    if (!isLent && PlayerLevel() >= event.BeginnersKnight.Level)
        return {JsonValue::Object{{"UsePlayerKnight", {true}},
                                  {"Level", {std::max(PlayerLevel() + event.EnemyLevelOffset, 1)}}}};
    const ServerEventSetup& setup = isLent ? occurrence.Setup() : event.BeginnersKnight;
    // Enum values go out by name, not by number.
    const auto name = [](auto value) { return JsonValue{std::string(EnumName(value))}; };
    return {JsonValue::Object{{"UsePlayerKnight", {false}},
                              {"Level", {setup.Level}},
                              {"Livery", {setup.Livery}},
                              {"Quality", name(setup.Quality)},
                              {"GunSlot", name(setup.Gun)},
                              {"CannonSlot", name(setup.Cannon)},
                              {"CarapaceSlot", name(setup.Carapace)},
                              {"MeleeSlot", name(setup.Melee)}}};
}

// Bounds and rewards are parallel lists: the reward at a position belongs to the bound at the same
// position, so both must grow together.
JsonValue Prizes(const ServerEventDef& event) {
    JsonValue::List bounds, rewards, eachDay;
    for (const ServerTierDef& tier : event.Tiers) {
        bounds.push_back({static_cast<double>(tier.Bound)});
        rewards.push_back(ToJsonList(tier.Rewards));
        // Tiers without daily rewards add no entry, so this list can be shorter than the other
        // two.
        if (!tier.EachDay.empty()) eachDay.push_back(ToJsonList(tier.EachDay));
    }
    JsonValue::Object prizes{{"Tiers", {std::move(bounds)}}, {"Rewards", {std::move(rewards)}}};
    if (!eachDay.empty()) prizes.push_back({"DailyParticipationRewards", {std::move(eachDay)}});
    return {JsonValue::Object{{"RewardData", {std::move(prizes)}}}};
}

JsonValue Describe(const ServerOccurrence& occurrence, int seed) {
    return {JsonValue::Object{{"ChallengeID", {occurrence.event->ID}},
                              {"PeriodicChallengeDef", Definition(*occurrence.event)},
                              {"PeriodicChallengeState", State(occurrence, seed)},
                              {"PeriodicChallengeKnight", Knight(occurrence)},
                              {"PeriodicChallengeRewards", Prizes(*occurrence.event)}}};
}

JsonValue GetAllPeriodicChallenges(const ServerCall& call) {
    // The level for which the events were asked is noted in the account, so this call changes the
    // saved state although it mainly reads.
    call.account.EventsForLevel = PlayerLevel();
    JsonValue::List events;
    for (const ServerEventDef& event : GameServerData::GetInstance().Events) {
        const ServerOccurrence occurrence = ServerOccurrence::At(event, call.now);
        events.push_back(Describe(occurrence, occurrence.Seed()));
    }
    return {JsonValue::Object{{"AvailableChallenges", {std::move(events)}}}};
}

// For developers: today's occurrence with the seed of another.
JsonValue GetPCStateSpecificDate(const ServerCall& call) {
    const ServerEventDef* event =
        GameServerData::GetInstance().FindEvent(ZRJSONUtil::GetString(call.attributes, "PeriodicChallengeType"));
    JsonValue::List found;
    // The number sent as date becomes the seed, with 1 as the least: 0 and -3 both give 1. An
    // unknown event is not refused but answered with an empty list.
    if (event)
        found.push_back(
            Describe(ServerOccurrence::At(*event, call.now), std::max(ZRJSONUtil::GetInt(call.attributes, "date"), 1)));
    return {JsonValue::Object{{"RequestedPeriodicChallenge", {std::move(found)}}}};
}

// A score of -1 asks for the rank alone.
JsonValue GetRankAndPostScore(const ServerCall& call) {
    const auto refuse = [&call](const char* code) { return ServerRefusal(kRankCall, call.attributes, code); };
    const ServerEventDef* event =
        GameServerData::GetInstance().FindEvent(ZRJSONUtil::GetString(call.attributes, "PeriodicChallengeID"));
    if (!event) return refuse("No_Periodic_Challenge_With_Given_ID");
    const ServerOccurrence occurrence = ServerOccurrence::At(*event, call.now);
    // Checked before anything is posted, so a score from an occurrence that has ended cannot land
    // on the board of the one that followed.
    if (ZRJSONUtil::GetInt(call.attributes, "PeriodicChallengeIndex") != occurrence.number)
        return refuse("Wrong_Challenge_Index");

    const std::string id = occurrence.LeaderboardID();
    // A missing score counts as -1. Zero is a real score and is posted.
    const int score = ZRJSONUtil::GetInt(call.attributes, "Score", -1);
    const int before = score >= 0 ? ServerBoard::Post(call.account, id, score, call.now) : 0;
    // Looked up after posting, so a first score finds its own result. Asking for the rank alone
    // without any result on this board is refused.
    const ServerResult* result = call.account.FindResult(id);
    if (!result) return refuse("Player_Not_In_Leaderboard");

    // Built after the post as well, so that rank, tier and participants are read with the new
    // score in place.
    const ServerBoard board(call.account, id, call.now);
    const int rank = board.RankOfPlayer();
    // After a post the reply repeats the posted score, even a poorer one: with a best of 900,
    // posting 700 answers 700, while asking for the rank alone answers 900.
    JsonValue::Object reply{{"PeriodicChallengeID", {event->ID}},
                            {"score", {score >= 0 ? score : result->Best}},
                            {"Rank", {rank}},
                            {"Tier", {board.TierOf(rank)}},
                            {"ParticipantCount", {board.Participants()}}};
    // Without a post there is no earlier score to compare with, so nobody is looked for and both
    // keys are left out.
    if (const ServerRival* overtaken = score >= 0 ? board.FriendOvertaken(before, score) : nullptr) {
        reply.push_back({"friendsOvertaken", {JsonValue::List{{overtaken->userID}}}});
        reply.push_back({"notificationPCID", {"PC_" + event->Name}});
    }
    return {std::move(reply)};
}

}  // namespace event_calls

std::span<const ServerFunction> EventCalls() {
    using namespace event_calls;
    // Static storage keeps the entries alive behind the span.
    static constexpr ServerFunction kCalls[] = {
        {"GetAllPeriodicChallenges", GetAllPeriodicChallenges},
        {"GetPCStateSpecificDate", GetPCStateSpecificDate},
        {kRankCall, GetRankAndPostScore},
    };
    return kCalls;
}
