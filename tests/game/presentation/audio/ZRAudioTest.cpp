#include "game/presentation/audio/ZRAudio.h"

#include <gmock/gmock.h>

#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/Time.h"
#include "engine/scene/Template.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/presentation/audio/AudioListenerAssistant.h"
#include "game/presentation/audio/ZRMusic.h"
#include "tests/support/SoundMeasures.h"
#include "tests/support/TestWorld.h"

namespace {

class ZRAudioTest : public testing::Test {
protected:
    ZRAudioTest() {
        m_world.AddFile("data/Field.asset", R"(<ZRAudioBank m_AudioBankName="Field"><m_Sounds>
            <item ID="Hit" Sounds="sample/Clank"/>
            <item ID="Hum" Sounds="sample/EngineLoop"/>
            <item ID="Voice" Tag="VO" Sounds="sample/EngineLoop"/>
            <item ID="Rare" Sounds="sample/Clank" MinIntervalBetween="0.5"/>
            <item ID="Fanfare" Sounds="sample/Clank" ActAsMusic="true"/>
            <item ID="Varied" Sounds="sample/Clank sample/Footstep" VolumeMin="0.4" VolumeMax="0.6"
                  PitchRandomness="0.1" MaxDistance="70" SpatialBlend="0.5" BypassDoppler="false"/>
            <item ID="Empty"/></m_Sounds></ZRAudioBank>)");
        Template::Find("audio/Audio")->Copy();
        ZRAudio::LoadAudioBank(Assets::Load<ZRAudioBank>("Field"));
    }

    static ZRAudio& Effects() { return *ZRAudio::GetInstance(); }
    static std::vector<SoundSource*> Heard() { return Audio::Instance().PlayingSources(); }
    static SoundSource* Once(std::string_view key) { return ZRAudio::Play(key, Vec3(), 1, false); }
    static SoundSource* Loop(SceneObject* parent = nullptr) {
        return ZRAudio::Play("Field_Hum", Vec3(), 0.8f, true, parent);
    }
    static float CutoffOf(const SoundSource* src) { return src->Object().Get<LowPassFilter>()->cutoff; }

    TestWorld m_world;
};

TEST_F(ZRAudioTest, EveryButtonSoundIsHeardWhereverTheCameraIs) {
    m_world.Load(R"(<object name="Ears"><SoundListener/></object>)").SetPosition({900, 0, 0});
    Audio::Instance().StartRecording();
    for (EUIButtonAudio kind : EnumValues<EUIButtonAudio>()) {
        ZRAudio::PlayUIButtonSound(kind);
        m_world.PlayUntil([] { return Heard().empty(); });
        EXPECT_EQ(SoundMeasures::PeakOf(Audio::Instance().TakeRecording()) > 0.1f, kind != EUIButtonAudio::None)
            << EnumName(kind);
    }
}

TEST_F(ZRAudioTest, TheEarsGoAlongToAnotherCameraAndHearFromThere) {
    m_world.Load(
        R"(<object name="Ears" position="0 0 -140" rotation="0 90 0"><SoundListener/><AudioListenerAssistant/></object>
                    <object name="OtherCamera" position="0 0 -5"/>)");
    const auto loudnessOfAHit = [&] {
        Audio::Instance().StartRecording();
        Once("Field_Hit");
        m_world.PlayUntil([] { return Heard().empty(); });
        return SoundMeasures::PeakOf(Audio::Instance().TakeRecording());
    };
    const float fromAfar = loudnessOfAHit();
    AudioListenerAssistant::Instance()->Attach(&m_world.Find("OtherCamera"));
    EXPECT_GT(loudnessOfAHit(), 4 * fromAfar);
    EXPECT_EQ(m_world.Find("Ears").Forward(), Math::kForward);
}

TEST_F(ZRAudioTest, WhatCannotSoundIsSkipped) {
    for (const char* key : {"", "Hit", "field_hit", "Field_Empty"}) EXPECT_FALSE(Once(key)) << key;

    const auto bank = Assets::Load<ZRAudioBank>("Field");
    ZRAudio::LoadAudioBank(bank);
    ZRAudio::UnloadAudioBank(bank);
    EXPECT_FALSE(Once("Field_Hit"));
    EXPECT_TRUE(Once("UI_Nav"));

    m_world.Find("Audio").DestroyNow();
    EXPECT_FALSE(Once("UI_Nav"));
}

TEST_F(ZRAudioTest, AnIntervalPassesInScaledTimeOnly) {
    EXPECT_FALSE(Once("Field_Rare"));
    m_world.Play(0.6f);
    EXPECT_TRUE(Once("Field_Rare"));
    Time::SetScale(0);
    m_world.Play(1);
    EXPECT_FALSE(Once("Field_Rare"));
}

TEST_F(ZRAudioTest, AnIntervalStillPassesInAGameThatWasLeftOpenForAFortnight) {
    Effects().OnFrame(14 * 24 * 3600);
    EXPECT_TRUE(Once("Field_Rare"));
    m_world.Play(0.6f);
    EXPECT_TRUE(Once("Field_Rare"));
}

TEST_F(ZRAudioTest, EachPlayVariesWithinTheEffectsRanges) {
    std::set<SoundClip*> clips;
    std::set<float> volumes, pitches;
    for (int i = 0; i < 20; ++i) ZRAudio::Play("Field_Varied", {1, 2, 3});
    for (const SoundSource* src : Heard()) {
        clips.insert(src->Clip().get());
        volumes.insert(src->volume);
        pitches.insert(src->pitch);
        EXPECT_EQ(std::tuple(src->Object().Position(), src->maxDistance, src->spatialBlend, src->dopplerLevel),
                  std::tuple(Vec3(1, 2, 3), 70, 0.5f, 1));
    }
    EXPECT_EQ(clips.size(), 2u);
    EXPECT_THAT(volumes, testing::AllOf(testing::SizeIs(20), testing::Each(testing::FloatNear(0.5f, 0.1f))));
    EXPECT_THAT(pitches, testing::AllOf(testing::SizeIs(20), testing::Each(testing::FloatNear(1, 0.1f))));
}

TEST_F(ZRAudioTest, ABareClipIsAsLoudWhateverItsSourcePlayedBefore) {
    m_world.Load(R"(<object name="Ears"><SoundListener/></object>)");
    const auto loudnessAfter = [&](std::string_view effect) {
        Once(effect)->Stop();
        Audio::Instance().StartRecording();
        ZRAudio::Play(Assets::Load<SoundClip>("sample/Clank"), {0, 0, 40}, 1, 50, false);
        m_world.PlayUntil([] { return Heard().empty(); });
        return SoundMeasures::PeakOf(Audio::Instance().TakeRecording());
    };
    EXPECT_NEAR(loudnessAfter("Field_Hit"), loudnessAfter("UI_Back"), 0.01f);
}

TEST_F(ZRAudioTest, TheMuteLetsOnlySomePlaysThrough) {
    SoundSource& own = SceneObject::Create("Popup").Add<SoundSource>();
    const std::tuple<const char*, std::function<void()>, bool> cases[] = {
        {"plain", [] { ZRAudio::Play("Field_Hit", Vec3()); }, false},
        {"without a place", [] { ZRAudio::Play2D("Field_Hit"); }, false},
        {"a bare clip", [] { ZRAudio::Play(Assets::Load<SoundClip>("sample/Clank"), Vec3(), 1, 50, false); }, false},
        {"tagged", [] { Once("Field_Voice"); }, true},
        {"on the caller's source", [&] { ZRAudio::PlayOnAudioSource(&own, "Field_Hit"); }, true},
        {"always", [] { ZRAudio::Play("Field_Hit", Vec3(), true); }, true},
    };
    GameData::GetInstance();  // loading the game sets the volume
    ZRAudio::SetMasterVolume(0);
    ZRAudio::SetMasterVolume(0.7f);
    for (const auto& [what, play, plays] : cases) {
        const size_t before = Heard().size();
        play();
        EXPECT_EQ(Heard().size() > before, plays) << what;
    }
    EXPECT_TRUE(Heard().back()->ignoreListenerVolume);

    GameData::GetInstance().GetSettings().SfxVolume = 0;
    ZRAudio::Play("Field_Hit", Vec3(), true);
    EXPECT_EQ(Heard().size(), 3u);
    EXPECT_EQ(SoundListener::Volume(), 0);
    ZRAudio::MuteSoundEffects(false);
    EXPECT_EQ(SoundListener::Volume(), 0.7f);
}

TEST_F(ZRAudioTest, AnEffectThatActsAsMusicFollowsTheMusicsVolume) {
    ZRMusic::SetMasterVolume(0.5f);
    SoundSource* src = ZRAudio::Play("Field_Fanfare", Vec3(), 0.8f, false);
    EXPECT_FLOAT_EQ(src->volume, 0.4f);
    EXPECT_TRUE(src->ignoreListenerVolume);
    ZRAudio::PlayOnAudioSource(src, "Field_Fanfare", 0.8f, 0.9f);
    EXPECT_FLOAT_EQ(src->volume, 0.9f);
}

TEST_F(ZRAudioTest, ATagReachesItsSoundsButNotTheNextOnTheirSources) {
    SoundSource* voice = Once("Field_Voice");
    SoundSource* hit = Once("Field_Hit");
    Effects().ToggleMuteTaggedAudioSources("VO", true);
    Effects().ToggleIgnoreListenerTaggedAudioSources("VO", true);
    EXPECT_TRUE(voice->mute && voice->ignoreListenerVolume);
    EXPECT_FALSE(hit->mute || hit->ignoreListenerVolume);
    EXPECT_FALSE(Once("Field_Voice"));

    voice->Stop();
    ASSERT_EQ(Once("Field_Hit"), voice);
    EXPECT_FALSE(voice->mute || voice->ignoreListenerVolume);

    Effects().ToggleMuteTaggedAudioSources("VO", false);
    EXPECT_TRUE(Once("Field_Voice")->ignoreListenerVolume);
}

TEST_F(ZRAudioTest, FinishedSoundsAndStoppedLoopsGiveTheirSourcesBack) {
    SoundSource* first = Loop();
    SoundSource* second = Loop();
    SoundSource* third = Once("Field_Hit");
    EXPECT_EQ(third->Object().Name(), "Source_2");
    ZRAudio::StopLoopingSound("Field_Hum");
    ZRAudio::StopLoopingSound(third);
    EXPECT_THAT(Heard(), testing::ElementsAre(second, third));

    ZRAudio::FadeOutLoopingSound(second);
    m_world.Play(0.2f);
    EXPECT_NEAR(second->volume, 0.4f, 0.04f);
    m_world.Play(1.5f);
    for (int i = 0; i < 3; ++i) ZRAudio::Play("Field_Hit", Vec3());
    EXPECT_THAT(Heard(), testing::ElementsAre(first, second, third));
    m_world.Play(1.5f);
    EXPECT_THAT(Heard(), testing::IsEmpty());
}

TEST_F(ZRAudioTest, ASoundFollowsItsParentUnlessThatIsHidden) {
    SceneObject& drone = SceneObject::Create("Drone");
    const Ref<SoundSource> hum = Loop(&drone);
    drone.SetPosition({5, 6, 7});
    EXPECT_EQ(hum->Object().Position(), Vec3(5, 6, 7));

    drone.SetActive(false);
    const Ref<SoundSource> hit = ZRAudio::Play("Field_Hit", Vec3(), 1, false, &drone);
    EXPECT_EQ(hit->Object().Position(), Vec3(5, 6, 7));
    drone.SetActive(true);
    EXPECT_TRUE(hum->IsPlaying());
    drone.DestroyNow();
    EXPECT_THAT(Heard(), testing::ElementsAre(hit.Get()));
    EXPECT_EQ(Loop()->Object().Name(), "Source_2");
}

TEST_F(ZRAudioTest, ALoopBegunWhileMutedFadesUpOnEachUseOfItsSource) {
    ZRAudio::MuteSoundEffects(true);
    for (int use = 0; use < 2; ++use) {
        SoundSource* src = Loop();
        m_world.Play(0.35f);
        EXPECT_EQ(src->volume, 0);
        m_world.Play(0.35f);
        EXPECT_NEAR(src->volume, 0.3f, 0.04f);
        ZRAudio::FadeOutLoopingSound(src);
        m_world.Play(0.2f);
        EXPECT_FALSE(src->IsPlaying()) << use;
    }
    SoundSource* src = Loop();
    m_world.Play(2);
    EXPECT_FLOAT_EQ(src->volume, 0.8f);
}

TEST_F(ZRAudioTest, NoFadeOfAStoppedLoopReachesTheNextSound) {
    for (bool fadingOut : {false, true}) {
        ZRAudio::MuteSoundEffects(true);
        SoundSource* src = Loop();
        m_world.Play(0.8f);
        if (fadingOut) ZRAudio::FadeOutLoopingSound(src);
        ZRAudio::StopLoopingSound(src);
        ZRAudio::MuteSoundEffects(false);

        ASSERT_EQ(ZRAudio::Play("Field_Hum", Vec3(), 0.1f, false), src);
        m_world.Play(1);
        EXPECT_FLOAT_EQ(src->volume, 0.1f);
        src->Stop();
    }
}

TEST_F(ZRAudioTest, APauseHoldsExactlyWhatWasPlaying) {
    SoundSource& own = SceneObject::Create("Popup").Add<SoundSource>();
    ZRAudio::PlayOnAudioSource(&own, "Field_Voice");
    SoundSource* hit = Once("Field_Hit");
    SoundSource* hum = Loop();
    m_world.Play(0.3f);

    Effects().OnEnterPause();
    EXPECT_THAT(Heard(), testing::IsEmpty());
    EXPECT_NE(Once("UI_Select"), hit);
    ZRAudio::StopLoopingSound(hum);
    m_world.Play(2);
    Effects().OnExitPause();

    EXPECT_THAT(Heard(), testing::UnorderedElementsAre(hit, &own));
    EXPECT_NEAR(hit->ClipTime(), 0.3f, 0.02f);
}

TEST_F(ZRAudioTest, ANewPauseDropsTheSoundsOfOneThatNeverEnded) {
    SoundSource* old = Once("Field_Hit");
    Effects().OnEnterPause();
    SoundSource* fresh = Once("Field_Hit");
    Effects().OnEnterPause();
    Effects().OnExitPause();
    EXPECT_THAT(Heard(), testing::ElementsAre(fresh));
    EXPECT_EQ(Once("Field_Hit"), old);
}

TEST_F(ZRAudioTest, ALoopThatANewPauseDroppedIsNotTheOneToBeStopped) {
    ZRAudio::Play("Field_Hit", {}, 1, true);
    Effects().OnEnterPause();
    ZRAudio::Play("Field_Hit", {}, 1, true);
    Effects().OnEnterPause();
    Effects().OnExitPause();
    ASSERT_THAT(Heard(), testing::SizeIs(1));
    ZRAudio::StopLoopingSound("Field_Hit");
    EXPECT_THAT(Heard(), testing::IsEmpty());
}

TEST_F(ZRAudioTest, DuckingGoesOnWhileTheGameIsPaused) {
    ZRAudio::SetMasterVolume(0.5f);
    Time::SetScale(0);
    Effects().DecreaseListenerVolume(0.2f);
    m_world.Step(26);
    EXPECT_NEAR(SoundListener::Volume(), 0.11f, 1e-4f);
    m_world.Step(5);
    EXPECT_FLOAT_EQ(SoundListener::Volume(), 0.1f);

    Time::SetScale(1);
    Effects().IncreaseListenerVolume(1);
    m_world.Play(0.4f);
    EXPECT_NEAR(SoundListener::Volume(), 0.3f, 0.01f);
}

TEST_F(ZRAudioTest, MufflingGlidesAndCanTurnBackHalfWay) {
    const SoundSource* old = Loop();
    Effects().EnableLowPassFilter();
    const SoundSource* fresh = Loop();
    m_world.Play(0.5f);
    EXPECT_NEAR(CutoffOf(old), 14000, 600);
    EXPECT_EQ(CutoffOf(fresh), 6000);

    Effects().DisableLowPassFilter();
    m_world.Play(1.1f);
    EXPECT_EQ(CutoffOf(old), 22000);
    EXPECT_EQ(CutoffOf(fresh), 22000);
}

TEST_F(ZRAudioTest, ThePlayBudgetComesBackWithTime) {
    while (Effects().CheckAudioCount()) Effects().AddToAudioCount();
    m_world.Play(1.9f);
    EXPECT_FALSE(Effects().CheckAudioCount());
    m_world.Play(0.2f);
    EXPECT_TRUE(Effects().CheckAudioCount());
}

TEST_F(ZRAudioTest, TheSurroundingsSoundWhileTheCameraIsNear) {
    SceneObject& camera = m_world.Load(R"(
        <object name="Camera" tag="MainCamera" position="50 0 0"><SphereCollider/><RigidBody kinematic="true"/></object>
        <object name="Crate"><SphereCollider/><RigidBody kinematic="true"/></object>
        <object name="Forge" scale="2"><SphereCollider/><ZREnvAudio envAudioID="Field_Hum"/></object>
        <object name="Bell"><SphereCollider/>
          <ZREnvAudio envAudioID="Field_Hit" looping="false" minRepeatGap="3" maxRepeatGap="3"/></object>)");
    const auto soundsAfter = [&](float seconds) { return m_world.Play(seconds), Heard().size(); };
    EXPECT_EQ(soundsAfter(2), 0u);

    camera.SetPosition({35, 0, 0});
    EXPECT_EQ(soundsAfter(0.2f), 2u);
    EXPECT_EQ(soundsAfter(2.5f), 1u);
    EXPECT_EQ(Heard().at(0)->maxDistance, 40);
    EXPECT_EQ(soundsAfter(0.5f), 2u);

    camera.SetPosition({50, 0, 0});
    EXPECT_EQ(soundsAfter(3), 0u);
}

TEST_F(ZRAudioTest, AShownObjectPlaysAfterItsDelayAsOftenAsItMay) {
    ZRAudio::UnloadAudioBank(Assets::Load<ZRAudioBank>("Field"));
    SceneObject& flare = m_world.Load(R"(<object name="Flare"><AudioBankSetup m_audioBanks="Field"/>
        <ZRAudioPlayOnEnable audioID="Field_Hit" delay="0.3" playCount="2"/></object>)");
    for (size_t expected : {1, 1, 0}) {
        m_world.Play(0.2f);
        EXPECT_EQ(Heard().size(), 0u);
        m_world.Play(0.2f);
        EXPECT_EQ(Heard().size(), expected);
        flare.SetActive(false);
        flare.SetActive(true);
    }
}

TEST_F(ZRAudioTest, TheLoopOfAnObjectShownAgainDoesNotPileUp) {
    SceneObject& fire =
        m_world.Load(R"(<object name="Fire"><ZRAudioPlayOnEnable audioID="Field_Hum" looping="true"/></object>)");
    for (int i = 0; i < 3; ++i) {
        fire.SetActive(false);
        fire.SetActive(true);
        m_world.Step(2);
    }
    EXPECT_EQ(Heard().size(), 1u);
    fire.Destroy();
    m_world.Step();
    EXPECT_THAT(Heard(), testing::IsEmpty());
    EXPECT_TRUE(Loop()->IsPlaying());
}

}  // namespace
