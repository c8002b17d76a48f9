#include <gtest/gtest.h>

#include <functional>

#include "engine/effects/ParticleEmitter.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "game/combat/ArmorDef.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/PlayerStats.h"
#include "game/items/look/WargearItem.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/player/weapons/PlayerCannon.h"
#include "game/player/weapons/PlayerCarapaceWeapon.h"
#include "game/player/weapons/PlayerGun.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/services/analytics/Analytics.h"
#include "tests/support/WalkerStage.h"

namespace {

constexpr Vec2 kSky{640, 700};

class WeaponsTest : public testing::Test, protected WalkerStage {
protected:
    static PlayerWeaponControl& Control() { return Player::WeaponController(); }
    static Vec2 AimOnScreen() { return Vec2(Camera::Main()->WorldToScreen(Control().AimingTarget())); }
    static float DamageScale() { return GameData::GetInstance().GetPlayerData().GetStats().m_fBaseDamageScale; }
    PlayerGun& Gun() { return *Walker().GetGun(); }
    int Shells() { return Walker().GetPrimaryWeaponCooldown()->GetNumCharges(); }
    int Rockets() { return Walker().GetSpecialWeaponCooldown()->GetNumCharges(); }

    static void LetGo() {
        for (const MouseButton button : {MouseButton::Left, MouseButton::Right}) InputFeed::Set(button, false);
        for (const int finger : {0, 1}) InputFeed::LiftFinger(finger);
    }

    Dummy& AddDummy(float x, AttackableLockType kind, float hitPoints = 1) {
        Dummy& dummy = WalkerStage::AddDummy({x, 0, 60}, hitPoints, Vec3(3));
        dummy.kind = kind;
        return dummy;
    }
    using WalkerStage::AddDummy;

    std::vector<float> LockedAt() {
        std::vector<float> places;
        for (const auto& lock : Walker().m_CarapaceWeapon->GetLockedTargets()) places.push_back(lock.GetPosition().x);
        return places;
    }
};

TEST_F(WeaponsTest, AMouseHitsWhatIsUnderItAndAFingerWhatIsAboveItZoomedOrNot) {
    const Vec2 point{900, 330};
    Press(point);
    for (const bool cannon : {false, true}) {
        InputFeed::Set(MouseButton::Right, cannon);
        Play(2);
        EXPECT_NEAR(CameraManager::GetInstance()->GetCurrentZoom(), cannon ? 1.8f : 1.25f, 0.05f);
        EXPECT_LT(glm::distance(AimOnScreen(), point), cannon ? 2 : 8);  // the gun shakes the camera
    }
    LetGo();
    Play(2);

    InputFeed::SetFinger(0, point);
    Step();
    EXPECT_LT(glm::distance(AimOnScreen(), point), 10);
    Play(1);
    EXPECT_LT(glm::distance(AimOnScreen(), point + Vec2(0, 0.084f * 720)), 8);
}

TEST_F(WeaponsTest, TheGunSlowsOverheatsAndStaysSilentUntilItHasCooled) {
    Arm(ItemSubType::Brennet,
        {.m_fWeaponDamage = 10, .m_fWeaponCapacity = 41, .m_fAttackRate = 100, .m_fReloadRate = 100});
    const Dummy& dummy = AddDummy({0, 0, 40});
    Press(ScreenPointOf(dummy));
    Play(0.05f);
    EXPECT_TRUE(dummy.hits.empty());
    Play(3);
    EXPECT_EQ(dummy.hits.size(), 30u);
    EXPECT_TRUE(Hears("BrennetLoop"));
    Play(1);
    EXPECT_EQ(dummy.hits.size(), 37u);
    Play(1);
    EXPECT_TRUE(Gun().IsOverheated() && Hears("Overheat"));
    EXPECT_EQ(game.GetOutOfAmmoCount(), 1);

    Play(3.8f);
    EXPECT_EQ(dummy.hits.size(), 40u);
    Play(0.35f);
    EXPECT_TRUE(Hears("SecondaryReady"));
    EXPECT_TRUE(Gun().IsFiring());
    EXPECT_EQ(game.GetOutOfAmmoCount(), 1);
}

TEST_F(WeaponsTest, EvenTheShortestClickFiresOneRound) {
    Arm(ItemSubType::Brennet,
        {.m_fWeaponDamage = 1, .m_fWeaponCapacity = 40, .m_fAttackRate = 50, .m_fReloadRate = 100});
    const Dummy& dummy = AddDummy({0, 0, 40});
    for (size_t clicks = 1; clicks <= 3; ++clicks) {
        Press(ScreenPointOf(dummy));
        Step();
        Release();
        Play(0.2f);
        EXPECT_EQ(dummy.hits.size(), clicks);
    }
}

TEST_F(WeaponsTest, AClickOfTheBeamIsWorthItsRound) {
    Arm(ItemSubType::Rovededu);
    const Dummy& dummy = AddDummy({0, 0, 40});
    FireGun(dummy, 0.02f);
    Play(1);
    const float click = dummy.DamageTaken();
    FireGun(dummy, 2);  // six rounds
    EXPECT_NEAR(dummy.DamageTaken() - click, 6 * click, click);
}

TEST_F(WeaponsTest, TheGlareOfRapidFireIsSteady) {
    using enum ItemSubType;
    const Dummy& dummy = AddDummy({0, 0, 40});
    for (const ItemSubType weapon : {Brennet, Scorva, GatlingCannon}) {
        SCOPED_TRACE(EnumName(weapon));
        Arm(weapon);
        const bool cannon = weapon == GatlingCannon;
        const SceneObject& model = cannon ? Walker().m_PrimaryCannon->Object() : Gun().Object();
        const auto& glare = *model.FindDescendant("MuzzleGlare")->Get<ParticleEmitter>();
        cannon ? FireCannon(dummy) : Press(ScreenPointOf(dummy));
        Play(0.5f);
        std::vector<float> glow;
        for (int frame = 0; frame < 24; ++frame, Step()) {
            glow.push_back(0);
            for (const Particle& particle : glare.Particles()) glow.back() += glare.ColorOf(particle).a;
        }
        EXPECT_GT(std::ranges::min(glow), std::ranges::max(glow) * 0.7f);
        LetGo();
    }
}

TEST_F(WeaponsTest, AfterManyShortBurstsTheGaugeStillTellsWhatIsLeftInTheGun) {
    constexpr int kCapacity = 70;
    const Dummy& dummy = AddDummy({0, 0, 40});
    for (const float millisecondsToReloadOne : {150.f, 55.f}) {
        Arm(ItemSubType::Brennet, {.m_fWeaponDamage = 1,
                                   .m_fWeaponCapacity = kCapacity,
                                   .m_fAttackRate = 40,
                                   .m_fReloadRate = millisecondsToReloadOne});
        for (int burst = 0; burst < 12 && !Gun().IsOverheated(); ++burst) {
            Press(ScreenPointOf(dummy));
            Play(0.3f);
            Release();
            Play(0.28f);
            EXPECT_NEAR(Gun().GetCooldown().GetNumCharges(), Gun().GetAmmoPercentage() * kCapacity, 1.5f) << burst;
        }
    }
}

TEST_F(WeaponsTest, AGunThatWarmsUpGoesOnWithItsLoopAsSoonAsItHas) {
    world.AddFile("templates/Wargear/WargearItems/WT1/WT1_Scorva.template",
                  R"(<template src="Wargear/WargearItems/WT1/WT1_Brennet" name="WT1_Scorva">
                         <change path="Brennet"><PlayerGun WarmUpSound="weapons/GatlingAim"/></change>
                     </template>)");
    Arm(ItemSubType::Scorva,
        {.m_fWeaponDamage = 1, .m_fWeaponCapacity = 99, .m_fAttackRate = 83.3f, .m_fReloadRate = 100});
    Press(ScreenPointOf(AddDummy({0, 0, 40})));
    Play(0.4f);
    EXPECT_TRUE(Hears("GatlingAim") && !Hears("BrennetLoop"));
    Play(0.3f);
    EXPECT_TRUE(Hears("BrennetLoop") && !Hears("GatlingAim"));
}

TEST_F(WeaponsTest, APauseSilencesTheGunAndWhatTheFingerDidMeanwhileCounts) {
    Arm(ItemSubType::Brennet,
        {.m_fWeaponDamage = 1, .m_fWeaponCapacity = 999, .m_fAttackRate = 5, .m_fReloadRate = 10});
    const Dummy& dummy = AddDummy({0, 0, 40});
    Press(ScreenPointOf(dummy));
    for (const bool lifted : {false, true}) {
        Play(1);
        SetPaused(true);
        Gun().OnEnterPause();
        const size_t hits = dummy.hits.size();
        if (lifted) Release();
        Play(1);
        EXPECT_EQ(dummy.hits.size(), hits);
        EXPECT_FALSE(Hears("BrennetLoop"));
        SetPaused(false);
        Step(2);
        EXPECT_EQ(Hears("BrennetLoop"), !lifted);
        EXPECT_EQ(Gun().IsFiring(), !lifted);
    }
}

TEST_F(WeaponsTest, WhoeverLetsGoDuringAPauseCancelsTheAimAndWhoeverHoldsOnGoesOn) {
    Arm(ItemSubType::RocketLauncher, {.m_fWeaponDamage = 100, .m_fWeaponCapacity = 6, .m_fReloadRate = 60000});
    AddDummy(10, AttackableLockType::LargeUnit, 1e6f);
    const std::function<void()> aims[] = {
        [] { InputFeed::Set(MouseButton::Right, true); },
        [] {
            InputFeed::SetFinger(0, {600, 300}), InputFeed::SetFinger(1, {700, 300});
        },
        [this] { BeginLocking(kSky); },
    };
    for (const auto& aim : aims) {
        for (const bool letsGo : {true, false}) {
            SCOPED_TRACE(testing::Message() << &aim - aims << letsGo);
            aim();
            Play(0.7f);
            const WeaponControlState state = Control().State();
            EXPECT_NE(state, WeaponControlState::Idle);
            SetPaused(true);
            Play(0.2f);
            if (letsGo) LetGo();
            Play(0.2f);
            SetPaused(false);
            Play(1);
            EXPECT_EQ(Control().State(), letsGo ? WeaponControlState::Idle : state);
            EXPECT_EQ(Shells(), 3);
            EXPECT_EQ(Rockets(), 6);
            Control().ForceStopShooting();
            LetGo();
            Play(1);
        }
    }
}

TEST_F(WeaponsTest, TheBeamIsOneObjectThatLastsAsLongAsThePress) {
    Arm(ItemSubType::Rovededu,
        {.m_fWeaponDamage = 50, .m_fWeaponCapacity = 20, .m_fAttackRate = 250, .m_fReloadRate = 300});
    const Dummy& dummy = AddDummy({0, 0, 40});
    FireGun(dummy, 2.1f);
    Play(1);
    EXPECT_NEAR(dummy.DamageTaken() / DamageScale(), 400, 30);
    EXPECT_FALSE(world.Find("GravityBeam [Inst #0]").IsActiveInHierarchy());
    EXPECT_ANY_THROW(world.Find("GravityBeam [Inst #1]"));
}

TEST_F(WeaponsTest, WithoutALoadedShoulderWeaponADoubleTapFiresTheGun) {
    Dummy& dummy = AddDummy({0, 0, 40}, 1e6f);
    BeginLocking(ScreenPointOf(dummy));
    Play(1);
    EXPECT_GT(dummy.hits.size(), 8u);
    Release();

    Arm(ItemSubType::RocketLauncher, {.m_fWeaponDamage = 100, .m_fWeaponCapacity = 1, .m_fReloadRate = 60000});
    BeginLocking(ScreenPointOf(dummy));
    Release();
    ASSERT_TRUE(PlayUntil([&] { return Rockets() == 0; }, 2));
    Play(2);
    dummy.hits.clear();
    BeginLocking(ScreenPointOf(dummy));
    Play(1);
    EXPECT_GT(dummy.hits.size(), 8u);
}

TEST_F(WeaponsTest, ASecondFingerAimsBetweenTheTwoAndLiftingOneFiresAndBringsBackTheGun) {
    InputFeed::SetFinger(0, {500, 300});
    Step(3);
    InputFeed::SetFinger(1, {700, 300});
    Play(1);
    EXPECT_FALSE(Gun().IsFiring());
    EXPECT_NEAR(AimOnScreen().x, 600, 3);
    EXPECT_EQ(Shells(), 3);
    InputFeed::LiftFinger(0);
    Step(2);
    EXPECT_EQ(Shells(), 2);
    Play(0.2f);
    EXPECT_TRUE(Gun().IsFiring());
}

TEST_F(WeaponsTest, NeitherALateSecondFingerNorTheClickThatFiresTheShellSetsOffTheGun) {
    const auto gunFires = [this, full = Gun().GetAmmo()] { return Gun().GetAmmo() < full; };
    InputFeed::SetFinger(0, {500, 300});
    InputFeed::SetFinger(1, {700, 300});
    Play(1);
    InputFeed::LiftFinger(0);
    Play(0.15f);
    InputFeed::LiftFinger(1);
    EXPECT_FALSE(PlayUntil(gunFires, 0.3f));
    EXPECT_EQ(Shells(), 2);

    InputFeed::Set(MouseButton::Right, true);
    Play(1);
    Press({600, 300});
    Play(0.1f);
    Release();
    EXPECT_FALSE(PlayUntil(gunFires, 0.3f));
    EXPECT_EQ(Shells(), 1);
}

TEST_F(WeaponsTest, AShellHitsWhatDrivesPastTheMuzzle) {
    Dummy& lorry = AddDummy({6, 0, 16}, 100, Vec3(3));
    FireCannon(lorry);
    lorry.Object().SetPosition({60, 0, 16});
    Step(10);
    EXPECT_EQ(lorry.hits.size(), 1u);
}

TEST_F(WeaponsTest, BesideAFiringGunTheRightButtonFiresTheCannonOnceAndTheGunGoesOn) {
    int shells = 3;
    for (const float gunSeconds : {0.2f, 1.f}) {  // before and after the press counts as held
        Press({600, 300});
        Play(gunSeconds);
        InputFeed::Set(MouseButton::Right, true);
        Play(0.5f);
        EXPECT_EQ(Control().State(), WeaponControlState::CannonShooting);
        EXPECT_EQ(Shells(), shells);
        InputFeed::Set(MouseButton::Right, false);
        Play(0.5f);
        EXPECT_EQ(Shells(), --shells);
        EXPECT_TRUE(Gun().IsFiring());
        Release();
        Play(0.7f);
        EXPECT_EQ(Control().State(), WeaponControlState::Idle);
        EXPECT_EQ(Shells(), shells);
    }
}

TEST_F(WeaponsTest, WhoAimsTheCannonAndClicksLeftFiresOneShellAtOnce) {
    Arm(ItemSubType::BattleCannon, {.m_fWeaponDamage = 1, .m_fWeaponCapacity = 3, .m_fReloadRate = 60000});
    SetPaused(true);  // which changes nobody's place in a frame
    Step(2);
    SetPaused(false);
    Step(2);
    InputFeed::Set(MouseButton::Right, true);
    Play(0.5f);
    for (int click = 0; click < 2; ++click) {
        Press({600, 300});
        EXPECT_EQ(Shells(), 2);
        Release();
        Play(0.7f);
        EXPECT_EQ(Shells(), 2);
    }
    InputFeed::Set(MouseButton::Right, false);
    Play(0.5f);
    EXPECT_EQ(Shells(), 2);
}

TEST_F(WeaponsTest, WhoAimsAnEmptyCannonMayFireTheGunUntilItIsLoaded) {
    Arm(ItemSubType::BattleCannon, {.m_fWeaponDamage = 1, .m_fWeaponCapacity = 1, .m_fReloadRate = 5000});
    FireCannon(AddDummy({15, 0, 50}));
    InputFeed::Set(MouseButton::Right, true);
    Play(0.5f);
    for (int burst = 0; burst < 2; ++burst) {
        Press({600, 300});
        Play(0.5f);
        EXPECT_TRUE(Gun().IsFiring());
        Release();
        Play(0.3f);
    }
    Press({600, 300});
    for (int shell = 0; shell < 2; ++shell) {
        Play(5.5f);
        EXPECT_EQ(Control().State(), WeaponControlState::CannonShooting);
        InputFeed::Set(MouseButton::Right, false);
        Play(0.5f);
        EXPECT_EQ(Shells(), 0);
        InputFeed::Set(MouseButton::Right, true);
        Play(0.5f);
        EXPECT_TRUE(Gun().IsFiring()) << "whichever button goes down first";
    }
}

TEST_F(WeaponsTest, WithoutTheGunEitherFingerCarriesTheCannonsAimOn) {
    GameFeatures::GetInstance().SetWeaponAvailability(SelectedWeaponType::Default, false);
    for (const int lifted : {0, 1}) {
        InputFeed::SetFinger(0, {500, 300});
        Step(3);
        InputFeed::SetFinger(1, {700, 300});
        Play(1);
        InputFeed::LiftFinger(lifted);
        Play(0.5f);
        EXPECT_NEAR(AimOnScreen().x, 600, 3);
        InputFeed::LiftFinger(1 - lifted);
        Play(1);
        EXPECT_EQ(Shells(), 2 - lifted);
    }
}

TEST_F(WeaponsTest, EveryCannonHitsWhereTheRightButtonPointsUntilItIsEmpty) {
    using enum ItemSubType;
    const Dummy &dummy = AddDummy({15, 0, 50}), &bystander = AddDummy({-20, 0, 50});
    for (const ItemSubType cannon : {BattleCannon, ThermalCannon, GatlingCannon, LightningCannon}) {
        SCOPED_TRACE(EnumName(cannon));
        Arm(cannon, {.m_fWeaponDamage = 100, .m_fWeaponCapacity = 1, .m_fAttackRate = 50, .m_fReloadRate = 9000});
        for (const bool loaded : {true, false}) {
            const float before = dummy.DamageTaken();
            const int empties = game.GetOutOfAmmoCount();
            const int reported = Analytics::GetStatsTracker().GetCannonUses();
            FireCannon(dummy);
            Play(2);
            EXPECT_EQ(dummy.DamageTaken() > before, loaded);
            EXPECT_EQ(game.GetOutOfAmmoCount() - empties, loaded ? 0 : 1);
            EXPECT_EQ(Analytics::GetStatsTracker().GetCannonUses() - reported, loaded ? 1 : 0);
            EXPECT_FALSE(Hears("Loop"));
        }
        EXPECT_FALSE(Gun().IsRecharging());
    }
    EXPECT_EQ(bystander.DamageTaken(), 0);
}

TEST_F(WeaponsTest, ABurstIsWorthItsBulletsAndASalvoHasSixPulses) {
    Dummy& wall = AddDummy({0, 0, 40}, 1e6f, {20, 14, 2});
    Arm(ItemSubType::GatlingCannon,
        {.m_fWeaponDamage = 10, .m_fWeaponCapacity = 2, .m_fAttackRate = 40, .m_fReloadRate = 500});
    FireCannon(wall);
    Play(0.9f);
    EXPECT_EQ(Shells(), 1);  // nothing comes back during the burst
    Play(1);
    EXPECT_EQ(wall.hits.size(), 60u);
    EXPECT_NEAR(wall.DamageTaken() / DamageScale(), 250, 20);

    wall.hits.clear();
    Walker().GetPrimaryWeaponCooldown()->ConsumeCharge();
    FireCannon(wall);
    FireCannon(wall);  // empty, while the last burst is still under way
    Play(1.5f);
    EXPECT_EQ(wall.hits.size(), 60u);

    wall.hits.clear();
    Arm(ItemSubType::LightningCannon);
    FireCannon(wall);
    Play(2);
    EXPECT_EQ(wall.hits.size(), 6u);
}

TEST_F(WeaponsTest, AnAimThatIsForbiddenHalfWayFiresNothingAndFallsSilent) {
    Arm(ItemSubType::GatlingCannon);
    Control().ForceStopShooting();
    InputFeed::Set(MouseButton::Right, true);
    for (const bool byLesson : {true, false}) {
        Play(1);
        EXPECT_TRUE(Hears("GatlingAimLoop"));
        if (byLesson)
            GameFeatures::GetInstance().SetWeaponAvailability(SelectedWeaponType::PrimaryCannon, false);
        else
            Walker().m_bEnableShooting = false;
        Play(1);
        EXPECT_EQ(Shells(), 3);
        EXPECT_FALSE(Hears("GatlingAimLoop"));
        EXPECT_NEAR(CameraManager::GetInstance()->GetCurrentZoom(), 1, 0.05f);
        GameFeatures::GetInstance().SetWeaponAvailability(SelectedWeaponType::PrimaryCannon, true);
    }
}

TEST_F(WeaponsTest, AWeaponTakenAwayInMidUseWaitsForTheFingerToLift) {
    InputFeed::SetFinger(0, {600, 300});
    Play(1);
    GameFeatures::GetInstance().SetWeaponAvailability(SelectedWeaponType::Default, false);
    InputFeed::SetFinger(1, {700, 300});
    Step(3);
    EXPECT_EQ(Control().State(), WeaponControlState::Idle);
    InputFeed::CancelAll();
    Step(3);
    FireCannon(AddDummy({0, 0, 40}));
    EXPECT_EQ(Shells(), 2);
}

TEST_F(WeaponsTest, AMissionLeftWithTheCannonAimedDoesNotReachIntoTheNext) {
    InputFeed::Set(MouseButton::Right, true);
    Play(1);
    SetPaused(true);
    InputFeed::Set(MouseButton::Right, false);
    SpawnWalker();
    SetPaused(false);
    EXPECT_EQ(Control().State(), WeaponControlState::Idle);
    FireGun(AddDummy({0, 0, 40}), 0.2f);
    Play(1);
    EXPECT_EQ(Shells(), 3);
}

TEST_F(WeaponsTest, NeitherItemsWithoutStatisticsNorEmptySlotsDoHarm) {
    using enum ItemSubType;
    const Dummy& dummy = AddDummy({0, 0, 40});
    const auto tryEverything = [&] {
        FireGun(dummy, 0.6f);
        FireCannon(dummy);
        BeginLocking(ScreenPointOf(dummy));
        Release();
        Play(1.2f);
        EXPECT_EQ(Control().State(), WeaponControlState::Idle);
    };
    for (const ItemSubType weapon : {Brennet, GatlingCannon, AutoCannon, Shield}) Arm(weapon, ItemStats());
    tryEverything();
    for (const ItemSlot slot :
         {ItemSlot::Weapon_Gun, ItemSlot::Weapon_Cannon, ItemSlot::Weapon_Carapace, ItemSlot::Weapon_Melee})
        Disarm(slot);
    tryEverything();
    EXPECT_FALSE(Control().TrySelectWeapon(SelectedWeaponType::PrimaryCannon));
    EXPECT_EQ(dummy.DamageTaken(), 0);
}

TEST_F(WeaponsTest, LocksGoToTheUnitPointedAtAndThenSweepToAndFroByKind) {
    using enum AttackableLockType;
    Arm(ItemSubType::RocketLauncher, {.m_fWeaponDamage = 100, .m_fWeaponCapacity = 6, .m_fReloadRate = 4000});
    const Dummy& pointedAt = AddDummy(30, Flying, 100);  // the gun hits it first
    for (const float x : {-10.f, 10.f}) AddDummy(x, LargeUnit), AddDummy(2 * x, GroundTroop);
    AddDummy(-30, Flying), AddDummy(-35, Flying), AddDummy(0, Default);
    AddDummy(500, LargeUnit);
    AddDummy(5, LargeUnit).EnableDamage(false);
    BeginLocking(ScreenPointOf(pointedAt));
    EXPECT_EQ(LockedAt(), (std::vector<float>{30, 10, -10, -20, 20, -30}));
}

TEST_F(WeaponsTest, ATargetGetsTheLocksThatItNeedsUpToHalfOfAll) {
    Arm(ItemSubType::MissileLauncher, {.m_fWeaponDamage = 100, .m_fWeaponCapacity = 9, .m_fReloadRate = 4000});
    AddDummy(10, AttackableLockType::LargeUnit, 1e6f);
    AddDummy(-10, AttackableLockType::LargeUnit, 250);
    AddDummy(0, AttackableLockType::LargeUnit, 1e6f).Armor = std::make_shared<ArmorDef>();  // immune to everything
    BeginLocking(kSky);
    EXPECT_EQ(LockedAt(), (std::vector<float>{10, 10, 10, 10, 10, 0, -10, -10, -10}));
}

TEST_F(WeaponsTest, AnAutocannonWithNothingToShowStillHitsThroughCover) {
    SceneObject& weapon = world.Load(R"(<object><PlayerAutoCannon m_attackDef="attacks/AutoCannon"/></object>
                                        <object position="0 0 30"><BoxCollider size="90 60 1"/></object>)");
    weapon.Get<PlayerCarapaceWeapon>()->OnAttach({&Walker().Object(), KnightInstance::Player});
    const Dummy& hidden = AddDummy(0, AttackableLockType::Flying);
    BeginLocking(kSky);
    Release();
    Play(2);
    EXPECT_EQ(hidden.hits.size(), 3u);
}

TEST_F(WeaponsTest, EveryShoulderWeaponFinishesItsVolleyThoughTappedAgain) {
    using enum ItemSubType;
    Dummy &left = AddDummy(-15, AttackableLockType::LargeUnit, 1e6f),
          &right = AddDummy(15, AttackableLockType::LargeUnit, 1e6f);
    for (const auto& [weapon, hits] : {std::pair{RocketLauncher, 2u}, {MissileLauncher, 2u}, {AutoCannon, 6u}}) {
        SCOPED_TRACE(EnumName(weapon));
        left.hits.clear(), right.hits.clear();
        Arm(weapon, {.m_fWeaponDamage = 100, .m_fWeaponCapacity = 4, .m_fReloadRate = 60000});
        GameFeatures::GetInstance().SetWeaponAvailability(SelectedWeaponType::Default, false);
        for (int gesture = 0; gesture < 5; ++gesture) {
            BeginLocking(kSky);
            Release();
            Play(0.1f);
        }
        Play(3);
        EXPECT_EQ(left.hits.size(), hits);
        EXPECT_EQ(right.hits.size(), hits);
        EXPECT_EQ(Rockets(), 0);
    }
}

TEST_F(WeaponsTest, LocksCostNothingWhenTheirTargetDiesOrShootingIsForbidden) {
    Arm(ItemSubType::AutoCannon, {.m_fWeaponDamage = 100, .m_fWeaponCapacity = 4, .m_fReloadRate = 60000});
    Dummy &doomed = AddDummy(-15, AttackableLockType::Flying), &other = AddDummy(15, AttackableLockType::Flying);
    BeginLocking(kSky);
    Walker().m_bEnableShooting = false;
    Play(1);
    Release();
    EXPECT_EQ(Rockets(), 4);

    Walker().m_bEnableShooting = true;
    BeginLocking(kSky);
    GameFeatures::GetInstance().SetWeaponAvailability(SelectedWeaponType::CarapaceWeapon, false);
    Play(1);
    Release();
    EXPECT_EQ(Rockets(), 4);

    GameFeatures::GetInstance().SetWeaponAvailability(SelectedWeaponType::CarapaceWeapon, true);
    BeginLocking(kSky);
    doomed.Kill(AttackType::Stomp, AttackSource::Environment);
    Release();
    Play(2);
    EXPECT_TRUE(other.IsDead());
    EXPECT_EQ(Rockets(), 3);
}

TEST_F(WeaponsTest, AFallenWalkerFiresNeitherTheRestOfItsVolleyNorOfItsBurst) {
    Arm(ItemSubType::GatlingCannon);
    Arm(ItemSubType::RocketLauncher, {.m_fWeaponDamage = 100, .m_fWeaponCapacity = 8, .m_fReloadRate = 60000});
    for (const float x : {-24.f, -18.f, -12.f, -6.f, 6.f, 12.f, 18.f, 24.f}) AddDummy(x, AttackableLockType::LargeUnit);
    Dummy& wall = AddDummy({0, 0, 30}, 1e6f, Vec3(30, 20, 1));
    wall.kind = AttackableLockType::Default;
    BeginLocking(kSky);
    Release();
    FireCannon(wall);
    ASSERT_TRUE(PlayUntil([&] { return !wall.hits.empty() && Rockets() < 8; }, 0.5f));

    Walker().m_fCurrentHP = 0;
    Step();
    const int rockets = Rockets();
    EXPECT_GT(rockets, 0);
    wall.hits.clear();
    Play(0.4f);
    EXPECT_EQ(Rockets(), rockets);
    EXPECT_EQ(std::ranges::count(wall.hits, ItemSlot::Weapon_Cannon, &AttackInfo::Slot), 0);  // rockets fly on
}

int FramesToFirstRound(float framesPerSecond) {
    WalkerStage stage(framesPerSecond);
    const Dummy& dummy = stage.AddDummy({0, 0, 40});
    int frames = 1;
    for (stage.Press(WalkerStage::ScreenPointOf(dummy)); dummy.hits.empty() && frames < 20; ++frames) stage.Step();
    return frames;
}

TEST(FirstRoundTest, ComesInTheSameFrameWhetherTheClockRunsAHairFastOrSlow) {
    for (const float rate : {30, 60}) EXPECT_EQ(FramesToFirstRound(rate * 1.01f), FramesToFirstRound(rate * 0.99f));
}

}  // namespace
