/*
 * Times whole lives of the engine: one with a minute of the sample scene in it, and one that only
 * starts and ends.
 */
#include <benchmark/benchmark.h>

#include "engine/session/Session.h"
#include "tests/support/TestWorld.h"

namespace {

// As `--headless --script` plays it, with the start and the loading.
void OneMinuteOfTheSampleSceneHeadless(benchmark::State& state) {
    for (auto _ : state) {
        // Made within the loop, so that start, loading and shutdown belong to the time of each
        // pass.
        TestWorld world({.display = EngineOptions::Display::Offscreen});
        const std::string failure = Session().Run("scene Sample \n wait 60");
        if (!failure.empty()) return state.SkipWithError(failure.c_str());
    }
}
BENCHMARK(OneMinuteOfTheSampleSceneHeadless)->Unit(benchmark::kMillisecond);

void StartAndEndAnEngine(benchmark::State& state) {
    for (auto _ : state) Engine engine;
}
BENCHMARK(StartAndEndAnEngine)->Unit(benchmark::kMicrosecond);

}  // namespace
