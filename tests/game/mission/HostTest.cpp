#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scenes.h"
#include "engine/text/TextLabel.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDPause.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/mission/scripting/Objective.h"
#include "game/player/Player.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/cameras/CameraBase.h"
#include "game/presentation/cameras/CameraManager.h"
#include "tests/support/MissionWorld.h"
#include "tests/support/TestGame.h"

namespace host_test {
namespace {

struct MissionHost : testing::Test {
    // The fall, up to the page that follows it.
    void Fall() { mission.Do("fell the knight \n wait screen FailureScreen"); }

    void Reload(EExitUIType how) {
        mission.Host().ExitUI(how);
        mission.Deploy();
    }

    // Up to the first frame of the new scene.
    void BeginToReload(EExitUIType how) {
        const Ref<Game> old = &mission.Host();
        old->ExitUI(how);
        mission.PlayUntil([&] { return !old && Game::GetInstance(); });
    }

    MissionWorld mission;
};

const MissionWorld::Setup kWithCheckpoint{
    .points =
        R"(<point at="0 0 0"/><point at="0 0 10"><LevelAction_Trigger TargetObj="^Before"/><LevelAction_Checkpoint/>
        <LevelAction_Trigger TargetObj="^After"/><LevelAction_PlayerSpeed to="Pause"/></point><point at="0 0 90"/>)",
    .objects = R"(<object name="Before" active="false"/><object name="After" active="false"/>)"};

TEST_F(MissionHost, AReviveRunsWhatFollowsTheCheckpointAndARestartBeginsAnew) {
    mission.Start(kWithCheckpoint);
    mission.Do("wait point 1 \n step 2");
    Fall();
    Reload(EExitUIType::Revive);
    EXPECT_NEAR(mission.Knight().GetPosition().z, 10, 1);
    EXPECT_FALSE(mission.Find("Before").IsActive());
    EXPECT_TRUE(mission.Find("After").IsActive());

    Fall();
    Reload(EExitUIType::Restart);
    EXPECT_LT(mission.Knight().GetPosition().z, 5);
    EXPECT_FALSE(mission.Find("After").IsActive());
}

TEST_F(MissionHost, AKeyEventOfTheCheckpointsPointAlsoLeadsOnAfterARevive) {
    mission.Start({.points = R"(<point at="0 0 0"/><point at="0 0 10" listener="Box">
          <LevelAction_Checkpoint/><LevelAction_Objective m_Objective="^Goal"/><LevelAction_PlayerSpeed to="Pause"/>
          <KeyEventSub_Cue m_EventID="Met" m_FunctionName="StartPlayerWalk"/></point><point at="0 0 20"/><point at="0 0 90"/>)",
                   .objects = R"(<object name="Goal"><ObjectiveKillUnits/></object><object name="Box" position="0 0 10">
          <KeyEventListener size="20"><KeyEvent_ObjectiveCompleted m_RefID="Met" m_Objective="^Goal"/></KeyEventListener></object>)"});
    mission.Do("wait point 1 \n step 2");
    Fall();
    Reload(EExitUIType::Revive);
    mission.Spawn("UlvekGrunt", {0, 0, 60}).Kill(AttackType::Brennet, AttackSource::Player);
    mission.Do("wait point 2");
}

TEST_F(MissionHost, ACheckpointOnAnUnknownPathMeansTheStart) {
    mission.Start(kWithCheckpoint);
    ScoreData::GetInstance().OnCheckpointReached("Elsewhere", 1);
    Fall();
    Reload(EExitUIType::Revive);
    EXPECT_LT(mission.Knight().GetPosition().z, 5);
}

TEST_F(MissionHost, ACheckpointThatComesAfterTheFallDoesNotCount) {
    mission.Start({.points = R"(<point at="0 0 0"><LevelAction_Objective m_Objective="^Goal"/></point>
        <point at="0 0 10"><LevelAction_Checkpoint/></point>
        <point at="0 0 20"><LevelAction_PlayerSpeed to="Pause"/><LevelAction_Wait Duration="2"/><LevelAction_Checkpoint/></point>
        <point at="0 0 90"/>)",
                   .objects = R"(<object name="Goal"><ObjectiveKillUnits/></object>)"});
    mission.Do("wait point 2");
    Fall();
    Reload(EExitUIType::Revive);
    mission.Do("expect objective Goal Active \n expect no point 2");
}

TEST_F(MissionHost, AReviveRestoresTheLastCameraThatWasNoCinematicShot) {
    mission.Start({.points = R"(<point at="0 0 0"><LevelAction_Camera BlendTime="0"/></point>
        <point at="0 0 10"><LevelAction_Camera CamType="Offset" BlendTime="0"/></point>
        <point at="0 0 20"><LevelAction_Camera CamType="Cinematic"/><LevelAction_Checkpoint/><LevelAction_PlayerSpeed to="Pause"/>
          <LevelAction_Wait Duration="60"/><LevelAction_Camera/></point><point at="0 0 90"/>)"});
    mission.Do("wait point 2 \n step 2");
    Fall();
    Reload(EExitUIType::Revive);
    EXPECT_EQ(mission.Host().GetCameraManager()->GetCurrentGameCamera()->m_CameraName, "OffsetCamera");
}

TEST_F(MissionHost, OnlyAReviveAtACheckpointKeepsTheBoostsAndSkipsTheBriefing) {
    TestGame::Reach("HB02");
    GameDataConsumables& stock = GameData::GetInstance().GetConsumables();
    const struct {
        EExitUIType how;
        bool checkpoint, goesOn;
    } cases[] = {
        {EExitUIType::Revive, true, true}, {EExitUIType::Revive, false, false}, {EExitUIType::Restart, true, false}};
    for (const auto& row : cases) {
        SCOPED_TRACE(testing::Message() << EnumName(row.how) << " " << row.checkpoint);
        mission.Start(kWithCheckpoint);
        stock.AddConsumables(EConsumable::BoostXP, 1);
        stock.OnMissionStart();
        if (row.checkpoint) mission.Do("wait point 1 \n step 2");
        Fall();
        BeginToReload(row.how);
        mission.PlayUntil([&] { return mission.Host().HasFadedIn(); });
        EXPECT_EQ(mission.Host().GetState(), row.goesOn ? Game::EState::Active : Game::EState::PreMission);
        EXPECT_EQ(stock.IsCurrentlyActive(EConsumable::BoostXP), row.goesOn);
        mission.Do("deploy");
        EXPECT_FALSE(ZRAudio::IsMuted());
    }
}

TEST_F(MissionHost, NoPauseMenuOpensUnseenBeforeThePictureFadesIn) {
    mission.Start({});
    Fall();
    BeginToReload(EExitUIType::Restart);
    mission.PlayUntil([&] { return mission.Host().IsInActiveState(); });
    mission.Step(2);
    mission.Host().OnApplicationPaused();
    mission.Do("key Escape \n wait 1");
    EXPECT_TRUE(mission.Host().HasFadedIn());
}

TEST_F(MissionHost, AFightThatWouldBeginInTheBackgroundIsPaused) {
    mission.Start(kWithCheckpoint);
    mission.Do("wait point 1 \n step 2");
    Fall();
    BeginToReload(EExitUIType::Revive);
    mission.Do("pause \n wait mission Paused \n resume \n wait screen PauseMenu \n tap Resume \n wait mission Active");
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(MissionHost, APauseListsTheGoalsAndGivesSlowMotionBack) {
    mission.Start(
        {.objects =
             R"(<object name="Met"><ObjectiveKillUnits m_KillsRequired="0" m_MessageTextID="STRL_OBJECTIVE_KILL"/></object>
        <object name="Idle"><ObjectiveKillUnits m_MessageTextID="STRL_OBJECTIVE_TIME"/></object>
        <object name="Open"><ObjectiveKillUnits m_MessageTextID="STRL_OBJECTIVE_PROTECT"/></object>)"});
    for (const char* goal : {"Met", "Open"}) mission.Get<Objective>(goal).BeginObjective();
    mission.Step();
    Time::SetScale(0.25f);
    mission.Host().OnApplicationPaused();
    mission.Do("wait screen PauseMenu");
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_EQ(mission.Get<TextLabel>("PauseMenu/Page/Mission/Goals").Text(), "Hunt\nBulwark\n");
    EXPECT_EQ(mission.Get<TextLabel>("PauseMenu/Page/Mission/Progress").Text(),
              " <#00ff00><sprite=3></color><sprite=2>\n <#777777><sprite=5></color><sprite=4>\n");
    mission.Do("tap Resume \n wait mission Active");
    EXPECT_EQ(Time::Scale(), 0.25f);
}

TEST_F(MissionHost, WithoutAPauseButtonItStillWaitsForWhoeverIsInAnotherWindow) {
    mission.Start({});
    HUD::GetInstance()->GetPauseButton()->ToggleButton(false);
    mission.Step(2);
    Time::SetScale(0.25f);
    mission.Do("pause");
    const double then = Time::Now();
    mission.Play(3);
    EXPECT_LT(Time::Now(), then + 0.1f);
    mission.Do("resume \n step 2");
    EXPECT_TRUE(mission.Host().IsInActiveState());
    EXPECT_EQ(Time::Scale(), 0.25f);
}

TEST_F(MissionHost, AVictoryWaitsForWhoeverIsAwayButHasNoMenuThatCouldThrowItAway) {
    mission.Start({});
    mission.Level().EndLevel(3);
    mission.Do("key Escape \n wait 1 \n expect mission Active \n pause \n wait 5 \n expect mission Paused");
    mission.Do("expect saved Lv.RS01.Story.stars 1");  // the system may end what is in the background
    mission.Do("expect no object PauseMenu active \n resume \n wait mission Results within 3");
}

TEST_F(MissionHost, WhoeverClosesTheGameBeforeTheReportHasWonAllTheSame) {
    mission.Start({});
    mission.Level().EndLevel(3);
    mission.Step();
    mission.Restart();
    EXPECT_GT(TestGame::Level("RS01").GetCurrentStars(), 0);
}

TEST_F(MissionHost, ASecondClickOnThePauseButtonDoesNothing) {
    TestGame::Reach("RS02");  // the prologue's pause has no purse
    mission.Start({});
    mission.Do("mouse at Pause \n mouse Left \n wait screen PauseMenu \n wait reachable Main/Purse");
    mission.Do("mouse Left \n wait 1 \n expect screen PauseMenu \n expect no dialog");
}

TEST_F(MissionHost, ADefeatsPageTakesNoShotThatWasMeantForTheFight) {
    mission.Start({});
    mission.Do("fell the knight \n wait mission Results \n wait 0.8 \n expect no screen FailureScreen");
    mission.Do("wait screen FailureScreen within 1");
}

TEST_F(MissionHost, APauseEndsTheProloguesSlowFade) {
    mission.Start({.level = "FD01"});
    mission.Do(
        "expect no clear picture \n key Escape \n wait clear picture within 0.1 \n wait screen PauseMenu within 1");
}

TEST_F(MissionHost, ItsFirstSoundIsHeardWhileAllElseIsMuted) {
    mission.Do("scene RS01 \n wait sound HUD_Game_Begin");
    EXPECT_TRUE(ZRAudio::IsMuted());
}

TEST_F(MissionHost, ItsFirstSoundIsSilentToWhoeverHasSwitchedEffectsOff) {
    GameData::GetInstance().GetSettings().SfxVolume = 0;
    mission.Do("scene RS01");
    ASSERT_TRUE(mission.PlayUntil([] { return Game::GetWalker() != nullptr; }));
    mission.Do("expect no sound HUD_Game_Begin");
}

TEST_F(MissionHost, AScriptsSilenceEndsWithItsMission) {
    mission.Start(
        {.points =
             R"(<point at="0 0 0"><LevelAction_Wait Duration="1"/><LevelAction_MuteSFX/></point><point at="0 0 90"/>)"});
    ASSERT_TRUE(mission.PlayUntil(ZRAudio::IsMuted));
    mission.Do("key Escape \n wait screen PauseMenu \n tap Leave \n wait scene FrontEnd \n wait 3");
    EXPECT_FALSE(ZRAudio::IsMuted());
}

TEST_F(MissionHost, WhoeverKnowsOnlyTheStylusIsShownTheFingersForTwoSecondsAtLeast) {
    GameDataSettings& seen = GameData::GetInstance().GetSettings();
    seen.SeenTutorial_Cannon_Pencil = seen.SeenTutorial_Zoom_Pencil = true;
    mission.Do("scene RS01 \n wait screen PreMission");
    mission.Host().ExitUI(EExitUIType::Resume);
    mission.Do("wait mission PreMissionTutorial");
    InputFeed::Set(MouseButton::Left, true);
    mission.Do("wait 1.8 \n expect mission PreMissionTutorial \n wait 0.4 \n expect mission Active");
    EXPECT_TRUE(seen.SeenTutorial_Cannon_TwoFingers);
    EXPECT_EQ(Time::Scale(), 1);
}

struct FallInThePrologue : MissionHost {
    FallInThePrologue() {
        mission.Start({.level = "FD01"});
        ZRAudio::Play("Place_Siren", {}, 1, true);
        mission.Do("fell the knight \n wait 1");
    }

    void ExpectAnOpenCampaignAndClearSound() {
        mission.Do("wait mission None \n wait 3");
        const GameData& data = GameData::GetInstance();
        EXPECT_FALSE(data.IsLoadoutSwapActive());
        EXPECT_TRUE(data.IsPrologueDone());
        EXPECT_TRUE(data.GetLevelByID("RS01")->GetUnlocked());
        for (const SoundSource* source : Scenes::FindAll<SoundSource>()) EXPECT_FALSE(source->IsPaused());
        for (const LowPassFilter* filter : Scenes::FindAll<LowPassFilter>()) EXPECT_GT(filter->cutoff, 15000);
    }
};

TEST_F(FallInThePrologue, Lost) { ExpectAnOpenCampaignAndClearSound(); }

TEST_F(FallInThePrologue, LeftWhileTheKnightFalls) {
    mission.Host().PauseButtonPressed();
    mission.Do("wait screen PauseMenu \n tap Leave");
    ExpectAnOpenCampaignAndClearSound();
}

TEST_F(MissionHost, TheCurrencyBarShowsTheSalvageOfAFailure) {
    mission.Start({});
    GameDataPlayer& profile = GameData::GetInstance().GetPlayerData();
    profile.AddCurrency(700, ECurrencyType::Soft);
    Fall();
    ASSERT_GT(profile.GetCurrency(ECurrencyType::Soft), 700);
    mission.Do("wait text " + std::to_string(profile.GetCurrency(ECurrencyType::Soft)) + " within 5");
}

TEST_F(MissionHost, SceneryKeepsItsShadows) {
    mission.Start(
        {.objects = R"(<object name="Wall" position="9 0 30"><MeshRenderer mesh="Cube" material="Lit"/></object>)"});
    EXPECT_TRUE(mission.Get<Renderer>("Wall").castShadows);
}

TEST_F(MissionHost, ASceneWithoutAKnownLevelSaysSoAndLeavesForTheFrontEnd) {
    mission.AddFile("scenes/Lost.scene",
                    R"(<scene><template src="mission/Field"><Game m_LevelIdForTesting="XX99"/></template></scene>)");
    Scenes::Load("Lost");
    mission.Step();
    EXPECT_EQ(mission.TakeErrors().size(), 1);
    mission.Do("wait scene FrontEnd");
}

TEST_F(MissionHost, AChallengeWithoutGameplayLoadsNoSecondScene) {
    std::string campaign = *Assets::FindFile("GameData", ".xml")->ReadBytes();
    const std::string_view attribute = R"(Gameplay="Story")";
    campaign.erase(campaign.find(attribute, campaign.find(R"(<Level ID="RS01" )")), attribute.size());
    mission.AddFile("data/GameData.xml", campaign);
    mission.AddFile("scenes/RS01 - .scene", R"(<scene><object name="Stray"/></scene>)");
    mission.AddFile("scenes/Bare.scene", R"(<scene><template src="mission/Field"/></scene>)");
    Scenes::Load("Bare");
    for (int frame = 0; frame < 30; ++frame) {
        mission.Step();
        ASSERT_FALSE(Scenes::FindByName("Stray"));
    }
    mission.Do("wait scene FrontEnd");
    EXPECT_EQ(mission.TakeErrors().size(), 1) << "it has no path either";
}

TEST_F(MissionHost, AStartThatTakesTenSecondsSaysWhatItWaitsFor) {
    mission.AddFile("scenes/screens/UIScreenGroup_HUD.scene", "<scene/>");
    mission.AddFile("scenes/Slow.scene",
                    R"(<scene><template src="mission/Field"/><object><GameplayRoot/></object></scene>)");
    Scenes::Load("Slow");
    mission.Play(9.5f);
    mission.TakeWarnings();
    mission.Play(3);
    const std::vector<std::string> warnings = mission.TakeWarnings();
    ASSERT_EQ(warnings.size(), 1);
    EXPECT_NE(warnings[0].find("HUD"), std::string::npos);
}

}  // namespace
}  // namespace host_test
