/*
 * Measures the game server on its own, together with the online facade, and when it is asked a
 * question. Idle costs come from calling the frame methods directly, without stepping the rest of
 * the world. For questions the call itself is timed, and the frames that follow it are not.
 */
#include <benchmark/benchmark.h>

#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/online/server/GameServer.h"
#include "game/services/simulated/SimulatedServices.h"
#include "tests/support/TestWorld.h"

namespace {

// A world with a player logged in. The answer to the login arrives through a callback that writes
// to `session` by way of `this`, so the object must stay where it is until then; the three steps
// give the answer time to come.
struct LoggedInWorld {
    LoggedInWorld() {
        GameServerClient::Start();
        GameData::GetInstance();
        GameServerClient::Instance().AuthenticateGoogle(
            "token", [this](const GameServerAnswer<GameServerSession>& answer) { session = *answer.value; });
        world.Step(3);
    }

    TestWorld world;
    GameServerSession session;
};

// The game's own server while nobody asks it anything: what it adds to every frame.
void IdleGameServer(benchmark::State& state) {
    LoggedInWorld online;
    GameServer& server = *GameServer::GetInstance();
    for (auto _ : state) server.OnFrame(1 / 60.f);
}
BENCHMARK(IdleGameServer)->Unit(benchmark::kMicrosecond);

// The same with the facade, which keeps the login, the clock, friends and scores.
void IdleOnlineFrame(benchmark::State& state) {
    TestWorld world;
    SimulatedServices::Make();
    GameServerClient::Start();
    ServerSettingsInterface::Init();
    // The index counts from 0 and the method takes a number of missions, so the 1 includes HB01
    // itself: index 4 would mean five missions.
    GameDataUnlocking::UnlockMissionsInOrder(GameData::GetInstance().GetLevelIndexByID("HB01") + 1, true);
    GameDataUnlocking::UpdateChapterAndLevelUnlocking();
    BackEnd::Create();
    world.Play(10);
    // No return is needed here, because a loop over a state that was skipped runs no rounds.
    if (!BackEnd::IfLoggedIn()) state.SkipWithError("nobody is logged in");
    for (auto _ : state) {
        GameServer::GetInstance()->OnFrame(1 / 60.f);
        BackEnd::GetInstance()->OnFrame(1 / 60.f);
    }
}
BENCHMARK(IdleOnlineFrame)->Unit(benchmark::kMicrosecond);

void AskGameServer(benchmark::State& state, const char* call, const char* attributes) {
    LoggedInWorld online;
    for (auto _ : state) {
        GameServerClient::Instance().Rpc(online.session, call, attributes, {});
        state.PauseTiming();
        // Gives each question two frames to be dealt with before the next is asked, so that they
        // do not heap up over the rounds.
        online.world.Step(2);
        state.ResumeTiming();
    }
}
BENCHMARK_CAPTURE(AskGameServer, Events, "GetAllPeriodicChallenges", "{}")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(AskGameServer, Opponents, "GetMultiplayerOpponentList", R"({"WargearScore":600})")
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(AskGameServer, Leaderboard, "LeaderboardDataRequest",
                  R"({"leaderboardShortCode":"RS01_Story","entryCount":15})")
    ->Unit(benchmark::kMillisecond);

}  // namespace
