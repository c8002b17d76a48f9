#include <gtest/gtest.h>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Mesh.h"
#include "tests/support/TestWorld.h"

namespace {

constexpr Ray kAhead{{0, 0, 0}, Math::kForward};

TEST(Raycast, EntersEachShapeAtItsSurfaceAndNeverFromInside) {
    const struct {
        const char* object;
        float distance;
        Vec3 normal;
    } cases[] = {
        {R"(position="0 0 500" scale="1 1 4"><BoxCollider size="2"/>)", 496, {0, 0, -1}},
        {R"(position="0 0 10" rotation="0 90 0"><BoxCollider center="1 0 0" size="6 1 1"/>)", 6, {0, 0, -1}},
        {R"(position="0.6 0 10" scale="1 2 1"><SphereCollider radius="0.5"/>)", 9.2f, {-0.6f, 0, -0.8f}},
        {R"(position="0 0.9 10"><CapsuleCollider radius="1" height="4"/>)", 9, {0, 0, -1}},
        {R"(position="0 0 10"><CapsuleCollider radius="1" height="6" axis="Z"/>)", 7, {0, 0, -1}},
        {R"(position="0.1 0 10" scale="2 2 6"><MeshCollider mesh="Cube"/>)", 7, {0, 0, -1}},
        {R"(position="0.1 0 10" scale="2 2 -6"><MeshCollider/><MeshRenderer mesh="Cube"/>)", 7, {0, 0, -1}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.object);
        TestWorld world;
        const Collider& collider =
            *world.Load(std::string(R"(<object name="Target" )") + c.object + "</object>").Get<Collider>();

        const std::optional<RayHit> hit = Physics::Raycast({{}, {0, 0, 7}});
        ASSERT_TRUE(hit);
        EXPECT_EQ(hit->collider, &collider);
        EXPECT_NEAR(hit->distance, c.distance, 1e-3f);
        EXPECT_LT(glm::distance(hit->normal, c.normal), 1e-3f);
        EXPECT_FALSE(Physics::Raycast(kAhead, c.distance - 0.01f));
        EXPECT_FALSE(Physics::Raycast({kAhead.At(c.distance + 0.05f), Math::kForward}));
        EXPECT_FALSE(collider.Raycast({{}, -Math::kForward}));
    }
}

TEST(Raycast, KeepsToItsLayersAndSortsAllHits) {
    TestWorld world;
    world.Load(R"(<object name="Far" position="0 0 30"><BoxCollider/></object>
                  <object name="Near" position="0 0 10"><SphereCollider trigger="true"/></object>
                  <object name="Middle" position="0.1 0 20"><MeshCollider mesh="Cube"/></object>)");
    std::string order;
    for (const RayHit& hit : Physics::RaycastAll(kAhead)) order += hit.collider->Object().Name();
    EXPECT_EQ(order, "NearMiddleFar");

    world.Find("Middle").SetLayer(31);
    EXPECT_EQ(Physics::Raycast(kAhead, 100, LayerMask::Of(31))->collider->Object().Name(), "Middle");
    EXPECT_EQ(Physics::RaycastAll(kAhead, 100, ~LayerMask::Of(31)).size(), 2u);
    EXPECT_NEAR(world.Get<Collider>("Far").Raycast(kAhead)->distance, 29.5f, 1e-4f);
    EXPECT_FALSE(Physics::RaycastBetween({0, 0, 5}, {0, 0, 5}));
}

TEST(Raycast, SeesEveryChangeWithinTheFrame) {
    TestWorld world;
    SceneObject& unit = world.Load(R"(<object name="Unit" position="0 0 10">
                                        <object name="Hull"><BoxCollider/></object></object>)");
    BoxCollider& hull = world.Get<BoxCollider>("Hull");
    const auto distance = [] { return Physics::Raycast(kAhead).value_or(RayHit{.distance = -1}).distance; };
    EXPECT_FLOAT_EQ(distance(), 9.5f);

    unit.SetPosition({50, 0, 20});
    EXPECT_EQ(distance(), -1);
    unit.SetPosition({0, 0, 20});
    EXPECT_FLOAT_EQ(distance(), 19.5f);
    unit.SetLocalScale(Vec3(4));
    EXPECT_FLOAT_EQ(distance(), 18);
    hull.SetSize(Vec3(2));
    EXPECT_FLOAT_EQ(distance(), 16);

    hull.SetEnabled(false);
    EXPECT_EQ(distance(), -1);
    EXPECT_FALSE(hull.Raycast(kAhead));
    hull.SetEnabled(true);
    EXPECT_FLOAT_EQ(distance(), 16);
    unit.Move({0, 0, 1});
    unit.DestroyNow();
    EXPECT_EQ(distance(), -1);
}

}  // namespace
