/*
 * Measures fights from four sides: a busy frame without its picture, a drawn frame of the range,
 * one area hit among 200 units, and the allocations of shots and hits. Where the load builds up
 * over time, untimed frames come first, so that the loop meets a fight already under way. The
 * frame benchmarks top up bullets and effects before they step the world, which keeps the load
 * from thinning out as things end.
 */
#include <benchmark/benchmark.h>

#include "engine/assets/Assets.h"
#include "engine/core/SharedRandom.h"
#include "engine/render/Graphics.h"
#include "engine/render/Quality.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/Template.h"
#include "engine/session/Session.h"
#include "game/combat/AttackableObject.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/effects/DecalManager.h"
#include "game/combat/effects/Effects.h"
#include "game/combat/shots/BulletDef.h"
#include "game/combat/shots/BulletManager.h"
#include "tests/benchmarks/Allocations.h"
#include "tests/support/SteadyFights.h"

namespace combat_benchmark {
namespace {

// 60 units, 500 bullets, 50 rockets, 20 explosions and 300 marks.
void FrameOfABattle(benchmark::State& state) {
    Battlefield field(60);
    const SceneObject* explosion = Template::Find("combat/ExplosionMedium");
    std::vector<SceneObject*> burning;
    int frame = 0;
    const auto step = [&] {
        field.Supply(500, 50);
        // The list holds bare pointers that are asked again in each step, so this relies on a
        // finished effect being switched off and not destroyed.
        std::erase_if(burning, [](const SceneObject* effect) { return !effect->IsActive(); });
        // The frame counter moves only while there is room, since the size is tested first. One
        // explosion starts in every fourth such step, so 20 cannot burn before step 80.
        if (burning.size() < 20 && ++frame % 4 == 0)
            burning.push_back(Effects::Spawn(explosion, field.Somewhere() - Vec3(0, 0, 30)));
        while (DecalManager::GetInstance()->CountDecals("TestDecal") < 300)
            DecalManager::SpawnDecal("TestDecal", field.Somewhere() + Vec3(0, 1, -30), Math::kUp, 2);
        field.world.Step();
    };
    // Far more than the 80 steps that the explosions need at the least to reach their full number.
    for (int i = 0; i < 600; ++i) step();
    for (auto _ : state) step();
    state.counters["bullets"] = BulletManager::GetInstance()->GetBulletCount();
    state.counters["rockets"] = static_cast<double>(field.flying.size());
    state.counters["explosions"] = static_cast<double>(burning.size());
}
BENCHMARK(FrameOfABattle)->Unit(benchmark::kMillisecond);

// The range as the software driver draws it, with so many explosions at every age and so many bullets, 40 m away.
void DrawnFrameOfTheRange(benchmark::State& state) {
    TestWorld world({.display = EngineOptions::Display::Offscreen});
    const std::string failure = Session().Run("scene CombatRange \n wait 0.2");
    // Leaves before anything is looked up in a scene that may not have loaded.
    if (!failure.empty()) return state.SkipWithError(failure.c_str());
    Quality::Current().SetLevel(1);
    const AttackableObject& shooter = world.Get<AttackableObject>("Stand/Friend");
    const auto tracer = Assets::Load<BulletDef>("bullets/Tracer");
    constexpr int kExplosionFrames = 170;
    int frame = 0;
    const auto step = [&] {
        const Vec3 place{SharedRandom::Range(-20.f, 20.f), 0, 25};
        // The test for 0 must come first, as it guards the division. With 6 explosions asked for,
        // 170 / 6 gives 28, so one starts every 28 frames. A number above 170 would make the
        // divisor 0.
        if (state.range(0) > 0 && ++frame % (kExplosionFrames / state.range(0)) == 0)
            Effects::Spawn(Template::Find("combat/ExplosionMedium"), place);
        while (BulletManager::GetInstance()->GetBulletCount() < state.range(1))
            BulletManager::Launch(tracer, {-5, 6, 10}, place * 3.f + SharedRandom::OnSphere() * 9.f, shooter, 0, false,
                                  shooter.Faction);
        world.Step();
    };
    // As many frames as the explosions are spread over: with 6 asked for, they start at frames 28,
    // 56 and so on to 168, so the loop begins with different ages in view.
    for (int i = 0; i < kExplosionFrames; ++i) step();
    Graphics::ScreenTarget().ReadPixels();  // compiles the shaders
    for (auto _ : state) {
        step();
        benchmark::DoNotOptimize(Graphics::ScreenTarget().ReadPixels());
    }
}
// The first argument is the number of explosions, the second that of bullets, and the pair of
// zeros gives the bare range to compare with. Process time is measured because a software driver
// draws on the processor, also on threads other than this one.
BENCHMARK(DrawnFrameOfTheRange)
    ->Args({0, 0})
    ->Args({6, 0})
    ->Args({0, 60})
    ->Iterations(60)
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);

void SplashAmong200Units(benchmark::State& state) {
    Battlefield field(200);
    AttackInfo shell(AttackType::BattleCannon, AttackSource::Player, 100);
    shell.DamageType = AttackDamageType::AOE;
    shell.AoEPercentage = shell.FalloffPercentage = 0.5f;
    shell.BlastRadius = 9;  // reaches 16 of them
    shell.HitPos = {0, 0, 88};
    shell.SourceFaction = FactionType::Duskwarden;
    for (auto _ : state) {
        // A fresh copy for each round, so nothing written into the attack while it is applied
        // carries over to the next.
        AttackInfo attack = shell;
        AttackableObjectManager::ApplyDamage(attack, nullptr);
    }
}
BENCHMARK(SplashAmong200Units)->Unit(benchmark::kMicrosecond);

// With all that the camera records of them.
void AllocationsOfShotsAndHits(benchmark::State& state) {
    Battlefield field(60);
    for (int i = 0; i < kSecondsToFullSwing * 60; ++i) field.Step();
    long allocations = 0;
    for (auto _ : state) allocations += Allocations::During([&] { field.Step(); });
    // A sum over all 3600 frames, not an average: 7200 would mean two per frame. Calls to `new` on
    // other threads are not in it.
    state.counters["allocations"] = allocations;
}
BENCHMARK(AllocationsOfShotsAndHits)->Iterations(3600)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace combat_benchmark
