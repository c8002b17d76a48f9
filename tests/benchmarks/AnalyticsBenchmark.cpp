#include <benchmark/benchmark.h>

#include "game/services/analytics/Analytics.h"
#include "tests/support/RecordedEvents.h"
#include "tests/support/TestGame.h"

// An event that says only what every event says of the player, in a game of middling progress.
static void AnalyticsEvent(benchmark::State& state) {
    TestWorld world;
    TestGame::Reach("HB02");
    RecordedEvents service;
    for (auto _ : state) {
        Analytics::GetCastedInstance().RecordEvent_FrontEnd();
        if (service.All().size() > 1000) service.Take("");
    }
}
BENCHMARK(AnalyticsEvent)->Unit(benchmark::kMicrosecond);
