#include <gtest/gtest.h>

#include "engine/effects/ParticleEmitter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/player/effects/GunBarrelHeatGlow.h"
#include "game/player/effects/GunBarrelRecoil.h"
#include "game/player/effects/MuzzleFlash.h"
#include "game/player/effects/ShellEjector.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/presentation/rendering/ZRPointLight.h"
#include "tests/support/TestWorld.h"

namespace {

class WeaponEffects : public testing::Test {
protected:
    TestWorld m_world;
};

TEST_F(WeaponEffects, AFlashIsAsBrightInEveryLifeAndHidesWhenItsSmokeHasGone) {
    SceneObject& object = m_world.Load(R"(
        <object name="Flash" active="false">
          <MuzzleFlash m_effectLength="0.2" MuzzleFlashLight="." MuzzleFlashParticles="."/>
          <ZRPointLight enabled="false"><LightData fIntensity="10"/></ZRPointLight>
          <ParticleEmitter playOnEnable="false" duration="0.01" life="1"><bursts><item count="1"/></bursts></ParticleEmitter>
        </object>)");
    auto& flash = *object.Get<MuzzleFlash>();
    const auto& light = *object.Get<ZRPointLight>();
    for (int life = 0; life < 2; ++life) {
        flash.Init();
        flash.Play();
        m_world.Step(6);
        EXPECT_NEAR(light.LightData.fIntensity, 1, 0.2f) << life;
        m_world.Play(0.4f);
        EXPECT_FALSE(light.IsEnabled());
        EXPECT_TRUE(object.IsActive());
        m_world.Play(0.7f);
        EXPECT_FALSE(object.IsActive());
    }
}

TEST_F(WeaponEffects, AContinuousFlashBurnsUntilItIsStopped) {
    SceneObject& object =
        m_world.Load(R"(<object active="false"><ContinuousMuzzleFlash m_effectLength="0.2"/></object>)");
    object.Get<MuzzleFlash>()->Play();
    m_world.Play(2);
    EXPECT_TRUE(object.IsActive());
    object.Get<MuzzleFlash>()->Stop();
    EXPECT_FALSE(object.IsActive());
}

TEST_F(WeaponEffects, CasingsLeaveOneAfterTheOtherToTheRightAndGoBack) {
    ZRPoolManager::Init();
    auto& ejector =
        *m_world.Load(R"(<object><ShellEjector m_shellTemplate="@Player/Effects/Casing" m_speed="10"/></object>)")
             .Get<ShellEjector>();
    ejector.Trigger();
    ejector.Trigger();
    m_world.Play(0.3f);
    SceneObject& first = m_world.Find("Casing [Inst #0]");
    const auto inTheAir = [&] { return first.Root().GetAllBelow<ShellEjectorShell>().size(); };
    EXPECT_EQ(inTheAir(), 1u);
    EXPECT_GT(first.Position().x, 0.5f);
    m_world.Play(0.2f);
    EXPECT_EQ(inTheAir(), 2u);
    m_world.Play(4);
    EXPECT_EQ(inTheAir(), 0u);
}

TEST_F(WeaponEffects, OnlyAFastDeviceStreamsCasings) {
    SceneObject& object = m_world.Load(R"(<template src="Player/Effects/Casings"/>)");
    for (const auto level : {EPerformanceLevel::Medium, EPerformanceLevel::High}) {
        PerformanceManager::SetPerformanceLevel(level);
        object.Get<ShellEjector>()->SetContinuousEjection(true);
        m_world.Play(0.3f);
        EXPECT_EQ(object.Get<ParticleEmitter>()->ParticleCount() > 0, level == EPerformanceLevel::High);
    }
}

TEST_F(WeaponEffects, HeatIsCappedAndTakesItsTimeToFade) {
    SceneObject& object = m_world.Load(R"(<template src="Player/Effects/HeatGlow"/>)");
    const auto& glow = *object.Get<MeshRenderer>();
    for (int shot = 0; shot < 5; ++shot) {
        object.Get<GunBarrelHeatGlow>()->Trigger();
        m_world.Play(0.2f);
    }
    m_world.Play(3.8f);
    EXPECT_NEAR(glow.color.a, 0.5f, 0.03f);
    m_world.Play(2.2f);
    EXPECT_FALSE(glow.IsEnabled());
}

TEST_F(WeaponEffects, ABarrelTriggeredOnItsWayBackTurnsRoundWithoutAJump) {
    SceneObject& barrel =
        m_world.Load(R"(<object><GunBarrelRecoil m_barrel="." m_distance="-1" m_duration="1"/></object>)");
    auto& recoil = *barrel.Get<GunBarrelRecoil>();
    recoil.Trigger();
    m_world.Step(15);
    recoil.Trigger();
    m_world.Step(30);
    EXPECT_NEAR(barrel.LocalPosition().z, -0.707f, 0.01f);
    recoil.Trigger();
    m_world.Step(15);
    EXPECT_NEAR(barrel.LocalPosition().z, -1, 0.01f);
    m_world.Play(1);
    EXPECT_NEAR(barrel.LocalPosition().z, 0, 1e-5f);
}

}  // namespace
