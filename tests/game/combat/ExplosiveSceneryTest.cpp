#include "game/combat/scenery/ExplosiveScenery.h"

#include <gtest/gtest.h>

#include "game/combat/AttackInfo.h"
#include "game/player/Player.h"
#include "tests/support/MissionWorld.h"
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

TEST(ExplosiveScenery, TheProloguesPlatedTankRingsUnderTheGunAndStands) {
    MissionWorld mission;
    mission.Do("mission FD01 \n wait text Marshal \n wait 1");
    ASSERT_EQ(mission.Units("Fuel").size(), 1u);
    AttackableObject& tank = *mission.Units("Fuel")[0];
    AttackInfo hit(AttackType::Brennet, AttackSource::Player, 100);
    hit.SourceFaction = FactionType::Duskwarden;
    tank.OnAttacked(hit);
    mission.Do("step 1 \n expect sound Combat_Resist");
    EXPECT_EQ(tank.GetHP(), tank.GetInitialHP());
}
