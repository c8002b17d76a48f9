#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <vector>

#include "engine/core/SharedRandom.h"
#include "engine/render/Graphics.h"
#include "engine/render/Quality.h"
#include "engine/render/RenderTexture.h"
#include "tests/benchmarks/ThreadTime.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestWorld.h"

namespace {

// A ruined town at dusk: static blocks out to `reach` metres, and fifty things that could move.
void LoadTown(TestWorld& world, int blocks, float reach) {
    std::string objects = R"(
        <object name="Camera" position="-6 7 -24" rotation="4 14 0"><Camera fieldOfView="50"/><BloomEffect/></object>
        <object name="Sun" rotation="20 235 0"><Light color="#ffd9a8" intensity="0.95" shadows="true"/></object>
        <object name="Air"><Environment ambientSky="#7480a6" ambientGround="#5a4a48" fogColor="#d9b8a0"
            fogStart="25" fogEnd="330" skyLow="#b9b4c4" skyHigh="#3f5f9c"/></object>
        <object name="Ground" rotation="90 0 0" scale="2000">
            <MeshRenderer mesh="Quad" color="#b08d6a" castShadows="false"/></object>
        <object name="Fire" position="-4 1.5 -2" scale="1.4"><Light kind="Point" color="#ff7a2a" intensity="3" range="11"/>
            <MeshRenderer mesh="Sphere" material="Unlit" color="4 1.4 0.3"/></object>)";
    constexpr const char* kColors[] = {"#c9b79c", "#8a94a0", "#b5563e", "#5d6f78"};
    for (int i = 0; i < blocks + 50; ++i) {
        const bool isBlock = i < blocks;
        const Vec2 at = SharedRandom::InsideCircle() * (isBlock ? reach : 22);
        if (isBlock && glm::length(at) < 36) continue;
        const float width = isBlock ? SharedRandom::Range(4.f, 10.f) : SharedRandom::Range(0.6f, 2.f);
        const float height = width * SharedRandom::Range(0.5f, 2.5f);
        objects += fmt::format(
            R"(<object name="Thing" static="{}" position="{} {} {}" rotation="0 {} 0" scale="{} {} {}">
                 <MeshRenderer mesh="{}" color="{}"/></object>)",
            isBlock, at.x, height / 2, at.y, i * 37, width, height, width, i % 5 ? "Cube" : "Cylinder", kColors[i % 4]);
    }
    world.Load(objects);
}

using Display = EngineOptions::Display;

// By the software driver. `Unseen` is as in a window, where frames overlap. `Offscreen` reads each frame back, and so
// takes a quarter longer, but is sooner at a fight that comes late.
void DrawEveryFrame(benchmark::State& state, void (*load)(TestWorld&), Display display = Display::Offscreen) {
    TestWorld world({.display = display});
    load(world);
    world.Play(1);
    Quality::Current().SetLevel(
        1);  // only now, since a scene may choose a level with samples, which no such window gets
    const auto frame = [&] {
        world.Step();
        if (display == Display::Offscreen) benchmark::DoNotOptimize(Graphics::ScreenTarget().ReadPixels());
    };
    frame();  // compiles the shaders

    // What the main thread does cannot be shared out, and on a busy machine only the best frame says what it can do.
    const double mainThreadBefore = ThreadMilliseconds();
    std::chrono::duration<double, std::milli> best = std::chrono::hours(1);
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        frame();
        best = std::min<decltype(best)>(best, std::chrono::steady_clock::now() - start);
    }
    state.counters["main_thread_ms"] = (ThreadMilliseconds() - mainThreadBefore) / state.iterations();
    state.counters["best_ms"] = best.count();
}
// The scene moves, so runs compare only over the same frames; and on a busy machine only by the time of all threads.
void SameFramesOnAllThreads(benchmark::internal::Benchmark* benchmark) {
    benchmark->Unit(benchmark::kMillisecond)->Iterations(40)->MeasureProcessCPUTime();
}
void LoadSmallTown(TestWorld& world) { LoadTown(world, 300, 220); }
void LoadSample(TestWorld&) { Scenes::Load("Sample"); }
void LoadFrontEnd(TestWorld&) { PlayLines("set player past RS04 \n scene FrontEnd \n wait screen Home"); }
// Each mission's largest fight, once the waves have piled up unanswered and with the knight firing back.
void LoadPrologueSquare(TestWorld&) {
    PlayLines(
        "mission FD01 \n autoplay skilled \n wait units Square 7 within 60 \n autoplay off \n wait 10 \n autoplay "
        "careless");
}
void LoadPrologueRift(TestWorld&) {
    PlayLines(
        "mission FD01 \n autoplay skilled \n wait units Rift within 150 \n autoplay off \n wait 12 \n autoplay "
        "careless");
}
void LoadProloguePlain(TestWorld&) {
    PlayLines(
        "mission FD01 \n autoplay skilled \n wait text \"no end to them\" within 240 \n autoplay off \n wait 20 \n "
        "autoplay careless");
}
void LoadSortingYard(TestWorld&) {
    PlayLines(
        "mission RS01 \n autoplay skilled \n wait text \"all the rest\" within 200 \n autoplay off \n wait 8 \n "
        "autoplay careless");
}
void LoadCampaignMap(TestWorld&) {
    PlayLines(
        "set player past RS04 \n scene FrontEnd \n wait screen Home \n go to screen CampaignMap \n wait screen "
        "CampaignMap \n tap Previous \n wait 8");
}
// A round of a stand, found by the radio's lines for the site and for the round. Of the sixteen sites these cost most,
// and of the five moods the works do.
void LoadPatrol(std::string_view patrol, std::string_view site, std::string_view call) {
    PlayLines(
        fmt::format("set player past HB02 \n set fitting gear \n patrol {} HB02 \n autoplay skilled \n wait text "
                    "\"{}\" within 300 \n "
                    "wait text \"{}\" within 100 \n autoplay off \n wait 8 \n autoplay careless",
                    patrol, site, call));
}
void LoadRoundhouseInWorks(TestWorld&) { LoadPatrol("84982760 FD", "engine sheds", "their alarm"); }
void LoadPitInWorks(TestWorld&) { LoadPatrol("50654540 FD", "diggings", "Up there"); }
void LoadArchesInWorks(TestWorld&) { LoadPatrol("18505052 FD", "Caves under", "Up there"); }
void LoadRoundhouseInCity(TestWorld&) { LoadPatrol("84982760 HB", "engine sheds", "their alarm"); }
BENCHMARK_CAPTURE(DrawEveryFrame, patrol_works_roundhouse, LoadRoundhouseInWorks)->Apply(SameFramesOnAllThreads);
BENCHMARK_CAPTURE(DrawEveryFrame, patrol_works_pit, LoadPitInWorks)->Apply(SameFramesOnAllThreads);
BENCHMARK_CAPTURE(DrawEveryFrame, patrol_works_arches, LoadArchesInWorks)->Apply(SameFramesOnAllThreads);
BENCHMARK_CAPTURE(DrawEveryFrame, patrol_city_roundhouse, LoadRoundhouseInCity)->Apply(SameFramesOnAllThreads);
BENCHMARK_CAPTURE(DrawEveryFrame, prologue, LoadPrologueSquare)->Apply(SameFramesOnAllThreads);
BENCHMARK_CAPTURE(DrawEveryFrame, prologue_rift, LoadPrologueRift)->Apply(SameFramesOnAllThreads);
BENCHMARK_CAPTURE(DrawEveryFrame, prologue_plain, LoadProloguePlain)->Apply(SameFramesOnAllThreads);
BENCHMARK_CAPTURE(DrawEveryFrame, first_mission, LoadSortingYard)->Apply(SameFramesOnAllThreads);
BENCHMARK_CAPTURE(DrawEveryFrame, town, LoadSmallTown, Display::Unseen)->Apply(SameFramesOnAllThreads);
BENCHMARK_CAPTURE(DrawEveryFrame, sample, LoadSample, Display::Unseen)->Apply(SameFramesOnAllThreads);
BENCHMARK_CAPTURE(DrawEveryFrame, home, LoadFrontEnd, Display::Unseen)->Apply(SameFramesOnAllThreads);
BENCHMARK_CAPTURE(DrawEveryFrame, campaign_map, LoadCampaignMap, Display::Unseen)->Apply(SameFramesOnAllThreads);

void TownFrameWithoutPicture(benchmark::State& state) {
    TestWorld world({.display = state.range(0) ? EngineOptions::Display::Offscreen : EngineOptions::Display::None});
    LoadSmallTown(world);
    for (auto _ : state) world.Step();
}
BENCHMARK(TownFrameWithoutPicture)->ArgName("offscreen")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void FrameOf10000StaticsOutOfSight(benchmark::State& state) {
    TestWorld world;
    LoadTown(world, 10000, 600);
    world.Find("Camera").SetPlace({0, 5, 900}, Quat());
    world.Step();
    for (auto _ : state) world.Step();
}
BENCHMARK(FrameOf10000StaticsOutOfSight)->Unit(benchmark::kMicrosecond);

// One frame in twenty from the first crate's fall to the last one's contents, as a player without a graphics card sees
// them in a window of the usual size. Those between are played without a picture.
void AShowOfSixtyCrates(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    using Milliseconds = std::chrono::duration<double, std::milli>;
    constexpr int kFramesBetween = 19;
    TestWorld world({.display = EngineOptions::Display::Offscreen});
    PlayLines(  // the first crate compiles the shaders
        "set player past RS04 \n scene FrontEnd \n wait screen Home \n quality Medium \n"
        "give crate Mythical \n wait crates open \n tap Continue \n wait screen Home \n"
        "give crate Common 30 \n give crate Reinforced 14 \n give crate Superior 8 \n give crate Masterwork 4 \n"
        "give crate Artifact 2 \n give crate Mythical 2 \n wait screen OpenSalvage");
    benchmark::DoNotOptimize(Graphics::ScreenTarget().ReadPixels());  // waits for all that is still being drawn
    std::vector<double> took, onAllThreads;
    for (auto _ : state) {
        world.Step(kFramesBetween);
        const double threadsBefore = AllThreadsMilliseconds();
        const auto start = Clock::now();
        world.Step();
        benchmark::DoNotOptimize(Graphics::ScreenTarget().ReadPixels());
        took.push_back(Milliseconds(Clock::now() - start).count());
        onAllThreads.push_back(AllThreadsMilliseconds() - threadsBefore);
    }
    const auto report = [&](const std::string& name, std::vector<double>& values) {
        std::ranges::sort(values);
        state.counters["median_" + name] = values[values.size() / 2];
        state.counters["slowest_" + name] = values.back();
    };
    report("ms", took);  // on a busy machine only the quicker half says what it can do
    report("all_threads_ms", onAllThreads);
}
BENCHMARK(AShowOfSixtyCrates)->Unit(benchmark::kMillisecond)->Iterations(570);

}  // namespace
