/*
 * Plays finger movements to the gesture recognizers through the GestureKit and records what their
 * events report. A recognizer has to be added to the kit before input reaches it, and each change
 * of a finger is followed by a step of the world so that it is noticed.
 */
#include "game/presentation/input/GestureRecognizers.h"

#include <gtest/gtest.h>

#include "engine/core/Time.h"
#include "game/presentation/input/GestureKit.h"
#include "tests/support/TestWorld.h"

namespace {

class SwipeTest : public testing::Test {
protected:
    SwipeTest() { GestureKit::Instance().AddGestureRecognizer(m_swipe); }

    std::optional<SwipeDirection> Swipe(Vec2 way, float seconds) {
        std::optional<SwipeDirection> seen;
        // The subscription lasts for one call, so repeated swipes do not report into each other's
        // result.
        const Subscription listening =
            m_swipe->gestureRecognizedEvent.Listen([&](auto& swipe) { seen = swipe.closestUDLRDirection; });
        InputFeed::SetFinger(1, Vec2(300));
        // The finger rests for the whole time and then covers the distance in one step, so seconds
        // is the age of the touch when it moves.
        m_world.Play(seconds);
        InputFeed::SetFinger(1, Vec2(300) + way);
        m_world.Step();
        InputFeed::LiftFinger(1);
        m_world.Step();
        return seen;
    }

    TestWorld m_world;
    std::shared_ptr<ArbitrarySwipeGestureRecognizer> m_swipe = std::make_shared<ArbitrarySwipeGestureRecognizer>();
};

}  // namespace

TEST_F(SwipeTest, ItMustBeLongAndQuickAndGoesToTheNearestDirection) {
    using enum SwipeDirection;
    // 150 along one axis is too short, but 150 on both makes 212 and is enough. On such an exact
    // diagonal the vertical direction wins.
    const struct {
        Vec2 way;
        float seconds;
        std::optional<SwipeDirection> direction;
    } cases[] = {{{200, 50}, 0.3f, Right}, {{200, 0}, 0.6f, {}},   {{-200, 50}, 0.3f, Left},
                 {{150, 0}, 0.1f, {}},     {{150, 150}, 0.1f, Up}, {{150, -150}, 0.1f, Down}};
    for (const auto& [way, seconds, direction] : cases)
        EXPECT_EQ(Swipe(way, seconds), direction) << way.x << " " << way.y;
}

TEST_F(SwipeTest, ItsTimeDoesNotRunOutInAPause) {
    Time::SetScale(0);
    EXPECT_TRUE(Swipe({200, 0}, 2));
}

TEST_F(SwipeTest, TheKitScalesDistancesAndKeepsToTheBoundary) {
    GestureKit& kit = GestureKit::Instance();
    kit.runtimeDistanceModifier = 0.5f;
    m_swipe = std::make_shared<ArbitrarySwipeGestureRecognizer>(100);
    kit.AddGestureRecognizer(m_swipe);
    // The modifier halves the required 100 to 50, so 60 is enough.
    EXPECT_TRUE(Swipe({60, 0}, 0.1f));
    // The touch starts at x = 300, left of the frame's edge at 310, and is refused although it
    // ends inside.
    m_swipe->boundaryFrame = Rect{310, 0, 500, 500};
    EXPECT_FALSE(Swipe({60, 0}, 0.1f));
}

TEST(PressTest, EachNewFingerFiresOnceAndAHandlerMayRemoveItsRecognizer) {
    TestWorld world;
    auto press = std::make_shared<PressGestureRecognizer>();
    GestureKit::Instance().AddGestureRecognizer(press);
    std::vector<float> places;
    const Subscription listening = press->gestureRecognizedEvent.Listen([&](PressGestureRecognizer& recognizer) {
        places.push_back(recognizer.touch().position.x);
        if (places.size() < 3) return;
        // With this and the reset below, kit and test both let go of the recognizer while its own
        // event is still running.
        GestureKit::Instance().RemoveGestureRecognizer(recognizer);
        press.reset();
    });
    InputFeed::SetFinger(1, Vec2(10));
    InputFeed::SetFinger(2, Vec2(20));
    // Three steps with both fingers held give one entry for each finger, not three.
    world.Step(3);
    // Each finger gets a step of its own: the third triggers the removal, and the fourth must
    // leave no entry.
    for (const int finger : {3, 4}) InputFeed::SetFinger(finger, Vec2(finger * 10)), world.Step();
    EXPECT_EQ(places, (std::vector<float>{10, 20, 30}));
}
