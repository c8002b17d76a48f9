#include "game/hud/HUDThreatIndicator.h"

#include <fmt/format.h>

#include "engine/canvas/Canvas.h"
#include "engine/scene/Template.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/player/PlayerShield.h"
#include "game/player/melee/MeleeEnemy.h"
#include "game/presentation/cameras/CameraManager.h"
#include "tests/support/HUDWorld.h"

namespace hud_threat_test {

constexpr Vec3 kMuzzle{8, 3, 40};

class HUDThreatIndicatorTest : public testing::Test, protected HUDWorld {
protected:
    HUDThreatIndicatorTest() {
        Start({});
        Play(0.3f);
    }

    HUDThreatIndicator& Threaten(int attackID = 7, Vec3 from = kMuzzle) {
        HUDThreatIndicator& ring = *Hud().AllocThreatIndicator();
        ring.OnThreatStart(attackID, 1);
        ring.UpdateState(from, 1);
        Step();
        return ring;
    }

    HUDThreatIndicator& OfferDuel(AttackableObject* enemy = nullptr) {
        HUDThreatIndicator& ring = *Hud().AllocMeleeIndicator();
        ring.OnMeleeIndicatorStart(enemy, enemy ? enemy->Object().Get<MeleeEnemy>() : nullptr);
        ring.UpdateState(kMuzzle, 1);
        Step();
        return ring;
    }

    static HUDThreatIndicator* Tap(float unitsAside = 0) {
        const float pixels = unitsAside * Canvas::RootOf(Hud().Object())->PixelsPerUnit();
        return Hud().CheckForShieldBlockTaps(Vec2(HUD::WorldToScreen(kMuzzle)) + Vec2(pixels, 0));
    }

    PlayerShield& Shield() const { return *Knight().GetShield(); }
};

TEST_F(HUDThreatIndicatorTest, ItLiesOnItsEnemyOnScreensOfEveryShape) {
    for (const char* size : {"1280 720", "2340 1080", "1024 768"}) {
        Do(fmt::format("size {} \n step 2", size));
        const HUDThreatIndicator& ring = Threaten();
        EXPECT_LT(glm::distance(UIRect::Of(ring.Object()).ScreenRect().Center(), Vec2(ring.GetScreenPos())), 1) << size;
    }
    EXPECT_GT(UIRect::Of(Threaten(8, {0, 3, -80}).Object()).ScreenRect().y, Screen::Height());
}

TEST_F(HUDThreatIndicatorTest, ATapNearItBlocksThatAttackOnceForOneCharge) {
    const HUDThreatIndicator& ring = Threaten();
    EXPECT_TRUE(Holds("sound Player_DmgImminent"));
    const int charges = Shield().GetCooldown().GetNumCharges();
    EXPECT_EQ(Tap(), nullptr) << "nobody can have seen it yet";
    Play(0.25f);
    EXPECT_EQ(Tap(101), nullptr);
    EXPECT_EQ(Tap(99), &ring);
    EXPECT_EQ(Tap(), nullptr);
    EXPECT_TRUE(Shield().IsAttackBlocked(7));
    EXPECT_EQ(Shield().GetCooldown().GetNumCharges(), charges - 1);
}

TEST_F(HUDThreatIndicatorTest, ThoseOfACrowdLieSideBySideInThePictureAndEachTakesItsOwnTap) {
    const float width = 132 * Canvas::RootOf(Hud().Object())->PixelsPerUnit();
    for (const Vec3& crowd : {kMuzzle, Vec3(-37, 3, 40)}) {
        const Vec2 muzzles(HUD::WorldToScreen(crowd));
        std::vector<HUDThreatIndicator*> rings;
        for (int soldier = 1; soldier <= 3; ++soldier) rings.push_back(&Threaten(soldier, crowd));
        Play(0.25f);
        for (HUDThreatIndicator* ring : rings) {
            const Vec2 place(ring->GetScreenPos());
            EXPECT_TRUE(Screen::Area().Contains(place));
            EXPECT_GE(place.x, std::min(muzzles.x, width / 2) - 1) << "a part of it is cut off";
            EXPECT_LT(glm::distance(place, muzzles), 1.1f * width);
            for (const HUDThreatIndicator* other : rings)
                EXPECT_TRUE(other == ring || glm::distance(place, Vec2(other->GetScreenPos())) > width);
            EXPECT_EQ(Hud().CheckForShieldBlockTaps(place), ring);
            Shield().GetCooldown().SetAtLeastOneCharge();
        }
        for (HUDThreatIndicator* ring : rings) ring->OnThreatEliminated();
    }
}

TEST_F(HUDThreatIndicatorTest, WhereAnOfferAndAWarningOverlapATapTakesTheNearer) {
    AttackableObject& giant = Spawn("UlvekWalker", {0, 0, 50});
    const HUDThreatIndicator& offer = OfferDuel(&giant);
    HUDThreatIndicator& shot = Threaten(7, kMuzzle + Vec3(12, 0, 0));
    shot.UpdateState(kMuzzle + Vec3(2, 0, 0), 1);  // its arm has swung
    Play(0.3f);
    ASSERT_LT(glm::distance(Vec2(offer.GetScreenPos()), Vec2(shot.GetScreenPos())), 60);
    EXPECT_EQ(Hud().CheckForShieldBlockTaps(Vec2(shot.GetScreenPos())), &shot);
    EXPECT_FALSE(Knight().IsInMeleeMode());
    EXPECT_EQ(Hud().CheckForShieldBlockTaps(Vec2(offer.GetScreenPos())), &offer);
}

TEST_F(HUDThreatIndicatorTest, OneThatAnEmptyShieldPutOutDoesNotWaitUnseenForTheNextCharge) {
    while (!Shield().IsOnCooldown()) Shield().BlockNPCAttackID(1);
    HUDThreatIndicator& ring = Threaten();
    Play(0.25f);
    EXPECT_FALSE(ring.HasJustEnded()) << "nobody has seen it";
    Play(1.25f);
    ring.OnThreatEnded();
    ASSERT_TRUE(PlayUntil([&] { return !Shield().IsOnCooldown(); }, 30));
    EXPECT_EQ(Tap(), nullptr);
}

TEST_F(HUDThreatIndicatorTest, AFiredShotCanBeBlockedUntilItArrivesOrHalfASecondIsOver) {
    struct Case {
        float secondsAfterShot;
        bool arrived, blocks;
    };
    for (const Case& c : {Case{0.4f, false, true}, {0.55f, false, false}, {0.1f, true, false}}) {
        HUDThreatIndicator& ring = Threaten();
        Play(1);
        ring.OnThreatEnded();
        Play(c.secondsAfterShot);
        EXPECT_EQ(CanvasGroup::AlphaOf(ring.Object()) > 0, c.secondsAfterShot < HUDThreatIndicator::k_fHoldTime)
            << "seen, but deaf";
        if (c.arrived) HUDThreatIndicator::OnAttackReachedPlayerShield(7);
        EXPECT_EQ(Tap() == &ring, c.blocks) << c.secondsAfterShot;
        ring.OnThreatEliminated();
    }
}

TEST_F(HUDThreatIndicatorTest, WithoutAChargeItFadesAndStaysUnblockableWhenOneComesBack) {
    const HUDThreatIndicator& ring = Threaten();
    Play(0.3f);
    Shield().GetCooldown().ConsumeCharges(Shield().GetCooldown().GetNumCharges());
    Play(0.4f);
    EXPECT_EQ(CanvasGroup::AlphaOf(ring.Object()), 0);
    Shield().GetCooldown().SetAtLeastOneCharge();
    EXPECT_EQ(Tap(), nullptr);
}

TEST_F(HUDThreatIndicatorTest, WithBlocksSwitchedOffADuelCanStillBeTakenUpOnceItsRingIsSeen) {
    AttackableObject& enemy = Spawn("UlvekWalker", {0, 0, 50});
    Hud().ToggleAbilityToBlockWithShield(false);
    const HUDThreatIndicator& shot = Threaten();
    const HUDThreatIndicator& offer = OfferDuel(&enemy);
    EXPECT_EQ(Tap(), nullptr);
    Play(0.3f);
    EXPECT_EQ(Hud().CheckForShieldBlockTaps(Vec2(offer.GetScreenPos())), &offer);
    EXPECT_EQ(Knight().GetMeleeOpponent(), &enemy);
    Step();
    EXPECT_TRUE(shot.IsRunningOrHolding());
    EXPECT_EQ(CanvasGroup::AlphaOf(shot.Object()), 0);
}

TEST_F(HUDThreatIndicatorTest, OneThatACinematicHidesTakesNoTap) {
    Threaten();
    OfferDuel(&Spawn("UlvekWalker", {0, 0, 50}));
    Play(0.3f);
    const Vec2 place(HUD::WorldToScreen(kMuzzle));
    CameraManager::GetInstance()->SwitchGameCamera("CinematicCamera", 0);
    Step(2);
    EXPECT_EQ(Hud().CheckForShieldBlockTaps(place), nullptr);
    EXPECT_FALSE(Knight().IsInMeleeMode());
}

TEST_F(HUDThreatIndicatorTest, AShotThatIsFiredBehindACinematicLeavesNoRingToTap) {
    HUDThreatIndicator& ring = Threaten();
    Play(0.3f);
    CameraManager::GetInstance()->SwitchGameCamera("CinematicCamera", 0);
    Step(2);
    ring.UpdateState(kMuzzle, 0);
    ring.OnThreatEnded();
    CameraManager::GetInstance()->SwitchGameCamera("DefaultCamera", 0);
    Step(2);
    EXPECT_EQ(Tap(), nullptr);
}

TEST_F(HUDThreatIndicatorTest, ItIsItsOwnersUntilReleasedEvenAfterItHasHiddenItself) {
    ZRPoolManager::RemovePool(*Template::Find("hud/ThreatRing"));  // so that no spare ring goes out before this one
    HUDThreatIndicator& spent = Threaten();
    Play(1);
    spent.OnThreatEnded();
    Play(2);
    EXPECT_FALSE(spent.Object().IsActive());
    EXPECT_NE(&Threaten(8), &spent);
    spent.OnThreatEliminated();
    EXPECT_EQ(&Threaten(9), &spent);
    EXPECT_TRUE(spent.IsStillBlockable());
    EXPECT_EQ(HUDThreatIndicator::ActiveInstances().size(), 2u);
}

TEST_F(HUDThreatIndicatorTest, ItGoesWithAShooterWhoDiesInTheMiddleOfHisBurst) {
    HUDThreatIndicator& ring = Threaten();
    Play(1.1f);  // the countdown is over, and the hold time begins only after the last shot
    ring.OnThreatEliminated();
    EXPECT_EQ(Tap(), nullptr);
    Play(1);
    EXPECT_TRUE(HUDThreatIndicator::ActiveInstances().empty());
}

TEST_F(HUDThreatIndicatorTest, ALapsedOfferGoesBackByItselfAndATappedOneWaits) {
    HUDThreatIndicator& lapsed = OfferDuel();
    Play(0.5f);
    lapsed.OnThreatEnded();
    Play(1);
    EXPECT_TRUE(HUDThreatIndicator::ActiveInstances().empty());

    HUDThreatIndicator& tapped = OfferDuel();
    Play(0.5f);
    ASSERT_EQ(Tap(), &tapped);
    tapped.OnThreatEnded();
    Play(1);
    EXPECT_EQ(HUDThreatIndicator::ActiveInstances().size(), 1u);
}

TEST_F(HUDThreatIndicatorTest, OnlyOneThatWasSeenCanBeTappedTooLate) {
    HUDThreatIndicator& seen = Threaten();
    Play(0.3f);
    HUDThreatIndicator& unseen = Threaten(8);
    Play(0.05f);
    seen.OnThreatEliminated();
    unseen.OnThreatEliminated();
    Play(0.25f);
    EXPECT_TRUE(seen.HasJustEnded());
    EXPECT_FALSE(unseen.HasJustEnded());
}

TEST_F(HUDThreatIndicatorTest, ARestartLeavesNoRing) {
    Threaten();
    OfferDuel();
    RestartMission();
    EXPECT_TRUE(HUDThreatIndicator::ActiveInstances().empty());
    EXPECT_EQ(Hud().GetThreatIndicatorParent().ChildCount(), 0);
}

}  // namespace hud_threat_test
