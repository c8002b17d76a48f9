#include <fmt/format.h>

#include "game/gamedata/hub/GameData.h"
#include "game/online/calls/AccountReplies.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/BackEndFriend.h"
#include "game/screens/knight/customisation/KnightProfile.h"
#include "tests/game/online/server/GameServerWorld.h"

namespace {

// The game's client and its own server, with all that can go wrong between them.
class ClientAtServer : public GameServerWorld {
protected:
    ClientAtServer() {
        GameData::GetInstance();
        NManager::Init(
            {}, {}, [](std::string_view) {}, [](int) {}, [](int) {}, {});
        client().SetIsSupported(true);
        client().FacebookConnectionRequest("token", {}, {});
        EXPECT_TRUE(world.PlayUntil([this] { return client().IsLoggedIn(); }));
    }

    static NManager& client() { return *NManager::GetInstance(); }

    // An answer, whether it brought what was asked for or word of a failure.
    void Note(bool good) { heard += good ? '+' : '-'; }
    template <class T>
    std::function<void(const T&)> Hear() {
        return [this](const T& answer) { Note(static_cast<bool>(answer)); };
    }

    struct Request {
        const char* call;
        std::function<void()> send;
    };
    // Those for whose answer somebody waits.
    const std::vector<Request> kAwaited = {
        {"RequestKnightProfile",
         [this] { client().RequestKnightProfile("rival-007", Hear<std::shared_ptr<KnightProfile>>()); }},
        {"LeaderboardDataRequest",
         [this] {
             client().RequestLeaderboardData("RS01_Story", "", "", 15, LeaderboardView::Global,
                                             [this](const LeaderboardUsers& rows) { Note(!rows.empty()); });
         }},
        {"GetMultiplayerOpponentList",
         [this] {
             client().RequestMultiplayerOpponentList(Hear<std::optional<MultiplayerOpponentList>>(),
                                                     {.playerWargearScore = 500});
         }},
        {"StopMultiplayerMatch",
         [this] {
             client().StartMultiplayerMatch({.opponent = {.GSPlayerID = "rival-007"}});
             client().StopMultiplayerMatch("rival-007", true, [this](const auto& change, const std::string& error) {
                 Note(change && error.empty());
             });
         }},
        {"GetValourCrateData", [this] { client().RequestValourCrateData(Hear<std::optional<ValourCrateData>>()); }},
        {"RequestRemovePendingRewards",
         [this] {
             client().TryRemovingPendingRewards(
                 {.ServerRewardUID = "welcome"}, [this](const auto&) { Note(true); },
                 [this](const auto&) { Note(false); });
         }},
        {"ClaimDailyReturnReward",
         [this] { client().ClaimDailyRewardFromServer([this](bool claimed) { Note(claimed); }, true, false); }},
    };

    std::string heard;
};

}  // namespace

TEST_F(ClientAtServer, NobodyWaitsForEver) {
    using Kind = ServerFault::Kind;
    const ServerFault kFaults[] = {
        {.kind = Kind::Lost},
        {.kind = Kind::Refused, .text = "timeout"},
        {.kind = Kind::Refused, .text = "no_such_code"},
        {.kind = Kind::Garbled, .text = "<html>Bad gateway</html>"},
        {.kind = Kind::Garbled, .text = R"({"error":7,"OpponentList":[{}],"knightState":"%%%"})"},
        {.kind = Kind::Garbled, .text = "{}"},
        {.kind = Kind::NotReached},
    };
    for (const Request& request : kAwaited)
        for (ServerFault fault : kFaults) {
            SCOPED_TRACE(fmt::format("{}, fault {} {}", request.call, static_cast<int>(fault.kind), fault.text));
            fault.call = request.call;
            GameServer::GetInstance()->Faults().Arrange(fault);
            heard.clear();
            request.send();
            world.PlayUntil([this] { return !heard.empty(); }, 40);
            // A match result that says nothing is one that changes nothing.
            EXPECT_EQ(heard,
                      fault.text == "{}" && request.call == std::string_view("StopMultiplayerMatch") ? "+" : "-");
        }
    world.TakeErrors();
}

TEST_F(ClientAtServer, WhatIsAskedArrivesAlsoWhenItIsLate) {
    for (const Request& request : kAwaited) {
        SCOPED_TRACE(request.call);
        GameServer::GetInstance()->Faults().Arrange(
            {.call = request.call, .kind = ServerFault::Kind::Slow, .seconds = 2});
        heard.clear();
        request.send();
        world.Play(1.9f);
        EXPECT_EQ(heard, "");
        world.Play(0.3f);
        EXPECT_EQ(heard, "+");
    }
}
