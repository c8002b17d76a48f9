#include <benchmark/benchmark.h>

#include "game/combat/AttackableObjectManager.h"
#include "game/combat/shots/BulletManager.h"
#include "tests/benchmarks/Allocations.h"
#include "tests/support/SteadyFights.h"

namespace fight_benchmark {
namespace {

// Allocations are those of all measured frames together, with all that the camera records.
template <class Fight>
void Measure(benchmark::State& state, Fight&& fight) {
    for (int i = 0; i < kSecondsToFullSwing * 30; ++i) fight.Step();
    long allocations = 0;
    for (auto _ : state) allocations += Allocations::During([&] { fight.Step(); });
    state.counters["allocations"] = allocations;
    state.counters["units"] = AttackableObjectManager::GetTotalActiveObjectCount(true);
    state.counters["bullets"] = BulletManager::GetInstance()->GetBulletCount();
}

// What the stage costs by itself, with the walker and the cameras: the others include it.
void FrameOfAnEmptyField(benchmark::State& state) { Measure(state, UnitField(30)); }
BENCHMARK(FrameOfAnEmptyField)->Iterations(1500)->Unit(benchmark::kMillisecond);

void FrameOf200MarchingSoldiers(benchmark::State& state) { Measure(state, MarchingHost()); }
BENCHMARK(FrameOf200MarchingSoldiers)->Iterations(1500)->Unit(benchmark::kMillisecond);

void FrameOfAWholeFight(benchmark::State& state) { Measure(state, WholeFight()); }
BENCHMARK(FrameOfAWholeFight)->Iterations(1500)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace fight_benchmark
