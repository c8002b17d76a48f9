#include <benchmark/benchmark.h>

#include "engine/render/Graphics.h"
#include "engine/render/RenderTexture.h"
#include "tests/support/DressedKnight.h"

namespace {

void RefreshOfAnUnchangedKnight(benchmark::State& state) {
    TestWorld world;
    DressedKnight knight;
    for (auto _ : state) knight.dresser.RefreshKnight();
}
BENCHMARK(RefreshOfAnUnchangedKnight)->Unit(benchmark::kMicrosecond);

// Every weapon and the livery, with its sources read from disk and the bakes carried out. It should stay below 50 ms.
void ChangeOfLoadoutAndLivery(benchmark::State& state, const char* oneLivery, const char* otherLivery) {
    using enum ItemSubType;
    TestWorld world({.display = EngineOptions::Display::Offscreen});
    DressedKnight knight;
    const auto probe = RenderTexture::Create({1, 1});  // reading it waits for the bakes
    bool other = false;
    const auto change = [&] {
        other = !other;
        for (const ItemSubType weapon : other ? std::array{Scorva, GatlingCannon, MissileLauncher, PowerFist}
                                              : std::array{Brennet, BattleCannon, RocketLauncher, Rendblade})
            knight.Wear(weapon);
        knight.state->ApplyCustomisableLivery(false);
        knight.state->MarkAsPainted(ItemSlot::None);
        knight.state->m_currentEmblem = "emblem_1";
        knight.state->m_currentPattern = "pattern_chevrons";
        knight.state->ApplySpecialLivery(other ? otherLivery : oneLivery);
        knight.dresser.RefreshKnight();
        Graphics::Blit(*knight.dresser.GetMainTexture(), *probe);
        benchmark::DoNotOptimize(probe->ReadPixels());
    };
    change(), change();  // builds the models and compiles the shaders
    for (auto _ : state) {
        change();
        state.PauseTiming();
        world.Step();
        change();  // back again
        world.Step();
        state.ResumeTiming();
    }
}
BENCHMARK_CAPTURE(ChangeOfLoadoutAndLivery, ReadyPainted, "LP1", "LP2")->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(ChangeOfLoadoutAndLivery, ToOwnPaint, "LP1", "")->Unit(benchmark::kMillisecond)->Iterations(20);

}  // namespace
