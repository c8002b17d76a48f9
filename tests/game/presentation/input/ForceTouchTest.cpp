/*
 * Follows a press from a simulated device through the force curve to the zoom, the cannon's force
 * and the blur. The device is handed to the ForceTouchProcessor, and tests change its values
 * afterwards; these take effect as the world steps. Unlocked features and the walker's state
 * decide what a press does. The last test works the tuning panel, whose buttons change the
 * processor's curve directly.
 */
#include <gtest/gtest.h>

#include "engine/effects/RibbonRenderer.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Button.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameFeatures.h"
#include "game/player/Player.h"
#include "game/presentation/input/ForceTouchProcessor.h"
#include "game/presentation/rendering/ZRMultiPostFX.h"
#include "tests/support/TestWorld.h"

namespace {

class ForceTouchTest : public testing::Test {
protected:
    struct Device : PressureDevice {
        DeviceTypes DeviceType() const override { return type; }
        bool ForceTouchSupportedAndEnabled() const override { return true; }
        float LatestMaxTouchForce() const override { return force; }
        bool LastTouchWasPencil() const override { return pencil; }

        DeviceTypes type = DeviceTypes::PencilDevice;
        // No force is applied until a test sets it.
        float force = 0;
        bool pencil = true;
    };

    ForceTouchTest() {
        m_world.Load(R"(<template src="input/DeviceInput"/>)");
        GameFeatures::Init();
    }

    Device& Plug() {
        auto device = std::make_unique<Device>();
        // The processor takes ownership below; this reference stays usable for as long as it keeps
        // the device.
        Device& plugged = *device;
        ForceTouchProcessor::Instance()->SetDevice(std::move(device));
        return plugged;
    }

    TestWorld m_world;
};

}  // namespace

TEST(ForceTouchCurveTest, ItRisesThroughItsTwoBends) {
    // The middle part is straight: 1.994 lies halfway between 0.752 and 3.236, and 0.5 halfway
    // between 0.1 and 0.9. The ends are curved: a straight line would give about 0.058 at 0.476,
    // where 0.05 is expected.
    const Vec2 points[] = {{0.1f, 0},      {0.476f, 0.05f}, {0.752f, 0.1f}, {1.994f, 0.5f},
                           {3.236f, 0.9f}, {4.018f, 0.95f}, {6, 1}};
    for (const Vec2& point : points) EXPECT_NEAR(ForceTouchCurve().Evaluate(point.x), point.y, 0.001f) << point.x;
}

TEST_F(ForceTouchTest, AStylusZoomsNoFasterThanAllowedAndLiftingItEndsThatAtOnce) {
    m_world.Step();
    EXPECT_FALSE(ForceTouchProcessor::ForceTouchAvailable());
    Device& device = Plug();
    device.force = 3.236f;
    m_world.Step(15);
    EXPECT_EQ(ForceTouchProcessor::CurrentInputMethod(), InputMethod::Stylus);
    // This force stands for 0.9 on the curve, but after 15 steps the zoom has come only to about
    // 0.5. It needs the longer run below to arrive.
    EXPECT_NEAR(ForceTouchProcessor::GetNormZoom(), 0.5f, 0.04f);
    m_world.Play(1);
    EXPECT_NEAR(ForceTouchProcessor::GetNormZoom(), 0.9f, 0.001f);

    device.pencil = false;
    m_world.Step();
    // The full 0.9 is gone within one step, so the limit on speed does not hold for lifting. The
    // device itself remains available.
    EXPECT_EQ(ForceTouchProcessor::GetNormZoom() + ForceTouchProcessor::GetNormForce(), 0);
    EXPECT_TRUE(ForceTouchProcessor::ForceTouchAvailable() && !ForceTouchProcessor::ForceTouchActive());
}

TEST_F(ForceTouchTest, APressThatFiresTheCannonDoesNotZoom) {
    Device& device = Plug();
    device.type = DeviceTypes::A3DTouchDevice;
    device.force = 5;
    // The device was handed over as a pencil and has changed its type since, so the resume comes
    // after that change.
    ForceTouchProcessor::Instance()->OnApplicationResumed();
    m_world.Step();
    EXPECT_TRUE(ForceTouchProcessor::Is3DTouchActive());
    EXPECT_EQ(ForceTouchProcessor::GetNormForce(), 0) << "it has not been turned on";

    ForceTouchProcessor::Instance()->TurnOnForceTouch();
    m_world.Play(1);
    EXPECT_EQ(ForceTouchProcessor::GetNormForce(), 1);
    // One press serves one purpose: while the primary cannon is available it gets the force, and
    // the zoom stays at 0.
    EXPECT_EQ(ForceTouchProcessor::GetNormZoom(), 0);
    GameFeatures::GetInstance().SetWeaponAvailability(SelectedWeaponType::PrimaryCannon, false);
    m_world.Play(1);
    EXPECT_FLOAT_EQ(ForceTouchProcessor::GetNormZoom(), 1);
    GameFeatures::GetInstance().SetZoomAvailability(false);
    // Withdrawing the zoom works within a single step although the press goes on.
    m_world.Step();
    EXPECT_EQ(ForceTouchProcessor::GetNormZoom(), 0);
}

TEST_F(ForceTouchTest, TheBlurClosesInAroundTheTouchWhileTheWalkerMayShoot) {
    const SceneObject& mission = m_world.Load(R"(<object name="Mission"><Player/><ZRMultiPostFX/></object>)");
    const ZRMultiPostFX& effects = *mission.Get<ZRMultiPostFX>();
    Game game;
    Game::s_Instance = &game;
    game.m_Player = mission.Get<Player>();
    // A quarter of the screen's size becomes the centre 0.25 on both axes, as the blur takes its
    // place as a share of the screen.
    InputFeed::MoveMouse(Screen::Size() / 4.f);
    Plug().force = 1.994f;  // half of the zoom
    m_world.Play(1);
    EXPECT_EQ(effects.Params.m_maskedBlurCenterPos, Vec2(0.25f));
    EXPECT_NEAR(effects.Params.m_maskedBlurScale, 1.5f, 0.001f);
    EXPECT_NEAR(effects.Params.m_maskedBlurAlpha, 0.45f, 0.001f);

    game.m_Player->m_eState = Player::EPlayerState::Melee;
    // The press is still held; the change to Melee alone switches the blur off.
    m_world.Step();
    EXPECT_FALSE(effects.MaskedBlurEnabled());
}

TEST_F(ForceTouchTest, TheDevelopersPanelTunesAndPlotsTheCurve) {
    m_world.Load(R"(<object name="Panel" rect="center 666 200">
        <ForceTouchDevSetup m_graphCanvas="." m_graphLine="Line">
          <m_maxForce less="Less" more="More" label="Label"/>
          <m_lowPoint more="Bend"/>
        </ForceTouchDevSetup>
        <object name="Less" rect="fill"><Button/></object>
        <object name="More" rect="fill"><Button/></object>
        <object name="Bend" rect="fill"><Button/></object>
        <object name="Label" rect="fill"><TextLabel/></object>
        <object name="Line"><LineRenderer/></object>
      </object>)");
    m_world.Step();
    // Clicks are emitted directly, without a pointer or a step of the world between them, so
    // label, curve and line must be up to date when a click returns.
    const auto click = [&](std::string_view button, int times) {
        while (times--) m_world.Get<Button>(button).onClick.Emit();
    };
    click("More", 20);
    EXPECT_EQ(m_world.Get<TextLabel>("Label").Text(), "Cannon Force: \n 6.66");
    click("Less", 1);
    click("Bend", 40);
    EXPECT_FLOAT_EQ(ForceTouchProcessor::ForceCurve().MaxForce, 6.6f);
    // Point 2 of the line is the low bend. Forty clicks have brought it to 0.61 of the plot's
    // width of 640, which is 390.4, and the margin of 20 makes that 410.4.
    const Vec3 bend = m_world.Get<LineRenderer>("Line").points.at(2);
    EXPECT_NEAR(bend.x, 20 + 640 * 0.61f, 0.1f);
    EXPECT_NEAR(bend.y, 20, 0.1f);
}
