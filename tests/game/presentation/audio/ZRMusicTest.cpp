#include "game/presentation/audio/ZRMusic.h"

#include <gtest/gtest.h>

#include "engine/audio/Audio.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/Time.h"
#include "engine/data/Argument.h"
#include "engine/scene/Template.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/presentation/audio/ExternalAudioHandler.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/shell/Global.h"
#include "tests/support/SoundMeasures.h"
#include "tests/support/TestWorld.h"

namespace {

class ZRMusicTest : public testing::Test {
protected:
    ZRMusicTest() {
        Template::Find("audio/Audio")->Copy();
        m_world.Step();
        Music().PlayMusic("", true, 0.8f, 0);
        m_world.Step();
    }

    static ZRMusic& Music() { return *ZRMusic::GetInstance(); }
    static float Cutoff() { return Music().Object().Get<LowPassFilter>()->cutoff; }
    float VolumeAfter(float seconds) { return m_world.Play(seconds), Music().GetCurrentVolume(); }

    TestWorld m_world;
};

TEST_F(ZRMusicTest, TheDefaultTrackIsHeardThroughTheEffectsMuteAndLoops) {
    EXPECT_EQ(Music().GetCurrentClipMusicID(), "Music 1");
    Music().PlayMusic("No such track");
    m_world.Play(61);
    EXPECT_NEAR(Music().GetCurrentClipTime(), 1, 0.05f);

    ZRAudio::MuteSoundEffects(true);
    Audio::Instance().StartRecording();
    m_world.Play(0.5f);
    EXPECT_GT(SoundMeasures::PeakOf(Audio::Instance().TakeRecording()), 0.1f);
}

TEST_F(ZRMusicTest, ANewTrackWaitsForTheOldToFadeAndARampWaitsForBoth) {
    Music().PlayMusic("FE_Main", true, 0.5f, 2);
    Music().IncreaseVolume(0.9f, 0.2f);
    EXPECT_NEAR(VolumeAfter(1), 0.4f, 0.01f);
    EXPECT_EQ(Music().GetCurrentClipMusicID(), "Music 1");
    EXPECT_NEAR(VolumeAfter(2), 0.7f, 0.02f);
    EXPECT_EQ(Music().GetCurrentClipMusicID(), "FE_Main");
    EXPECT_TRUE(Music().IsVolumeChanging());
    EXPECT_EQ(VolumeAfter(2), 0.9f);
    EXPECT_FALSE(Music().IsVolumeChanging());
    EXPECT_EQ(Music().GetStoredVolume(), 0.5f);

    Music().PlayMusic("Music 1", true, 0.5f, 2);
    Music().IncreaseVolume(1, 1);
    Music().StopCurrentMusic(0.1f);
    VolumeAfter(1);
    Music().PlayMusic("FE_Main", true, 0.5f, 0.1f);
    EXPECT_EQ(VolumeAfter(3), 0.5f) << "the ramp was for the track before";
}

TEST_F(ZRMusicTest, TheTrackThatIsPlayingOnlyChangesItsVolume) {
    Music().PlayMusic("Music 1", true, 0.4f, 1, 30, false);
    EXPECT_NEAR(VolumeAfter(0.25f), 0.6f, 0.02f);
    EXPECT_EQ(VolumeAfter(0.75f), 0.4f);
    EXPECT_NEAR(Music().GetCurrentClipTime(), 1, 0.05f);
    EXPECT_EQ(Music().GetStoredVolume(), 0.8f);

    Music().PlayMusic("Music 1", true, 1, 5);
    m_world.Step();
    EXPECT_EQ(Music().GetCurrentVolume(), 1);
}

TEST_F(ZRMusicTest, AStoppedTrackStartsOnceAndAtItsPlace) {
    Music().StopCurrentMusic();
    m_world.Step();
    EXPECT_FALSE(Music().IsMusicPlaying());

    Music().PlayMusic("Music 1", false, 0.6f, 1, 20, true, 0.5f);
    EXPECT_EQ(VolumeAfter(1), 0.6f);
    EXPECT_NEAR(Music().GetCurrentClipTime(), 20.5f, 0.05f) << "at half the pitch";
}

TEST_F(ZRMusicTest, ATrackThatIsCalledBackWhileItFadesDoesNotBeginAnew) {
    m_world.Play(5);
    Music().PlayMusic("FE_Main", true, 0.8f, 1);
    m_world.Play(0.3f);
    Music().PlayMusic("Music 1", true, 0.8f, 1, 6);
    m_world.Step(2);
    EXPECT_NEAR(Music().GetCurrentClipTime(), 5.3f, 0.1f);
}

TEST_F(ZRMusicTest, DuckingGoesOnWhileTheGameIsPaused) {
    Time::SetScale(0);
    Music().IncreaseVolume(1, 1);
    Music().DecreaseVolume(0.1f, 2);
    m_world.Step(6);
    EXPECT_NEAR(Music().GetCurrentVolume(), 0.5f, 1e-4f);
}

TEST_F(ZRMusicTest, ItMakesWayForAnotherApplicationsMusic) {
    GameData::GetInstance().GetSettings().MusicVolume = 0.5f;
    SceneObject& object = m_world.Find(ExternalAudioHandler::GAME_OBJECT);
    object.Send(ExternalAudioHandler::METHOD, {std::string("Playing")});
    EXPECT_EQ(VolumeAfter(0.1f), 0);
    object.Send(ExternalAudioHandler::METHOD, {std::string("Stopped")});
    EXPECT_FLOAT_EQ(VolumeAfter(0.1f), 0.4f);
}

TEST_F(ZRMusicTest, MufflingGlidesAndCanTurnBackHalfWay) {
    Music().EnableLowPassFilter();
    m_world.Play(0.5f);
    EXPECT_NEAR(Cutoff(), 14000, 600);
    Music().DisableLowPassFilter();
    m_world.Play(0.6f);
    EXPECT_EQ(Cutoff(), 22000);
}

TEST_F(ZRMusicTest, ItFollowsTheDuelsSlowMotionUntilItIsReset) {
    Game game;
    Player player;
    Game::s_Instance = &game;
    game.m_Player = &player;
    Global::SetInGame(true);
    player.m_eState = Player::EPlayerState::Melee;
    player.m_invMeleeTimeScale = 2;
    Time::SetScale(0.25f);
    Music().PlayMusic("FE_Main", true, 0.9f, 0, 10);
    EXPECT_EQ(VolumeAfter(0.2f), 0.5f) << "a track resumed in a duel stays low";

    game.m_eState = Game::EState::Paused;
    Time::SetScale(0);
    m_world.Step();
    EXPECT_EQ(std::pair(Music().GetCurrentPitch(), Cutoff()), std::pair(1.f, 22000.f)) << "the menu has a track too";
    game.m_eState = Game::EState::Active;
    Time::SetScale(0.25f);
    m_world.Step();

    player.m_eState = Player::EPlayerState::Normal;
    Time::SetScale(1);
    m_world.Step();
    EXPECT_EQ(std::pair(Music().GetCurrentPitch(), Cutoff()), std::pair(0.5f, 5500.f));
    Music().Reset();
    EXPECT_EQ(std::pair(Music().GetCurrentPitch(), Cutoff()), std::pair(1.f, 22000.f));
}

}  // namespace
