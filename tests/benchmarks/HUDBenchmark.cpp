#include <benchmark/benchmark.h>

#include "game/combat/AttackableObject.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDFloatingHealthBars.h"
#include "game/hud/HUDMissionDialog.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/shell/widgets/UICharacterPortraits.h"
#include "tests/benchmarks/Allocations.h"
#include "tests/support/MissionWorld.h"

namespace hud_benchmark {
namespace {

// A whole frame of a mission with ten tanks. What the busy HUD costs is the difference
// between the two. Rings and numbers are started anew between the measured stretches.
void FrameOfTheHUD(benchmark::State& state, bool busy) {
    constexpr int kFramesOfANumber = 50;
    MissionWorld mission;
    mission.Start({});
    HUD& hud = *HUD::GetInstance();
    auto& bars = mission.Get<HUDFloatingHealthBars>("Gameplay/Bars");
    std::vector<AttackableRef> tanks;
    for (int i = 0; i < 10; ++i) tanks.push_back(mission.Spawn("UlvekMortarTank", {i * 8 - 36, 0, 60}).GetRef());
    std::vector<HUDThreatIndicator*> rings;
    for (int i = 0; busy && i < 12; ++i) rings.push_back(hud.AllocThreatIndicator());
    if (busy)
        HUDMissionDialog::GetInstance()->ShowDialog(EMissionDialogPosition::Left,
                                                    UICharacterPortraits::GetInstance().FindById("Marshal")->m_portrait,
                                                    "STRHUD_AID_BLOCKING", EMissionDialogPositionTimeToLive::None);

    const auto refill = [&] {
        mission.Play(1.1f);
        for (int i = 0; i < std::ssize(rings); ++i) {
            rings[i]->OnThreatStart(i + 1, 2);
            rings[i]->UpdateState({i * 5 - 28, 3, 50}, 0.7f);
        }
        for (int i = 0; busy && i < 40; ++i)
            hud.SpawnCombatText({i - 20, 2, 50}, 100 + i, HUDCombatText::Style::Default, i % 8 == 0, nullptr);
        for (const AttackableRef& tank : tanks)
            if (busy) bars.ActivateBar(tank);
        mission.Step();
    };

    for (int round = 0; round < 4; ++round) {  // until the pools have grown to their size
        refill();
        mission.Step(kFramesOfANumber);
    }

    long allocations = 0;
    for (int frames = 0; auto _ : state) {
        if (frames++ % kFramesOfANumber == 0) {
            state.PauseTiming();
            refill();
            state.ResumeTiming();
        }
        const long before = Allocations::Count();
        mission.Step();
        allocations += Allocations::Count() - before;
    }
    state.counters["allocations"] = benchmark::Counter(allocations, benchmark::Counter::kAvgIterations);
}
BENCHMARK_CAPTURE(FrameOfTheHUD, Quiet, false)->Iterations(2000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FrameOfTheHUD, With12Rings40Numbers10BarsAndTheRadio, true)
    ->Iterations(2000)
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace hud_benchmark
