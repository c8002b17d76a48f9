/*
 * Runs pooled combat units through spawning, commands, damage, death and reuse, and checks that
 * nothing of one life leaks into the next. A spawner built from inline markup hands out a unit,
 * the test marks waypoints as passed or deals hits directly, and stepping the world lets the
 * effects happen. Commands that reach a unit's behaviour handlers are read back from a recording
 * handler on the same object. Several tests depend on the pool returning the very same object, so
 * references taken in the first life are used again in the second. The later tests play whole
 * missions instead of the bare world.
 */
#include "engine/animation/MorphRenderer.h"
#include "engine/data/ClassRegistry.h"
#include "engine/render/DrawCall.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shader.h"
#include "game/combat/AttackableDestructibleBodyPart.h"
#include "game/combat/UnitHighlightManager.h"
#include "game/enemies/AttackableWaypointNPC.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/enemies/NPCWeapon.h"
#include "game/mission/host/GameFeatures.h"
#include "game/mission/scripting/KeyEventListener.h"
#include "game/mission/scripting/Spawner.h"
#include "game/mission/scripting/SpawnerPathTracker.h"
#include "game/player/Player.h"
#include "game/player/melee/MeleeEnemy.h"
#include "tests/game/combat/Battleground.h"
#include "tests/support/HUDWorld.h"
#include "tests/support/WalkerStage.h"

namespace unit_life_test {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Keeps only the parameter of a command, not its kind, so the scripts below give their Jumps
// different numbers. Nothing here empties the list: a unit that comes back from the pool still
// holds what it heard in earlier lives.
struct Ear : BehaviourHandlerBase {
    static void Describe(Fields<Ear>& f) { f.Base<BehaviourHandlerBase>(); }
    void ProcessCommand(const WaypointCommand& command) override { heard.push_back(command.fCommandParam); }
    std::vector<float> heard;
};

// Is back in its pool before the hit that killed it has been dealt with.
struct Mayfly : AttackableWaypointNPC {
    static void Describe(Fields<Mayfly>& f) { f.Base<AttackableWaypointNPC>(); }
    void OnKilled(const AttackInfo* attack) override {
        AttackableWaypointNPC::OnKilled(attack);
        // The base class goes first, while the unit is still in play. Whoever called OnKilled then
        // carries on with a unit that has already been despawned.
        DespawnNow();
    }
};

// Both classes are registered under the names that the template's markup uses. Ear has to sit on
// the same object as Mayfly, because HeardBy looks for it there. Pod has a score entry, so
// shooting it off counts as a kill; Dish is destroyed by spawning alone.
void AddMayfly(TestWorld& world) {
    ClassRegistry::Add<Ear>("Ear");
    ClassRegistry::Add<Mayfly>("Mayfly");
    world.AddFile("templates/Templates/Spawnables/Mayfly.template", R"(
        <object name="Mayfly">
          <Mayfly Armor="armour/Tank" ScoreDefID="UlvekGrunt"/><Ear/><DamageFX/><MeshRenderer mesh="Cube" material="Unit"/>
          <object name="Pod"><AttackableDestructibleBodyPart ScoreDefID="UlvekTurret" m_initialTakeDammageValue="true"/></object>
          <object name="Dish"><AttackableDestructibleBodyPart m_destroyOnSpawn="true" m_scaleToZeroWhenDestroyed="true"/></object>
        </object>)");
}

// Takes the last entry of the active list as the unit just spawned, so it relies on new units
// being added at the end. When the pool reuses an object the result is an address seen before,
// which callers check with ASSERT_EQ.
Mayfly& SpawnFrom(Spawner& spawner) {
    spawner.SelectTemplate();
    spawner.BeginSpawning();
    spawner.ProcessSpawning();
    return *AttackableObjectManager::GetActiveObjectsByType(kClassId<Mayfly>, false).back()->As<Mayfly>();
}

std::vector<float>& HeardBy(const Mayfly& unit) { return unit.Object().Get<Ear>()->heard; }

struct UnitLife : Battleground {
    UnitLife() { AddMayfly(world); }
    // Each call loads another Path with its own Drill below it, which a point can name as its
    // sequence. The text goes through fmt::format, so a literal brace added to this markup must be
    // doubled; braces inside the points argument need no such care.
    Spawner& Path(std::string_view points) {
        return *world
                    .Load(fmt::format(R"(
            <object name="Path"><Spawner units="Mayfly" m_sUnitID="Wave">{}</Spawner>
              <object name="Drill"><WaypointCommandSequencer><command do="Pause 1"/><command do="Jump 7"/></WaypointCommandSequencer></object>
            </object>)",
                                      points))
                    .Get<Spawner>();
    }
    // Moves the path's progress without moving the unit; the commands follow in later frames. The
    // path needs at least two points, since a unit on a single point has no tracker to write to.
    static void Pass(Mayfly& unit, int waypoint) { unit.m_PathTracker->m_iFurthestWaypointPassed = waypoint; }
};

TEST_F(UnitLife, WaypointsThatArePassedAtOnceAreObeyedOneAFrame) {
    Mayfly& unit = SpawnFrom(Path(R"(<point at="0 0 0" do="Jump 1, Despawn 2, Jump 2"/><point at="0 0 9" do="Jump 3"/>
                                     <point at="0 0 19" do="Despawn 1, Jump 4"/>)"));
    // Index 2 is the last point, so three lists fall due together. The first frame gives 1 and 2,
    // the second gives 3, and in the third Despawn 1 removes the unit before Jump 4 is heard.
    Pass(unit, 2);
    world.Step();
    EXPECT_THAT(HeardBy(unit), ElementsAre(1, 2));
    world.Step(2);
    EXPECT_THAT(HeardBy(unit), ElementsAre(1, 2, 3));
    EXPECT_FALSE(unit.Object().IsActive());
    // Back to the value before index 0, so that the next life begins with the first waypoint's
    // commands.
    EXPECT_EQ(unit.m_iLastWaypointCommandExecuted, -1);

    // The unit has already left, so despawning it again must not add a second miss.
    unit.DespawnNow();
    EXPECT_EQ(ScoreData::GetInstance().GetNumberMisses(), 1);
    EXPECT_EQ(SpawnFrom(Path(R"(<point at="0 0 0"/>)")).m_PathTracker, nullptr);
}

TEST_F(UnitLife, EachUnitRunsASequenceForItselfAndDropsItAtTheNextWaypoint) {
    Spawner& path = Path(
        R"(<point at="0 0 0"><command do="WaypCommSequence" oCommandObjParam="Drill"/><command do="Jump 8"/></point>
                            <point at="0 0 9" do="Jump 9"/>)");
    // All three use the same Drill, yet each needs its own progress through it. At 1.2 seconds
    // early has sat out the one-second pause and heard 7, late is only 0.6 seconds into it, and
    // hasty gave up the sequence at waypoint 1, losing 7 and 8 but hearing 9.
    Mayfly &early = SpawnFrom(path), &late = SpawnFrom(path), &hasty = SpawnFrom(path);
    Pass(early, 0);
    Pass(hasty, 0);
    world.Play(0.6f);
    Pass(late, 0);
    Pass(hasty, 1);
    world.Play(0.6f);
    EXPECT_THAT(HeardBy(early), ElementsAre(7));
    EXPECT_THAT(HeardBy(late), IsEmpty());
    EXPECT_THAT(HeardBy(hasty), ElementsAre(9));
    EXPECT_EQ(hasty.GetWaypointCommandSequencer(), nullptr);

    // Ear records the Jump but never reports it done, so the test does. That ends the sequence,
    // and the waypoint's own list goes on to Jump 8.
    early.GetWaypointCommandSequencer()->OnCurrentWaypointCommandFinished(EWPCommand::Jump);
    world.Step();
    EXPECT_THAT(HeardBy(early), ElementsAre(7, 8));
}

TEST_F(UnitLife, ACancelLastsToTheEndOfTheWaypointsList) {
    Mayfly& unit = SpawnFrom(Path(R"(<point at="0 0 0" do="Jump 1, Jump 2"/><point at="0 0 9" do="Jump 3"/>)"));
    // The cancel comes before any waypoint is passed and still swallows both commands of waypoint
    // 0. It is used up with that list, so waypoint 1 is obeyed in the next frame.
    unit.OnDefaultCommand(nullptr, nullptr);
    Pass(unit, 1);
    world.Step(2);
    EXPECT_THAT(HeardBy(unit), ElementsAre(3));
}

// A swap, not a move to the end: movement, Ear, attack becomes attack, Ear, movement. Had the
// others shifted up instead, Ear would be at index 0.
TEST_F(UnitLife, TheMovementHandlerChangesPlacesWithTheLast) {
    const auto& handlers =
        AddUnit({}, "", "<BehaviourHandlerWaypointMovement/><Ear/><BehaviourHandlerAttack/>").m_abBehaviourHandlerList;
    ASSERT_EQ(handlers.size(), 3u);
    EXPECT_TRUE(handlers[1]->As<Ear>());
    EXPECT_TRUE(handlers[2]->As<BehaviourHandlerWaypointMovement>());
}

TEST_F(UnitLife, ADeathInTheMiddleOfAHitLeavesNothingToTheNextLife) {
    Spawner& path = Path(R"(<point at="0 0 0"/><point at="0 0 9"/>)");
    Mayfly& unit = SpawnFrom(path);
    const AttackableRef handle = unit.GetRef();
    const MeshRenderer& body = *unit.Object().Get<MeshRenderer>();
    unit.m_Materials.SetShaderVariant("_Dissolve");
    // Asking for the same variant twice must not add the suffix twice, hence the check on the full
    // shader name.
    unit.m_Materials.SetShaderVariant("_Dissolve");
    EXPECT_EQ(body.SharedMaterial()->GetShader()->Name(), "Lit_Dissolve");
    unit.LookedAt = true;
    // Both delays are still running when the unit dies and would end within the 1.5 seconds played
    // in the next life, the first removing the unit and the second its new armour buff.
    unit.DespawnAfterDelay(1);
    unit.DisableArmorBuffAfterDelay(0.5f);
    Hit(unit, 10);
    Registry::Process(0.1f);  // it has the health bar
    AttackInfo attack = PlayersHit(1000);
    attack.SourceUnitID = "Ally";
    // OnKilled despawns the unit inside this call, so whatever OnAttacked does afterwards touches
    // a unit already cleaned up. The attacker's ID and the look flag are checked in the next life
    // for that reason.
    unit.OnAttacked(attack);
    EXPECT_FALSE(handle->IsValid());
    EXPECT_EQ(Registry::GetCurrentEnemyForHealthBar(), handle);
    EXPECT_EQ(body.SharedMaterial(), Material::Find("Unit"));

    // The checks below mean something only if the pool returns the same object. The old handle
    // becomes valid again with it, as it follows the object and not the life, so the health bar
    // has to be cleared separately.
    ASSERT_EQ(&SpawnFrom(path), &unit);
    EXPECT_EQ(Registry::GetCurrentEnemyForHealthBar(), nullptr);
    unit.EnableArmorBuff();
    world.Play(1.5f);
    EXPECT_TRUE(handle->IsValid());
    EXPECT_EQ(unit.TargetID(), "");
    EXPECT_FALSE(unit.LookedAt);
    EXPECT_EQ(body.SharedMaterial()->GetShader()->Name(), "Lit");
    // The buff halves the damage: 10 becomes 5. A loss of 10 would mean that the old delay had
    // switched off the new buff.
    Hit(unit, 10);
    EXPECT_EQ(Lost(unit), 5);
}

TEST_F(UnitLife, AUnitThatLeftAliveIsOffItsSpawnersList) {
    Spawner &first = Path(R"(<point at="0 0 0"/>)"), &second = Path(R"(<point at="0 0 0"/>)");
    SpawnFrom(first).DespawnNow();
    Mayfly& unit = SpawnFrom(second);
    // The second spawner may have been given the object that the first one released. If the first
    // still listed it, the buff would reach it and the hit would cost 5 instead of 10.
    first.EnableVehicleUnitsArmorBuff();
    Hit(unit, 10);
    EXPECT_EQ(Lost(unit), 10);
}

TEST_F(UnitLife, AGroupIsAnnouncedOnceAndASingleUnitByItsOwnSound) {
    world.AddFile("templates/Templates/Spawnables/Crier.template", R"(<object name="Crier"><AttackableObject
        m_SpawnAudioID="Combat_Toss" m_GroupSpawnAudioID="Combat_Beam" m_GroupSpawnAudioActive="true"/></object>)");
    // One ProcessSpawning call brings out one unit. A lone unit plays Toss; of three, the first
    // plays Beam and the other two play neither.
    for (const int count : {1, 3}) {
        Spawner& gate = *world.Load(fmt::format(R"(<object name="Gate"><Spawner units="{} Crier"/></object>)", count))
                             .Get<Spawner>();
        gate.BeginSpawning();
        for (int i = 0; i < count; ++i) {
            gate.ProcessSpawning();
            EXPECT_EQ(Hears("Toss"), count == 1);
            EXPECT_EQ(Hears("Beam"), count > 1 && i == 0);
            world.Play(4);
        }
    }
}

TEST_F(UnitLife, TheWeaponBuffChangesOnlyBulletsAndEndsWithTheLife) {
    AttackableObject& unit = AddUnit({}, R"(NormalBulletDef="bullets/Enemy" BuffedBulletDef="bullets/Buffed")", R"(
        <object name="Rifle"><NPCWeapon BulletDefinition="bullets/Vehicle"/></object>
        <object name="Tube"><NPCWeapon ProjectileTemplate="@combat/shots/Rocket"/></object>)");
    const NPCWeapon &rifle = world.Get<NPCWeapon>("Rifle"), &tube = world.Get<NPCWeapon>("Tube");
    unit.EnableWeaponBuff();
    EXPECT_EQ(rifle.BulletDefinition, unit.BuffedBulletDef);
    EXPECT_EQ(tube.BulletDefinition, nullptr);
    // The pool calls are made by hand, in the order of a real reuse. The rifle ends up with the
    // unit's normal bullets, not with the bullets/Vehicle it was loaded with, and Tube has no
    // bullet definition to replace.
    unit.OnReturnToPool();
    unit.OnAllocFromPool();
    EXPECT_EQ(rifle.BulletDefinition, unit.NormalBulletDef);
}

TEST_F(UnitLife, APartIsShotOffOnceAndIsWholeInTheNextLife) {
    Spawner& path = Path(R"(<point at="0 0 0"/>)");
    Mayfly& unit = SpawnFrom(path);
    auto& pod = *unit.Object().FindChild("Pod")->Get<AttackableDestructibleBodyPart>();
    SceneObject& dish = *unit.Object().FindChild("Dish");
    // Set to full size first, so that the zero found after the step must come from the part's own
    // destruction.
    dish.SetLocalScale(Vec3(1));
    Hit(pod, 5);
    pod.OnKilled(nullptr);  // as its vehicle's death would
    world.Step();
    EXPECT_EQ(ScoreData::GetInstance().GetNumberKills(), 1);
    EXPECT_FALSE(pod.Object().IsActive());
    EXPECT_EQ(dish.LocalScale(), Vec3(0));

    unit.DespawnNow();
    SpawnFrom(path);
    EXPECT_FALSE(pod.IsDead());
    // The match is exact, so it also fails if Pod were registered twice or if Dish, destroyed on
    // spawning, were listed as a target.
    EXPECT_THAT(Registry::GetAllObjects(), testing::UnorderedElementsAre(&unit, &pod));
}

TEST_F(UnitLife, MaterialsAreRecordedAnewForOtherRenderersAndNeverTakeACopyForShared) {
    AttackableObject& unit = AddUnit({}, "", R"(<MeshRenderer mesh="Cube" material="Unit"/>)");
    unit.m_Materials.UseInstancedMaterials();
    Renderer& added = SceneObject::Create("Rider", &unit.Object()).Add<MorphRenderer>();
    added.SetMaterial(Material::Find("Lit"));
    // Init runs while instanced copies are in use and a renderer has been added since the last
    // recording. The originals must be put back before recording, or a copy would be taken for the
    // shared material.
    unit.Init(false);
    EXPECT_EQ(unit.Object().Get<MeshRenderer>()->SharedMaterial(), Material::Find("Unit"));

    unit.m_Materials.UseInstancedMaterials();
    // The value must reach the renderer added later, through its copy, while the shared Lit
    // material keeps 0.
    unit.m_Materials.SetFloat("_DamageLevel", 0.5f);
    EXPECT_EQ(added.SharedMaterial()->GetFloat("_DamageLevel"), 0.5f);
    EXPECT_EQ(Material::Find("Lit")->GetFloat("_DamageLevel"), 0);
}

TEST_F(UnitLife, AMarkerIsDrawnOnceForEachTypeAndDoesNotFollowTheNextLife) {
    Spawner& path = Path(R"(<point at="0 0 0"/>)");
    Mayfly& unit = SpawnFrom(path);
    // Steps one frame, then counts the draw calls whose source is the highlight manager, so each
    // use also advances the world.
    const auto markers = [&] {
        world.Step();
        return std::ranges::count(Graphics::Drawn(), UnitHighlightManager::GetInstance(),
                                  [](const DrawCall& call) { return call.source.Get(); });
    };
    using enum EUnitHighlightType;
    // Four requests give two markers: the repeated ImportantTarget counts once, BuffFriendly once,
    // and None draws nothing.
    for (const auto type : {ImportantTarget, ImportantTarget, BuffFriendly, None})
        UnitHighlightManager::Add(unit.GetRef(), type);
    EXPECT_EQ(markers(), 2);
    UnitHighlightManager::Remove(unit.GetRef(), BuffFriendly);
    EXPECT_EQ(markers(), 1);
    unit.DespawnNow();
    SpawnFrom(path);  // in the same frame, so that the handle is never seen invalid
    EXPECT_EQ(markers(), 0);
}

// Guard's destruction raises the event Gone at Yard. Waypoint 0 answers it with a command,
// waypoint 1 with a function called by name. The Mayfly classes and template are added before the
// markup whose spawner refers to them.
struct UnitInAMission : testing::Test {
    UnitInAMission() {
        AddMayfly(stage.world);
        stage.world.Load(R"(
            <object name="Yard"><KeyEventListener size="50"><KeyEvent_UnitDestroyed m_RefID="Gone" m_UnitID="Guard"/></KeyEventListener></object>
            <object name="Guard" position="0 0 -20"><AttackableObject UnitID="Guard"/></object>
            <object name="Path" position="0 0 30">
              <Spawner units="Mayfly">
                <point at="0 0 0" listener="Yard"><KeyEventSub_Command m_EventID="Gone" do="Jump 5"/></point>
                <point at="0 0 9" listener="Yard"><KeyEventSub_Cue m_EventID="Gone" m_FunctionName="MarkDespawn"/></point>
              </Spawner>
            </object>)");
        stage.Step(3);
    }
    // Gives the unit a waypoint's event responses directly, so it listens without having to travel
    // there.
    Mayfly& Waiting(int waypoint) {
        Spawner& path = stage.world.Get<Spawner>("Path");
        Mayfly& unit = SpawnFrom(path);
        unit.Prepare_KeyEvents("Yard", path.GetWayPoint(waypoint)->GetKeyEventResponder().GetKeyEventSubs());
        return unit;
    }
    WalkerStage stage;
};

TEST_F(UnitInAMission, AKeyEventCommandsOrCallsByNameButNotTheNextLife) {
    Mayfly &commanded = Waiting(0), &called = Waiting(1), &reborn = Waiting(0);
    // This unit subscribed in its first life only. After the respawn it is not prepared again, so
    // the event must pass it by, although its object is the same.
    reborn.DespawnNow();
    ASSERT_EQ(&SpawnFrom(stage.world.Get<Spawner>("Path")), &reborn);
    // Switching Guard off is enough for the listener to count it as destroyed.
    stage.world.Find("Guard").SetActive(false);
    stage.Step(2);
    EXPECT_THAT(HeardBy(commanded), ElementsAre(5));
    EXPECT_TRUE(called.m_bMarkedForDespawn);
    EXPECT_THAT(HeardBy(reborn), IsEmpty());
}

TEST_F(UnitInAMission, AMarkedUnitGoesAfterHalfASecondOutOfSightInOnePiece) {
    Mayfly& unit = Waiting(0);
    unit.MarkForDespawn();
    // The calls build on each other. After 0.4 seconds out of sight, a moment in view restarts the
    // count; otherwise the second 0.4 would make 0.8 and the unit would already be gone. Only the
    // last 0.2, making 0.6 in one stretch, passes the half second.
    const auto stay = [&](float z, float seconds) {
        unit.Object().SetPosition({0, 0, z});
        stage.Play(seconds);
        return unit.Object().IsActive();
    };
    EXPECT_TRUE(stay(30, 1));
    EXPECT_TRUE(stay(-90, 0.4f));
    EXPECT_TRUE(stay(30, 0.1f));
    EXPECT_TRUE(stay(-90, 0.4f));
    EXPECT_FALSE(stay(-90, 0.2f));
}

TEST(CombatInAMission, ATowerFiresWhenItIsToldAndHitsShowTheirNumbers) {
    MissionWorld mission;
    mission.Start({.objects = R"(
        <object name="Yard"><KeyEventListener size="50"><KeyEvent_UnitDestroyed m_RefID="Now" m_UnitID="Guard"/></KeyEventListener></object>
        <object name="Guard" position="0 0 -20"><AttackableObject UnitID="Guard"/></object>
        <template src="combat/scenery/GunTower" position="12 0 50" rotation="0 180 0">
          <KeyEventAttackableObject listener="Yard"><KeyEventSub_Command m_EventID="Now" do="PrimaryWeapon -1"/></KeyEventAttackableObject>
        </template>)"});
    mission.Play(2);
    // Two seconds without damage show that the tower holds its fire until the event, so the later
    // loss can be put down to the command.
    EXPECT_EQ(Battleground::Lost(mission.Knight()), 0);
    mission.Kill("Guard");
    EXPECT_TRUE(mission.PlayUntil([&] { return Battleground::Lost(mission.Knight()) > 0; }, 6));

    auto& tower = mission.Get<AttackableObject>("GunTower");
    // Hidden comes first, as a number left over from the shown pass would spoil the check for no
    // text. The 36.5 points are displayed as 36.
    for (const bool shown : {false, true}) {
        GameFeatures::GetInstance().SetCombatDamageText(shown);
        AttackInfo hit = Battleground::PlayersHit(36.5f);
        hit.HitPos = tower.GetCentre();
        tower.OnAttacked(hit);
        mission.Do(shown ? "step 3 \n expect text 36" : "step 3 \n expect no text 36");
    }
}

TEST(CombatInAMission, ANumberIsSmallForTheGunAndForSplashAndAddsUpForABeam) {
    HUDWorld mission;
    mission.Start(
        {.objects = R"(<object name="Butt" position="0 0 40"><AttackableObject Armor="armour/Wall"/></object>)"});
    GameFeatures::GetInstance().SetCombatDamageText(true);
    // The two seconds beforehand let the numbers of the previous call disappear, so the labels
    // returned belong to this pair of hits. Both hits land in the same frame.
    const auto shownForTwo = [&](AttackType type, bool direct, float damage = 10) {
        mission.Play(2);
        for (int i = 0; i < 2; ++i) {
            AttackInfo hit = Battleground::PlayersHit(damage, type);
            hit.DirectHit = direct;
            hit.HitPos = {0, 2, 40};
            mission.Get<AttackableObject>("Butt").OnAttacked(hit);
        }
        return mission.Hud().GetThreatIndicatorParent().GetAllBelow<TextLabel>();
    };
    // The size is copied at once, because these labels are gone by the next call. Index 1 exists
    // only if the second hit got a label of its own.
    const float usual = shownForTwo(AttackType::BattleCannon, true).at(1)->FontSize();
    EXPECT_LT(shownForTwo(AttackType::Brennet, true).at(1)->FontSize(), usual);
    EXPECT_LT(shownForTwo(AttackType::Rovededu, false).at(1)->FontSize(), usual);
    // A direct beam merges its hits into one label, 10 + 10 = 20. Hits of half a point, in the
    // next check, show nothing at all.
    EXPECT_EQ(shownForTwo(AttackType::Rovededu, true).at(0)->Text(), "20");
    EXPECT_THAT(shownForTwo(AttackType::BattleCannon, true, 0.5f), IsEmpty());
}

TEST(CombatInAMission, KillEndsAGiantUnlessItIsInADuelWithTheWalker) {
    MissionWorld mission;
    mission.Start({});
    AttackableObject& free = mission.Spawn("UlvekGunwalker", {20, 0, 60});
    AttackableObject& opponent = mission.Spawn("UlvekWalker", {0, 0, 40});
    // Without the duel the opponent would be an ordinary giant and Kill would end it like the
    // other, so a failure here stops the test.
    ASSERT_TRUE(mission.Knight().BeginMelee(opponent, *opponent.Object().Get<MeleeEnemy>(), false, false));
    mission.Step();
    free.Kill(AttackType::Brennet, AttackSource::Player);  // of which its armour lets less than half through
    opponent.Kill(AttackType::ThermalCannon, AttackSource::Player);
    EXPECT_TRUE(free.IsDead());
    EXPECT_EQ(opponent.GetHP(), 300);
    mission.Step();
    EXPECT_EQ(UnitOf(AttackableObjectManager::GetCurrentEnemyForHealthBar()), &opponent);
}

TEST(CombatInAMission, AVehicleThatDiesGivesItsEnginesSoundBack) {
    MissionWorld mission;
    mission.Start(
        {.objects =
             R"(<object name="Road" position="0 0 60"><Spawner units="UlvekBiker" m_sUnitID="Bike" path="0 0 0, 0 0 90"/></object>)"});
    mission.Spawn("Road");
    const SceneObject& bike = mission.Units("Bike").at(0)->Object();
    // The engine must be heard first; a bike that never took a sound would pass the final check
    // without proving anything.
    mission.Do("wait sound Vehicles_Bike within 4");
    mission.Kill("Bike");
    ASSERT_TRUE(mission.PlayUntil([&] { return !bike.IsActive(); }));
    // The bike is inactive by now, so hidden objects have to be included or the search could miss
    // a source still attached to it.
    for (const SoundSource* source : bike.GetAllBelow<SoundSource>(Hidden::Include))
        EXPECT_FALSE(source->loop && source->Object().Name().starts_with("Source_"));
}

}  // namespace
}  // namespace unit_life_test
