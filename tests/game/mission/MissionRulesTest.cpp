/*
 * Reads missions and patrol layouts as data, without playing them, and fails where one breaks a
 * rule of mission design. The test of missions loads the scenes one after another, and the test of
 * patrols goes through the sections of the patrol template. Both hand a root object to Script,
 * whose constructor follows the paths and event sequences in order and keeps running tallies of
 * units, objectives, music and the knight's halt. CheckOrders judges the waypoints of single
 * spawners. Names and radio lines gather in the fixture across layouts or scenes, and the lines
 * are measured at the end in each supported language.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>
#include <span>

#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/text/Utf8.h"
#include "game/combat/AttackableObject.h"
#include "game/enemies/BehaviourHandlerAnimatedAttack.h"
#include "game/enemies/infantry/AttackableOldDropPod.h"
#include "game/enemies/infantry/AttackableSmallHumanoid.h"
#include "game/foundation/text/GameText.h"
#include "game/hud/HUDMissionDialog.h"
#include "game/mission/host/CutsceneSequencer.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/host/GameplayRoot.h"
#include "game/mission/host/LevelActions.h"
#include "game/mission/patrol/PatrolManager.h"
#include "game/mission/patrol/PatrolSection.h"
#include "game/mission/patrol/PatrolSpawner.h"
#include "game/mission/scripting/KeyEventListener.h"
#include "game/mission/scripting/Objectives.h"
#include "game/mission/scripting/SpawnSequencer.h"
#include "game/presentation/audio/AudioBankSetup.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "tests/support/TestGame.h"

// The rules at the end of docs/missions.md.
namespace mission_rules_test {
namespace {

constexpr float kLeastSpacing = 10;  // metres
// The first checkpoint must lie before this distance along the path. It also stands in for a
// missing checkpoint, which then fails because 60 is not less than 60.
constexpr float kEarly = 60;
// How far a duel may carry the knight beyond its stop, in metres, as is the next.
constexpr float kDuelCharge = 30;
constexpr float kDuelRoom = 70;
// Stands for the supply of a sequence that does not run in the standard mode. It is a plain
// number, so that sums and comparisons work on it as on any other count.
constexpr int kEndless = 1000;  // units, as is the next
constexpr int kMany = 10;
// A line that stays for 4 seconds may have up to 80 letters.
constexpr float kFastestReading = 20;  // letters a second
// Of 12 units a goal must ask for at least 8.4, so 9 pass and 8 do not.
constexpr float kNearlyAll = 0.7f;     // share of the units, where there are many

using UnitCounts = std::map<std::string, int>;  // by unit ID

template <class T>
std::vector<T*> AllBelow(const SceneObject& root) {
    // Objects that are switched off count too. A patrol layout is itself inactive, and a script
    // may turn parts of a scene on later.
    return root.GetAllBelow<T>(Hidden::Include);
}

void CountUnits(SpawnerBase* source, int times, UnitCounts& counts) {
    // Follows a source down to the spawners behind it. Each unit of a spawner gives the orders at
    // its waypoints, so a spawner of 2 whose waypoint names a spawner of 3 adds 2 and then 2 * 3 =
    // 6. A source that is null or of another kind adds nothing. Sources must not lead back to
    // themselves, or the recursion would not end.
    if (const auto* sequence = dynamic_cast<SpawnSequencer*>(source))
        for (const SpawnSequenceEvent& event : sequence->Events)
            CountUnits(event.Spawner, sequence->Mode == ESpawnSequencerMode::Standard ? times : kEndless, counts);
    auto* spawner = dynamic_cast<Spawner*>(source);
    if (!spawner) return;
    counts[spawner->GetUnitID()] += times * spawner->GetNumberToSpawn();
    for (const SpawnerWaypoint& waypoint : spawner->GetWaypoints())
        for (const WaypointCommand& command : waypoint.lWaypointCommand)
            CountUnits(command.GetObjParam<SpawnerBase>(), times * spawner->GetNumberToSpawn(), counts);
}

int CountListed(const UnitCounts& counts, const std::vector<std::string>& ids) {
    int sum = 0;
    // An ID matches when a listed text occurs anywhere in it, so "Grunt" covers both "GruntLeft"
    // and "GruntRight". An empty list covers all units, and a unit that matches several texts is
    // counted once.
    for (const auto& [unitID, count] : counts)
        if (ids.empty() || std::ranges::any_of(ids, [&](auto& id) { return unitID.find(id) != std::string::npos; }))
            sum += count;
    return sum;
}

bool OffersADuel(SpawnerBase* source) {
    // A sequence offers a duel if one of its events does, at whatever depth. Spawners that are
    // called from waypoints are not followed here.
    if (const auto* sequence = dynamic_cast<SpawnSequencer*>(source))
        return std::ranges::any_of(sequence->Events, OffersADuel, &SpawnSequenceEvent::Spawner);
    auto* spawner = dynamic_cast<Spawner*>(source);
    return spawner && std::ranges::any_of(spawner->GetWaypoints(), [](const SpawnerWaypoint& waypoint) {
               return waypoint.HasCommand(EWPCommand::Melee);
           });
}

// Whether the unit stands while it fires that weapon.
bool HaltsToFire(const SceneObject* unit, EWPCommand weapon) {
    // A spawner without a selected template has no unit to ask, and its firing then does not count
    // as a halt.
    if (!unit) return false;
    return std::ranges::any_of(unit->GetAllBelow<BehaviourHandlerAnimatedAttack>(Hidden::Include), [&](auto* attack) {
        return attack->StopWhenAttack &&
               BehaviourHandlerAttack::GetEWPCommandForWeaponType(attack->WeaponType) == weapon;
    });
}

void CheckOrders(Spawner& spawner) {
    // Walks the waypoints in the order in which the unit meets them. The halt without end is
    // carried from one waypoint to the next, while the pause is forgotten at each.
    SCOPED_TRACE(spawner.Object().Path());
    const SceneObject* unit = spawner.GetSelectedTemplate();
    const bool isSoldier = unit && unit->Get<AttackableSmallHumanoid>();
    bool standsForGood = false;
    for (SpawnerWaypoint& waypoint : spawner.GetWaypoints()) {
        // Asked before the waypoint's own orders are read, so an endless halt may close the route
        // but may not have orders at a later waypoint.
        EXPECT_FALSE(standsForGood && !waypoint.lWaypointCommand.empty()) << "an order lies behind a halt without end";
        // A waypoint with subscriptions can be left when a key event calls, so a pause there has
        // an end even if it names none.
        const bool isCalledOn = !waypoint.GetKeyEventResponder().GetKeyEventSubs().empty();
        bool paused = false;
        for (const WaypointCommand& command : waypoint.lWaypointCommand) {
            const float number = command.fCommandParam;
            // Endless bursts hold the unit for good if it stands while it fires that weapon. A
            // unit that fires on the move goes on to its next waypoint.
            if (number == BehaviourHandlerAttack::kEndlessBursts && HaltsToFire(unit, command.eWaypointCommand))
                standsForGood = true;
            if (command.eWaypointCommand == EWPCommand::Pause) {
                paused = true;
                // A pause of 5 ends by itself. A pause of 0 lasts until an event calls the unit
                // on, and without a subscription it lasts for good.
                standsForGood = number == 0 && !isCalledOn;
            }
            if (command.eWaypointCommand != EWPCommand::SetMovementSpeed) continue;
            // A new speed sets the unit going again, so orders behind it can be reached.
            standsForGood = false;
            EXPECT_TRUE(!paused || isSoldier || number == 1) << "the end of the pause takes this speed back";
        }
    }
}

bool Pauses(GameSplineControlPoint& point) {
    // One action that pauses is enough, even if a later action in the same list lets the knight go
    // on.
    return std::ranges::any_of(point.GetLevelActions(), [](const auto& action) {
        const auto* speed = dynamic_cast<const LevelAction_PlayerSpeed*>(action.get());
        return speed && speed->m_targetSpeed == EPlayerMovementSpeed::Pause;
    });
}

// Reads the script of a mission, or of a patrol's layout, in the order in which the knight meets it.
class Script {
public:
    explicit Script(const SceneObject& root, UnitCounts scenery = {}) : m_root(root), m_spawned(std::move(scenery)) {
        // Units that stand in the scene from the start join those of the scenery in m_spawned.
        // They stay out of m_alive and m_justSpawned, which hold what the script itself has
        // spawned.
        for (const AttackableObject* unit : AllBelow<AttackableObject>(root)) ++m_spawned[unit->UnitID];
        for (GameSpline* path : AllBelow<GameSpline>(root)) {
            CheckListenersAlong(*path);
            ReadPath(*path);
        }
        // Sequences that wait for a key event are read after the paths, since their moment does
        // not follow from their place in the scene. The tallies of units, objectives and music
        // carry over from the paths.
        for (LevelActionSequencer* sequence : AllBelow<LevelActionSequencer>(root)) {
            if (sequence->m_Trigger != SequencerTrigger::KeyEvent) continue;
            SCOPED_TRACE(sequence->Object().Name());
            // An event for reaching a point tells where the knight is. Its number counts from one,
            // so 3 means GetControlPoint(2), taken on the path read last. Any other event leaves
            // the point unknown, and a duel in such a list fails for that reason.
            const auto* reached = dynamic_cast<const KeyEvent_PlayerReachedPoint*>(
                FindEvent(sequence->m_KeyEventListenerID, sequence->m_KeyEventID));
            m_point = reached ? m_path->GetControlPoint(reached->m_playerSplinePoint - 1) : nullptr;
            // Without a place, a wait in this list is not checked against its box, and a
            // checkpoint in it fails.
            m_place.reset();
            m_paused = false;
            m_justSpawned.clear();
            m_isSwitchedOn = IsSwitchedOn(sequence->Object());
            Read(sequence->GetLevelActions());
        }
        // Comes last because it compares the goals with the sums over all paths and sequences.
        CheckSupplyOfUnits();
    }

    std::optional<float> firstCheckpoint;  // metres along the path
    // Counts the timers in lists whose objects are active all the way up to the root, as the
    // others would not run.
    int scoredStops = 0;
    std::set<std::pair<std::string, float>> radioLines;  // texts, and the seconds that they stay

private:
    bool IsSwitchedOn(const SceneObject& object) const {
        // The root counts as switched on whatever its own state, because a patrol layout is stored
        // inactive. The object must lie below the root, as the climb through the parents ends
        // there.
        return &object == &m_root || (object.IsActive() && IsSwitchedOn(*object.Parent()));
    }

    // Of two that hold the knight, one lets go of all who wait for it, and the mission stands still.
    void CheckListenersAlong(GameSpline& path) const {
        const std::vector<KeyEventListener*> listeners = AllBelow<KeyEventListener>(m_root);
        // Tries the path metre by metre, so an overlap shorter than a metre can slip through. The
        // assertion leaves this method at the first overlap, and the rest of the script is still
        // read.
        for (float metres = 0; metres < path.GetTotalLength(); ++metres) {
            const Vec3 knight = path.SampleAtDistance(metres).vPos;
            std::vector<std::string> around;
            for (const KeyEventListener* box : listeners)
                if (box->Contains(knight)) around.push_back(box->GetID());
            ASSERT_LE(around.size(), 1) << "listeners overlap on " << path.Object().Name() << " at " << knight.x << " "
                                        << knight.z << ": " << testing::PrintToString(around);
        }
    }

    void ReadPath(GameSpline& path) {
        m_path = &path;
        const GameSplineControlPoint* previous = nullptr;
        for (GameSplineControlPoint& point : path.GetControlPoints()) {
            SCOPED_TRACE(testing::Message() << path.Object().Name() << ", point " << point.m_iControlPoint);
            // The first point of a path has no neighbour behind it to keep its distance from.
            if (previous) {
                EXPECT_GE(glm::distance(point.m_vPos, previous->m_vPos), kLeastSpacing);
            }
            previous = m_point = &point;
            // Points are stored relative to their path, but listeners are asked in world space.
            m_place = path.Object().PointToWorld(point.m_vPos);
            m_distance = point.m_fDistance;
            // The knight comes to each point on the move, so a halt at the point before has ended
            // by then.
            m_paused = false;
            m_justSpawned.clear();
            Read(point.GetLevelActions());
        }
    }

    void Read(const LevelActionList::Items& actions) {
        // Takes the actions in order, because each is judged by what came before it. A cutscene
        // brings its own list back through this method. That inner list shares the halt, the units
        // and the music with the outer one, but counts its checkpoints for itself.
        bool revivesInSilence = false;
        int checkpoints = 0;
        for (const auto& item : actions) {
            LevelAction* action = item.get();
            if (auto* speed = dynamic_cast<LevelAction_PlayerSpeed*>(action))
                m_paused = speed->m_targetSpeed == EPlayerMovementSpeed::Pause;
            if (auto* spawn = dynamic_cast<LevelAction_Spawn*>(action)) Read(*spawn);
            if (auto* wait = dynamic_cast<LevelAction_Wait*>(action)) Read(*wait);
            if (auto* order = dynamic_cast<LevelAction_Objective*>(action)) Read(*order);
            if (auto* scene = dynamic_cast<LevelAction_Cutscene*>(action)) Read(*scene);
            if (auto* line = dynamic_cast<LevelAction_MissionDialog*>(action)) Read(*line);
            if (auto* sound = dynamic_cast<LevelAction_SFX*>(action)) CheckSound(sound->m_sZRAudioID);
            if (dynamic_cast<LevelAction_Checkpoint*>(action)) {
                ReadCheckpoint();
                ++checkpoints;
                // Matters once the script has started some music. A track must then follow the
                // checkpoint in the same list, and one that stands before it does not help. A
                // checkpoint ahead of the first music passes.
                revivesInSilence = m_hasMusic;
            }
            if (auto* music = dynamic_cast<LevelAction_PlayMusic*>(action)) {
                CheckTrack(music->sMusicID);
                revivesInSilence = false;
                m_hasMusic = true;
            }
            if (dynamic_cast<LevelAction_PlayerStopTimer*>(action) && m_isSwitchedOn) ++scoredStops;
        }
        EXPECT_FALSE(revivesInSilence) << "no music follows the checkpoint";
        EXPECT_LE(checkpoints, 1) << "a revive goes on after the first";
    }

    void Read(const LevelAction_Spawn& spawn) {
        // A missing spawner is noted and reading goes on, since the counting below accepts null.
        EXPECT_TRUE(spawn.m_Spawner);
        // The same units enter three tallies with different ends: m_spawned serves the supply of
        // the goals, m_alive loses a group when the script waits for its death, and m_justSpawned
        // is emptied by the next timed wait.
        for (UnitCounts* counts : {&m_spawned, &m_alive, &m_justSpawned}) CountUnits(spawn.m_Spawner, 1, *counts);
        if (OffersADuel(spawn.m_Spawner)) CheckRoomForADuel();
    }

    // The knight meets its opponent where it stands, or else at its next stop.
    void CheckRoomForADuel() {
        ASSERT_TRUE(m_point) << "nothing says where the knight is when its opponent comes";
        // The span begins with the point where the knight is now, so its first element is the stop
        // of a knight who already stands. Otherwise the search starts one further on.
        const std::span ahead = std::span(m_path->GetControlPoints()).subspan(m_point->m_iControlPoint);
        const auto stop = m_paused ? ahead.begin() : std::find_if(ahead.begin() + 1, ahead.end(), Pauses);
        ASSERT_TRUE(stop != ahead.end()) << "the knight does not stop for its duel";
        // On a path of 200 metres a stop at 130 leaves exactly the 70 that are needed, and one at
        // 131 leaves too little.
        EXPECT_GE(m_path->GetTotalLength() - stop->m_fDistance, kDuelRoom) << "the path ends too soon after a duel";
        // With a stop at 100, a point at 130 that has actions fails and one at 131 passes. Points
        // without actions may lie anywhere.
        for (auto point = stop + 1; point != ahead.end(); ++point)
            EXPECT_TRUE(point->GetLevelActions().empty() || point->m_fDistance - stop->m_fDistance > kDuelCharge)
                << "a duel carries the knight past the actions of point " << point->m_iControlPoint;
    }

    void Read(const LevelAction_Wait& wait) {
        // A wait for mere time gives units that were just spawned the chance to appear, so a wait
        // for their death may follow it. There is no event to look up in this case.
        if (wait.Condition == ELevelAction_WaitCondition::None) return m_justSpawned.clear();
        const KeyEvent* event = FindEvent(wait.KeyEventListenerID, wait.KeyEventID);
        // An event was found, so its listener exists and can be followed below. A knight who walks
        // may still enter the box later, and so the place is checked for a standing knight alone.
        if (event && m_paused && m_place) {
            EXPECT_TRUE(FindListener(wait.KeyEventListenerID)->Contains(*m_place))
                << "the knight waits outside " << wait.KeyEventListenerID;
        }
        if (const auto* death = dynamic_cast<const KeyEvent_UnitDestroyed*>(event)) {
            // With no timed wait since the spawn, the group might not be there yet and would pass
            // for destroyed.
            EXPECT_FALSE(m_justSpawned.contains(death->m_UnitID))
                << "no short wait after the spawn of " << death->m_UnitID;
            // Once the script has waited for the death, nobody of the group is left for a later
            // checkpoint to lose.
            m_alive.erase(death->m_UnitID);
        }
        // An objective that the script has seen completed no longer stands in the way of a
        // checkpoint.
        if (const auto* met = dynamic_cast<const KeyEvent_ObjectiveCompleted*>(event))
            m_running.erase(met->m_Objective);
    }

    void Read(const LevelAction_Objective& order) {
        ASSERT_TRUE(order.m_Objective);
        const auto* bar = order.m_Objective->As<ObjectiveHealthBar>();
        if (order.m_Action == LevelAction_Objective::EObjectiveLevelAction::End) {
            m_running.erase(order.m_Objective);
            // Each entry is wrapped as a list of one, so that the same matching of names decides
            // here as in the counts. Once the entries are gone, a later health bar for units of
            // that name can begin at zero again.
            if (bar)
                std::erase_if(m_spawned, [&](const auto& units) { return CountListed({units}, bar->m_unitIDs) > 0; });
            return;  // whoever was saved has left, and others may come under that name
        }
        m_running.insert(order.m_Objective);
        if (bar) {
            // The tally includes the scenery and the units placed in the scene, so a bar cannot be
            // given to anyone who stands there from the start.
            EXPECT_EQ(CountListed(m_spawned, bar->m_unitIDs), 0) << "a health bar begins after its units";
        }
    }

    void Read(const LevelAction_Cutscene& scene) {
        ASSERT_TRUE(scene.m_Cutscene);
        // A cutscene in which the enemies do not attack needs a knight who has already been told
        // to pause.
        EXPECT_TRUE(scene.m_Cutscene->m_EnemiesAttack || m_paused) << "the knight walks on without steering";
        for (const FightSequence_TimelineAction& moment : scene.m_Cutscene->m_FSActions)
            if (moment.m_action == FSAction::SFX) CheckSound(moment.m_audioID);
        // What the scene spawns, waits for or plays counts as if it stood in the outer list.
        Read(scene.m_Cutscene->GetLevelActions());
    }

    void Read(const LevelAction_MissionDialog& line) {
        // Lines without a set time are left out, since there is nothing to measure them against. A
        // text used with two durations is kept twice, and the shorter one decides.
        if (line.m_eDialogTTL != EMissionDialogPositionTimeToLive::None)
            radioLines.emplace(line.m_sDialogTextID, HUDMissionDialog::GetTimeFromEnumDuration(line.m_eDialogTTL));
    }

    static void CheckSound(const std::string& id) {
        EXPECT_TRUE(ZRAudio::GetInstance()->GetLoadedSounds().contains(id)) << "no bank has the sound " << id;
    }

    static void CheckTrack(const std::string& id) {
        // Starts the track in earnest and then asks which one is on. The fade-out of zero keeps an
        // earlier track from still holding the place.
        ZRMusic::GetInstance()->PlayMusic(id, true, 1, /*fTimeToFadeOut=*/0);
        EXPECT_EQ(ZRMusic::GetInstance()->PlaceAfterFade(0).musicID, id) << "there is no such track";
    }

    void ReadCheckpoint() {
        // The first point lies at distance 0 and is ruled out by the second condition. A list that
        // was started by a key event has no place and is ruled out by the first.
        EXPECT_TRUE(m_place && m_distance > 0) << "a checkpoint belongs to a control point after the first";
        // Later checkpoints leave the value alone: after 40 and 120 it is still 40.
        firstCheckpoint = firstCheckpoint.value_or(m_distance);
        for (const Objective* objective : m_running) {
            // Objectives of other kinds do not depend on units and may be running when the knight
            // is revived. For these two, the script must have waited for the death of each listed
            // group that it spawned.
            const auto* units = objective->As<ObjectiveOfUnits>();
            const auto* bar = objective->As<ObjectiveHealthBar>();
            if (units || bar) {
                EXPECT_EQ(CountListed(m_alive, units ? units->m_UnitIDs : bar->m_unitIDs), 0)
                    << "a revive would lose units of " << objective->Object().Name();
            }
        }
    }

    // A single named target needs no spare, nor do those whose deaths the script waits for.
    void CheckSupplyOfUnits() const {
        for (const ObjectiveKillUnits* goal : AllBelow<ObjectiveKillUnits>(m_root)) {
            // The flag adds one unit to the demand. A goal of 5 kills needs 6 units if some of
            // them are never waited for, and 5 if the script waits for them all.
            const bool needsSpare = goal->m_KillsRequired > 1 && CountListed(m_alive, goal->m_UnitIDs) > 0;
            const int units = CountListed(m_spawned, goal->m_UnitIDs);
            EXPECT_GE(units, goal->m_KillsRequired + needsSpare) << goal->Object().Name();
            if (units >= kMany) {
                EXPECT_GE(goal->m_KillsRequired, kNearlyAll * units) << goal->Object().Name() << " is met too early";
            }
            ExpectNoPods(*goal);
        }
        // The comparison is strict: with 3 units to stop and 2 misses allowed, at least 6 must
        // come, so that both misses still leave one to spare.
        for (const ObjectiveStopUnits* goal : AllBelow<ObjectiveStopUnits>(m_root))
            EXPECT_GT(CountListed(m_spawned, goal->m_UnitIDs), goal->m_NumUnitsToStop + goal->m_MissesAllowed)
                << goal->Object().Name();
    }

    // One may be shot or lift off. A goal that counted it would be met with men left, or never.
    void ExpectNoPods(const ObjectiveKillUnits& goal) const {
        for (Spawner* spawner : AllBelow<Spawner>(m_root)) {
            const SceneObject* unit = spawner->GetSelectedTemplate();
            if (!unit || !unit->Get<AttackableOldDropPod>()) continue;
            // The ID is put into a list of one to reuse the matching of names. A goal that lists
            // no units counts everybody, and therefore fails as soon as the script has a pod.
            EXPECT_EQ(CountListed({{spawner->GetUnitID(), 1}}, goal.m_UnitIDs), 0)
                << goal.Object().Name() << " counts the pod of " << spawner->Object().Path();
        }
    }

    KeyEventListener* FindListener(const std::string& id) const {
        // Stays silent when nothing is found and leaves the report to FindEvent. The first match
        // will do, because ClaimNames lets no ID occur twice.
        for (KeyEventListener* listener : AllBelow<KeyEventListener>(m_root))
            if (listener->GetID() == id) return listener;
        return nullptr;
    }

    const KeyEvent* FindEvent(const std::string& listenerID, const std::string& eventID) const {
        // The event belongs to its listener. If either name is wrong, the failure is recorded and
        // null returned, so callers must cope with null and the rest of the script is still read.
        if (KeyEventListener* listener = FindListener(listenerID))
            for (const auto& event : listener->GetKeyEventsList())
                if (event->GetID() == eventID) return event.get();
        ADD_FAILURE() << "there is no event " << listenerID << "." << eventID;
        return nullptr;
    }

    // The script points into the scene and the objects below this root, so it must not be used
    // after they are gone.
    const SceneObject& m_root;
    GameSpline* m_path = nullptr;
    const GameSplineControlPoint* m_point = nullptr;  // the last that the knight has passed, if that is known
    // In world space, and empty while the knight's place is unknown.
    std::optional<Vec3> m_place;                      // of the control point
    float m_distance = 0;
    bool m_paused = false;
    bool m_isSwitchedOn = true;  // the list that is being read
    bool m_hasMusic = false;
    UnitCounts m_spawned, m_alive, m_justSpawned;
    // Begun by the script and neither ended nor seen completed so far.
    std::set<const Objective*> m_running;
};

// The path must have at least one control point.
bool EndsInAPause(GameSpline& path) { return Pauses(path.GetControlPoints().back()); }

struct MissionRulesTest : TestGame {
    // With the music, and the sounds that every mission brings.
    MissionRulesTest() {
        // The checks of sounds and tracks ask objects that are shared by the whole game, and these
        // have to outlive each scene that the tests load.
        Template::Find("audio/Audio")->Copy().KeepAcrossScenes();
        AudioBankSetup::InitializeOn(*Template::Find("mission/Mission"));
        world.Step();
    }

    // Records a failure and goes on, so one run shows every name that occurs twice. Callers decide
    // how far a name reaches by clearing or restoring the set.
    void Claim(const std::string& name) { EXPECT_TRUE(names.insert(name).second) << name << " occurs twice"; }

    // A group is what one listener waits for.
    void ClaimNames(const SceneObject& root) {
        // The word in front keeps the kinds apart, so a path and an objective may bear the same
        // name.
        for (const GameSpline* path : AllBelow<GameSpline>(root)) Claim("path " + path->Object().Name());
        for (const Objective* objective : AllBelow<Objective>(root)) Claim("objective " + objective->Object().Name());
        for (KeyEventListener* listener : AllBelow<KeyEventListener>(root)) {
            Claim("listener " + listener->GetID());
            // A unit ID may be awaited by one such event in all, so a second one fails even within
            // the same listener. Events that name no unit are passed over.
            for (const auto& event : listener->GetKeyEventsList())
                if (const auto* death = dynamic_cast<const KeyEvent_UnitDestroyed*>(event.get());
                    death && !death->m_UnitID.empty())
                    Claim("group " + death->m_UnitID);
        }
    }

    // An event on units that never come is met from the start.
    static void CheckUnitsOfEvents(const SceneObject& root, const UnitCounts& scenery) {
        std::set<std::string> known;
        for (const auto& [id, count] : scenery) known.insert(id);
        for (const AttackableObject* unit : AllBelow<AttackableObject>(root)) known.insert(unit->UnitID);
        for (Spawner* spawner : AllBelow<Spawner>(root)) {
            // A spawner's ID is not the last word: an order at a waypoint can give the units
            // another, and listeners may wait for that one as well.
            known.insert(spawner->GetUnitID());
            for (const SpawnerWaypoint& waypoint : spawner->GetWaypoints())
                for (const WaypointCommand& command : waypoint.lWaypointCommand)
                    if (command.eWaypointCommand == EWPCommand::Captain_SetUnitID)
                        known.insert(command.sCommandObjParam);
        }
        for (KeyEventListener* listener : AllBelow<KeyEventListener>(root)) {
            for (const auto& event : listener->GetKeyEventsList()) {
                const auto* death = dynamic_cast<const KeyEvent_UnitDestroyed*>(event.get());
                const auto* health = dynamic_cast<const KeyEvent_UnitHealthUnder*>(event.get());
                // Other kinds of event do not depend on units. For these two the whole ID must be
                // known, whereas CountListed is content with a part of it.
                if (!death && !health) continue;
                const std::string& id = death ? death->m_UnitID : health->m_UnitID;
                EXPECT_TRUE(known.contains(id)) << listener->GetID() << " waits for units that nobody spawns: " << id;
            }
        }
    }

    void CheckLayout(const PatrolGamePlay& layout, bool isEnd) {
        SCOPED_TRACE(layout.Object().Name());
        // Layouts are stored switched off, which is why Script treats its root as active
        // regardless.
        EXPECT_FALSE(layout.Object().IsActive());
        ClaimNames(layout.Object());
        CheckUnitsOfEvents(layout.Object(), {});
        // The constructor does the reading and the checking, and what it found is then taken from
        // the public fields.
        Script script(layout.Object());
        radioLines.merge(script.radioLines);
        EXPECT_LT(script.firstCheckpoint.value_or(kEarly), kEarly);
        EXPECT_GT(script.scoredStops, 0);

        GameSpline& path = *layout.m_startSpline;
        // The path must begin and end within a centimetre of the markers for entrance and exit.
        EXPECT_LT(glm::distance(path.SampleAtDistance(0).vPos, layout.m_entranceMarker->Position()), 0.01f);
        EXPECT_LT(glm::distance(path.SampleAtDistance(path.GetTotalLength()).vPos, layout.m_exitMarker->Position()),
                  0.01f);
        // A section in the middle must have no action at all on its last point, while the end of a
        // patrol has to halt the knight there.
        EXPECT_TRUE(isEnd ? EndsInAPause(path) : path.GetControlPoints().back().GetLevelActions().empty());

        // Collected as a set first, so several spawners of one layout may share an ID. A clash
        // with another section still fails when the IDs are claimed.
        std::set<std::string> unitIDs;
        int champions = 0;
        for (PatrolSpawner* spawner : layout.GetSpawners()) {
            CheckOrders(*spawner);
            unitIDs.insert(spawner->GetUnitID());
            champions += spawner->IsEndMelee && spawner->m_spawnerType == PatrolSpawnerTypes::Melee;
        }
        for (const std::string& id : unitIDs) Claim("unit " + id);
        EXPECT_EQ(champions, isEnd ? 1 : 0);
    }

    // What a script can name in the place where it is played.
    UnitCounts SceneryOf(const std::string& gameplayScene) {
        // "RS01 - Story" gives "RS01". A name without the separator, such as "TrialStop", comes
        // back whole, and its scenery is empty.
        const std::string environment = gameplayScene.substr(0, gameplayScene.find(" - "));
        UnitCounts scenery;
        if (environment == gameplayScene) return scenery;
        // Loads another scene, so it has to happen before the gameplay scene is loaded.
        Scenes::Load(environment);
        world.Step();
        for (const AttackableObject* unit : Scenes::FindAll<AttackableObject>()) ++scenery[unit->UnitID];
        return scenery;
    }

    void CheckRadioLines() const {
        GameText::Initialise();
        // Changes the language of the whole game and leaves the last one set, so this check
        // belongs at the end of a test.
        for (const ZRLanguage language : GameText::s_supportedLanguages) {
            GameText::SetLanguage(language);
            // The text is measured after its tokens have been replaced, as the player gets to see
            // it, and in letters rather than bytes. A line that stays for 5 seconds may have 100.
            for (const auto& [id, seconds] : radioLines)
                EXPECT_LE(Utf8::Length(GameText::ReplaceTokens(GameText::Get(id, true))), seconds * kFastestReading)
                    << EnumName(language) << " " << id;
        }
    }

    std::set<std::string> names;
    std::set<std::pair<std::string, float>> radioLines;
};

TEST_F(MissionRulesTest, EveryMissionKeepsThem) {
    // The trials are entered by hand, and the rest is gathered from the hub. Challenges whose
    // scene cannot be loaded are left out.
    std::map<std::string, bool> scenes{
        {"TrialStop", true}, {"TrialTime", true}, {"TrialProtect", true}};  // whether loot drops
    for (const auto& level : Hub().GetLevels())
        for (const auto& challenge : level->GetChallenges())
            if (Scenes::CanLoad(challenge->GetFullGameplaySceneName()))
                scenes[challenge->GetFullGameplaySceneName()] =
                    challenge->GetSpecialMissionType() != SpecialMissionType::Prologue;
    // Guards against a list that has come out nearly empty, with which the test would pass without
    // having checked much.
    ASSERT_TRUE(scenes.contains("RS01 - Story"));

    for (const auto& [scene, dropsLoot] : scenes) {
        if (scene.starts_with("MP01")) continue;  // a match has no checkpoints, and its rival comes with the host
        SCOPED_TRACE(scene);
        UnitCounts scenery = SceneryOf(scene);
        Scenes::Load(scene);
        world.Step();
        const GameplayRoot* root = Scenes::Find<GameplayRoot>();
        // Ends the whole test on failure, because everything below follows these pointers.
        ASSERT_TRUE(root && root->StartGameSpline);
        // Each mission stands for itself, so names may occur again in the next.
        names.clear();
        ClaimNames(root->Object());
        CheckUnitsOfEvents(root->Object(), scenery);
        // Takes the scenery over, so the check of the events, which needs it as well, has to come
        // first.
        Script script(root->Object(), std::move(scenery));
        radioLines.merge(script.radioLines);
        if (dropsLoot) {
            EXPECT_LT(script.firstCheckpoint.value_or(kEarly), kEarly);
        }
        // One path that ends in a halt is enough, since a mission may have others that lead
        // elsewhere.
        EXPECT_TRUE(std::ranges::any_of(AllBelow<GameSpline>(root->Object()),
                                        [](GameSpline* path) { return EndsInAPause(*path); }));
        for (Spawner* spawner : AllBelow<Spawner>(root->Object())) {
            // Must come before CheckOrders, which asks for the template that was selected.
            EXPECT_TRUE(spawner->SelectTemplate()) << spawner->Object().Name();
            CheckOrders(*spawner);
        }
    }
    CheckRadioLines();
}

TEST_F(MissionRulesTest, EverySectionOfAPatrolKeepsThem) {
    const PatrolManager& patrol = *Template::Find("mission/Patrol")->Get<PatrolManager>();
    const auto check = [&](const PatrolSection& source, bool isEnd) {
        // Works on a copy, so the template of the patrol stays as it was.
        const PatrolSection& section = CopyOf(source);
        Claim("scenery " + section.m_environmentScene);
        EXPECT_TRUE(Scenes::CanLoad(section.m_environmentScene));
        EXPECT_GE(section.m_gameplayVariants.size(), 2);
        // A patrol has only one layout of a section, and only one end: those may share names with each other.
        const std::set<std::string> ofOtherSections = names;
        std::set<std::string> all;
        for (const PatrolGamePlay* layout : section.m_gameplayVariants) {
            CheckLayout(*layout, isEnd);
            // Hands over what the layout has claimed and sets the names back for the next one. If
            // others hold A and the first layout adds B, the second may use B again but not A.
            all.merge(std::exchange(names, ofOtherSections));
        }
        // The names of a section stay taken for those that follow, while those of an end are
        // dropped again. The scenery was claimed before the copy was made, so it stays taken in
        // both cases.
        if (!isEnd) names = all;
    };
    for (const PatrolSection* section : patrol.m_startSectionTemplates) check(*section, false);
    for (const PatrolSection* section : patrol.m_sectionTemplates) check(*section, false);
    // The ends come last. Their names are not kept, so a clash with a section checked after them
    // would go unnoticed.
    for (const PatrolModule& end : patrol.m_endSectionTemplates2) check(*end.m_moduleObject, true);
    CheckRadioLines();
}

}  // namespace
}  // namespace mission_rules_test
