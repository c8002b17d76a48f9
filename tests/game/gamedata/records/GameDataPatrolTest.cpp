/*
 * Plays a patrol slot through its life: a patrol is drawn, lost or won, recharged, paid for, saved
 * and dropped for another game. The fixture opens slot PL01 with a chosen number of initial
 * patrols; the tests then change the clock, the tuning or the store and look at the slot again.
 * Environments are state shared between the slots: one is marked as used while a drawn patrol
 * holds it, so several tests follow that mark as well as the slot itself.
 */
#include <set>

#include "game/gamedata/records/GameDataPatrol.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "tests/support/FakeNotifications.h"
#include "tests/support/TestGame.h"

struct PatrolSlot : TestGame {
    static GameDataPatrol& Slot() { return *Level("PL01").GetPatrol(); }
    static void OpenSlot(int initialPatrols) {
        Hub();
        // The tuning has to be in place before Refresh, which draws the first patrol from it.
        Tuning().Patrols.AmountOfInitialPatrols = initialPatrols;
        Reach("HB01");
        Slot().Refresh();
    }
};

TEST_F(PatrolSlot, APassEmptiesItUntilItHasRecharged) {
    FakeNotifications device;
    OpenSlot(1);
    EXPECT_TRUE(Slot().IsInitialPatrol());
    EXPECT_EQ(Slot().GetEnemyLevel(), Tuning().Patrols.InitialPatrolEnemyLevel);
    const GameDataPatrolEnvironment& environment = *Slot().GetPatrolEnvironment();
    EXPECT_TRUE(environment.GetUsed());
    EXPECT_EQ(Level("PL01").GetDescription(), environment.GetLongDesc());
    const int seed = Slot().GetSeed();
    // A lost patrol stays in the slot, so the seed must not change.
    Slot().UpdatePatrolResult(false);
    EXPECT_EQ(Slot().GetSeed(), seed);
    // Read before the looted count goes up, to be compared with the chance of the next patrol: the
    // count must not carry over.
    const float chanceOfBonusItem = Slot().GetBonusItemDropChance();
    Slot().IncBonusItemLootedCount();

    // Doubles the speed of recharging, so a RechargeTime of 3600 would mean a wait of 1800
    // seconds.
    Tuning().VIPBens[0].PReg = 2;
    Slot().UpdatePatrolResult(true);
    const TimeSpan wait = TimeSpan::FromSeconds(Tuning().Patrols.RechargeTime / 2);
    EXPECT_EQ(Profile().GetNumPatrolMedals(), 1);
    EXPECT_FALSE(environment.GetUsed() || Slot().NeedsRefresh());
    EXPECT_TRUE(Slot().GetObfuscatedName().starts_with("Uncharted Sector 00"));
    ASSERT_EQ(device.pending.size(), 1u);
    EXPECT_EQ(device.pending[0].fireTime, DateTime::UtcNow() + wait);
    EXPECT_EQ(device.pending[0].info.at("PatrolSeed"), "0");

    Pass(wait);
    ASSERT_TRUE(Slot().NeedsRefresh());
    // Saving first settles earlier requests, so the one seen below comes from Refresh.
    Hub().SaveGameNow();
    Slot().Refresh();
    EXPECT_FALSE(Slot().IsInitialPatrol());
    EXPECT_TRUE(Hub().IsSaveRequested()) << "or a restart would draw another";
    EXPECT_EQ(Slot().GetBonusItemDropChance(), chanceOfBonusItem) << "or in time no patrol would bring anything";
}

TEST_F(PatrolSlot, PayingEndsTheWaitAndItsNotificationAtAnyVIPLevel) {
    FakeNotifications device;
    OpenSlot(0);
    for (const int vipLevel : {-1, 99}) {
        Hub().SaveGameNow();
        // The level goes in through the store, as a loaded game would bring it; -1 cannot be an
        // index into VIPBens.
        Store().SetInt("Player.VIPLevel", vipLevel);
        Profile().Load(Store());
        Slot().ForceRescan();
        EXPECT_FALSE(Slot().HasRecharged());
        Slot().RechargeInstantly();
        EXPECT_TRUE(Slot().NeedsRefresh());
        EXPECT_TRUE(device.pending.empty());
    }
}

TEST_F(PatrolSlot, EachHasAPlaceOfItsOwn) {
    OpenSlot(0);
    // Equal pointers collapse in a set, so five entries mean five different environments.
    std::set<const GameDataPatrolEnvironment*> places;
    for (const char* id : {"PL01", "PL02", "PL03", "PL04", "PL05"}) {
        GameDataPatrol& slot = *Level(id).GetPatrol();
        if (!slot.GetPatrolEnvironment()) slot.Refresh();
        places.insert(slot.GetPatrolEnvironment());
    }
    EXPECT_EQ(places.size(), 5u);
}

TEST_F(PatrolSlot, ItsEnemiesFollowThePlayerUpToTheForgesCapAndAThreatDecidesNothing) {
    OpenSlot(0);
    Profile().SetCurrentLevel(10);
    Tuning().Patrols.EnemyLevel = {50};
    // Asked while the enemy level is still 0, and again once it is set: the answer must be the
    // same.
    const int threat = Slot().GetThreatLevel(true);
    EXPECT_EQ(Slot().GetEnemyLevel(), 0);
    Slot().SetAppropriateEnemyLevel();
    EXPECT_EQ(Slot().GetThreatLevel(true), threat);
    EXPECT_TRUE(Slot().GetEnemyLevel() >= 8 && Slot().GetEnemyLevel() <= 11);

    // The cap now lies below the 8 to 11 that level 10 allows, so the result is exactly 5.
    Tuning().Patrols.EnemyLevel = {5};
    Slot().Refresh();
    Slot().SetAppropriateEnemyLevel();
    EXPECT_EQ(Slot().GetEnemyLevel(), 5);
}

TEST_F(PatrolSlot, ItComesBackFromASaveButNotIntoAnotherGame) {
    OpenSlot(1);
    Slot().IncreaseAttemptCount();
    const std::string name = Slot().GetObfuscatedName();
    SaveAndRestart();
    EXPECT_EQ(Slot().GetObfuscatedName(), name);
    EXPECT_EQ(Slot().GetAttemptCount(), 1);
    const GameDataPatrolEnvironment& environment = *Slot().GetPatrolEnvironment();
    EXPECT_TRUE(environment.GetUsed());

    Store().ClearAll();
    Hub().OnLoadSuccess();
    // One sum checks three values; anything left over from the first game would show in it.
    EXPECT_EQ(Slot().GetSeed() + Slot().GetAttemptCount() + Slot().GetEnemyLevel(), 0);
    EXPECT_EQ(Slot().GetPatrolEnvironment(), nullptr);
    EXPECT_FALSE(environment.GetUsed());
}

TEST_F(PatrolSlot, ADevelopersPatrolTakesNoEnvironmentAndItsSeedDecidesTheBonus) {
    Slot().SetDebugPatrolValues(1234, "DM", "RS02");
    EXPECT_FALSE(Slot().GetPatrolEnvironment()->GetUsed());
    EXPECT_TRUE(Slot().GetObfuscatedName().starts_with("Dunmarrow Sector "));

    // The bonus item scales with the enemy level, so that is chosen first: level 5 with an offset
    // of 2 would give 7.
    Slot().SetAppropriateEnemyLevel();
    const RewardPtr bonus = Slot().GetBonusItem();
    ASSERT_TRUE(bonus);
    EXPECT_EQ(bonus->RandomSeed(), 1234);
    EXPECT_EQ(bonus->GetScalingLevel(), Slot().GetEnemyLevel() + Tuning().Patrols.PatrolBonusItemRewardLevelOffset);
}
