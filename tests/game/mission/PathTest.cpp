/*
 * Checks the curves that the player and spawned units follow: sampling a position and direction by
 * distance, and the trackers that turn a position back into a distance along the curve. Most tests
 * feed a sample from the path into a tracker and expect the same distance back. Each path is
 * loaded from XML into a small world, under a turned or mirrored object, so that mistakes between
 * local and world space show.
 */
#include <gtest/gtest.h>

#include "game/mission/host/GameSpline.h"
#include "game/mission/host/GameSplineTracker.h"
#include "game/mission/scripting/Spawner.h"
#include "game/mission/scripting/SpawnerPathTracker.h"
#include "tests/support/TestWorld.h"

namespace path_test {
namespace {

struct MissionPath : testing::Test {
    // Its +z is the world's +x.
    GameSpline& Load(const std::string& points) {
        return *world
                    .Load(R"(<object name="Path" position="100 0 0" rotation="0 90 0"><GameSpline>)" + points +
                          "</GameSpline></object>")
                    .Get<GameSpline>();
    }

    TestWorld world;
};

constexpr const char* kBend = R"(<point at="0 0 0"/><point at="0 0 30"/><point at="25 0 55"/><point at="60 0 60"/>)";

TEST_F(MissionPath, GoesThroughItsControlPointsAndStraightOnBeyondItsEnds) {
    GameSpline& path = Load(kBend);
    for (const GameSplineControlPoint& point : path.GetControlPoints())
        EXPECT_LT(
            glm::distance(path.SampleAtDistance(point.m_fDistance).vPos, path.Object().PointToWorld(point.m_vPos)),
            0.01f);
    // Control point 2 is local (25, 0, 55). Turned by 90 degrees, its z is added to the object's
    // x, 100 + 55, and its x becomes z = -25.
    EXPECT_LT(glm::distance(path.SampleAtPoint(path.ControlPointToRealPoint(2)).vPos, Vec3(155, 0, -25)), 0.01f);
    // The straight legs are 30, 35.4 and 35.4, together 100.7; the curve is a little longer.
    EXPECT_NEAR(path.GetTotalLength(), 102, 2);

    const GameSplineSample start = path.SampleAtDistance(0), end = path.SampleAtDistance(path.GetTotalLength());
    EXPECT_LT(glm::distance(path.SampleAtDistance(-7).vPos, start.vPos - 7.f * start.vDir), 0.01f);
    EXPECT_LT(glm::distance(path.SampleAtDistance(path.GetTotalLength() + 7).vPos, end.vPos + 7.f * end.vDir), 0.01f);
}

TEST_F(MissionPath, TrackerFollowsAWalkAndFindsItsPlaceAfterAJump) {
    GameSpline& path = Load(kBend);
    GameSplineTracker tracker;
    tracker.Init(&path);
    for (float distance = 0.5f; distance < 40; distance += 0.5f) {
        tracker.Update(path.SampleAtDistance(distance).vPos);
        EXPECT_NEAR(tracker.GetDistance(), distance, 0.1f);
    }
    EXPECT_EQ(tracker.GetFurthestControlPointPassed(), 1);

    // The walk so far went in steps of 0.5 and ended between points 1 and 2. This jump passes
    // point 2, at about 66, and the next one goes back to 5: the distance follows, the furthest
    // point does not.
    tracker.Update(path.SampleAtDistance(90).vPos);
    EXPECT_NEAR(tracker.GetDistance(), 90, 0.1f);
    tracker.Update(path.SampleAtDistance(5).vPos);
    EXPECT_NEAR(tracker.GetDistance(), 5, 0.1f);
    EXPECT_EQ(tracker.GetFurthestControlPointPassed(), 2) << "what is passed stays passed";
    EXPECT_FALSE(tracker.EndReached());

    tracker.Update(path.SampleAtDistance(path.GetTotalLength() + 3).vPos);
    EXPECT_TRUE(tracker.EndReached());
    EXPECT_NEAR(tracker.GetDistance(), path.GetTotalLength() + 3, 0.1f);
}

TEST_F(MissionPath, PointsInOnePlaceOrTooFewGiveFiniteSamples) {
    for (const char* points :
         {"", R"(<point at="0 0 5"/>)", R"(<point at="0 0 5"/><point at="0 0 5"/>)",
          R"(<point at="0 0 0"/><point at="0 0 5"/><point at="0 0 5"/><point at="0 0 5"/><point at="0 0 9"/>)"}) {
        GameSpline& path = Load(points);
        GameSplineTracker tracker;
        tracker.Init(&path);
        // Runs past both ends of each path. Steps of 0.25 are exact in floating point, so the
        // distance 5, where points coincide and a leg has no length, is hit precisely.
        for (float distance = -1; distance < 11; distance += 0.25f) {
            const GameSplineSample sample = path.SampleAtDistance(distance);
            tracker.Update(sample.vPos);
            ASSERT_TRUE(std::isfinite(glm::length(sample.vPos + sample.vDir) + tracker.GetDistance()))
                << points << distance;
        }
    }
}

TEST_F(MissionPath, AMirroredSpawnerLeadsItsUnitsTheOtherWayRound) {
    Spawner& spawner = *world
                            .Load(R"(<object name="Lane" scale="-1 1 1"><Spawner m_fHalfWidth="2">
        <point at="0 0 0"/><point at="0 0 20"/><point at="20 0 40" do="Pause 2"/><point at="40 0 40"/></Spawner></object>)")
                            .Get<Spawner>();
    // The first leg is 20 long and the second about 28, so 35 lies on the second, which the
    // mirroring turns towards -x.
    const SpawnerPathSample middle = spawner.SampleAtDistance(35, {});
    EXPECT_LT(middle.vPos.x, -5);
    EXPECT_LT(middle.vDir.x, -0.5f);
    EXPECT_NEAR(glm::distance(spawner.SampleAtDistance(35, Math::kRight).vPos, middle.vPos), 2, 0.05f);

    SpawnerPathTracker tracker;
    tracker.Init(spawner);
    tracker.Update(middle.vPos);
    EXPECT_EQ(tracker.GetFurthestWaypointPassed(), 1);
    // The pause sits at local (20, 0, 40), and the scale of -1 flips its x.
    EXPECT_LT(glm::distance(tracker.GetPositionNextWaypointWithCommand(EWPCommand::Pause), Vec3(-20, 0, 40)), 0.01f);
}

}  // namespace
}  // namespace path_test
