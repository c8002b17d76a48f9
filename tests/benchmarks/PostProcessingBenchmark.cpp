/*
 * Measures what the game's post effects cost on the sample scene: the share of bloom in a frame,
 * and a whole frame on each quality tier. Both draw offscreen and go through CostOfAFrame, which
 * steps the world, reads the picture back and returns processor seconds. The setup helper swaps
 * the engine's bloom for the game's effects, so that bloom is not drawn twice.
 */
#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/assets/Assets.h"
#include "engine/render/BloomEffect.h"
#include "engine/render/Graphics.h"
#include "engine/render/Quality.h"
#include "engine/render/RenderTexture.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/presentation/rendering/ZRMultiPostFX.h"
#include "tests/support/TestWorld.h"

namespace {

// Seconds of all the driver's threads together, which say more than the clock on a busy machine.
double CostOfAFrame(TestWorld& world) {
    const std::clock_t before = std::clock();
    world.Step();
    // Reading the pixels back forces the drawing to finish; otherwise work still queued in the
    // driver would fall outside the measured span.
    benchmark::DoNotOptimize(Graphics::ScreenTarget().ReadPixels());
    return double(std::clock() - before) / CLOCKS_PER_SEC;
}

// At 1280 x 720, with the game's effects in the place of the engine's bloom.
ZRMultiPostFX& LoadSampleWithMissionBloom(TestWorld& world) {
    Scenes::Load("Sample");
    world.Play(1);
    world.Get<BloomEffect>("/Camera").SetEnabled(false);
    auto& effects = world.Find("/Camera").GetOrAdd<ZRMultiPostFX>();
    effects.ApplyConfig(Assets::Load<ZRMultiPostFXConfig>("postfx/Mission"));
    return effects;
}

void BloomShareOfTheFrame(benchmark::State& state) {
    TestWorld world({.display = EngineOptions::Display::Offscreen});
    Quality::Current().SetLevel(1);
    ZRMultiPostFX& effects = LoadSampleWithMissionBloom(world);
    const auto cost = [&](bool bloom) { return effects.SetBloomEnabled(bloom), CostOfAFrame(world); };
    cost(true), cost(false);  // compiles the shaders
    double with = 0, without = 0;
    // A frame with and a frame without in each pass, so that slow changes in the machine's load
    // fall on both sums alike.
    for (auto _ : state) with += cost(true), without += cost(false);
    // With 3.0 s against 2.4 s the share is 20 percent.
    state.counters["percent"] = 100 * (with - without) / with;
}
BENCHMARK(BloomShareOfTheFrame)->Unit(benchmark::kMillisecond)->Iterations(30);

void SampleFrameOnTier(benchmark::State& state) {
    TestWorld world({.display = EngineOptions::Display::Offscreen});
    PerformanceManager::SetUserQualityLevel(EUserVisualQualityLevels(state.range(0)));
    PerformanceManager::Init();
    Quality::Current().samples = 1;  // as in a window on the software driver
    LoadSampleWithMissionBloom(world).SetBloomEnabled(PerformanceManager::BloomEnabled(false));
    // One frame outside the loop, so that work done only in the first frame is not counted.
    CostOfAFrame(world);
    for (auto _ : state) CostOfAFrame(world);
}
BENCHMARK(SampleFrameOnTier)->DenseRange(0, 3)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(30);

}  // namespace
