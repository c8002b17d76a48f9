/*
 * Feeds keys, fingers, mouse moves and remote-pad signals into a test world and checks what the
 * controls layer makes of them: device state, pointer picture, zoom, touch list and virtual
 * cursor. The usual order is to feed input, step the world and then read the result. The controls
 * come into being with a copy of the ui/Controls template, so the virtual cursor is made available
 * after that copy. The remote tests share a fixture that records what one button hears.
 */
#include <gmock/gmock.h>

#include "engine/canvas/Image.h"
#include "engine/canvas/UIRect.h"
#include "engine/input/Input.h"
#include "engine/platform/Window.h"
#include "engine/scene/Template.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollArea.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/presentation/input/ControllerInput.h"
#include "game/ui/input/ControlsManager.h"
#include "game/ui/input/PlatformControls.h"
#include "game/ui/input/ZRMouse.h"
#include "game/ui/input/ZROnButtonHover.h"
#include "game/ui/input/ZRTouchUtil.h"
#include "game/ui/input/ZRVirtualCursor.h"
#include "tests/support/MissionWorld.h"
#include "tests/support/TestWorld.h"

namespace controls_test {

using testing::ElementsAre;
using ZR::ControlsManager;
using CursorState = ZRVirtualCursor::State;

TEST(Controls, ReportWhatTheDeviceHasAndWhatHasBeenSeen) {
    for (const bool touchScreen : {false, true}) {
        TestWorld world;
        InputFeed::SetTouchScreenPresent(touchScreen);
        world.Step();
        Template::Find("ui/Controls")->Copy();
        const IControlsState& state = ControlsManager::State();
        EXPECT_EQ(state.TouchInUse(), touchScreen);
        EXPECT_EQ(state.KeyboardPresent(), MaybeBool::Unknown);

        // Until a key has been seen the keyboard is Unknown rather than False. One tap is enough
        // to settle it, and it leaves the input method at Default.
        InputFeed::Tap(Key::A);
        world.Step(3);
        EXPECT_EQ(state.KeyboardPresent(), MaybeBool::True);
        EXPECT_EQ(state.CurrentInputMethod(), InputMethod::Default);
    }
}

TEST(Controls, OurPointerPictureStaysOnlyWhileTheMouseIsInUse) {
    TestWorld world;
    Template::Find("ui/Controls")->Copy();
    ControlsManager::Instance()->ToggleCursor(true);
    EXPECT_TRUE(Window::Instance().HasCursorPicture());
    // No mouse input has been fed in this world, so the refresh takes away the picture that the
    // toggle had just put up.
    ControlsManager::Instance()->RefreshCursor();
    EXPECT_FALSE(Window::Instance().HasCursorPicture());
}

TEST(Controls, ThePointerIsASightOnlyWhileTheFightGoesOn) {
    MissionWorld mission;
    mission.Do("mission RS01 \n step 2");
    EXPECT_TRUE(Window::Instance().HasCursorPicture());
    mission.Do("wait clear picture \n key Escape \n wait screen PauseMenu");
    EXPECT_FALSE(Window::Instance().HasCursorPicture());
}

TEST(Controls, TheSpaceBarZoomsOnlyInAMission) {
    TestWorld world;
    const auto& controls = *Template::Find("ui/Controls")->Copy().Get<ZR::WindowsControlsManager>();
    // The key stays down across both halves of the test, so the mission is the only thing that
    // changes between the two readings.
    InputFeed::Set(Key::Space, true);
    world.Play(0.5f);
    EXPECT_EQ(controls.NormalisedZoomAmount(), 0);

    Game mission;
    Game::s_Instance = &mission;
    mission.m_Player = &SceneObject::Create("Walker").Add<Player>();
    world.Play(0.5f);
    // The zoom grows with the time held, from 0 to about 0.5 in half a second. Letting go drops it
    // to 0 within one step, with no easing back.
    EXPECT_NEAR(controls.NormalisedZoomAmount(), 0.5f, 0.02f);
    InputFeed::Set(Key::Space, false);
    world.Step();
    EXPECT_EQ(controls.NormalisedZoomAmount(), 0);
}

TEST(ZRTouchUtil, ReportsFourFingersAndKeepsEachOnesStart) {
    TestWorld world;
    // The world steps first, so that Update reads the input of the new frame.
    const auto nextFrame = [&] { world.Step(), ZRTouchUtil::Update(); };
    // Five fingers go down at x = 0, 100, 200, 300 and 400. The fifth is over the limit and is not
    // reported.
    for (int finger = 0; finger < 5; ++finger) InputFeed::SetFinger(finger, {100 * finger, 50});
    nextFrame();
    EXPECT_EQ(ZRTouchUtil::GetNumTouches(), 4);

    // A lifted finger stays in the list for one more frame with bReleased set. In the frame after
    // that it is gone and the others move up, so touch 0 is now finger 1. An index is therefore no
    // lasting name for a finger, but the start position (100, 50) moves along with its touch.
    InputFeed::LiftFinger(0);
    InputFeed::SetFinger(1, {100, 300});
    nextFrame();
    EXPECT_TRUE(ZRTouchUtil::GetTouch(0).bReleased);
    nextFrame();
    EXPECT_EQ(ZRTouchUtil::GetTouch(0).vScreenPos, Vec3(100, 300, 0));
    EXPECT_EQ(ZRTouchUtil::GetTouch(0).vInitialScreenPos, Vec3(100, 50, 0));
}

TEST(ZRVirtualCursor, OneThatDidNotStartKeepsTheRealPointerInUse) {
    TestWorld world;
    InputFeed::MoveMouse({40, 30});
    world.Step();
    // Without the controls in the scene the position is zero, although the mouse was moved to (40,
    // 30). Once they are there, the same call lets the real pointer's position through.
    ZRVirtualCursor::SetAvailable(true);
    EXPECT_EQ(ZRMouse::Position(), Vec3());

    Template::Find("ui/Controls")->Copy();
    world.Step();
    ZRVirtualCursor::SetAvailable(true);
    EXPECT_EQ(ZRMouse::Position(), Vec3(40, 30, 0));
}

// Reports that a virtual mouse is needed, so that the virtual cursor runs in the tests as it would
// with a remote.
struct Television : ZR::ControlsManager_Android {
    bool VirtualMouseRequired() const override { return true; }
};

// A list whose one button lies in the middle of the screen; the remote's pad is a map of that screen.
struct RemoteCursor : testing::Test {
    RemoteCursor() {
        world.Load(R"(
            <template src="ui/Controls"><AbsoluteTouchPad/>
              <change path="VirtualCursor"><ZRVirtualCursor m_touchpadScale="0"/></change></template>
            <object name="List" rect="fill"><Canvas referenceHeight="0"/><HitArea/><ScrollArea content="Rows" horizontal="false"/>
              <object name="Rows" rect="center 0 0 600 2000">
                <object name="Row" rect="center 0 0 200 100"><Image/><Button/><ZROnButtonHover/></object>
              </object></object>)");
        // Init swaps in the Television platform before the first step. The cursor is made
        // available only after that step, and the two reports from the middle of the pad then rest
        // it on Row.
        ControlsManager::Instance()->Init(std::make_unique<Television>());
        auto& row = world.Get<ZROnButtonHover>("Row");
        row.m_OnHoverEnterAction.Listen(row, [this] { heard.push_back("enter"); });
        row.m_OnHoverExitAction.Listen(row, [this] { heard.push_back("leave"); });
        world.Get<Button>("Row").onClick.Listen(row, [this] { heard.push_back("click"); });
        world.Step();
        ZRVirtualCursor::SetAvailable(true);
        Point({});
        Point({});
    }
    // Each pad report gets a frame of its own, so a row of calls is seen as movement and not as
    // one jump.
    void Point(Vec2 onPad) { ControllerInput::Instance().touched.Emit(onPad), world.Step(); }
    static void Press() { ControllerInput::Instance().clickStarted.Emit(ControllerInput::Button::A); }
    static void Release() { ControllerInput::Instance().clickEnded.Emit(ControllerInput::Button::A); }
    CursorState NextState() { return world.Step(), ZRVirtualCursor::CurrentState(); }

    // Declared before world and so destroyed after it: the listeners hold this fixture and write
    // here for as long as the world lives.
    std::vector<std::string> heard;
    TestWorld world;
};

TEST_F(RemoteCursor, ClicksOnlyOnceThePressHasBeenHeld) {
    // Press and release fall between two frames, so no click comes of them, even four frames
    // later.
    Press();
    Release();
    world.Step(4);
    EXPECT_THAT(heard, ElementsAre("enter"));

    // A held press is Down in the first frame, with the mouse button down, and Click in the
    // second, with the button up again. No Release is needed for that.
    Press();
    EXPECT_EQ(NextState(), CursorState::Down);
    EXPECT_TRUE(ZRMouse::GetButtonDown(0));
    EXPECT_EQ(NextState(), CursorState::Click);
    EXPECT_FALSE(ZRMouse::GetButton(0));
    Press();  // ends the first
    // The pointer leaves Row in the same frame in which the press ends. "click" comes before
    // "leave", so the click goes to where the press was made.
    Point({0.8f, 0});
    EXPECT_EQ(ZRVirtualCursor::CurrentState(), CursorState::Up);
    EXPECT_THAT(heard, ElementsAre("enter", "click", "leave"));
}

TEST_F(RemoteCursor, DragsAListAndComesBackToWhereItsPictureStayed) {
    Press();
    world.Play(0.5f);
    // The pad moves in x only, yet Rows, which can scroll only vertically, moves by more than 30
    // in y: a sideways stroke drives the list too.
    for (const float x : {0.05f, 0.1f, 0.2f}) Point({x, 0});
    EXPECT_TRUE(ZRMouse::GetButton(0));
    EXPECT_GT(world.Get<UIRect>("Rows").AnchoredPosition().y, 30);
    EXPECT_TRUE(world.Get<Image>("[Vertical]").IsEnabled());

    // Release takes effect without a step. The cursor is back at (640, 360), the middle of the
    // screen where the press began, and the drag is over without a click on Row.
    Release();
    EXPECT_EQ(ZRVirtualCursor::Position(), Vec2(640, 360));
    EXPECT_FALSE(world.Get<ScrollArea>("List").IsDragged());
    EXPECT_THAT(heard, testing::Not(testing::Contains("click")));
}

}  // namespace controls_test
