#include <gmock/gmock.h>

#include "engine/scene/SceneObject.h"
#include "game/combat/AttackInfo.h"
#include "game/combat/scenery/AttackableSceneryItem.h"
#include "game/enemies/vehicles/AttackableAirVehicle.h"
#include "game/enemies/vehicles/AttackableHoverVehicle.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/items/InventoryItem.h"
#include "game/mission/score/ScoreDataResults.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/AchievementManager.h"
#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/services/simulated/SimulatedGamesService.h"
#include "game/shell/Global.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/SessionLines.h"
#include "tests/support/SignIn.h"
#include "tests/support/TestGame.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Achievements : TestGame {
    Achievements() { Hub(); }

    static AchievementManager& Manager() { return AchievementManager::GetInstance(); }
    static std::vector<std::string> Unlocked() {
        std::vector<std::string> ids;
        for (const auto& achievement : Manager().Achievements())
            if (achievement->IsUnlocked()) ids.push_back(achievement->GameID().substr(sizeof "Achievement"));
        return ids;
    }
    static int Count(std::string_view id) {
        return dynamic_cast<Achievement_Counter&>(*Manager().GetAchievement(id)).Counter();
    }
    void SignIn() {
        ZRGPGServicesManager::GetInstance().Initialise({});
        world.Step();
    }
};

}  // namespace

TEST_F(Achievements, ComeFromWhatHappensInPlay) {
    const struct {
        const char* what;
        void (*happen)(AchievementManager&);
        std::vector<std::string> unlocked;
    } cases[] = {
        {"a jump over a band skips it", [](auto& m) { m.OnNewLevelReached(12); }, {"Level2"}},
        {"below the first band there is none", [](auto& m) { m.OnNewLevelReached(4); }, {}},
        {"a combo of 8", [](auto& m) { m.OnCombo(7), m.OnCombo(8); }, {"Combo1"}},
        {"twenty massacres",
         [](auto& m) {
             for (int i = 0; i < 20; ++i) m.OnMassacre();
         },
         {"Combo2"}},
        {"nine kills by one blast", [](auto& m) { m.OnBattleCannonBlastKills(9); }, {}},
        {"ten kills by one blast", [](auto& m) { m.OnBattleCannonBlastKills(10); }, {"MasterBattleCannon"}},
        {"a lucky craft", [](auto& m) { m.OnItemCrafted(true); }, {"Crafting1", "CraftingLucky"}},
        {"an ordinary piece",
         [](auto& m) { m.OnItemEquipped(*MakeItem(ItemSubType::Helm, 5, ItemQuality::Superior)); },
         {"EquipWargear"}},
        {"a masterwork fist",
         [](auto& m) { m.OnItemEquipped(*MakeItem(ItemSubType::PowerFist, 5, ItemQuality::Masterwork)); },
         {"EquipWargear", "EquipMasterworkWargear", "GotGauntlet"}},
        {"a unit of both names is an Ulvek",
         [](auto& m) {
             EXPECT_EQ(m.UpdateKillsAchievements({{"UlvekZovovThing", 249.5}, {"ZovovGrunt", 250}, {"Crate", 9}}), 499);
         },
         {"KillZovov1"}},
    };
    for (const auto& [what, happen, unlocked] : cases) {
        Manager().ResetAchievements();
        happen(Manager());
        EXPECT_EQ(Unlocked(), unlocked) << what;
    }
}

TEST_F(Achievements, AWeaponIsMasteredOnItsOwnKindOfUnit) {
    SceneObject& object = SceneObject::Create("Unit");
    AttackableObject& ground = object.Add<AttackableObject>();
    AttackableObject& air = object.Add<AttackableAirVehicle>();
    AttackableObject& hover = object.Add<AttackableHoverVehicle>();
    const struct {
        AttackType weapon;
        AttackableObject& unit;
        const char* scoredAs;
        int scorvaGun, autoCannon;
    } cases[] = {
        {AttackType::ScorvaGun, ground, "UlvekMortarTank", 1, 0},
        {AttackType::ScorvaGun, ground, "UlvekBombardTank", 1, 0},
        {AttackType::ScorvaGun, ground, "ZovovSiegeTank", 1, 0},
        {AttackType::ScorvaGun, ground, "UlvekTruck", 0, 0},
        {AttackType::AutoCannon, ground, "UlvekTruck", 0, 0},
        {AttackType::AutoCannon, air, "UlvekBomber", 0, 1},
        {AttackType::AutoCannon, hover, "ZovovSkimmer", 0, 1},
        {AttackType::AutoCannon, hover, "ZovovSiegeTank", 0, 0},
        {AttackType::Brennet, air, "UlvekBomber", 0, 0},
    };
    for (const auto& c : cases) {
        Manager().ResetAchievements();
        c.unit.ScoreDefID = c.scoredAs;
        const AttackInfo byPlayer(c.weapon, AttackSource::Player, 1), byEnemy(c.weapon, AttackSource::Enemy, 1);
        for (const AttackInfo* attack : {&byPlayer, &byEnemy}) Manager().OnAttackableKilled(attack, c.unit);
        Manager().OnAttackableKilled(nullptr, c.unit);
        EXPECT_EQ(Count("Achievement_MasterScorvaGun"), c.scorvaGun) << c.scoredAs;
        EXPECT_EQ(Count("Achievement_MasterAutoCannon"), c.autoCannon) << c.scoredAs;
    }
}

TEST_F(Achievements, EightKillsInOneBurstMasterTheBrennet) {
    SceneObject& object = SceneObject::Create("Unit");
    AttackableObject& soldier = object.Add<AttackableObject>();
    AttackableObject& crate = object.Add<AttackableSceneryItem>();
    const AttackInfo burst(AttackType::Brennet, AttackSource::Player, 1);
    const auto kill = [&](AttackableObject& unit) {
        Analytics::GetStatsTracker().OnAttackableKilled(&burst, &unit);
        Manager().OnAttackableKilled(&burst, unit);
    };
    for (int i = 0; i < 7; ++i) kill(soldier);
    kill(crate);
    EXPECT_THAT(Unlocked(), IsEmpty());
    kill(soldier);
    EXPECT_THAT(Unlocked(), ElementsAre("MasterBrennet"));
}

TEST_F(Achievements, AStoryMissionAlsoCountsChaptersThatWereWonEarlier) {
    Reach("HB01");
    for (const char* id : {"RS01", "RS02", "RS03", "RS04"}) Win(id);
    Hub().SetSelectedLevel(&Level("HB01"));
    Hub().SetSelectedChallenge(Level("HB01").GetChallenge(0));
    Manager().OnMissionCompleted(EChallengeType::Challenge, {});
    EXPECT_THAT(Unlocked(), IsEmpty());
    Manager().OnMissionCompleted(EChallengeType::Story, {});
    EXPECT_THAT(Unlocked(), ElementsAre("CompleteChapter1"));
    EXPECT_TRUE(AchievementManager::CanBeEarned(*Manager().GetAchievement("Achievement_CompleteChapter2")));
    EXPECT_FALSE(AchievementManager::CanBeEarned(*Manager().GetAchievement("Achievement_CompleteChapter3")));
}

TEST_F(Achievements, WhatWasReachedWhileSignedOutIsReportedLaterOfEitherKind) {
    SimulatedGamesService service;
    Manager().OnPrologueCompleted();
    Manager().UpdateKillsAchievements({{"UlvekGrunt", 300}});
    EXPECT_TRUE(Manager().PendingOnlineNotifications());
    Manager().SynchroniseOnlineIfRequired();
    const auto knows = [&](std::string_view id) { return service.IsUnlocked(*AchievementManager::FindMapping(id)); };
    EXPECT_FALSE(knows("Achievement_CompletePrologue"));
    SignIn();
    Manager().SynchroniseOnlineIfRequired();
    EXPECT_TRUE(knows("Achievement_CompletePrologue"));
    EXPECT_TRUE(knows("Achievement_KillUlvek1"));
    EXPECT_FALSE(knows("Achievement_KillUlvek2"));
    EXPECT_FALSE(Manager().PendingOnlineNotifications());
}

TEST_F(Achievements, ACountGoesOnAfterALoadUnlessItIsDamaged) {
    const struct { int target, saved, loaded; } cases[] = {{5, 3, 3}, {5, -3, 0}, {-5, -3, -3}, {-5, 3, 0}};
    for (const auto& c : cases) {
        Achievement_Counter achievement("Any", 1, 5, c.target);
        ZRKeyValueStore store;
        store.SetInt(achievement.SaveLoadKey() + ".int", c.saved);
        achievement.Load(store);
        EXPECT_EQ(achievement.Counter(), c.loaded) << c.saved << " of " << c.target;
    }
}

TEST_F(Achievements, AnotherSavedGameBringsItsOwn) {
    Manager().OnCombo(8);
    Manager().UpdateKillsAchievements({{"UlvekGrunt", 100}});
    Hub().SaveGameNow();
    Manager().OnPrologueCompleted();
    Manager().UpdateKillsAchievements({{"UlvekGrunt", 999}});
    Hub().LoadGame();
    EXPECT_THAT(Unlocked(), ElementsAre("Combo1"));
    EXPECT_EQ(Count("Achievement_KillUlvek2"), 100);
    Hub().LoadGame(true);
    EXPECT_THAT(Unlocked(), IsEmpty());
}

TEST_F(Achievements, TheToastAlsoComesToWhoeverIsSignedIn) {
    SignInToGamesService();
    PlayLines("set player past \n scene FrontEnd \n wait screen Home");
    ASSERT_TRUE(ZRGPGServicesManager::GetInstance().IsAuthenticated());
    Manager().OnCombo(8);
    PlayLines("wait toast UIAchievementNotification \n wait text \"In Full Swing\"");
}

TEST_F(Achievements, TheToastDoesNotCoverTheLoadingScreensTitle) {
    PlayLines("set player past \n scene FrontEnd \n wait screen Home");
    Global::StartScreenFade(ScreenFades::Direction::Out);
    Manager().OnCombo(8);
    PlayLines("wait 2 \n expect no toast");
    Global::ReturnToFrontEnd();
    PlayLines("wait text \"Returning to the hangar\" \n wait 0.5 \n expect no toast \n wait screen Home");
    PlayLines("wait toast UIAchievementNotification within 2");
}

TEST_F(Achievements, NoToastCoversAFightButItComesWithTheResults) {
    PlayLines("set player past RS02 \n mission RS01 \n autoplay off");
    Manager().OnCombo(8);
    PlayLines("wait 2 \n expect no toast \n fell the knight \n wait toast UIAchievementNotification within 10");
}

TEST_F(Achievements, EachIsToldByAToastOnce) {
    PlayLines("set player past \n scene FrontEnd \n wait screen Home");
    Manager().OnCombo(8);
    Manager().OnItemCrafted(false);
    PlayLines(
        "wait toast UIAchievementNotification \n wait text \"First Sparks\" \n wait text \"In Full Swing\" \n wait no "
        "toast");
    Hub().SaveGameNow();
    EXPECT_EQ(Store().GetInt("Achievement.Achievement_Combo1"), 3);
    Hub().LoadGame();
    PlayLines("wait 1 \n expect no toast");
}
