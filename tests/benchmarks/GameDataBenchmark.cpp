#include <benchmark/benchmark.h>

#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/items/Inventory.h"
#include "tests/support/ItemWorld.h"

namespace {

// The whole campaign played, and the inventory as full as it gets.
GameData& FinishCareer() {
    GameData& game = GameData::GetInstance();
    GameDataUnlocking::UnlockMissionsInOrder(game.GetNumLevels(), true);
    GameDataUnlocking::UnlockAllChallenges();
    Inventory& inventory = game.GetInventory();
    const int full = CoreValues::Get().InventoryLimits.UltraHard;
    for (int i = 0; i < full; ++i)
        inventory.AddItem(MakeItem(ItemSubType(i % static_cast<int>(ItemSubType::Count)), 60));
    game.SaveGameNow();
    return game;
}

// The CPU column is the figure to watch: it leaves out the wait for the disk.
void SaveAFullCareer(benchmark::State& state) {
    TestWorld world;
    GameData& game = FinishCareer();
    for (auto _ : state) {
        game.GetPlayerData().AddCurrency(1, ECurrencyType::Soft);
        game.SaveGameNow();
    }
    state.counters["keys"] = game.GetSaveData()->GetNumKeys();
}
BENCHMARK(SaveAFullCareer)->Unit(benchmark::kMillisecond);

void LoadAFullCareer(benchmark::State& state) {
    TestWorld world;
    GameData& game = FinishCareer();
    for (auto _ : state) game.LoadGame();
}
BENCHMARK(LoadAFullCareer)->Unit(benchmark::kMillisecond);

}  // namespace
