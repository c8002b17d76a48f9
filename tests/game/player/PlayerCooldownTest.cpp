/*
 * Checks a charge counter that refills over time, by feeding it small time steps and reading its
 * count, its timer and its announcements.
 */
#include "game/player/PlayerCooldown.h"

#include <gtest/gtest.h>

namespace {

void Recharge(PlayerCooldown& cooldown, float seconds, float dt = 0.01f) {
    for (float time = 0; time < seconds; time += dt) cooldown.Process(dt, true, false);
}

TEST(PlayerCooldown, ChargesComeBackOneStepAtATimeAndTheLastIsAnnouncedOnce) {
    PlayerCooldown cooldown;
    int announced = 0;
    cooldown.Init(3, 2);
    cooldown.Callback = [&] { ++announced; };
    Recharge(cooldown, 5);
    cooldown.ConsumeCharges(7);
    EXPECT_EQ(cooldown.GetNumCharges(), 0);

    // Time passed with the first flag false must not count. The 3 s after it bring one charge at 2
    // s and leave the timer halfway to the next.
    cooldown.Process(100, false, false);
    Recharge(cooldown, 3);
    EXPECT_EQ(cooldown.GetNumCharges(), 1);
    EXPECT_NEAR(cooldown.GetTimerValue(), 0.5f, 0.02f);
    EXPECT_EQ(announced, 0);
    Recharge(cooldown, 10);
    EXPECT_EQ(cooldown.GetNumCharges(), 3);
    EXPECT_EQ(announced, 1);
}

TEST(PlayerCooldown, ShortStepsComeBackAlikeAtEveryFrameRate) {
    for (const float rate : {30.f, 60.f, 144.f}) {
        PlayerCooldown cooldown;
        // 2 s / 0.04 s = 50 charges. If the time left over were dropped at each charge, 30 fps
        // would need two frames apiece and reach only 30.
        cooldown.Init(100, 0.04f);
        cooldown.ConsumeCharges(100);
        Recharge(cooldown, 2, 1 / rate);
        EXPECT_NEAR(cooldown.GetNumCharges(), 50, 1) << rate;
    }
}

TEST(PlayerCooldown, NeitherALargeIncrementNorAReloadTimeOfNothingOverfillsIt) {
    PlayerCooldown cooldown;
    // Two increments of 3 would make 6; the count has to stop at 4.
    cooldown.Init(4, 0, 3);
    cooldown.ConsumeCharges(4);
    Recharge(cooldown, 0.05f);
    EXPECT_EQ(cooldown.GetNumCharges(), 4);
}

}  // namespace
