#include <gtest/gtest.h>

#include "engine/text/Markup.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/hud/HUDEnemyHealthBar.h"
#include "game/hud/HUDFuryMeter.h"
#include "game/items/Inventory.h"
#include "game/mission/host/LevelManager.h"
#include "game/player/PlayerShield.h"
#include "game/ui/tutorial/ZRTutorial.h"
#include "tests/support/DuelStage.h"
#include "tests/support/HUDWorld.h"
#include "tests/support/Match.h"

// The tutorials that no mission places, played against real enemies.
namespace reminders_test {

class RemindersTest : public testing::Test, protected HUDWorld {
protected:
    void Meet(const std::string& units, const std::string& points) {
        Start(
            {.objects = R"(<object name="Foe" position="6 0 62" rotation="0 180 0"><Spawner m_sUnitID="Foe" units=")" +
                        units + R"("><point at="0 0 0"/>)" + points + "</Spawner></object>"});
        DuelStage::SetHitPoints(Knight(), 1e6f);
        Spawn("Foe");
    }

    static GameData& Hub() { return GameData::GetInstance(); }
};

TEST_F(RemindersTest, BlockingIsDemonstratedWhileTheFightGoesOn) {
    Meet("2 UlvekRocketeer", R"(<point at="0 0 10" do="PrimaryWeapon -1"/>)");
    Do(R"(wait text "a red ring")");
    EXPECT_EQ(Time::Scale(), 1);
    Do(R"(kill Foe
          wait no text "a red ring" within 6)");
}

TEST_F(RemindersTest, TheDemonstrationOfBlockingMakesWayForADuel) {
    Meet("UlvekWalker", R"(<point at="0 0 4" do="Melee Enable_CamA"/><point at="0 0 30"/>)");
    Do("wait duel offered \n wait 0.5");
    for (int miss = 0; miss < CoreValues::Get().Tutorials.DynamicShieldConcecutiveBlockFailCount; ++miss)
        Knight().GetShield()->OnFailedToBlockAttack();
    Do(R"(expect text "a red ring"
          autoplay skilled
          wait duel within 2
          step 2
          expect no text "a red ring")");
}

TEST_F(RemindersTest, TheDuelsBarIsDemonstratedAfterThreeMissesAndTheTapThatEndsItIsNoBlow) {
    Meet(
        "UlvekWalker",
        R"(<point at="0 0 4" do="Melee Enable_CamA"/><point at="0 0 12" do="Melee ForceInitiate"/><point at="0 0 30"/>)");
    Do(R"(wait text "as the arrows meet" within 60
          wait 1
          tap 640 360
          expect text "as the arrows meet"
          wait text "to continue"
          tap 640 360
          step 2
          expect no text "as the arrows meet"
          wait duel moment 0
          tap 640 360
          expect text "CRITICAL"
          autoplay skilled
          wait no duel within 60)");
    EXPECT_EQ(Hub().GetTutorials().MeleeTutorial_MeleeBarInteractionHintShowCount, 1);
}

TEST_F(RemindersTest, TheShoulderWeaponsGestureEndsTheReminderOnceItCouldBeRead) {
    Do("set player past RS04");
    Hub().GetInventory().LoadDefaultInventory("prologue", Hub().GetActiveKnightState().get());
    Meet("3 UlvekGrunt", R"(<point at="0 0 10" do="PrimaryWeapon -1"/>)");
    Do(R"(wait text "hold to lock on"
          follow the hand 1 2
          expect text "hold to lock on"
          wait no text "hold to lock on" within 1.5)");
}

TEST_F(RemindersTest, AdviceOnTheGunsAndTheShieldMakesWayForADuelAndForTheEnd) {
    const auto adviceGiven = [this] {
        int given = 0;
        for (const char* words : {"hold to lock on", "use another", "short bursts", "Each block uses"})
            given += Reads(words);
        return given;
    };
    Hub().GetInventory().LoadDefaultInventory("prologue", Hub().GetActiveKnightState().get());
    for (const bool duels : {true, false}) {
        Start({.objects = R"(<template src="tutorials/ShoulderWeapon" name="Lesson"/>)"});
        auto& giant = *Spawn("UlvekWalker", {0, 0, 50}).As<AttackableLargeEnemy>();
        Get<ZRTutorial>("Lesson").Show();
        Hud().ToggleTryAlternativeWeapons(true);
        Hud().ToggleWeaponOverheating(true);
        Hud().ToggleShieldAmmoHint(true);
        Step(2);
        EXPECT_EQ(adviceGiven(), 4);

        if (duels)
            Knight().BeginMelee(giant, *giant.GetMeleeEnemy(), false, false);
        else
            Level().EndLevel(3);
        Step(3);
        EXPECT_EQ(adviceGiven(), 0) << (duels ? "in a duel" : "at the end");
    }
}

TEST_F(RemindersTest, TheFirstMatchExplainsFuryAndTheChargeAndTheSecondNothing) {
    Start({.objects = R"(<template src="tutorials/MultiplayerTutorial_FirstBattle" name="Lesson"/>
        <object name="Foe" position="6 0 92" rotation="0 180 0"><Spawner m_sUnitID="Foe" m_iSpawnerFlags="NPCKnight">
          <point at="0 0 0"/><point at="0 0 12" do="MP_MeleeStartingSoon"/>
          <point at="0 0 52"><command do="Melee ForceInitiate" bCommandObjParam2="true"/></point><point at="0 0 60"/>
        </Spawner></object>)"});
    RestartAsMatch(*this, "<b>Ash");

    ZRTutorial& lesson = Get<ZRTutorial>("Lesson");
    lesson.Show();
    Spawn("Foe");
    Do(R"(wait text "Kills build fury"
          wait 1.3
          tap 640 360
          step 2
          expect no text "Kills build fury")");
    Hud().GetPlayerFuryMeter()->IncreaseFury(0.5f);
    Hud().GetOpponentFuryMeter()->IncreaseFury(1);
    Step();
    EXPECT_LT(Hud().GetOpponentFuryMeter()->GetFuryPercentage(), Hud().GetPlayerFuryMeter()->GetFuryPercentage());
    Do(R"(wait text "about to charge"
          wait duel
          wait 0.5
          expect no text "about to charge")");
    EXPECT_EQ(Markup::Strip(HUDEnemyHealthBar::NameOf(*Units("Foe").at(0))), "<b>Ash");

    EXPECT_TRUE(Hub().GetTutorials().PlayerHasCompletedMultiplayerTutorial());
    lesson.Show();
    Step(2);
    EXPECT_FALSE(lesson.IsActive());
}

}  // namespace reminders_test
