/*
 * Answers calls about accounts: the time, names, knight profiles and friends. Each function gets a
 * ServerCall with the account, the moment and the JSON attributes, changes the account in place
 * where needed, and returns a JSON object. What SendKnightProfile stores is what
 * RequestKnightProfile returns for the player's own id, while the profile of a rival is worked out
 * from that rival's own figures. AccountCalls ties the functions to the names under which they are
 * called.
 */
#include <algorithm>

#include "game/foundation/data/ZRJSONUtil.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/items/knight/KnightState.h"
#include "game/online/server/ServerCall.h"
#include "game/online/server/ServerRivals.h"
#include "game/online/server/ServerState.h"

namespace account_calls {

constexpr std::string_view kDay = "ddMMyyyy";

JsonValue GetTime(const ServerCall& call) {
    // Ticks are finer than milliseconds, so the division drops what is left below a whole
    // millisecond.
    const TimeSpan since1970 = call.now - DateTime::UnixEpoch();
    return {JsonValue::Object{{"utc", {since1970.Ticks() / TimeSpan::kTicksPerMillisecond}}}};
}

JsonValue ChangeUserDetails(const ServerCall& call) {
    // Without the attribute the old name stays; an attribute that is present but empty does
    // replace it.
    if (call.attributes.Find("displayName"))
        call.account.DisplayName = ZRJSONUtil::GetString(call.attributes, "displayName");
    return {JsonValue::Object{}};
}

JsonValue SendKnightProfile(const ServerCall& call) {
    // The knight is stored as the text that came, without being read here.
    call.account.Knight = ZRJSONUtil::GetString(call.attributes, "knightState");
    const JsonValue* stats = call.attributes.Find("knightStats");
    const JsonValue* values = stats ? stats->Find("BaseData") : nullptr;
    // Only the inner BaseData object is kept, as JSON text. If it or knightStats is missing, the
    // stats stored earlier are cleared. RequestKnightProfile parses the text again and puts it
    // back under BaseData.
    call.account.KnightStats = values ? values->ToJson() : "";
    call.account.LastOnline = call.now;
    return {JsonValue::Object{}};
}

// A career such as leads to that level, in the campaign that the player knows.
JsonValue StatsOf(const ServerRival& rival) {
    const int total = static_cast<int>(GameDataUnlocking::GetCampaignMissions().size());
    const int level = rival.level;
    // Whole-number division: level 7 gives 3 missions, and the campaign's length is the ceiling.
    // The medals below depend on this, so a rival of level 1 has no missions and no campaign
    // medals.
    const int missions = std::min(level / 2, total);
    // Everything follows from the rival and the campaign alone, so asking twice gives the same
    // career. The index only sets rivals of equal level apart: level 10 and index 2 score 213500 +
    // 74 = 213574. Talent lowers the deaths: at level 10 with talent 0.5 there are 20 - 5 = 15.
    return {JsonValue::Object{{"patrolMedals", {level * 3}},
                              {"campaignMedals", {std::min(level, GameDataChallenge::kMaxStars * missions)}},
                              {"missionsCompleted", {missions}},
                              {"totalMissions", {total}},
                              {"totalScore", {level * 21'350 + rival.index * 37}},
                              {"dailyEventsEntered", {static_cast<int>(rival.zeal * static_cast<float>(level * 4))}},
                              {"deaths", {level * 2 - static_cast<int>(rival.talent * static_cast<float>(level))}},
                              {"ulveksKilled", {level * 240 + rival.index}},
                              {"zovovKilled", {level * 130 + rival.index}}}};
}

// Others have a look at a knight now and then.
JsonValue RequestKnightProfile(const ServerCall& call) {
    const std::string id = ZRJSONUtil::GetString(call.attributes, "player");
    const ServerRival* rival = ServerRivals::Find(id);
    const ServerAccount& account = call.account;
    // From here on, no rival means the player's own account with a knight already sent in. An own
    // id without a stored knight is refused just like an id that nobody has.
    if (!rival && (id != account.UserID || account.Knight.empty()))
        return ServerRefusal("RequestKnightProfile", call.attributes, "unknown_player");

    const auto& rivals = ServerRivals::All();
    const int level = rival ? rival->level : GameData::GetInstance().GetPlayerData().GetCurrentLevel();
    const int day = (call.now - DateTime::UnixEpoch()).Days();
    // Picks one rival for the whole day and usually another on the next. With 50 rivals, day 100
    // gives 3100 % 50 = 0 and day 101 gives 3131 % 50 = 31. The list of rivals must not be empty.
    const size_t viewer = static_cast<size_t>(day) * 31 % rivals.size();
    // A rival was last online zero to two days ago, because the minus binds before the remainder:
    // index 5 gives -5 % 3 = -2 days. Stored stats that do not parse go out as a default
    // JsonValue.
    return {JsonValue::Object{
        {"knightState", {rival ? rival->MakeKnight()->SerialiseAsBase64EncodedXML() : account.Knight}},
        {"knightStats",
         {JsonValue::Object{
             {"BaseData", rival ? StatsOf(*rival) : JsonValue::Parse(account.KnightStats).value_or(JsonValue())}}}},
        {"playerId", {id}},
        {"playerDisplayName", {rival ? rival->name : account.DisplayName}},
        {"lastOnline", {(rival ? call.now.AddDays(-rival->index % 3) : account.LastOnline).ToString(kDay)}},
        {"lastView", {call.now.AddDays(-1).ToString(kDay)}},
        {"numViews", {level * 5}},
        {"lastViewBy", {rivals[viewer].name}},
        {"lastViewByPlayerId", {rivals[viewer].userID}}}};
}

// The friends are rivals too. One id serves as both userId and facebookId, so either leads back to
// the same rival.
JsonValue GetFriends(const ServerCall&) {
    JsonValue::List friends;
    for (const ServerRival* rival : ServerRivals::Friends())
        friends.push_back({JsonValue::Object{{"userId", {rival->userID}},
                                             {"userName", {rival->name}},
                                             {"facebookId", {rival->userID}},
                                             {"gameCenterId", {""}},
                                             {"facebookName", {rival->ownName}},
                                             {"gameCenterName", {""}},
                                             {"level", {rival->level}},
                                             {"gearRating", {rival->gearScore}},
                                             {"avatar", {0}}}});
    return {JsonValue::Object{{"friends", {std::move(friends)}}}};
}

// What a server with many players would keep. This one asks the game that it runs in.
JsonValue TakeNote(const ServerCall&) { return {JsonValue::Object{}}; }

}  // namespace account_calls

std::span<const ServerFunction> AccountCalls() {
    using namespace account_calls;
    // Static, because the span that is returned only points at the table.
    static constexpr ServerFunction kCalls[] = {
        {"GetTime", GetTime},
        {"ChangeUserDetailsRequest", ChangeUserDetails},
        {"SendKnightProfile", SendKnightProfile},
        {"RequestKnightProfile", RequestKnightProfile},
        {"GetFriends", GetFriends},
        {"SetLastClientVersion", TakeNote},
        {"SetVIPLevel", TakeNote},
        {"SetPlayerLanguage", TakeNote},
        {"PushRegistrationRequest", TakeNote},
        {"ScheduleFBNotif", TakeNote},
        {"TestEventCompleted", TakeNote},
    };
    return kCalls;
}
