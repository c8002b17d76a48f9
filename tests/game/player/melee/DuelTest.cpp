#include <fmt/format.h>
#include <gtest/gtest.h>

#include <set>

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "game/combat/ArmorDef.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/PlayerStats.h"
#include "game/mission/scripting/Spawner.h"
#include "game/player/PlayerCameraAnimator.h"
#include "game/player/PlayerMeleeWeapon.h"
#include "game/player/melee/AttackableMeleeOpponent.h"
#include "game/player/melee/MeleeDef.h"
#include "game/player/melee/MeleeEnemy.h"
#include "game/presentation/cameras/CameraBase.h"
#include "game/presentation/cameras/CameraManager.h"
#include "tests/support/DuelStage.h"

namespace duel_test {

using enum MeleePlayer::EMeleeActionState;

constexpr float kBlade = 250;      // the threshold of the plain definition, so the difficulty is 1
constexpr float kOpening = 1.25f;  // its multiplier of the first blow
constexpr float kStrike = 140;
constexpr float kSpread = 0.051f;  // of the walker's damage

class DuelTest : public testing::Test, protected DuelStage {
protected:
    explicit DuelTest(float framesPerSecond = 60) : DuelStage(framesPerSecond) { SetBladeDamage(kBlade); }

    static PlayerStats& Stats() { return GameData::GetInstance().GetPlayerData().GetStats(); }
    static void SetBladeDamage(float damage) { Stats().m_fMeleeDamage = damage, Stats().m_fBaseDamageScale = 1; }
    static float Lost(const AttackableObject& unit) { return unit.GetInitialHP() - unit.GetHP(); }

    // A plain definition with these changes.
    void Redefine(AttackableLargeEnemy& opponent, std::string_view attributes) {
        const std::string name = fmt::format("Def{}", ++m_definitions);
        world.AddFile("data/" + name + ".asset",
                      fmt::format(R"(<MeleeDef m_AttackDefiniton="attacks/LargeStrike" {}/>)", attributes));
        opponent.GetMeleeEnemy()->SetMeleeDef(Assets::Load<MeleeDef>(name));
    }

private:
    int m_definitions = 0;
};

TEST_F(DuelTest, TheWindowsFollowTheWeaponsDamage) {
    struct Row {
        float damage, display, hit, crit;
    };
    for (const Row row : {Row{kBlade, 1, 0.125f, 0.035f}, Row{kBlade * 0.75f, 0.875f, 0.07f, 0.02f},
                          Row{1, 0.75f, 0.015f, 0.005f}, Row{kBlade * 9, 1.5f, 0.3f, 0.1f}}) {
        SetBladeDamage(row.damage);
        AttackableLargeEnemy& opponent = Spawn("UlvekWalker");
        ASSERT_TRUE(Begin(opponent));
        EXPECT_NEAR(Duel().GetTiming().displayTimeBefore, row.display, 1e-4) << row.damage;
        EXPECT_NEAR(Duel().GetTiming().hitWindow, row.hit, 1e-4) << row.damage;
        EXPECT_NEAR(Duel().GetTiming().critWindow, row.crit, 1e-4) << row.damage;
        opponent.DespawnNow();
        Step();
        ASSERT_FALSE(Walker().IsInMeleeMode()) << "a duel ends when its opponent is taken away";
    }
}

TEST_F(DuelTest, ATapIsJudgedByHowEarlyItIs) {
    struct Row {
        const char* what;
        float secondsEarly, dealt, taken;
    };
    const float critical = kOpening * kBlade * (1 + Stats().m_fCritDamage);
    for (const Row row : {Row{"early", 0.5f, 0, kStrike}, Row{"just too early", 0.15f, 0, kStrike},
                          Row{"in the window", 0.12f, kOpening * kBlade, 0}, Row{"in its middle", 0.03f, critical, 0},
                          Row{"at its end", -0.1f, kOpening * kBlade, 0}}) {
        SetHitPoints(Walker(), Walker().GetInitialHP());
        AttackableLargeEnemy& opponent = Spawn("UlvekWalker", Walker().GetPosition() + Vec3(0, 0, 50));
        Begin(opponent);
        TapAt(row.secondsEarly);
        Duel().OnTap();
        Step();
        EXPECT_EQ(Lost(opponent) + Lost(Walker()), 0) << "the damage comes with the blow: " << row.what;
        FinishExchange();
        EXPECT_NEAR(Lost(opponent), row.dealt, row.dealt * kSpread) << row.what;
        EXPECT_NEAR(Lost(Walker()), row.taken, 0.1) << row.what;
        opponent.DespawnNow();
        Step();
    }
}

TEST_F(DuelTest, TheVeryEarliestTapIsSwallowed) {
    world.AddFile("data/Short.asset", R"(<MeleeSequence ActionTime="1.25"/>)");
    AttackableLargeEnemy& opponent = Spawn("UlvekWalker");
    Redefine(opponent, R"(m_SequenceOverride="Short")");
    int taps = 0;
    const Subscription counting = Duel().OnTapDuringMelee.Listen([&] { ++taps; });
    Begin(opponent);
    Duel().OnTap();
    EXPECT_EQ(taps, 1) << "before the bar moves a tap is only heard";
    TapAt(1);
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(Duel().GetActionState(), Active);

    TapAt(0.1f);
    Step();
    EXPECT_GT(Lost(opponent), 0) << "without clips, an exchange ends with its tap";
}

TEST_F(DuelTest, ADuelIsNotSeenThroughTheSightsOfAHeldAim) {
    AttackableLargeEnemy& opponent = Spawn("UlvekWalker");
    InputFeed::Set(MouseButton::Right, true);
    Play(1);
    ASSERT_GT(CameraManager::GetInstance()->GetCurrentZoom(), 1.2f);
    Begin(opponent);
    EXPECT_EQ(CameraManager::GetInstance()->GetCurrentZoom(), 1);
}

TEST_F(DuelTest, BlowsGrowUntilTheOpponentFallsAndComesBackWhole) {
    AttackableLargeEnemy& opponent = Spawn("UlvekWalker");
    SetHitPoints(opponent, 1e5f);  // only the last blow may fell it
    const CameraBase* playCamera = CameraManager::GetInstance()->GetCurrentGameCamera();
    std::string heard;
    const Subscription bar = Duel().OnStartShowingMeleeBar.Listen([&] { heard += "b"; }),
                       hit = Duel().OnMeleeHitSuccess.Listen([&] { heard += "H"; }),
                       kill = Duel().OnMeleeKill.Listen([&] { heard += "K"; }),
                       end = Duel().OnMeleeEnded.Listen([&] { heard += "."; });
    Begin(opponent);
    EXPECT_NEAR(glm::distance(Walker().Object().Position(), opponent.Object().Position()), 11, 0.01);
    EXPECT_NEAR(Walker().GetPosition().z, 0, 1) << "the opening starts where the walker stood";
    EXPECT_TRUE(Walker().m_MeleeWeapon->IsDrawn());

    for (const float multiplier : {kOpening, 1.5f, 3.f, 5.f, 10.f, 10.f}) {  // the last one repeats
        const float before = opponent.GetHP();
        TapAt(0.1f);
        FinishExchange();
        EXPECT_NEAR(before - opponent.GetHP(), kBlade * multiplier, kBlade * multiplier * kSpread);
    }
    SetHitPoints(opponent, 1);
    TapAt(0.02f);
    ASSERT_TRUE(PlayUntil([&] { return Time::Scale() < 0.06f; })) << "a critical hit slows time";
    FinishExchange();
    EXPECT_EQ(heard, "bHbHbHbHbHbHbK.");
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(CameraManager::GetInstance()->GetCurrentGameCamera(), playCamera);
    EXPECT_NEAR(CameraManager::GetInstance()->GetCurrentZoom(), 1, 1e-3);
    Play(3.1f);
    EXPECT_FALSE(Walker().m_MeleeWeapon->IsDrawn());

    ASSERT_EQ(&Spawn("UlvekWalker", {0, 0, 90}), &opponent);
    EXPECT_GT(opponent.Object().FindDescendant("Head")->Position().y, 7) << "it must not come back lying down";
    EXPECT_TRUE(opponent.Object().Get<Animator>()->IsEnabled());
    EXPECT_FALSE(opponent.Object().FindDescendant("Slain")) << "nor burning";
}

TEST_F(DuelTest, MissesHurtMoreAndMoreUntilOneKills) {
    AttackableLargeEnemy& opponent = Spawn("ZovovKnight");
    Begin(opponent);
    for (const float lost : {kStrike, 3 * kStrike, 8 * kStrike, Walker().GetInitialHP()}) {
        FinishExchange();
        EXPECT_NEAR(Lost(Walker()), lost, 0.1);
    }
    const SceneObject& torso = *Walker().m_UpperBody;
    const Vec3 lying = torso.Position() + torso.Forward();
    Play(2);
    EXPECT_TRUE(Walker().IsDead());
    EXPECT_LT(torso.Position().y, 3);
    EXPECT_LT(glm::distance(torso.Position() + torso.Forward(), lying), 0.01);
    EXPECT_EQ(opponent.GetState(), AttackableLargeEnemy::EState::Active);
}

TEST_F(DuelTest, TheResolvedOutcomeHoldsWhenHitPointsChangeBeforeTheBlow) {
    AttackableLargeEnemy& opponent = Spawn("UlvekWalker");
    SetHitPoints(opponent, 700);
    SetBladeDamage(400);
    Begin(opponent);
    TapAt(0.1f);
    Shoot(opponent, 400);
    FinishExchange();
    EXPECT_EQ(opponent.GetHP(), 1);

    SetHitPoints(Walker(), 100);
    TapAt(0.5f);
    Walker().AddHP(500);
    FinishExchange();
    EXPECT_TRUE(Walker().IsDead());
}

TEST_F(DuelTest, AShellWithABonusDoesNotFellTheOpponentInMidDuel) {
    constexpr auto kBonus = EItemEffectType::BonusDamageVsUlveks;
    Arm(ItemSubType::Shield, {.m_fEffectValue = 0.5f * ItemStats::kHundredthsOfAPercent, .m_eEffectType = kBonus});
    AttackableLargeEnemy& opponent = Spawn("UlvekWalker");
    SetHitPoints(opponent, 3000);
    Begin(opponent);
    Shoot(opponent, 1e5f);
    EXPECT_EQ(opponent.GetHP(), 1);
    TapAt(0.02f);
    FinishExchange();
    EXPECT_TRUE(opponent.IsDead());
}

TEST_F(DuelTest, NoDuelBeginsInsideAnotherOrForAWalkerShotDownInThisFrame) {
    AttackableLargeEnemy &first = Spawn("UlvekWalker"), &opponent = Spawn("UlvekWalker", {20, 0, 50});
    Begin(first);
    EXPECT_FALSE(Begin(opponent, true));
    EXPECT_EQ(Walker().GetMeleeOpponent(), &first);
    first.DespawnNow();
    Step();
    ASSERT_FALSE(Walker().IsInMeleeMode());

    SetHitPoints(Walker(), 0);
    EXPECT_FALSE(Begin(opponent));
}

TEST_F(DuelTest, TimeWaitsForTheFirstActionThatIsThePlayers) {
    AttackableLargeEnemy& opponent = Spawn("UlvekWalker");
    Redefine(opponent, R"(m_PauseForFirstAction="true")");
    Begin(opponent, true);
    TapAt(0.02f);
    FinishExchange();
    EXPECT_NEAR(Lost(Walker()), kStrike, 0.1) << "a forced first strike lands, tapped or not";

    TapAt(0.5f);
    TapAt(0.1f);
    Play(5);
    EXPECT_EQ(Duel().GetActionState(), Active) << "early taps are ignored";
    EXPECT_LT(Time::Scale(), 0.01f);
    Duel().OnTap();
    FinishExchange();
    EXPECT_GT(Lost(opponent), 0);
    FinishExchange();
    EXPECT_NEAR(Lost(Walker()), 3 * kStrike, 0.1) << "it waits only once";
}

struct SlowDuelTest : DuelTest {
    SlowDuelTest() : DuelTest(9) {}
};

TEST_F(SlowDuelTest, TheFreezeHoldsInsideAWindowThatIsShorterThanAFrame) {
    SetBladeDamage(1);
    AttackableLargeEnemy& opponent = Spawn("UlvekWalker");
    Redefine(opponent, R"(m_PauseForFirstAction="true")");
    Begin(opponent);
    Play(6);
    Duel().OnTap();
    EXPECT_EQ(Duel().GetActionState(), Success);
}

TEST_F(DuelTest, EachEventSoundsOnceWhenEverTheTapComes) {
    const auto loop = [](float time) {
        return fmt::format(R"(<item Time="{}" EventType="Audio" SoundID="Large_Bubbles" Looping="true"/>)", time);
    };
    const auto track = [&](const char* type) {
        return fmt::format(
            R"(<item TrackType="{}" PlayerAnim="duel/Knight#ClashThrust"><EventList>{}{}{}</EventList></item>)", type,
            loop(2.4f), loop(0.9f), loop(2.25f));
    };
    world.AddFile("data/Noisy.asset",
                  fmt::format(R"(<MeleeSequence ActionTime="2.3"><Tracks>{}{}</Tracks></MeleeSequence>)",
                              track("Hit_Continue"), track("Miss_Continue")));
    const auto loops = [] {
        return std::ranges::count_if(Audio::Instance().PlayingSources(), [](const SoundSource* source) {
            return source->Clip()->AssetName() == "Bubbles";
        });
    };
    AttackableLargeEnemy& opponent = Spawn("UlvekWalker");
    Redefine(opponent, R"(m_SequenceOverride="Noisy")");
    Begin(opponent);
    TapAt(0.6f);
    FinishExchange();
    EXPECT_EQ(loops(), 3) << "early";
    TapAt(0.1f);
    FinishExchange();
    EXPECT_EQ(loops(), 6) << "a hit";
    FinishExchange();
    EXPECT_EQ(loops(), 9) << "no tap";
}

TEST_F(DuelTest, AJoustIsOneBlowAfterWhichBothGoOnFromWhereTheyStopped) {
    AttackableLargeEnemy& walker = Spawn("UlvekWalker", {40, 0, 50});
    EXPECT_FALSE(Begin(walker, false, true)) << "it has no joust";
    EXPECT_EQ(Walker().Object().Position().z, 0);

    AttackableLargeEnemy& knight = Spawn("ZovovKnight");
    ASSERT_TRUE(Begin(knight, false, true));
    EXPECT_FALSE(Duel().IsInNormalMelee());
    TapAt(0.1f);
    FinishExchange();
    EXPECT_FALSE(Walker().IsInMeleeMode());
    EXPECT_FALSE(knight.IsInMelee());
    EXPECT_GT(Walker().Object().Position().z, knight.Object().Position().z + 10);
}

TEST_F(DuelTest, WithAFistEveryHitIsCritical) {
    Arm(ItemSubType::PowerFist);
    SetBladeDamage(kBlade);
    AttackableLargeEnemy& opponent = Spawn("UlvekWalker");
    Begin(opponent);
    TapAt(0.07f);
    FinishExchange();
    const float critical = kOpening * kBlade * (1 + Stats().m_fCritDamage);
    EXPECT_NEAR(Lost(opponent), critical, critical * kSpread);
}

TEST_F(DuelTest, TheCameraIsTheLevelsUnlessThereIsNoRoomAndChangesWhenASequenceRepeats) {
    AttackableLargeEnemy& opponent = Spawn("UlvekWalker");
    Redefine(opponent, R"(m_SequenceOverride="duel/KnightClash" m_EnemyDamageMultipliers="0.01")");
    Order(opponent, "Melee Enable_CamB");
    Begin(opponent);
    EXPECT_EQ(Duel().GetActiveCameraIdx(), 1);
    for (int exchange = 0; exchange < 4; ++exchange) {
        const int before = Duel().GetActiveCameraIdx();
        FinishExchange();
        EXPECT_NE(Duel().GetActiveCameraIdx(), before);
    }
    opponent.DespawnNow();
    Step();

    AttackableLargeEnemy& cramped = Spawn("UlvekWalker", {0, 0, 70});
    Order(cramped, "Melee Enable_CamB");
    cramped.GetMeleeEnemy()->SetConfinedSpace(true);
    Begin(cramped);
    EXPECT_EQ(Duel().GetActiveCameraIdx(), 2);
}

TEST_F(DuelTest, NoCameraIsTakenThatSceneryWouldBlind) {
    const auto camerasBetween = [&](float wallX) {
        world.Load(fmt::format(R"(<object position="{} 10 0"><BoxCollider size="1 20 600"/></object>)", wallX));
        AttackableLargeEnemy& opponent = Spawn("UlvekWalker", Walker().GetPosition() + Vec3(0, 0, 50));
        Redefine(opponent, R"(m_SequenceOverride="duel/KnightClash" m_EnemyDamageMultipliers="0.01")");
        Order(opponent, "Melee Enable_CamA");
        Begin(opponent);
        std::set<int> cameras;
        for (int exchange = 0; exchange < 4; ++exchange) {
            cameras.insert(Duel().GetActiveCameraIdx());
            FinishExchange();
        }
        opponent.DespawnNow();
        Step();
        return cameras;
    };
    EXPECT_EQ(camerasBetween(-14), (std::set{1, 2})) << "a wall on the left";
    EXPECT_EQ(camerasBetween(14), std::set{2}) << "and one on the right";
}

TEST_F(DuelTest, ACameraIsJudgedWithoutTheOneThatHasJustFilmed) {
    world.Load(R"(<object position="-14 10 0"><BoxCollider size="1 20 600"/></object>)");
    AttackableLargeEnemy& opponent = Spawn("UlvekWalker");
    Redefine(opponent, R"(m_SequenceOverride="duel/KnightClash")");
    Begin(opponent);
    TapAt(0.05f);
    ASSERT_NE(Duel().GetActiveCameraIdx(), 0);

    const auto clip = Assets::Load<MeleeSequence>("duel/KnightClash")->Tracks.front().GetCameraAnimByIndex(0);
    const PlayerCameraAnimator& rig = *Walker().GetCameraAnimator();
    const int whileFilming = rig.CountBlockedLooks(clip, 0);
    const Vec3 lastEye = rig.m_CameraPosObj->Position();
    EXPECT_EQ(rig.CountBlockedLooks(clip, 0), whileFilming);
    EXPECT_LT(glm::distance(rig.m_CameraPosObj->Position(), lastEye), 0.01f);
}

TEST_F(DuelTest, TheOpeningIsOneAmongItsAlternativesAndNeverAFollowUp) {
    MeleeEnemy& side = *Spawn("UlvekWalker").GetMeleeEnemy();
    side.AlternativeIntroSequences.assign(3, Assets::Load<MeleeSequence>("duel/KnightJoust"));
    side.Init();
    int usual = 0;
    std::set<MeleeEnemy::Sequence> followUps;
    for (int draw = 0; draw < 1000; ++draw) {
        side.SetupIntroSequence(false);
        usual += side.CurrentSequence == side.DefaultSequences[0];
        followUps.insert(side.SelectNextSequence());
    }
    EXPECT_NEAR(usual, 250, 60);
    EXPECT_EQ(followUps, std::set(side.DefaultSequences.begin() + 1, side.DefaultSequences.end()));
}

TEST_F(DuelTest, ASimpleOpponentWalksUpAndKeepsItsDistance) {
    SceneObject& object = world.Load(R"(<template src="large/Grinder" position="20 0 50" rotation="0 180 0">
        <Animator graph="large/Grinder"/><AttackableMeleeOpponent TargetDistanceFromPlayer="15"/><Spawner/></template>)");
    auto& opponent = *object.Get<AttackableMeleeOpponent>();
    opponent.OnSpawn(*object.Get<Spawner>());
    Play(20);
    EXPECT_NEAR(glm::distance(opponent.GetPosition(), Walker().GetPosition()), 14, 1.5);
    Shoot(opponent, 10);
    Step(2);
    EXPECT_EQ(object.Get<Animator>()->StateName(), "Dead");
}

// Forced ones, jousts, fists, frozen time, pauses, outside fire and every frame rate among them.
TEST_F(DuelTest, AThousandDuelsTappedAtRandomAllEnd) {
    const auto chance = [](float share) { return SharedRandom::Value() < share; };
    const auto firstDuel = Assets::Load<MeleeDef>("Assets/MeleeDef_FirstDuel");
    int won = 0, lost = 0, jousts = 0;
    for (int duel = 0; duel < 1000; ++duel) {
        if (duel % 100 == 0) Arm(duel % 200 == 0 ? ItemSubType::PowerFist : ItemSubType::Rendblade);
        if (Walker().IsDead()) SpawnWalker();
        Walker().Object().SetPlace({}, {});
        SetBladeDamage(SharedRandom::Range(100.f, 1500.f));
        SetHitPoints(Walker(), SharedRandom::Range(100.f, 1000.f));
        AttackableLargeEnemy& opponent =
            Spawn(kKinds[duel % std::size(kKinds)], {0, 0, SharedRandom::Range(0.f, 90.f)});
        SetHitPoints(opponent, SharedRandom::Range(1.f, 1500.f));
        if (chance(0.2f)) opponent.GetMeleeEnemy()->SetMeleeDef(firstDuel);
        if (chance(0.3f)) Order(opponent, "PrimaryWeapon -1");
        const bool joust = opponent.GetMeleeEnemy()->CanFight(true) && chance(0.5f);
        ASSERT_TRUE(Begin(opponent, chance(0.3f), joust));

        const float frame = SharedRandom::Range(0.05f, 0.25f), skill = SharedRandom::Value();
        for (float played = 0; Duel().GetOpponent() || Time::Scale() != 1; played += frame) {
            ASSERT_LT(played, 120) << "duel " << duel << " does not end";
            if (chance(0.02f) || (Duel().IsMeleeMarkerInHitWindow() && chance(skill + 0.1f))) Duel().OnTap();
            if (chance(0.01f) && Duel().GetOpponent()) Shoot(opponent, 300);
            if (chance(0.01f)) {
                const float scale = Time::Scale();
                SetPaused(true);
                Step(2);
                SetPaused(false);
                Time::SetScale(scale);
            }
            world.GetEngine().Step(frame);
        }
        Step(2);
        ASSERT_FALSE(Walker().IsInMeleeMode()) << duel;
        ASSERT_EQ(opponent.IsDead() + Walker().IsDead() == 1 || joust, true) << duel;
        for (const AttackableObject* fighter : std::initializer_list<const AttackableObject*>{&Walker(), &opponent})
            if (!fighter->IsDead()) {
                ASSERT_TRUE(fighter->Object().Get<Animator>()->IsEnabled()) << duel;
                ASSERT_GT(fighter->Object().FindDescendant("Hips")->LocalPosition().y, 3) << duel;
            }
        won += opponent.IsDead(), lost += Walker().IsDead(), jousts += joust;
        opponent.m_Spawner ? opponent.m_Spawner->Object().Destroy() : void();
        if (opponent.IsRunning()) opponent.DespawnNow();
    }
    EXPECT_GT(won, 200);
    EXPECT_GT(lost, 50);
    EXPECT_GT(jousts, 50);
}

}  // namespace duel_test
