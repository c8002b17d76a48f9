#include "engine/physics/RigidBody.h"

#include <gmock/gmock.h>

#include "engine/core/Time.h"
#include "engine/data/ClassRegistry.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Physics.h"
#include "tests/support/TestWorld.h"

namespace {

using testing::ElementsAre;

constexpr const char* kFloor = R"(<object name="Floor" position="0 -0.5 0"><BoxCollider size="200 1 200"/></object>)";

class TouchLog final : public Component {
public:
    static void Describe(Fields<TouchLog>& f) { f.Base<Component>(); }
    static TouchLog& On(SceneObject& object) {
        ClassRegistry::Add<TouchLog>();
        return object.Add<TouchLog>();
    }

    void OnTriggerEntered(Collider& other) override { heard.push_back("+" + other.Object().Name()); }
    void OnTriggerLeft(Collider& other) override { heard.push_back("-" + other.Object().Name()); }
    void OnContact(const Contact& contact) override {
        heard.push_back(contact.other.Object().Name());
        speed = contact.RelativeSpeed();
        normal = contact.normal;
        if (explodes) Object().DestroyNow();
    }

    std::vector<std::string> heard;
    float speed = 0;
    Vec3 normal;
    bool explodes = false;
};

TEST(RigidBody, LandsOnceSleepsAndFallsOnWhenTheFloorGoes) {
    TestWorld world;
    TouchLog& floor = TouchLog::On(world.Load(kFloor));
    SceneObject& crate = world.Load(R"(<object name="Crate" position="0 5 0"><RigidBody/>
                                         <object name="Lid" position="0 1 0"><BoxCollider/></object></object>)");
    TouchLog& log = TouchLog::On(crate);
    world.Play(5);
    EXPECT_NEAR(crate.Position().y, -0.5f, 0.02f);
    EXPECT_THAT(log.heard, ElementsAre("Floor"));
    EXPECT_THAT(floor.heard, ElementsAre("Lid"));
    EXPECT_NEAR(log.speed, 10.4f, 0.3f);
    EXPECT_GT(log.normal.y, 0.99f);
    EXPECT_LT(floor.normal.y, -0.99f);
    EXPECT_TRUE(crate.Get<RigidBody>()->IsAsleep());

    floor.Object().SetActive(false);
    world.Play(1);
    EXPECT_LT(crate.Position().y, -4);
}

TEST(RigidBody, AFastSmallOneBouncesOffAThinFloor) {
    for (const std::string shape : {R"(<SphereCollider radius="0.1"/>)", R"(<BoxCollider size="0.2"/>)"}) {
        for (const float height : {10.f, 10.3f, 10.7f}) {
            SCOPED_TRACE(shape + std::to_string(height));
            TestWorld world;
            Physics::SetFixedStep(1 / 30.f);
            world.Load(R"(<object name="Floor" rotation="90 0 0" scale="50"><MeshCollider mesh="Quad"/></object>)");
            SceneObject& casing =
                world.Load(R"(<object name="Casing"><RigidBody bounce="0.5"/>)" + shape + "</object>");
            casing.SetPosition({3, height, 1});
            casing.Get<RigidBody>()->SetVelocity({0, -40, 0});
            world.Play(0.6f);
            EXPECT_GT(casing.Position().y, 2);
        }
    }
}

TEST(RigidBody, AFlatOneThatSlidesOverALargeTriangleDoesNotSinkIntoIt) {
    for (int speed = 3; speed <= 8; ++speed) {
        for (float heading = 0; heading < 360; heading += 30) {
            TestWorld world;
            Physics::SetFixedStep(1 / 30.f);
            world.Load(R"(<object name="Floor" rotation="90 0 0" scale="50"><MeshCollider mesh="Quad"/></object>)");
            SceneObject& box = world.Load(R"(<object name="Box" position="0 0.1 0"><RigidBody maxSpin="0" friction="1"/>
                                               <BoxCollider center="0 0.3 0" size="1.2 0.6 1.2"/></object>)");
            box.Get<RigidBody>()->SetVelocity(Math::AngleAxis(heading, Math::kUp) * Vec3(0, speed, speed));
            world.Play(3);
            EXPECT_NEAR(box.Position().y, 0, 0.1f) << speed << " m/s, towards " << heading;
        }
    }
}

TEST(RigidBody, TakesPushesByItsMassOnlyWhileItIsFree) {
    TestWorld world;
    SceneObject& chunk = world.Load(R"(<object name="Chunk"><BoxCollider/>
                                         <RigidBody mass="4" drag="1" gravity="false" kinematic="true"/></object>)");
    RigidBody& body = *chunk.Get<RigidBody>();
    body.AddImpulse({100, 0, 0});
    world.Step(5);
    EXPECT_EQ(chunk.Position(), Vec3());

    body.SetKinematic(false);
    body.AddImpulse({0, 0, 8});
    EXPECT_EQ(body.Velocity(), Vec3(0, 0, 2));
    world.Step(60);
    EXPECT_NEAR(body.Velocity().z, 2 / std::exp(1.f), 0.01f);
    EXPECT_TRUE(Physics::Raycast({chunk.Position() + Vec3(0, 5, 0.4f), -Math::kUp}));

    // As a pool takes it back and hands it out again.
    chunk.SetActive(false);
    chunk.SetActive(true);
    chunk.SetPosition({30, 0, 0});
    world.Step(5);
    EXPECT_EQ(chunk.Position(), Vec3(30, 0, 0));
}

TEST(RigidBody, IsShownBetweenLongStepsAndStandsStillWithTime) {
    TestWorld world;
    Physics::SetFixedStep(1 / 20.f);
    SceneObject& shell =
        world.Load(R"(<object name="Shell"><RigidBody gravity="false" interpolated="true"/></object>)");
    shell.Get<RigidBody>()->SetVelocity({6, 0, 0});
    world.Step(6);
    for (int frame = 0; frame < 6; ++frame) {
        const float before = shell.Position().x;
        world.Step();
        EXPECT_NEAR(shell.Position().x - before, 0.1f, 1e-3f);
    }
    Time::SetScale(0);
    const Vec3 paused = shell.Position();
    world.Step(6);
    EXPECT_EQ(shell.Position(), paused);
}

TEST(RigidBody, MayBeDestroyedByItsOwnContact) {
    TestWorld world;
    world.Load(kFloor);
    const Ref<SceneObject> bomb =
        &world.Load(R"(<object name="Bomb" position="0 2 0"><RigidBody/><MeshCollider mesh="Sphere"/></object>)");
    TouchLog::On(*bomb).explodes = true;
    EXPECT_TRUE(world.PlayUntil([&] { return !bomb; }, 2));
    world.Step(2);
}

TEST(RigidBody, FallsThroughLayersThatItDoesNotCollideWith) {
    TestWorld world;
    for (int layer = 0; layer < Layers::kCount; ++layer) {
        SceneObject& floor = world.Load(kFloor);
        SceneObject& ball =
            world.Load(R"(<object name="Ball" position="0 1 0"><RigidBody/><SphereCollider/></object>)");
        ball.SetLayer(layer);
        world.Play(0.7f);
        EXPECT_EQ(ball.Position().y > 0, Layers::CollidingWith(layer).Has(0)) << Layers::Name(layer);
        floor.DestroyNow();
        ball.DestroyNow();
    }
}

TEST(RigidBody, SurvivesAbsurdValues) {
    TestWorld world;
    world.Load(kFloor);
    world.Load(
        R"(<object name="A" position="1e38 0 0" scale="1e38"><RigidBody mass="-1"/><BoxCollider size="1e38"/></object>
                  <object name="B" scale="0"><RigidBody mass="1e38" drag="-5"/><MeshCollider mesh="Cube"/><CapsuleCollider/></object>
                  <object name="C"><RigidBody maxSpin="-1" bounce="99"/><MeshCollider/><SphereCollider radius="-1"/></object>)");
    world.Get<RigidBody>("C").AddImpulse(Vec3(1e38f));
    world.Play(1);
    EXPECT_TRUE(std::isfinite(world.Find("C").Position().y));
    EXPECT_TRUE(Physics::Raycast({{50, 5, 0}, -Math::kUp}));
}

TEST(Trigger, HearsOfBodiesThatReallyEnterAndLeave) {
    TestWorld world;
    world.Load(kFloor);
    TouchLog& zone = TouchLog::On(world.Load(
        R"(<object name="Zone" layer="Ignore Raycast"><SphereCollider radius="10" trigger="true"/></object>)"));
    SceneObject& ear = world.Load(
        R"(<object name="Ear" layer="Hitbox - Weapon Select" position="9 9 0"><RigidBody kinematic="true"/><SphereCollider/></object>)");
    TouchLog& log = TouchLog::On(ear);
    world.Step(2);
    EXPECT_THAT(zone.heard, ElementsAre()) << "neither the floor, nor what is only inside its bounds";

    for (const float x : {2.f, 3.f, 30.f, 2.f}) {
        ear.SetPosition({x, 2, 0});
        world.Step(2);
    }
    ear.SetActive(false);
    world.Step();
    EXPECT_THAT(zone.heard, ElementsAre("+Ear", "-Ear", "+Ear", "-Ear"));
    EXPECT_THAT(log.heard, ElementsAre("+Zone", "-Zone", "+Zone"));
}

}  // namespace
