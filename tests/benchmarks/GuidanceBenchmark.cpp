/*
 * Measures what the guidance system adds to a change of screen when it has to look through many
 * steps in vain. It fills a list by hand, hands it to the system, then asks in each round for both
 * triggers and completions.
 */
#include <benchmark/benchmark.h>

#include "game/gamedata/hub/GameData.h"
#include "game/liveops/guidance/InterventionData.h"
#include "tests/support/TestWorld.h"

namespace {

// Sixty steps for any screen, each with three conditions, of which none comes to pass.
void ScreenSwitchPastSixtySteps(benchmark::State& state) {
    TestWorld world;
    GameData::GetInstance();
    InterventionData data;
    for (int i = 0; i < 60; ++i) {
        Intervention& step = data.InterventionList.emplace_back();
        step.SaveID = i;
        // Both sets get the same conditions, so the check for triggers and the one for completion
        // each have sixty steps to look through.
        for (ConditionsData* set : {&step.TriggerConditions, &step.CompletionConditions}) {
            set->Screen = "Any";
            set->When = ZRUIInterventionTriggerPoint::ScreenActivation;
            set->Triggers = InterventionTriggerList{{{InterventionTriggerType::MissionUnlocked, "RS01"},
                                                     {InterventionTriggerType::MissionCompleted, "HB02"},
                                                     {InterventionTriggerType::LevelTooLow, "0"}}};
        }
    }
    ZRInterventionSystem::Init(&data);
    bool interrupts = false;
    for (auto _ : state) {
        ZRInterventionSystem::CheckTriggers("Home", ZRUIInterventionTriggerPoint::ScreenActivation, interrupts);
        ZRInterventionSystem::CheckCompletion("Home", ZRUIInterventionTriggerPoint::ScreenActivation, "Shop");
    }
    // The system was given the address of a local, so it has to let go of it before this function
    // returns.
    ZRInterventionSystem::Init(nullptr);
}
BENCHMARK(ScreenSwitchPastSixtySteps)->Unit(benchmark::kMicrosecond);

}  // namespace
