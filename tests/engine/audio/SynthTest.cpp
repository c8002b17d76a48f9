#include <gmock/gmock.h>

#include "tests/support/SoundMeasures.h"
#include "tools/synth/Music.h"
#include "tools/synth/Sound.h"

namespace {

std::vector<synth::FinishedSound> Synthesised(const std::string& text) {
    return synth::RenderSounds(synth::Description::Parse("a.sounds", text));
}

TEST(Synth, ASoundHasItsPitchAndPeakAndEndsInSilence) {
    const synth::Samples samples = Synthesised("sound A peak=-6\n  sine pitch=A4 length=1")[0].wave.sides[0];
    EXPECT_NEAR(SoundMeasures::PeakOf(samples), 0.5f, 0.01f);
    EXPECT_NEAR(SoundMeasures::LevelOf(std::span(samples).first(synth::kRate), 440, 0, 1), 1, 0.08f);
    EXPECT_LT(samples.size(), synth::FramesIn(1.1));
    EXPECT_EQ(samples.back(), 0);
}

TEST(Synth, LoopsHaveNoSeam) {
    for (const std::string layer :
         {"sine pitch=101.3", "sine pitch=90>131 fm=1 fmRatio=1.37 vibrato=30 vibratoRate=3.3",
          "sine pitch=77 tremolo=1 tremoloRate=2.5", "rumble lowpass=80",
          "sine pitch=60 at=0.9 decay=2 attack=0.05\n  reverb time=3"}) {
        const synth::Samples samples = Synthesised("sound A loop=1\n  " + layer)[0].wave.sides[0];
        ASSERT_EQ(std::ssize(samples), synth::kRate);
        EXPECT_LT(std::abs(samples.front() - samples.back()), 1.1f * SoundMeasures::LargestJump(samples, 1)) << layer;
    }
}

TEST(Synth, VariantsDifferFromEachOtherButNotFromBuildToBuild) {
    const std::string text = "sound Hit variants=2\n  noise decay=0.1";
    const auto sounds = Synthesised(text);
    EXPECT_EQ(sounds[1].name, "Hit2");
    EXPECT_TRUE(sounds[0].wave.sides != sounds[1].wave.sides);
    EXPECT_TRUE(Synthesised("sound Other\n  noise decay=1\n" + text)[2].wave.sides == sounds[1].wave.sides);
}

TEST(Synth, NotesSoundAtTheirBeatsAndPitches) {
    const synth::Wave wave = synth::RenderMusic(synth::Description::Parse("a.music", R"(
instrument Flute
    sine
music tempo=120 bars=3
phrase Call step=1/2  A3 - .:2 | E4+A4:4
track Flute
    bar 2 Call Call+12)"))
                                 .wave;
    ASSERT_EQ(wave.Frames(), synth::FramesIn(6));

    const std::tuple<float, float, bool> cases[] = {{0.5f, 220, false},   {2.2f, 220, true}, {2.6f, 220, false},
                                                    {3.2f, 329.6f, true}, {3.2f, 440, true}, {4.1f, 440, true},
                                                    {4.1f, 220, false}};
    for (const auto& [time, hertz, sounds] : cases) {
        const auto moment = std::span(wave.sides[0]).subspan(synth::FramesIn(time), synth::FramesIn(0.2));
        EXPECT_EQ(SoundMeasures::LevelOf(moment, hertz, 0, 1) > 0.1f, sounds) << hertz << " Hz at " << time;
    }
}

TEST(Synth, ASlipIsReportedWithItsLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"sine decay=1 pich=3", "no such setting here: pich"},
        {"sine decay=soon", "not a number or a note: soon"},
        {"sine decay=-1", "out of range: decay=-1"},
        {"sine", "a layer needs a decay or a length"},
        {"trumpet", "no such layer or effect: trumpet"},
        {"play B", "nothing is called B"},
        {"play A", "A plays itself"},
    };
    for (const auto& [line, message] : cases) {
        const std::string text = std::string("sound A\n  ") + line;
        EXPECT_THAT([&] { Synthesised(text); },
                    testing::ThrowsMessage<std::runtime_error>(std::string("a.sounds:2: error: ") + message));
    }
}

}  // namespace
