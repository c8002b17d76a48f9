/*
 * Measures one round of the quest system when there is nothing new to do. The player is first
 * advanced far enough to open all four slots, and one round before the loop fills them.
 */
#include <benchmark/benchmark.h>

#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/liveops/quests/QuestSystem.h"
#include "tests/benchmarks/Allocations.h"
#include "tests/support/TestWorld.h"

namespace {

// Four quests that wait to be done: what they add to every frame.
void QuestsAtRest(benchmark::State& state) {
    TestWorld world;
    GameData& data = GameData::GetInstance();
    GameDataUnlocking::UnlockMissionsInOrder(6, true);
    data.GetPlayerData().SetCurrentLevel(20);
    data.GetPlayerData().AddVIPTokens(1);
    QuestSystem& quests = data.GetQuestSystem();
    quests.Process();
    // With fewer quests the figure would be too low to compare. After the error the loop below
    // makes no passes.
    if (quests.GetNumActiveQuests() != 4) state.SkipWithError("not all slots are open");
    for (auto _ : state) quests.Process();
    state.counters["allocations"] = static_cast<double>(Allocations::During([&] { quests.Process(); }));
}
BENCHMARK(QuestsAtRest)->Unit(benchmark::kMicrosecond);

}  // namespace
