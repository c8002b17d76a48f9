/*
 * Checks which touch states a sequence of presses, lifts and waits leads through. Short scripts
 * set fingers and mouse buttons in the input feed, and each simulated frame offers new presses to
 * the controller, lets it follow the touches and then processes them. The controller reports its
 * state changes to a callback, which joins their names into one string for comparison. Pauses and
 * forbidden shooting are flags that decide which of these calls are made and with what.
 */
#include <gtest/gtest.h>

#include "engine/core/Strings.h"
#include "engine/input/Input.h"
#include "game/mission/host/GameFeatures.h"
#include "game/player/PlayerInputControl.h"
#include "tests/support/TestWorld.h"

namespace {

// The touch states by themselves, fed as the walker feeds them.
struct Hands {
    // The callback captures this, so it is good only while this Hands lives. A test that calls
    // input.Init again replaces it, and states then stays as it is.
    Hands() {
        GameFeatures::Init();
        input.Init(
            [this](TouchState, TouchState to) { states += (states.empty() ? "" : " ") + std::string(EnumName(to)); });
    }

    // "+0" puts finger 0 down and "-0" lifts it; L and R are the mouse's buttons, and "aside" moves it by 60 pixels.
    // Between "cutscene" and "fight" shooting is not allowed. A number lets that many frames pass.
    void Do(std::string_view script) {
        // Words other than numbers just prepare input; the controller sees it when a number runs
        // frames. So "+L +R 60" presses both buttons within one frame, while "+L 3 +R 3" presses
        // them three frames apart.
        for (const std::string_view word : Strings::Words(script)) {
            const bool down = word[0] == '+';
            if (word == "cutscene" || word == "fight") {
                shootingAllowed = word == "fight";
            } else if (word == "aside") {
                InputFeed::MoveMouse(Input::MousePosition() + Vec2(60, 0));
            } else if (!down && word[0] != '-') {
                // What is left must be a number; stoi throws on a word that does not start with
                // one.
                Step(std::stoi(std::string(word)));
            } else if (word[1] == 'L' || word[1] == 'R') {
                InputFeed::Set(word[1] == 'L' ? MouseButton::Left : MouseButton::Right, down);
            } else if (down) {
                InputFeed::SetFinger(word[1] - '0', {100, 100});
            } else {
                InputFeed::LiftFinger(word[1] - '0');
            }
        }
    }

    void Step(int frames) {
        for (; frames > 0; --frames) {
            // The order matters: the world steps first, then presses are offered while their phase
            // is still Began. Following the touches goes on during a pause, so a lifted finger is
            // noticed although Process stands still.
            world.Step();
            for (const Touch& touch : Input::Touches())
                if (touch.phase == TouchPhase::Began && shootingAllowed && !paused) input.OnPress(touch);
            input.FollowTouches();
            if (!paused) input.Process(shootingAllowed);
        }
    }

    TestWorld world;
    PlayerInputControl& input = PlayerInputControl::GetInstance();
    std::string states;
    bool shootingAllowed = true;
    bool paused = false;
};

TEST(TouchStates, GesturesPassThroughTheirStates) {
    // Scripts are on the left, the states they enter on the right. The first two bracket the
    // double-tap window: 20 frames after a short tap the state is still SingleTapActive, after 35
    // it is Idle. A second press within the window shows Idle and a new SingleTapActive first, and
    // becomes DoubleTapActive only when it is held on.
    const std::pair<const char*, const char*> cases[] = {
        {"+0 3 -0 20", "SingleTapActive"},
        {"+0 3 -0 35", "SingleTapActive Idle"},
        {"+0 35 -0 1", "SingleTapActive SingleTouchHeld Idle"},
        {"+0 3 -0 20 +0 60 -0 1", "SingleTapActive Idle SingleTapActive DoubleTapActive Idle"},
        {"+0 3 -0 35 +0 1", "SingleTapActive Idle SingleTapActive"},
        {"+0 3 -0 3 +1 3", "SingleTapActive Idle SingleTapActive"},
        {"+0 40 -0 +1 3", "SingleTapActive SingleTouchHeld Idle SingleTapActive"},
        {"+0 3 +1 3 -0 60", "SingleTapActive DualTouchHeld SingleTouchHeld"},
        {"+0 3 +1 3 -0 -1 2", "SingleTapActive DualTouchHeld SingleTouchHeld Idle"},
        {"+0 3 -0 3 +0 20 +1 3", "SingleTapActive Idle SingleTapActive DoubleTapActive DualTouchHeld"},
        // A burst is not half a double tap, nor is a shot at another target. Quick clicks are the gun's.
        {"+L 9 -L 3 +L 20", "SingleTapActive Idle SingleTapActive DoubleTapActive"},
        {"+L 15 -L 3 +L 20", "SingleTapActive Idle SingleTapActive"},
        {"+L 3 -L 3 aside +L 20", "SingleTapActive Idle SingleTapActive"},
        {"+L 7 -L 7 +L 7 -L 7 +L 40", "SingleTapActive Idle SingleTapActive Idle SingleTapActive SingleTouchHeld"},
        {"+0 15 -0 3 +0 20", "SingleTapActive Idle SingleTapActive DoubleTapActive"},
        {"+0 21 -0 3 +0 20", "SingleTapActive Idle SingleTapActive"},
        {"+0 15 -0 3 +0 15 -0 3", "SingleTapActive Idle SingleTapActive"},
        // The right button aims, whatever the left one does, until either of them fires.
        {"+R 60 -R 1", "DualTouchHeld Idle"},
        {"+L 3 +R 3 -R 60", "SingleTapActive DualTouchHeld SingleTouchHeld"},
        {"+L 3 +R 3 -L 60 -R 1", "SingleTapActive DualTouchHeld Idle"},
        {"+L +R 60 -R 1", "SingleTapActive DualTouchHeld SingleTouchHeld"},
        {"+R 3 +0 3 -R 3", "DualTouchHeld SingleTouchHeld"},
        {"+R 2 +L 30", "DualTouchHeld"},
        {"+R 6 +L 3", "DualTouchHeld SingleTouchHeld"},
        {"+R 30 +L 3 -L 30 +L 3 -R 3", "DualTouchHeld SingleTouchHeld Idle SingleTapActive"},
        // What is held longer than a click fires as soon as it may. A finger may just rest on the screen.
        {"cutscene +L 30 fight 3 -L 1", "SingleTouchHeld Idle"},
        {"cutscene +L 6 fight 3 -L 3", ""},
        {"cutscene +0 30 fight 30", ""},
        {"cutscene +R 30 fight 3", "DualTouchHeld"},
        {"cutscene +R 6 fight 3 -R 3", ""},
        {"cutscene +L +R 30 fight 3 -R 3", "DualTouchHeld Idle SingleTouchHeld"},
        {"+L 30 cutscene 30 fight 3", "SingleTapActive Idle SingleTouchHeld"},
        // The second of two fingers may go on resting there.
        {"+0 3 +1 3 cutscene 3 fight -0 3 +0 3 -0 3 +0 20",
         "SingleTapActive DualTouchHeld Idle SingleTapActive Idle SingleTapActive DoubleTapActive"},
    };
    for (const auto& [script, states] : cases) {
        Hands hands;
        hands.Do(script);
        EXPECT_EQ(hands.states, states) << script;
    }
}

TEST(TouchStates, APressIsNeverLostBetweenADoubleTapAndANewGesture) {
    // These waits straddle the end of the double-tap window, which lies between 20 and 35 frames.
    // The new press must be taken after each of them, even in the frame in which the old tap runs
    // out.
    for (int wait = 25; wait < 35; ++wait) {
        Hands hands;
        hands.Do("+0 3 -0 " + std::to_string(wait) + " +0 1");
        EXPECT_EQ(hands.states, "SingleTapActive Idle SingleTapActive") << "after " << wait << " frames";
    }
}

TEST(TouchStates, WithoutTheCannonOnlyASecondFingerCountsAsOne) {
    Hands hands;
    // Has to follow the construction of Hands, which initialises GameFeatures.
    GameFeatures::GetInstance().SetWeaponAvailability(SelectedWeaponType::PrimaryCannon, false);
    hands.Do("+R 3 -R 3 +0 3 +R 3");
    EXPECT_EQ(hands.states, "SingleTapActive");
    hands.Do("+1 1");
    EXPECT_EQ(hands.input.CurrentTouchState(), TouchState::DualTouchHeld);
}

TEST(TouchStates, AFingerLiftedDuringAPauseStaysLiftedThoughAnotherHasItsId) {
    Hands hands;
    hands.Do("+0 40");
    hands.paused = true;
    // No press is offered during the pause, so the finger that returns as id 0 is unknown to the
    // controller. When play resumes its phase is no longer Began, and it must not pass for the old
    // finger.
    hands.Do("-0 3 +0 3");
    hands.paused = false;
    hands.Do("1");
    EXPECT_TRUE(hands.input.AllTouchesLost());
    EXPECT_EQ(hands.input.CurrentTouchState(), TouchState::Idle);
}

TEST(TouchStates, ForbiddenShootingEndsTheGestureButTheFingerStillCountsAsDown) {
    Hands hands;
    hands.Do("+0 3");
    hands.shootingAllowed = false;
    // Process is told that shooting is forbidden and ends the tap, while FollowTouches still sees
    // the finger resting.
    hands.Do("3");
    EXPECT_EQ(hands.states, "SingleTapActive Idle");
    EXPECT_FALSE(hands.input.AllTouchesLost());
}

TEST(TouchStates, AStateSwitchedInsideTheCallbackIsTheOneRemembered) {
    Hands hands;
    std::vector<TouchState> left;
    // The switch inside the callback causes a nested call. The tap reports Idle as the state left,
    // and so does the nested switch to DualTouchHeld, as the tap state has not been stored yet.
    // The outer switch must not store it afterwards either, or the lift would report
    // SingleTapActive as the last entry.
    hands.input.Init([&](TouchState from, TouchState to) {
        left.push_back(from);
        if (to == TouchState::SingleTapActive) hands.input.EngageSecondary_DualTouch();
    });
    hands.Do("+0 3 -0 1");
    EXPECT_EQ(left, (std::vector{TouchState::Idle, TouchState::Idle, TouchState::DualTouchHeld}));
}

}  // namespace
