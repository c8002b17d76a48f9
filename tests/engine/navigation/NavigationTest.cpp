#include <gtest/gtest.h>

#include "engine/navigation/NavigationAgent.h"
#include "tests/support/TestWorld.h"

namespace {

// Ground from x = -20 to 20 around `x`, with a wall across it that leaves a way round above z = 6.
std::string Section(const std::string& name, int x) {
    return "<object name='" + name + "' position='" + std::to_string(x) + R"( 0 0'>
                <NavigationArea size="40 10 24"/>
                <BoxCollider center="0 -0.5 0" size="40 1 24"/>
                <BoxCollider center="0 1.5 -3" size="2 3 18"/>
              </object>)";
}

NavigationAgent& AddSoldier(TestWorld& world, Vec3 position) {
    SceneObject& soldier =
        world.Load(R"(<object name="Soldier"><NavigationAgent speed="5"/><CapsuleCollider/></object>)");
    soldier.SetPosition(position);
    return *soldier.Get<NavigationAgent>();
}

// The z at which it passed the wall at `wallX` on its way; none when it did not arrive.
std::optional<float> WalkPast(TestWorld& world, NavigationAgent& agent, Vec3 destination, float wallX) {
    agent.SetDestination(destination);
    float passedAt = 0;
    const auto arrived = [&] {
        const Vec3 position = agent.Object().Position();
        if (std::abs(position.x - wallX) < 0.5f) passedAt = position.z;
        return glm::distance(position, destination) < 0.3f;
    };
    return world.PlayUntil(arrived, 25) ? std::optional(passedAt) : std::nullopt;
}

TEST(Navigation, WalksRoundAWallOnTheGroundAndFacesItsWay) {
    TestWorld world;
    world.Load(Section("Yard", 0));
    NavigationAgent& agent = AddSoldier(world, {-10, 0, 0});
    EXPECT_GT(WalkPast(world, agent, {10, 0, 0}, 0), 6.3f);
    EXPECT_NEAR(agent.Object().Position().y, 0, 1e-3f);
    EXPECT_GT(agent.Object().Forward().x, 0.5f);

    agent.Object().SetPosition({-15, 0, -5});
    EXPECT_GT(WalkPast(world, agent, {10, 0, 0}, 0), 6.3f) << "from where it was put";
}

TEST(Navigation, ASlowWalkerFacesItsWayToo) {
    TestWorld world;
    NavigationAgent& agent = AddSoldier(world, {});
    agent.speed = 0.5f;
    agent.SetDestination({10, 0, 0});
    world.Step(60);
    EXPECT_GT(agent.Object().Forward().x, 0.9f);
}

TEST(Navigation, CrossesIntoASectionThatComesLaterAndOutlivesIt) {
    TestWorld world;
    world.Load(Section("First", 0));
    NavigationAgent& agent = AddSoldier(world, {10, 0, 0});
    world.Step(2);
    SceneObject& second = world.Load(Section("Second", 40));
    EXPECT_GT(WalkPast(world, agent, {55, 0, 0}, 40), 6.3f);

    agent.SetDestination({10, 0, 0});
    world.Step(10);
    second.Destroy();
    EXPECT_TRUE(WalkPast(world, agent, {10, 0, 0}, 40));
}

TEST(Navigation, AgentsPassEachOther) {
    TestWorld world;
    world.Load(Section("Yard", 0));
    NavigationAgent& north = AddSoldier(world, {10, 0, -8});
    NavigationAgent& south = AddSoldier(world, {10, 0, 8});
    north.SetDestination({10, 0, 8});
    south.SetDestination({10, 0, -8});
    float nearest = 100;
    EXPECT_TRUE(world.PlayUntil([&] {
        nearest = std::min(nearest, glm::distance(north.Object().Position(), south.Object().Position()));
        return north.Object().Position().z > 7 && south.Object().Position().z < -7;
    }));
    EXPECT_GT(nearest, 0.7f);
}

TEST(Navigation, WalksStraightWithoutAMeshUntilSwitchedOff) {
    TestWorld world;
    world.Load(R"(<object name="Everywhere"><NavigationArea size="1e9"/></object>)");
    NavigationAgent& agent = AddSoldier(world, {});
    agent.SetDestination({100, 0, 0});
    world.Step(60);
    EXPECT_EQ(world.TakeErrors().size(), 1u);
    agent.SetEnabled(false);
    agent.SetEnabled(true);
    world.Step(60);
    EXPECT_NEAR(agent.Object().Position().x, 5, 0.01f);
}

}  // namespace
