#include <fmt/format.h>

#include "game/combat/AttackInfo.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/hud/HUDCooldown.h"
#include "game/hud/HUDFloatingHealthBars.h"
#include "game/hud/HUDFuryMeter.h"
#include "game/hud/HUDFuryWinningIcon.h"
#include "game/hud/HUDMPMeleeWarning.h"
#include "game/hud/HUDObjective.h"
#include "game/items/ItemEnums.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/player/Player.h"
#include "game/player/PlayerShield.h"
#include "game/presentation/rendering/ReplicateImage.h"
#include "tests/support/HUDWorld.h"
#include "tests/support/Match.h"

namespace hud_gauges_test {

class HUDGaugesTest : public testing::Test, protected HUDWorld {
protected:
    HUDGaugesTest() {
        Start({});
        Play(0.3f);
    }

    void SetHealth(float share) { Knight().m_fCurrentHP = share * Knight().GetInitialHP(); }
    bool HearsWithin(const std::string& sound, float seconds) {
        return PlayUntil([&] { return Holds("sound " + sound); }, seconds);
    }
    float EdgeGlow() const { return Get<Image>("Gameplay/Edges").GetColor().a; }
};

TEST_F(HUDGaugesTest, HealthGlidesButIsTrueAtOnceInANewMission) {
    SetHealth(0.5f);
    Play(0.5f);
    EXPECT_NEAR(FillOf("Upright/Fill"), 0.68f, 0.02f);
    Play(3);
    EXPECT_NEAR(FillOf("Upright/Fill"), 0.5f, 0.01f);
    Hud().Reset();
    SetHealth(0.9f);
    Step();
    EXPECT_NEAR(FillOf("Upright/Fill"), 0.9f, 0.01f);
}

TEST_F(HUDGaugesTest, TheAlarmGrowsUrgentOnceAndStaysSoAfterHealing) {
    SetHealth(0.3f);
    EXPECT_TRUE(HearsWithin("HUD_Health_Low", 1.2f));
    EXPECT_GT(EdgeGlow(), 0.1f);
    SetHealth(0.1f);
    EXPECT_TRUE(HearsWithin("HUD_Health_Critical", 0.8f));
    SetHealth(0.6f);
    Play(1);
    EXPECT_FALSE(HearsWithin("HUD_Health_Critical", 2));
    EXPECT_EQ(EdgeGlow(), 0);
    SetHealth(0.3f);
    EXPECT_FALSE(HearsWithin("HUD_Health_Critical", 0.9f));
    EXPECT_TRUE(HearsWithin("HUD_Health_Critical", 0.3f));
}

TEST_F(HUDGaugesTest, OnlyAHeavyHitThatGetsThroughFlashesTheEdges) {
    struct Case {
        AttackHitFlash kind;
        bool blocked, flashes, shakes;
    };
    const UIRect& bar = Get<UIRect>("Vitals/Health");
    const Vec2 rest = bar.AnchoredPosition();
    for (const Case& c : {Case{AttackHitFlash::Standard, false, true, true},
                          {AttackHitFlash::Standard, true, false, true},
                          {AttackHitFlash::Small, false, false, true},
                          {AttackHitFlash::Off, false, false, false}}) {
        AttackInfo attack;
        attack.HitFlash = c.kind;
        attack.Blocked = c.blocked;
        Hud().TriggerHitFlash(&attack);
        Step();
        EXPECT_EQ(EdgeGlow() > 0.5f, c.flashes);
        EXPECT_EQ(PlayUntil([&] { return glm::distance(bar.AnchoredPosition(), rest) > 1; }, 0.2f), c.shakes);
        Play(1.1f);
    }
}

TEST_F(HUDGaugesTest, AHurtEnemyGetsItsBarsUntilItIsGone) {
    AttackableObject& tank = Spawn("UlvekMortarTank", {10, 0, 50});
    tank.m_fCurrentHP /= 2;
    AttackableObjectManager::AttackableHealthbarCandidate(100, tank);
    Play(0.5f);
    EXPECT_TRUE(Reads(fmt::format("Lv {}", tank.GetLevel())));
    EXPECT_TRUE(Get<Image>("Badge/Ulvek").IsEnabled() && !Get<Image>("Badge/Zovov").IsEnabled());
    EXPECT_NEAR(FillOf("EnemyBar/Root/Bar/Fill"), 0.515f, 0.01f);
    const auto bars = Find("Gameplay/Bars").GetAllBelow<HUDFloatingHealthBar>();
    ASSERT_EQ(bars.size(), 1u);
    EXPECT_NEAR(UIRect::Of(bars[0]->Object()).ScreenRect().Center().x, OnScreen(tank).x, 10);

    Kill("UlvekMortarTank");
    EXPECT_TRUE(PlayUntil([&] { return !Shows("EnemyBar/Root"); }));
    EXPECT_EQ(Find("Gameplay/Bars").ChildCount(), 0);
}

TEST_F(HUDGaugesTest, AFloatingBarOutlastsItsLastHitByASecondAndAHalf) {
    Get<HUDFloatingHealthBars>("Gameplay/Bars").ActivateBar(Spawn("UlvekMortarTank", {10, 0, 50}).GetRef());
    Play(1.25f);
    EXPECT_NEAR(CanvasGroup::AlphaOf(Find("Gameplay/Bars").Child(0)), 0.5f, 0.05f);
    Play(0.3f);
    EXPECT_EQ(Find("Gameplay/Bars").ChildCount(), 0);
}

TEST_F(HUDGaugesTest, EveryWeaponHasItsOwnDialAndAStrangerTakesTheUsualOne) {
    using enum ItemSubType;
    const std::pair<const char*, std::vector<ItemSubType>> slots[] = {
        {"Weapons/Gun", {Brennet, Scorva, Rovededu}},
        {"Weapons/Cannon", {BattleCannon, ThermalCannon, GatlingCannon, LightningCannon}},
        {"Weapons/Carapace", {RocketLauncher, MissileLauncher, AutoCannon}}};
    for (const auto& [path, weapons] : slots) {
        HUDCooldownSet& set = Get<HUDCooldownSet>(path);
        for (ItemSubType weapon : weapons) {
            EXPECT_EQ(set.SelectWeapon(weapon)->Object().Name(), EnumName(weapon));
            EXPECT_EQ(set.Object().GetAllBelow<HUDCooldown>().size(), 1u);
        }
        EXPECT_EQ(set.SelectWeapon(Helm)->Object().Name(), EnumName(weapons.front()));
        EXPECT_EQ(set.SelectWeapon(None), nullptr);
        EXPECT_FALSE(Shows(path));
    }
}

TEST_F(HUDGaugesTest, EachKindOfDialDrawsTheSameChargesInItsOwnWay) {
    PlayerCooldown charges;
    charges.Init(3, 4);
    charges.ConsumeCharges(2);
    const auto dial = [&](const std::string& path) {
        Get<HUDCooldown>(path).Process(&charges);
        return std::pair(FillOf(path + "/Face/Fill"), Get<Image>(path + "/Face/Icon").GetColor().g < 0.5f);
    };
    EXPECT_EQ(dial("Cannon/BattleCannon"), std::pair(0.f, false));
    for (const float seconds : {0.f, 3.f}) charges.Process(seconds, true, false);
    for (const std::string cannon : {"BattleCannon", "ThermalCannon", "GatlingCannon", "LightningCannon"}) {
        EXPECT_EQ(dial("Cannon/" + cannon), std::pair(0.75f, false)) << cannon;
        EXPECT_EQ(Get<ReplicateImage>(cannon + "/Shells").litCount(), 1);
    }
    EXPECT_EQ(dial("Carapace/RocketLauncher"), std::pair(1.75f / 3, true));
    EXPECT_EQ(dial("Gun/Brennet"), std::pair(1.75f / 3, false));
    Get<HUDCooldown>("Vitals/Shield").Process(&charges);
    EXPECT_EQ(Vec3(FillOf("Cells/1/Fill"), FillOf("Cells/2/Fill"), FillOf("Cells/3/Fill")), Vec3(1, 0.75f, 0));
    EXPECT_FALSE(Shows("Cells/4"));

    for (int i = 0; i < 2; ++i) charges.Process(4, true, false);
    EXPECT_TRUE(HearsWithin("Player_CarapaceReady", 0.1f));
    float bounce = 0;
    for (int frame = 0; frame < 30; ++frame) {
        dial("Carapace/RocketLauncher");
        bounce = std::max(bounce, Find("RocketLauncher/Face").LocalScale().x);
    }
    EXPECT_NEAR(bounce, 1.2f, 0.01f);
    EXPECT_NEAR(Find("RocketLauncher/Face").LocalScale().x, 1, 0.001f);
}

TEST_F(HUDGaugesTest, OnlyBoostsInEffectAreShown) {
    GameDataConsumables& stock = GameData::GetInstance().GetConsumables();
    stock.AddConsumables(EConsumable::BoostLoot, 1);
    stock.OnMissionStart();
    Step();
    EXPECT_TRUE(Shows("Boosts/Loot"));
    stock.DisableAllConsumables();
    Step();
    EXPECT_FALSE(Shows("Boosts/Loot"));
}

TEST_F(HUDGaugesTest, ObjectivesStackUpAndLeaveTwoSecondsAfterTheirEnd) {
    auto& share = *Hud().AddObjective(EHUDObjectiveLayout::PercentageBar)->As<HUDObjectivePercentageBar>();
    auto& clock = *Hud().AddObjective(EHUDObjectiveLayout::Timer)->As<HUDObjectiveTimer>();
    share.Init("STRHUD_CHECKPOINT");
    share.Refresh(0.5f);
    clock.Refresh(-3);
    Play(0.5f);
    EXPECT_TRUE(Reads("Checkpoint reached") && Reads("50.0%") && Reads("00.00"));
    EXPECT_LT(clock.Object().Position().y, share.Object().Position().y - 50);

    share.Deactivate(true);
    Play(1.9f);
    EXPECT_TRUE(Reads("50.0%"));
    Play(0.5f);
    EXPECT_FALSE(Reads("50.0%"));

    RestartMission();
    EXPECT_FALSE(Reads("00.00"));
    EXPECT_TRUE(Hud().AddObjective(EHUDObjectiveLayout::Timer)->IsRunning());
}

TEST_F(HUDGaugesTest, ABonusGrowsInPlaceAndMakesWayForTheNext) {
    ScoreData& score = ScoreData::GetInstance();
    const auto shown = [&] {
        return Get<TextLabel>("Bonus/In/Name").Text() + Get<TextLabel>("Bonus/In/Points").Text();
    };
    score.ScoreEvent(EScoreEvent::Execution, "UlvekMortarTank");
    Play(0.5f);
    const std::string first = shown();
    EXPECT_EQ(CanvasGroup::AlphaOf(Find("Bonus/In")), 1);
    score.ScoreEvent(EScoreEvent::Execution, "UlvekMortarTank");
    Step(2);
    EXPECT_NE(shown(), first);
    EXPECT_EQ(CanvasGroup::AlphaOf(Find("Bonus/In")), 1);

    score.ScoreEvent(EScoreEvent::SwiftDeath, "UlvekMortarTank");
    const std::string execution = shown();
    ASSERT_TRUE(PlayUntil([&] { return shown() != execution; }));
    Play(0.5f);
    EXPECT_EQ(CanvasGroup::AlphaOf(Find("Bonus/In")), 1);
    EXPECT_TRUE(PlayUntil([&] { return !Shows("Score/Bonus"); }));
    score.SetScore(12345);
    Do("step 1 \n expect text 12,345");
}

TEST_F(HUDGaugesTest, TheCheckpointsNoticeComesAndGoes) {
    for (int checkpoint = 0; checkpoint < 2; ++checkpoint) {
        Hud().ShowCheckpointReached();
        Play(1.9f);
        EXPECT_TRUE(Reads("Checkpoint reached"));
        Play(0.5f);
        EXPECT_FALSE(Shows("Gameplay/Checkpoint"));
    }
}

class HUDMatchTest : public HUDGaugesTest {
protected:
    HUDMatchTest() { Find("HUD/Match").SetActive(true); }

    HUDFuryMeter& own = *Hud().GetPlayerFuryMeter();
    HUDFuryMeter& other = *Hud().GetOpponentFuryMeter();
    const CoreValues::MultiplayerCV& tuning = CoreValues::Get().MultiplayerValues;
};

TEST_F(HUDMatchTest, FuryHoldsAfterAKillThenDrainsAndIsGoneInTheNextMatch) {
    const auto leader = [&] { return Step(), Get<HUDFuryWinningIcon>("Fury/Leader").GetWinningParty(); };
    EXPECT_EQ(leader(), HUDFuryWinningIcon::c_neutral);
    EXPECT_FALSE(Get<Image>("Leader/Fire").IsEnabled());
    own.SetFuryMeterGainMultiplier(2);
    own.IncreaseFury(0.25f);
    EXPECT_FLOAT_EQ(own.GetFuryDamageMultiplier(), (1 + tuning.FuryDamageMultiplier) / 2);
    Play(tuning.TimeBeforeFuryMeterLoss - 0.1f);
    EXPECT_EQ(FillOf("Fury/Player/Bar/Fill"), 0.5f);
    Play(2.1f);
    EXPECT_NEAR(own.GetFuryPercentage(), 0.5f - 2 * tuning.FuryLossPerSeconds, 0.002f);
    EXPECT_EQ(leader(), HUDFuryWinningIcon::c_playerWinning);
    other.IncreaseFury(3);
    other.ApplyDamageTakeFury(0.25f / tuning.DammageFuryDecreaseMultiplier);
    EXPECT_FLOAT_EQ(other.GetFuryPercentage(), 0.75f);
    EXPECT_EQ(leader(), HUDFuryWinningIcon::c_opponentWinning);
    Hud().Reset();
    EXPECT_EQ(leader(), HUDFuryWinningIcon::c_neutral);
}

TEST_F(HUDMatchTest, AConstraintTiesOneMeterToTheOther) {
    using enum HUDFuryMeter::ConstraintMode;
    struct Case {
        HUDFuryMeter::ConstraintMode mode;
        float own, other, tied;
    };
    for (const Case& c : {Case{KeepLessThan, 0.5f, 0.9f, 0.4f},
                          {KeepLessThan, 0, 0.5f, -0.1f},
                          {KeepMoreThan, 0.5f, 0.1f, 0.6f},
                          {KeepMoreThan, 0.95f, 0.1f, 1}}) {
        Hud().Reset();
        own.IncreaseFury(c.own);
        other.IncreaseFury(c.other);
        other.SetConstraints(c.mode, &own, 1, 0.1f);
        other.SetConstraints(Unconstrained, nullptr, 1, 0);
        Step();
        EXPECT_NEAR(other.GetFuryPercentage(), c.tied, 0.001f);
    }
}

TEST_F(HUDMatchTest, AMatchShowsItsOwnPartsAndTheOpponentsNameAsTyped) {
    EnterMatch();
    const auto rival = std::make_shared<MultiplayerOpponentData>();
    rival->KnightName = "<#000000>ash";
    rival->KnightLevel = 17;
    GameData::GetInstance().GetMultiplayerData().SetCurrentOpponent(rival);

    Hud().LateInit();
    other.SetKnightName(rival->KnightName);
    EXPECT_TRUE(Reads("17") && Reads("<#000000>ash") && !Shows("ScoreBox"));
    Game::GetWalker()->WinMatch();
    Level().LevelSucceeded();
    Step(2);
    EXPECT_TRUE(Reads("YOU HAVE BESTED <#000000>ASH") && !Shows("Match/Lost"));
    EXPECT_EQ(CanvasGroup::AlphaOf(Find("Gameplay/Vitals/Health")), 0);
    Hud().Reset();
    EXPECT_FALSE(Shows("Match/Won"));
}

TEST_F(HUDMatchTest, NoDialsAreDrawnOverADefeatUntilTheNextMissionBegins) {
    EnterMatch();
    Hud().LateInit();
    Level().ObjectiveFailed("");
    Step();
    EXPECT_TRUE(Shows("Match/Lost"));
    EXPECT_EQ(CanvasGroup::AlphaOf(Find("Gameplay/Vitals/Health")), 0);
    Hud().LateInit();
    EXPECT_EQ(CanvasGroup::AlphaOf(Find("Gameplay/Vitals/Health")), 1);
}

TEST_F(HUDMatchTest, TheHealthOfWhoeverIsHurtIsShownUnderTheFuryMeters) {
    EnterMatch();
    Hud().LateInit();
    AttackableObjectManager::AttackableHealthbarCandidate(100, Spawn("UlvekWalker", {0, 0, 60}));
    Play(0.5f);
    EXPECT_TRUE(Shows("EnemyBar/Root"));
    EXPECT_LT(Get<UIRect>("Gameplay/EnemyBar").ScreenRect().Max().y, Get<UIRect>("Match/Fury").ScreenRect().y);
}

TEST_F(HUDMatchTest, TheWarningOfAChargeComesLateInItAndInTheLeadersColour) {
    Get<HUDMPMeleeWarning>("Match/Charge").Init();
    SceneObject& rival = SceneObject::Create("Rival");
    const auto shownAt = [&](float z) {
        rival.SetPosition({0, 4, z});
        Step();
        return Hud().IsMultiplayerMeleeWarningVisible();
    };
    shownAt(120);
    other.IncreaseFury(1);
    Hud().StartMeleeWarningHUDAnim(&rival, &rival, {0, 4, 20});
    EXPECT_FALSE(shownAt(81));
    EXPECT_TRUE(shownAt(79));
    const Image& icon = Get<Image>("Charge/Root/Icon");
    EXPECT_LT(glm::distance(icon.GetRect().ScreenRect().Center(), Vec2(HUD::WorldToScreen(rival.Position()))), 1);
    EXPECT_GT(icon.GetColor().r, icon.GetColor().b + 0.5f);
    Hud().StopMeleeWarningHUDAnim();
    EXPECT_FALSE(shownAt(30));
}

TEST_F(HUDMatchTest, TheWarningEndsWithWhoeverIsFelledDuringTheCharge) {
    Get<HUDMPMeleeWarning>("Match/Charge").Init();
    for (const char* end : {"kill UlvekMortarTank", "fell the knight"}) {
        SceneObject& rival = Spawn("UlvekMortarTank", {0, 0, 120}).Object();
        Hud().StartMeleeWarningHUDAnim(&rival, &rival, {0, 0, 20});
        rival.SetPosition({0, 0, 60});
        Step();
        EXPECT_TRUE(Hud().IsMultiplayerMeleeWarningVisible());
        Do(end);
        Step();
        EXPECT_FALSE(Hud().IsMultiplayerMeleeWarningVisible()) << end;
    }
}

}  // namespace hud_gauges_test
