#include "engine/audio/Audio.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/assets/Assets.h"
#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/Files.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "tests/support/SoundMeasures.h"
#include "tests/support/TestWorld.h"

namespace {

class AudioTest : public testing::Test {
protected:
    SoundSource& Play(std::shared_ptr<SoundClip> clip) {
        SoundSource& source = SceneObject::Create("Source").Add<SoundSource>();
        source.SetClip(std::move(clip));
        source.loop = true;
        source.Play();
        return source;
    }

    // A tenth of a second, after the settings have settled.
    std::vector<float> Listen() {
        Audio::Instance().StartRecording();
        m_world.Step(6);
        Audio::Instance().TakeRecording();
        m_world.Step(6);
        return Audio::Instance().TakeRecording();
    }

    TestWorld m_world;
};

TEST_F(AudioTest, ASourceMovesThroughItsClipByTheFrameAtAnyTimeScale) {
    Time::SetScale(0);
    SoundSource& source = Play(SoundMeasures::Tone(440));
    source.pitch = 2;
    m_world.Step(45);
    EXPECT_NEAR(source.ClipTime(), 0.5f, 1e-3f);

    source.Pause();
    m_world.Step(10);
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    m_world.Step(3);
    EXPECT_NEAR(source.ClipTime(), 0.6f, 1e-3f);

    source.Play();
    m_world.Step(3);
    EXPECT_NEAR(source.ClipTime(), 0.1f, 1e-3f);

    source.loop = false;
    source.SetClipTime(0.85f);
    m_world.Step(4);
    EXPECT_TRUE(source.IsPlaying());
    m_world.Step();
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_EQ(source.ClipTime(), 0);
}

TEST_F(AudioTest, HiddenAndDestroyedSourcesFallSilent) {
    SoundSource& source = Play(SoundMeasures::Tone(440));
    source.playOnEnable = true;
    source.Object().SetActive(false);
    source.Play();
    EXPECT_EQ(SoundMeasures::PeakOf(Listen()), 0);
    source.Object().SetActive(true);
    EXPECT_NEAR(SoundMeasures::LevelOf(Listen(), 440), 1, 0.01f);
    source.Object().Destroy();
    EXPECT_EQ(SoundMeasures::PeakOf(Listen()), 0);
}

TEST_F(AudioTest, PitchAndTheClipsOwnRateSetTheFrequency) {
    Play(SoundMeasures::Tone(400, 22050)).pitch = 1.5f;
    const std::vector<float> mix = Listen();
    EXPECT_NEAR(SoundMeasures::LevelOf(mix, 600), 1, 0.01f);
    EXPECT_LT(SoundMeasures::LargestJump(mix), 1.05f * SoundMeasures::kToneLevel * 2 * Math::kPi * 600 / kMixRate);
}

TEST_F(AudioTest, DistanceAndDirectionAreHeardFromTheListener) {
    struct Case {
        const char* what;
        Vec3 offset;
        float blend, left, right;
    };
    const Case cases[] = {
        {"inside the near distance", {5, 0, 0}, 1, 1, 1},        {"four times as far", {40, 0, 0}, 1, 0.25f, 0.25f},
        {"beyond the far distance", {900, 0, 0}, 1, 0.1f, 0.1f}, {"to the right", {0, 0, -10}, 1, 0.39f, 1.36f},
        {"half placed", {40, 0, 0}, 0.5f, 0.625f, 0.625f},       {"not placed", {0, 0, 900}, 0, 1, 1},
    };
    SceneObject& ears = m_world.Load(R"(<object name="Ears"><SoundListener/></object>)");
    ears.SetPlace({7, 8, 9}, Math::FromEuler({0, 90, 0}));
    SceneObject::Create("Later ears").Add<SoundListener>().SetEnabled(false);
    SoundSource& source = Play(SoundMeasures::Tone(440));
    source.maxDistance = 100;
    for (const Case& each : cases) {
        source.Object().SetPosition(ears.Position() + each.offset);
        source.spatialBlend = each.blend;
        const std::vector<float> mix = Listen();
        EXPECT_NEAR(SoundMeasures::LevelOf(mix, 440, 0), each.left, 0.01f) << each.what;
        EXPECT_NEAR(SoundMeasures::LevelOf(mix, 440, 1), each.right, 0.01f) << each.what;
    }
}

TEST_F(AudioTest, WhatApproachesSoundsHigherOnlyWithDoppler) {
    for (const auto& [level, speedUp] : {std::pair{0.f, 1.f}, {1.f, 1.25f}}) {
        SoundSource& source = Play(SoundMeasures::Tone(440));
        source.spatialBlend = 1;
        source.dopplerLevel = level;
        float before = 0;
        for (int frame = 0; frame < 30; ++frame) {
            source.Object().SetPosition({0, 0, 200 - 68.6f * frame / 60});
            before = source.ClipTime();
            m_world.Step();
        }
        EXPECT_NEAR((source.ClipTime() - before) * 60, speedUp, 0.01f);
    }
}

TEST_F(AudioTest, TheFilterCutsAtItsFrequencyUnlessBypassed) {
    for (const auto& [hertz, level] : {std::pair{110, 1.f}, {1100, 0.707f}, {4400, 0.06f}}) {
        SoundSource& source = Play(SoundMeasures::Tone(hertz));
        source.Object().Add<LowPassFilter>().cutoff = 1100;
        EXPECT_NEAR(SoundMeasures::LevelOf(Listen(), hertz), level, 0.01f) << hertz;
        source.bypassEffects = true;
        EXPECT_NEAR(SoundMeasures::LevelOf(Listen(), hertz), 1, 0.01f) << hertz;
        source.Stop();
    }
}

TEST_F(AudioTest, TheListenersVolumeSparesThoseThatIgnoreIt) {
    Play(SoundMeasures::Tone(440));
    Play(SoundMeasures::Tone(700)).ignoreListenerVolume = true;
    SoundListener::SetVolume(0.2f);
    const std::vector<float> mix = Listen();
    EXPECT_NEAR(SoundMeasures::LevelOf(mix, 440), 0.2f, 0.01f);
    EXPECT_NEAR(SoundMeasures::LevelOf(mix, 700), 1, 0.01f);
}

TEST_F(AudioTest, NoChangeClicks) {
    constexpr int kHertz = 97;
    Audio::Instance().StartRecording();
    SoundSource& source = Play(SoundMeasures::Tone(kHertz));
    LowPassFilter& filter = source.Object().Add<LowPassFilter>();
    const std::function<void()> changes[] = {
        [&] { source.volume = 0; },
        [&] { source.volume = 1; },
        [&] { filter.cutoff = 0; },
        [&] { filter.cutoff = 9e4; },
        [&] { source.Pause(); },
        [&] { source.Resume(); },
        [&] { source.Play(); },
        [&] { source.SetClipTime(0.95f); },
        [&] { source.pitch = 0; },
        [&] { source.pitch = 0.9f; },
        [&] { source.volume = NAN; },
        [&] { source.volume = 1; },
        [&] { source.Object().Destroy(); },
    };
    m_world.Step(5);
    for (const auto& change : changes) {
        change();
        m_world.Step(7);
    }
    const std::vector<float> mix = Audio::Instance().TakeRecording();
    const float steepestOfTheTone = SoundMeasures::kToneLevel * 2 * Math::kPi * kHertz / kMixRate;
    EXPECT_LT(SoundMeasures::LargestJump(mix), 2 * steepestOfTheTone);
    EXPECT_TRUE(std::ranges::all_of(mix, [](float sample) { return std::isfinite(sample); }));
}

TEST_F(AudioTest, ManyLoudSoundsAreTurnedDownAndNotClipped) {
    Audio::Instance().StartRecording();
    const auto tone = SoundMeasures::Tone(440);
    for (int i = 0; i < 40; ++i) Play(tone).loop = false;
    m_world.Step(6);
    EXPECT_LT(SoundMeasures::PeakOf(Audio::Instance().TakeRecording()), 1);

    const std::vector<float> mix = Listen();
    EXPECT_GT(SoundMeasures::LevelOf(mix, 440), 1.8f);
    EXPECT_LT(SoundMeasures::LevelOf(mix, 3 * 440), 0.01f);
}

TEST_F(AudioTest, DamagedFilesAreRefusedOrPlayedAsFarAsTheyGo) {
    for (const auto& [path, extension] : {std::pair{"sample/Clank", ".wav"}, {"music/FE_Main", ".ogg"}}) {
        const std::string whole = Assets::FindFile(path, extension)->ReadBytes()->substr(0, 20000);
        for (size_t at : {0, 10, 16, 22, 24, 27, 40, 43, 100, 4500, 19000}) {
            for (const std::string& bytes : {whole.substr(0, at), std::string(whole).replace(at, 1, "\xff")}) {
                const AssetFile file{.fileName = "Damaged", .addedText = std::make_shared<std::string>(bytes)};
                const auto clip = whole.starts_with("RIFF") ? SoundClip::LoadWav(file) : SoundClip::LoadOgg(file);
                EXPECT_EQ(m_world.TakeErrors().size(), clip ? 0u : 1u) << extension << " at " << at;
                SoundSource& source = Play(clip);
                EXPECT_LT(SoundMeasures::PeakOf(Listen()), 1);
                source.Stop();
            }
        }
    }
}

TEST_F(AudioTest, StreamedMusicLoopsWithoutLosingAFrame) {
    const auto music = Assets::Load<SoundClip>("music/FE_Main");
    ASSERT_TRUE(music);
    std::vector<float> start(2 * 4000);
    SoundReader reader(*music);
    for (int done = 0; done < 4000;) done += reader.Read(start.data() + 2 * done, 4000 - done);

    constexpr int kLead = 10 * kMixBlock;
    Voice voice(music, static_cast<double>(music->Frames() - kLead) / music->Rate(), {.gains = {1, 1}, .loop = true});
    MixBlock block;
    for (int frame = -kLead; frame <= 50 * kMixBlock; frame += kMixBlock) voice.MixInto(block = {});
    for (int i = 0; i < kMixBlock; ++i) EXPECT_NEAR(block[1][i], start[2 * (50 * kMixBlock + i) + 1], 0.003f);
    EXPECT_GT(SoundMeasures::PeakOf(start), 0.05f);
}

TEST_F(AudioTest, CompressionLeavesNoStepWhereMusicLoops) {
    for (const char* path : {"music/FE_Main", "music/March"}) {
        SoundSource& source = Play(Assets::Load<SoundClip>(path));
        source.SetClipTime(source.Clip()->Length() - 0.15f);
        const std::vector<float> mix = Listen();
        const auto seam = std::span(mix).subspan(mix.size() / 2, 4 * kMixBlock);
        const auto after = std::span(mix).subspan(mix.size() / 2 + seam.size());
        EXPECT_LT(SoundMeasures::LargestJump(seam), 1.5f * SoundMeasures::LargestJump(after)) << path;
        source.Stop();
    }
}

TEST(AudioDevice, PullsTheSoundOnItsOwnThreadOrIsDoneWithout) {
    for (const auto& [driver, opens] : {std::pair{"dummy", true}, {"no such driver", false}}) {
        SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, driver, SDL_HINT_OVERRIDE);
        TestWorld world({.sound = EngineOptions::Sound::Device});
        EXPECT_EQ(Audio::Instance().HasDevice(), opens);

        SoundSource& source = SceneObject::Create("Source").Add<SoundSource>();
        source.SetClip(SoundMeasures::Tone(440));
        source.loop = true;
        source.Play();
        EXPECT_TRUE(world.PlayUntil([&] { return SDL_Delay(1), source.ClipTime() > 0.02f; }, 100)) << driver;
    }
    SDL_ResetHint(SDL_HINT_AUDIODRIVER);
}

TEST(AudioDevice, LeavingTheGameAndComingBackDoNotClick) {
    const TemporaryFolder folder;
    const std::string heard = folder.Path() + "/heard";
    SDL_setenv("SDL_DISKAUDIOFILE", heard.c_str(), true);
    SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "disk", SDL_HINT_OVERRIDE);
    constexpr int kHertz = 440;
    size_t stoppedAt = 0;  // sample
    {
        TestWorld world({.sound = EngineOptions::Sound::Device});
        SoundSource& source = SceneObject::Create("Source").Add<SoundSource>();
        source.SetClip(SoundMeasures::Tone(kHertz));
        source.loop = true;
        source.Play();
        const auto play = [&](bool away) {
            world.GetEngine().SetPaused(away);
            constexpr size_t kSomeBuffers = 100'000;  // bytes
            const size_t enough = std::filesystem::file_size(heard) + kSomeBuffers;
            EXPECT_TRUE(
                world.PlayUntil([&] { return SDL_Delay(1), std::filesystem::file_size(heard) > enough; }, 1000));
        };
        for (const bool away : {false, true, false, true}) play(away);
        source.Stop();
        stoppedAt = std::filesystem::file_size(heard) / sizeof(float);
        play(true);
        play(false);
    }
    SDL_ResetHint(SDL_HINT_AUDIODRIVER);

    std::vector<float> samples(std::filesystem::file_size(heard) / sizeof(float));
    std::ifstream(heard).read(reinterpret_cast<char*>(samples.data()), std::ssize(samples) * sizeof(float));
    const float steepestOfTheTone = SoundMeasures::kToneLevel * 2 * Math::kPi * kHertz / kMixRate;
    EXPECT_LT(SoundMeasures::LargestJump(samples), 1.3f * steepestOfTheTone);
    EXPECT_GT(SoundMeasures::PeakOf(samples), 0.9f * SoundMeasures::kToneLevel);
    EXPECT_LT(SoundMeasures::PeakOf(std::span(samples).subspan(stoppedAt)), 0.1f * SoundMeasures::kToneLevel)
        << "what was stopped meanwhile is heard on the way back";
}

}  // namespace
