#include <benchmark/benchmark.h>

#include "tests/benchmarks/Allocations.h"
#include "tests/support/SteadyFights.h"

namespace hud_benchmark {
namespace {

// A whole frame of a mission with ten tanks. What the busy HUD costs is the difference
// between the two. Rings and numbers are started anew between the measured stretches.
void FrameOfTheHUD(benchmark::State& state, bool busy) {
    HUDInAFight hud(busy);
    hud.Refill();
    hud.mission.Step(HUDInAFight::kFramesOfANumber);

    long allocations = 0;
    for (int frames = 0; auto _ : state) {
        if (frames++ % HUDInAFight::kFramesOfANumber == 0) {
            state.PauseTiming();
            hud.Refill();
            state.ResumeTiming();
        }
        allocations += Allocations::During([&] { hud.mission.Step(); });
    }
    state.counters["allocations"] = allocations;  // in all frames together
}
BENCHMARK_CAPTURE(FrameOfTheHUD, Quiet, false)->Iterations(2000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FrameOfTheHUD, With12Rings40Numbers10BarsAndTheRadio, true)
    ->Iterations(2000)
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace hud_benchmark
