#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include <array>
#include <cstdlib>
#include <map>
#include <set>

#include "engine/canvas/Image.h"
#include "engine/core/Time.h"
#include "engine/data/Values.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ColliderShape.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Screen.h"
#include "engine/scene/Template.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/enemies/infantry/AttackableOldDropPod.h"
#include "game/enemies/infantry/AttackableSmallHumanoid.h"
#include "game/enemies/large/AttackableLargeEnemy.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDObjective.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/patrol/PatrolManager.h"
#include "game/mission/patrol/PatrolSpawner.h"
#include "game/mission/scripting/KeyEventListener.h"
#include "game/mission/scripting/Objectives.h"
#include "game/player/Player.h"
#include "game/player/PlayerMovement.h"
#include "game/shell/Global.h"
#include "tests/support/Match.h"
#include "tests/support/MissionWorld.h"
#include "tests/support/TestGame.h"

// Patrols as the eye meets them, with a knight that holds its fire, and missions that are fought. After a change to a
// section, a wave or a mission, try many:
//
//     KNIGHT_STAGING_PATROLS=40 KNIGHT_STAGING_SEED=1 build/game_tests --gtest_filter='PatrolStaging.*'
//     KNIGHT_STAGING_FIGHTS=8 KNIGHT_STAGING_SEED=1 build/game_tests --gtest_filter='*EveryWave*/RS02*'
namespace patrol_staging_test {
namespace {

constexpr float kFrameTime = 1 / 15.f;  // seconds, as are the next three
constexpr float kLongestPatrol = 600;
constexpr float kLifeAtAStand = 20;
constexpr float kLifeOfAGiant = 7;                           // it would force a duel
constexpr float kPlainSight = 130;                           // metres from the camera
constexpr float kCut = 5;                                    // metres that a camera leaps
constexpr float kStomp = 12;                                 // metres
constexpr float kHull = 7;                                   // metres between the middles of knight and vehicle
constexpr float kBehind = 30;                                // metres
constexpr float kBumper = 1;                                 // metres; what is lower is driven over
constexpr float kFront = 0.6f;                               // of half a body, whose box reaches past the wheels
constexpr float kSlack = 0.5f;                               // metres
constexpr float kFastestSoldier = 15, kFastestVehicle = 40;  // metres per second
constexpr float kCircle = 6;                                 // metres across, at most
constexpr float kFullTurns = 540;                            // degrees within a circle that are too many
constexpr float kStill = 1;                                  // degree in a frame that is no turning
constexpr float kMoment = 2.5f;                              // seconds that two may be inside each other
constexpr float kEmptyStage = 2;                             // seconds that it may last
constexpr float kDeepest = 20;                               // metres that a body may have below it
constexpr int kLongestFullBar = 15;                          // seconds
constexpr int kMostWarnings = 3;
constexpr int kSeedStride = 7919;  // seeds that are close draw much the same

int FromEnvironment(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

constexpr int kDressingLayer = Layers::kCount - 1;  // free, and no ray of the game looks there

// Crates, poles, fires and water have no collider in the game, but nobody may drive through them. Plants and lamplight
// give way.
void MakeDressingSolid() {
    constexpr std::array<std::string_view, 2> kSoft = {"Foliage", "Halo"};  // materials
    for (MeshRenderer* renderer : Scenes::FindAll<MeshRenderer>()) {
        SceneObject& dressing = renderer->Object();
        if (dressing.Name() != "Dressing" && dressing.Name() != "Water") continue;
        MeshData solid = renderer->GetMesh()->Data();
        for (size_t i = 0; i < solid.subMeshes.size(); ++i)
            if (std::ranges::count(kSoft, renderer->SharedMaterial(i)->AssetName()))
                std::fill_n(solid.indices.begin() + solid.subMeshes[i].firstIndex, solid.subMeshes[i].indexCount, 0);
        dressing.SetLayer(kDressingLayer);
        dressing.GetOrAdd<MeshCollider>().SetMesh(std::make_shared<Mesh>(std::move(solid)));
    }
}

LayerMask Scenery() { return LayerMask::Of(LayerHelper::GetSceneryLayer()) | LayerHelper::StaticEnvLayerMask(); }

bool IsInSight(Vec3 point) {
    const Vec3 eye = Global::GetMainCamera()->Object().Position(),
               pixel = Global::GetMainCamera()->WorldToScreen(point);
    if (pixel.z < 0 || pixel.x < 0 || pixel.y < 0 || pixel.x > Screen::Size().x || pixel.y > Screen::Size().y)
        return false;
    return glm::distance(eye, point) < kPlainSight && !Physics::RaycastBetween(eye, point, Scenery());
}

// The automatic player shoots through the knight. A person would wait for ever, with no enemy to be seen.
bool IsBehindTheKnight(Vec3 point) {
    // Metres from his feet. His shoulder weapon stands higher than his hull.
    constexpr Bounds kShoulders{{0, 4.3f, 0}, {3.6f, 4.3f, 1.8f}}, kLauncher{{0, 9.8f, 0.3f}, {1.6f, 0.7f, 1.7f}};
    const Player& knight = *Game::GetWalker();
    const Vec3 eye = knight.Object().PointToLocal(Global::GetMainCamera()->Object().Position());
    const Ray look{eye, Math::Normalized(knight.Object().PointToLocal(point) - eye)};
    return kShoulders.Raycast(look) || (knight.GetSpecialWeaponCooldown() && kLauncher.Raycast(look));
}

// A soldier who is hit in a pause stays there, and fires back until he falls.
bool MayHaltForGood(const AttackableObject& unit) {
    if (const auto* soldier = unit.As<AttackableSmallHumanoid>())
        return soldier->GetMovementState() == AttackableSmallHumanoid::EMovementState::Holding;
    const auto* movement = unit.Object().Get<BehaviourHandlerWaypointMovement>();
    return movement && movement->m_bPaused && movement->m_bIndefinitePause;
}

bool IsUnderfoot(Vec3 point) { return glm::distance(point, Game::GetWalker()->GetPosition()) < kStomp; }

// A body without its arms and barrels, for which a hit box leaves room.
struct Body {
    Vec3 middle, extents;
    Quat rotation;

    float Reach(Vec3 axis) const { return glm::dot(glm::abs(glm::conjugate(rotation) * axis), extents); }
    bool Meets(const Body& other) const {
        const auto bothReach = [&](Vec3 axis) {
            return std::abs(glm::dot(other.middle - middle, axis)) < Reach(axis) + other.Reach(axis);
        };
        const std::array axes = {Math::kUp, rotation * Math::kRight, rotation * Math::kForward,
                                 other.rotation * Math::kRight, other.rotation * Math::kForward};
        return std::ranges::all_of(axes, bothReach);
    }
};

std::optional<Body> BodyOf(const AttackableObject& unit) {
    constexpr float kBodyInHitBox = 0.8f;
    constexpr Vec3 kSoldier(0.3f, 1.2f, 0.3f);
    if (unit.As<AttackableSmallHumanoid>())
        return Body{unit.GetPosition() + Math::kUp * kSoldier.y, kSoldier, unit.Object().Rotation()};
    const BoxCollider* box = unit.Object().GetBelow<BoxCollider>();
    if (!box) return {};
    const ColliderShape shape = box->Shape();
    return Body{shape.center, shape.extents * kBodyInHitBox, shape.rotation};
}

Body BodyOfTheKnight() {
    constexpr Vec3 kKnight(2.6f, 4.6f, 2);
    return {Game::GetWalker()->GetPosition() + Math::kUp * kKnight.y, kKnight, Game::GetWalker()->Object().Rotation()};
}

bool KnightStands() { return Game::GetWalker()->GetMovement().GetSpeed() == EPlayerMovementSpeed::Pause; }

struct Fault {
    std::string when;   // it was first seen, and where
    float seconds = 0;  // that it lasted, at most
};

class Eye {
public:
    void Look() {
        m_seconds += Time::UnscaledDelta();
        std::map<const AttackableObject*, Sighting> before = std::exchange(m_seen, {});
        for (const AttackableObject* unit : AttackableObjectManager::GetAllObjects()) {
            if (!unit->m_Spawner) continue;
            const auto last = before.extract(unit);
            LookAt(*unit, last && last.mapped().age <= unit->GetTimeAlive() ? &last.mapped() : nullptr);
        }
        for (const auto& [unit, last] : before)
            if (!IsUnderfoot(last.place) && IsInSight(last.place)) Note("vanishes in sight", last);
        LookForTheGone();
        LookAtTheFallen();
        CountWarnings();
        m_lens = Global::GetMainCamera()->Object().Position();
    }

    // In place of the player, so that a stand comes to its end.
    void FellTheOld() {
        std::vector<AttackableObject*> old;
        for (AttackableObject* unit : AttackableObjectManager::GetAllObjects())
            if (unit->m_Spawner && KnightStands() &&
                unit->GetTimeAlive() > (unit->As<AttackableLargeEnemy>() ? kLifeOfAGiant : kLifeAtAStand))
                old.push_back(unit);
        for (AttackableObject* unit : old) {
            m_seen.erase(unit);
            unit->DespawnNow();
        }
    }

    // A wave that comes too late for a knight who runs. One that has only just set out when he falls, or it, is none.
    void NoteTheUnseen() {
        constexpr float kSettingOut = 5;  // seconds
        for (const auto& [spawner, wave] : m_waves)
            if (!wave.wasSeen && wave.end - wave.begin > kSettingOut)
                findings.try_emplace(spawner->Object().Path() + " is never seen", "any time");
    }

    std::map<std::string, std::string> findings;  // what, and where it was first seen
    std::map<std::string, Fault> faults;          // of what no soldier or machine can do
    float doorway = 0;  // metres from his spawner within which a soldier may come out of a painted door

private:
    struct Sighting {
        const Spawner* spawner;
        Vec3 place;
        float age;
        bool isVehicle;
        std::optional<Body> body;
        bool wasShown = false;  // never a drop pod: somebody may still climb out
        float crowded = 0;      // seconds that it has been inside another
        Vec3 forward;
        Vec3 turnedFrom;   // the place that it has kept to, give or take a circle,
        float turned = 0;  // and the degrees that it has turned there
    };

    struct Wave {
        float begin, end;      // seconds
        bool wasSeen = false;  // any of its units, at any time
    };

    void LookAt(const AttackableObject& unit, const Sighting* last) {
        const auto* soldier = unit.As<AttackableSmallHumanoid>();
        Sighting now{unit.m_Spawner, unit.GetPosition() + Math::kUp * (unit.ApproxHeight / 2), unit.GetTimeAlive(),
                     !soldier, BodyOf(unit)};
        const Player& knight = *Game::GetWalker();
        now.forward = unit.Object().Forward();
        now.turnedFrom = now.place;
        now.wasShown = !unit.As<AttackableOldDropPod>() && (unit.IsOnScreen() || (last && last->wasShown));
        if (last && !unit.As<AttackableOldDropPod>()) LookAtBody(unit, now, *last);
        if (!soldier && last) LookAtTraffic(now);
        m_seen[&unit] = now;
        Wave& wave = m_waves.try_emplace(now.spawner, Wave{m_seconds}).first->second;
        wave.end = m_seconds;
        wave.wasSeen = wave.wasSeen || IsInSight(now.place);
        if (unit.As<AttackableOldDropPod>()) return;
        if (!last) {
            const bool isNewPicture = glm::distance(m_lens, Global::GetMainCamera()->Object().Position()) > kCut;
            if (now.spawner->Object().Name() != "Troops" && !isNewPicture && IsInSight(now.place))
                Note("appears in sight", now);
            return;
        }
        if (unit.UnitID.ends_with("Foes") && now.age > kLifeAtAStand / 2 &&
            glm::dot(knight.GetPosition() - now.place, knight.Object().Forward()) > kBehind)
            Note("is left behind", now);
        if (KnightStands() && !HUD::IsCinematicViewActive() && !unit.IsFriendly() && !unit.UnitID.empty() &&
            !unit.IsOnScreen() && MayHaltForGood(unit))
            Note("halts outside of the picture", now);
        if (!soldier) return LookAtDriving(unit, now, *last);
        if (KnightStands() && soldier->GetMovementState() == AttackableSmallHumanoid::EMovementState::Holding &&
            now.age > kLifeAtAStand / 2) {
            if (!IsInSight(now.place)) Note("holds out of sight", now);
            if (!unit.UnitID.empty() && IsBehindTheKnight(now.place)) Note("holds behind the knight", now);
        }
        if (glm::distance(now.place, now.spawner->Object().Position()) >= doorway &&
            Physics::RaycastBetween(last->place, now.place, LayerHelper::StaticEnvLayerMask()))
            Note("walks through a wall", now);
    }

    void LookAtBody(const AttackableObject& unit, Sighting& now, const Sighting& last) {
        const auto* soldier = unit.As<AttackableSmallHumanoid>();
        const auto* giant = unit.As<AttackableLargeEnemy>();
        const float passed = now.age - last.age;
        if (giant && giant->GetState() != AttackableLargeEnemy::EState::Active) return now.body.reset();
        if (passed <= 0) return;
        using enum AttackableSmallHumanoid::EMovementState;
        if (soldier && (soldier->GetMovementState() == StandingStillAtSpawn ||
                        soldier->GetMovementState() == JumpOutOfVehicle || soldier->GetMovementState() == Jumping))
            return now.body.reset();

        if (glm::distance(now.place, last.place) > kSlack + (soldier ? kFastestSoldier : kFastestVehicle) * passed)
            NoteFault("leaps", now);

        const bool jostles = soldier && soldier->GetMovementState() == Pathfinding;  // for a place in cover
        const float turn = ZRMath::XZAngleBetweenVectors(last.forward, now.forward);
        // Who stands turns to one target after another. Between two of them he rests, and begins anew.
        const bool rests = soldier && soldier->GetMovementState() == Holding && std::abs(turn) < kStill;
        if (!jostles && !rests && glm::distance(last.turnedFrom, now.place) < kCircle) {
            now.turnedFrom = last.turnedFrom;
            now.turned = last.turned + turn;
        }
        if (std::abs(now.turned) > kFullTurns) NoteFault("runs in circles", now);

        if (!unit.TargetID().empty())
            for (const AttackableObject* target : AttackableObjectManager::GetActiveObjectsWithID(unit.TargetID()))
                if (target->Faction == unit.Faction) NoteFault("aims at its own side", now);

        if (!now.body) return;
        // Who is in the way of a knight that walks is trodden down.
        if (now.body->Meets(BodyOfTheKnight()) && !giant && (KnightStands() || !soldier))
            NoteFault("is inside the knight", now);
        if (now.body->Meets({Global::GetMainCamera()->Object().Position(), Vec3(0.5f), Quat()}))
            NoteFault("is inside the camera", now);
        for (const auto& [other, there] : m_seen) {
            if (!there.body || !there.body->Meets(*now.body)) continue;
            now.crowded = last.crowded + passed;
            if (now.crowded > kMoment) NoteFault("is inside " + there.spawner->Object().Name(), now, now.crowded);
            break;
        }
    }

    // Who has got away may still be on his path, and keep the knight waiting with nobody to shoot at.
    void LookForTheGone() {
        const bool isEmpty = std::ranges::none_of(
            m_seen, [](const auto& entry) { return entry.first->IsOnScreen() || !entry.second.wasShown; });
        const auto gone = std::ranges::find_if(m_seen, [](const auto& entry) { return !entry.first->UnitID.empty(); });
        const bool isWaitedFor = gone != m_seen.end() && KnightStands() && !HUD::IsCinematicViewActive();
        m_empty = isEmpty && isWaitedFor ? m_empty + Time::UnscaledDelta() : 0;
        if (m_empty > kEmptyStage) NoteFault("is waited for, but has left the picture", gone->second, m_empty);
    }

    void LookAtTheFallen() {
        for (const AttackableSmallHumanoid* soldier : Scenes::FindAll<AttackableSmallHumanoid>()) {
            if (!soldier->IsRunning() || !soldier->IsDead() || !soldier->m_Spawner) continue;
            const Vec3 place = soldier->GetPosition(), above = place + Math::kUp * 0.5f, depth = Math::kUp * kDeepest;
            if (Physics::RaycastBetween(above, place - depth, Scenery())) continue;
            // With nothing above him either he has been thrown off the quay.
            if (Physics::RaycastBetween(place + depth, place, Scenery()))
                NoteFault("sinks into the ground", {soldier->m_Spawner, place, soldier->GetTimeAlive(), false, {}});
        }
    }

    void LookAtDriving(const AttackableObject& unit, const Sighting& now, const Sighting& last) {
        if (glm::distance(now.place, Game::GetWalker()->GetCentre()) < kHull) Note("runs into the knight", now);
        const Vec3 below = unit.GetPosition() - Math::kUp * kBumper;
        const auto footing = Physics::RaycastBetween(now.place, below, Scenery() | LayerMask::Of(kDressingLayer));
        if (footing && footing->collider->Object().Name() == "Water") Note("drives through water", now);
        if (!now.body || !last.body) return;
        for (float side = -0.75f; side <= 0.75f; side += 0.25f) {  // close enough for a pole
            const auto front = [&](const Sighting& then) {
                Vec3 point = then.body->middle + then.body->rotation * (then.body->extents * Vec3(side, 0, kFront));
                point.y = then.place.y - unit.ApproxHeight / 2 + kBumper;
                return point;
            };
            const auto hit =
                Physics::RaycastBetween(front(last), front(now), Scenery() | LayerMask::Of(kDressingLayer));
            const bool isSolid = hit && !hit->collider->IsTrigger();  // the veil of a gate is not
            if (isSolid) Note("drives through " + hit->collider->Object().Parent()->Name(), now);
        }
    }

    void LookAtTraffic(const Sighting& now) {
        if (!now.body || !IsInSight(now.place)) return;
        const auto hull = [](Body body) {
            body.extents *= kFront;
            return body;
        };
        for (const auto& [other, there] : m_seen)
            if (there.isVehicle && there.body && hull(*there.body).Meets(hull(*now.body)))
                Note("runs into " + there.spawner->Object().Name(), now);
    }

    void CountWarnings() {
        const auto running = std::ranges::count_if(HUDThreatIndicator::ActiveInstances(), [](const auto& ring) {
            return ring && ring->IsRunningOrHolding() && ring->GetTimerValue() > 0;
        });
        if (running <= kMostWarnings) return;
        std::set<std::string> kinds;
        for (const auto& [unit, sighting] : m_seen) kinds.insert(unit->ScoreDefID);
        findings.try_emplace(
            fmt::format("{} runs {} warnings at once", Game::GetWalker()->GetSpline()->Object().Name(), running),
            fmt::format("point {}, with {}", Game::GetWalker()->GetFurthestSplinePointPassed(), fmt::join(kinds, " ")));
    }

    void Note(const std::string& what, const Sighting& sighting) {
        const SceneObject& spawner = sighting.spawner->Object();
        const std::string who = spawner.Path();
        const size_t section = who.find("Section/");
        const auto* site = spawner.GetAbove<KeyEventListener>();
        const Vec3 place = (site ? site->Object() : *spawner.Parent()).PointToLocal(sighting.place);
        findings.try_emplace(fmt::format("{} {}", section == who.npos ? who : who.substr(section + 8), what),
                             FormatValue(glm::round(place)) + " of its site");
    }

    void NoteFault(const std::string& what, const Sighting& sighting, float lasted = 0) {
        const std::string when = fmt::format("{:.0f} s, at {}", m_seconds, FormatValue(glm::round(sighting.place)));
        float& longest = faults.try_emplace(sighting.spawner->Object().Path() + " " + what, when).first->second.seconds;
        longest = std::max(longest, lasted);
    }

    float m_seconds = 0;
    Vec3 m_lens;        // the camera, a frame ago
    float m_empty = 0;  // seconds that nobody has been left to see
    std::map<const AttackableObject*, Sighting> m_seen;
    std::map<const Spawner*, Wave> m_waves;
};

void ExpectNoFaults(std::string_view where, const Eye& eye) {
    for (const auto& [what, fault] : eye.faults)
        ADD_FAILURE() << fmt::format("{}: {}, first after {}, for {:.1f} s", where, what, fault.when, fault.seconds);
}

TEST(PatrolStaging, NobodyComesOrGoesInPlainSightHidesOrDrivesThroughThings) {
    const int firstSeed = FromEnvironment("KNIGHT_STAGING_SEED", 1);
    MissionWorld mission;
    mission.Do("set fitting gear");
    std::map<std::string, std::string> findings;
    for (int seed = firstSeed; seed < firstSeed + FromEnvironment("KNIGHT_STAGING_PATROLS", 3); ++seed) {
        // A wide picture shows more than it should, a narrow one less.
        mission.Do(seed % 2 ? "size 1680 720" : "size 1024 768");
        mission.Do(fmt::format("patrol {} RS HB02", seed * kSeedStride));
        MakeDressingSolid();
        Eye eye;
        for (float played = 0; mission.Host().IsInActiveState(); played += kFrameTime) {
            ASSERT_LT(played, kLongestPatrol) << "patrol " << seed;
            mission.Knight().AddHP(mission.Knight().GetInitialHP());
            mission.GetEngine().Step(kFrameTime);
            eye.Look();
            eye.FellTheOld();
        }
        findings.merge(eye.findings);
        ExpectNoFaults(fmt::format("patrol {}", seed * kSeedStride), eye);
    }
    for (const auto& [what, where] : findings) ADD_FAILURE() << what << ", at " << where;
}

void FailWithoutEnd(MissionWorld& mission) {
    ADD_FAILURE() << "the mission never ends";
    mission.Do("finish careless 1");  // names who is left
}

// A test for each, so that they run side by side.
struct StoryStaging : testing::TestWithParam<const char*> {
    std::string level = GetParam();
};

INSTANTIATE_TEST_SUITE_P(Missions, StoryStaging, testing::ValuesIn(kMissions), [](const auto& run) {
    std::string name = run.param;
    return name.replace(name.find(' '), 1, "");
});

TEST(AllMissions, AreStaged) {
    const MissionWorld world;
    std::set<std::string> missions;
    for (const auto& level : GameData::GetInstance().GetLevels())
        for (const auto& challenge : level->GetChallenges())
            if (Scenes::CanLoad(challenge->GetFullGameplaySceneName()) && !challenge->IsPeriodicChallenge())
                missions.insert(level->GetID() + " " + challenge->GetID());
    EXPECT_EQ(missions, std::set<std::string>(kMissions.begin(), kMissions.end()));
}

// "Stop the …" goes on for a few kills more, and should not do so for long.
bool ShowsAFullBar() {
    return std::ranges::any_of(Scenes::FindAll<HUDObjectivePercentageBar>(), [](const HUDObjectivePercentageBar* bar) {
        return bar->IsRunning() && bar->Object().FindChild("Row/Bar/Fill")->Get<Image>()->FillAmount() == 1;
    });
}

// What is wrong with the stage of one fight, and where it was first seen. The automatic player has to fight, for the
// lessons' sake, so units that vanish are no finding; and in fitting gear, or he would not get to the end.
std::map<std::string, std::string> WatchFight(const std::string& level, std::string_view hand, int seed) {
    // Smoke, dust and the walls that a giant breaks hide a spawner, but stop no ray. The last knight has stood there as
    // a statue, the foreman has hung among the hulls, and the tank has been stranded on the bridge, where another takes
    // its place.
    constexpr std::array kVeiled = {"Square/Vanguard", "Square/Company", "Rubble/Ahead", "Wall/Giant",
                                    "Wall/Rocketeers", "Square/Knight",  "Slip/Foreman", "Rift/Tank",
                                    "Rift/MendedTank", "Toll/Giant"};
    std::map<std::string, std::string> findings;
    MissionWorld mission;
    mission.Do(fmt::format("seed {} \n rate 30 \n set fitting gear \n mission {} \n autoplay {}", seed, level, hand));
    MakeDressingSolid();
    Eye eye;
    eye.doorway = 7;
    int fullBar = 0;  // frames
    for (int frame = 0; !mission.Level().IsLevelEnding(); ++frame) {
        if (frame == kLongestPatrol * 30) {
            FailWithoutEnd(mission);
            break;
        }
        mission.Step();
        eye.Look();
        fullBar += ShowsAFullBar();
    }
    eye.NoteTheUnseen();
    if (fullBar > kLongestFullBar * 30)
        findings.emplace("its bar is full long before the goal is met", fmt::format("for {} s", fullBar / 30));
    for (const auto& [what, fault] : eye.faults)
        findings.emplace(what, fmt::format("{}, for {:.1f} s", fault.when, fault.seconds));
    for (const auto& [what, where] : eye.findings) {
        const auto says = [&](std::string_view words) { return what.find(words) != std::string::npos; };
        const bool isVeiled = std::ranges::any_of(kVeiled, says);
        if (says(" through ") || says("never seen") || (!isVeiled && (says("appears") || says("runs into"))))
            findings.emplace(what, where);
    }
    return findings;
}

TEST_P(StoryStaging, EveryWaveIsSeenButNobodyAppearsInPlainSightOrPassesThroughThings) {
    const int fights = FromEnvironment("KNIGHT_STAGING_FIGHTS", 1), seed = FromEnvironment("KNIGHT_STAGING_SEED", 1);
    for (const char* hand : {"careless", "skilled"}) {
        std::map<std::string, std::vector<std::string>> findings;
        const auto watch = [&](int fight) {
            for (const auto& [what, where] : WatchFight(level, hand, seed + fight))
                findings[what].push_back(fmt::format("{} (seed {})", where, seed + fight));
        };
        for (int fight = 0; fight < fights; ++fight) watch(fight);
        // In one fight of dozens luck brings something about that no stage can rule out. It does not do so twice.
        if (fights == 1 && !findings.empty()) {
            watch(1);
            std::erase_if(findings, [](const auto& finding) { return finding.second.size() == 1; });
        }
        for (const auto& [what, places] : findings)
            ADD_FAILURE() << fmt::format("{}, {}: {}, {} times: {}", level, hand, what, places.size(),
                                         fmt::join(places, "; "));
    }
}

enum class Ending { AsItComes, Victory };

// Whoever rests for long would lose the mission before its last fights.
void MeetWhatCanBeLost() {
    for (Objective* goal : Scenes::FindAll<Objective>()) {
        const auto* limit = dynamic_cast<ObjectiveTimeLimit*>(goal);
        const bool isSurvival = limit && limit->m_TimerType == ETimeLimitType::SurviveTheTimer;
        if (goal->IsActive() && !isSurvival && !dynamic_cast<ObjectiveKillUnits*>(goal))
            goal->ObjectiveEnded(EObjectiveState::Success);
    }
}

void ExpectNobodyHides(const std::string& level, int seed, Ending ending) {
    constexpr int kRest = 20 * 30, kFight = 6 * 30;  // frames
    MissionWorld mission;
    mission.Do(fmt::format("size 800 600 \n seed {} \n rate 30 \n set fitting gear \n mission {} \n autoplay careless",
                           seed, level));
    Eye eye, watching;
    const auto step = [&] {
        mission.Knight().AddHP(mission.Knight().GetInitialHP());
        if (ending == Ending::Victory) MeetWhatCanBeLost();
        mission.Step();
        if (ending == Ending::AsItComes) watching.Look();  // past a defeat the road has no room for all that drives
    };
    for (int frame = 0; !mission.Level().IsLevelEnding(); ++frame) {
        if (frame == kLongestPatrol * 30) return FailWithoutEnd(mission);
        step();
        if (frame % kFight != 0 || !KnightStands()) continue;
        mission.Do("autoplay off");
        for (int rested = 0; rested < kRest && !mission.Level().IsLevelEnding() && KnightStands(); ++rested) step();
        for (int look = 0; look < 2; ++look) eye.Look();  // the first only meets them
        mission.Do("autoplay careless");
    }
    EXPECT_TRUE(ending == Ending::AsItComes || mission.Level().GetLevelOutcome() == LevelOutcome::Success);
    ExpectNoFaults(level + ", held fire", watching);
    std::erase_if(watching.findings, [](const auto& finding) { return !finding.first.ends_with("the picture"); });
    eye.findings.merge(watching.findings);
    for (const auto& [what, where] : eye.findings)
        if (what.ends_with("behind the knight") || what.ends_with("the picture"))
            ADD_FAILURE() << level << ": " << what << ", at " << where;
}

TEST_P(StoryStaging, NobodyHidesBehindAKnightThatWaitsForHim) {
    ExpectNobodyHides(level, 1, Ending::AsItComes);
    for (int seed : {2, 3}) ExpectNobodyHides(level, seed, Ending::Victory);
}

TEST(MatchStaging, NobodyStandsInAnotherOrPassesThroughThings) {
    MissionWorld mission;
    mission.Do("set player past HB02 \n seed 2 \n rate 30");
    BeginMatch(mission, RivalOfThePrologue("Ash"));
    mission.Do("autoplay careless");
    MakeDressingSolid();
    Eye eye;
    for (int frame = 0; !mission.Level().IsLevelEnding(); ++frame) {
        ASSERT_LT(frame, kLongestPatrol * 30);
        mission.Step();
        eye.Look();
    }
    ExpectNoFaults("match", eye);
    for (const auto& [what, where] : eye.findings)
        if (what.find(" through ") != what.npos || what.find("runs into") != what.npos)
            ADD_FAILURE() << what << ", at " << where;
}

// What is on the way makes for a point well ahead on its path. Where that turns back too sharply it meets that point
// and stands still, or loses its path for good.
TEST_P(StoryStaging, EveryVehicleKeepsToItsWay) {
    constexpr int kRide = 60 * 60;  // frames
    constexpr float kLongest = 3;   // seconds of its life, since a lesson can stop the time
    constexpr float kCrawl = 1;     // metres, and metres per second
    constexpr float kAstray = 60;   // metres from the nearest point of its path
    MissionWorld mission;
    mission.Do("rate 60 \n mission " + level);
    MakeDressingSolid();
    Eye eye;  // in a fight most fall before their way ends
    const auto step = [&] {
        mission.Knight().GetMovement().RequestSpeed(EPlayerMovementSpeed::Pause);
        mission.Knight().AddHP(mission.Knight().GetInitialHP());
        mission.Step();
        eye.Look();
    };
    for (Spawner* spawner : Scenes::FindAll<Spawner>()) {
        const SceneObject* unit = spawner->GetSelectedTemplate();
        if (!unit || !unit->Get<BehaviourHandlerWaypointMovement>()) continue;
        spawner->BeginSpawning();
        while (!spawner->ProcessSpawning()) step();
    }

    struct Stay {
        Vec3 place;
        float since;
    };
    std::map<const AttackableObject*, Stay> stays;
    std::set<std::string> findings;
    for (int frame = 0; frame < kRide; ++frame) {
        step();
        for (const AttackableObject* unit : AttackableObjectManager::GetAllObjects()) {
            const auto* movement = unit->Object().Get<BehaviourHandlerWaypointMovement>();
            const bool drives = movement && unit->m_Spawner && movement->IsEnabled() && movement->Speed() > kCrawl;
            const Stay now{unit->GetPosition(), unit->GetTimeAlive()};
            Stay& stay = stays.try_emplace(unit, now).first->second;
            if (!drives || glm::distance(stay.place, now.place) > kCrawl) stay = now;
            if (now.since - stay.since > kLongest)
                findings.insert(unit->m_Spawner->Object().Path() + " drives on the spot");
            if (!drives) continue;
            const auto isAway = [&](const SpawnerPathPoint& point) {
                return glm::distance(unit->m_Spawner->Object().PointToWorld(point.m_vPos), unit->GetPosition()) >
                       kAstray;
            };
            if (std::ranges::all_of(unit->m_Spawner->GetPoints(), isAway))
                findings.insert(unit->m_Spawner->Object().Path() + " loses its way");
        }
    }
    for (const auto& [what, where] : eye.findings)
        if (what.find(" drives through ") != what.npos) findings.insert(what + ", at " + where);
    for (const std::string& what : findings) ADD_FAILURE() << level << ": " << what;
}

// Between two rays that fall on either side of the seam.
void ExpectLevelGround(Vec3 join) {
    const auto heightAt = [](Vec3 place) {
        float lowest = std::numeric_limits<float>::max();
        for (const RayHit& hit : Physics::RaycastAll({place + Math::kUp * 50.f, -Math::kUp}))
            if (hit.collider->Object().Name() == "Ground") lowest = std::min(lowest, hit.point.y);
        return lowest;
    };
    for (float x = -96; x <= 96; x += 8)
        for (float z : {-0.1f, 0.1f})
            EXPECT_NEAR(heightAt(join + Vec3(x, 0, z)), 0, 0.15f) << "a gap or a step at " << x << " " << z;
}

// For the knight's feet and shoulders, and for the camera.
void ExpectClearWay(const GameSpline& path) {
    constexpr float kStep = 4;  // metres
    const auto placeAt = [&](float distance, Vec2 offset) {
        const GameSplineSample sample = path.SampleAtDistance(distance);
        return sample.vPos + Math::LookRotation({sample.vDir.x, 0, sample.vDir.z}) * Vec3(offset, 0);
    };
    for (float distance = 0; distance < path.GetTotalLength(); distance += kStep)
        for (Vec2 offset : {Vec2(-4, 0.6f), Vec2(4, 0.6f), Vec2(-6, 9), Vec2(0, 12), Vec2(6, 9), Vec2(8, 15.5f)})
            if (const auto hit =
                    Physics::RaycastBetween(placeAt(distance, offset), placeAt(distance + kStep, offset), Scenery()))
                ADD_FAILURE() << hit->collider->Object().Path() << " is in the way, " << distance << " m along "
                              << path.Object().Name() << ", at " << FormatValue(offset);
}

TEST(PatrolJoins, EverySectionFitsEveryOtherThatMayFollowIt) {
    MissionWorld mission;
    TestGame::Tuning().Patrols.TwoMidSectionCountChanceChapter8Plus = 1;
    const std::string last = GameData::GetInstance().GetLevels().back()->GetID();
    const PatrolPools pools = Template::Find("mission/Patrol")->Get<PatrolManager>()->GetPools();
    const size_t pairs = pools.middles.size() * (pools.starts.size() + pools.middles.size() - 1 + pools.ends.size());

    std::set<std::tuple<PatrolPlan::Pool, int, PatrolPlan::Pool, int>> seen;
    for (int seed = 1; seen.size() < pairs; ++seed) {
        ASSERT_LT(seed, 2000);
        const PatrolPlan plan =
            PatrolPlan::Draw(seed, pools, {.drawsFaction = true, .referenceLevel = last, .twoMidSectionChance = 1});
        const size_t before = seen.size();
        for (auto next = plan.sections.begin() + 1; next != plan.sections.end(); ++next)
            seen.emplace(next[-1].pool, next[-1].index, next->pool, next->index);
        if (seen.size() == before) continue;

        mission.Do(fmt::format("patrol {} RS {}", seed, last));
        ASSERT_EQ(PatrolManager::GetInstance()->GetPlan(), plan);
        const GameSpline* left = nullptr;
        for (const GameSpline* path : PatrolManager::GetInstance()->GetGameSplines()) {
            ExpectClearWay(*path);
            if (left) {
                SCOPED_TRACE(left->Object().Name() + " to " + path->Object().Name());
                const GameSplineSample end = left->SampleAtDistance(left->GetTotalLength()),
                                       start = path->SampleAtDistance(0);
                EXPECT_LT(glm::distance(end.vPos, start.vPos), 0.1f);
                EXPECT_GT(glm::dot(Math::Normalized(end.vDir * Vec3(1, 0, 1)), start.vDir), 0.99f);
                EXPECT_NEAR(start.vPos.x, 0, 0.1f) << "the mood's land is laid out round a straight line of joins";
                ExpectLevelGround(start.vPos);
            }
            left = path;
        }
    }
}

}  // namespace
}  // namespace patrol_staging_test
