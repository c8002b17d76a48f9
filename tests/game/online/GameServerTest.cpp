/*
 * Checks sign-in, the clock and arranged faults of the game server through the GameServerWorld
 * fixture. The fixture's session is the yardstick for the accounts, and Restart shows what
 * outlives a running server: the player, an older session and a moved clock. Replies come back as
 * optional text, so a missing value stands for a call that got no answer.
 */
#include "engine/core/WallClock.h"
#include "game/foundation/data/ZRJSONUtil.h"
#include "tests/game/online/GameServerWorld.h"

namespace {

using GameServerTest = GameServerWorld;

}  // namespace

TEST_F(GameServerTest, EveryWayToSignInLeadsToTheSamePlayerAlsoAfterARestart) {
    GameServerClient& server = GameServerClient::Instance();
    const auto byName = Await<GameServerSession>(
        [&](auto handler) { server.AuthenticateEmail("g1@example.org", "password", "g1", handler); });
    const auto bySocialToken =
        Await<GameServerSession>([&](auto handler) { server.AuthenticateFacebook("another token", handler); });
    const auto byDevice =
        Await<GameServerSession>([&](auto handler) { server.AuthenticateDevice("0123456789", handler); });
    // The sessions are dereferenced below, so a sign-in without a value must end the test here.
    ASSERT_TRUE(byName && bySocialToken && byDevice);
    EXPECT_EQ(byName.value->userID, session.userID);
    EXPECT_EQ(bySocialToken.value->userID, session.userID);
    EXPECT_NE(byDevice.value->userID, session.userID);

    const GameServerSession before = session;
    Restart();
    EXPECT_EQ(session.userID, before.userID);
    session = before;
    EXPECT_TRUE(Call("GetTime")) << "the session from before the restart still holds";
}

TEST_F(GameServerTest, TellsTheTimeOfItsOwnClock) {
    const auto serverTime = [this] {
        const auto reply = Call("GetTime");
        return DateTime::UnixEpoch() +
               TimeSpan::FromMilliseconds(ZRJSONUtil::GetDouble(*JsonValue::Parse(reply.value.value_or("")), "utc"));
    };
    EXPECT_LT(DateTime::UtcNow() - serverTime(), TimeSpan(0, 0, 1));
    GameServer::GetInstance()->MoveClock(TimeSpan(24, 0, 0));
    Restart();
    // The clock went 24 hours ahead before the restart; the bound leaves a minute for the calls
    // themselves.
    EXPECT_GT(serverTime() - DateTime::UtcNow(), TimeSpan(23, 59, 0));
}

TEST_F(GameServerTest, AFaultMeetsOneCallAndTheNextOneIsAnswered) {
    ServerFaults& faults = GameServer::GetInstance()->Faults();
    faults.Arrange({.call = "GetTime", .kind = ServerFault::Kind::Lost});
    faults.Arrange({.call = "GetTime", .kind = ServerFault::Kind::Garbled, .text = "<html>"});
    faults.Arrange({.call = "GetTime", .kind = ServerFault::Kind::Refused, .text = "timeout"});
    // Faults for one call are used up in the order they were arranged, one per call, so the fourth
    // call gets the real time.
    EXPECT_FALSE(Call("GetTime"));
    EXPECT_EQ(Call("GetTime").value, "<html>");
    EXPECT_EQ(Call("GetTime").value, R"({"error":{"error":"timeout"}})");
    EXPECT_TRUE(Call("GetTime").value.value_or("").starts_with(R"({"utc":)"));
    // Being offline is not used up: both calls below fail, whatever their name.
    faults.SetOffline(true);
    EXPECT_FALSE(Call("GetTime"));
    EXPECT_FALSE(Call("NoSuchFunction"));
}
