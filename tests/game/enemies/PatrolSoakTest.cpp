#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <map>
#include <random>

#include "engine/assets/Assets.h"
#include "engine/core/HeapUse.h"
#include "engine/data/ClassInfo.h"
#include "engine/data/Values.h"
#include "engine/scene/Scenes.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/enemies/BehaviourHandlerAttack.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/enemies/NPCWeapon.h"
#include "game/enemies/infantry/AttackableSmallHumanoid.h"
#include "game/enemies/large/AttackableLargeEnemy.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/mission/host/Game.h"
#include "game/mission/scripting/Spawner.h"
#include "game/mission/scripting/SpawnerPathTracker.h"
#include "game/player/Player.h"
#include "tests/support/MissionWorld.h"

// Patrols without end, watched for what only time brings out. For a long run:
//
//     KNIGHT_SOAK_MINUTES=60 KNIGHT_SOAK_SEED=7 build/game_tests --gtest_filter='PatrolSoak.*'
namespace patrol_soak_test {
namespace {

constexpr float kFrameTime = 1 / 30.f;   // seconds
constexpr float kStuckAfter = 60;        // seconds
constexpr float kTruce = 75;             // seconds in which nothing is shot, so that whoever is stuck lives to show it
constexpr float kLongestFighting = 600;  // seconds of one patrol, without its truces
constexpr float kAStep = 1;              // metres
constexpr double kMostGrowth = 6;        // megabytes over the second half of the patrols

int Setting(const char* name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; }

// It has been paused or has nowhere to go, and no order to fire either.
bool WasToldToWait(const AttackableObject& unit) {
    if (const auto* giant = unit.As<AttackableLargeEnemy>(); giant && giant->IsInMelee()) return true;
    if (const auto* soldier = unit.As<AttackableSmallHumanoid>())
        return soldier->GetMovementState() == AttackableSmallHumanoid::EMovementState::Holding &&
               !soldier->HasBurstsLeft();
    for (const auto* gunner : unit.Object().GetAll<BehaviourHandlerAttack>())
        if (gunner->WeaponActive()) return false;
    const auto* engine = unit.Object().Get<BehaviourHandlerWaypointMovement>();
    return !engine || engine->IsPaused() || !engine->m_PathTracker || engine->m_PathTracker->EndReached();
}

std::string StateOf(const AttackableObject& unit) {
    if (const auto* soldier = unit.As<AttackableSmallHumanoid>())
        return fmt::format("movement state {}, behaviour state {}", static_cast<int>(soldier->GetMovementState()),
                           static_cast<int>(soldier->GetBehaviourState()));
    std::string state;
    if (const auto* engine = unit.Object().Get<BehaviourHandlerWaypointMovement>())
        state = fmt::format("speed {} of {}, past waypoint {}", engine->m_CurrentSpeedMultiplier,
                            engine->m_TargetSpeedMultiplier, unit.As<AttackableWaypointNPC>()->GetLastWaypointPassed());
    for (const auto* gunner : unit.Object().GetAll<BehaviourHandlerAttack>())
        state += fmt::format(", {} with {} bursts left", gunner->Class().name, gunner->m_iNumBurstsToFire);
    return state;
}

std::string Whereabouts(const AttackableObject& unit) {
    return fmt::format("{} of {} at {}, {:.0f} m from the knight: {}", unit.Object().Name(),
                       unit.m_Spawner->Object().Path(), FormatValue(glm::round(unit.GetPosition())),
                       glm::distance(unit.GetPosition(), Game::GetWalker()->GetPosition()), StateOf(unit));
}

std::string WhoIsLeft() {
    std::string list = "the knight is at " + FormatValue(glm::round(Game::GetWalker()->GetPosition()));
    for (const AttackableObject* unit : AttackableObjectManager::GetAllObjects())
        if (unit->m_Spawner) list += "\n  " + Whereabouts(*unit);
    return list;
}

// Lists the units that stand about for no reason, and whatever is nowhere.
class Watch {
public:
    void Look() {
        for (const AttackableObject* unit : AttackableObjectManager::GetAllObjects())
            if (unit->m_Spawner) LookAt(*unit);
    }

    void CountWarnings() {
        const auto running =
            std::ranges::count_if(HUDThreatIndicator::ActiveInstances(), [](const HUDThreatIndicator* ring) {
                return !ring->IsMelee() && ring->IsRunningOrHolding() && ring->GetTimerValue() > 0;
            });
        mostWarnings = std::max(mostWarnings, static_cast<int>(running));
    }

    void LookAtEverything() {
        for (const Component* part : Scenes::FindAll<Component>()) {
            const Vec3 probe = part->Object().PointToWorld(Vec3(1));
            if (std::isfinite(probe.x + probe.y + probe.z)) continue;
            findings.push_back(part->Object().Path() + " has a place that is not finite");
            return;
        }
    }

    std::vector<std::string> findings;
    int lives = 0;
    int mostWarnings = 0;  // at once, before a truce has let the enemies pile up

private:
    struct Sighting {
        Vec3 place;
        int lastAttack = 0;
        float lastBusy = 0;  // on the unit's own clock
        float lastSeen = 0;  // on the unit's own clock
        bool listed = false;
    };

    void LookAt(const AttackableObject& unit) {
        const float now = unit.GetTimeAlive();
        auto [entry, isNew] = m_sightings.try_emplace(&unit);
        Sighting& seen = entry->second;
        if (isNew || now < seen.lastSeen) seen = {}, ++lives;
        seen.lastSeen = now;

        int lastAttack = seen.lastAttack;
        for (const NPCWeapon* weapon : unit.Object().GetAllBelow<NPCWeapon>())
            if (!weapon->IsReady()) lastAttack = std::max(lastAttack, weapon->GetNPCAttackID());
        if (glm::distance(unit.GetPosition(), seen.place) > kAStep || lastAttack != seen.lastAttack ||
            WasToldToWait(unit)) {
            seen.place = unit.GetPosition();
            seen.lastAttack = lastAttack;
            seen.lastBusy = now;
        }
        if (now - seen.lastBusy < kStuckAfter || std::exchange(seen.listed, true)) return;
        findings.push_back("stuck: " + Whereabouts(unit));
    }

    std::map<const AttackableObject*, Sighting> m_sightings;
};

// Gives the seconds played. The knight never falls, and now and then holds its fire for a truce.
float PlayPatrol(MissionWorld& mission, Watch& watch, std::mt19937& chance, float atMost) {
    const auto drawNextTruce = [&](float now) { return now + std::uniform_real_distribution(20.f, 150.f)(chance); };
    float played = 0, fought = 0, truceAt = drawNextTruce(0);
    bool truce = false, hadTruce = false;
    mission.Do("autoplay skilled");
    while (played < atMost && fought < kLongestFighting && mission.Host().GetState() != Game::EState::Results) {
        for (int frame = 0; frame < 15; ++frame, played += kFrameTime) {
            if (!mission.Knight().IsDead()) mission.Knight().AddHP(mission.Knight().GetInitialHP());
            mission.GetEngine().Step(kFrameTime);
            if (!truce) fought += kFrameTime;
        }
        watch.Look();
        if (!truce && !hadTruce) watch.CountWarnings();
        hadTruce |= truce;
        if (!truce && played > truceAt) {
            truce = true;
            mission.Do("autoplay off");
        } else if (truce && played > truceAt + kTruce) {
            truce = false;
            truceAt = drawNextTruce(played);
            watch.LookAtEverything();
            mission.Do("autoplay skilled");
        }
    }
    watch.LookAtEverything();
    if (fought >= kLongestFighting) watch.findings.push_back("it does not end: " + WhoIsLeft());
    mission.Do("autoplay off");
    return played;
}

TEST(PatrolSoak, NobodyGetsStuckNothingGetsLostAndMemoryStaysLevel) {
    const float seconds = Setting("KNIGHT_SOAK_MINUTES", 3) * 60.f;
    std::mt19937 chance(Setting("KNIGHT_SOAK_SEED", 1));
    const char* const moods[] = {"RS", "HB", "HH", "DM", "FD"};

    MissionWorld mission;
    Assets::LoadEverything();  // or each kind of unit would count as growth when it is first met
    mission.Do("report cold draws");
    std::vector<double> megabytes;
    for (float played = 0; played < seconds;) {
        const std::string patrol =
            fmt::format("patrol {} {}", 1 + chance() % 1000000, moods[megabytes.size() % std::size(moods)]);
        mission.Do(patrol);
        Watch watch;
        const float took = PlayPatrol(mission, watch, chance, seconds - played);
        played += took;
        for (const std::string& finding : watch.findings) ADD_FAILURE() << patrol << ": " << finding;

        // Measured on the same empty field each time, since patrols differ in size.
        mission.Start({});
        megabytes.push_back(HeapMegabytesInUse());
        fmt::print("{}: {:.0f} s, {} units, at most {} warnings, then {:.1f} MB\n", patrol, took, watch.lives,
                   watch.mostWarnings, megabytes.back());
    }
    if (megabytes.size() > std::size(moods)) {
        EXPECT_LT(megabytes.back() - megabytes[megabytes.size() / 2], kMostGrowth);
    }
}

TEST(PatrolSoak, ItsWatchListsAUnitThatHaltsForGood) {
    MissionWorld mission;
    mission.Start({.objects = R"(
        <object name="Stuck" position="0 0 90"><Spawner units="UlvekHauler">
          <point at="0 0 0" do="SetMovementSpeed 0"/><point at="0 0 50"/></Spawner></object>
        <object name="ToldToWait" position="20 0 90"><Spawner units="UlvekBiker">
          <point at="0 0 0" do="Pause 0"/><point at="0 0 50"/></Spawner></object>)"});
    mission.Spawn("Stuck");
    mission.Spawn("ToldToWait");
    Watch watch;
    for (float played = 0; played < kTruce; played += 0.25f) mission.GetEngine().Step(0.25f), watch.Look();
    ASSERT_EQ(watch.findings.size(), 1);
    EXPECT_TRUE(watch.findings.front().starts_with("stuck: UlvekHauler")) << watch.findings.front();
}

}  // namespace
}  // namespace patrol_soak_test
