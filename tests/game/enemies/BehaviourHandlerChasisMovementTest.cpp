#include <gtest/gtest.h>

#include "game/enemies/BehaviourHandlerWaypointSlideMovement.h"
#include "tests/support/TestWorld.h"

TEST(BehaviourHandlerChasisMovement, ItPitchesWithTheSpeedAndRollsWithTheSlideUpToItsLimit) {
    TestWorld world;
    SceneObject& buggy = world.Load(R"(<object>
        <BehaviourHandlerWaypointSlideMovement enabled="false"/>
        <BehaviourHandlerChasisMovement m_chasisTransform="Chassis" m_movementBehaviour="." m_ChasisPitchMovementFactor="10" m_RollWobble="false"/>
        <object name="Chassis" position="0 1 0"/></object>)");
    auto& movement = *buggy.Get<BehaviourHandlerWaypointSlideMovement>();
    struct Row {
        float speed, slide, pitch, roll;
    };
    for (const Row row :
         {Row{0.7f, 0, 0, 0}, Row{1, 2, -3, -4}, Row{0, 30, 7, 0}, Row{1, 30, -3, -8}, Row{0, NAN, -3, -8}}) {
        movement.SetCurrentSpeedMultiplier(row.speed);
        movement.m_slidingAmount = row.slide;
        movement.m_invDiffVelAndSteerVecDir = 1;
        world.Play(2);
        EXPECT_LT(Math::Angle(buggy.Child(0).LocalRotation(), Math::FromEuler({row.pitch, 0, row.roll})), 0.1f)
            << row.speed << " " << row.slide;
        EXPECT_NEAR(buggy.Child(0).LocalPosition().y, 1, 0.06);
    }
}
