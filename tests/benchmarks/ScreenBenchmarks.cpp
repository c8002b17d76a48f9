#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/render/Graphics.h"
#include "engine/render/Quality.h"
#include "engine/render/RenderTexture.h"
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

// From the first frame to Home, into a mission and back, drawn. Times are the main thread's, so that a busy machine
// changes them little.
void ChangesOfScene(benchmark::State& state) {
    TestWorld world({.display = EngineOptions::Display::Offscreen});
    const auto threadMilliseconds = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return time.tv_sec * 1e3 + time.tv_nsec / 1e6;
    };
    const auto travel = [&](const std::string& name, std::string_view begin, const std::string& arrival) {
        if (const std::string failure = Session().Run(begin); !failure.empty()) state.SkipWithError(failure.c_str());
        constexpr int kMostFrames = 1200;
        int frames = 0;
        double longest = 0, longestOwn = 0;
        for (; frames < kMostFrames && !Session().Run("expect " + arrival).empty(); ++frames) {
            const double before = threadMilliseconds();
            world.Step();
            longestOwn = std::max(longestOwn, threadMilliseconds() - before);
            benchmark::DoNotOptimize(Graphics::ScreenTarget().ReadPixels());
            longest = std::max(longest, threadMilliseconds() - before);
        }
        state.counters[name + "_s"] = frames / 60.0;
        state.counters[name + "_own_ms"] = longestOwn;  // without the driver, which compiles what it first draws
        state.counters[name + "_longest_ms"] = longest;
    };
    for (auto _ : state) {
        // A window is open before the first frame, and on the software driver it has this quality.
        if (!Session().Run("quality Medium").empty()) return state.SkipWithError("no such quality");
        world.Step();
        Graphics::ScreenTarget().ReadPixels();
        Scenes::Load("Preloader");
        travel("boot", "set player past", "screen Home");
        travel("out", "tap ToCampaignMap \n wait screen CampaignMap \n tap \"RS01 Story\"", "reachable Continue");
        travel("back", "deploy \n key Escape \n wait screen PauseMenu \n tap Leave", "screen Home");
    }
}
BENCHMARK(ChangesOfScene)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
