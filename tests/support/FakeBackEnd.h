/*
 * Keeps each callback it is handed and runs none of them itself, so a test decides when a reply
 * comes, and with what, by calling the stored one. Opponent and rank requests queue up in the
 * order of asking. The match start, the match-end reply and the crate reply have one slot each, in
 * which a later request replaces an earlier one.
 */
#pragma once

#include "game/online/facade/BackEnd.h"

// A server that notes what it is asked, and answers when the test does.
struct FakeBackEnd : BackEnd {
    FakeBackEnd() { UseInstead(*this); }

    struct OpponentRequest {
        OpponentListCallback reply;
        MultiplayerOpponentQuery query;
    };
    struct RankRequest {
        RankCallback reply;
        int score;
    };

    bool IsNakamaLoggedIn() const override { return signedIn; }
    bool IsNakamaLockedOut() const override { return false; }
    bool IsSyncedTimeValid() const override { return true; }
    void RequestMultiplayerOpponentList(OpponentListCallback reply, const MultiplayerOpponentQuery& query) override {
        opponentRequests.push_back({std::move(reply), query});
    }
    // Appends, so the ids of several reports run together in one list, and an id reported twice is
    // there twice.
    void ReportInvalidOpponents(const std::vector<std::string>& ids) override {
        reportedIDs.insert(reportedIDs.end(), ids.begin(), ids.end());
    }
    void StartMultiplayerMatch(const MultiplayerMatchStart& start) override { matchStart = start; }
    void StopMultiplayerMatch(std::string_view, bool, MatchEndCallback reply) override {
        matchEndReply = std::move(reply);
    }
    void RequestValourCrateData(ValourCrateCallback reply) override { valourReply = std::move(reply); }
    void RequestPeriodicChallengeRankAndTierAndParticipantCountAndOptionallyPostScore(std::string_view, int,
                                                                                      RankCallback reply,
                                                                                      int score) override {
        // The first two arguments are dropped, so requests can be told apart only by their order
        // and their score.
        rankRequests.push_back({std::move(reply), score});
    }

    bool signedIn = true;
    std::vector<OpponentRequest> opponentRequests;
    std::vector<std::string> reportedIDs;
    MultiplayerMatchStart matchStart;
    MatchEndCallback matchEndReply;
    ValourCrateCallback valourReply;
    std::vector<RankRequest> rankRequests;
};
