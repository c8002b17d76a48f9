/*
 * Plays the part of a TV remote by emitting the events of ControllerInput, and checks what the
 * touch pad and the listeners make of them. Positions and releases are read straight after an
 * event, while the phases of a touch move on only as the world steps.
 */
#include "game/presentation/input/TVRemote.h"

#include <gtest/gtest.h>

#include "engine/render/Screen.h"
#include "tests/support/TestWorld.h"

namespace {

class TVRemoteTest : public testing::Test {
protected:
    TVRemoteTest() {
        m_world.Load(
            R"(<object name="Remote"><AbsoluteTouchPad/><TVRemoteButtonListener/><TVRemoteTouchpadListener/></object>)");
    }

    TestWorld m_world;
    ControllerInput& m_remote = ControllerInput::Instance();
};

}  // namespace

TEST_F(TVRemoteTest, ThePadCoversTheScreenSidewaysAndGoesThroughItsPhases) {
    const AbsoluteTouchPad& pad = *AbsoluteTouchPad::Instance();
    const TVRemoteTouchpadListener& pointer = *TVRemoteTouchpadListener::Instance();
    // The comma steps the world first and then reads the phase, so each call costs one frame.
    const auto phaseAfterAFrame = [&] { return m_world.Step(), pad.phase; };
    EXPECT_FALSE(pointer.isAnyButtonDown());

    m_remote.touchStarted.Emit();
    m_remote.touched.Emit({1, -1});
    EXPECT_EQ(pad.position(), Vec2());
    EXPECT_EQ(phaseAfterAFrame(), TouchPhase::Began);
    EXPECT_EQ(phaseAfterAFrame(), TouchPhase::Stationary);

    m_remote.touched.Emit({0.75f, -0.5f});
    // The numbers fit a pad turned on its side: x is (1 + 0.5) / 2 = 0.75 and y is (1 + 0.75) / 2
    // = 0.875.
    EXPECT_EQ(pad.position(), Vec2(0.75f, 0.875f) * Screen::Size());
    EXPECT_EQ(pointer.position(), Vec2(0.875f, 1) * Screen::Size());
    EXPECT_EQ(phaseAfterAFrame(), TouchPhase::Moved);
    EXPECT_EQ(phaseAfterAFrame(), TouchPhase::Stationary);
    EXPECT_TRUE(pointer.isAnyButtonDown() && !pointer.isReleased());

    m_remote.touchEnded.Emit();
    EXPECT_TRUE(!pointer.isAnyButtonDown() && pointer.isReleased());
}

// The button pressed first owns the press: in "XAxa" the A is ignored, its release included. A
// hold of 0.3 seconds counts as quick and one of 0.6 as long, so the limit lies between them.
TEST_F(TVRemoteTest, APressOfAIsQuickOrLongButNeverBoth) {
    TVRemoteButtonListener& buttons = *TVRemoteButtonListener::Instance();
    std::string heard;
    buttons.OnAButtonDown.Listen(buttons, [&] { heard += "A "; });
    buttons.OnXButtonDown.Listen(buttons, [&] { heard += "X "; });
    buttons.OnAButtonQuickClick.Listen(buttons, [&] { heard += "quick "; });
    buttons.OnAButtonLongClick.Listen(buttons, [&] { heard += "long "; });

    // A capital presses, a small letter releases, and a dot is 0.3 seconds.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"A.a", "A quick "}, {"A....a", "A long "}, {"X..x", "X "}, {"A..Xxa", "A long "}, {"XAxa", "X "}};
    for (const auto& [moves, wanted] : cases) {
        heard.clear();
        for (const char move : moves) {
            const auto button = move == 'A' || move == 'a' ? ControllerInput::Button::A : ControllerInput::Button::X;
            // The dot has to be sorted out first, as it also compares below 'a' and would pass for
            // a press.
            if (move == '.') {
                m_world.Play(0.3f);
            } else {
                (move < 'a' ? m_remote.clickStarted : m_remote.clickEnded).Emit(button);
            }
        }
        EXPECT_EQ(heard, wanted) << moves;
        EXPECT_TRUE(buttons.isReleased());
    }
}
