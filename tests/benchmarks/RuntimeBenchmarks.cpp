/*
 * Measures two small runtime costs: a round trip through the object pool, and a frame with a
 * thousand running tweens.
 */
#include <benchmark/benchmark.h>

#include "engine/scene/Template.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "tests/support/TestWorld.h"

namespace {

void TakeAndReturnAPooledObject(benchmark::State& state) {
    TestWorld world;
    world.AddFile("templates/Shell.template", "<object><ZRPoolable/><object><ZRRotateObject/></object></object>");
    const SceneObject& shell = *Template::Find("Shell");
    ZRPoolManager::Init();
    // Each object counts as one iteration, so the reported time is for one round trip plus a
    // hundredth of the step below.
    while (state.KeepRunningBatch(100)) {
        for (int i = 0; i < 100; ++i)
            ZRPoolManager::ReturnToPool(ZRPoolManager::AllocFromPool(shell, ZRPoolManager::EObjectType::FX));
        world.Step();
    }
}
BENCHMARK(TakeAndReturnAPooledObject);

void FrameOf1000Tweeners(benchmark::State& state) {
    TestWorld world;
    std::string objects;
    for (int i = 0; i < 1000; ++i)
        objects += "<object rect='center 0 0 10 10'><ZRTweenScale loop='PingPong'/></object>";
    world.Load(objects);
    for (auto _ : state) world.Step();
}
BENCHMARK(FrameOf1000Tweeners)->Unit(benchmark::kMicrosecond);

}  // namespace
