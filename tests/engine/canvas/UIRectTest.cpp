/*
 * Checks where rectangles end up on screen: from their written places, after moves, new parents
 * and new screen sizes, and on canvases that scale or stand before a camera. Expected values are
 * pixels with y upwards, while the written places count in canvas units. A change of screen or
 * camera is followed by Step before anything is measured; Place, SetParent and Copy are measured
 * at once.
 */
#include "engine/canvas/UIRect.h"

#include <gtest/gtest.h>

#include "engine/canvas/Canvas.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "tests/engine/canvas/MeasuredCanvas.h"

TEST(UIRect, PlacesAreReadAsWritten) {
    // The numbers after fill are left, top, right and bottom, so 1000 - 10 - 30 leaves 960 and 500
    // - 20 - 40 leaves 440. A pivot does not shift the rectangle: the one at the bottom right
    // still ends 10 from the edge. The span is the lower right quarter, 500 by 250, less 5 on each
    // side.
    const std::pair<const char*, Rect> cases[] = {
        {"fill", {0, 0, 1000, 500}},
        {"fill 10 20 30 40", {10, 40, 960, 440}},
        {"top-left 40 -40 300 80", {40, 380, 300, 80}},
        {"center 400 120", {300, 190, 400, 120}},
        {"bottom-right -10 10 50 50 pivot 0 1", {940, 10, 50, 50}},
        {"top 96", {0, 404, 1000, 96}},
        {"top 96 inset 20", {20, 384, 960, 96}},
        {"left 200 inset 10 30", {10, 30, 200, 440}},
        {"row 100 move 0 50", {0, 250, 1000, 100}},
        {"span 0.5 0 1 0.5 inset 5", {505, 5, 490, 240}},
    };
    MeasuredCanvas world(R"(<object name="A" rect="fill"/>)");
    // One rectangle takes the places in turn, so nothing of an earlier place, such as its pivot or
    // inset, may linger.
    UIRect& rect = world.Get<UIRect>("A");
    for (const auto& [text, expected] : cases) {
        EXPECT_TRUE(rect.Place(text)) << text;
        EXPECT_TRUE(IsNear(rect.ScreenRect(), expected)) << text;
    }
    for (const char* text : {"", "middle 1 2", "fill 1 2 3", "top-left 96", "center 1 2 pivot 1", "top 96 wide"})
        EXPECT_FALSE(rect.Place(text)) << text;
}

TEST(UIRect, MovingTheObjectMovesTheRectangleAndItStaysWithItsAnchor) {
    MeasuredCanvas world(R"(<object name="A" rect="top-right 0 0 100 100"/>)");
    world.Find("A").Move({-30, -20, 0});
    Screen::SetSize(800, 400);
    world.Step();
    EXPECT_EQ(world.Get<UIRect>("A").AnchoredPosition(), Vec2(-30, -20));
    // The offset from the top right corner is kept: 800 - 30 - 100 = 670 and 400 - 20 - 100 = 280.
    EXPECT_TRUE(IsNear(world.RectOf("A"), {670, 280, 100, 100}));
}

TEST(UIRect, ReparentingKeepsThePlaceAskedForEvenWhileHidden) {
    MeasuredCanvas world(R"(<object name="Box" rect="bottom-right 200 200"/>
                         <object name="Stays" rect="top-left 10 -10 50 50"/>
                         <object name="Follows" rect="top-left 10 -10 50 50" active="false"/>)");
    world.Find("Stays").SetParent(&world.Find("Box"), Keep::WorldPlace);
    world.Find("Follows").SetParent(&world.Find("Box"), Keep::LocalPlace);
    EXPECT_TRUE(IsNear(world.RectOf("Stays"), {10, 440, 50, 50}));
    // The same offset now counts from the top left of Box, which is at 800, 200, though the object
    // is inactive and no step has run.
    EXPECT_TRUE(IsNear(world.RectOf("Follows"), {810, 140, 50, 50}));

    SceneObject& copy = world.Find("Follows").Copy({.parent = &world.Find("Canvas")});
    EXPECT_TRUE(IsNear(copy.Get<UIRect>()->ScreenRect(), {10, 440, 50, 50}));
}

TEST(UIRect, ACanvasScalesWithTheHeightUntilItWouldGetTooNarrow) {
    TestWorld world({.width = 1280, .height = 720});
    const UIRect& rect =
        UIRect::Of(world.Load(R"(<object name="C" rect="fill"><Canvas minimumWidth="1440"/></object>)"));
    // At 1.5 units to the pixel the canvas is 1080 high, with its origin in the middle.
    EXPECT_TRUE(IsNear(rect.LocalRect(), {-960, -540, 1920, 1080}));
    Screen::SetSize(720, 720);
    world.Step();
    // Scaled by height, a square screen would be 1080 units wide, less than the minimum, so the
    // width sets the scale at 2 units to the pixel and the height grows with it.
    EXPECT_TRUE(IsNear(rect.LocalRect(), {-720, -720, 1440, 1440}));
    EXPECT_TRUE(IsNear(rect.ScreenRect(), {0, 0, 720, 720}));
}

TEST(UIRect, OnACameraItStandsInTheSceneAndScreenPointsGoThereAndBack) {
    TestWorld world({.width = 1000, .height = 500});
    world.Load(R"(<object name="Eye" position="5 2 0" rotation="10 90 0"><Camera/></object>
                  <object name="C"><Canvas mode="Camera" camera="/Eye" planeDistance="10" referenceHeight="1000"/>
                    <object name="A" rect="bottom-left 200 100 400 200"/>
                  </object>)");
    const UIRect& rect = world.Get<UIRect>("A");
    for (bool orthographic : {false, true}) {
        world.Get<Camera>("Eye").orthographic = orthographic;
        // The camera moves in each pass, so the canvas has to follow it to stay 10 in front.
        world.Find("Eye").Move({1, 2, 3});
        world.Step();
        EXPECT_NEAR(world.Get<Camera>("Eye").WorldToViewport(rect.Object().Position()).z, 10, 0.001f);
        EXPECT_TRUE(IsNear(rect.ScreenRect(), {100, 50, 200, 100}));
        // There are two units to a pixel here: 50 and 10 pixels in from the corner at 100, 50 make
        // 100 and 20 units.
        EXPECT_LT(glm::distance(*rect.ScreenToLocal({150, 60}), Vec2(100, 20)), 0.05f);
        EXPECT_LT(glm::distance(rect.LocalToScreen({100, 20}), Vec2(150, 60)), 0.05f);
    }
}
