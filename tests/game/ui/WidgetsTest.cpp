/*
 * Builds small canvases from markup, drives them with scripted drags, taps and waits, and checks
 * where the widgets end up. The screen is 1280 by 720 with its middle at (640, 360), and the
 * expected numbers follow from that size. Each test makes its own CanvasWorld, and the scroll
 * tests share Pages for their content. Steps within a test build on each other, so the order of
 * its actions is part of what is checked.
 */
#include <gmock/gmock.h>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/Sprite.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/ClassRegistry.h"
#include "engine/render/Texture.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/ui/input/PlatformControls.h"
#include "game/ui/widgets/DragAndDrop.h"
#include "game/ui/widgets/IndexBasedWidgets.h"
#include "game/ui/widgets/SizeGridCellToFit.h"
#include "game/ui/widgets/UIButtonBarLayout.h"
#include "game/ui/widgets/UIScrollRectFocus.h"
#include "game/ui/widgets/UITabButtons.h"
#include "game/ui/widgets/ZRAutocroppedImage.h"
#include "game/ui/widgets/ZRContentRectCenterer.h"
#include "game/ui/widgets/ZRContextDependentObject.h"
#include "game/ui/widgets/ZRScrollPanelHintArrows.h"
#include "game/ui/widgets/ZRScrollPanelHintLayout.h"
#include "game/ui/widgets/ZRUICustomLayout.h"
#include "game/ui/widgets/ZRUIDynamicLoad.h"
#include "game/ui/widgets/ZRUIHoldableScreenButton.h"
#include "game/ui/widgets/ZRUIKeepOnScreen.h"
#include "game/ui/widgets/ZRUIObjectListHelper.h"
#include "tests/support/CanvasWorld.h"

namespace game_widgets_test {

using testing::ElementsAre;

// Pages of 400 by 400 in a view of that size, in the middle of the screen.
std::string Pages(int count, bool vertical, const std::string& widget) {
    std::string pages;
    // The size of 1 by 1 is a placeholder: the grid gives each page its cell of 400 by 400.
    for (int i = 0; i < count; ++i) pages += fmt::format("<object name='Page{}' rect='center 0 0 1 1'/>", i);
    // The content is 400 * count long in the scrolling direction and starts at the top left, so
    // Page0 fills the view at first. With three pages there are 1200 units of content and 800 of
    // scroll range. The widget markup lands on View, beside the ScrollArea it works with.
    return fmt::format(R"(<object name="View" rect="center 0 0 400 400"><HitArea/>
        <ScrollArea content="Pages" horizontal="{}" vertical="{}"/>{}
        <object name="Pages" rect="top-left 0 0 {} {}"><GridLayout cellSize="400"/>{}</object></object>)",
                       !vertical, vertical, widget, vertical ? 400 : 400 * count, vertical ? 400 * count : 400, pages);
}

TEST(HintArrows, ShowWhereMoreLiesAndFadeBackFromWhereTheyAre) {
    // One page fills the view exactly, so there is nothing to point to. LeftArrow is null because
    // this view scrolls only vertically.
    CanvasWorld world(Pages(1, true, "<ZRScrollPanelHintArrows/>"));
    world.Step(2);
    auto& hints = world.Get<ZRScrollPanelHintArrows>("View");
    auto& view = world.Get<ScrollArea>("View");
    EXPECT_FALSE(hints.LeftArrow || hints.TopArrow->IsVisible() || hints.BottomArrow->IsVisible());

    // Content three times as high as the view, seen from its top, leaves something below but
    // nothing above. View spans y = 160 to 560 counted from the bottom, and the arrow must sit in
    // the lower part, below 260.
    view.Content()->SetSize(Axis::Vertical, 1200);
    world.Step(29);
    EXPECT_TRUE(hints.BottomArrow->IsVisible() && !hints.TopArrow->IsVisible());
    EXPECT_LT(hints.BottomArrow->Object().Position().y, 360 - 100);

    // At the middle the top arrow begins to fade in, and the jump to the top after ten steps turns
    // it round. Two steps later IsVisible is already false while the alpha is still near 0.5:
    // IsVisible tells where the fade is heading, and the fade goes on from its current alpha
    // instead of starting afresh.
    view.SetVerticalPosition(0.5f);
    world.Step(10);
    view.SetVerticalPosition(1);
    world.Step(2);
    EXPECT_FALSE(hints.TopArrow->IsVisible());
    EXPECT_NEAR(hints.TopArrow->Object().Get<CanvasGroup>()->Alpha(), 0.5f, 0.1f);

    // The view is now as high as its content, so the lower arrow has to go as well, although the
    // scroll position was not touched.
    view.Viewport().SetSize(Axis::Vertical, 1200);
    world.Step(29);
    EXPECT_FALSE(hints.BottomArrow->IsVisible());
}

TEST(HintArrows, GoAtTheFirstDragUntilTheyAreResetOrHiddenForGood) {
    CanvasWorld world(Pages(3, false, "<ZRScrollPanelHintArrows InitMode='WhenEnabled' HideOnMove='true'/>"));
    auto& hints = world.Get<ZRScrollPanelHintArrows>("View");
    EXPECT_TRUE(hints.RightArrow->IsVisible());
    // The drag moves the pages by 300 of the 800 units of range, and HideOnMove takes both arrows
    // away. After a reset there is more on either side, so both of them show.
    world.Do("drag 800 300 500 300 \n wait 1");
    EXPECT_FALSE(hints.LeftArrow->Object().IsActive() || hints.RightArrow->Object().IsActive());
    hints.InitOrReset();
    EXPECT_TRUE(hints.LeftArrow->IsVisible() && hints.RightArrow->IsVisible());
    // Hide outlasts a reset, unlike the hiding that a drag causes.
    hints.Hide();
    hints.InitOrReset();
    EXPECT_FALSE(hints.LeftArrow->IsVisible());
}

TEST(ScrollFocus, BringsItsItemIntoViewUntilThePlayerScrolls) {
    for (const bool vertical : {false, true}) {
        CanvasWorld world(Pages(4, vertical, fmt::format("<UIScrollRectFocus m_vertical='{}'/>", vertical)));
        auto& focus = world.Get<UIScrollRectFocus>("View");
        // Measures how far the page's middle lies from the middle of the view, which is also the
        // middle of the screen. Being a distance, it serves both directions.
        const auto offCentre = [&](const char* page) {
            return glm::distance(world.Get<UIRect>(page).ScreenRect().Center(), Vec2(640, 360));
        };
        // With true the item is centred at once, before any step.
        focus.SetSelectedItem(&world.Find("Page2"), true);
        EXPECT_LT(offCentre("Page2"), 0.1f);

        world.Step(2);
        // With false the view glides. Page0 starts 800 away from the middle, two pages of 400, and
        // after three steps it must have set off but not arrived.
        focus.SetSelectedItem(&world.Find("Page0"), false);
        world.Step(3);
        EXPECT_THAT(offCentre("Page0"), testing::AllOf(testing::Lt(790), testing::Gt(400)));
        // Moving the view from outside ends the glide. Four pages have a range of 1600 - 400 =
        // 1200, so the half-way position puts Page0 600 from the middle, and it must still be
        // there a second later.
        world.Get<ScrollArea>("View").SetNormalizedPosition(Vec2(0.5f));
        world.Play(1);
        EXPECT_NEAR(offCentre("Page0"), 600, 0.1f);

        focus.SetSelectedItem(&world.Find("Page0"), false);
        world.Play(0.5f);
        // The wheel ends the glide in the same way: a second later Page0 is still well off the
        // middle.
        world.Do("mouse at 640 360 \n wheel -2 \n wait 1");
        EXPECT_GT(offCentre("Page0"), 200);
    }
}

TEST(ScrollFocus, ComesToRestOnAnItemLargerThanTheView) {
    CanvasWorld world(Pages(4, false, "<UIScrollRectFocus/>"));
    // A page of 400 can't fit in a view of 200, so coming to rest means that the two middles meet.
    world.Get<UIRect>("View").SetSize(Axis::Horizontal, 200);
    world.Get<UIScrollRectFocus>("View").SetSelectedItem(&world.Find("Page2"), false);
    world.Play(3);
    EXPECT_NEAR(world.Get<UIRect>("Page2").ScreenRect().Center().x, 640, 1);
}

TEST(Snapper, SettlesOnTheNearestPageOrOneFurtherAfterAFling) {
    // A slow drag goes to the nearest page: 100 of 400 units falls back to Page0, 300 goes on to
    // Page1. A swipe over the same 100 units turns the page by its speed alone. The other rows
    // cover the last page, which a fling can't pass, the vertical direction, a single page, and a
    // fling back from Page1.
    const struct {
        int pages;
        bool vertical;
        const char* gesture;
        const char* page;
    } cases[] = {
        {3, false, "drag 700 360 600 360", "Page0"},
        {3, false, "drag 800 360 500 360", "Page1"},
        {3, false, "swipe 700 360 600 360", "Page1"},
        {2, false, "swipe 830 360 450 360", "Page1"},
        {3, true, "swipe 640 420 640 320", "Page1"},
        {1, false, "swipe 700 360 600 360", "Page0"},
        {3, false, "drag 830 360 450 360 \n wait 2 \n swipe 600 360 700 360", "Page0"},
    };
    for (const auto& c : cases) {
        CanvasWorld world(
            Pages(c.pages, c.vertical,
                  fmt::format("<ZRUIScrollRectSnapper m_gridLayout='Pages' m_minimumSpeed='300' m_vertical='{}'/>",
                              c.vertical)));
        world.Do(c.gesture);
        // Leaves time for the glide after the finger has gone; only the resting place is checked.
        world.Play(3);
        EXPECT_LT(glm::distance(world.Get<UIRect>(c.page).ScreenRect().Center(), Vec2(640, 360)), 1) << c.gesture;
    }
}

TEST(AutoScroll, RestsAtEachEndAndTurns) {
    CanvasWorld world(
        R"(<object name="Credits" rect="center 0 0 100 900"><ZRUIAutoScrollRect m_scrollSpeed="100"/></object>)");
    // The times add up, since the world goes on between rows: the text is still at 0 after 2.9 s,
    // near 50 after 3.5 s, near 100 after 6.5 s and back near 50 after 7.5 s. That fits a rest of
    // about three seconds at each end and a speed of 100 units a second between them.
    const std::pair<float, float> steps[] = {{2.9f, 0}, {0.6f, 50}, {3, 100}, {1, 50}};
    for (const auto& [seconds, y] : steps) {
        world.Play(seconds);
        EXPECT_NEAR(world.Get<UIRect>("Credits").AnchoredPosition().y, y, 10) << seconds;
    }
}

TEST(LayoutWidgets, AButtonBarSpreadsItsButtonsByItsRules) {
    // The bar is 1000 wide and keeps 16 free at each end, which leaves 968. One or two buttons get
    // a third of that, 322.67, unless they are stretched to a half, 484; four get 242 each. A
    // single button without a rule takes the middle third, from 338.67 to 661.33. Split puts two
    // buttons in the outer thirds and leaves the middle one open.
    const struct {
        int buttons;
        const char* rule;
        float firstLeft, lastRight, width;
    } cases[] = {
        {1, "", 338.67f, 661.33f, 322.67f},
        {1, "m_oneButtonAlign='Right'", 661.33f, 984, 322.67f},
        {2, "m_twoButtonAlign='Left'", 16, 661.33f, 322.67f},
        {2, "m_twoButtonAlign='Split'", 16, 984, 322.67f},
        {2, "m_twoButtonAlign='Stretch'", 16, 984, 484},
        {4, "", 16, 984, 242},
    };
    for (const auto& c : cases) {
        // The first child is inactive and must not take up a place, or B1 would start further
        // right.
        std::string buttons = "<object rect='fill' active='false'/>";
        // The buttons' own position and size are there to be overwritten by the layout.
        for (int i = 1; i <= c.buttons; ++i) buttons += fmt::format("<object name='B{}' rect='center 5 5 9 9'/>", i);
        CanvasWorld world(
            fmt::format("<object rect='bottom-left 0 0 1000 80'><UIButtonBarLayout {}/>{}</object>", c.rule, buttons));
        EXPECT_NEAR(world.Get<UIRect>("B1").ScreenRect().x, c.firstLeft, 0.1f) << c.rule;
        EXPECT_NEAR(world.Get<UIRect>("B1").Width(), c.width, 0.1f) << c.rule;
        EXPECT_NEAR(world.Get<UIRect>(fmt::format("B{}", c.buttons)).ScreenRect().Max().x, c.lastRight, 0.1f) << c.rule;
    }
}

TEST(LayoutWidgets, KeepOnScreenCentreAndFitCells) {
    CanvasWorld world(R"(
        <object name="Tip" rect="bottom-left 1100 -5 200 50"><ZRUIKeepOnScreen m_UiElement="." m_parentFullScreenPanel=".."/></object>
        <object rect="center 0 0 10 10"><ZRContentRectCenterer ContentTransforms="A B C" m_boundsImage="Back"/>
          <object name="Back" rect="center 0 0 1 1"/><object name="A" rect="center 100 0 20 20"><Image/></object>
          <object name="B" rect="center 200 30 20 20"><Image/></object>
          <object name="C" rect="center 900 0 20 20" active="false"><Image/></object></object>
        <object rect="center 0 0 300 200"><GridLayout cellSize="50"/><SizeGridCellToFit/><object name="Cell" rect="fill"/></object>)");
    world.Step(3);
    // Tip would reach to 1100 + 200 = 1300 and hang 5 below the screen. It is pushed left by 20
    // and up by 5, and keeps its size.
    EXPECT_EQ(world.Get<UIRect>("Tip").ScreenRect(), (Rect{1080, 0, 200, 50}));
    // A covers x 90 to 110 and B 190 to 210, so together they are 120 wide; in y they run from -10
    // to 40, which is 50. Centred on the screen this starts at 640 - 60 = 580 and 360 - 25 = 335.
    // C is inactive and does not count.
    EXPECT_EQ(world.Get<UIRect>("Back").ScreenRect(), (Rect{580, 335, 120, 50}));
    // The cell takes the full width of its grid, 300, and keeps the height of 50 from cellSize.
    EXPECT_EQ(world.Get<UIRect>("Cell").Size(), Vec2(300, 50));
}

TEST(AutocroppedImage, CutsThePictureToItsShapeOnceItHasOne) {
    using enum ZRAutocroppedImage::AtlasModes;
    using enum ZRAutocroppedImage::VerticalAlign;
    CanvasWorld world(R"(<object name="Picture" rect="center 0 0 0 0"><RawImage/><ZRAutocroppedImage/></object>)");
    auto& cropped = world.Get<ZRAutocroppedImage>("Picture");
    const auto& image = world.Get<RawImage>("Picture");
    // The picture has no size yet, so its shape is unknown and the cut has to wait for one.
    cropped.AssignTexture(Texture::Create(8, 8), TopHalf);
    world.Step(3);
    image.GetRect().SetSize({100, 100});
    world.Step();
    // The top half of an 8 by 8 texture is 8 by 4. A square cut from it is 4 by 4, which is half
    // the width, centred at 0.25, and the upper half of the height. UV y counts from the bottom.
    EXPECT_EQ(image.UvRect(), (Rect{0.25f, 0.5f, 0.5f, 0.5f}));

    // A square from a texture of 2 by 8 is 2 by 2, a quarter of its height. It starts at 0.75 for
    // the top, at 0.375 for the middle and at 0 for the bottom. No step is needed, as the picture
    // already has its size. Bottom comes last because the resize below relies on it.
    const std::pair<ZRAutocroppedImage::VerticalAlign, float> cases[] = {{Top, 0.75f}, {Center, 0.375f}, {Bottom, 0}};
    for (const auto& [align, y] : cases) {
        cropped.SetAlignment(align);
        cropped.AssignTexture(Texture::Create(2, 8), Full);
        EXPECT_EQ(image.UvRect(), (Rect{0, y, 1, 0.25f}));
    }
    image.GetRect().SetSize({100, 200});  // as in a window that changes its size
    world.Step();
    // The shape is now twice as high as wide, so the cut is 2 by 4, half the texture's height, and
    // it stays at the bottom.
    EXPECT_EQ(image.UvRect(), (Rect{0, 0, 1, 0.5f}));
}

TEST(CustomLayouts, OnlyTheNamedOneOpensAndTakesWhatItHasRoomFor) {
    CanvasWorld world(R"(<object name="News"><ZRUICustomLayoutGroup m_groups="Plain Wide"/>
        <object name="Plain"><ZRUICustomLayout LayoutName="plain"/></object>
        <object name="Wide" active="false"><ZRUICustomLayout LayoutName="wide" m_images="Picture" m_texts="Kept Body"/>
          <object name="Picture" rect="fill"><RawImage/></object><object name="Kept" rect="fill"><TextLabel text="as is"/></object>
          <object name="Body" rect="fill"><TextLabel/></object></object></object>)");
    auto& group = world.Get<ZRUICustomLayoutGroup>("News");
    // The wide layout has one picture and two texts, so "White" and "STR_NO" find no place and are
    // dropped. Entries go to the slots in their order, which is how STR_OK gets to Body. Plain was
    // active before and has to close.
    group.Open({.Layout = "wide",
                .Images = {"Black", "White"},
                .StringsBlock = "TextBlock_Main",
                .Strings = {"", "STR_OK", "STR_NO"}});
    EXPECT_EQ(group.GetCurrentLayout()->LayoutName, "wide");
    EXPECT_EQ(world.Get<RawImage>("Picture").GetTexture()->AssetName(), "Black");
    world.Do(R"(expect text "as is"
                expect text "OK"
                expect object "Plain" inactive)");
}

TEST(HoldableButton, ActsWhenFullAndClicksOnlyWhenLetGoEarly) {
    // Declared before the world, so it outlives the listeners that write to it.
    std::string heard;
    CanvasWorld world(R"(<object name="Scrap" rect="center 0 0 200 100"><Image type="Filled"/>
        <ZRUIHoldableScreenButton ExpiryRate="2" RevertRate="1" FillImage="."/></object>)");
    auto& button = world.Get<ZRUIHoldableScreenButton>("Scrap");
    button.onExpireStarted.Listen(button, [&] { heard += "start "; });
    button.onExpired.Listen(button, [&] { heard += "expired "; });
    button.onCancelled.Listen(button, [&] { heard += "released "; });
    button.onClick.Listen(button, [&] { heard += "click "; });

    // At an ExpiryRate of 2 a quarter of a second fills half the button; at a RevertRate of 1 the
    // next quarter takes 0.25 off again, which leaves 0.25. Let go before it was full, the hold
    // counts as a click.
    world.Do("hold 640 360 0.25 \n wait 0.25");
    EXPECT_NEAR(world.Get<Image>("Scrap").FillAmount(), 0.25f, 0.08f);
    EXPECT_EQ(std::exchange(heard, ""), "start released click ");
    // The button spans 310 to 410 in y, so at 660 the finger has left it. That ends the hold
    // without a click.
    world.Do("finger 0 at 640 360 \n wait 0.25 \n finger 0 at 640 660 \n wait 1");  // who scrolls away lets go
    EXPECT_EQ(std::exchange(heard, ""), "start released ");
    world.Do("finger 0 up \n wait 1");
    // Drops whatever the lifting of the finger has added, so that the next check starts from
    // nothing.
    heard.clear();
    // The finger moves but stays on the button, and 0.7 s is longer than the 0.5 s it takes to
    // fill. Once full, the button gives no click and does not empty again, even a second after the
    // release.
    world.Do("drag 640 360 660 370 0.7 \n wait 1");
    EXPECT_EQ(std::exchange(heard, ""), "start expired released ");
    EXPECT_EQ(button.GetHoldAmount(), 1);

    // With the hold switched off the button acts like a plain one: no start, no expiry, and a
    // click even after a full second.
    button.EnableHoldableAction(false);
    world.Do("hold 640 360 1");
    EXPECT_EQ(heard, "released click ");
}

// Stands in for a real draggable and writes down what it is told, so that the story shows the
// order of drop and end.
struct Ghost : ZRUIDraggable {
    // Takes over the fields of the base, so that the markup can set m_canvasGroup on a Ghost.
    static void Describe(Fields<Ghost>& f) { f.Base<ZRUIDraggable>(); }
    void End() override { story += "end"; }
    void RespondToDrop(ZRUIDragReceiver& receiver) override { story += receiver.Object().Name() + " "; }
    std::string story;
};

TEST(DragAndDrop, ADropReachesTheReceiverUnderTheFinger) {
    // Has to come before the world is built, because its markup names this class.
    ClassRegistry::Add<Ghost>("Ghost");
    CanvasWorld world(R"(<object name="Slot" rect="center 0 0 200 200"><Image/><ZRUIDragReceiver/></object>
        <object name="Ghost" rect="center 0 0 80 80" active="false"><Image/><CanvasGroup/><Ghost m_canvasGroup="."/></object>)");
    auto& ghost = world.Get<Ghost>("Ghost");
    // The first target lies inside Slot, which spans 540 to 740 by 260 to 460; the second lies
    // outside. Both drags pass over Slot on their way, so the drop goes by where the finger is
    // lifted and not by what it crossed.
    for (const auto& [target, story] : {std::pair("650 350", "Slot end"), std::pair("100 600", "end")}) {
        world.Do("finger 0 at 100 100");
        ghost.ActivateAndBeginDrag();
        // The ghost jumps to the finger as the drag begins. Scripts count y from the top and
        // Position from the bottom, hence 720 - 100 = 620.
        EXPECT_EQ(Vec2(ghost.Object().Position()), Vec2(100, 620));
        world.Do(
            fmt::format("finger 0 at 640 360 \n step 2 \n finger 0 at {} \n step 2 \n finger 0 up \n step 3", target));
        EXPECT_EQ(std::exchange(ghost.story, ""), story);
        // The drag cleans up after itself either way, which lets the second round begin with the
        // same ghost.
        EXPECT_FALSE(ghost.Object().IsActive() || ZRUIDraggable::GetCurrentDraggable());
    }
}

TEST(Tabs, SwitchPagesAndTellOnlyOfAChange) {
    CanvasWorld world(R"(<object name="Tabs" rect="fill">
        <UITabButtons m_tabs="A B" m_tabContents="PageA PageB" m_selectedImage="#ff0000"/>
        <object name="A" rect="center -200 0 100 100"><Image/><ZRUIScreenButton/></object>
        <object name="B" rect="center 200 0 100 100"><Image/>
          <ZRUIScreenButton><onClick><call on=".." do="SelectTab" int="1"/></onClick></ZRUIScreenButton></object>
        <object name="PageA"/><object name="PageB"/></object>)");
    auto& tabs = world.Get<UITabButtons>("Tabs");
    std::vector<int> changes;
    tabs.m_OnSelectionChanged.Listen(tabs, [&](int tab) { changes.push_back(tab); });
    // The first tab is chosen from the start, so PageB is closed before any tap. The second tap on
    // B picks the tab that is already open and must not be reported, which is why changes holds a
    // single 1.
    world.Do("expect object PageB inactive \n tap B \n tap B \n expect object PageA inactive");
    EXPECT_EQ(world.Get<Image>("B").GetColor(), (Color{1, 0, 0}));
    // With false the page changes without a word to the listeners.
    tabs.SelectTab(0, false);
    EXPECT_TRUE(world.Find("PageA").IsActive());
    EXPECT_THAT(changes, ElementsAre(1));
}

TEST(DynamicLoad, HoldsItsPictureOnlyWhileShown) {
    CanvasWorld world(
        R"(<object name="Art" rect="fill"><RawImage/><ZRUIDynamicLoadManual m_fullPath="Art/Resources/Black.png"/></object>)");
    // A weak pointer, since a shared one would keep the texture alive and the check for its
    // release could never succeed.
    const std::weak_ptr<Texture> picture = world.Get<RawImage>("Art").GetTexture();
    ASSERT_FALSE(picture.expired());
    world.Find("Art").SetActive(false);
    world.Step(2);
    EXPECT_TRUE(picture.expired());
    // The picture is back as soon as the object is active, without a step.
    world.Find("Art").SetActive(true);
    EXPECT_TRUE(world.Get<RawImage>("Art").GetTexture());
}

TEST(ObjectList, GrowsAndShrinksAroundItsTemplateAlsoTwiceInAFrame) {
    TestWorld world;
    SceneObject& list = world.Load("<object><object name='Row' active='false'/></object>");
    const SceneObject& row = list.Child(0);
    // The three calls share one frame, so rows dropped by one call must not be counted or shown
    // after the next. Only the last number holds. The template is a child of the list too, but it
    // stays inactive and so is not among the four.
    for (const int count : {5, 2, 4}) ZRUIObjectListHelper::RepopulateObjectList(count, row, list);
    world.Step();
    EXPECT_EQ(std::ranges::count_if(list.Children(), &SceneObject::IsActive), 4);
    ZRUIObjectListHelper::RepopulateObjectList(0, row, list);
    // With a count of 0 the copies leave the list at once, without a step, and the template
    // remains for the next time.
    EXPECT_THAT(list.Children(), ElementsAre(&row));
    EXPECT_FALSE(row.IsActive());
}

TEST(IndexBasedWidgets, FollowTheFirstMarkerThatHasNotScrolledPast) {
    CanvasWorld world(R"(<object name="Pages" position="-1 0 0">
          <ZRUIScrollBasedUpdater m_markers="/Canvas/M0 /Canvas/M1" m_texts="Caption" m_spriteTogglers="."/>
          <ZRUIIndexBasedSpriteToggler m_spriteToggles="Dot0 Dot1"/>
          <object name="Caption" rect="center 0 0 300 80"><TextLabel/>
            <ZRUIIndexBasedTextFromList m_textBlock="TextBlock_Main" m_stringIDs="STR_NO STR_OK"/></object>
          <object name="Dot0"><ZRSpriteToggle/></object>
          <object name="Dot1" rect="fill"><Image/><ZRSpriteToggle m_imageToToggle="." m_ONsprite="ui/Basic#Circle"/></object>
        </object><object name="M0"/><object name="M1"/>)");
    // M0 now counts as scrolled past while M1 still stands at 0, so the index is 1. The caption
    // then takes the second string and Dot1 gets its sprite. Dot0 has no image to switch and must
    // do no harm.
    world.Find("M0").SetPosition({-1, 0, 0});
    world.Do("step 1 \n expect text OK");
    EXPECT_TRUE(world.Get<Image>("Dot1").GetSprite());
}

TEST(ContextWidgets, GoByWhatThePlayerPointsWith) {
    CanvasWorld world(
        R"(<object name="Hint" rect="center 5 0 50 50"><Image sprite="ui/Basic#Circle"/><ZR.WindowsControlsManager/>
        <ZRContextImageSwapper><m_mouse hide="true" offset="10 0"/><m_finger sprite="ui/Basic#Circle"/></ZRContextImageSwapper></object>)");
    using Kind = ZR::WindowsControlsManager::PointerKind;
    // The order matters: the mouse comes first and moves the hint from 5 to 15, and touch must
    // bring it back to 5. The offset is thus counted from the original place and does not add up.
    for (const auto& [kind, shown, x] : {std::tuple(Kind::Mouse, false, 15.f), std::tuple(Kind::Touch, true, 5.f)}) {
        ZR::WindowsControlsManager::Instance()->WindowsInputPressed(kind);
        world.Get<ZRContextImageSwapper>("Hint").CheckContextAndRefresh();
        EXPECT_EQ(world.Get<Image>("Hint").IsEnabled(), shown);
        EXPECT_EQ(world.Get<UIRect>("Hint").AnchoredPosition().x, x);
    }
}

TEST(ContextWidgets, AGestureShowsHandsAgainOnceTheMouseIsPutAside) {
    CanvasWorld world(R"(<object name="Controls"><ZR.WindowsControlsManager/></object>
        <template src="hud/CannonGesture"/>)");
    using Kind = ZR::WindowsControlsManager::PointerKind;
    for (const auto& [kind, picture, twoHands] :
         {std::tuple(Kind::Mouse, "MouseRight", false), std::tuple(Kind::Touch, "Hand", true)}) {
        // The gesture picks its pictures when it is switched on, so it is off while the kind of
        // pointer changes. For a mouse the second hand is hidden, and touch has to bring it back.
        world.Find("CannonGesture").SetActive(false);
        ZR::WindowsControlsManager::Instance()->WindowsInputPressed(kind);
        world.Find("CannonGesture").SetActive(true);
        EXPECT_EQ(world.Get<Image>("Press/Hand").GetSprite()->AssetName(), picture);
        EXPECT_EQ(world.Get<Image>("Second/Hand").IsEnabled(), twoHands);
    }
}

}  // namespace game_widgets_test
