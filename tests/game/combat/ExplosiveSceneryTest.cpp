#include "game/combat/scenery/ExplosiveScenery.h"

#include <gtest/gtest.h>

#include "game/player/Player.h"
#include "tests/support/WalkerStage.h"

TEST(ExplosiveScenery, SetsOffTheNextAndHurtsEnemiesNearItButNotTheWalker) {
    WalkerStage stage;
    const auto drumsAt = [&](const std::string& position) -> ExplosiveScenery& {
        return *stage.world.Load("<template src='places/breakable/Drums' position='" + position + "'/>")
                    .Get<ExplosiveScenery>();
    };
    ExplosiveScenery& first = drumsAt("6 0 4");
    const ExplosiveScenery& second = drumsAt("6 0 11");
    const Dummy& besideSecond = stage.AddDummy({6, 0, 18}, 1000, Vec3(1));
    const Dummy& farOff = stage.AddDummy({6, 0, 40}, 1000, Vec3(1));
    stage.Step(2);

    first.Kill(AttackType::Large, AttackSource::Player);
    stage.Play(2);

    EXPECT_TRUE(second.IsDead());
    EXPECT_EQ(besideSecond.hits.size(), 1u);
    EXPECT_GT(besideSecond.DamageTaken(), 0);
    EXPECT_EQ(farOff.DamageTaken(), 0);
    EXPECT_EQ(stage.Walker().GetHP(), stage.Walker().GetInitialHP());
}
