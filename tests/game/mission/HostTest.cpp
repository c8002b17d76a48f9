#include <gtest/gtest.h>

#include "engine/audio/SoundSource.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scenes.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/mission/host/Game.h"
#include "game/mission/score/ScoreData.h"
#include "game/player/Player.h"
#include "game/presentation/audio/ZRAudio.h"
#include "tests/support/MissionWorld.h"

namespace host_test {
namespace {

struct MissionHost : testing::Test {
    // The fall, up to the page that follows it.
    void Fall() { mission.Do("fell the knight \n wait screen FailureScreen"); }

    void Reload(EExitUIType how) {
        mission.Host().ExitUI(how);
        mission.Deploy();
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

TEST_F(MissionHost, ACheckpointOnAnUnknownPathMeansTheStart) {
    mission.Start(kWithCheckpoint);
    ScoreData::GetInstance().OnCheckpointReached("Elsewhere", 1);
    Fall();
    Reload(EExitUIType::Revive);
    EXPECT_LT(mission.Knight().GetPosition().z, 5);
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
