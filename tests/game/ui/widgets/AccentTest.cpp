/*
 * Checks small widgets that fade, flash, spin, scroll, tint or hide things. The tests build their
 * objects from XML, call the widget or let time pass, and compare what has become of the objects.
 * Times add up inside a test, because a reading resets nothing, so an expected number often
 * follows from the ones above it. Values caught in mid-movement get a tolerance, while a finished
 * fade is compared exactly.
 */
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/core/Time.h"
#include "engine/platform/Device.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/hud/tutorials/TutorialCallOut.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/widgets/CanvasGroupAlphaController.h"
#include "game/ui/widgets/NewIndicator.h"
#include "game/ui/widgets/PageNavigationDots.h"
#include "game/ui/widgets/UIButtonColorSwapper.h"
#include "game/ui/widgets/UISparkle.h"
#include "game/ui/widgets/ZRUICreditsScroll.h"
#include "game/ui/widgets/ZRUIDistanceBasedFlash.h"
#include "tests/support/CanvasWorld.h"

namespace {

struct IdleTextTest : testing::Test {
    float AlphaAfter(float seconds) {
        world.Play(seconds);
        return world.Get<TextLabel>("Hint").GetColor().a;
    }

    CanvasWorld world{R"(<object name="Hint"><TextLabel/><UIIdleTextFader m_textMesh="." m_fadeOutTime="1"/></object>
                         <object name="Dialogs"><ZRUIDialogManager/></object>
                         <object name="Dialog" active="false"><ZRUIDialogBase/></object>)"};
};

TEST_F(IdleTextTest, TouchTurnsTheFadeRoundAndTheWaitBeginsAnew) {
    EXPECT_NEAR(AlphaAfter(0.75f), 0.5f, 0.03f);
    world.Do("finger 0 at 10 10");
    // With a fade-out time of 1, alpha falls by 1 a second, so 0.5 becomes 0.25 after a quarter of
    // a second. The fade turns round where it stands, without a jump.
    EXPECT_NEAR(AlphaAfter(0.25f), 0.25f, 0.05f);
    EXPECT_EQ(AlphaAfter(3), 0);
    world.Do("finger 0 up");
    // The wait counts from the lifting of the finger, not from the touch. The text is still dark
    // after 0.9 seconds and half lit only after 0.9 + 0.85 = 1.75.
    EXPECT_EQ(AlphaAfter(0.9f), 0);
    EXPECT_NEAR(AlphaAfter(0.85f), 0.5f, 0.05f);
}

TEST_F(IdleTextTest, DialogsAndTheNamedCallOutKeepItAway) {
    EXPECT_EQ(AlphaAfter(2), 1);
    ZRUIDialogManager::QueueDialog(&world.Get<ZRUIDialogBase>("Dialog"), ZRUIDialogManager::BackgroundMode::None, 0);
    EXPECT_EQ(AlphaAfter(3), 0);
    ZRUIDialogManager::CloseCurrentDialogWrapper();
    world.Load(R"(<object name="Guide" rect="fill"><Canvas/><template src="hud/CallOut"/>
        <object name="Next" rect="center 90 90"><Image/><Button/></object></object>)");
    InterventionPopup popup;
    popup.ButtonName = "Next";
    popup.CustomScene.emplace().Name = "UJ00_FutureMultiplayerCalloutName";
    TutorialCallOut::GetInstance()->Open(popup);
    EXPECT_EQ(AlphaAfter(3), 0);
    // A call-out is opened in both cases and only the name of its scene differs, so it is the name
    // that keeps the text away.
    popup.CustomScene.emplace().Name = "Another";
    TutorialCallOut::GetInstance()->Open(popup);
    EXPECT_EQ(AlphaAfter(2), 1);
}

TEST(AccentTest, SparkleWaitsPeaksHalfwayAndRestsAgain) {
    CanvasWorld world(R"(<object name="Star" scale="2"><Image/>
        <UISparkle m_Sprite="." m_WaitMin="1" m_WaitMax="1" m_ScaleMin="0.5" m_ScaleMax="0.5"/></object>)");
    const Image& star = world.Get<Image>("Star");
    world.Play(0.9f);
    EXPECT_FALSE(star.IsEnabled());
    world.Play(0.4f);
    EXPECT_NEAR(star.GetColor().a, 1, 0.02f);
    EXPECT_NEAR(star.Object().LocalScale().x, 1, 0.02f);
    EXPECT_NEAR(star.Object().LocalEuler().z, 20, 2);
    world.Play(0.4f);
    EXPECT_FALSE(star.IsEnabled());
}

// The flash carries its phase from one reading to the next, so moving the shell changes the pace
// and doesn't start the flash anew. The same times played with other positions would give other
// alphas.
TEST(AccentTest, FlashQuickensTowardsTheGoalAndEndsWithWhatMoves) {
    CanvasWorld world(R"(<object name="Lamp"><Image/><ZRUIDistanceBasedFlash m_FlashingImg="."/></object>)");
    const auto alphaAfter = [&](float seconds) {
        world.Play(seconds);
        return world.Get<Image>("Lamp").RendererAlpha();
    };
    SceneObject& shell = SceneObject::Create("Shell");
    world.Get<ZRUIDistanceBasedFlash>("Lamp").StartFlashing(shell, {10, 0, 0});
    EXPECT_EQ(alphaAfter(1), 0);
    shell.SetPosition({5, 0, 0});
    EXPECT_NEAR(alphaAfter(1), 0.5f, 0.02f);
    shell.SetPosition({10, 0, 0});
    EXPECT_NEAR(alphaAfter(1.25f), 0.25f, 0.03f);
    // Nothing tells the lamp to stop. It has to notice by itself that the shell is gone and go
    // back to full alpha.
    shell.Destroy();
    EXPECT_EQ(alphaAfter(0.1f), 1);
}

// Half the alpha after 0.2 seconds also proves the hidden beginning, as a group that was already
// shown would stand at 1. The forced Hide is read without a frame in between, so it must take
// effect inside the call.
TEST(AccentTest, GroupBeginsHiddenAndEasesUnlessForced) {
    CanvasWorld world(R"(<object name="Group"><CanvasGroup/><CanvasGroupAlphaController/></object>)");
    world.Get<CanvasGroupAlphaController>("Group").Show(false);
    world.Play(0.2f);
    EXPECT_NEAR(world.Get<CanvasGroup>("Group").Alpha(), 0.5f, 0.05f);
    world.Get<CanvasGroupAlphaController>("Group").Hide(true);
    EXPECT_EQ(world.Get<CanvasGroup>("Group").Alpha(), 0);
}

TEST(AccentTest, CreditsBeginAgainJustBeforeTheirEnd) {
    CanvasWorld world(R"(<object name="Roll" rect="center 400 500">
        <ScrollArea content="Names"/><ZRUICreditsScroll m_scrollArea="Names" m_scrollSpeed="300"/>
        <object name="Names" rect="top 2000"/></object>)");
    world.Get<ZRUICreditsScroll>("Roll").Reset();
    world.Play(4.9f);
    EXPECT_NEAR(world.Get<ScrollArea>("Roll").NormalizedPosition().y, 0.02f, 0.005f);
    world.Step(5);
    EXPECT_GT(world.Get<ScrollArea>("Roll").NormalizedPosition().y, 0.98f);
}

TEST(AccentTest, DotsAreReusedAndTheSelectedOneIsLit) {
    CanvasWorld world(R"(<object name="Dots"><PageNavigationDots m_dotTemplate="Dot"/><object name="Dot"><Image/>
        <ZRSpriteToggle m_imageToToggle="." m_ONsprite="ui/Basic#Circle"/></object></object>)");
    world.Get<PageNavigationDots>("Dots").Refresh(0, 5);
    world.Get<PageNavigationDots>("Dots").Refresh(1, 3);
    std::string row;
    for (const SceneObject* dot : world.Find("Dots").Children())
        row += !dot->IsActive() ? '-' : dot->Get<Image>()->GetSprite() ? 'O' : 'o';
    // The first place is the template, which stays inactive. Five dots were made for the first
    // call, and the second lights index 1 of three and switches off the two left over. New dots in
    // the second call would make the row longer.
    EXPECT_EQ(row, "-oOo--");
}

TEST(AccentTest, NewBadgeSpinsBothWaysWhileTheGameIsPaused) {
    CanvasWorld world(R"(<object name="Badge"><NewIndicator m_spikySpinner="Outer, Inner" m_spikySpinSpeed="20"/>
        <object name="Outer"/><object name="Inner"/></object>)");
    // Only a spinner that ignores the time scale moves now. The inner one turns at twice the speed
    // the other way, and DeltaAngle reads an angle of 320 as -40.
    Time::SetScale(0);
    world.Play(1);
    EXPECT_NEAR(Math::DeltaAngle(0, world.Find("Outer").LocalEuler().z), 20, 1);
    EXPECT_NEAR(Math::DeltaAngle(0, world.Find("Inner").LocalEuler().z), -40, 1);
}

TEST(AccentTest, SwapperTintsItsButtonAndNeedsNone) {
    CanvasWorld world(R"(<object name="Buy"><Image/><ZRUIScreenButton/><UIButtonColorSwapper/></object>
                         <object name="Bare"><UIButtonColorSwapper/></object>)");
    // There is no button to tint here, and the call only has to come back without harm.
    world.Get<UIButtonColorSwapper>("Bare").Swap(true);
    for (bool swapped : {true, false}) {
        world.Get<UIButtonColorSwapper>("Buy").Swap(swapped);
        world.Play(0.3f);
        EXPECT_EQ(world.Get<Image>("Buy").Tint().g, swapped ? 0 : 1);
    }
}

// The last two rows have no region in their flags and show that the test device counts as Android.
// The region is set before the load, and a frame runs before the object is read. The reference
// comes from Load itself, so the links of earlier rows, which have the same name, can't be
// mistaken for it.
TEST(AccentTest, DisablerHidesByRegionAndPlatform) {
    const struct {
        std::string flag, region;
        bool shown;
    } cases[] = {
        {"disableOutsideChina", "GB", false},   {"disableOutsideChina", "CN", true},
        {"disableFacebookBlocked", "GB", true}, {"disableFacebookBlocked", "CN", false},
        {"enableOnInverse", "GB", false},       {"enableOnInverse", "CN", true},
        {"disableOnAndroid", "GB", false},      {"disableOniOS", "GB", true},
    };
    TestWorld world;
    for (const auto& c : cases) {
        Device::Facts().region = c.region;
        const SceneObject& link = world.Load("<object name='Link'><ZRObjectDisabler " + c.flag + "='true'/></object>");
        world.Step();
        EXPECT_EQ(link.IsActive(), c.shown) << c.flag << " in " << c.region;
    }
}

}  // namespace
