#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "game/gamedata/hub/GameData.h"
#include "game/items/knight/KnightState.h"
#include "game/online/calls/NManager.h"
#include "game/online/transport/NakamaConnector.h"
#include "tests/support/FakeGameServer.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/TestWorld.h"

namespace {

// From the answer's text to three dressed knights.
void ReadOpponents(benchmark::State& state) {
    TestWorld world;
    FakeGameServer server;
    GameData::GetInstance();
    NManager::Init({}, {}, {}, {}, {}, {});
    NakamaConnector::SetSession({.userID = "me"});
    KnightState knight;
    for (const ItemSlot slot : kWornSlots)
        knight.GetSlot(slot).PopulateFromItem(MakeItem(WargearDatabase::FindItemDef(slot)->subType, 1));
    const std::string opponent = fmt::format(
        R"({{"playerID":"x","rankPoints":3,"rank":2,"rankpointWin":9,"rankpointLoss":-4,"knightState":"{}"}})",
        knight.SerialiseAsBase64EncodedXML());
    const std::string answer = fmt::format(R"({{"OpponentList":[{0},{0},{0}]}})", opponent);

    for (auto _ : state) {
        size_t count = 0;
        NManager::GetInstance()->RequestMultiplayerOpponentList(
            [&](const std::optional<MultiplayerOpponentList>& list) { count = list->size(); }, {});
        server.Answer("GetMultiplayerOpponentList", answer);
        if (count != 3) state.SkipWithError("no three opponents came");
    }
}
BENCHMARK(ReadOpponents)->Unit(benchmark::kMillisecond);

}  // namespace
