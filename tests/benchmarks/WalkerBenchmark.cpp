#include <benchmark/benchmark.h>

#include "engine/render/Camera.h"
#include "game/player/weapons/PlayerCannon.h"
#include "game/player/weapons/PlayerCarapaceWeapon.h"
#include "game/player/weapons/PlayerGun.h"
#include "tests/benchmarks/Allocations.h"
#include "tests/support/WalkerStage.h"

namespace {

// A whole frame, in which gun, gatling cannon and autocannon all fire. It should stay below 0.2 ms, and allocate
// no more than one in which the walker rests. Nothing is drawn: that has benchmarks of its own.
void WalkerWithAllWeaponsFiring(benchmark::State& state) {
    WalkerStage stage;
    const ItemStats endless{.m_fWeaponDamage = 1, .m_fWeaponCapacity = 1e6f, .m_fAttackRate = 50, .m_fReloadRate = 1};
    for (const ItemSubType weapon : {ItemSubType::Brennet, ItemSubType::GatlingCannon}) stage.Arm(weapon, endless);
    stage.Arm(ItemSubType::AutoCannon, {.m_fWeaponDamage = 1, .m_fWeaponCapacity = 1e4f, .m_fReloadRate = 1});
    Dummy& target = stage.AddDummy({0, 0, 40}, 1e9f);
    Camera::Main()->layers = {};
    stage.Play(1);
    const long beforeRest = Allocations::Count();
    stage.Step();
    state.counters["allocationsAtRest"] = Allocations::Count() - beforeRest;

    const Player& walker = stage.Walker();
    walker.m_CarapaceWeapon->BeginTargetLocking(WalkerStage::ScreenPointOf(target));
    walker.m_CarapaceWeapon->EndTargetLocking(true);
    stage.Press(WalkerStage::ScreenPointOf(target));

    const auto frame = [&] {
        walker.GetCannon()->UpdateAiming(true, target.GetCentre());
        walker.GetCannon()->UpdateFiring(true);
        stage.Step();
        target.hits.clear();
    };
    for (int warmUp = 0; warmUp < 300; ++warmUp) frame();
    const long before = Allocations::Count();
    for (auto _ : state) frame();
    state.counters["allocations"] =
        benchmark::Counter(Allocations::Count() - before, benchmark::Counter::kAvgIterations);
}
BENCHMARK(WalkerWithAllWeaponsFiring)->Unit(benchmark::kMicrosecond)->Iterations(20000);

}  // namespace
