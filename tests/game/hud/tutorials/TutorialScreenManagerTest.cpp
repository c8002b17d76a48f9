#include "game/hud/tutorials/TutorialScreenManager.h"

#include <fmt/format.h>

#include <random>

#include "engine/input/Input.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/items/Inventory.h"
#include "game/mission/host/GameFeatures.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/HUDWorld.h"
#include "tests/support/RecordedEvents.h"

namespace lessons_test {

using enum TutorialScreen;

class LessonsTest : public testing::Test, protected HUDWorld {
protected:
    static TutorialScreenManager& Lessons() { return TutorialScreenManager::GetInstance(); }
    static GameDataSettings& Settings() { return GameData::GetInstance().GetSettings(); }
    static bool IsAvailable(SelectedWeaponType weapon) { return GameFeatures::GetInstance().IsWeaponAvailable(weapon); }
    static std::string Screen() { return ZRUIScreenManager::GetInstance().GetCurrentScreenName(); }

    // The prologue's knight has every weapon. The target bears all of them, unless it is to die.
    AttackableObject& Begin(TutorialScreen lesson, bool targetDies = false) {
        if (!Game::GetInstance()) Start({.level = "FD01"});
        AttackableObject& target =
            Units("UlvekMortarTank").empty() ? Spawn("UlvekMortarTank", {6, 0, 40}) : *Units("UlvekMortarTank").front();
        target.m_fCurrentHP = targetDies ? 1 : 1e9f;
        Step();
        Lessons().ShowTutorialScreen(lesson, "UlvekMortarTank");
        Play(0.7f);
        return target;
    }

    bool Teaches(const std::string& screen) {
        return Screen() == screen && Time::Scale() == 0 && !Hud().PauseButtonEnabled();
    }
    bool PlaysOn() {
        return Screen().empty() && Time::Scale() == 1 && !Lessons().IsATutorialActive() && Hud().PauseButtonEnabled() &&
               !Shows("TutorialHUD/Hole");
    }
};

TEST_F(LessonsTest, TheGunFiresOnlyInTheHoleAndLettingGoEarlyBringsTheLessonBack) {
    Begin(DefaultWeapon);
    Do("hold 100 100 1 \n key Escape");
    EXPECT_TRUE(Teaches("Tutorial_WeaponDefault"));

    Do("follow the hand 0.3");
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_TRUE(Reads("Keep holding"));
    Play(2);
    EXPECT_TRUE(Teaches("Tutorial_WeaponDefault"));
    EXPECT_TRUE(Reads("Hold a finger"));

    Do("follow the hand 1 \n wait 2.5");
    EXPECT_TRUE(PlaysOn());
}

TEST_F(LessonsTest, TheCannonsLessonEndsByWhatTheShotDid) {
    struct Case {
        const char* what;
        float aim;
        bool dies, passes, remembered;
    };
    for (const Case& c : {Case{"a mere tap", 0.1f, true, false, false},
                          {"the target lives", 1, false, false, false},
                          {"a long aim is not judged", 2.5f, false, true, false},
                          {"the target dies", 1, true, true, true}}) {
        Begin(CannonWeapon, c.dies);
        Do(fmt::format("follow the hand {} \n wait 2.5", c.aim));
        EXPECT_TRUE(c.passes ? PlaysOn() : Teaches("Tutorial_WeaponCannon") && Reads("two fingers")) << c.what;
        EXPECT_EQ(Settings().SeenTutorial_Cannon_TwoFingers, c.remembered) << c.what;
    }
}

TEST_F(LessonsTest, ByMouseTheCannonsLessonIsPassedWithTheRightButtonAloneOrWithBoth) {
    for (const char* buttons : {"mouse down Right \n wait 1 \n expect text \"let go\" \n mouse up Right",
                                "mouse down Left \n mouse Right 1 \n mouse up Left"}) {
        Do("mouse at 100 100");
        const Vec2 target = OnScreen(Begin(CannonWeapon, true));
        InputFeed::MoveMouse(target);
        Do(buttons);
        Play(2);
        EXPECT_TRUE(PlaysOn()) << buttons;
        EXPECT_TRUE(Units("UlvekMortarTank").empty());
    }
}

TEST_F(LessonsTest, TheCannonFiresAgainBeforeItsLessonCloses) {
    InputFeed::MoveMouse(OnScreen(Begin(CannonWeapon, true)));
    Do("mouse Right 1 \n wait 0.3 \n mouse at 100 100 \n mouse Right 0.2 \n step 3 \n expect spent cannon 2");
}

TEST_F(LessonsTest, WhoMissedWithTheCannonMayTryAgainEvenAsItsLessonComesBack) {
    for (const float pause : {1.2f, 1.55f, 1.8f}) {  // before, in between and after
        Start({.level = "FD01"});
        const AttackableObject& target = Begin(CannonWeapon);
        InputFeed::MoveMouse(OnScreen(target));
        Do(fmt::format("mouse Right 0.5 \n wait {}", pause));
        InputFeed::MoveMouse(OnScreen(target));
        Do("mouse Right 0.6 \n step 3 \n expect spent cannon 2");
    }
}

TEST_F(LessonsTest, WhatIsHeldAlreadyCountsOnceItAimsIntoTheHole) {
    constexpr struct {
        TutorialScreen lesson;
        const char *hold, *aim, *answer;
    } cases[] = {
        {DefaultWeapon, "mouse at 100 100 \n mouse down Left", "mouse at {} {}", "Keep holding"},
        {DefaultWeapon, "mouse at 100 100 \n mouse Left \n mouse down Left", "mouse at {} {}", "Keep holding"},
        {DefaultWeapon, "finger 0 at 100 100", "finger 0 at {} {}", "Keep holding"},
        {CannonWeapon, "mouse at 100 100 \n mouse down Right", "mouse at {} {}", "let go"},
        {CannonWeapon, "finger 0 at 100 100 \n finger 1 at 200 100", "finger 0 at {0} {1} \n finger 1 at {0} {1}",
         "let go"},
    };
    for (const auto& c : cases) {
        Start({.level = "FD01"});
        Do(c.hold);
        Play(0.5f);
        Begin(c.lesson);
        EXPECT_FALSE(Reads(c.answer)) << c.hold;
        const Vec2 hole = Lessons().GetTargetHolePos();
        Do(fmt::format(fmt::runtime(c.aim), hole.x, Screen::Height() - hole.y));
        Play(0.1f);
        EXPECT_TRUE(Reads(c.answer)) << c.hold;
        InputFeed::CancelAll();
    }
}

TEST_F(LessonsTest, AThumbOrPalmThatRestsOnTheScreenKeepsNoHandFromThem) {
    for (const char* place : {"15 500", "640 700"}) {
        for (const TutorialScreen lesson : {DefaultWeapon, CannonWeapon, CarapaceWeapon}) {
            Begin(lesson, true);
            Do(fmt::format("finger 5 at {} \n wait 0.6 \n follow the hand 1 {} \n wait 2.5 \n finger 5 up", place,
                           lesson == CarapaceWeapon ? 2 : 1));
            EXPECT_TRUE(PlaysOn()) << EnumName(lesson) << " beside a finger at " << place;
            RestartMission();
        }
    }
}

TEST_F(LessonsTest, APalmThatComesDownWhileTheShoulderWeaponLocksOnDoesNotHoldItsShotBack) {
    const Vec2 target = OnScreen(Begin(CarapaceWeapon));
    const std::string finger =
        fmt::format("finger 0 at {} {} \n wait 0.1", target.x, Screen::Height() - target.y + 100);
    Do(finger + " \n finger 0 up \n wait 0.1 \n " + finger + " \n wait 0.5 \n finger 5 at 640 700 \n wait 0.5");
    Do("expect weapons TargetLocking \n finger 0 up \n wait 0.6");
    EXPECT_TRUE(PlaysOn());
}

TEST_F(LessonsTest, TheSightGreysOutsideTheHoleAndAShotThereIsNotFired) {
    const AttackableObject& target = Begin(CannonWeapon, true);
    InputFeed::MoveMouse(OnScreen(target));
    Do("mouse down Right \n wait 0.5 \n mouse at 100 100 \n step 3");
    const Image& sight = Get<Image>("Target/Sight");
    EXPECT_EQ(sight.GetColor(), (Color{0.5f, 0.5f, 0.5f}));
    EXPECT_NEAR(sight.GetRect().ScreenRect().Center().x, 100, 1);
    Do("mouse up Right \n wait 3");
    EXPECT_TRUE(Teaches("Tutorial_WeaponCannon"));
    EXPECT_LT(glm::distance(sight.GetRect().ScreenRect().Center(), OnScreen(target)), 2);
}

TEST_F(LessonsTest, APauseWhileTheCannonsLessonWaitsToCloseHarmsNothing) {
    for (const bool dies : {false, true}) {
        Begin(CannonWeapon, dies);
        Do("follow the hand 0.5 \n key Escape \n wait screen PauseMenu \n wait 3 \n tap Resume \n wait mission Active");
        Do("finger 0 at 600 400 \n finger 1 at 680 400 \n wait 0.1 \n finger 0 up \n finger 1 up \n wait 3");
        EXPECT_TRUE(dies ? PlaysOn() : Teaches("Tutorial_WeaponCannon")) << dies;
    }
}

// A lesson comes back, or makes way, within a single frame, and the player may leave in any of them.
TEST_F(LessonsTest, WhoeverLeavesAsALessonComesBackOrEndsPlaysOn) {
    const struct {
        TutorialScreen lesson;
        const char* hands;
        int firstFrame, step;  // in which the player leaves, counted from there
    } cases[] = {{DefaultWeapon, "follow the hand 0.3", 68, 1}, {CannonWeapon, "follow the hand 1", 0, 10}};
    for (int i = 0; i < 8; ++i) {
        for (const char* leave : {"key Escape", "pause \n step 2 \n resume"}) {
            for (const auto& c : cases) {
                const int frame = c.firstFrame + i * c.step;
                SCOPED_TRACE(fmt::format("{}, {} in frame {}", EnumName(c.lesson), leave, frame));
                Begin(c.lesson, c.lesson == CannonWeapon);
                Do(fmt::format("{} \n step {} \n {} \n wait 1", c.hands, frame, leave));
                if (Host().IsPaused()) Do("expect screen PauseMenu \n tap Resume \n wait mission Active");
                Play(3);
                if (Lessons().IsATutorialActive()) Do("follow the hand 1 \n wait 2.5");
                ASSERT_TRUE(PlaysOn());
            }
        }
    }
}

TEST_F(LessonsTest, AClickOnPauseThatEndsAsALessonOpensIsLost) {
    Start({.level = "FD01"});
    Spawn("UlvekMortarTank", {6, 0, 40});
    Do("finger 0 at Dialogue/Pause \n step 3");
    Lessons().ShowTutorialScreen(DefaultWeapon, "UlvekMortarTank");
    Do("finger 0 up \n wait 1");
    EXPECT_TRUE(Teaches("Tutorial_WeaponDefault"));
}

TEST_F(LessonsTest, AShotThatEndsAsALessonOpensIsNoFailure) {
    Start({.level = "FD01"});
    Spawn("UlvekMortarTank", {6, 0, 40});
    Do("finger 0 at 640 300 \n wait 0.5");
    Lessons().ShowTutorialScreen(DefaultWeapon, "UlvekMortarTank");
    Do("wait 0.1 \n finger 0 up \n wait 0.6");
    EXPECT_TRUE(Teaches("Tutorial_WeaponDefault"));
}

TEST_F(LessonsTest, TheHoleKeepsToItsTargetWhenTheWindowGrows) {
    for (const TutorialScreen lesson : {DefaultWeapon, CannonWeapon}) {
        Do("size 1280 720");
        Begin(lesson, true);
        Do("size 1920 1080 \n wait 0.1 \n follow the hand 1 \n wait 2.5");
        EXPECT_TRUE(PlaysOn()) << EnumName(lesson);
    }
}

TEST_F(LessonsTest, TheShoulderWeaponsLessonTakesTheOthersUntilItHasFired) {
    Begin(CarapaceWeapon);
    EXPECT_FALSE(IsAvailable(SelectedWeaponType::Default) || IsAvailable(SelectedWeaponType::PrimaryCannon));
    Do("follow the hand 1 \n wait 0.5");
    EXPECT_TRUE(Teaches("Tutorial_WeaponCarapace"));
    Do("follow the hand 1 2 \n wait 0.6");
    EXPECT_TRUE(PlaysOn());
    EXPECT_TRUE(IsAvailable(SelectedWeaponType::Default) && IsAvailable(SelectedWeaponType::PrimaryCannon));
}

TEST_F(LessonsTest, ALessonThatCannotOrNeedNotBeGivenOnlyHandsOutItsWeapons) {
    Start({});
    ASSERT_FALSE(Knight().m_CarapaceWeapon);
    GameData::GetInstance().GetTutorials().WeaponTutorial_BattleCannonTutorialShowCount = 1;
    for (const TutorialScreen lesson : {CarapaceWeapon, CannonWeapon}) {
        GameFeatures::GetInstance().ResetAllWeaponsAndShield(false);
        Begin(lesson);
        EXPECT_TRUE(PlaysOn());
        EXPECT_TRUE(IsAvailable(SelectedWeaponType::Default) && IsAvailable(SelectedWeaponType::PrimaryCannon));
        EXPECT_EQ(IsAvailable(SelectedWeaponType::CarapaceWeapon), lesson == CarapaceWeapon);
        EXPECT_FALSE(Shows("Weapons/Carapace"));
    }
    Lessons().ShowTutorialScreen(DefaultWeapon, "Nobody");
    Play(0.5f);
    EXPECT_TRUE(PlaysOn());
}

TEST_F(LessonsTest, TheHoleStaysWithinReachOfATargetOutOfThePicture) {
    Start({.level = "FD01"});
    for (const Vec3& place : {Vec3(300, 0, 30), Vec3(0, 0, -90)}) {
        Kill("UlvekMortarTank");
        Spawn("UlvekMortarTank", place);
        Begin(DefaultWeapon);
        const Vec2 hole = Lessons().GetTargetHolePos(), inside(0.2f * Screen::Height() - 1);
        EXPECT_TRUE(Screen::Area().Contains(hole - inside) && Screen::Area().Contains(hole + inside));
        EXPECT_FALSE(Lessons().CheckInputIsInsideFocusCircle(hole + Vec2(0.15f * Screen::Width() + 1, 0),
                                                             ETutorialBackgroundHoleScale::Big));
        Do("follow the hand 1 \n wait 2.5");
        EXPECT_TRUE(PlaysOn());
        RestartMission();
    }
}

TEST_F(LessonsTest, TheHoleLiesOnAHighTargetInAWideWindowToo) {
    Start({.level = "FD01"});
    Do("size 1680 720");
    Spawn("UlvekMortarTank", {6, 11, 60});
    const AttackableObject& target = Begin(CarapaceWeapon);
    const Vec2 middle = OnScreen(target);
    EXPECT_GT(middle.y, 0.7f * Screen::Height());
    EXPECT_LT(glm::distance(Lessons().GetTargetHolePos(), middle), 1);
}

TEST_F(LessonsTest, ALessonIsForgottenWhenAnotherOpensOrTheMissionRestarts) {
    Begin(DefaultWeapon);
    Do("follow the hand 0.2");  // it is to come back in a second
    Begin(CannonWeapon);
    Play(4);
    EXPECT_TRUE(Teaches("Tutorial_WeaponCannon"));
    EXPECT_FALSE(Lessons().TutorialDefaultWeaponScrnActive());

    Do("follow the hand 0.5");  // it waits to close, and would come back
    RestartMission();
    Spawn("UlvekMortarTank", {6, 0, 40});
    Do("wait 3 \n finger 0 at 200 300 \n wait 0.2");
    EXPECT_TRUE(PlaysOn());
    EXPECT_EQ(PlayerWeaponControl::GetInstance().State(), WeaponControlState::BasicShooting);
}

TEST_F(LessonsTest, AKnightWhoFallsBeforeALessonComesBackIsRevivedWithoutIt) {
    Start({});
    for (const TutorialScreen lesson : {DefaultWeapon, CannonWeapon}) {
        SCOPED_TRACE(EnumName(lesson));
        Begin(lesson);
        Do("follow the hand 0.4 \n fell the knight \n wait mission Results \n wait 1");
        Host().ExitUI(EExitUIType::Revive);
        Deploy();
        Spawn("UlvekMortarTank", {6, 0, 40});
        Play(3);
        EXPECT_TRUE(PlaysOn());
    }
}

// Time stands in a lesson while it waits, while the cannon aims and while the shoulder weapon locks on.
const struct Standstill {
    const char* name;
    TutorialScreen lesson;
    const char* hands;
    const char* passes;
} kStandstills[] = {
    {"GunWaits", DefaultWeapon, "", "follow the hand 1 \n wait 2.5"},
    {"CannonWaits", CannonWeapon, "", "follow the hand 2.5 \n wait 1"},
    {"CannonAims", CannonWeapon, "mouse down Right \n wait 0.4", "follow the hand 2.5 \n wait 1"},
    {"ShoulderWeaponWaits", CarapaceWeapon, "", "follow the hand 1 2 \n wait 1"},
    {"ShoulderWeaponLocksOn", CarapaceWeapon, "mouse Left 0.08 \n wait 0.08 \n mouse down Left \n wait 0.4",
     "follow the hand 1 2 \n wait 1"},
};

class StandstillTest : public LessonsTest, public testing::WithParamInterface<Standstill> {
protected:
    void Reach() {
        Do("set player past RS04");
        Hub().GetInventory().LoadDefaultInventory("prologue", Hub().GetActiveKnightState().get());
        Start({});
        InputFeed::MoveMouse(OnScreen(Begin(GetParam().lesson)));
        Do(GetParam().hands);
        ASSERT_EQ(Time::Scale(), 0);
    }
    void LetGo() { Do("mouse up Left \n mouse up Right \n wait 3"); }
    static GameData& Hub() { return GameData::GetInstance(); }
};
INSTANTIATE_TEST_SUITE_P(, StandstillTest, testing::ValuesIn(kStandstills),
                         [](const auto& info) { return info.param.name; });

TEST_P(StandstillTest, CannotBePausedAndIsPassedAfterTheGameWasInTheBackground) {
    Reach();
    Do("key Escape \n wait 0.3 \n expect mission Active \n pause \n wait 1 \n resume \n expect mission Active");
    LetGo();
    if (Lessons().IsATutorialActive()) Do(GetParam().passes);
    EXPECT_TRUE(PlaysOn());
}

TEST_P(StandstillTest, IsGoneAfterARestart) {
    Reach();
    RestartMission();
    LetGo();
    EXPECT_TRUE(PlaysOn());
}

// A shot can still land in the frame in which the lesson opens.
TEST_P(StandstillTest, LetsTheKnightFallAndIsGoneAfterTheRevive) {
    Reach();
    Do("fell the knight \n wait mission Results \n wait screen FailureScreen");
    Host().ExitUI(EExitUIType::Revive);
    Deploy();
    LetGo();
    EXPECT_TRUE(PlaysOn());
}

TEST_F(LessonsTest, ADoubleClickPassesTheShoulderWeaponsOnTheSlowestMachine) {
    InputFeed::MoveMouse(OnScreen(Begin(CarapaceWeapon)));
    SetFrameRate(3);
    for (const bool down : {true, false, true}) InputFeed::Set(MouseButton::Left, down);  // all between two frames
    Play(2);
    Do("mouse up Left \n wait 3");
    EXPECT_TRUE(PlaysOn());
}

TEST_F(LessonsTest, WhoHoldsAfterADoubleClickAlreadyPassesTheShoulderWeapons) {
    Start({.level = "FD01"});
    GameFeatures::GetInstance().SetWeaponAvailability(SelectedWeaponType::CarapaceWeapon, false);
    Do("mouse Left 0.1 \n wait 0.1 \n mouse down Left \n wait 0.5");
    Begin(CarapaceWeapon);
    Do("mouse up Left \n wait 0.6");
    EXPECT_TRUE(PlaysOn());
}

TEST_F(LessonsTest, TheShoulderWeaponsWaitsForASecondClickInThePlaceOfTheFirstHoweverLongThatTakes) {
    const std::pair<const char*, bool> cases[] = {
        {"mouse Left 0.3 \n wait 0.1 \n mouse Left 1", true},
        {"mouse Left 0.7 \n wait 2 \n mouse Left 1", true},
        {"mouse Left 1", false},
        {"mouse Left 0.1 \n mouse at 100 100 \n mouse Left 1", false},
    };
    for (const auto& [clicks, passes] : cases) {
        Start({.level = "FD01"});
        InputFeed::MoveMouse(OnScreen(Spawn("UlvekMortarTank", {6, 0, 40})));
        Do("mouse Left 0.1 \n wait 0.1");  // the gun's
        Begin(CarapaceWeapon);
        Do(clicks);
        Play(1);
        EXPECT_EQ(PlaysOn(), passes) << clicks;
    }
}

TEST_F(LessonsTest, EachReportsWhenItIsPassedAndWhenItComesBack) {
    using Events = std::vector<std::string>;
    RecordedEvents events;
    Begin(DefaultWeapon);
    Do("follow the hand 0.3 \n wait 2.5");
    EXPECT_EQ(events.Take("tutorialName"), Events{"tutorialStarted DefaultWeapon"});
    Do("follow the hand 1 \n wait 2.5");
    EXPECT_EQ(events.Take("tutorialName"), Events{"tutorial DefaultWeapon"});

    Begin(CannonWeapon);
    Do("follow the hand 1 \n wait 2.5");  // the target lives
    EXPECT_EQ(events.Take("tutorialName"), (Events{"tutorial CannonWeapon", "tutorialStarted CannonWeapon"}));

    Begin(CarapaceWeapon);
    Do("follow the hand 1 2 \n wait 1");
    EXPECT_EQ(events.Take("tutorialName"), Events{"tutorial CarapaceWeapon"});
}

// Whatever the hands have done, the game runs again or a lesson says what to do.
TEST_F(LessonsTest, RandomTapsNeverLeaveTheMissionStandingStill) {
    std::mt19937 chance(7);
    const auto roll = [&](int sides) { return static_cast<int>(chance() % sides); };
    Start({.level = "FD01"});
    for (int round = 0; round < 18; ++round) {
        const auto lesson = static_cast<TutorialScreen>(round % 3);
        Begin(lesson, round % 2);
        for (int move = 0; move < 50; ++move) {
            const int what = roll(20), finger = roll(2);
            if (what == 0) InputFeed::Tap(Key::Escape);
            if (what >= 1 && what < 10) InputFeed::SetFinger(finger, {400 + roll(600), 150 + roll(400)});
            if (what >= 10) InputFeed::LiftFinger(finger);
            Step(1 + roll(24));
        }
        Do("finger 0 at 5 700 \n finger 1 at 5 700 \n finger 0 up \n finger 1 up \n wait 1");
        if (Host().IsPaused()) Do("wait screen PauseMenu \n tap Resume \n wait mission Active");
        Play(4);
        if (Lessons().IsATutorialActive())
            Do(fmt::format("follow the hand 2.5 {} \n wait 1.5", lesson == CarapaceWeapon ? 2 : 1));
        ASSERT_TRUE(PlaysOn()) << "round " << round << ", screen " << Screen();
    }
}

TEST_F(LessonsTest, EveryThirdEmptyShotBringsAHintAndEveryThirdHintPointsToOtherWeapons) {
    Start({});
    for (int hint = 1; hint <= 3; ++hint) {
        for (int shot = 1; shot <= 5; ++shot) {
            Host().OnWeaponOutOfAmmo(SelectedWeaponType::PrimaryCannon);
            EXPECT_EQ(Shows("BattleCannon/Empty"), shot >= 3);
        }
        EXPECT_EQ(Shows("BattleCannon/Highlight"), hint < 3);
        EXPECT_EQ(Shows("TryOtherWeapons"), hint == 3);
        Play(3.1f);
        EXPECT_FALSE(Shows("BattleCannon/Empty") || Shows("BattleCannon/Highlight") || Shows("TryOtherWeapons"));
    }
}

TEST_F(LessonsTest, ALoadedCannonNoLongerSaysThatItReloads) {
    Start({});
    Hud().ToggleCooldownSetOutOfAmmo(SelectedWeaponType::PrimaryCannon, true, true);
    ASSERT_TRUE(Shows("BattleCannon/Empty") && Shows("BattleCannon/Highlight"));
    Step();
    EXPECT_FALSE(Shows("BattleCannon/Empty") || Shows("BattleCannon/Highlight"));
}

TEST_F(LessonsTest, TheGunsHeatIsExplainedOnceAndItsHintRestartsWithEachEmptyShot) {
    Start({});
    const auto overheat = [&](float thenWait) {
        Host().OnWeaponOutOfAmmo(SelectedWeaponType::Default);
        Play(thenWait);
    };
    overheat(2.9f);
    EXPECT_TRUE(Reads("short bursts") && Settings().BrennetOverheatDialogShown);
    Play(0.2f);
    overheat(0.1f);
    EXPECT_FALSE(Reads("short bursts") || Reads("OVERHEATED"));
    overheat(2);
    overheat(2);
    EXPECT_TRUE(Reads("OVERHEATED"));
    Play(1.1f);
    EXPECT_FALSE(Reads("OVERHEATED"));
}

TEST_F(LessonsTest, AVeteranGetsNoHints) {
    Do("set player past HB01");
    Start({});
    for (int shot = 0; shot < 3; ++shot) Host().OnWeaponOutOfAmmo(SelectedWeaponType::Default);
    EXPECT_FALSE(Shows("Brennet/Empty") || Shows("Overheating"));
}

}  // namespace lessons_test
