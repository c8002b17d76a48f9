#include <gtest/gtest.h>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/input/PointerEvents.h"
#include "engine/platform/Device.h"
#include "game/gamedata/hub/GameData.h"
#include "game/presentation/input/ForceTouchProcessor.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/ui/screens/UISafeZones.h"
#include "game/ui/screens/ZRUITweeners.h"
#include "tests/game/ui/screens/ScreenWorld.h"

TEST(UIScreens, OnlyShownAndTaggedTweenersHoldAFade) {
    ScreenWorld world(R"(<object name="Hidden" tag="UIScreenTweener" active="false"><ZRUITweener duration="9"/></object>
        <object name="Untagged"><ZRUITweener duration="9"/>
            <object name="Slow" tag="UIScreenTweener"><ZRUITweener duration="1.5"/></object></object>)");
    world.Show("A");
    EXPECT_FALSE(world.Named("A").IdleOnCurrentScreen());
    EXPECT_NEAR(world.Named("A").GetFadeValue(), 0.66f, 0.03f);
    world.Play(0.6f);
    EXPECT_TRUE(world.Named("A").IdleOnCurrentScreen());
    ZRUIScreenManager::ActivateScreen("", ZRUIScreenActivate::ExitUI);
    EXPECT_FALSE(world.Named("A").IdleOnCurrentScreen());
}

TEST(UIScreens, TheCurrencyBarStaysOnlyBetweenScreensThatUseIt) {
    for (const bool nextUsesIt : {true, false}) {
        ScreenWorld world;
        world.Load(R"(<object name="Bar"><UICurrencyBar/></object>)");
        world.Named("A").EnableCurrencyBar(true);
        world.Named("B").EnableCurrencyBar(nextUsesIt);
        world.Show("A");
        EXPECT_TRUE(UICurrencyBar::GetInstance()->IsVisible());
        world.Named("A").GoToScreen("B");
        world.Step(2);
        EXPECT_EQ(UICurrencyBar::GetInstance()->IsVisible(), nextUsesIt);
    }
}

TEST(UIScreens, LeavingOneSavesTheGame) {
    ScreenWorld world;
    GameData::GetInstance().RequestSaveGame();
    world.Show("A");
    EXPECT_TRUE(GameData::GetInstance().IsSaveRequested());
    world.Show("B");
    EXPECT_FALSE(GameData::GetInstance().IsSaveRequested());
}

TEST(UITweener, MovesScalesAndFadesTowardsWhereItWasLaidOut) {
    TestWorld world;
    SceneObject& card = world.Load(R"(<object name="Card" rect="center 10 20 100 100" scale="2 2 3"><CanvasGroup/>
        <ZRUITweener duration="1" AlphaTween="EaseIn" ScaleTween="Linear" PosTween="SmoothStep" PosFromOffset="100 0"/></object>)");
    ZRUITweener& tweener = *card.Get<ZRUITweener>();
    tweener.Play(true);
    tweener.InternalUpdate(0.5f);
    EXPECT_NEAR(card.Get<CanvasGroup>()->Alpha(), 0.707f, 0.001f);
    EXPECT_EQ(card.LocalScale(), Vec3(1.5f, 1.5f, 3));
    EXPECT_EQ(UIRect::Of(card).AnchoredPosition(), Vec2(60, 20));
    tweener.Skip();
    EXPECT_EQ(UIRect::Of(card).AnchoredPosition(), Vec2(10, 20));
}

TEST(UITweener, AFadeNeverPassesItsLargerEnd) {
    TestWorld world;
    world.Load(R"(<object name="Lamp" rect="fill"><Image/>
        <ZRUIFadeTweener m_toValue="0.5" m_speed="7" m_looping="false" m_transformList="."/></object>)");
    world.Play(0.5f);
    EXPECT_EQ(world.Get<Image>("Lamp").RendererAlpha(), 0.5f);
}

TEST(UICommon, ADenserScreenNeedsALongerDrag) {
    ScreenWorld world;
    for (const auto& [dpi, pixels] : {std::pair{450, 21}, {0, 21}, {700, 35}, {160, 8}}) {
        Device::Facts().dotsPerInch = dpi;
        world.Step();
        EXPECT_EQ(PointerEvents::DragThreshold(), pixels) << dpi;
    }
}

TEST(UICommon, APencilNeedsALongerDrag) {
    struct Tablet : PressureDevice {
        DeviceTypes DeviceType() const override { return DeviceTypes::PencilDevice; }
        bool LastTouchWasPencil() const override { return true; }
    };
    ScreenWorld world;
    world.Load(R"(<template src="input/DeviceInput"/>)")
        .Get<ForceTouchProcessor>()
        ->SetDevice(std::make_unique<Tablet>());
    world.Step(3);
    EXPECT_EQ(PointerEvents::DragThreshold(), 25);
}

TEST(SafeZones, AreSwitchedOffAndLeaveContentTheWholeCanvas) {
    TestWorld world;
    EXPECT_EQ(UISafeZonesManager::GetSafeZonesArray_LRTB(), (std::array<float, 4>{}));
    world.Load(R"(<object name="Manager" rect="center 800 600">
        <UISafeZonesManager m_safeZonesActive="true" m_safeZone_top="60" m_autoCompensate="true" m_onscreenGuidesObject="Guides"/>
        <ZRUISafeZone m_safeZoneRoot="Content"/><object name="Guides"/><object name="Content" rect="top 50 inset 20"/></object>)");
    world.Step();
    EXPECT_FALSE(UISafeZonesManager::SafeZonesActive());
    EXPECT_EQ(UISafeZonesManager::GetUIVerticalLines(), 1240);
    EXPECT_EQ(Scenes::FindByName("Guides"), nullptr);
    EXPECT_EQ(world.Get<UIRect>("Content").Size(), Vec2(800, 600));
}
