#include <benchmark/benchmark.h>

#include "engine/session/Session.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/TestWorld.h"

namespace {

// Every frame from the request until the screen takes taps, and one more for the old group to go.
void SwitchToScreen(TestWorld& world, std::string_view name) {
    ZRUIScreenManager::ActivateScreen(name);
    world.PlayUntil([&] {
        const ZRUIScreen* screen = ZRUIScreenManager::GetInstance().GetCurrentScreen();
        return screen->GetName() == name && screen->CanProcessInput();
    });
    world.Step();
}

void ScreenSwitchWithItsGroupLoad(benchmark::State& state) {
    TestWorld world;
    if (const std::string failure =
            Session().Run("set option developer \n set player past \n scene FrontEnd \n wait screen Home");
        !failure.empty())
        return state.SkipWithError(failure.c_str());
    bool there = false;
    for (auto _ : state) SwitchToScreen(world, (there = !there) ? "ViewKnight" : "Settings");
}
BENCHMARK(ScreenSwitchWithItsGroupLoad)->Unit(benchmark::kMillisecond);

void FrameOfTheFullestScreenAtRest(benchmark::State& state) {
    TestWorld world;
    if (const std::string failure =
            Session().Run("set option developer \n set player past \n scene FrontEnd \n wait screen Home");
        !failure.empty())
        return state.SkipWithError(failure.c_str());
    SwitchToScreen(world, "ScreenIndex");
    for (auto _ : state) world.Step();
}
BENCHMARK(FrameOfTheFullestScreenAtRest)->Unit(benchmark::kMicrosecond);

}  // namespace
