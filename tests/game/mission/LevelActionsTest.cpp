/*
 * Plays small missions to check what the actions on the knight's path, the cutscenes and the end
 * of a level do to one another, mostly in time. Each test describes points and objects as text,
 * starts the mission, lets a set number of seconds pass and then looks at lamps, weapons, cameras
 * or the outcome. The waits are chosen just before and just after the moment in question, so a
 * change to a duration in the text calls for a change to the times played. The last test leaves
 * the mission aside and sends a list of actions through writing and reading.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "engine/data/FieldReader.h"
#include "game/combat/AttackInfo.h"
#include "game/mission/host/CutsceneSequencer.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameFeatures.h"
#include "game/mission/host/LevelActions.h"
#include "game/mission/host/LevelManager.h"
#include "game/player/Player.h"
#include "game/player/PlayerMovement.h"
#include "game/player/weapons/PlayerGun.h"
#include "game/presentation/cameras/CameraBase.h"
#include "game/presentation/cameras/CameraManager.h"
#include "tests/support/MissionWorld.h"

namespace level_actions_test {
namespace {

struct LevelActions : testing::Test {
    // The lamps start switched off, so an active one proves that its trigger has run.
    bool IsOn(std::string_view lamp) const { return mission.Find(lamp).IsActive(); }

    MissionWorld mission;
};

constexpr const char* kLamps =
    R"(<object name="LampA" active="false"/><object name="LampB" active="false"/><object name="LampC" active="false"/>)";

TEST_F(LevelActions, AWaitHoldsBackItsOwnListOnlyAndTheEndWaitsForAll) {
    mission.Start({.points = R"(<point at="0 0 0"/>
        <point at="0 0 10">
          <LevelAction_Trigger TargetObj="^LampA" DisableAtEndOfList="true"/><LevelAction_Wait Duration="12"/><LevelAction_Trigger TargetObj="^LampB"/>
        </point>
        <point at="0 0 20"><LevelAction_Trigger TargetObj="^LampC"/><LevelAction_PlayerSpeed to="Pause"/></point>)",
                   .objects = kLamps});
    // From here the times count from the moment at which the knight reaches the second point and
    // its wait of 12 seconds begins.
    ASSERT_TRUE(mission.PlayUntil([&] { return IsOn("LampA"); }));
    EXPECT_NEAR(mission.Knight().GetPosition().z, 10, 0.5f);
    mission.Play(11.9f);
    // At 11.9 seconds the wait still holds LampB back, but the knight has walked on to the last
    // point, whose own list has lit LampC.
    EXPECT_TRUE(IsOn("LampA") && !IsOn("LampB") && IsOn("LampC"));
    // The last point is reached and its list is done, yet the level stays open because the list of
    // the second point is still running.
    EXPECT_FALSE(mission.Level().IsLevelEnding());
    mission.Play(0.2f);
    // At 12.1 seconds the wait is over. The list lights LampB and, having come to its end,
    // switches LampA off again because of DisableAtEndOfList.
    EXPECT_TRUE(!IsOn("LampA") && IsOn("LampB"));
    EXPECT_EQ(mission.Level().GetLevelOutcome(), LevelOutcome::Success);
    mission.Play(2.8f);
    // The outcome is settled some three seconds before the level has ended: 2.8 seconds later it
    // is still under way, and 3.1 seconds later it is over.
    EXPECT_FALSE(mission.Level().HasLevelEnded());
    mission.Play(0.3f);
    EXPECT_TRUE(mission.Level().HasLevelEnded());
}

TEST_F(LevelActions, WhoeverHasWonIsNotFelledBeforeTheResultsAndWhoeverFallsFirstHasLost) {
    for (const auto& [fallsFirst, outcome] : {std::pair{false, LevelOutcome::Success}, {true, LevelOutcome::Failure}}) {
        mission.Start({});
        // The damage is far beyond what a knight can bear, so a knight who can still be hurt falls
        // at one blow. No frame passes between the blow and EndLevel, so the order of the two
        // calls alone decides the outcome.
        AttackInfo rocket(AttackType::GroundHeavy, AttackSource::Enemy, 1e6f);
        if (fallsFirst) mission.Knight().OnAttacked(rocket);
        mission.Level().EndLevel(1);
        if (!fallsFirst) mission.Knight().OnAttacked(rocket);
        mission.Play(0.5f);
        EXPECT_EQ(mission.Knight().IsDead(), fallsFirst);
        EXPECT_EQ(mission.Level().GetLevelOutcome(), outcome);
    }
}

TEST_F(LevelActions, OfPointsPassedInOneFrameOnlyTheLastStartsItsActions) {
    mission.Start({.points = R"(<point at="0 0 0"/><point at="0 0 30"><LevelAction_Trigger TargetObj="^LampA"/></point>
        <point at="0 0 40"><LevelAction_Trigger TargetObj="^LampB"/></point><point at="0 0 90"/>)",
                   .objects = kLamps});
    // The jump from the start to 45 passes the points at 30 and 40 at once. The point at 90 stays
    // ahead, so the level does not come to its end meanwhile.
    mission.MoveKnight({0, 0, 45});
    mission.Step(2);
    EXPECT_TRUE(!IsOn("LampA") && IsOn("LampB"));
}

TEST_F(LevelActions, ACutsceneTakesTheWeaponsOnlyOnceAndItsTimelineOutlastsIt) {
    mission.Start(
        {.objects = R"(<object name="Prop"/><object name="Scene"><CutsceneSequencer><LevelAction_Wait Duration="1"/>
        <m_FSActions><item m_time="2" m_action="Destroy" m_ObjectToDestroy="^Prop"/></m_FSActions></CutsceneSequencer></object>)"});
    // A cutscene takes two things from the knight, the right to shoot and the ability to be hurt,
    // and both must come back together.
    const auto isFree = [&] { return mission.Knight().IsShootingAllowed() && mission.Knight().CanTakeDamage(); };
    auto& scene = mission.Get<CutsceneSequencer>("Scene");
    scene.Begin();
    // The list of the scene lasts one second, while its timeline holds an action at two seconds.
    // At 0.9 the scene is active, and at 1.2 the knight is free although the timeline has not
    // finished.
    mission.Play(0.9f);
    EXPECT_TRUE(CutsceneSequencer::IsActive());
    EXPECT_FALSE(mission.Knight().IsShootingAllowed() || mission.Knight().CanTakeDamage());
    mission.Play(0.3f);
    EXPECT_TRUE(isFree());

    // A second start must neither take the weapons again nor count as an active cutscene.
    scene.Begin();
    EXPECT_TRUE(isFree() && !CutsceneSequencer::IsActive());
    EXPECT_FALSE(scene.m_FSActions[0].m_triggered);
    // The timeline now stands at 2.2 seconds since the first start, past the action at 2. Had the
    // second start set it back, it would stand at 1 and the action would still be waiting.
    mission.Play(1);
    EXPECT_TRUE(scene.m_FSActions[0].m_triggered);
}

TEST_F(LevelActions, ACutsceneThatStopsTheKnightsStepsAlsoSilencesHisGun) {
    mission.Start({.objects = R"(<object name="Scene">
        <CutsceneSequencer m_EnemiesAttack="false"><LevelAction_Wait Duration="3"/></CutsceneSequencer></object>)"});
    // The button goes down and is never released, so the silence of the gun further down must come
    // from the cutscene and not from the hand.
    mission.Do("mouse at 640 300 \n mouse down Left \n wait 0.5");
    ASSERT_TRUE(mission.Knight().GetGun()->IsFiring());
    mission.Get<CutsceneSequencer>("Scene").Begin();
    mission.Play(0.2f);
    EXPECT_FALSE(mission.Knight().GetGun()->IsFiring());
}

TEST_F(LevelActions, WhoReachesForAWeaponLateInACutsceneIsToldThatItRests) {
    mission.Start(
        {.objects =
             R"(<object name="Scene"><CutsceneSequencer><LevelAction_Wait Duration="20"/></CutsceneSequencer></object>)"});
    mission.Get<CutsceneSequencer>("Scene").Begin();
    for (const char* press : {"mouse Left 0.1", "mouse Right 0.1", "tap 640 300"}) {
        // Three rounds of a little over three seconds each fit well into the scene of 20 seconds.
        // The pause before each press also gives the text of the round before time to vanish, so
        // the text that follows belongs to this press.
        mission.Do("mouse at 640 300 \n wait 3.2 \n expect no text \"Weapons on hold\"");
        mission.Do(std::string(press) + "\n step 2 \n expect text \"Weapons on hold\"");
    }
    mission.Level().EndLevel(0);
    mission.Do("mouse Left 0.1 \n step 2 \n expect no text \"Weapons on hold\"");  // no shot is left to wait for
}

TEST_F(LevelActions, NoCutsceneHidesTheKnightsFall) {
    mission.Start(
        {.objects =
             R"(<object name="Scene"><CutsceneSequencer><LevelAction_Wait Duration="3"/></CutsceneSequencer></object>)"});
    // The fall has to come first: the scene is then asked to begin over a fallen knight and must
    // refuse.
    mission.Do("fell the knight");
    mission.Get<CutsceneSequencer>("Scene").Begin();
    EXPECT_FALSE(CutsceneSequencer::IsActive());
}

TEST_F(LevelActions, NoCameraTurnsAwayFromTheKnightsFallNorDoesMusicStrikeUpOverIt) {
    mission.Start({.points = R"(<point at="0 0 0"/>
        <point at="0 0 10">
          <LevelAction_Wait Duration="1"/><LevelAction_Camera CamType="Default"/><LevelAction_PlayMusic sMusicID="Duel" fFadeOutTime="0"/>
        </point>
        <point at="0 0 90"/>)"});
    // The knight falls while the list of the point is in its wait of one second. After 1.5 seconds
    // the list has had time to reach the camera and the music, and neither may take hold.
    mission.Do("wait point 1 \n fell the knight \n wait 1.5 \n expect no music Duel");
    EXPECT_EQ(mission.Host().GetCameraManager()->GetCurrentGameCamera()->m_CameraName, "DeathCamera");
}

TEST_F(LevelActions, ThunderRollsOnAfterItsFlash) {
    // The sound must still be heard 1.5 seconds after it was first noticed, so nothing that ends
    // with the flash may cut it off.
    mission.Do(
        "rate 30 \n mission HB01 \n wait sound Place_Thunder within 40 \n wait 1.5 \n expect sound Place_Thunder");
}

TEST_F(LevelActions, OfTwoOverlappingCutscenesTheFirstToEndFreesTheKnight) {
    mission.Start(
        {.objects =
             R"(<object name="Short"><CutsceneSequencer><LevelAction_Wait Duration="1"/></CutsceneSequencer></object>
        <object name="Long"><CutsceneSequencer><LevelAction_Wait Duration="9"/></CutsceneSequencer></object>)"});
    // The scenes end after 1 and 9 seconds. At 1.2 the longer one still works through its list,
    // but whether a cutscene is active is one state shared by all, not a count, and the first end
    // clears it.
    for (const char* scene : {"Short", "Long"}) mission.Get<CutsceneSequencer>(scene).Begin();
    mission.Play(1.2f);
    EXPECT_TRUE(mission.Get<CutsceneSequencer>("Long").IsProcessing());
    EXPECT_TRUE(mission.Knight().IsShootingAllowed() && !CutsceneSequencer::IsActive());
}

TEST_F(LevelActions, TheKnightAnswersAKeyEventAndSurvivesATextThatDoesNotParse) {
    mission.Start({.points = R"(<point at="0 0 0"><LevelAction_Spawn m_Spawner="^Box/Guard"/></point>
        <point at="0 0 10" listener="Box"><LevelAction_PlayerSpeed to="Pause"/>
          <KeyEventSub_Cue m_EventID="Cleared" m_FunctionName="StartPlayerRun"/></point>
        <point at="0 0 90"/>)",
                   .objects = R"(<object name="Box" position="0 0 10">
          <KeyEventListener size="40"><KeyEvent_UnitDestroyed m_RefID="Cleared" m_UnitID="Guard"/></KeyEventListener>
          <object name="Guard" position="0 0 50"><Spawner units="UlvekGrunt" m_sUnitID="Guard" path="0 0 0, 0 0 1"/></object></object>)"});
    Player& knight = mission.Knight();
    // Six seconds let the guard appear and the knight walk the 10 metres to the halt inside the
    // box. The point there subscribes to "Cleared", so the guard's death makes the knight run.
    mission.Play(6);
    EXPECT_EQ(knight.GetMovement().GetSpeed(), EPlayerMovementSpeed::Pause);
    mission.Kill("Guard");
    EXPECT_TRUE(mission.PlayUntil([&] { return knight.GetMovement().GetSpeed() == EPlayerMovementSpeed::Run; }, 2));

    // Throws away whatever the mission has warned of so far, so that the single warning counted
    // below belongs to the text that does not parse.
    mission.TakeWarnings();
    knight.SetGameFeaturesData(nullptr, "false,maybe");
    EXPECT_EQ(mission.TakeWarnings().size(), 1);
    EXPECT_TRUE(GameFeatures::GetInstance().IsWeaponAvailable(SelectedWeaponType::Default));
}

TEST(LevelActionList, IsWrittenAndReadAsTypedListsInTheSameOrder) {
    TestWorld world;
    const auto read = [](const std::string& text) {
        LevelActionList list;
        const auto file = XmlFile::Parse("list", text);
        FieldReader(*file).Read(file->Root(), list);
        return list;
    };
    LevelActionList authored = read(
        R"(<list><LevelAction_Wait Duration="1"/><LevelAction_Checkpoint/><LevelAction_Wait Duration="2"/></list>)");
    // Has to run before WriteFields, because it sorts the actions into the typed lists that are
    // stored. The two waits land in one list and the checkpoint between them in another, so their
    // common order must be stored as well.
    authored.OnBeforeSerialize();
    pugi::xml_document stored;
    WriteFields(stored.append_child("list"), &authored, ClassOf<LevelActionList>());
    EXPECT_EQ(stored.select_nodes("list/m_LevelActions_Wait/*").size(), 2);
    std::ostringstream text;
    stored.save(text);

    LevelActionList again = read(text.str());
    for (LevelActionList* list : {&authored, &again}) {
        std::vector<float> durations;
        for (const auto& action : list->GetLevelActions()) {
            const auto* wait = dynamic_cast<const LevelAction_Wait*>(action.get());
            // An action that is no wait is noted as 0, so 1, 0, 2 shows that the checkpoint has
            // kept its place between the waits.
            durations.push_back(wait ? wait->Duration : 0);
        }
        EXPECT_EQ(durations, (std::vector<float>{1, 0, 2}));
    }
}

}  // namespace
}  // namespace level_actions_test
