#include <fmt/core.h>
#include <gmock/gmock.h>

#include <random>

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "game/enemies/large/AttackableLargeEnemy.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/hud/TutorialHUD.h"
#include "game/hud/tutorials/AS_BaseTutorial.h"
#include "game/hud/tutorials/TutorialScreenManager.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/KnightState.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/player/melee/MeleePlayer.h"
#include "game/ui/tutorial/ZRTutorialStage.h"
#include "tests/support/MissionWorld.h"

namespace {

// A small mission round one tutorial. Its enemies have the ID "Foe".
struct Lesson {
    const char* tutorial;
    const char* units;
    const char* points;
    std::vector<std::string> stopsTimeIn;  // steps
    bool findsUnit = true;
    ItemSubType carried = ItemSubType::None;  // in the place of the usual weapon
};

const Lesson kFirstDuel = {"MeleeTutorial_FD01",
                           "ZovovKnight",
                           R"(<point at="0 0 0"/>
                              <point at="0 0 6"><command do="Melee Enable_CamA" oCommandAssetParam="Assets/MeleeDef_FirstDuel"/></point>
                              <point at="0 0 22" do="Pause 0"/><point at="0 0 30"/>)",
                           {"Read", "Accept", "Demonstrate", "Strike"}};
const Lesson kForcedDuel = {"MeleeTutorial_EnemyInitiated",
                            "UlvekWalker",
                            R"(<point at="0 0 0"/><point at="0 0 4" do="Melee Enable_CamA"/>
                               <point at="0 0 20" do="Melee ForceInitiate"/><point at="0 0 30"/>)",
                            {"Warn"}};
const Lesson kShield = {"RS02_ShieldBlockTutorial",
                        "2 UlvekRocketeer",
                        R"(<point at="0 0 0"/><point at="0 0 10" do="PrimaryWeapon -1"/>)",
                        {"Block"},
                        false};
const Lesson kShell = {"ShellTutorial",
                       "UlvekMortarTank",
                       R"(<point at="0 0 0"/><point at="0 0 6" do="PrimaryWeapon -1"/><point at="0 0 20"/>)",
                       {"Shoot"}};
const Lesson kFury = {
    "MultiplayerTutorial_FirstBattle", "UlvekGrunt", R"(<point at="0 0 0"/><point at="0 0 6"/>)", {"Fury"}, false};

Lesson Hint(const char* tutorial, ItemSubType weapon) {
    return {tutorial, "UlvekHauler", R"(<point at="0 0 0"/><point at="0 0 6" do="Pause 0"/><point at="0 0 20"/>)",
            {},       true,          weapon};
}

const Lesson kScorva = Hint("ScorvaGunTutorial", ItemSubType::Scorva);
const Lesson kGatling = Hint("GatlingCanonTutorial", ItemSubType::GatlingCannon);
const Lesson kThermal = Hint("ThermalCanonTutorial", ItemSubType::ThermalCannon);
const Lesson kMissedBlocks = {"MissedBlocks", kShield.units, kShield.points, {}, false};
const Lesson kMissedTaps = {"MissedDuelTaps", kForcedDuel.units, kForcedDuel.points, {"Demonstrate"}};
const Lesson kShoulder = {"ShoulderWeapon", kShield.units, kShield.points, {}, false, ItemSubType::RocketLauncher};

void Carry(ItemSubType weapon) {
    GameData& data = GameData::GetInstance();
    const ItemSlot slot = WargearDatabase::GetItemDef(weapon)->slot;
    ZRRandom seeded(1);
    data.GetActiveKnightState()->GetSlot(slot).PopulateFromItem(
        data.GetItemGenerator().GenerateItem(slot, ItemQuality::Common, 1, weapon, &seeded, 0, false, 0));
}

bool TimeStands() { return Time::Scale() < 0.05f; }

std::string StepOf(const AS_BaseTutorial* tutorial) {
    return tutorial && tutorial->GetCurrentStep() ? tutorial->GetCurrentStep()->Object().Name() : "";
}

struct Stage {
    explicit Stage(const Lesson& lesson) {
        const char* find = R"(<change path="Find"><BaseTutorial_FindAttackableObject UnitID="Foe"/></change>)";
        mission.Do("set player past");
        if (lesson.carried != ItemSubType::None) Carry(lesson.carried);
        mission.Start(
            {.objects = fmt::format(R"(<object name="Foe" position="6 0 62" rotation="0 180 0">
                                <Spawner units="{}" m_sUnitID="Foe" m_fHalfWidth="3">{}</Spawner></object>
                                <template src="tutorials/{}" name="Lesson">{}</template>)",
                                    lesson.units, lesson.points, lesson.tutorial, lesson.findsUnit ? find : "")});
        mission.Play(1);  // the camera settles
        mission.Spawn("Foe");
        tutorial = &mission.Get<AS_BaseTutorial>("Lesson");
        tutorial->Show();
    }

    std::string Step() const { return StepOf(tutorial); }

    void Click(Vec2 at) {
        InputFeed::MoveMouse(at);
        InputFeed::Set(MouseButton::Left, true);
        mission.Step(2);
        InputFeed::Set(MouseButton::Left, false);
        mission.Step();
    }

    // A player who does nothing of his own accord, and clicks where he is told to.
    bool ObeyUntil(const std::function<bool()>& done) {
        for (int turn = 0; turn < 200; ++turn) {
            if (mission.PlayUntil(done, 0.6f)) return true;
            if (Step() == "Shoot") Click(TutorialScreenManager::GetInstance().GetTargetHolePos());
            if (Step() == "Accept" || Step() == "Block" || Step() == "Practice") {
                const auto rings = HUDThreatIndicator::ActiveInstances();
                for (const HUDThreatIndicator* ring : rings)
                    if (ring && ring->IsRunningOrHolding() && ring->IsStillBlockable())
                        Click(Vec2(ring->GetScreenPos()));
            } else if (TimeStands()) {
                Click(Screen::Size() / 2.f);
            }
        }
        return false;
    }
    // The two steps wait for the fight.
    bool IsThrough() const { return Step().empty() || Step() == "Finish" || Step() == "Charge"; }

    // What a tutorial still holds back from the player, or has left on the screen.
    std::vector<std::string> Leftovers() const {
        std::vector<std::string> left;
        const GameFeatures& features = GameFeatures::GetInstance();
        if (TimeStands()) left.push_back("time stands");
        if (!features.GetGameFeaturesData().BasicWeapon || !features.GetGameFeaturesData().CannonWeapon)
            left.push_back("no weapons");
        if (!features.IsShieldAvailable() || !HUD::GetInstance()->IsAllowedToBlockWithShield())
            left.push_back("no shield");
        if (PlayerWeaponControl::GetInstance().m_defaultWeaponInputOnlyAllowedInsideLargeFocusCircle)
            left.push_back("gun confined");
        for (const SceneObject* aid : TutorialHUD::GetInstance()->Object().Children())
            if (aid->IsActive()) left.push_back(aid->Name());
        return left;
    }
    bool ComesClean() {
        return mission.PlayUntil([&] { return Leftovers().empty(); }, 3);
    }

    MissionWorld mission;
    Ref<AS_BaseTutorial> tutorial;
};

struct EveryTutorial : testing::TestWithParam<const Lesson*> {};
INSTANTIATE_TEST_SUITE_P(, EveryTutorial,
                         testing::Values(&kFirstDuel, &kForcedDuel, &kShield, &kShell, &kFury, &kScorva, &kGatling,
                                         &kThermal, &kMissedBlocks, &kMissedTaps, &kShoulder),
                         [](const auto& info) { return info.param->tutorial; });

TEST_P(EveryTutorial, SurvivesPauseRestartAndReviveWhereverItStopsTime) {
    for (const std::string& step : GetParam()->stopsTimeIn) {
        for (const EExitUIType way : {EExitUIType::Resume, EExitUIType::Restart, EExitUIType::Revive}) {
            SCOPED_TRACE(fmt::format("{} in {}", EnumName(way), step));
            Stage stage(*GetParam());
            ASSERT_TRUE(stage.ObeyUntil([&] { return stage.Step() == step && TimeStands(); })) << stage.Step();

            if (way == EExitUIType::Revive) {
                stage.mission.Do("fell the knight");
                ASSERT_TRUE(stage.mission.PlayUntil([&] { return stage.mission.Host().IsPaused(); }, 20));
            } else {
                stage.mission.Host().PauseButtonPressed();
            }
            stage.mission.Play(12);  // longer than any step waits
            stage.Click(Screen::Size() / 20.f);
            stage.mission.Host().ExitUI(way);
            if (way != EExitUIType::Resume) stage.mission.Deploy();

            EXPECT_TRUE(stage.ObeyUntil([&] { return stage.IsThrough(); })) << stage.Step();
            EXPECT_TRUE(stage.ComesClean()) << testing::PrintToString(stage.Leftovers());
        }
    }
}

TEST_P(EveryTutorial, NeverLeavesTheMissionStandingAfterRandomTaps) {
    for (unsigned seed = 1; seed <= 4; ++seed) {
        SCOPED_TRACE(seed);
        Stage stage(*GetParam());
        std::mt19937 dice(seed);
        const auto between = [&](float low, float high) { return std::uniform_real_distribution(low, high)(dice); };
        for (const float end = Time::UnscaledNow() + 30;
             Time::UnscaledNow() < end && stage.mission.Host().IsInActiveState();) {
            const Vec2 at = Screen::Size() * Vec2(between(0.25f, 0.75f), between(0.3f, 0.8f));
            InputFeed::SetFinger(dice() % 2, at);
            stage.mission.Play(between(0.02f, 0.4f));
            if (dice() % 4 != 0) InputFeed::LiftFinger(0), InputFeed::LiftFinger(1);
            stage.mission.Play(between(0.02f, 0.3f));
        }
        InputFeed::LiftFinger(0), InputFeed::LiftFinger(1);
        const float then = Time::Now();
        EXPECT_TRUE(stage.ObeyUntil([&] { return Time::Now() > then + 5 || stage.mission.Host().IsPaused(); }))
            << stage.Step();
    }
}

TEST(Tutorials, TheShieldsIsCountedOnlyAfterThreeBlocksAndThenNeverComesAgain) {
    Stage stage(kShield);
    int blocks = 0;
    const Subscription counting = stage.mission.Knight().OnTapShieldThreatIndicator.Listen([&] { ++blocks; });
    const int& shown = GameData::GetInstance().GetTutorials().ShieldTutorial_RS02ShowCount;
    ASSERT_TRUE(stage.ObeyUntil([&] { return shown == 1; }));
    EXPECT_GE(blocks, 3);
    ASSERT_TRUE(stage.ObeyUntil([&] { return stage.IsThrough(); }));

    stage.tutorial->Show();
    stage.mission.Step(2);
    EXPECT_FALSE(stage.tutorial->IsActive());
}

TEST(Tutorials, TimeGoesOnWhenThereIsNothingLeftToBlock) {
    for (const char* step : {"Closing", "Block"}) {
        Stage stage(kShield);
        ASSERT_TRUE(stage.mission.PlayUntil([&] { return stage.Step() == step; }, 20));
        stage.mission.Kill("Foe");
        stage.mission.Play(11);
        EXPECT_THAT(stage.Leftovers(), testing::IsEmpty()) << step;
    }
}

TEST(Tutorials, TimeGoesOnWhenTheOnlyRingIsOutOfThePicture) {
    Stage stage(kShield);
    stage.mission.Kill("Foe");
    HUDThreatIndicator& ring = *HUD::GetInstance()->AllocThreatIndicator();
    ring.OnThreatStart(7, 1);
    ring.UpdateState({90, 2, 30}, 1);
    ASSERT_TRUE(stage.mission.PlayUntil([&] { return stage.Step() == "Block"; }));
    EXPECT_TRUE(stage.mission.PlayUntil([&] { return !TimeStands(); }, 3));
}

TEST(Tutorials, AWeaponsHintComesOnceToWhoCarriesItAndStaysLongEnoughToBeRead) {
    const std::tuple<Lesson, const char*, const char*> hints[] = {
        {kScorva, "The Slag Gun", "Left"},
        {kGatling, "The Thresher", "Right"},
        {kThermal, "The Crucible", "Right"},
    };
    for (const auto& [lesson, words, button] : hints) {
        SCOPED_TRACE(words);
        Stage stage(lesson);
        stage.mission.Do(fmt::format(R"(mouse at 640 600
                                        wait text "{0}" within 1
                                        mouse {1} 0.2
                                        wait 1.5
                                        expect text "{0}"
                                        wait 0.5
                                        mouse {1} 0.2
                                        expect no text "{0}")",
                                     words, button));
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_THAT(stage.Leftovers(), testing::IsEmpty());

        stage.tutorial->Show();
        stage.mission.Step(2);
        EXPECT_FALSE(stage.tutorial->IsActive());
    }

    Stage without(Hint("ScorvaGunTutorial", ItemSubType::None));
    without.mission.Step(3);
    EXPECT_FALSE(without.tutorial->IsActive());
    EXPECT_EQ(GameData::GetInstance().GetTutorials().WeaponTutorial_ScorvaGunHintShowCount, 0);
}

// The steps that no shipped tutorial uses yet, and the ways out that none takes.
TEST(Tutorials, AStepLeavesByTheRightLinkInTime) {
    const struct {
        const char* step;
        const char* leadsTo;  // nowhere: the tutorial is over
        float after, before;  // real seconds
        float timeScale = 1;
        const char* points = R"(<point at="0 0 6" do="Pause 0"/>)";
    } cases[] = {
        {R"(BaseTutorial_Wait fTimeToWait="1")", "Step", 0, 99, 0},
        {R"(BaseTutorial_Wait fTimeToWait="1" ignoreTimeScale="true")", "Yes", 1, 1.1f, 0},
        {R"(BaseTutorial_HighlightWithInfo m_displayString="STR_TUTORIAL_JOUST")", "Yes", 2.9f, 3.1f, 0},
        {R"(BaseTutorial_CheckIfNeedToStartTutorial m_tutorialName="BattleCannonTutorial")", "No", 0, 0.05f},
        {R"(BaseTutorial_FindAttackableObject UnitID="Nobody")", "Yes", 0, 0.05f},  // it keeps the one that it has
        {"WeaponTutorial_WaitForWeaponInput", "No", 0, 0.05f},
        {R"(WeaponTutorial_WaitForWeaponInput m_timeOut="1")", "Step", 0, 99, 0},
        {R"(ZoomTutorial_WaitForZoom m_useTimeOut="true" m_timeOut="1")", "Yes", 1, 1.1f},
        {"ShieldTutorial_FindShieldIndicator", "No", 0, 0.05f},
        {"MeleeTutorial_FindMeleeIndicator", "No", 0, 0.05f},
        {"GrenadeTutorial_FindProjectile", "Yes", 0.5f, 8, 1, R"(<point at="0 0 3" do="SecondaryWeapon -1"/>)"},
        {"ControlOptionsPopup", "", 0, 0.05f},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.step);
        MissionWorld mission;
        mission.Start({.objects = fmt::format(R"(
            <object name="Foe" position="6 0 42" rotation="0 180 0">
              <Spawner units="UlvekGrenadier" m_sUnitID="Foe"><point at="0 0 0"/>{}</Spawner></object>
            <object name="Lesson"><ArtilleryShellTutorial m_firstTutorialStage="Step"/>
              <object name="Step"><{} StageOnSuccess="^Yes" StageOnFailure="^No"/></object>
              <object name="Yes"><BaseTutorial_WaitForTap/></object><object name="No"><BaseTutorial_WaitForTap/></object>
            </object>)",
                                              c.points, c.step)});
        mission.Spawn("Foe");
        auto& tutorial = mission.Get<AS_BaseTutorial>("Lesson");
        tutorial.AttackableObject = mission.Units("Foe").at(0);
        Time::SetScale(c.timeScale);
        const float start = Time::UnscaledNow();
        tutorial.Show();
        mission.PlayUntil([&] { return StepOf(&tutorial) != "Step"; }, 8);
        EXPECT_EQ(StepOf(&tutorial), c.leadsTo);
        EXPECT_THAT(Time::UnscaledNow() - start, testing::AllOf(testing::Ge(c.after), testing::Lt(c.before)));
    }
}

TEST(Tutorials, TheFirstDuelWaitsForTheTapAndThatTapHits) {
    Stage stage(kFirstDuel);
    const AttackableObject& foe = *stage.mission.Units("Foe").at(0);
    ASSERT_TRUE(stage.ObeyUntil([&] { return stage.Step() == "Strike"; }));
    const float health = foe.GetHP();
    stage.mission.Play(20);
    ASSERT_EQ(stage.Step(), "Strike");
    stage.Click(Screen::Size() / 2.f);
    EXPECT_TRUE(stage.mission.PlayUntil([&] { return foe.GetHP() < health; }, 4));
}

TEST(Tutorials, AnOpponentWhoIsShotBeforeHisOfferEndsTheFirstDuelsTutorial) {
    Stage stage(kFirstDuel);
    stage.mission.Step(5);
    stage.mission.Kill("Foe");
    stage.mission.Play(1);
    EXPECT_FALSE(stage.tutorial->IsActive());
    EXPECT_THAT(stage.Leftovers(), testing::IsEmpty());
}

TEST(Tutorials, OnlyAPressInsideTheHoleAnswersTheShells) {
    Stage stage(kShell);
    ASSERT_TRUE(stage.mission.PlayUntil([&] { return stage.Step() == "Shoot"; }, 20));
    const Vec2 hole = TutorialScreenManager::GetInstance().GetTargetHolePos();
    EXPECT_TRUE(glm::all(glm::greaterThan(hole, Vec2(0))) && glm::all(glm::lessThan(hole, Screen::Size())));
    stage.Click({Screen::Width() / 2, 20});
    EXPECT_EQ(stage.Step(), "Shoot");
    stage.Click(hole);
    EXPECT_EQ(stage.Step(), "");
}

}  // namespace
