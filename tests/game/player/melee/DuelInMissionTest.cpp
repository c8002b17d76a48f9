#include <gtest/gtest.h>

#include <algorithm>

#include "engine/canvas/UIRect.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawCall.h"
#include "engine/render/Graphics.h"
#include "game/combat/UnitHighlightManager.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDFloatingHealthBars.h"
#include "game/hud/HUDPause.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/mission/host/CutsceneSequencer.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/player/melee/MeleeEnemy.h"
#include "game/shell/Global.h"
#include "game/ui/tutorial/ZRTutorial.h"
#include "tests/support/DuelStage.h"
#include "tests/support/MissionWorld.h"

// What needs the real HUD and host.
namespace duel_in_mission_test {

class DuelInMissionTest : public testing::Test, protected MissionWorld {
protected:
    DuelInMissionTest() {
        Start({});
        opponent = Spawn("UlvekWalker", {6, 0, 50}).As<AttackableLargeEnemy>();
    }

    void TapRing() {
        InputFeed::SetFinger(
            0, Vec2(Global::GetMainCamera()->WorldToScreen(opponent->m_MeleeIndicatorAttach->Position())));
        Step(2);
        InputFeed::LiftFinger(0);
        Step();
    }
    void AcceptDuel() {
        DuelStage::Order(*opponent, "Melee Enable_CamA");
        Play(0.5f);
        TapRing();
        ASSERT_TRUE(opponent->IsInMelee());
    }

    Ref<AttackableLargeEnemy> opponent;
};

TEST_F(DuelInMissionTest, AnOfferCanBeWithdrawnAndMadeAgain) {
    DuelStage::Order(*opponent, "Melee Enable_CamB");
    Play(0.5f);
    const Ref<HUDThreatIndicator> ring = opponent->GetMeleeIndicator();
    ASSERT_TRUE(ring);
    DuelStage::Order(*opponent, "Melee Disable");
    Play(2);
    EXPECT_FALSE(ring && ring->IsRunning());
    TapRing();
    EXPECT_FALSE(Knight().IsInMeleeMode());
    AcceptDuel();
}

TEST_F(DuelInMissionTest, NobodyInvitesAFallenKnight) {
    DuelStage::Order(*opponent, "Melee Enable_CamA");
    Play(0.5f);
    ASSERT_TRUE(opponent->GetMeleeIndicator());
    Do("fell the knight \n wait 1");
    EXPECT_FALSE(opponent->GetMeleeIndicator());
}

TEST_F(DuelInMissionTest, NobodyAimsAtAKnightThatHasFallenInADuel) {
    AttackableObject& tank = Spawn("UlvekBombardTank", {-14, 0, 60});
    DuelStage::SetHitPoints(Knight(), 1);
    AcceptDuel();
    ASSERT_TRUE(PlayUntil([this] { return Knight().IsDead(); }, 20));
    DuelStage::Order(tank, "PrimaryWeapon 1");
    Play(2);
    EXPECT_TRUE(std::ranges::all_of(HUDThreatIndicator::ActiveInstances(),
                                    [](const HUDThreatIndicator* ring) { return ring->IsMelee(); }));
}

TEST_F(DuelInMissionTest, ThePictureCutsInTheFrameInWhichTheFightersMove) {
    DuelStage::SetHitPoints(*opponent, 1);
    DuelStage::Order(*opponent, "Melee Enable_CamA");
    Play(0.5f);
    const auto eye = [] { return Global::GetMainCamera()->Object().Position(); };
    const auto standsWhereItFilms = [&] {
        const Vec3 then = eye();
        Step();
        return glm::distance(eye(), then) < 1;
    };
    InputFeed::SetFinger(0, Vec2(Global::GetMainCamera()->WorldToScreen(opponent->m_MeleeIndicatorAttach->Position())));
    ASSERT_TRUE(PlayUntil([this] { return Knight().IsInMeleeMode(); }));
    EXPECT_TRUE(standsWhereItFilms());
    InputFeed::LiftFinger(0);
    Do("wait duel moment 0 \n tap 640 300");
    ASSERT_TRUE(PlayUntil([this] { return !Knight().IsInMeleeMode(); }));
    EXPECT_TRUE(standsWhereItFilms());
}

TEST_F(DuelInMissionTest, ADuelsLastPictureShowsNoMarkerAndNoBarThatItDidNotShowBefore) {
    UnitHighlightManager::Add(opponent->GetRef(), EUnitHighlightType::ImportantTarget);
    const auto isMarked = [] {
        return std::ranges::any_of(Graphics::Drawn(), [](const DrawCall& call) {
            return call.source.Get() == UnitHighlightManager::GetInstance();
        });
    };
    Step();
    EXPECT_TRUE(isMarked());
    DuelStage::SetHitPoints(Knight(), 1);
    AcceptDuel();
    ASSERT_TRUE(PlayUntil([this] { return Knight().IsDead(); }, 20));
    for (int frame = 0; frame < 60; ++frame) {
        Step();
        ASSERT_FALSE(isMarked());
        ASSERT_TRUE(Find("Gameplay/Bars").GetAllBelow<HUDFloatingHealthBar>().empty());
    }
}

TEST_F(DuelInMissionTest, ABombInTheAirIsNotMarkedWhileATapStrikesTheOpponent) {
    DuelStage::Order(Spawn("UlvekMortarTank", {-14, 0, 70}), "PrimaryWeapon 1");
    DuelStage::Order(*opponent, "Melee Enable_CamA");
    const auto isMarked = [] {
        return std::ranges::any_of(Graphics::Drawn(), [](const DrawCall& call) {
            return call.source && call.source->Object().Name() == "Marker";
        });
    };
    ASSERT_TRUE(PlayUntil(isMarked));
    InputFeed::SetFinger(0, Vec2(Global::GetMainCamera()->WorldToScreen(opponent->m_MeleeIndicatorAttach->Position())));
    ASSERT_TRUE(PlayUntil([&] { return Knight().IsInMeleeMode(); }));
    EXPECT_FALSE(isMarked());
}

TEST_F(DuelInMissionTest, TheRingOfAForcedDuelIsNotSeenAgainOverTheWreck) {
    DuelStage::SetHitPoints(*opponent, 1);
    DuelStage::Order(*opponent, "Melee ForceInitiate");
    Do("wait duel \n autoplay skilled \n wait no duel within 60");
    EXPECT_TRUE(opponent->IsDead());
    EXPECT_TRUE(HUDThreatIndicator::ActiveInstances().empty());
}

TEST_F(DuelInMissionTest, AForcedDuelWaitsForTheEndOfACutAndKeepsItsCamera) {
    Load(R"(<object name="Cut"><CutsceneSequencer>
        <LevelAction_Wait Duration="2"/><LevelAction_Camera CamType="Default"/></CutsceneSequencer></object>)")
        .Get<CutsceneSequencer>()
        ->Begin();
    DuelStage::Order(*opponent, "Melee ForceInitiate");
    Do("wait duel within 5 \n wait 2 \n expect camera AnimDrivenCamera");
}

TEST_F(DuelInMissionTest, NoDuelBeginsOnceTheMissionIsDecided) {
    DuelStage::Order(*opponent, "Melee Enable_CamA");
    Play(0.5f);
    Level().EndLevel(3);
    TapRing();
    EXPECT_FALSE(Knight().IsInMeleeMode() || opponent->GetMeleeIndicator());
}

TEST_F(DuelInMissionTest, APauseInTheSlowMotionHoldsItAndItsRingGoesWithTheOpponent) {
    DuelStage::SetHitPoints(*opponent, 100);
    AcceptDuel();
    Do("wait duel moment 0 \n tap 640 300");
    ASSERT_TRUE(PlayUntil([] { return Time::Scale() < 0.06f; }));
    Host().PauseButtonPressed();
    Play(4);
    EXPECT_EQ(Time::Scale(), 0);
    Host().ExitUI(EExitUIType::Resume);
    ASSERT_TRUE(PlayUntil([&] { return Host().IsInActiveState(); }));
    Step(2);
    EXPECT_LT(Time::Scale(), 0.1f);

    Do("wait no duel \n wait 2 \n expect no units UlvekWalker");
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_TRUE(HUDThreatIndicator::ActiveInstances().empty());
}

TEST_F(DuelInMissionTest, PressingPauseWhileTheBarRunsIsNoBlow) {
    AcceptDuel();
    Do("wait duel moment 0.3");
    InputFeed::SetFinger(0, HUD::GetInstance()->GetPauseButton()->Object().Get<UIRect>()->ScreenRect().Center());
    Step(2);
    InputFeed::LiftFinger(0);
    Step(2);
    EXPECT_TRUE(Host().IsPaused());
    EXPECT_EQ(Knight().GetMeleePlayer()->GetActionState(), MeleePlayer::EMeleeActionState::Active);
}

TEST_F(DuelInMissionTest, ThreeMissesInARowBringHelp) {
    DuelStage::SetHitPoints(Knight(), 1e6f);
    int misses = 0;
    const Subscription counting = Knight().GetMeleePlayer()->OnMeleeHitMissed.Listen([&] { ++misses; });
    AcceptDuel();
    ASSERT_TRUE(PlayUntil([&] { return Host().GetActivetutorial() != nullptr; }, 20));
    EXPECT_EQ(misses, 3);
}

}  // namespace duel_in_mission_test
