/*
 * Lists which members of the server's state are saved, type by type, and finds a result by its
 * board. A member without a FIELD line, such as the account's Offers, is not saved.
 */
#include "game/online/server/ServerState.h"

#include <algorithm>

#include "engine/data/Fields.h"

void ServerResult::Describe(Fields<ServerResult>& f) {
    FIELD(Board);
    FIELD(Best);
    FIELD(Since);
    FIELD(Rewarded);
    FIELD(Lent);
    // The old name is still accepted, but its value is dropped.
    f.Shorthand("First", &ServerResult::SkipOldField);  // of accounts that an earlier version has saved
}

void ServerReward::Describe(Fields<ServerReward>& f) {
    FIELD(ID);
    FIELD(TimeStamp);
    FIELD(Source);
    FIELD(Message);
    FIELD(Challenge);
    FIELD(Sets);
    FIELD(Tier);
    FIELD(Rank);
    FIELD(Participants);
    FIELD(Score);
    FIELD(BestName);
    FIELD(BestScore);
    FIELD(IsOfEvent);
}

void ServerMatch::Describe(Fields<ServerMatch>& f) {
    FIELD(Opponent);
    FIELD(Season);
    FIELD(Won);
    FIELD(Points);
    FIELD(PointsLost);
    FIELD(Medals);
    FIELD(OpponentPoints);
}

void ServerAccount::Describe(Fields<ServerAccount>& f) {
    FIELD(UserID);
    FIELD(UserName);
    FIELD(DisplayName);
    FIELD(Knight);
    FIELD(KnightStats);
    FIELD(LastOnline);
    FIELD(Results);
    FIELD(EventsForLevel);
    FIELD(Rewards);
    FIELD(WasWelcomed);
    FIELD(Match);
    FIELD(Matches);
    FIELD(SeasonDay);
    FIELD(CalendarDay);
    FIELD(CalendarDayVIP);
    FIELD(CalendarPlaceAsked);
    FIELD(CalendarPlace);
    FIELD(CalendarPlaceVIP);
}

void ServerState::Describe(Fields<ServerState>& f) {
    FIELD(Device);
    FIELD(Player);
    FIELD(ClockMovedBy);
    FIELD(PlayerSince);
}

// Points into Results, so it must not be kept while results are added or removed. Null when the
// board has none yet.
const ServerResult* ServerAccount::FindResult(std::string_view board) const {
    const auto found = std::ranges::find(Results, board, &ServerResult::Board);
    return found == Results.end() ? nullptr : &*found;
}

// Shares the search with the const one. Casting the const away is allowed, as the account itself
// is not const here.
ServerResult* ServerAccount::FindResult(std::string_view board) {
    return const_cast<ServerResult*>(std::as_const(*this).FindResult(board));
}
