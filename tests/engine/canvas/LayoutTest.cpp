/*
 * Lays out small trees of rectangles written as XML and compares the results with sums done by
 * hand. A test builds a MeasuredCanvas, changes a size, an order or an active flag, and calls Step
 * before it reads a rectangle; the forced layout is the one measured without a step. Expected
 * rectangles are x, y, width and height, with y counted upwards from the bottom.
 */
#include <fmt/format.h>

#include "engine/canvas/LayoutGroups.h"
#include "tests/engine/canvas/MeasuredCanvas.h"

TEST(Layout, ALineSharesItsRoomByMinimumThenPreferredThenFlexible) {
    MeasuredCanvas world(R"(<object name="Row" rect="bottom-left 0 0 100 50">
          <HorizontalLayout padding="10 0" spacing="20" widths="Wish" heights="Fill"/>
          <object name="A" rect="fill"><LayoutElement minWidth="50" preferredWidth="150" flexibleWidth="1"/></object>
          <object name="Out" rect="fill"><LayoutElement ignoreLayout="true" minWidth="99"/></object>
          <object name="Hidden" rect="fill" active="false"><LayoutElement minWidth="99"/></object>
          <object name="B" rect="fill"><LayoutElement minWidth="100" flexibleWidth="3"/></object>
        </object>)");
    // Padding and the one gap take 40, as Out and Hidden get no share. Of 100, 60 is left, less
    // than the minimums, so they stand at 50 and 100 and overflow. Of 240, 200 is left, and the 50
    // beyond the minimums goes to A's wish for 150. Of 690, 650 is left: 250 meets minimums and
    // wish, and the other 400 is split 1 to 3.
    const struct { float room, a, b; } cases[] = {{100, 50, 100}, {240, 100, 100}, {690, 250, 400}};
    for (const auto& [room, a, b] : cases) {
        world.Get<UIRect>("Row").SetSize(Axis::Horizontal, room);
        world.Step();
        EXPECT_TRUE(IsNear(world.RectOf("A"), {10, 0, a, 50})) << room;
        EXPECT_TRUE(IsNear(world.RectOf("B"), {30 + a, 0, b, 50})) << room;
    }
}

TEST(Layout, NestedListsFollowAChangeDeepInsideInTheSameFrame) {
    MeasuredCanvas world(R"(<object name="List" rect="top 0">
          <VerticalLayout spacing="10" widths="Fill" heights="Wish"/><ContentFitter height="Preferred"/>
          <object name="Group" rect="fill"><VerticalLayout padding="5" align="Top"/>
            <object name="Item" rect="center 100 40"/>
          </object>
          <object name="Last" rect="fill"><LayoutElement minHeight="30"/></object>
        </object>)");
    world.Step();
    EXPECT_TRUE(IsNear(world.RectOf("Item"), {450, 455, 100, 40}));
    // Group is 40 + 2 * 5 = 50 high, so List is 50 + 10 + 30 = 90 and hangs from the top at 500.
    EXPECT_TRUE(IsNear(world.RectOf("List"), {0, 410, 1000, 90}));

    world.Get<UIRect>("Item").SetSize(Axis::Vertical, 100);
    world.Step();
    // Group is now 110 and List 150, so a single step has carried the change up two levels.
    EXPECT_TRUE(IsNear(world.RectOf("Last"), {0, 350, 1000, 30}));

    world.Find("Last").SetSiblingIndex(0);
    world.Find("Item").SetActive(false);
    world.Step();
    // Last takes 500 to 470 and the gap ends at 460; without its Item, Group keeps just its
    // padding of 10.
    EXPECT_TRUE(IsNear(world.RectOf("Group"), {0, 450, 1000, 10}));
}

TEST(Layout, AForcedLayoutCanBeMeasuredAtOnceShownOrHidden) {
    for (const char* active : {"true", "false"}) {
        MeasuredCanvas world(fmt::format(R"(<object name="List" rect="top 0" active="{}">
              <VerticalLayout spacing="10"/><ContentFitter height="Preferred"/>
              <object name="Row" rect="center 100 40"/></object>)",
                                         active));
        for (float height : {90.f, 140.f}) {
            // Each pass adds a row of 40 and a gap of 10 to the first 40, hence 90, then 140.
            world.Find("Row").Copy({.parent = &world.Find("List")});
            Layout::Force(world.Find("List"));
            EXPECT_EQ(world.Get<UIRect>("List").Height(), height) << active;
        }
    }
}

TEST(Layout, AGridBreaksItsRowsByItsRule) {
    // Three cells and two gaps fill the width of 320 exactly, so without a rule the fifth cell is
    // second in row two. With columnsFirst the cells run downwards, and the fifth opens a third
    // column.
    const struct {
        const char* rule;
        Rect last;
        float height;
    } cases[] = {
        {"", {110, 390, 100, 50}, 110},
        {R"(columns="2")", {0, 330, 100, 50}, 170},
        {R"(rows="2" columnsFirst="true")", {220, 450, 100, 50}, 110},
    };
    for (const auto& [rule, last, height] : cases) {
        MeasuredCanvas world(fmt::format(R"(<object name="Grid" rect="top-left 320 0">
              <GridLayout cellSize="100 50" spacing="10" {}/><ContentFitter height="Preferred"/>
              <object rect="fill"/><object rect="fill"/><object rect="fill"/><object rect="fill"/>
              <object name="Last" rect="fill"/></object>)",
                                         rule));
        world.Step();
        EXPECT_TRUE(IsNear(world.RectOf("Last"), last)) << rule;
        EXPECT_EQ(world.Get<UIRect>("Grid").Height(), height) << rule;
    }
}

TEST(Layout, AnAspectFitterFollowsItsParent) {
    MeasuredCanvas world(R"(<object name="Frame" rect="bottom-left 400 400">
          <object name="Fit" rect="fill"><AspectFitter ratio="2"/></object>
          <object name="Cover" rect="fill"><AspectFitter mode="CoverParent" ratio="2"/></object>
          <object name="Banner" rect="bottom 1"><AspectFitter mode="HeightFromWidth" ratio="4"/></object>
        </object>)");
    world.Step();
    world.Get<UIRect>("Frame").SetSize(Axis::Horizontal, 200);
    world.Step();
    // In a frame of 200 by 400, Fit is bound by the width and Cover by the height, which makes it
    // 800 wide and lets 300 stick out on either side.
    EXPECT_TRUE(IsNear(world.RectOf("Fit"), {0, 150, 200, 100}));
    EXPECT_TRUE(IsNear(world.RectOf("Cover"), {-300, 0, 800, 400}));
    EXPECT_TRUE(IsNear(world.RectOf("Banner"), {0, 0, 200, 50}));
}
