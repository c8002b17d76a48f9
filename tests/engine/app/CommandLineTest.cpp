#include "engine/app/CommandLine.h"

#include <gmock/gmock.h>

#include "engine/core/Strings.h"

namespace {

CommandLine ParseCommandText(std::string_view text) { return CommandLine::Parse(Strings::Words(text)); }

}  // namespace

TEST(CommandLine, AScriptRunsSilentlyByTheHandSteppedClockWithOrWithoutAWindow) {
    const CommandLine played = ParseCommandText("--size 800x600 --show rects,paths --data saves");
    EXPECT_EQ(played.engine.display, EngineOptions::Display::Window);
    EXPECT_EQ(played.engine.sound, EngineOptions::Sound::Device);
    EXPECT_EQ(played.engine.clock, EngineOptions::Clock::Real);
    EXPECT_EQ(played.engine.height, 600);
    EXPECT_THAT(played.shownTopics, testing::ElementsAre("rects", "paths"));

    const CommandLine scripted = ParseCommandText("--script - --headless");
    EXPECT_EQ(scripted.engine.display, EngineOptions::Display::Offscreen);
    EXPECT_EQ(scripted.engine.sound, EngineOptions::Sound::None);
    EXPECT_EQ(scripted.engine.clock, EngineOptions::Clock::ByHand);
}

TEST(CommandLine, FullScreenIsAsThePlayerLeftItUnlessTheLineSaysHowLargeTheWindowIs) {
    EXPECT_EQ(ParseCommandText("--data saves").engine.fullScreen, std::nullopt);
    EXPECT_EQ(ParseCommandText("--size 800x600").engine.fullScreen, false);
    EXPECT_EQ(ParseCommandText("--size 800x600 --fullscreen").engine.fullScreen, true);
}

TEST(CommandLine, NamesWhatItDoesNotUnderstand) {
    const std::pair<const char*, const char*> cases[] = {
        {"--headles", "no such option: --headles"},
        {"--scene", "--scene needs a value"},
        {"--data --headless", "--data needs a value"},
        {"--size 800", "not 800"},
        {"--size 0x600", "not 0x600"},
    };
    for (const auto& [text, mistake] : cases) EXPECT_THAT(ParseCommandText(text).mistake, testing::HasSubstr(mistake));
}
