/*
 * Records the requests that the haptics send, each with its frame, and compares whole lists. The
 * fixture hands a recorder to the one Haptics instance, tests start patterns or drumrolls on it,
 * and the test world moves the frames that time the beats.
 */
#include "game/presentation/input/Haptics.h"

#include <gtest/gtest.h>

#include "engine/core/Time.h"
#include "tests/support/TestWorld.h"

namespace {

using Request = HapticDevice::Request;

class HapticsTest : public testing::Test {
protected:
    using Beats = std::vector<std::pair<Request, int64_t>>;  // with the frame of each

    struct Recorder : HapticDevice {
        explicit Recorder(Beats& beats) : beats(beats) {}
        void Send(Request request) override { beats.emplace_back(request, Time::Frame() - start); }

        Beats& beats;
        int64_t start = Time::Frame();
    };

    HapticsTest() {
        m_world.Load(R"(<template src="input/DeviceInput"/>)");
        Haptics::Instance()->SetDevice(std::make_unique<Recorder>(m_felt));
    }

    // Declared before the world, so it is destroyed after it and can still take a request while
    // the world goes down.
    Beats m_felt;
    TestWorld m_world;
};

}  // namespace

TEST_F(HapticsTest, APatternKeepsItsRhythmWhileTheGameIsPaused) {
    Time::SetScale(0);
    Haptics::Instance()->TriggerImpactPattern_DotDotDash();
    m_world.Play(1);
    EXPECT_EQ(m_felt, (Beats{{Request::TriggerImpact_Light, 0},
                             {Request::TriggerImpact_Light, 8},
                             {Request::TriggerImpact_Heavy, 13}}));
}

TEST_F(HapticsTest, AForgottenDrumrollEndsAfterFiveSeconds) {
    Haptics::Instance()->StartDrumroll_LightFast();
    m_world.Play(7);
    ASSERT_EQ(m_felt.size(), 38u);
    // 38 beats lie 8 frames apart, the last on 296; the next, on 304, would pass five seconds at
    // 60 frames a second.
    EXPECT_EQ(m_felt.back().second, 37 * 8);
}

TEST_F(HapticsTest, PatternsAndDrumrollsStopEachOther) {
    Haptics& haptics = *Haptics::Instance();
    haptics.TriggerImpactPattern_DotDotDash();
    // Replaces the running pattern, whose beats due on frames 8 and 13 are therefore not in the
    // list.
    haptics.StartDrumroll_MediumMedium();
    m_world.Step(15);
    haptics.StartPattern({{Haptics::ImpactTypes::Heavy, 0.1f}});
    haptics.TriggerImpact(Haptics::ImpactTypes(3));
    m_world.Play(1);
    EXPECT_EQ(m_felt, (Beats{{Request::TriggerImpact_Light, 0},
                             {Request::TriggerImpact_Medium, 0},
                             {Request::TriggerImpact_Medium, 14},
                             {Request::TriggerImpact_Heavy, 15}}));
}
