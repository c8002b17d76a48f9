/*
 * Measures events in two places: at rest behind the home screen, and when their overview page is
 * rebuilt. Both start from the same hangar, which plays the session lines, unlocks the missions
 * and then applies ten events to the shared game data.
 */
#include <benchmark/benchmark.h>

#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/liveops/events/UIScreen_EventsOverview.h"
#include "tests/benchmarks/Allocations.h"
#include "tests/support/EventHost.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestWorld.h"

namespace {

// The hangar, with ten events that are running.
struct BusyHangar {
    BusyHangar() {
        PlayLines("set player past HB02 \n scene FrontEnd \n wait screen Home");
        GameDataUnlocking::UnlockAllMissions();
        std::vector<std::shared_ptr<const PeriodicChallengeData>> events;
        for (int i = 0; i < 10; ++i) events.push_back(EventHost::Running("Event" + std::to_string(i), i));
        Events().Apply(events);
    }
    static PeriodicChallengeCollection& Events() { return GameData::GetInstance().GetPeriodicChallengeCollection(); }

    // Must stay above the host: members are built in this order and destroyed in reverse, so the
    // world is there for the host's whole life. Both exist before the constructor's body plays its
    // lines.
    TestWorld world;
    EventHost host;
};

// What events add to a frame of the home screen: the look whether the server is due, and the count on the button.
void EventsAtRest(benchmark::State& state) {
    const BusyHangar hangar;
    const auto frame = [] {
        BusyHangar::Events().RefreshPeriodicChallengesIfNeeded();
        benchmark::DoNotOptimize(BusyHangar::Events().GetNumAvailableUnplayedEvents());
    };
    // Runs once uncounted, so that work done only the first time does not show up among the
    // allocations, which are taken from a single frame.
    frame();
    state.counters["allocations"] = static_cast<double>(Allocations::During(frame));
    for (auto _ : state) frame();
}
BENCHMARK(EventsAtRest)->Unit(benchmark::kMicrosecond);

void RebuildEventsOverview(benchmark::State& state) {
    BusyHangar hangar;
    PlayLines("go to screen EventsOverview \n wait screen EventsOverview \n wait 1");
    auto& page = hangar.world.Get<UIScreen_EventsOverview>("Canvas/EventsOverview");
    for (auto _ : state) {
        page.RefreshEvents();
        // The frame after each rebuild is played with the clock stopped, so rebuilds do not pile
        // up within one frame and the time is that of the refresh alone.
        state.PauseTiming();
        hangar.world.Step();
        state.ResumeTiming();
    }
}
BENCHMARK(RebuildEventsOverview)->Unit(benchmark::kMillisecond);

}  // namespace
