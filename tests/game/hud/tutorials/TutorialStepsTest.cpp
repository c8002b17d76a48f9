#include <fmt/format.h>
#include <gmock/gmock.h>

#include <filesystem>
#include <random>
#include <set>

#include "engine/assets/Assets.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/session/Session.h"
#include "game/combat/shots/Projectile.h"
#include "game/enemies/large/AttackableLargeEnemy.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDMPMeleeWarning.h"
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
#include "game/shell/Global.h"
#include "game/ui/tutorial/ZRTutorialStage.h"
#include "tests/support/Match.h"
#include "tests/support/MissionWorld.h"
#include "tests/support/RecordedEvents.h"

namespace {

// A small mission round one tutorial. Its enemies have the ID "Foe".
struct Lesson {
    const char* tutorial;
    const char* units;
    const char* points;
    std::set<std::string> stopsTimeIn;  // steps; those too that last a frame, or only slow it to a crawl
    bool findsUnit = true;
    ItemSubType carried = ItemSubType::None;  // in the place of the usual weapon
    enum {
        None,
        InAMatch,
        InAMission
    } rival = None;  // somebody who charges; in a match, a knight in place of the units
};

const Lesson kFirstDuel = {
    "MeleeTutorial_FD01",
    "ZovovKnight",
    R"(<point at="0 0 0"/>
                              <point at="0 0 6"><command do="Melee Enable_CamA" oCommandAssetParam="Assets/MeleeDef_FirstDuel"/></point>
                              <point at="0 0 22" do="Pause 0"/><point at="0 0 30"/>)",
    {"Stop", "StillOffered", "Rings", "Taps", "Point", "Accept", "Demonstrate", "Strike", "Remind"}};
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
const Lesson kFirstMatch = {.tutorial = "MultiplayerTutorial_FirstBattle",
                            .units = "",
                            .points = R"(<point at="0 0 -30"/><point at="0 0 -18" do="MP_MeleeStartingSoon"/>
                                <point at="0 0 22"><command do="Melee ForceInitiate" bCommandObjParam2="true"/></point>
                                <point at="0 0 30"/>)",
                            .stopsTimeIn = {"Stop", "Fury", "Hold", "Explain", "Seen"},
                            .findsUnit = false,
                            .rival = Lesson::InAMatch};
// A match has neither a pause button nor revives.
const Lesson kFirstMatchInAMission = [] {
    Lesson lesson = kFirstMatch;
    lesson.units = "UlvekWalker";
    lesson.points = R"(<point at="0 0 0"/><point at="0 0 30"/>)";
    lesson.rival = Lesson::InAMission;
    return lesson;
}();

Lesson Hint(const char* tutorial, ItemSubType weapon) {
    return {tutorial,
            "UlvekHauler",
            R"(<point at="0 0 0"/><point at="0 0 6" do="Pause 0"/><point at="0 0 20"/>)",
            {"Slow", "Show", "Read", "Try", "Hide"},
            true,
            weapon};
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
bool TimeCrawls() { return Time::Scale() < 0.2f; }

std::string StepOf(const AS_BaseTutorial* tutorial) {
    return tutorial && tutorial->GetCurrentStep() ? tutorial->GetCurrentStep()->Object().Name() : "";
}

struct Stage {
    explicit Stage(const Lesson& lesson, const char* level = "RS01") {
        const char* find = R"(<change path="Find"><BaseTutorial_FindAttackableObject UnitID="Foe"/></change>)";
        const std::string spawns = lesson.rival == Lesson::InAMatch ? R"(m_iSpawnerFlags="NPCKnight")"
                                                                    : fmt::format(R"(units="{}")", lesson.units);
        mission.Do("set player past");
        if (lesson.carried != ItemSubType::None) Carry(lesson.carried);
        mission.Start({.objects = fmt::format(R"(<object name="Foe" position="6 0 62" rotation="0 180 0">
                                <Spawner {} m_sUnitID="Foe" m_fHalfWidth="3">{}</Spawner></object>
                                <template src="tutorials/{}" name="Lesson">{}</template>)",
                                              spawns, lesson.points, lesson.tutorial, lesson.findsUnit ? find : ""),
                       .level = level});
        if (lesson.rival == Lesson::InAMatch) RestartAsMatch(mission, "Ash");
        mission.Play(1);  // the camera settles
        mission.Spawn("Foe");
        if (lesson.rival == Lesson::InAMission) WarnOfACharge(mission.Units("Foe").at(0)->Object());
        tutorial = &mission.Get<AS_BaseTutorial>("Lesson");
        tutorial->Show();
    }

    void WarnOfACharge(SceneObject& foe) {
        mission.Find("HUD/Match").SetActive(true);
        mission.Get<HUDMPMeleeWarning>("Match/Charge").Init();
        HUD::GetInstance()->StartMeleeWarningHUDAnim(&foe, &foe, {6, 0, 32});
    }

    std::string Step() const { return StepOf(tutorial); }

    // It ends early in a frame in which `done` holds.
    void Click(
        Vec2 at, const std::function<bool()>& done = [] { return false; }) {
        InputFeed::MoveMouse(at);
        InputFeed::Set(MouseButton::Left, true);
        mission.PlayUntil(done, 2 * Time::UnscaledDelta());
        InputFeed::Set(MouseButton::Left, false);
        mission.PlayUntil(done, Time::UnscaledDelta());
    }

    // A player who does nothing of his own accord, and clicks where he is told to.
    bool ObeyUntil(const std::function<bool()>& done) {
        for (int turn = 0; turn < 200; ++turn) {
            if (mission.PlayUntil(done, 0.6f)) return true;
            if (Step() == "Shoot") Click(TutorialScreenManager::GetInstance().GetTargetHolePos(), done);
            if (Step() == "Accept" || Step() == "Block" || Step() == "Practice") {
                const auto rings = HUDThreatIndicator::ActiveInstances();
                for (const HUDThreatIndicator* ring : rings)
                    if (ring && ring->IsRunningOrHolding() && ring->IsStillBlockable())
                        Click(Vec2(ring->GetScreenPos()), done);
            } else if (TimeStands()) {
                Click(Screen::Size() / 2.f, done);
            }
        }
        return false;
    }
    // That step waits for the duel's end.
    bool IsThrough() const { return Step().empty() || Step() == "Finish"; }

    // What a tutorial still holds back from the player, or has left on the screen.
    std::vector<std::string> Leftovers() const {
        std::vector<std::string> left;
        const GameFeatures& features = GameFeatures::GetInstance();
        if (TimeCrawls()) left.push_back("time stands");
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

const Lesson* const kAll[] = {&kFirstDuel,  &kForcedDuel,           &kShield,     &kShell,
                              &kFirstMatch, &kFirstMatchInAMission, &kScorva,     &kGatling,
                              &kThermal,    &kMissedBlocks,         &kMissedTaps, &kShoulder};

struct EveryTutorial : testing::TestWithParam<const Lesson*> {};
INSTANTIATE_TEST_SUITE_P(, EveryTutorial, testing::ValuesIn(kAll), [](const auto& info) {
    return std::string(info.param->tutorial) + (info.param->rival == Lesson::InAMission ? "_InAMission" : "");
});

TEST(Tutorials, NoneIsLeftOutOfTheseTests) {
    TestWorld world;
    std::set<std::string> tested{"GiveBack"}, shipped;  // a part of others
    for (const Lesson* lesson : kAll) tested.insert(lesson->tutorial);
    for (const std::filesystem::path file : Assets::ListFiles(".template"))
        if (file.parent_path().filename() == "tutorials") shipped.insert(file.stem());
    EXPECT_EQ(tested, shipped);
}

TEST_P(EveryTutorial, StopsTimeInTheListedStepsAndNoOthers) {
    Stage stage(*GetParam());
    std::set<std::string> steps;
    stage.ObeyUntil([&] {
        // In that step it is the duel that slows its blows down.
        if (TimeCrawls() && !stage.IsThrough()) steps.insert(stage.Step());
        return stage.Step().empty() || stage.mission.Host().IsPaused();
    });
    EXPECT_EQ(steps, GetParam()->stopsTimeIn);
}

enum class Interruption { Pause, Background, Restart, Revive, SceneLoaded };
ENUM_NAMES(Interruption, Pause, Background, Restart, Revive, SceneLoaded);

void Interrupt(Stage& stage, Interruption how) {
    MissionWorld& mission = stage.mission;
    const auto leaveMenu = [&](EExitUIType way) {
        mission.Play(6);  // longer than any step waits
        stage.Click(Screen::Size() / 20.f);
        mission.Host().ExitUI(way);
        if (way != EExitUIType::Resume) mission.Deploy();
    };
    switch (how) {
    case Interruption::Pause: mission.Host().PauseButtonPressed(); return leaveMenu(EExitUIType::Resume);
    case Interruption::Restart: mission.Host().PauseButtonPressed(); return leaveMenu(EExitUIType::Restart);
    case Interruption::Background:
        mission.Do("pause \n wait 1 \n resume \n step 2");
        if (mission.Host().IsPaused()) leaveMenu(EExitUIType::Resume);
        return;
    case Interruption::Revive:
        mission.Do("fell the knight \n step 10");
        EXPECT_THAT(stage.Leftovers(), testing::IsEmpty());
        mission.Do("wait mission Results");
        return leaveMenu(EExitUIType::Revive);
    case Interruption::SceneLoaded:
        Time::SetScale(1);  // as every loader does
        Session().LoadScene(Global::GetCurrentScene());
        return mission.Deploy();
    }
}

TEST_P(EveryTutorial, SurvivesEveryInterruptionWhereverItStopsTime) {
    using enum Interruption;
    for (const std::string& step : GetParam()->stopsTimeIn) {
        for (const Interruption how : {Pause, Background, Restart, Revive, SceneLoaded}) {
            SCOPED_TRACE(fmt::format("{} in {}", EnumName(how), step));
            Stage stage(*GetParam());
            ASSERT_TRUE(stage.ObeyUntil([&] { return stage.Step() == step && TimeCrawls(); })) << stage.Step();
            Interrupt(stage, how);
            EXPECT_TRUE(stage.ObeyUntil([&] { return stage.IsThrough(); })) << stage.Step();
            EXPECT_TRUE(stage.ComesClean()) << testing::PrintToString(stage.Leftovers());
            const double then = Time::Now();
            EXPECT_TRUE(stage.ObeyUntil([&] { return Time::Now() > then + 0.5f; }));
        }
    }
}

TEST_P(EveryTutorial, NeverLeavesTheMissionStandingAfterRandomTapsAndPauses) {
    for (unsigned seed = 1; seed <= 4; ++seed) {
        SCOPED_TRACE(seed);
        Stage stage(*GetParam());
        std::mt19937 dice(seed);
        const auto between = [&](float low, float high) { return std::uniform_real_distribution(low, high)(dice); };
        for (const double end = Time::UnscaledNow() + 40;
             Time::UnscaledNow() < end && stage.mission.Host().IsInActiveState();) {
            if (dice() % 20 == 0) {
                Interrupt(stage, Interruption::Pause);
                stage.mission.PlayUntil([&] { return stage.mission.Host().IsInActiveState(); }, 2);
            }
            const Vec2 at = Screen::Size() * Vec2(between(0.25f, 0.75f), between(0.3f, 0.8f));
            InputFeed::SetFinger(dice() % 2, at);
            stage.mission.Play(between(0.02f, 0.4f));
            if (dice() % 4 != 0) InputFeed::LiftFinger(0), InputFeed::LiftFinger(1);
            stage.mission.Play(between(0.02f, 0.3f));
        }
        InputFeed::LiftFinger(0), InputFeed::LiftFinger(1);
        const double then = Time::Now();
        EXPECT_TRUE(stage.ObeyUntil([&] { return Time::Now() > then + 5 || stage.mission.Host().IsPaused(); }))
            << stage.Step();
    }
}

TEST(Tutorials, ReportHowTheyBeganAndEnded) {
    using Events = std::vector<std::string>;
    const auto abort = [](Stage& stage) { stage.tutorial->OnAbort(); };
    const struct {
        const char* what;
        Lesson lesson;
        std::function<void(Stage&)> happens;
        Events reported;
    } cases[] = {
        {"played through", kShell, [](Stage&) {}, {"tutorial Lesson"}},
        {"aborted, with an abort step", kScorva, abort, {"tutorialAborted Lesson", "tutorial Lesson"}},
        {"aborted, without one", kMissedBlocks, abort, {"tutorial Lesson", "tutorialAborted Lesson"}},
        {"begun again",
         kMissedBlocks,
         [](Stage& stage) { stage.tutorial->OnRestart(); },
         {"tutorialStarted Lesson", "tutorial Lesson", "tutorialAborted Lesson", "tutorial Lesson"}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        RecordedEvents events;
        Stage stage(c.lesson);
        EXPECT_EQ(events.Take("tutorialName"), Events{"tutorialStarted Lesson"});
        c.happens(stage);
        if (c.lesson.units == kShield.units) stage.mission.Kill("Foe");  // or the walker brings its own reminder
        ASSERT_TRUE(stage.ObeyUntil([&] { return !stage.tutorial->IsActive(); }));
        EXPECT_EQ(events.Take("tutorialName"), c.reported);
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

TEST(Tutorials, TheShieldsFirstRingTakesAQuickClick) {
    Stage stage(kShield);
    ASSERT_TRUE(stage.mission.PlayUntil([] { return !HUDThreatIndicator::ActiveInstances().empty(); }, 10));
    stage.mission.Play(0.6f);
    const HUDThreatIndicator* ring = HUDThreatIndicator::ActiveInstances().front();
    stage.Click(Vec2(ring->GetScreenPos()));
    EXPECT_FALSE(ring->IsStillBlockable());
}

TEST(Tutorials, TheShellsComesOnce) {
    Stage stage(kShell);
    ASSERT_TRUE(stage.ObeyUntil([&] { return stage.Step() == "Shoot"; }));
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
        {kGatling, "the Thresher", "Right"},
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

// The campaign gives the Thresher for RS02 and the other two for RS04.
TEST(Tutorials, AWeaponThatWasWonIsExplainedInTheNextStory) {
    const struct {
        ItemSubType weapon;
        const char* level;
        const char* words;
        const char* fragile = nullptr;  // what the lesson is about, where stray shots might break it before
    } cases[] = {
        {ItemSubType::GatlingCannon, "RS03", "the Thresher fires", "Hulls"},
        {ItemSubType::Scorva, "HB01", "The Slag Gun hits"},
        {ItemSubType::ThermalCannon, "HB01", "The Crucible melts"},
    };
    for (const auto& [weapon, level, words, fragile] : cases) {
        SCOPED_TRACE(words);
        MissionWorld mission;
        mission.Do(fmt::format("set player past \n rate 30 \n wear the least for {}", level));
        Carry(weapon);
        mission.Do(fmt::format("mission {} \n autoplay skilled", level));
        if (fragile) {
            mission.Do(fmt::format("wait units {} within 250", fragile));
            mission.Units(fragile).at(0)->EnableDamage(false);
        }
        mission.Do(fmt::format("wait text \"{0}\" within 250 \n wait no text \"{0}\" within 5", words));
    }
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
        const double start = Time::UnscaledNow();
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

TEST(Tutorials, TheFirstDuelsPictureGoesWhenTheKnightFalls) {
    Stage stage(kFirstDuel, "FD01");
    ASSERT_TRUE(stage.mission.PlayUntil([&] { return stage.Step() == "Accept"; }, 20));
    EXPECT_THAT(stage.Leftovers(), testing::Contains("DuelKnight"));
    stage.mission.Do("fell the knight \n step 10");
    EXPECT_THAT(stage.Leftovers(), testing::IsEmpty());
}

TEST(Tutorials, OnlyAPressInsideTheHoleAnswersTheShells) {
    Stage stage(kShell);
    ASSERT_TRUE(stage.mission.PlayUntil([&] { return stage.Step() == "Shoot"; }, 20));
    Interrupt(stage, Interruption::Pause);
    ASSERT_TRUE(stage.mission.PlayUntil([&] { return stage.mission.Host().IsInActiveState(); }, 2));
    stage.mission.Step(2);
    ASSERT_EQ(stage.Step(), "Shoot") << "it has yet to be read";
    const Vec2 hole = TutorialScreenManager::GetInstance().GetTargetHolePos();
    EXPECT_TRUE(glm::all(glm::greaterThan(hole, Vec2(0))) && glm::all(glm::lessThan(hole, Screen::Size())));
    stage.Click({Screen::Width() / 2, 20});
    EXPECT_EQ(stage.Step(), "Shoot");
    stage.mission.Do("size 2560 1440 \n step 2");
    stage.Click(2.f * hole);
    EXPECT_EQ(stage.Step(), "");
}

TEST(Tutorials, WhoeverShootsTheShellDownBeforeItsLessonIsSparedIt) {
    Stage stage(kShell);
    ASSERT_TRUE(stage.mission.PlayUntil([&] { return stage.Step() == "Rising"; }, 20));
    stage.tutorial->As<ArtilleryShellTutorial>()->Projectile->OnKilled(nullptr);
    stage.mission.Play(1);
    EXPECT_FALSE(stage.tutorial->IsActive());
    EXPECT_THAT(stage.Leftovers(), testing::IsEmpty());
}

TEST(Tutorials, TheHandStaysAtTheRingWhenTheWindowChanges) {
    Stage stage(kShield);
    ASSERT_TRUE(stage.mission.PlayUntil([&] { return stage.Step() == "Block"; }, 20));
    stage.mission.Play(1);
    const Vec3 place = stage.mission.Find("TutorialHUD/TapThreat").LocalPosition();
    stage.mission.Do("size 2560 1440 \n step 3");  // the same shape, so the same place in the HUD's units
    EXPECT_LT(glm::distance(stage.mission.Find("TutorialHUD/TapThreat").LocalPosition(), place), 1);
}

TEST(Tutorials, TheShellStaysInTheHoleWhenTheCannonsAimEnds) {
    Stage stage(kShell);
    stage.mission.Do("mouse at 60 700 \n mouse down Right");
    ASSERT_TRUE(stage.mission.PlayUntil([&] { return stage.Step() == "Shoot"; }, 20));
    stage.mission.Do("mouse up Right \n wait 1");
    ASSERT_EQ(stage.Step(), "Shoot");
    const Vec3 shell = stage.tutorial->As<ArtilleryShellTutorial>()->Projectile->Object().Position();
    stage.Click(Vec2(Global::GetMainCamera()->WorldToScreen(shell)));
    EXPECT_EQ(stage.Step(), "");
}

TEST(Tutorials, WhoHoldsTheMousesButtonsAlreadyAnswersTheShellsByAiming) {
    using enum WeaponControlState;
    for (const auto& [buttons, weapon] : {std::pair{"mouse down Left", BasicShooting},
                                          {"mouse down Right", CannonShooting},
                                          {"mouse down Left \n mouse down Right", CannonShooting}}) {
        SCOPED_TRACE(buttons);
        Stage stage(kShell);
        stage.mission.Do(fmt::format("mouse at 640 700 \n {}", buttons));
        ASSERT_TRUE(stage.mission.PlayUntil([&] { return stage.Step() == "Shoot"; }, 20));
        stage.mission.Play(1.5f);
        EXPECT_EQ(stage.Step(), "Shoot");
        InputFeed::MoveMouse(TutorialScreenManager::GetInstance().GetTargetHolePos());
        stage.mission.Play(0.1f);
        EXPECT_EQ(stage.Step(), "");
        EXPECT_EQ(PlayerWeaponControl::GetInstance().State(), weapon);
    }
}

}  // namespace
