/*
 * Plays a mission frame by frame and checks that input, the walker's weapons and shield, and the
 * HUD agree. Scripts and direct calls to the input feed press buttons and fingers, Play and Step
 * let time pass, and results are read back from crosshairs, texts, threat rings, shell counts,
 * hints and tutorials. Many effects need a few frames to show, so presses are followed by steps
 * before the check. Within a test the later checks build on the state the earlier ones left, so
 * their order matters.
 */
#include <gtest/gtest.h>

#include <functional>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/UIRect.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "game/combat/AttackInfo.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/gamedata/rewards/LootCrate.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDPause.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/player/PlayerShield.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/player/crosshairs/AmmoCrosshairs.h"
#include "game/player/weapons/PlayerCarapaceWeapon.h"
#include "game/presentation/rendering/ReplicateImage.h"
#include "game/sample/WeaponRack.h"
#include "game/ui/tutorial/ZRTutorial.h"
#include "tests/support/MissionWorld.h"

namespace {

class WalkerAndHUD : public testing::Test, protected MissionWorld {
protected:
    WalkerAndHUD() {
        Start({.objects = R"(<object name="Rack"><WeaponRack/></object>)"});
        Play(1);
    }

    // Searches anew on each call and gives null while no crosshair is shown, so a result must not
    // be kept past the release of the button.
    static BaseCrosshair* Crosshair() { return HUD::GetInstance()->Object().Root().GetBelow<BaseCrosshair>(); }
    static WeaponControlState Mode() { return Player::WeaponController().State(); }

    // Delivers the attack straight to the knight, with no enemy firing it. attackerID is just a
    // name and need not belong to anything in the scene.
    void Hit(const std::string& attackerID = {}) {
        AttackInfo rocket(AttackType::GroundHeavy, AttackSource::Enemy, 1, attackerID);
        rocket.Blockable = true;
        Knight().OnAttacked(rocket);
    }
};

TEST_F(WalkerAndHUD, TheGunsCrosshairClosesOnThePointerDrainsAndFades) {
    Do("mouse at 800 300 \n mouse down Left \n step 3");
    ASSERT_TRUE(Crosshair());
    SceneObject& mark = Crosshair()->Object();
    EXPECT_GT(mark.LocalScale().x, 2);
    // The mark starts at more than twice its size and must have closed to exactly 1 by the end of
    // this. The same 2.5 s of fire leave the gauge about half full, and COOLING follows only
    // later.
    Play(2.5f);
    EXPECT_EQ(mark.LocalScale().x, 1);
    EXPECT_LT(glm::distance(mark.Get<UIRect>()->LocalToScreen({}), Input::MousePosition()), 1);
    EXPECT_NEAR(mark.FindChild("Gauge")->Get<Image>()->FillAmount(), 0.5f, 0.06f);
    Do("expect no text COOLING \n wait text COOLING within 6 \n mouse up Left \n wait 0.3");
    EXPECT_FALSE(Crosshair());
}

TEST_F(WalkerAndHUD, TheCannonsCrosshairCountsItsShellsAndTheWaitForTheNext) {
    // The short click sends off one of three shells and the held button then brings up the
    // cannon's crosshair, so 2 of 3 must be lit.
    Do("mouse at 800 300 \n mouse Right 0.2 \n wait 0.5 \n mouse down Right \n wait 1");
    ASSERT_TRUE(Crosshair() && Crosshair()->As<CannonCrosshair>());
    const auto& shells = *Crosshair()->Object().GetBelow<ReplicateImage>();
    EXPECT_EQ(std::pair(shells.litCount(), shells.numCopies()), std::pair(2, 3));

    Knight().GetPrimaryWeaponCooldown()->ConsumeCharges(2);
    Step(2);
    const SceneObject& mark = *Crosshair()->Object().FindChild("ReloadR");
    const float far = mark.LocalPosition().x;
    // These 4.5 s must carry the mark half the way from 142 to 35, which is 53.5. Comparing two
    // positions makes it unimportant where the mark stood at first.
    Play(4.5f);
    EXPECT_NEAR(far - mark.LocalPosition().x, (142 - 35) / 2.f, 2);
}

TEST_F(WalkerAndHUD, APressIsToldThatItsWeaponRestsUntilThatIsBack) {
    // Of the four flags, a false first one puts the weapons on hold altogether; with it true, a
    // false second one holds back just the cannon.
    const auto give = [&](const char* features) { Knight().SetGameFeaturesData(nullptr, features); };
    for (const char* button : {"Left", "Right"}) {
        give("false,false,false,true");
        Do("mouse at 800 300 \n step 3 \n expect no text \"Weapons on hold\"");
        Do(std::string("mouse ") + button + " 0.1 \n step 2 \n expect text \"Weapons on hold\"");
        give("true,false,false,true");
        Do("step 2 \n expect no text \"Weapons on hold\"");
    }
    // The cannon is asked for by the right button or by a second finger while the first rests.
    // Both must bring the narrower message.
    for (const char* reach : {"mouse Right 0.1", "finger 0 at 640 300 \n wait 0.5 \n finger 1 at 700 300"}) {
        give("true,false,false,true");
        Do(std::string(reach) + "\n step 3 \n expect text \"Cannon on hold\" \n expect no text \"Weapons on hold\"");
        give("true,true,false,true");
        Do("step 2 \n expect no text \"Cannon on hold\"");
    }
}

TEST_F(WalkerAndHUD, BesideTheGunTheRightButtonIsToldThatTheCannonReloads) {
    // With no shells left, firing the gun alone says nothing of it; the right button brings the
    // message while the gun keeps its mode.
    Knight().GetPrimaryWeaponCooldown()->ConsumeCharges(3);
    Do("mouse at 800 300 \n mouse down Left \n wait 0.5 \n expect no text RELOADING");
    Do("mouse Right 0.1 \n step 2 \n expect text RELOADING \n expect weapons BasicShooting");
}

TEST_F(WalkerAndHUD, NeitherMouseButtonShootsThroughAButton) {
    int taps = 0;
    const Subscription tapped = Knight().m_onTapDel.Listen([&] { ++taps; });
    InputFeed::MoveMouse(HUD::GetInstance()->GetPauseButton()->Object().Get<UIRect>()->ScreenRect().Center());
    // The loop releases neither button, so both are still down when the pointer slides off later,
    // and that must not start a shot.
    for (const MouseButton button : {MouseButton::Right, MouseButton::Left}) {
        InputFeed::Set(button, true);
        Step(3);
        EXPECT_EQ(Mode(), WeaponControlState::Idle);
    }
    EXPECT_EQ(taps, 0);
    InputFeed::MoveMouse({800, 300});
    Play(0.5f);
    EXPECT_EQ(Mode(), WeaponControlState::Idle) << "who slides off it has thought better of it";

    // Where a match or a lesson has taken it away, the corner belongs to the fight.
    HUD::GetInstance()->GetPauseButton()->ToggleButton(false);
    Step(3);
    EXPECT_FALSE(HUD::GetInstance()->IsTouchOverHUDButton(Input::MousePosition()));
}

TEST_F(WalkerAndHUD, ATapOnAThreatBlocksItInPlaceOfShootingUnlessTheWalkerHasFallen) {
    // Brings up a ring for the given attack and taps it. The position is read just before the
    // touch, because the ring is placed by a point in the world and has had 0.25 s to settle.
    const auto tapRing = [&](int attackID) {
        HUDThreatIndicator& ring = *HUD::GetInstance()->AllocThreatIndicator();
        ring.OnThreatStart(attackID, 2);
        ring.UpdateState({6, 2, 40}, 0.9f);
        Play(0.25f);
        InputFeed::SetFinger(0, Vec2(ring.GetScreenPos()));
        Step(3);
        InputFeed::LiftFinger(0);
    };
    tapRing(5);
    EXPECT_TRUE(Knight().GetShield()->IsAttackBlocked(5));
    EXPECT_EQ(Mode(), WeaponControlState::Idle);
    EXPECT_EQ(GameData::GetInstance().GetStatTracker().GetValue(PlayerShield::kBlocksStat), 1);

    Do("mouse down Left \n wait 0.5 \n expect weapons BasicShooting \n mouse up Left");

    Do("fell the knight");
    // A new id, so that the block of attack 5 cannot stand in for this one.
    tapRing(6);
    EXPECT_FALSE(Knight().GetShield()->IsAttackBlocked(6));
}

TEST_F(WalkerAndHUD, ATapThatIsTooLateForARingOrACrateSendsOffNoShellButALaterOneDoes) {
    // Taps for three frames with the left mouse button or with finger 1. The right button and
    // finger 0 belong to the caller, who holds them to have the cannon ready.
    const auto tap = [this](bool mouse, Vec2 place) {
        if (mouse) {
            InputFeed::MoveMouse(place);
            InputFeed::Set(MouseButton::Left, true);
        } else {
            InputFeed::SetFinger(1, place);
        }
        Step(3);
        InputFeed::LiftFinger(1);
        InputFeed::Set(MouseButton::Left, false);
        Play(0.1f);
    };
    const auto threaten = [this]() -> HUDThreatIndicator& {
        HUDThreatIndicator& ring = *HUD::GetInstance()->AllocThreatIndicator();
        ring.OnThreatStart(5, 1);
        ring.UpdateState({6, 2, 40}, 0.9f);
        Play(0.25f);
        return ring;
    };
    const AttackableObject& enemy = Spawn("UlvekWalker", {6, 0, 40});
    // Three ways for a target to end just before the tap: its ring is blocked, its ring runs out
    // and fades, or the crate is collected. Each returns the screen point where the target was,
    // for the tap to aim at.
    const std::function<Vec2()> ends[] = {
        [&] {
            HUDThreatIndicator& blocked = threaten();
            EXPECT_TRUE(blocked.ThreatBlocked());
            return Vec2(blocked.GetScreenPos());
        },
        [&] {
            HUDThreatIndicator& fired = threaten();
            fired.UpdateState({6, 2, 40}, 0);
            fired.OnThreatEnded();
            Play(HUDThreatIndicator::k_fHoldTime + 0.15f);  // by now it has faded, too
            return Vec2(fired.GetScreenPos());
        },
        [&] {
            LootCrate& crate = *ZRPoolManager::AllocFromPool(*Template::Find("LootCrateQ2")).Get<LootCrate>();
            crate.Spawn(nullptr, enemy);
            crate.Collect();
            return Vec2(Camera::Main()->WorldToScreen(crate.CollectedAt()));
        }};
    PlayerCooldown& shells = *Knight().GetPrimaryWeaponCooldown();
    for (const bool mouse : {false, true}) {
        for (const auto& end : ends) {
            Do(mouse ? "mouse at 640 300 \n mouse down Right \n wait 0.25" : "finger 0 at 640 300 \n wait 0.25");
            // Runs before the shells are counted, because it may let time pass in which some come
            // back. One shell must then be loaded, or the second tap would have nothing to spend.
            const Vec2 place = end();
            shells.SetAtLeastOneCharge();
            const int loaded = shells.GetNumCharges();
            tap(mouse, place);
            // With 2 shells loaded, the immediate tap must leave 2. After another 0.3 s the same
            // spot no longer swallows taps, and the next one leaves 1.
            EXPECT_EQ(shells.GetNumCharges(), loaded);
            Play(0.3f);
            tap(mouse, place);
            EXPECT_EQ(shells.GetNumCharges(), loaded - 1);
            Do("finger 0 up \n mouse up Right \n wait 1");
        }
    }
}

TEST_F(WalkerAndHUD, WhoeverTapsARingSeveralTimesAndHoldsFiresTheGun) {
    for (const int taps : {1, 2, 3, 4}) {
        HUDThreatIndicator& ring = *HUD::GetInstance()->AllocThreatIndicator();
        ring.OnThreatStart(taps, 1);
        ring.UpdateState({6, 2, 40}, 0.9f);
        Play(0.25f);
        // A tap is 0.08 s down and 0.12 s up, so four take 0.8 s. However many came before, the
        // press held afterwards must start the gun.
        for (int tap = 0; tap < taps; ++tap) {
            InputFeed::SetFinger(0, Vec2(ring.GetScreenPos()));
            Play(0.08f);
            InputFeed::LiftFinger(0);
            Play(0.12f);
        }
        InputFeed::SetFinger(0, Vec2(ring.GetScreenPos()));
        Play(0.5f);
        EXPECT_EQ(Mode(), WeaponControlState::BasicShooting) << taps;
        InputFeed::LiftFinger(0);
        Play(5);  // for the shield's next charge
    }
}

TEST_F(WalkerAndHUD, FiveHitsThatCouldHaveBeenBlockedBringAHintForThreeSeconds) {
    const SceneObject& hint = Find("Gameplay/NoShield");
    for (int hit = 0; hit < 5; ++hit) {
        EXPECT_FALSE(hint.IsActive());
        Hit();
    }
    // 2.9 s and another 0.2 s put the two checks on either side of the 3 s.
    Play(2.9f);
    EXPECT_TRUE(hint.IsActive());
    Play(0.2f);
    EXPECT_FALSE(hint.IsActive());

    // A cutscene may hide the walker meanwhile.
    for (int hit = 0; hit < 5; ++hit) Hit();
    EXPECT_TRUE(hint.IsActive());
    // Hiding the walker and showing it again must not strand the hint; it still has to go on time.
    Knight().Toggle(false);
    Knight().Toggle(true);
    Play(3.1f);
    EXPECT_FALSE(hint.IsActive());

    for (int hit = 0; hit < 5; ++hit) Hit();
    Do("fell the knight \n step 2");
    EXPECT_FALSE(hint.IsActive());
}

TEST_F(WalkerAndHUD, ThreeMissedBlocksInARowBringTheShieldsTutorial) {
    Knight().m_bEnableShooting = false;  // as in a cutscene, where nobody could have blocked them
    for (int miss = 0; miss < 3; ++miss) Knight().GetShield()->OnFailedToBlockAttack();
    Knight().m_bEnableShooting = true;
    PlayerCooldown& charges = Knight().GetShield()->GetCooldown();
    charges.ConsumeCharges(99);  // nor with an empty shield
    for (int miss = 0; miss < 3; ++miss) Knight().GetShield()->OnFailedToBlockAttack();
    charges.SetAtLeastOneCharge();
    // Three counted misses are needed. The check before each shows that the six above did not
    // count, since even one of them would have brought the tutorial a miss early.
    for (int miss = 0; miss < 3; ++miss) {
        EXPECT_FALSE(Host().GetActivetutorial());
        Knight().GetShield()->OnFailedToBlockAttack();
    }
    // The Ref turns false once its tutorial is gone, which shows that three further misses put a
    // new one in its place.
    const Ref<ZRTutorial> first = Host().GetActivetutorial();
    EXPECT_TRUE(first);
    for (int miss = 0; miss < 3; ++miss) Knight().GetShield()->OnFailedToBlockAttack();
    EXPECT_FALSE(first);
    EXPECT_TRUE(Host().GetActivetutorial());
}

TEST_F(WalkerAndHUD, TheShoulderWeaponIsTaughtOnceWhenItIsLoadedAndHasAnAttackerToTryItOn) {
    const auto tutorials = [] { return Scenes::FindAll<ZRTutorial>().size(); };
    const size_t before = tutorials();
    Spawn("UlvekGrunt", {5, 0, 40});
    // From here each hit lacks one condition: first the weapon, then an attacker in the scene,
    // then permission to shoot, then a full charge. The count is checked once for the four
    // together.
    Hit("UlvekGrunt");
    Do("win RS01 \n win RS02 \n win RS03 \n win RS04");
    Hit("Gone");
    Knight().m_bEnableShooting = false;
    Hit("UlvekGrunt");
    Knight().m_bEnableShooting = true;
    PlayerCooldown& charges = Knight().m_CarapaceWeapon->GetCooldown();
    charges.ConsumeCharge();
    Hit("UlvekGrunt");
    EXPECT_EQ(tutorials(), before);
    while (!charges.IsFull()) charges.Process(1, true, false);
    // The other conditions are met by now, so having no hit points must alone hold the tutorial
    // back.
    Knight().AddHP(-Knight().GetHP());
    Hit("UlvekGrunt");
    EXPECT_EQ(tutorials(), before) << "the knight is about to fall";
    Knight().AddHP(Knight().GetInitialHP());
    // Two hits with all conditions met give one tutorial, and the player's data remembers that it
    // was shown.
    Hit("UlvekGrunt");
    Hit("UlvekGrunt");
    EXPECT_EQ(tutorials(), before + 1);
    EXPECT_TRUE(GameData::GetInstance().GetPlayerData().GetHasFirstTimeUseCarapaceDynamicTutBeenShown());
}

}  // namespace
