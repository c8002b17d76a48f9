#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/text/TextLabel.h"
#include "game/shell/Global.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/UINavButtonBadges.h"
#include "tests/game/ui/screens/ScreenWorld.h"
#include "tests/support/SessionLines.h"

namespace {

// Screen "A" with one button in the middle of the window.
struct ButtonWorld : ScreenWorld {
    explicit ButtonWorld(std::string_view caption = "STR_OK", std::string_view inside = "", std::string_view above = "")
        : ScreenWorld(fmt::format(R"(<template src="ui/Button" name="Go">{}
              <change path="Label"><ZRTextStringID m_stringID="{}"/></change></template>{})",
                                  inside, caption, above)) {
        Show("A");
    }
    bool Shows(std::string_view sprite) const {
        return Get<Image>("Go").GetSprite() == Assets::Load<Sprite>(fmt::format("ui/Basic#{}", sprite));
    }

    UINavButton& button = Get<UINavButton>("Go");
    int clicks = 0;
    Subscription counting = button.onClick.Listen([this] { ++clicks; });
};

}  // namespace

TEST(ScreenButton, RefusesWhileItsScreenOrTheWholePictureFades) {
    ButtonWorld world;
    PlayLines("tap 640 360 \n mouse at 640 360 \n mouse Right");
    EXPECT_EQ(world.clicks, 1);

    Global::Init();
    world.Step();
    Global::StartScreenFade(ScreenFades::Direction::In);
    PlayLines("tap 640 360");
    world.button.OnSubmit();
    world.Play(1);
    ZRUIScreenManager::ActivateScreen("A", ZRUIScreenActivate::Normal, true);
    ASSERT_TRUE(world.PlayUntil([&] { return world.Named("A").GetState() == ZRUIScreenState::FadingIn; }));
    PlayLines("step 2 \n tap 640 360 \n wait screen A");
    EXPECT_EQ(world.clicks, 1);

    world.button.OnSubmit();
    EXPECT_EQ(world.clicks, 2);
}

TEST(ScreenButton, ACostlyOneThatComesUpUnderThePointerOrTheSelectionIgnoresADoubleClick) {
    const char* const taps = "tap Before \n wait 0.1 \n tap Go";
    const char* const presses = "pad A \n expect selected Before \n pad A \n wait 0.1 \n pad A";
    const struct {
        const char* place;
        const char* lines;
        int atOnce;
    } cases[] = {{"center 0 0", taps, 0}, {"center 250 0", taps, 1}, {"center 250 0", presses, 0}};
    for (const auto& [place, lines, atOnce] : cases) {
        ButtonWorld world("STR_OK", R"(<UINavButton m_ignoresDoubleClick="true"/>)",
                          fmt::format(R"(<template src="ui/Button" name="Before" rect="{} 360 104">
                                           <UINavButton startPriority="1"/></template>)",
                                      place));
        SceneObject& before = world.Find("Before");
        before.Get<UINavButton>()->onClick.Listen(world.button, [&] { before.SetActive(false); });
        PlayLines(lines);
        EXPECT_EQ(world.clicks, atOnce) << place << lines;
        PlayLines("wait 0.3 \n tap Go");
        EXPECT_EQ(world.clicks, atOnce + 1) << place << lines;
    }
}

TEST(ScreenButton, AShortTapStillGrowsAllTheWay) {
    ButtonWorld world;
    PlayLines("tap 640 360");
    EXPECT_TRUE(world.PlayUntil([&] { return world.Find("Go").LocalScale().x > 1.039f; }, 0.2f));
    world.Play(0.2f);
    EXPECT_EQ(world.Find("Go").LocalScale(), Vec3(1));
    EXPECT_TRUE(world.Shows("Button"));
}

TEST(ScreenButton, ATooltipTakesThePlaceOfThePressedLookButNotOfTheClick) {
    ButtonWorld world("STR_OK", R"(<UINavButton m_toolTip="Tip"/>
        <object name="Tip" rect="top 0 100 200 80" active="false"><ZRUIToolTip/></object>)");
    PlayLines("finger 1 at 640 360 \n step 2 \n expect object Tip active");
    EXPECT_FALSE(world.button.IsButtonPressed());
    PlayLines("finger 1 up");
    EXPECT_EQ(world.clicks, 1);
}

TEST(ScreenButton, ATooltipOpensByKeysToo) {
    ButtonWorld world("STR_OK", R"(<UINavButton m_toolTip="Tip"/>
        <object name="Tip" rect="top 0 100 200 80" active="false"><ZRUIToolTip/></object>)");
    world.button.OnSubmit();
    PlayLines("step 2 \n expect object Tip active");
}

TEST(NavButton, TheBackKeyPressesAnUncoveredBackButton) {
    const struct {
        const char* caption;
        const char* inside;
        const char* above;
        int clicks;
    } cases[] = {
        {"STR_CANCEL", "", "", 1},
        {"STR_OK", "", "", 0},
        {"STR_OK", R"(<UINavButton m_respondToBackButton="Yes"/>)", "", 1},
        {"STR_BACK", R"(<UINavButton m_respondToBackButton="No"/>)", "", 0},
        {"STR_BACK", R"(<UINavButton interactable="false"/>)", "", 0},
        {"STR_BACK", "", R"(<object name="Cover" rect="center 20 20"><HitArea/></object>)", 0},
    };
    for (const auto& c : cases) {
        ButtonWorld world(c.caption, c.inside, c.above);
        PlayLines("key Escape");
        EXPECT_EQ(world.clicks, c.clicks) << c.caption << c.inside << c.above;
    }
}

TEST(NavButton, TheWeightiestStyleShows) {
    ButtonWorld world("STR_OK", R"(<UINavButton m_highlightOnAwake="true" m_selectedSprite="ui/Basic#TabOpen"/>)");
    const SceneObject& glow = world.Find("Go/GlowOverlay");
    const TextLabel& caption = world.Get<TextLabel>("Go/Label");
    EXPECT_TRUE(world.Shows("ButtonLit") && glow.IsActive());

    PlayLines("finger 1 at 640 360 \n step 2");
    EXPECT_TRUE(world.Shows("ButtonDown") && !glow.IsActive());
    PlayLines("finger 1 up \n wait 0.5");

    world.button.SetSelected(true);
    world.Step();
    EXPECT_TRUE(world.Shows("TabOpen") && !glow.IsActive());
    EXPECT_EQ(caption.GetColor(), world.button.m_selectedTextColor);

    world.button.SetSemiInteractible(true);
    world.Step();
    EXPECT_TRUE(world.Shows("Button"));
    EXPECT_EQ(caption.GetColor(), world.button.m_semiInteractibleColor);

    world.button.SetInteractable(false);
    EXPECT_EQ(world.Get<Image>("Go").GetColor(), world.button.m_nonInteractibleColor);
}

TEST(NavButton, ACountShowsOnceItIsAboveZeroAndWhileTheButtonWorks) {
    ButtonWorld world("STR_OK", R"(<template src="ui/Notifier"><UINavButtonNotifier m_button=".."/></template>)");
    UINavButtonNotifier& notifier = world.Get<UINavButtonNotifier>("Notifier");
    for (const auto& [count, shown] : {std::pair{0, false}, {3, true}, {0, true}}) {
        notifier.SetState(true, count, false);
        world.Step();
        EXPECT_EQ(world.Find("Badge").IsActive(), shown);
        EXPECT_EQ(world.Get<TextLabel>("Count").Text(), std::to_string(count));
    }
    world.button.SetInteractable(false);
    world.Step();
    EXPECT_FALSE(world.Find("Badge").IsActive());
}

TEST(NavButton, ATimerShowsOnlyWithATime) {
    ButtonWorld world("STR_OK", R"(<template src="ui/Timer"/>)");
    UINavButtonTimer& timer = world.Get<UINavButtonTimer>("Timer");
    timer.SetState(true, TimeSpan::FromSeconds(3725), false, true);
    timer.SetState(true, TimeSpan::FromSeconds(3724), true, true);
    PlayLines(
        "step 2 \n expect text \"1:02:04\" \n expect object UrgentGlow active \n expect object Badge/Glow inactive");
    timer.SetState(true);
    PlayLines("step 2 \n expect object Badge inactive");
}
