/*
 * Times the writing and the reading of a save with 5000 integer keys.
 */
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/foundation/save/ZRFile.h"
#include "tests/support/TestWorld.h"

namespace {

// 500 items with ten stats each: i = 1234 becomes "Inventory.Item123.Stat4" with the value 45658.
void FillWith5000Keys(ZRKeyValueStore& store) {
    for (int i = 0; i < 5000; ++i) store.SetInt(fmt::format("Inventory.Item{}.Stat{}", i / 10, i % 10), i * 37);
}

// The CPU column is the figure to watch: it leaves out the wait for the disk.
void WriteSaveOf5000Keys(benchmark::State& state) {
    TestWorld world;
    ZRCloudSaveKeyValueStore store("savedata.dat");
    FillWith5000Keys(store);
    int saves = 0;
    for (auto _ : state) {
        // A new value before each save, so that the store has always changed since the last one.
        store.SetInt("Saves", ++saves);
        store.Save(false);
    }
}
BENCHMARK(WriteSaveOf5000Keys)->Unit(benchmark::kMillisecond);

void ReadSaveOf5000Keys(benchmark::State& state) {
    TestWorld world;
    ZRCloudSaveKeyValueStore store("savedata.dat");
    FillWith5000Keys(store);
    // Written once outside the loop, so that there is a file to load.
    store.Save(false);
    for (auto _ : state) benchmark::DoNotOptimize(store.Load());
}
BENCHMARK(ReadSaveOf5000Keys)->Unit(benchmark::kMillisecond);

}  // namespace
