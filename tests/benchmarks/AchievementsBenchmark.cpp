#include <benchmark/benchmark.h>

#include "game/services/platform/AchievementManager.h"
#include "tests/benchmarks/Allocations.h"
#include "tests/game/ui/actions/ActionWorld.h"

// What the achievements cost in every frame: half of them are unlocked, and their toasts have gone.
static void AchievementsInEachFrame(benchmark::State& state) {
    TestWorld world;
    ActionWorld::OpenFrontEnd();
    AchievementManager& manager = AchievementManager::GetInstance();
    for (size_t i = 0; i < manager.Achievements().size() / 2; ++i) manager.UnlockFirstLocked();
    manager.MarkAllDisplayed();
    const auto frame = [&] { manager.OnFrame(1 / 60.f); };
    frame();
    for (auto _ : state) frame();
    state.counters["allocations"] = static_cast<double>(Allocations::During(frame));
}
BENCHMARK(AchievementsInEachFrame)->Unit(benchmark::kMicrosecond);
