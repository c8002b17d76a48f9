#include <benchmark/benchmark.h>
#include <fmt/core.h>

#include "engine/assets/Assets.h"
#include "engine/core/SharedRandom.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/shots/BulletDef.h"
#include "game/combat/shots/BulletManager.h"
#include "tests/benchmarks/Allocations.h"
#include "tests/support/UnitField.h"

namespace fight_benchmark {
namespace {

// Allocations are per frame, with all that the camera records.
void Measure(benchmark::State& state, const std::function<void()>& frame, int framesBeforeCounting = 0) {
    const auto allocations = [&](int frames) {
        const long before = Allocations::Count();
        for (int i = 0; i < frames; ++i) frame();
        return static_cast<double>(Allocations::Count() - before) / frames;
    };
    allocations(1200);  // fills the pools
    for (auto _ : state) frame();
    allocations(framesBeforeCounting);
    state.counters["allocations"] = allocations(300);
    state.counters["units"] = AttackableObjectManager::GetTotalActiveObjectCount(true);
}

// What the stage costs by itself, with the walker and the cameras: the others include it.
void FrameOfAnEmptyField(benchmark::State& state) {
    UnitField field(30);
    Measure(state, [&] { field.Step(); });
}
BENCHMARK(FrameOfAnEmptyField)->Iterations(1500)->Unit(benchmark::kMillisecond);

void FrameOf200MarchingSoldiers(benchmark::State& state) {
    UnitField field(30);
    for (int i = 0; i < 200; ++i)
        field.Spawn(
            "UlvekGrunt",
            {.waypoints = R"(<point at="0 0 0"/><point at="15 0 200"/><point at="-15 0 400"/><point at="0 0 680"/>)",
             .position = fmt::format("{} 0 {}", i % 20 * 3 + 40, -250 + i / 20 * 4),
             .heading = 0});
    Measure(state, [&] { field.Step(); });
}
BENCHMARK(FrameOf200MarchingSoldiers)->Iterations(1500)->Unit(benchmark::kMillisecond);

// 60 soldiers and ten vehicles fire at the walker, the vehicles driving round it, with 500 bullets in the air.
void FrameOfAWholeFight(benchmark::State& state) {
    UnitField field(30);
    const auto frame = [&] {
        static const auto bullet = Assets::Load<BulletDef>("bullets/Enemy");
        const AttackableObject& shooter = *AttackableObjectManager::GetAllObjects().back();
        for (int i = 0; i < 40 && BulletManager::GetInstance()->GetBulletCount() < 500; ++i)
            BulletManager::Launch(bullet, {SharedRandom::Range(-30.f, 30.f), 3, 90},
                                  {SharedRandom::Range(-9.f, 9.f), 0, 0}, shooter, 0, false, shooter.Faction);
        field.Step();
        AttackableObjectManager::Process(1 / 30.f);
    };

    for (int i = 0; i < 60; ++i)
        field.Spawn(i % 10 ? "UlvekGrunt" : "UlvekRocketeer",
                    {.waypoints = R"(<point at="0 0 0"/><point at="0 0 5" do="PrimaryWeapon -1"/>)",
                     .position = fmt::format("{} 0 {}", i % 15 * 3 - 21, 35 + i / 15 * 4)});
    std::string laps = R"(<point at="0 0 0" do="PrimaryWeapon -1"/>)";
    for (int lap = 0; lap < 100; ++lap)
        laps += R"(<point at="20 0 15"/><point at="40 0 0"/><point at="20 0 -15"/><point at="0 0 0"/>)";
    int lane = 0;
    for (const auto& [kind, height] : {std::pair{"UlvekBiker", 0},
                                       {"UlvekBiker", 0},
                                       {"UlvekWarbuggy", 0},
                                       {"UlvekWarbuggy", 0},
                                       {"UlvekHauler", 0},
                                       {"UlvekMortarTank", 0},
                                       {"UlvekBombardTank", 0},
                                       {"UlvekSkiff", 6},
                                       {"UlvekChopper", 14},
                                       {"UlvekChopper", 20}})
        ++lane, field.Spawn(kind, {.waypoints = laps,
                                   .position = fmt::format("{} {} {}", lane * 6 - 50, height, 70 + lane * 3),
                                   .heading = 0});

    Measure(state, frame, /*framesBeforeCounting=*/8800);  // until each pooled effect has grown its buffers
    state.counters["bullets"] = BulletManager::GetInstance()->GetBulletCount();
}
BENCHMARK(FrameOfAWholeFight)->Iterations(1500)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace fight_benchmark
