#include "engine/widgets/ScrollArea.h"

#include "engine/canvas/UIRect.h"
#include "engine/core/Time.h"
#include "engine/widgets/Button.h"
#include "tests/support/CanvasWorld.h"

namespace {

// A view of 400 x 400 at the top left, on 20 buttons that are each 100 high, with a bar at its right.
struct ListWorld : CanvasWorld {
    explicit ListWorld(std::string_view fields = "") : CanvasWorld(Objects(fields)) {}

    static std::string Objects(std::string_view fields) {
        std::string rows;
        for (int i = 0; i < 20; ++i)
            rows += fmt::format(R"(<object name="Row{}" rect="top-left 0 {} 400 100"><Image/><Button/></object>)", i,
                                i * -100);
        return fmt::format(R"(
            <object name="List" rect="top-left 0 0 400 400"><HitArea/><Mask/>
              <ScrollArea content="Rows" verticalBar="../Bar" {}/>
              <object name="Rows" rect="top-left 0 0 400 2000">{}</object>
            </object>
            <object name="Bar" rect="top-left 400 0 20 400"><Image/>
              <ScrollBar handle="Handle" direction="BottomToTop" navigable="false"/><object name="Handle" rect="fill"/>
            </object>)",
                           fields, rows);
    }
    float Scrolled() const { return rows.AnchoredPosition().y; }

    ScrollArea& list = Get<ScrollArea>("List");
    UIRect& rows = Get<UIRect>("Rows");
};

}  // namespace

TEST(ScrollArea, ADragOnAButtonScrollsInsteadOfClicking) {
    ListWorld world;
    world.Get<Button>("Row3").onClick.Listen(world.list, [] { ADD_FAILURE() << "clicked"; });
    world.Do("drag 100 350 160 50 0.5 \n wait 1");
    EXPECT_NEAR(world.Scrolled(), 290, 1);  // the first step of 10 begins the drag
    EXPECT_EQ(world.rows.AnchoredPosition().x, 0);
}

TEST(ScrollArea, AFlingCoastsWhileTimeStandsStillAndATouchStopsIt) {
    ListWorld world;
    Time::SetScale(0);
    world.Do("swipe 100 350 100 250");
    const float lifted = world.Scrolled();
    world.Play(0.3f);
    EXPECT_GT(world.Scrolled(), lifted + 100);

    world.Do("finger 0 at 100 100");
    const float stopped = world.Scrolled();
    world.Play(0.3f);
    EXPECT_EQ(world.Scrolled(), stopped);
}

TEST(ScrollArea, ElasticEndsGiveAndSpringBackAndClampedOnesHold) {
    {
        ListWorld world;
        world.Do("finger 0 at 100 50 \n finger 0 at 100 60 \n finger 0 at 100 360 \n wait 0.5");
        EXPECT_NEAR(world.Scrolled(), -117, 1);
        EXPECT_GT(world.list.NormalizedPosition().y, 1);
        world.Do("finger 0 up \n wait 1");
        EXPECT_NEAR(world.Scrolled(), 0, 0.1);
        EXPECT_FALSE(world.list.IsMoving());
    }
    ListWorld world(R"(ends="Clamped")");
    world.Do("finger 0 at 100 50 \n finger 0 at 100 60 \n finger 0 at 100 360");
    EXPECT_NEAR(world.Scrolled(), 0, 0.01);
    world.Do("finger 0 up");
    world.list.SetVelocity({0, 90000});
    world.Step(3);
    EXPECT_NEAR(world.Scrolled(), 1600, 0.01);
    EXPECT_FALSE(world.list.IsMoving());
}

TEST(ScrollArea, RestsOnAWholeRowAfterADragAndAFling) {
    ListWorld world(R"(restStep="50")");
    world.Do("drag 100 300 100 200 \n wait 1");
    EXPECT_NEAR(world.Scrolled(), 100, 0.1);
    world.Do("swipe 100 300 100 200 \n wait 1");
    EXPECT_GT(world.Scrolled(), 250);
    EXPECT_NEAR(std::remainder(world.Scrolled(), 50), 0, 0.1);
    EXPECT_FALSE(world.list.IsMoving());
}

TEST(ScrollArea, TheWheelTheBarAndCodeMoveItAndEachOther) {
    ListWorld world;
    std::vector<float> told;
    world.list.onValueChanged.Listen(world.list, [&](Vec2 position) { told.push_back(position.y); });
    world.Do("mouse at 100 100 \n wheel 5 \n wait 1");
    EXPECT_TRUE(told.empty());
    world.Do("wheel -1 \n wheel -1 \n wait 1");
    EXPECT_NEAR(world.Scrolled(), 240, 0.01);

    world.list.SetVerticalPosition(0.5f);
    EXPECT_NEAR(world.Scrolled(), 800, 0.01);
    world.Step();
    EXPECT_NEAR(told.back(), 0.5, 1e-4);
    EXPECT_NEAR(world.Get<UIRect>("Handle").Height(), 80, 0.01);

    world.Do("drag 410 200 410 280");
    EXPECT_NEAR(world.Scrolled(), 1200, 0.1);
}

TEST(ScrollArea, ContentThatShrinksComesToRestAtItsPivotAndLosesItsBar) {
    ListWorld world;
    world.list.SetVerticalPosition(0);
    world.rows.SetSize(Axis::Vertical, 150);
    world.Play(1.5f);
    EXPECT_NEAR(world.Scrolled(), 0, 0.1);
    EXPECT_EQ(world.list.NormalizedPosition(), Vec2(0, 1));
    EXPECT_FALSE(world.Find("Bar").IsActive());
}

TEST(ScrollArea, FollowsTheSelectionAndBringsRowsWithinReach) {
    ListWorld world;
    for (int i = 0; i < 7; ++i) world.Do("key Down");
    world.Do("expect selected Row6 \n wait 1");
    EXPECT_NEAR(world.Scrolled(), 300, 0.1);
    world.Do("expect no reachable Row8 \n scroll to Row8 \n tap Row8 \n expect selected Row8");
}
