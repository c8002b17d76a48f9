/*
 * Measures the scene system with thousands of objects: plain frames, turning objects whose
 * positions are read, copies of a template, and loading at once or over several frames. Scenes are
 * generated as text by Trees and filled with two small components, Ticker and TenFields.
 * SceneBench registers these in its constructor, so the text can name them as soon as a world
 * exists.
 */
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <iterator>

#include "engine/data/ClassRegistry.h"
#include "engine/math/Color.h"
#include "engine/scene/Template.h"
#include "tests/support/TestWorld.h"

namespace {

// The least that a component can do in a frame. With turns set it also moves its object, so one
// class serves for still and for moving scenes.
struct Ticker : Component {
    static void Describe(Fields<Ticker>& f) {
        f.Base<Component>();
        FIELD(turns);
    }
    void OnFrame(float dt) override {
        elapsed += dt;
        if (turns) Object().Turn(step);
    }
    bool turns = false;
    float elapsed = 0;
    Quat step = Math::AngleAxis(1, Math::kUp);
};

// Stands for a component with much to describe: numbers, a flag, a string, a vector, a colour and
// a reference, so that copying and loading meet different types.
struct TenFields : Component {
    static void Describe(Fields<TenFields>& f) {
        f.Base<Component>();
        FIELD(health);
        FIELD(speed);
        FIELD(range);
        FIELD(count);
        FIELD(armed);
        FIELD(title);
        FIELD(offset);
        FIELD(tint);
        FIELD(owner);
        FIELD(score);
    }
    float health = 0, speed = 0, range = 0;
    int count = 0, score = 0;
    bool armed = false;
    std::string title;
    Vec3 offset;
    Color tint;
    Ref<SceneObject> owner;
};

// Sets five of the ten fields; the others keep their defaults.
constexpr const char* kTenFieldsText = R"(<TenFields health="100" speed="4.5" armed="true" title="Drone" owner="."/>)";

// Trees of `size` objects: a root and its children.
std::string Trees(int count, int size, std::string_view onRoot, std::string_view onChild) {
    std::string text;
    for (int tree = 0; tree < count; ++tree) {
        text += fmt::format("<object name=\"Unit{}\">{}\n", tree, onRoot);
        for (int i = 1; i < size; ++i)
            text += fmt::format("<object name=\"Part{}\" position=\"1 2 3\">{}</object>\n", i, onChild);
        text += "</object>\n";
    }
    return text;
}

struct SceneBench : TestWorld {
    explicit SceneBench(EngineOptions options = {}) : TestWorld(std::move(options)) {
        ClassRegistry::Add<Ticker>();
        ClassRegistry::Add<TenFields>();
    }
};

void FrameOf10000Objects(benchmark::State& state) {
    SceneBench world;
    world.Load(Trees(2000, 5, "<Ticker/>", ""));
    for (auto _ : state) world.Step();
}
BENCHMARK(FrameOf10000Objects)->Unit(benchmark::kMillisecond);

void FrameOf10000ObjectsTurningAndRead(benchmark::State& state) {
    SceneBench world;
    // 2000 single objects that turn and 8000 in trees that stand still, again 10000 in all.
    world.Load(Trees(2000, 1, "<Ticker turns='true'/>", "") + Trees(1600, 5, "", ""));
    std::vector<SceneObject*> all = Scenes::Roots(Hidden::Skip);
    // The list grows while it is walked, so children of children are reached too. An index stays
    // valid when the vector moves its storage, which an iterator would not.
    for (size_t i = 0; i < all.size(); ++i) std::ranges::copy(all[i]->Children(), std::back_inserter(all));
    for (auto _ : state) {
        world.Step();
        Vec3 sum;
        for (const SceneObject* object : all) sum += object->Position();
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(FrameOf10000ObjectsTurningAndRead)->Unit(benchmark::kMillisecond);

void CopyAndDestroy50Objects(benchmark::State& state, const char* component) {
    SceneBench world;
    world.AddFile("templates/Unit.template", Trees(1, 50, component, component));
    const SceneObject& unit = *Template::Find("Unit");
    for (auto _ : state) {
        unit.Copy().Destroy();
        world.Step();
    }
}
BENCHMARK_CAPTURE(CopyAndDestroy50Objects, bare, "")->Unit(benchmark::kMicrosecond);
// The difference from the bare run is what fifty TenFields cost to copy and destroy.
BENCHMARK_CAPTURE(CopyAndDestroy50Objects, described, kTenFieldsText)->Unit(benchmark::kMicrosecond);

void AddLargeScene(TestWorld& world) {
    const std::string components = std::string(kTenFieldsText) + "<Ticker turns='false'/>";
    world.AddFile("scenes/Large.scene", "<scene>" + Trees(500, 10, components, components) + "</scene>");
}

void LoadSceneOf5000Objects(benchmark::State& state) {
    SceneBench world;
    AddLargeScene(world);
    for (auto _ : state) {
        Scenes::Load("Large");
        world.Step();
        // Unloading goes untimed, but it has to happen: the next pass must start without the
        // scene.
        state.PauseTiming();
        Scenes::Unload("Large");
        world.Step();
        state.ResumeTiming();
    }
}
BENCHMARK(LoadSceneOf5000Objects)->Unit(benchmark::kMillisecond);

// By the real clock, since a run that is stepped by hand cuts its slices by count.
void LongestFrameOfAnAsynchronousLoad(benchmark::State& state) {
    SceneBench world({.clock = EngineOptions::Clock::Real});
    AddLargeScene(world);
    for (auto _ : state) {
        std::chrono::duration<double> longest{};
        for (const auto load = Scenes::LoadAsync("Large"); !load->IsDone();) {
            const auto start = std::chrono::steady_clock::now();
            world.Step();
            // The clock's own duration counts in whole ticks, so the type is given to let std::max
            // compare both as seconds in floating point.
            longest = std::max<decltype(longest)>(longest, std::chrono::steady_clock::now() - start);
        }
        // Reports the longest frame as the time of the pass, which UseManualTime below makes the
        // benchmark accept. The result is thus the mean of 20 longest frames, not the length of a
        // load.
        state.SetIterationTime(longest.count());
        Scenes::Unload("Large");
        world.Step();
    }
}
BENCHMARK(LongestFrameOfAnAsynchronousLoad)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(20);

}  // namespace
