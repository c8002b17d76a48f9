#include <benchmark/benchmark.h>

#include <ctime>
#include <thread>

#include "engine/app/Engine.h"
#include "engine/core/Background.h"
#include "engine/render/Graphics.h"
#include "engine/render/RenderTexture.h"
#include "engine/session/Session.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/benchmarks/Allocations.h"
#include "tests/support/BusyMap.h"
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

// With eleven missions in view. What the map costs is the difference from home.
void FrameOfTheCampaignMap(benchmark::State& state, bool turning) {
    BusyMap map;
    long allocations = 0;
    for (auto _ : state) allocations += Allocations::During([&] { turning ? map.StepTurning() : map.world.Step(); });
    state.counters["allocations"] = benchmark::Counter(allocations, benchmark::Counter::kAvgIterations);
}
BENCHMARK_CAPTURE(FrameOfTheCampaignMap, AtRest, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FrameOfTheCampaignMap, Turning, true)->Unit(benchmark::kMicrosecond);

void FrameOfHome(benchmark::State& state) {
    BusyMap map;
    BusyMap::Do("key Escape \n wait screen Home \n wait 2");
    for (auto _ : state) map.world.Step();
}
BENCHMARK(FrameOfHome)->Unit(benchmark::kMicrosecond);

// It refreshes the knight in every frame.
void FrameOfThePaintShop(benchmark::State& state) {
    TestWorld world;
    if (const std::string failure = Session().Run("set player past \n scene FrontEnd \n wait screen Home");
        !failure.empty())
        return state.SkipWithError(failure.c_str());
    SwitchToScreen(world, "Customise");
    world.Play(1);
    for (auto _ : state) world.Step();
}
BENCHMARK(FrameOfThePaintShop)->Unit(benchmark::kMicrosecond);

// From the first frame to Home, into a mission, back and into a patrol, drawn, with the time going by as it would for a
// player: every frame lasts as long as it took, and no less than the game's 30 a second allow. With
// MESA_SHADER_CACHE_DIR set to an empty folder it is the first start on a machine.
void ChangesOfScene(benchmark::State& state) {
    constexpr double kShortestFrame = 1 / 30., kLongestWay = 60;  // seconds
    TestWorld world({.display = EngineOptions::Display::Unseen});
    const auto now = [](clockid_t clock) {
        timespec time{};
        clock_gettime(clock, &time);
        return time.tv_sec + time.tv_nsec / 1e9;
    };
    const auto travel = [&](const std::string& name, std::string_view begin, const std::string& arrival) {
        if (const std::string failure = Session().Run(begin); !failure.empty()) state.SkipWithError(failure.c_str());
        double seconds = 0, longest = 0, longestOfThread = 0, last = kShortestFrame;
        Background::SetWaitedFor(false);
        while (seconds < kLongestWay && !Session().Run("expect " + arrival).empty()) {
            const double before = now(CLOCK_MONOTONIC), threadBefore = now(CLOCK_THREAD_CPUTIME_ID);
            Engine::Instance().Step(static_cast<float>(last));
            last = std::max(now(CLOCK_MONOTONIC) - before, kShortestFrame);
            std::this_thread::sleep_for(std::chrono::duration<double>(before + last - now(CLOCK_MONOTONIC)));
            seconds += last;
            longest = std::max(longest, last);
            longestOfThread = std::max(longestOfThread, now(CLOCK_THREAD_CPUTIME_ID) - threadBefore);
        }
        Background::SetWaitedFor(true);
        state.counters[name + "_s"] = seconds;
        state.counters[name + "_longest_ms"] = longest * 1e3;
        state.counters[name + "_thread_ms"] = longestOfThread * 1e3;  // which a busy machine changes less
    };
    for (auto _ : state) {
        // A window has its context before the first frame, and on the software driver it has this quality.
        if (!Session().Run("quality Medium").empty()) return state.SkipWithError("no such quality");
        Graphics::ScreenTarget().ReadPixels();
        Scenes::Load("Preloader");
        travel("boot", "set player past", "screen Home");
        travel("out",
               "tap ToCampaignMap \n wait screen CampaignMap \n tap MissionButtonRS01 \n wait screen MissionDetails \n "
               "tap Ready",
               "reachable Continue");
        travel("back", "deploy \n key Escape \n wait screen PauseMenu \n tap Leave", "screen Home");
        travel("patrol",
               "set player past RS03 \n wait 1 \n tap ToCampaignMap \n wait screen CampaignMap \n tap TogglePatrols \n "
               "wait 0.5 \n tap MissionButtonPL01 \n wait screen MissionDetails \n tap Deploy \n "
               "wait screen Wargear \n tap EnterMission",
               "reachable Continue");
    }
}
BENCHMARK(ChangesOfScene)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
