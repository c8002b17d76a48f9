#include "engine/effects/ParticleEmitter.h"

#include <gtest/gtest.h>

#include "engine/core/Time.h"
#include "engine/scene/Routine.h"
#include "tests/support/TestWorld.h"

namespace {

ParticleEmitter& AddEmitter(TestWorld& world, const std::string& fields, const std::string& bursts = "") {
    return *world
                .Load("<object name='Effect'><ParticleEmitter " + fields + "><bursts>" + bursts +
                      "</bursts></ParticleEmitter></object>")
                .Get<ParticleEmitter>();
}

TEST(ParticleEmitter, BearsAsManyAsItsRatesAndBurstsSay) {
    const struct {
        const char* fields;
        const char* bursts;
        int afterTwoSeconds;
    } cases[] = {
        {"rate='10.2' loop='true'", "", 20},
        {"rate='10.2'", "", 10},
        {"rate='10.2' loop='true' delay='1.5'", "", 5},
        {"rate='10.1' loop='true' headStart='3'", "", 50},
        {"rate='1e30' loop='true' maxParticles='12'", "", 12},
        {"duration='0.7' loop='true'", "<item count='3'/><item time='0.65' count='100'/>", 209},
        {"duration='0'", "<item count='7'/>", 7},
        {"rate='10' emitting='false'", "<item count='3'/>", 0},
        {"rate='10' playOnEnable='false'", "", 0},
    };
    for (const auto& c : cases) {
        TestWorld world;
        ParticleEmitter& emitter = AddEmitter(world, std::string("life='9' ") + c.fields, c.bursts);
        world.Step(120);
        EXPECT_EQ(emitter.ParticleCount(), c.afterTwoSeconds) << c.fields;
    }
}

TEST(ParticleEmitter, PlaysUntilItsLastParticleDiesAndLivesOnAfterStop) {
    TestWorld world;
    ParticleEmitter& emitter = AddEmitter(world, "duration='0.1' life='1'", "<item count='5'/>");
    world.Play(0.9f);
    EXPECT_TRUE(emitter.IsPlaying());
    world.Play(0.2f);
    EXPECT_FALSE(emitter.IsLive());

    for (int shot = 0; shot < 2; ++shot) emitter.Play(), world.Step();
    emitter.Stop();
    EXPECT_EQ(emitter.ParticleCount(), 10);
    EXPECT_FALSE(emitter.IsPlaying());
    EXPECT_TRUE(emitter.IsLive());
    emitter.Clear();
    EXPECT_FALSE(emitter.IsLive());
}

TEST(ParticleEmitter, IsSteppedByHandWithThoseBelowAndNeverTwice) {
    TestWorld world;
    ParticleEmitter& outer = *world
                                  .Load(R"(<object name="Outer"><ParticleEmitter playOnEnable="false"/>
        <object name="Inner"><ParticleEmitter playOnEnable="false" life="9"><bursts><item/></bursts></ParticleEmitter></object>
        </object>)")
                                  .Get<ParticleEmitter>();
    const ParticleEmitter& inner = world.Get<ParticleEmitter>("Inner");
    Time::SetScale(0);
    outer.Play();
    world.Step(5);
    EXPECT_EQ(inner.ParticleCount(), 0);
    outer.Advance(0.01f);
    ASSERT_EQ(inner.ParticleCount(), 10);

    Time::SetScale(1);
    outer.StartRoutine([](ParticleEmitter& emitter) -> Routine {
        for (;;) {
            co_await Wait::NextFrame();
            emitter.Advance(0.05f);
        }
    }(outer));
    world.Step(20);
    EXPECT_NEAR(inner.Particles()[0].age, 1, 1e-3f);
}

TEST(ParticleEmitter, HidingClearsItAndAPlayWhileHiddenWaits) {
    TestWorld world;
    ParticleEmitter& emitter = AddEmitter(world, "rate='60' loop='true' playOnEnable='false'");
    emitter.Emit(4);
    emitter.Object().SetActive(false);
    emitter.Play();
    EXPECT_FALSE(emitter.IsLive());
    emitter.Object().SetActive(true);
    world.Step(10);
    EXPECT_NEAR(emitter.ParticleCount(), 10, 1);
}

TEST(ParticleEmitter, LeavesAnEvenTrailInTheWorldAndCarriesItInLocalSpace) {
    TestWorld world;
    ParticleEmitter& emitter = AddEmitter(world, "space='World' ratePerMetre='1' speed='0' loop='true'");
    const auto seenAt = [&](int i) {
        return Math::TransformPoint(emitter.SpaceToWorld(), emitter.Particles()[i].position).x;
    };
    world.Step();
    emitter.Object().Move({4, 0, 0});
    world.Step();
    ASSERT_EQ(emitter.ParticleCount(), 4);
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(seenAt(i), i + 1, 1e-4f);

    emitter.SetSpace(ParticleEmitter::Space::Local);
    emitter.Object().Move({10, 0, 0});
    EXPECT_NEAR(seenAt(0), 11, 1e-4f);
}

}  // namespace
