#include "game/hud/HUD.h"

#include "engine/render/Camera.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/hud/HUDLockedTarget.h"
#include "game/hud/HUDPause.h"
#include "game/hud/InGameUIBackground.h"
#include "game/hud/InGameUIBanners.h"
#include "game/hud/TutorialHUD.h"
#include "game/mission/score/ScoreData.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/player/crosshairs/BaseCrosshair.h"
#include "game/player/melee/EMeleeOutcomeType.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/ui/screens/UIScreen.h"
#include "tests/support/HUDWorld.h"

namespace hud_test {

using Style = HUDCombatText::Style;
constexpr Vec3 kAhead{6, 2, 40};

class HUDTest : public testing::Test, protected HUDWorld {
protected:
    static std::vector<TextLabel*> Numbers() { return Hud().GetThreatIndicatorParent().GetAllBelow<TextLabel>(); }
    static void Film(std::string_view camera) { CameraManager::GetInstance()->SwitchGameCamera(camera, 0); }
};

TEST_F(HUDTest, ABeamsHitsAddUpUntilItPausesOrChangesItsTarget) {
    Start({});
    AttackableObject &tank = Spawn("UlvekMortarTank", {0, 0, 60}), &hauler = Spawn("UlvekHauler", {20, 0, 60});
    const auto hit = [&](AttackableObject& unit, float secondsLater) {
        Play(secondsLater);
        Hud().SpawnCombatText(kAhead, 10, Style::ContinuousStream, false, &unit);
        return Numbers().back()->Text();
    };
    EXPECT_EQ(hit(tank, 0), "10");
    EXPECT_EQ(hit(tank, 0.4f), "20");
    EXPECT_GT(Numbers().back()->FontSize(), 38);
    EXPECT_EQ(hit(tank, 0.6f), "10");
    EXPECT_EQ(hit(hauler, 0.1f), "10");

    // In slow motion the number is gone, and may be another hit's, before the stream's half second is over.
    Time::SetScale(0.1f);
    Play(0.6f);
    ASSERT_TRUE(Numbers().empty());
    for (int i = 0; i < 3; ++i) Hud().SpawnCombatText(kAhead, 5, Style::Default, false, &tank);
    EXPECT_EQ(hit(hauler, 0), "10");
    EXPECT_EQ(Numbers().size(), 4u);
}

TEST_F(HUDTest, ACriticalNumberIsLargerLastsLongerAndStandsStillWithTheGame) {
    Start({});
    Hud().SpawnCombatText(kAhead, 240, Style::Default, true, nullptr);
    const TextLabel& number = *Numbers().at(0);
    EXPECT_EQ(number.FontSize(), 75);
    EXPECT_LT(number.GetColor().b, 0.1f);
    const float start = number.Object().Position().y;
    Play(1.3f);
    const Vec3 risen = number.Object().Position();
    EXPECT_GT(risen.y, start + 100);
    Time::SetScale(0);
    Play(2);
    EXPECT_NEAR(number.Object().Position().y, risen.y, 1);
    Time::SetScale(1);
    Play(0.3f);
    EXPECT_TRUE(Numbers().empty());
}

TEST_F(HUDTest, AFloatingTextFadesInItsSecondSecond) {
    Start({});
    Hud().SpawnFloatingText("Salvage", Color::White(), {900, 500});
    Play(0.95f);
    EXPECT_EQ(Numbers().at(0)->RendererAlpha(), 1);
    Play(0.55f);
    EXPECT_NEAR(Numbers().at(0)->RendererAlpha(), 0.5f, 0.03f);
    Play(0.6f);
    EXPECT_TRUE(Numbers().empty());
}

TEST_F(HUDTest, ALockMarkFollowsItsUnitAndStaysWhereThatDied) {
    Start({});
    AttackableObject& tank = Spawn("UlvekMortarTank", {10, 0, 50});
    HUDLockedTarget& mark = *Hud().AllocLockedTargetIndicator();
    mark.Init(tank.GetRef());
    mark.Pulse(3);
    Play(0.3f);
    EXPECT_EQ(Numbers().at(0)->Text(), "3");
    const Vec2 place = UIRect::Of(mark.Object()).ScreenRect().Center();
    EXPECT_LT(glm::distance(place, OnScreen(tank)), 5);
    tank.DespawnNow();
    Step();
    Spawn("UlvekMortarTank", {-15, 0, 50});
    Step(2);
    EXPECT_LT(glm::distance(UIRect::Of(mark.Object()).ScreenRect().Center(), place), 1);
}

TEST_F(HUDTest, ACrosshairKeepsItsLookAndIsTakenAnewAfterAllWereRemoved) {
    Start({});
    const auto aim = [&](HUD::ECrosshairType type) {
        Hud().SetCrosshairState({.type = type, .active = true, .screenPos = {600, 400}});
        Step();
        const auto shown = Find("Gameplay/Crosshairs").GetAllBelow<BaseCrosshair>();
        return shown.size() == 1 ? shown[0]->Object().Name() : "";
    };
    const std::string gun = aim(HUD::ECrosshairType::MachineGun);
    ASSERT_NE(gun, "");
    EXPECT_EQ(aim(HUD::ECrosshairType::BattleCannon), gun);
    Hud().DespawnAllCrosshairs();
    EXPECT_TRUE(aim(HUD::ECrosshairType::BattleCannon).starts_with("BattleCannon"));
}

TEST_F(HUDTest, ACinematicTakesThePlaceOfTheGaugesAndHoldsBackTheWarningOfAWornKnight) {
    Start({});
    GameData::GetInstance().GetPlayerData().SetStructuralIntegrity(0.1f);
    Hud().LateInit();
    const auto warnsWithin = [&](float seconds) {
        return PlayUntil([&] { return Get<Image>("Upright/Fill").GetColor().g == 0; }, seconds);
    };
    EXPECT_FALSE(warnsWithin(1.9f));
    Film("CinematicCamera");
    EXPECT_FALSE(warnsWithin(3));
    EXPECT_TRUE(Shows("HUD/Letterbox") && !Shows("HUD/Gameplay"));
    Film("DefaultCamera");
    EXPECT_TRUE(warnsWithin(0.1f));
    EXPECT_TRUE(!Shows("HUD/Letterbox") && Shows("HUD/Gameplay"));
    Play(3.1f);
    EXPECT_FALSE(warnsWithin(1));
}

TEST_F(HUDTest, WhatACinematicHasHiddenDoesNotFlashUpAfterIt) {
    Start({});
    Hud().SetCrosshairState({.active = true, .screenPos = {600, 400}, .zoomTimer = 1});
    Hud().SpawnCombatText(kAhead, 240, Style::Default, false, nullptr);
    Step();
    Hud().SetCrosshairState({});
    Film("CinematicCamera");
    Step(2);
    Hud().SpawnCombatText(kAhead, 240, Style::Default, false, nullptr);  // of a shell that was still in the air
    Play(2);
    Film("DefaultCamera");
    Step(2);
    EXPECT_TRUE(Shows("HUD/Gameplay"));
    EXPECT_TRUE(Numbers().empty());
    EXPECT_TRUE(Find("Gameplay/Crosshairs").GetAllBelow<BaseCrosshair>().empty());
}

TEST_F(HUDTest, ThePrologueHidesScoreHealthAndShield) {
    Start({.level = "FD01"});
    Hud().ToggleShieldAmmoHint(true);
    for (const char* part : {"ScoreBox/Score", "ScoreBox/Time", "Vitals/Health", "Vitals/Shield", "Gameplay/NoShield"})
        EXPECT_FALSE(Shows(part)) << part;
}

TEST_F(HUDTest, TheProloguesBonusesPassUnseenAndAreNotLeftForTheNextMission) {
    Start({.level = "FD01"});
    ScoreData& score = ScoreData::GetInstance();
    for (EScoreEvent event : {EScoreEvent::Execution, EScoreEvent::SwiftDeath})
        score.ScoreEvent(event, "UlvekMortarTank");
    ASSERT_TRUE(score.GetCurrentScoreEventPopup());
    Play(8);
    EXPECT_FALSE(score.GetCurrentScoreEventPopup());
}

TEST_F(HUDTest, TheLastKillsBonusIsNotShownInTheNextMission) {
    Start({});
    ScoreData::GetInstance().ScoreEvent(EScoreEvent::Execution, "UlvekMortarTank");
    ASSERT_TRUE(ScoreData::GetInstance().GetCurrentScoreEventPopup());
    RestartMission();
    EXPECT_FALSE(ScoreData::GetInstance().GetCurrentScoreEventPopup());
}

TEST_F(HUDTest, DeveloperSettingsHideItAndDrawTheSafeZone) {
    GameData::GetInstance().HideHUD = GameData::GetInstance().ShowGameplaySafezone = true;
    Start({});
    for (const char* part : {"Vitals/Health", "Dialogue/Pause"}) EXPECT_EQ(CanvasGroup::AlphaOf(Find(part)), 0) << part;
    EXPECT_NEAR(Get<UIRect>("Line_Left").ScreenRect().x, 0.1f * Screen::Width(), 1);
    EXPECT_NEAR(Get<UIRect>("Block_Bottom").ScreenRect().height, 0.1f * Screen::Height(), 1);
}

TEST_F(HUDTest, TheNoticeOfSilentGunsFadesInItsThirdSecondAndOnlyBeginnersGetIt) {
    Start({});
    Knight().m_bEnableShooting = false;
    Hud().TriggerMeleeWeaponsDisabledText();
    Time::SetScale(0);
    Play(2.5f);
    EXPECT_NEAR(Get<TextLabel>("Gameplay/NoWeapons/Text").RendererAlpha(), 0.5f, 0.03f);
    Play(0.6f);
    EXPECT_FALSE(Shows("Gameplay/NoWeapons"));
    Do("set player past HB01");
    Hud().TriggerMeleeWeaponsDisabledText();
    EXPECT_FALSE(Shows("Gameplay/NoWeapons"));
}

TEST_F(HUDTest, TheDuelsBarClosesInAndNamesTheOutcome) {
    struct Case {
        EMeleeOutcomeType outcome;
        bool detailed;
        float at;
        const char* says;
    };
    Start({});
    Hud().SetMeleeMode(true);
    EXPECT_FALSE(Shows("Gameplay/Weapons"));
    for (const Case& c : {Case{EMeleeOutcomeType::Critical, true, 0, "CRITICAL HIT"},
                          {EMeleeOutcomeType::Hit, true, 0.15f, "HIT"},
                          {EMeleeOutcomeType::ExtremelyEarly, true, 0.99f, "FAR TOO EARLY"},
                          {EMeleeOutcomeType::Late, true, -0.2f, "TOO LATE"},
                          {EMeleeOutcomeType::Early, false, 0.5f, "MISS"}}) {
        Hud().SetDetailedMeleeDescriptionActive(c.detailed);
        Hud().InitMeleeTimingIndicator(false, 0.2f, 0.1f);
        Hud().UpdateMeleeTimingIndicator(c.at);
        Step();
        EXPECT_NEAR(Get<UIRect>("Root/Bar/Window").Width() / Get<UIRect>("Root/Bar/Critical").Width(), 2, 0.01f);
        EXPECT_NEAR(Find("Root/Bar/Right").LocalPosition().x, c.at / 0.4f * Get<UIRect>("Root/Bar/Window").Width(), 1);
        Hud().UpdateMeleeTimingIndicator(c.at);
        Hud().SetMeleeTimingIndicatorResult(c.outcome);
        Play(1.4f);
        EXPECT_EQ(Get<TextLabel>("Banner/Label").Text(), c.says);
        EXPECT_EQ(CanvasGroup::AlphaOf(Find("Bar/Banner")), 1) << c.says;
        Play(0.7f);
        EXPECT_FALSE(Shows("Root/Bar/Window"));
    }

    Hud().InitMeleeTimingIndicator(true, 0.2f, 0.1f);
    Hud().UpdateMeleeTimingIndicator(0.5f);
    Step();
    EXPECT_TRUE(Reads("strikes first") && !Shows("Root/Bar/Window"));
    Hud().InitMeleeTimingIndicator(false, 0.2f, 0.1f);
    Step();
    EXPECT_FALSE(Shows("Root/Bar/Window"));  // it is too early to strike
}

TEST_F(HUDTest, ATapOnThePauseButtonPausesAndFiresNothing) {
    Start({});
    for (const char* size : {"size 1280 720", "size 1024 768"}) {
        Do(size);
        Do("step 3 \n finger 0 at Dialogue/Pause \n wait 0.2");
        EXPECT_EQ(PlayerWeaponControl::GetInstance().State(), WeaponControlState::Idle) << size;
        Do("finger 0 up \n wait screen PauseMenu \n tap Resume \n wait mission Active");
    }
}

TEST_F(HUDTest, EscapePausesOnlyWhenItWasPressedInPlayAndTheButtonIsThere) {
    Start({});
    Do("key Escape \n wait sound UI_Nav within 0.2 \n wait screen PauseMenu");
    Do("key Escape 1.5 \n wait 0.5 \n expect mission Active");

    HUDPause& button = *Hud().GetPauseButton();
    button.ToggleButton(false);
    button.ToggleButton(true);  // in mid-change
    Do("step 2 \n key Escape \n wait 0.5 \n expect mission Active \n key down Escape \n step 2");
    button.ToggleButton(true);
    Do("step 2 \n key up Escape \n step 2 \n expect mission Paused");
}

TEST_F(HUDTest, TheCameraRestsWhileTheBackdropCoversAll) {
    Start({});
    const Camera& camera = *CameraManager::GetInstance()->GetMainCamera();
    InGameUIBackground::GetInstance()->ShowImmediately();
    Step(2);
    EXPECT_TRUE(camera.IsEnabled());
    Step();
    EXPECT_FALSE(camera.IsEnabled());
    InGameUIBackground::GetInstance()->FadeOut();
    Step();
    EXPECT_TRUE(camera.IsEnabled());
}

TEST_F(HUDTest, TheBannerSlidesInFromItsSideForAScreenThatUsesIt) {
    Start({});
    Get<UIScreen>("PauseMenu").UsesInGameUIBanners = true;
    Host().PauseButtonPressed();
    InGameUIBanners::GetInstance()->SetBannerMode(InGameUIBanners::BannerMode::Failure, true);
    const UIRect& strip = Get<UIRect>("Banners/Strip");
    EXPECT_GE(strip.ScreenRect().x, Screen::Width());
    Play(1);
    EXPECT_NEAR(strip.ScreenRect().x + strip.ScreenRect().width, Screen::Width(), 1);
    EXPECT_TRUE(Reads("DEFEAT"));
    EXPECT_GT(Find("Strip/Label").PointToWorld({1, 0, 0}).x, Find("Strip/Label").Position().x);  // not mirrored
    Do("tap Resume \n wait 1 \n expect no text DEFEAT");
}

TEST_F(HUDTest, ARestartClearsWhatABrokenOffTutorialLeft) {
    Start({});
    PlayerWeaponControl& control = PlayerWeaponControl::GetInstance();
    TutorialHUD& overlay = *TutorialHUD::GetInstance();
    Hud().ToggleAbilityToBlockWithShield(false);
    Hud().ToggleTryAlternativeWeapons(true);
    Hud().ToggleCooldownSetOutOfAmmo(SelectedWeaponType::PrimaryCannon, true, true);
    control.m_playerZoomingAllowed = false;
    control.m_defaultWeaponInputOnlyAllowedInsideLargeFocusCircle = true;
    overlay.ToggleBackgroundWithHole(true, {600, 400});
    overlay.ToggleShieldTapInfo(true, {600, 400});
    overlay.ToggleWeaponFingerAnim(true, {600, 400}, TutorialWeaponType::GatlingCannon);
    overlay.ToggleMeleeBarInteraction(true);
    overlay.ToggleFullScreenVignette(true, "STRHUD_DEFEAT");
    Play(1);

    RestartMission();
    EXPECT_TRUE(Hud().IsAllowedToBlockWithShield());
    EXPECT_TRUE(control.m_playerZoomingAllowed);
    EXPECT_FALSE(control.m_defaultWeaponInputOnlyAllowedInsideLargeFocusCircle);
    EXPECT_FALSE(Reads("use another") || Reads("RELOADING"));
    EXPECT_TRUE(overlay.Object().GetAllBelow<Graphic>().empty());
}

TEST_F(HUDTest, AdviceTakesItsNumberAndStaysOnTheScreen) {
    Start({});
    TutorialHUD& overlay = *TutorialHUD::GetInstance();
    overlay.ToggleLargeTopDialog(true, "STR_NPOINTS", 3);
    EXPECT_EQ(Get<TextLabel>("TutorialHUD/Top/Text").Text(), "+3");
    overlay.ToggleLargeTopDialog(true, "STR_NPOINTS");
    EXPECT_EQ(Get<TextLabel>("TutorialHUD/Top/Text").Text(), "+{0:n0}");

    for (const Vec2& place : {Vec2(10, 10), Screen::Size() - 10.f}) {
        overlay.ToggleInfoDialogOverTarget(true, place, "STRHUD_AID_BLOCK");
        Step(2);
        const Rect bubble = Get<UIRect>("OverTarget/Bubble").ScreenRect();
        EXPECT_TRUE(Screen::Area().Contains({bubble.x, bubble.y}));
        EXPECT_TRUE(Screen::Area().Contains({bubble.x + bubble.width, bubble.y + bubble.height}));
        EXPECT_GT(std::abs(bubble.Center().y - place.y), bubble.height);
    }
}

TEST_F(HUDTest, AdviceOverATargetLeavesTheRadioFree) {
    Start({});
    const Rect radio = Get<UIRect>("Radio/Left").ScreenRect();
    for (float height : {0.3f, 0.5f, 0.6f, 0.7f, 0.9f}) {
        TutorialHUD::GetInstance()->ToggleInfoDialogOverTarget(true, Screen::Size() * Vec2(0.25f, height),
                                                               "STRHUD_AID_BLOCK");
        Step(2);
        const Rect bubble = Get<UIRect>("OverTarget/Bubble").ScreenRect();
        EXPECT_GT(std::abs(bubble.Center().y - radio.Center().y), (bubble.height + radio.height) / 2) << height;
    }
}

}  // namespace hud_test
