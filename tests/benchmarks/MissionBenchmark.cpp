/*
 * Times missions from several sides: the scripting with 60 units, whole missions under the
 * automatic player, longest frames, restarts, changes of scene, and the drawing of patrol plans.
 * The long runs make a single pass, so their result lies in the counters, filled from frame times
 * gathered on the way, rather than in the benchmark's own time. Frame indices become seconds of
 * play through kFrameRate, which therefore has to agree with the "rate 30" in the scripts. Where a
 * scene is replaced under way, the Game is looked up anew instead of being kept.
 */
#include <benchmark/benchmark.h>
#include <fmt/ranges.h>

#include <chrono>
#include <map>
#include <numeric>
#include <thread>

#include "engine/render/Graphics.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/session/Session.h"
#include "game/combat/AttackableObject.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/patrol/PatrolManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/mission/scripting/KeyEventListener.h"
#include "game/mission/scripting/Spawner.h"
#include "game/mission/scripting/SpawnerPathTracker.h"
#include "tests/benchmarks/ThreadTime.h"
#include "tests/support/Journey.h"
#include "tests/support/Match.h"
#include "tests/support/MissionWorld.h"
#include "tests/support/ServerEvent.h"

namespace mission_benchmark {
namespace {

constexpr int kFrameRate = 30;

// Path runner, score, a listener, and the way of each unit along its path.
void RuntimeShareWith60Units(benchmark::State& state) {
    MissionWorld mission;
    mission.Start({.objects = R"(<object name="Host" position="0 0 60">
        <Spawner units="60 UlvekGrunt" m_sUnitID="Host" m_fHalfWidth="20" path="0 0 0, 20 0 40, -20 0 80, 0 0 120, 0 0 400"/>
        <KeyEventListener size="400"><KeyEvent_UnitDestroyed m_RefID="Cleared" m_UnitID="Host"/></KeyEventListener></object>)"});
    mission.Spawn("Host");
    mission.Play(5);
    Spawner& path = mission.Get<Spawner>("Host");
    auto& listener = mission.Get<KeyEventListener>("Host");
    // Taken only after the mission has played for a while, so that the spawned units are there;
    // each gets a tracker at the same index.
    const std::vector<AttackableObject*> units = mission.Units("Host");
    std::vector<SpawnerPathTracker> trackers(units.size());
    for (SpawnerPathTracker& tracker : trackers) tracker.Init(path);
    for (auto _ : state) {
        // The parts are called directly and the mission is not stepped, so the rest of a frame
        // stays out of the figure.
        mission.Level().Process(1.f / kFrameRate);
        ScoreData::GetInstance().Process(1.f / kFrameRate);
        listener.OnFrame(1.f / kFrameRate);
        for (size_t i = 0; i < units.size(); ++i) {
            trackers[i].Update(units[i]->GetPosition());
            // Samples the path 3 further on than the tracker has come. Nothing uses the result, so
            // DoNotOptimize keeps the call from being dropped.
            benchmark::DoNotOptimize(path.SampleAtDistance(trackers[i].GetDistance() + 3, Math::kRight));
        }
    }
}
BENCHMARK(RuntimeShareWith60Units)->Unit(benchmark::kMillisecond);

// The skilled automatic player's run. The busiest second is the largest fight; a stall shows in the longest frame.
void Play(benchmark::State& state, const std::function<void(MissionWorld&)>& begin, bool drawn) {
    constexpr int kMostSeconds = 400;
    using Display = EngineOptions::Display;
    using Milliseconds = std::chrono::duration<double, std::milli>;
    MissionWorld mission(drawn ? EngineOptions{.display = Display::Unseen} : EngineOptions());
    std::vector<double> frames;  // milliseconds by the clock: the machine must be quiet
    const auto now = [] { return std::chrono::steady_clock::now(); };
    for (auto _ : state) {
        mission.Do("rate 30 \n set fitting gear \n quality Medium");
        const auto called = now();
        begin(mission);
        state.counters["ms_loading"] = Milliseconds(now() - called).count();
        mission.Do("autoplay skilled");
        // Ends with the level or after 400 * 30 = 12000 frames, so that a player who gets stuck
        // cannot hold up the run for good.
        while (!mission.Level().IsLevelEnding() && std::ssize(frames) < kMostSeconds * kFrameRate) {
            const auto before = now();
            mission.Step();
            frames.push_back(Milliseconds(now() - before).count());
        }
    }
    double busiest = 0;
    auto busiestFrom = frames.begin();
    // A window of 30 frames slides on by one frame at a time, so a fight that straddles two whole
    // seconds is still caught. The value kept is the mean of one frame in the window, not the sum.
    // With fewer than 30 frames it stays 0.
    for (auto first = frames.begin(); frames.end() - first >= kFrameRate; ++first)
        if (const double mean = std::accumulate(first, first + kFrameRate, 0.) / kFrameRate; mean > busiest)
            busiest = mean, busiestFrom = first;
    // Seconds of play, not of the clock: frame 450 is 15 s into the mission, however long the
    // frames took to compute.
    const auto secondsTo = [&](auto frame) { return static_cast<double>(frame - frames.begin()) / kFrameRate; };
    state.counters["seconds_played"] = secondsTo(frames.end());
    state.counters["ms_in_busiest_second"] = busiest;
    state.counters["busiest_at"] = secondsTo(busiestFrom);
    state.counters["ms_longest_frame"] = std::ranges::max(frames);
    state.counters["longest_at"] = secondsTo(std::ranges::max_element(frames));
}
void Once(benchmark::internal::Benchmark* run) {
    // One pass, because a second would go on from the state that the first left behind. The CPU
    // time is that of the whole process, with its worker threads.
    run->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kSecond);
}
// The list of missions is walked at run time, which the macros cannot do. The initialiser of this
// constant registers two benchmarks for each entry before main begins; the value itself carries
// nothing.
const bool kAllMissions = [] {
    const auto add = [](const std::string& name, const std::function<void(MissionWorld&)>& begin) {
        for (const bool drawn : {false, true})
            Once(benchmark::RegisterBenchmark(((drawn ? "Play/Drawn " : "Play/Undrawn ") + name).c_str(), Play, begin,
                                              drawn));
    };
    for (const std::string mission : kMissions)
        add(mission, [=](MissionWorld& world) { world.Do("mission " + mission); });
    add("patrol", [](MissionWorld& world) { world.Do("patrol 14 FD HB02"); });
    add("match", [](MissionWorld& world) { BeginMatch(world, RivalOfThePrologue("Ash")); });
    add("daily event", [](MissionWorld& world) {
        world.Do("set player past HB02 \n wear the least for HB01");
        BeginServerEvent(world, "DailyChallenge", 1);
    });
    return true;
}();

// The main thread's time in each undrawn frame of a mission that was reached through its loading screen.
void LongestFrame(benchmark::State& state, Journey::Goal goal) {
    // The counter "over_5_ms" carries this number in its name, so the two have to change together.
    constexpr double kStandsOut = 5;                                        // milliseconds
    Journey journey(goal, {.display = EngineOptions::Display::Offscreen});  // or no glyph would be painted
    std::vector<double> frames;
    Journey::Surprises surprises;
    for (auto _ : state) {
        surprises = journey.PlayToTheEnd([&] {
            // The thread's own time leaves out waiting and whatever other threads do, so the
            // figure depends less on how busy the machine is.
            const double before = ThreadMilliseconds();
            journey.Step();
            frames.push_back(ThreadMilliseconds() - before);
        });
    }
    state.counters["ms_longest"] = std::ranges::max(frames);
    // The index of the longest frame as seconds of play: frame 90 is 3 s.
    state.counters["longest_at"] = static_cast<double>(std::ranges::max_element(frames) - frames.begin()) / kFrameRate;
    state.counters["over_5_ms"] = std::ranges::count_if(frames, [](double time) { return time > kStandsOut; });
    state.counters["first_met"] = surprises.firstMet.size();
    std::map<std::string, int> grown;
    // A name that occurs several times in the list is counted, so the label shows how often each
    // pool grew.
    for (const std::string& name : surprises.grown) ++grown[name];
    state.SetLabel(grown.empty() ? "" : fmt::format("pools grew: {}", grown));
}
BENCHMARK_CAPTURE(LongestFrame, Prologue, {"FD01"})->Apply(Once);
BENCHMARK_CAPTURE(LongestFrame, FirstMission, {"RS01"})->Apply(Once);
BENCHMARK_CAPTURE(LongestFrame, Causeway, {"RS02"})->Apply(Once);
BENCHMARK_CAPTURE(LongestFrame, Marsh, {"PL01", "RS", 1})->Apply(Once);
BENCHMARK_CAPTURE(LongestFrame, City, {"PL01", "HB", 2})->Apply(Once);
BENCHMARK_CAPTURE(LongestFrame, Snow, {"PL01", "HH", 3})->Apply(Once);
BENCHMARK_CAPTURE(LongestFrame, Pits, {"PL01", "DM", 4})->Apply(Once);
BENCHMARK_CAPTURE(LongestFrame, Furnaces, {"PL01", "FD", 14})->Apply(Once);

// From the end of the fade out to the beginning of the fade in.
void Restart(benchmark::State& state, const char* start) {
    MissionWorld mission;
    mission.Do(std::string("rate 30 \n") + start);
    int frames = 0;
    for (auto _ : state) {
        state.PauseTiming();
        mission.Do("deploy \n wait 1");
        mission.Host().PauseButtonPressed();
        mission.Play(1);
        mission.Host().ExitUI(EExitUIType::Restart);
        // The fade out passes while the clock is stopped; timing begins once loading does.
        mission.PlayUntil([] { return Scenes::IsLoading(); });
        // Kept to tell the old game from its successor: the loop below waits until this reference
        // has become empty.
        const Ref<Game> old = &mission.Host();
        state.ResumeTiming();
        // The order of the conditions matters. While the old game stands, its own finished fade
        // must not end the loop, and between the two games there is none to ask, so the instance
        // is tested before Host() is used. The counter shows the frames of the last pass.
        for (frames = 0; old || !Game::GetInstance() || !mission.Host().HasFadedIn(); ++frames) mission.Step();
    }
    state.counters["frames"] = frames;
}
BENCHMARK_CAPTURE(Restart, FirstMission, "mission RS01")->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Restart, Patrol, "patrol 2 HB HB02")->Iterations(3)->Unit(benchmark::kMillisecond);

// The game's own share of the changes of scene: undrawn, on the real clock, at a player's 30 frames per second. For
// each way, the seconds that it took and the main thread's time in its longest frame.
void UndrawnLoading(benchmark::State& state, const char* entry) {
    using namespace std::chrono;
    MissionWorld mission({.clock = EngineOptions::Clock::Real});
    // Steps the mission until the condition holds. It is asked before the first step, so a
    // condition already met costs no frame. After 90 * 30 = 2700 frames the journey counts as
    // stuck and an exception names it.
    const auto travel = [&](const std::string& name, const std::function<bool()>& arrived) {
        constexpr int kMostFrames = 90 * kFrameRate;
        const auto begun = steady_clock::now();
        double longest = 0;
        for (int frames = 0; !arrived(); ++frames) {
            if (frames == kMostFrames) throw std::runtime_error(name + " does not end");
            // Fixed before the step, so the sleep fills only what the step leaves of the 33 ms. A
            // step that takes longer is followed by no sleep at all.
            const auto due = steady_clock::now() + duration<double>(1. / kFrameRate);
            const double before = ThreadMilliseconds();
            mission.Step();
            longest = std::max(longest, ThreadMilliseconds() - before);
            std::this_thread::sleep_until(due);
        }
        // An empty name marks a stretch that has to be passed but not reported.
        if (name.empty()) return;
        state.counters[name + "_s"] = duration<double>(steady_clock::now() - begun).count();
        state.counters[name + "_ms"] = longest;
    };
    // Makes a condition from a script check, which holds when the script reports no failure. The
    // text is copied into the inner function because that outlives this call.
    const auto holds = [](std::string check) { return [check] { return Session().Run("expect " + check).empty(); }; };
    const auto missionIsUp = [] { return Game::GetInstance() && Game::GetInstance()->HasFadedIn(); };
    const auto pauseAnd = [&](EExitUIType choice) {
        travel("", [&] {  // the page of blessings lets nobody go on before it stands
            if (holds("reachable Continue")()) mission.Do("tap Continue");
            return mission.Host().IsInActiveState();
        });
        mission.Host().PauseButtonPressed();
        mission.Play(1);
        mission.Host().ExitUI(choice);
        // Returns only once loading has begun, so the next measured way starts there and leaves
        // out the fade before it.
        travel("", Scenes::IsLoading);
    };

    for (auto _ : state) {
        mission.Do("rate 30");
        Scenes::Load("Preloader");
        // Without an entry the run is that of a new player, who must accept first and comes back
        // to EnterName. With one, the player is moved on, the mission is chosen on the map, and
        // the way back leads to Home.
        if (!entry) {
            travel("boot", holds("reachable Accept"));
            mission.Do("tap Accept");
        } else {
            mission.Do("set player past RS03");
            travel("boot", holds("screen Home"));
            const auto go = [&](std::string_view lines, const std::string& screen) {
                mission.Do(lines);
                travel("", holds("screen " + screen));
            };
            mission.Do("wear the least for HB02 Protect");  // which is enough for all others
            go("tap ToCampaignMap", "CampaignMap");
            go(entry, "MissionDetails");
            go("tap Deploy", "Wargear");
            mission.Do("tap EnterMission");
        }
        travel("out", missionIsUp);
        pauseAnd(EExitUIType::Restart);
        // The old game may still be up at this moment and would pass for the new one, so its
        // reference has to become empty first. It is taken when the function is made, before the
        // first step.
        travel("restart", [&, old = Ref<Game>(&mission.Host())] { return !old && missionIsUp(); });
        pauseAnd(EExitUIType::ExitToFE);
        travel("back", holds(entry ? "screen Home" : "screen EnterName"));
    }
}
BENCHMARK_CAPTURE(UndrawnLoading, Prologue, nullptr)->Apply(Once);  // with the opening's slides
BENCHMARK_CAPTURE(UndrawnLoading, FirstMission, "tap MissionButtonRS01")->Apply(Once);
BENCHMARK_CAPTURE(UndrawnLoading, Patrol, "tap TogglePatrols \n wait 0.5 \n tap MissionButtonPL01")->Apply(Once);

void Draw10000Patrols(benchmark::State& state) {
    TestWorld world;
    // The pools are read once, outside the loop, so that only the drawing is timed.
    const PatrolPools pools = Template::Find("mission/Patrol")->Get<PatrolManager>()->GetPools();
    const PatrolTerms terms{.drawsFaction = true, .referenceLevel = "HB02", .twoMidSectionChance = 0.5f};
    for (auto _ : state)
        for (int seed = 1; seed <= 10000; ++seed) benchmark::DoNotOptimize(PatrolPlan::Draw(seed, pools, terms));
}
BENCHMARK(Draw10000Patrols)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace mission_benchmark
