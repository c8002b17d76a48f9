#include <fmt/format.h>

#include "engine/text/TextLabel.h"
#include "game/screens/mission/rewards/UIRewardView.h"
#include "game/ui/dialogs/ZRUIToolTip.h"
#include "game/ui/dialogs/ZRUIToolTipNew.h"
#include "tests/support/CanvasWorld.h"

namespace {

std::string ButtonWithPopUp(std::string_view name, int x, std::string_view fields = {}) {
    return fmt::format(R"(
        <object name="{0}" rect="center {1} 0 100 100"><Image/><ZRUIScreenButton m_toolTip="../{0}Tip"/></object>
        <object name="{0}Tip" rect="center {1} 200 300 10" scale="-1 1 1" active="false">
          <TextLabel text="About {0}"/><ZRUIToolTip m_text="." {2}/>
        </object>)",
                       name, x, fields);
}

Vec3 ScaleOf(const TestWorld& world, std::string_view name) { return world.Find(name).LocalScale(); }

TEST(PopUpToolTipTest, PressOpensItAndTheNextOneClosesIt) {
    CanvasWorld world(ButtonWithPopUp("Forge", 0));
    for (const char* next : {"tap 10 10", "key Escape", "pad B"}) {
        world.Do("tap Forge \n wait 0.3");
        EXPECT_EQ(ScaleOf(world, "ForgeTip"), Vec3(-1, 1, 1));
        EXPECT_EQ(world.Get<UIRect>("ForgeTip").Height(), ZRUIToolTip::MinTextSize);
        world.Do(fmt::format("{} \n wait 0.3", next));
        EXPECT_EQ(ScaleOf(world, "ForgeTip").y, 0) << next;
    }
}

TEST(PopUpToolTipTest, OnlyOneIsOpenUnlessItIsToldToStay) {
    CanvasWorld world(ButtonWithPopUp("A", 0) + ButtonWithPopUp("B", 200, R"(m_dontCloseOthers="true")") +
                      ButtonWithPopUp("C", 400, R"(m_onlyShowWhenNotInteractable="true")"));
    EXPECT_TRUE(world.Get<ZRUIToolTip>("CTip").Show(true));
    for (auto name : {"ATip", "BTip", "CTip"}) {
        EXPECT_FALSE(world.Get<ZRUIToolTip>(name).Show(false));
        world.Play(0.3f);
    }
    world.Do("expect object ATip inactive");
    EXPECT_EQ(ScaleOf(world, "BTip").y, 1);
    EXPECT_EQ(ScaleOf(world, "CTip").y, 1);
}

TEST(PopUpToolTipTest, OneOnItsSideSharesItsLengthBetweenTheEndPieces) {
    CanvasWorld world(R"(
        <object name="Tip" rect="center 40 50" rotation="0 0 270">
          <ZRUIToolTip m_text="Text" m_rtLeft="Left" m_rtRight="Right" m_showOnAwake="true"/>
          <object name="Text" rect="center 300 50"><TextLabel text="Short"/></object>
          <object name="Left" rect="center 10 50"/><object name="Right" rect="center 30 50"/>
        </object>)");
    world.Play(0.2f);
    EXPECT_EQ(world.Get<UIRect>("Left").Size(), Vec2(15, 50));
    EXPECT_EQ(world.Get<UIRect>("Right").Size(), Vec2(45, 50));
}

std::string TriggerWith(std::string_view components) {
    return fmt::format(R"(<object name="Trigger" rect="center 100 60"><Image/><Button/>{}</object>
                          <object name="Holder" rect="fill"/>)",
                       components);
}

TEST(PlacedToolTipTest, BoxLiesOnItsSideOfTheTriggerWithOneArrow) {
    const struct {
        const char *anchor, *expansion, *arrow;
        Vec2 nearSide;  // a fraction of the box
        Vec2 expected;  // from the trigger's centre
    } cases[] = {
        {"Top", "Up", "ArrowBottom", {0.5f, 0}, {0, 56}},
        {"Bottom", "Down", "ArrowTop", {0.5f, 1}, {0, -56}},
        {"Left", "Left", "ArrowRight", {1, 0.5f}, {-76, 0}},
        {"Center", "Right", "ArrowLeft", {0, 0.5f}, {26, 0}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.expansion);
        CanvasWorld world(TriggerWith(
            fmt::format(R"(<ZRUIToolTipNew_Simple m_stringToShow="OreDescription" m_anchor="{}" m_expansion="{}"/>)",
                        c.anchor, c.expansion)));
        world.Do("tap Trigger \n wait 0.3 \n expect text \"Ore pays\"");
        const Rect box = world.Get<UIRect>("Box").RectIn(world.Find("Trigger"));
        EXPECT_LT(glm::distance(Vec2(box.x, box.y) + box.Size() * c.nearSide, c.expected), 0.1f);
        EXPECT_EQ(world.Get<UIRect>("Box/Text").Width(), ZRUIToolTipLayout::DEFAULT_TOOLTIP_WIDTH);
        for (std::string_view arrow : {"ArrowLeft", "ArrowRight", "ArrowTop", "ArrowBottom"})
            EXPECT_EQ(world.Find(arrow).IsActive(), arrow == c.arrow) << arrow;
    }
}

TEST(PlacedToolTipTest, ItHangsUnderTheHolderWhileShownAndItsArrowClearsTheCorner) {
    CanvasWorld world(TriggerWith(R"(<ZRUIToolTipNew_Simple m_otherStringID="STR_OK" m_anchor="Top" m_expansion="Up"
                                         m_slide="1" m_textWidth="200" m_placeOnObject="../Holder"/>)"));
    for (int showing = 0; showing < 2; ++showing) {
        world.Do("tap Trigger \n wait 0.3 \n expect object Holder/StandardTooltip active");
        constexpr float kBorderAndHalfAnArrow = 20 + 22;
        EXPECT_NEAR(world.Get<UIRect>("Box").RectIn(world.Find("Trigger")).x, -kBorderAndHalfAnArrow, 0.1f);
        world.Do("tap 10 10 \n wait 0.3 \n expect object Trigger/StandardTooltip inactive");
    }
}

TEST(PlacedToolTipTest, RewardsTextFollowsItsViewAndNoneOpensEmptyOrDisabled) {
    CanvasWorld world(R"(<template src="ui/rewards/RewardView" name="Trigger" rect="center 100 60">
                           <Image/><Button/><ZRUIToolTipNew_Reward/>
                         </template>)");
    const auto staysClosed = "tap Trigger \n wait 0.3 \n expect object StandardTooltip inactive";
    world.Do(staysClosed);
    auto& view = world.Get<UIRewardView>("Trigger");
    view.m_tooltipForLastDisplayedItem = "A crate";
    view.RewardSetEvent.Emit();
    world.Get<ZRUIToolTipNew>("Trigger").Disable();
    world.Do(staysClosed);
    world.Get<ZRUIToolTipNew>("Trigger").Enable();
    world.Do("tap Trigger \n wait 0.3 \n expect text \"A crate\"");
}

}  // namespace
