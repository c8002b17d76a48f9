#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/audio/SoundSource.h"
#include "tests/support/TestWorld.h"

TEST(SampleScene, TheWalkerKeepsToItsCircuitOnFeetThatDoNotSlide) {
    TestWorld world;
    Scenes::Load("Sample");
    world.Play(3);
    const SceneObject &walker = world.Find("Walker"), &foot = world.Find("FootR");

    const SoundSource& step = world.Get<SoundSource>("FootR");
    ASSERT_TRUE(world.PlayUntil([&] { return step.IsPlaying() && step.ClipTime() < 0.05f; }));
    const Vec3 planted = foot.Position();
    world.Play(1);
    EXPECT_LT(glm::distance(foot.Position(), planted), 0.3f);  // the turn along the circuit drags it a little

    ASSERT_TRUE(world.PlayUntil([&] { return walker.Get<Animator>()->StateName() == "Idle"; }, 30));
    ASSERT_TRUE(world.PlayUntil([&] { return walker.Position().x > 25; }, 30));
    EXPECT_NEAR(glm::length(walker.Position()), 30, 3);
}
