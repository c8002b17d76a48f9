#include <gmock/gmock.h>

#include "engine/input/Input.h"
#include "engine/render/DrawCall.h"
#include "engine/render/Graphics.h"
#include "game/foundation/data/ZRSettings.h"
#include "game/foundation/diagnostics/ZRDebug.h"
#include "game/foundation/text/ZRStyledText.h"
#include "tests/support/TestWorld.h"

namespace {

struct AssertPanelTest : testing::Test {
    AssertPanelTest() { world.Load(R"(<template src="diagnostics/AssertPanel"/>)"); }

    void TapDismiss() {
        world.Step();
        InputFeed::SetFinger(0, world.Get<UIRect>("Dismiss").ScreenRect().Center());
        InputFeed::LiftFinger(0);
        world.Step(3);
    }

    TestWorld world;
};

TEST_F(AssertPanelTest, ReleaseShowsNothing) {
    ZRDebug::Assert(false, "hidden", ZRDebug::MsgType::Info);
    EXPECT_FALSE(world.Find("Root").IsActive());
}

TEST_F(AssertPanelTest, TwentyWaitTheirTurnAndTheRestAreDropped) {
    ZRSettings::GetInstance().OnScreenDebugEnabled = true;
    ZRDebug::Assert(false, "<b>first", ZRDebug::MsgType::Warning);
    for (int i = 1; i <= 25; ++i) ZRDebug::Assert(false, std::to_string(i), ZRDebug::MsgType::Info);
    const ZROnScreenAsserts& panel = *ZROnScreenAsserts::GetInstance();
    EXPECT_EQ(panel.m_AssertTitle->Text(), "WARNING! (21)");
    EXPECT_EQ(panel.m_AssertInfo->ShownText(), "<b>first");

    for (int i = 1; i <= 20; ++i) {
        TapDismiss();
        ASSERT_EQ(panel.m_AssertInfo->Text(), std::to_string(i));
    }
    EXPECT_EQ(panel.m_AssertTitle->Text(), "NOTE!");
    EXPECT_EQ(world.Get<Graphic>("Stripe").GetColor(), panel.m_infoColor);
    TapDismiss();
    EXPECT_FALSE(world.Find("Root").IsActive());
}

TEST(MultiTouchDebugTest, PressIsASquareAndAHeldFingerACross) {
    TestWorld world;
    world.Load(R"(<object name="Touches"><ZRMultiTouchDebug m_Material="Unlit"/></object>)");
    const auto sizesNextFrame = [&world] {
        world.Step();
        std::vector<Vec2> sizes;
        for (const DrawCall& call : Graphics::Drawn()) sizes.emplace_back(call.matrix[0].x, call.matrix[1].y);
        return sizes;
    };
    InputFeed::SetFinger(1, {300, 200});
    EXPECT_THAT(sizesNextFrame(), testing::ElementsAre(Vec2(100), Vec2(100)));
    EXPECT_THAT(sizesNextFrame(), testing::ElementsAre(Vec2(100, 10), Vec2(10, 100)));
    EXPECT_EQ(Graphics::Drawn().at(0).tint, (Color{0, 1, 0}));
}

}  // namespace
