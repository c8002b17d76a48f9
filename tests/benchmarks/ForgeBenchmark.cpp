/*
 * Plays session lines up to a chosen state of the hangar, then times whole world steps and counts
 * their allocations. Both variants share the same opening lines and the same closing wait, so they
 * differ just in the lines passed in between.
 */
#include <benchmark/benchmark.h>

#include "engine/session/Session.h"
#include "tests/benchmarks/Allocations.h"
#include "tests/support/TestWorld.h"

namespace forge_benchmark {
namespace {

// A whole frame of the hangar, undrawn. The difference between the two is what the forge costs.
void FrameOfTheHangar(benchmark::State& state, const char* lines) {
    TestWorld world;
    const std::string start = "set player past HB01 \n scene FrontEnd \n wait screen Home \n earn Soft 5000 \n";
    if (const std::string failure = Session().Run(start + lines + "\n wait 4"); !failure.empty())
        return state.SkipWithError(failure.c_str());
    long allocations = 0;
    for (auto _ : state) allocations += Allocations::During([&] { world.Step(); });
    // The total is divided by the number of rounds: 4000 allocations in 2000 frames are shown as
    // 2.
    state.counters["allocations"] = benchmark::Counter(allocations, benchmark::Counter::kAvgIterations);
}
BENCHMARK_CAPTURE(FrameOfTheHangar, Home, "")->Iterations(2000)->Unit(benchmark::kMicrosecond);
// The short waits give the screen time to follow each tap before the next one looks for its
// target.
BENCHMARK_CAPTURE(
    FrameOfTheHangar, ForgeAtWork,
    "give item Legs Superior 9 4 \n give item Chest Superior 9 4 \n go to screen Crafting \n wait screen Crafting \n"
    "wait 0.5 \n tap \"Template (Helm)\" \n wait 0.3 \n tap AutoFill \n wait 0.3 \n tap Preparing/Forge")
    ->Iterations(2000)
    ->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace forge_benchmark
