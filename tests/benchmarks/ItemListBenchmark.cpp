/*
 * Measures the wargear screen with a slot of 300 items: opening its list, scrolling through it,
 * and a frame of the screen left alone. The three benchmarks build their own TestWorld, run the
 * same script to reach the screen, and give up with the script's message if that fails. Costs that
 * arise only once are paid before the measured loop, so the figures stand for a screen already in
 * use.
 */
#include <benchmark/benchmark.h>

#include "engine/session/Session.h"
#include "engine/widgets/ScrollArea.h"
#include "game/screens/knight/wargear/UIScreen_Wargear.h"
#include "tests/benchmarks/Allocations.h"
#include "tests/support/TestWorld.h"

namespace {

constexpr std::string_view kFullSlot =
    "set player past RS03 \n scene FrontEnd \n wait screen Home \n give item Brennet Superior 5 300 \n"
    "go to screen Wargear \n wait screen Wargear";

// Up to and with the frame in which it is seen. Its rows have been made while the player looked at the whole knight.
void SlotOf300ItemsOpens(benchmark::State& state) {
    TestWorld world;
    if (const std::string failure = Session().Run(kFullSlot); !failure.empty())
        return state.SkipWithError(failure.c_str());
    UIScreen_Wargear& screen = *UIScreen_Wargear::GetInstance();
    screen.OnSlotButtonPressed(ItemSlot::Weapon_Gun);  // the first time, glyphs and signs are painted as well
    world.Play(1);
    for (auto _ : state) {
        state.PauseTiming();
        // Back to the overview with the clock stopped, so that the next press opens the slot
        // afresh. Timed are the press and the one frame after it.
        screen.OverviewButtonPressed();
        world.Play(1);
        state.ResumeTiming();
        screen.OnSlotButtonPressed(ItemSlot::Weapon_Gun);
        world.Step();
    }
}
BENCHMARK(SlotOf300ItemsOpens)->Unit(benchmark::kMillisecond);

// Beyond what a frame takes at rest, once all rows have been seen.
void SlotOf300ItemsScrolls(benchmark::State& state) {
    constexpr int kFramesOneWay = 200;
    TestWorld world;
    if (const std::string failure = Session().Run(kFullSlot); !failure.empty())
        return state.SkipWithError(failure.c_str());
    UIScreen_Wargear::GetInstance()->OnSlotButtonPressed(ItemSlot::Weapon_Gun);
    world.Play(1);
    auto& scroll = world.Get<ScrollArea>("Inventory/Panel/Window/List/Scroll");
    int frame = 0;
    const auto scrollOn = [&] {
        // Runs from 1 down to 0 and back in 400 frames: frame 100 gives 0.5, frame 200 gives 0,
        // frame 300 gives 0.5 again.
        const int place = ++frame % (2 * kFramesOneWay);
        scroll.SetVerticalPosition(std::abs(1 - static_cast<float>(place) / kFramesOneWay));
        world.Step();
    };
    // Two full round trips, 800 frames, which end at position 1, where the count at rest is then
    // taken.
    for (int i = 0; i < 4 * kFramesOneWay; ++i) scrollOn();
    const long atRest = Allocations::During([&] { world.Step(); });
    long allocations = 0;
    for (auto _ : state) allocations += Allocations::During(scrollOn) - atRest;
    state.counters["allocations"] = benchmark::Counter(allocations, benchmark::Counter::kAvgIterations);
}
BENCHMARK(SlotOf300ItemsScrolls)->Unit(benchmark::kMicrosecond);

void FrameOfTheWargearScreen(benchmark::State& state) {
    TestWorld world;
    if (const std::string failure = Session().Run(kFullSlot); !failure.empty())
        return state.SkipWithError(failure.c_str());
    world.Play(2);
    for (auto _ : state) world.Step();
}
BENCHMARK(FrameOfTheWargearScreen)->Unit(benchmark::kMicrosecond);

}  // namespace
