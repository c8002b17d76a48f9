#include "engine/input/Input.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/platform/Window.h"
#include "tests/support/TestWorld.h"

namespace {

void SendSystemEvent(const SDL_Event& event) { Window::Instance().systemEvent.Emit(event); }

void SendSystemFinger(Uint32 type, SDL_FingerID finger, float x, float y, float pressure = 0) {
    SendSystemEvent(
        {.tfinger = {.type = type, .touchId = 7, .fingerId = finger, .x = x, .y = y, .pressure = pressure}});
}

}  // namespace

TEST(Input, ATapShorterThanAFrameStillBeginsAndEndsAndAnswersAsTheMouse) {
    TestWorld world;
    InputFeed::SetFinger(0, {10, 20});
    InputFeed::SetFinger(0, {15, 20});
    InputFeed::LiftFinger(0);
    EXPECT_TRUE(Input::Touches().empty());

    world.Step();
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Began);
    EXPECT_EQ(Input::MousePosition(), Vec2(10, 20));
    EXPECT_TRUE(Input::WentDown(MouseButton::Left));

    world.Step();
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Ended);
    EXPECT_EQ(Input::Touches()[0].delta, Vec2(5, 0));
    EXPECT_TRUE(Input::WentUp(MouseButton::Left));

    world.Step();
    EXPECT_TRUE(Input::Touches().empty());
    EXPECT_FALSE(Input::WentUp(MouseButton::Left));
}

TEST(Input, TheLeftButtonIsFingerZeroAndTheRightOneStaysAButton) {
    TestWorld world;
    InputFeed::MoveMouse({100, 50});
    InputFeed::Set(MouseButton::Right, true);
    world.Step();
    EXPECT_TRUE(Input::WentDown(MouseButton::Right));
    EXPECT_TRUE(Input::Touches().empty());

    InputFeed::Set(MouseButton::Left, true);
    InputFeed::MoveMouse({130, 50});
    world.Step(2);
    const Touch* touch = Input::FindTouch(0);
    ASSERT_TRUE(touch);
    EXPECT_TRUE(touch->fromMouse);
    EXPECT_EQ(touch->phase, TouchPhase::Moved);
    EXPECT_EQ(touch->position, Vec2(130, 50));
    world.Step();
    EXPECT_EQ(Input::FindTouch(0)->phase, TouchPhase::Stationary);
}

TEST(Input, TypingKeepsItsOrderAndARepeatIsNoNewPress) {
    TestWorld world;
    InputFeed::Set(Key::LeftShift, true);
    InputFeed::Set(Key::Backspace, true);
    world.Step();
    InputFeed::Compose("ki");
    InputFeed::Type("騎");
    InputFeed::Set(Key::Backspace, true);
    world.Step();

    EXPECT_FALSE(Input::WentDown(Key::Backspace));
    EXPECT_EQ(Input::Composition(), "");
    ASSERT_EQ(Input::Keystrokes().size(), 2u);
    EXPECT_EQ(Input::Keystrokes()[0].text, "騎");
    EXPECT_EQ(Input::Keystrokes()[1].key, Key::Backspace);
    EXPECT_TRUE(Input::Keystrokes()[1].shift);
}

TEST(InputDevices, FingersTakeTheLowestFreeNumberAndLosingTheFocusCancelsThem) {
    TestWorld world;
    SendSystemFinger(SDL_FINGERDOWN, 900, 0.1f, 0.1f);
    SendSystemFinger(SDL_FINGERDOWN, 901, 0.5f, 0.25f, 0.7f);
    SendSystemFinger(SDL_FINGERUP, 900, 0.1f, 0.1f);
    SendSystemFinger(SDL_FINGERDOWN, 902, 1, 1);
    SendSystemEvent({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_SPACE}}});
    world.Step(3);
    ASSERT_EQ(Input::Touches().size(), 2u);
    EXPECT_EQ(Input::FindTouch(0)->position, Vec2(1280, 0));
    EXPECT_EQ(Input::FindTouch(1)->position, Vec2(640, 540));
    EXPECT_EQ(Input::FindTouch(1)->pressure, 0.7f);
    EXPECT_TRUE(Input::IsHeld(Key::Space));

    SendSystemEvent({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}});
    world.Step();
    EXPECT_EQ(Input::FindTouch(1)->phase, TouchPhase::Canceled);
    EXPECT_FALSE(Input::IsAnythingHeld());
}

TEST(InputDevices, APadIsReadAndLetsGoWhenItIsPulledOut) {
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER), 0);
    {
        TestWorld world;
        const auto step = [&] {
            for (SDL_Event event; SDL_PollEvent(&event);) SendSystemEvent(event);
            world.Step();
        };
        const SDL_VirtualJoystickDesc device{.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION,
                                             .type = SDL_JOYSTICK_TYPE_GAMECONTROLLER,
                                             .naxes = SDL_CONTROLLER_AXIS_MAX,
                                             .nbuttons = SDL_CONTROLLER_BUTTON_MAX};
        const int index = SDL_JoystickAttachVirtualEx(&device);
        step();

        SDL_Joystick* pad = SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(index));
        SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_DPAD_LEFT, 1);
        SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTY, SDL_JOYSTICK_AXIS_MIN);
        SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTX, 2000);
        step();
        EXPECT_TRUE(Input::WentDown(PadButton::Left));
        EXPECT_EQ(Input::Axis(PadAxis::LeftY), 1);
        EXPECT_EQ(Input::Axis(PadAxis::LeftX), 0);

        const int idle = SDL_JoystickAttachVirtualEx(&device);
        step();
        SDL_JoystickSetVirtualAxis(SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(idle)),
                                   SDL_CONTROLLER_AXIS_LEFTY, 300);
        step();
        EXPECT_EQ(Input::Axis(PadAxis::LeftY), 1) << "a second pad that only trembles changes nothing";
        SDL_JoystickDetachVirtual(idle);
        step();

        SDL_JoystickDetachVirtual(index);
        step();
        EXPECT_FALSE(Input::IsHeld(PadButton::Left));
    }
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}
