#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/items/ItemEffects.h"
#include "game/items/knight/KnightModel.h"
#include "game/items/knight/KnightState.h"
#include "game/mission/host/GameFeatures.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/score/ScoreData.h"
#include "game/player/PlayerMovement.h"
#include "game/player/PlayerShield.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/player/melee/MeleeEnemy.h"
#include "game/presentation/cameras/CameraBase.h"
#include "game/presentation/cameras/CameraManager.h"
#include "tests/support/Match.h"
#include "tests/support/WalkerStage.h"

namespace {

using enum EPlayerMovementSpeed;
constexpr EPlayerMovementSpeed kRun = Run;  // a test has a Run of its own

class WalkerTest : public testing::Test, protected WalkerStage {
protected:
    PlayerMovement& Legs() { return Walker().GetMovement(); }
    Vec3 Place() { return Walker().Object().Position(); }
    static std::string GameCamera() { return CameraManager::GetInstance()->GetCurrentGameCamera()->m_CameraName; }

    float MetresInASecond() {
        const Vec3 before = Place();
        Play(1);
        return Place().z - before.z;
    }

    // Degrees to the right of the way that the walker stands.
    float TorsoYaw() {
        return ZRMath::XZAngleBetweenVectors(Walker().m_UpperBody->Forward(), Walker().Object().Forward());
    }

    float Hit(float damage, const std::function<void(AttackInfo&)>& change = {}) {
        AttackInfo attack(AttackType::TankLight, AttackSource::Enemy, damage);
        if (change) change(attack);
        const float before = Walker().GetHP();
        Walker().OnAttacked(attack);
        return before - Walker().GetHP();
    }
};

TEST_F(WalkerTest, EveryFamilyIsAWholeWalker) {
    for (const KnightModel::MeshType family : EnumValues<KnightModel::MeshType>().subspan(1)) {
        SpawnWalker(KnightModel::GetPlayerTemplatePath(family));
        EXPECT_TRUE(Walker().GetGun() && Walker().GetCannon() && Walker().GetShield() && Walker().GetMeleePlayer());
        EXPECT_GE(Walker().GetHP(), 1000);
    }
}

TEST_F(WalkerTest, EachPaceHasItsSpeedAndAPauseEndsItWithinAStep) {
    for (const auto& [pace, speed] : {std::pair{SlowWalk, 3.f}, {Walk, 4.5f}, {kRun, 12.f}, {Sprint, 18.f}}) {
        SpawnWalker();
        Legs().RequestSpeed(pace);
        Play(4);
        EXPECT_NEAR(MetresInASecond(), speed, speed * 0.03f) << EnumName(pace);
        Legs().RequestSpeed(Pause);
        EXPECT_LT(MetresInASecond(), 2);
        EXPECT_EQ(MetresInASecond(), 0);
    }
}

TEST_F(WalkerTest, ItKeepsToThePathRoundABendAndUphillAndBacksAlongIt) {
    Legs().RequestSpeed(kRun);
    while (!Walker().GetSplineTracker().EndReached() && Time::Now() < 30) {
        Step();
        ASSERT_LT(glm::distance(Place(), Walker().GetSplinePosition(0)), 2) << Time::Now();
    }
    EXPECT_NEAR(Place().x, 90, 1);
    EXPECT_NEAR(Place().y, 6, 0.01f);

    SpawnWalker();
    Walker().Object().SetEuler({0, 180, 0});
    Legs().SetDirection(-1);
    Legs().RequestSpeed(Walk);
    Play(4);
    EXPECT_GT(Place().z, 10);
    EXPECT_LT(Walker().Object().Forward().z, -0.99f);
}

TEST_F(WalkerTest, ItSetsOffOnlyOnceTheFingerIsLiftedAndAtItsOldPace) {
    Legs().RequestSpeed(kRun);
    Play(0.5f);
    Legs().RequestSpeed(Pause);
    Legs().SetTimeExpectedToStandStill(3);
    Press({640, 360});
    Play(1);
    Legs().RequestSpeed(Unpause);
    Play(1);
    Release();
    Play(0.2f);
    EXPECT_EQ(Legs().GetSpeed(), Pause);
    Play(0.1f);
    EXPECT_EQ(Legs().GetSpeed(), kRun);
    Legs().RequestSpeed(Walk);
    EXPECT_NEAR(ScoreData::GetInstance().GetPlayerActualStopTime(), 1, 0.05f) << "up to the order, and counted once";
}

TEST_F(WalkerTest, TheLatestOrderHolds) {
    Press({640, 360});
    Legs().RequestSpeed(kRun);
    Walker().StartPlayerPause(nullptr, "");
    Release();
    Play(1);
    EXPECT_EQ(Legs().GetSpeed(), Pause);

    for (const bool stopsForGood : {false, true}) {
        Legs().RequestSpeed(kRun);
        Play(1);
        Press({640, 360});
        Legs().RequestSpeed(Pause);
        Legs().SetWaitingToStopShootingToResumeSpeed();
        Play(0.5f);
        if (stopsForGood) Legs().RequestSpeed(Pause);
        Release();
        Play(1);
        EXPECT_EQ(Legs().GetSpeed(), stopsForGood ? Pause : kRun);
    }

    // Whichever frame of the setting off the second order comes in.
    for (int frames = 13; frames < 20; ++frames) {
        Legs().RequestSpeed(Pause);
        Step();
        Legs().RequestSpeed(Walk);
        Step(frames);
        Legs().RequestSpeed(Sprint);
        Play(0.5f);
        EXPECT_EQ(Legs().GetSpeed(), Sprint) << frames;
    }
}

TEST_F(WalkerTest, ItsFeetAreHeardAndCrushWhatIsUnderThemOnly) {
    const Dummy &underfoot = AddDummy({1.4f, 0, 8}, 1e6f, Vec3(1)), &aside = AddDummy({12, 0, 8}, 1e6f, Vec3(1));
    Legs().RequestSpeed(Walk);
    Play(3);
    EXPECT_TRUE(Hears("StepDown"));
    Play(2);
    EXPECT_GT(underfoot.DamageTaken(), 0);
    EXPECT_EQ(aside.DamageTaken(), 0);
}

TEST_F(WalkerTest, TheUpperBodyFollowsTheAimHoldsThroughAPauseAndComesBack) {
    SceneObject& target = SceneObject::Create("Target");
    target.SetPosition({60, 8, -10});
    const float atRest = TorsoYaw();
    Walker().SetFacingTarget(&target, 1);
    Play(0.5f);
    EXPECT_NEAR(Walker().GetFacingTarget().x, 30, 3);
    Play(4);
    EXPECT_NEAR(TorsoYaw() - atRest, 99.5f, 3);

    const float turned = TorsoYaw();
    SetPaused(true);
    Play(1);
    EXPECT_NEAR(TorsoYaw(), turned, 0.01f);
    SetPaused(false);
    Walker().SetFacingTarget(nullptr, 0);
    Play(4);
    EXPECT_NEAR(TorsoYaw(), atRest, 1);

    Press({1200, 400});
    Play(1);
    EXPECT_GT(TorsoYaw() - atRest, 25);
}

TEST_F(WalkerTest, OnlyEnemiesHurtItAndItDiesOnce) {
    EXPECT_EQ(Hit(100), 100);
    EXPECT_EQ(Hit(100, [](AttackInfo& attack) { attack.SourceFaction = FactionType::Duskwarden; }), 0);
    EXPECT_EQ(Hit(100, [](AttackInfo& attack) { attack.Source = AttackSource::Player; }), 0);

    Legs().RequestSpeed(Walk);
    Press({640, 360});
    Play(1);
    Hit(1e6f);
    Play(4);
    Walker().EndMelee();
    EXPECT_TRUE(Walker().IsDead());
    EXPECT_EQ(GameData::GetInstance().GetStatTracker().GetValue("PlayerDeaths"), 1);
    EXPECT_EQ(GameCamera(), "DeathCamera");
    EXPECT_EQ(Player::WeaponController().State(), WeaponControlState::Idle);
    EXPECT_LT(Walker().GetHipsTransform()->Position().y, 2);
    EXPECT_EQ(MetresInASecond(), 0);
}

TEST_F(WalkerTest, ItScorchesAsItIsHurtAndALentOneKeepsItsMagma) {
    const auto lent = std::make_shared<KnightState>(*GameData::GetInstance().GetActiveKnightState());
    lent->ApplySpecialLivery("LP44");
    GameData::GetInstance().SetActiveKnightState(lent, false);
    SpawnWalker("Player/ZovovPlayer");
    Hit(Walker().GetInitialHP() / 2);
    Play(2);
    const Material& shin = *Walker().Object().FindDescendant("ShinL")->GetBelow<Renderer>()->SharedMaterial();
    EXPECT_NEAR(shin.GetFloat("_DamageLevel"), 0.6f * (1 - Walker().GetHP() / Walker().GetInitialHP()), 0.01f);
    EXPECT_GT(shin.GetFloat("_DamageLevel"), 0.1f);
    EXPECT_TRUE(shin.HasKeyword("MAGMA_FX_ON"));
}

TEST_F(WalkerTest, ItemEffectsSoftenHitsAndHealOverTheirDuration) {
    const auto setOff = [&](EItemEffectType effect, float share, EItemEffectTrigger trigger) {
        Arm(ItemSubType::Shield, {.m_fEffectValue = share * ItemStats::kHundredthsOfAPercent, .m_eEffectType = effect});
        while (ItemEffects::GetInstance().GetItemEffectPercentage(effect) == 0)
            ItemEffects::GetInstance().OnTriggerEvent(trigger);
    };
    for (const auto& [share, damage] : {std::pair{0.25f, 75}, {1.5f, 0}}) {
        setOff(EItemEffectType::DamageReduction, share, EItemEffectTrigger::OnBlock);
        EXPECT_EQ(Hit(100), damage);
    }
    setOff(EItemEffectType::HealthGainOnKill, 0.2f, EItemEffectTrigger::OnKill);
    Hit(Walker().GetInitialHP() / 2);
    Play(1);  // half of the effect's time
    EXPECT_NEAR(Walker().GetHealthBarFillValue(), 0.6f, 0.005f);

    // A livery may give the effect, and no time for it.
    auto& heal = const_cast<ItemEffect&>(*ItemEffects::GetInstance().GetEffect(EItemEffectType::HealthGainOnKill));
    heal.RecalcStats({}, EItemEffectType::HealthGainOnKill, 20, 0);
    while (!heal.OnTriggerEvent()) continue;
    Step();
    EXPECT_NEAR(Walker().GetHealthBarFillValue(), 0.6f, 0.005f);
}

TEST_F(WalkerTest, InAMatchResistanceLowersWhatTheOtherKnightDoes) {
    EnterMatch();

    Arm(ItemSubType::Shield, {.m_fMultiplayerOpponentDmgResistance = 25});
    EXPECT_NEAR(Hit(100, [](AttackInfo& attack) { attack.Source = AttackSource::NPCKnight; }), 80, 0.01f);
    EXPECT_EQ(Hit(100), 100);
}

TEST_F(WalkerTest, AShieldWithoutTemplatesBlocksAndIsMissedInSilence) {
    auto& shield = *world.Load("<object><PlayerShield/></object>").Get<PlayerShield>();
    for (int miss = 0; miss < 4; ++miss) shield.OnFailedToBlockAttack();
    AttackInfo shot;
    shot.Blockable = true;
    shield.BlockNPCAttackID(shot.NPCAttackID);
    EXPECT_EQ(shield.TestForBlock(shot), EShieldHitResult::PartBlocked);
}

TEST_F(WalkerTest, AnOpponentWithoutSequencesChangesNothing) {
    const SceneObject& foe = world.Load(R"(<object name="Foe"><AttackableObject/><MeleeEnemy/></object>)");
    EXPECT_FALSE(Walker().BeginMelee(*foe.Get<AttackableObject>(), *foe.Get<MeleeEnemy>(), true, false));
    EXPECT_TRUE(Walker().IsShootingAllowed() && Walker().CanTakeDamage());
    EXPECT_EQ(GameCamera(), "DefaultCamera");
}

TEST_F(WalkerTest, KeyEventsTakeWeaponsAwayAndSwitchPaths) {
    const GameFeatures& features = GameFeatures::GetInstance();
    Walker().SetGameFeaturesData(nullptr, "false,false");
    EXPECT_EQ(world.TakeWarnings().size(), 1u);
    EXPECT_TRUE(features.IsWeaponAvailable(SelectedWeaponType::Default));
    Walker().SetGameFeaturesData(nullptr, "True, False, False, True");
    EXPECT_TRUE(features.IsWeaponAvailable(SelectedWeaponType::Default) && features.IsShieldAvailable());
    EXPECT_FALSE(features.IsWeaponAvailable(SelectedWeaponType::PrimaryCannon));

    world.Load(
        R"(<object position="-9 0 0"><GameSpline m_sSplineID="Left" m_bSnapToGround="false"><point at="0 0 0"/><point at="-60 0 60"/></GameSpline></object>)");
    Walker().SwitchSpline(nullptr, "Nowhere");
    EXPECT_EQ(Walker().GetSpline()->GetSplineID(), "Main");
    Walker().SwitchSpline(nullptr, "Left");
    EXPECT_NEAR(Place().x, 0, 0.01f);
    Walker().StartPlayerRun(nullptr, "");
    Play(3);
    EXPECT_LT(Place().x, -10);
}

TEST_F(WalkerTest, ACutsceneIsFilmedByItsOwnRigAndHandsTheCameraBack) {
    Walker().StartCutsceneIntroOutro(1);
    Play(0.2f);
    EXPECT_FALSE(Walker().IsShootingAllowed());
    EXPECT_GT(Camera::Main()->Object().Position().z, 5);
    Play(4);
    EXPECT_LT(Camera::Main()->Object().Position().z, -5);
    Walker().OnEndCutsceneIntroOutro();
    EXPECT_EQ(GameCamera(), "DefaultCamera");
    EXPECT_TRUE(Walker().IsShootingAllowed());
}

TEST_F(WalkerTest, TheShieldWeakensEveryShotOfATappedAttackForEightSeconds) {
    Disarm(ItemSlot::Shield);
    EXPECT_EQ(Walker().GetShield()->GetCooldown().GetMaxCharges(), 3);
    Arm(ItemSubType::Shield, {.m_fWeaponCapacity = 2.9f, .m_fReloadRate = 10000, .m_fBlockPercent = 70});
    PlayerShield& shield = *Walker().GetShield();
    AttackInfo shot;
    const auto test = [&](int attackID, bool blockable = true) {
        shot = AttackInfo(AttackType::TankLight, AttackSource::Enemy, 100);
        shot.Level = 1, shot.NPCAttackID = attackID, shot.Blockable = blockable;
        return shield.TestForBlock(shot);
    };
    shield.BlockNPCAttackID(7);
    EXPECT_EQ(test(8), EShieldHitResult::PassedThrough);
    EXPECT_EQ(test(7, false), EShieldHitResult::PassedThrough);
    EXPECT_EQ(test(7), EShieldHitResult::PartBlocked);
    EXPECT_FALSE(Hears("ShieldBlockLast"));
    shield.OnAttacked(shot);
    EXPECT_NEAR(Walker().GetInitialHP() - Walker().GetHP(), 30, 0.5f);

    shield.BlockNPCAttackID(8);
    shield.BlockNPCAttackID(9);  // no charge is left for this one
    Play(7.9f);
    EXPECT_EQ(test(9), EShieldHitResult::PassedThrough);
    EXPECT_EQ(test(8), EShieldHitResult::PartBlocked);
    EXPECT_TRUE(Hears("ShieldBlockLast"));
    Play(0.2f);
    EXPECT_EQ(test(8), EShieldHitResult::PassedThrough);

    EXPECT_TRUE(shield.IsOnCooldown());
    shield.SetTutorialShieldChargeReloadFactor(2);
    Play(1);
    EXPECT_FALSE(shield.IsOnCooldown());
    EXPECT_TRUE(Hears("ShieldReady"));
}

}  // namespace
