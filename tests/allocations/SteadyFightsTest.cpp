#include "tests/support/SteadyFights.h"

#include <gtest/gtest.h>

#include "tests/benchmarks/Allocations.h"

// A program of its own, because it replaces `new`: the other tests keep the sanitizer's checks of it.
// To see who allocates, break on `operator new` once the fight is in full swing.

namespace steady_fights_test {
namespace {

template <class Fight>
long AllocationsInFullSwing(Fight&& fight, int frameRate) {
    constexpr int kSecondsCounted = 10;
    const auto play = [&](int seconds) {
        return Allocations::During([&] {
            for (int frames = seconds * frameRate; frames > 0; --frames) fight.Step();
        });
    };
    EXPECT_GT(Allocations::Count(), 0) << "nothing is being counted";
    play(kSecondsToFullSwing);
    return play(kSecondsCounted);
}

TEST(NothingIsAllocated, ByShotsAndHits) { EXPECT_EQ(AllocationsInFullSwing(Battlefield(60), 60), 0); }
TEST(NothingIsAllocated, ByMarchingSoldiers) { EXPECT_EQ(AllocationsInFullSwing(MarchingHost(), 30), 0); }
TEST(NothingIsAllocated, ByAWholeFight) { EXPECT_EQ(AllocationsInFullSwing(WholeFight(), 30), 0); }

TEST(NothingIsAllocated, ByABusyHUD) {
    HUDInAFight hud(true);
    for (int round = 0; round < 5; ++round) {
        hud.Refill();
        const long count = Allocations::During([&] { hud.mission.Step(HUDInAFight::kFramesOfANumber); });
        EXPECT_TRUE(round == 0 || count == 0) << count << " in round " << round;
    }
}

}  // namespace
}  // namespace steady_fights_test
