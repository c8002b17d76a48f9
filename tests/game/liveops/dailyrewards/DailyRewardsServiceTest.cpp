#include <random>

#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/items/Inventory.h"
#include "game/liveops/dailyrewards/DailyRewards.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/online/server/GameServer.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

struct DailySupplies : TestGame {
    DailySupplies() {
        Reach("RS04");
        Open();
    }
    // What the game does on its start: the calendar is there, and looks in on reaching the hangar.
    void Open() {
        Hub();
        ServerSettingsInterface::Init();
        world.Load(R"(<template src="shell/DailyRewards"/>)");
        if (backEnd.signedIn) LogIn();
        LookIn();
    }
    void LogIn() {
        backEnd.signedIn = true;
        GameServerClient::Start();
        NManager::Init(
            {}, {}, [](std::string_view) {}, [](int) {}, [](int) {}, {});
        NManager& client = *NManager::GetInstance();
        client.SetIsSupported(true);
        client.FacebookConnectionRequest("token", {}, {});
        EXPECT_TRUE(world.PlayUntil([&] { return client.IsLoggedIn(); }));
    }
    void LookIn() {
        Daily().OnHitTriggerPoint();
        world.Play(2);
    }
    void Claim(float wait = 2) {
        Daily().UserPressed_Claim(wait);
        world.Play(wait + 1);
    }
    void Reopen(TimeSpan away = {}) {
        const WallClock::Moment closed = WallClock::UtcNow();
        world.Restart();
        WallClock::Set(closed);
        Pass(away);
        Open();
    }
    static DailyRewards& Daily() { return *DailyRewards::GetInstance(); }
    static int LastDay() { return Profile().DR_GetLastRewardIndex_Reg(); }
    // Items come as crates, and nothing is opened here.
    static int Received() {
        constexpr int kFirstEquipment = 9;
        return Hub().GetRewardSystem().GetNumPendingRewards() +
               static_cast<int>(Hub().GetInventory().GetAllItems().size()) - kFirstEquipment;
    }

    struct SignedOutBackEnd : FakeBackEnd {
        SignedOutBackEnd() { signedIn = false; }
    } backEnd;
};

TEST_F(DailySupplies, AMissedDayComesADayLater) {
    EXPECT_EQ(Daily().GetNumAvailableDailyRewards(), 1);
    Claim();
    EXPECT_EQ(LastDay(), 1);
    Claim();
    LookIn();
    EXPECT_EQ(Received(), 1) << "once a day";
    EXPECT_EQ(Daily().GetNumAvailableDailyRewards(), 0);
    for (const int away : {1, 7, 2}) {
        Reopen({away, 0, 0, 0});
        Claim();
    }
    EXPECT_EQ(LastDay(), 4);
    EXPECT_EQ(Received(), 4);
}

TEST_F(DailySupplies, AfterTheFirstWeekTheServerSendsThem) {
    Profile().DR_SetLastRewardIndex_Reg(7);
    Profile().DR_SetNextQueryTimeInSeconds(-1);
    Hub().SaveGameNow();
    Reopen();
    EXPECT_EQ(Daily().GetMode(), ZRDailyRewardsManager::Modes::StarterWeekEnded);
    Claim();
    EXPECT_EQ(Received(), 0) << "nobody is logged in";

    LogIn();
    Daily().RequestReshowDialogImmediately();
    world.Play(2);
    EXPECT_EQ(Daily().GetMode(), ZRDailyRewardsManager::Modes::Connected);
    Claim();
    EXPECT_EQ(LastDay(), 8);
    EXPECT_EQ(Received(), 1);
}

TEST_F(DailySupplies, AClaimThatFailsCostsNothing) {
    LogIn();
    Profile().DR_SetServerRewardsActive(true);
    Profile().DR_SetLastRewardIndex_Reg(9);
    Daily().OnLoadNewSaveGame();
    LookIn();
    ASSERT_TRUE(Daily().GetLatestServerData()->RegRewardIsAvailable);
    using Kind = ServerFault::Kind;
    for (const ServerFault& fault :
         {ServerFault{.kind = Kind::Refused, .text = "timeout"}, ServerFault{.kind = Kind::NotReached}}) {
        ServerFault one = fault;
        one.call = "ClaimDailyReturnReward";
        GameServer::GetInstance()->Faults().Arrange(one);
        Claim(10);
        EXPECT_EQ(LastDay(), 9);
        EXPECT_EQ(Received(), 0);
    }
    world.TakeErrors();
    // One that is answered after the player was let go still pays, whatever a second press would have been told.
    GameServer::GetInstance()->Faults().Arrange({.call = "ClaimDailyReturnReward", .kind = Kind::Slow, .seconds = 3});
    Daily().UserPressed_Claim(0);
    world.Play(1);
    Daily().UserPressed_Claim(0);
    world.Play(5);
    EXPECT_EQ(LastDay(), 10);
    EXPECT_EQ(Received(), 1);
}

TEST_F(DailySupplies, WhatAVIPAlreadyHasDoesNotHoldBackTheRest) {
    Profile().AddVIPTokens(1);
    LookIn();
    EXPECT_EQ(Daily().GetNumAvailableDailyRewards(), 2);
    Profile().DR_SetLastRewardIndex_VIP(1);
    EXPECT_EQ(Daily().GetNumAvailableDailyRewards(), 1);
    Claim();
    EXPECT_EQ(LastDay(), 1);
    EXPECT_EQ(Received(), 1);
}

TEST_F(DailySupplies, TheCalendarBeginsAnewWhenItIsOver) {
    ZRDailyRewardsList list;
    for (int i = 0; i < 10; ++i) list.RewardsList.push_back({.RewardID = std::to_string(i)});
    const auto text = [](const ZRDailyRewardsList::Days& days) {
        std::string ids;
        for (const auto& day : days) ids += day.RewardID;
        return ids;
    };
    EXPECT_EQ(text(list.GetPastRewards(3, 2)), "890");
    EXPECT_EQ(text(list.GetFutureRewards(2, 10)), "01");
    EXPECT_EQ(list.GetTodaysReward(11)->RewardID, "0");
    EXPECT_EQ(text(list.GetFutureRewards(2, 0)), "");
    EXPECT_FALSE(ZRDailyRewardsList().GetTodaysReward(1));
}

// With restarts at random moments, some of them without a chance to save, and one day on which the cloud's older copy
// is taken.
TEST_F(DailySupplies, FortyDaysBringEveryRewardOnce) {
    backEnd.signedIn = true;
    Profile().SetCurrentLevel(20);
    Hub().SaveGameNow();
    Reopen();
    std::mt19937 chance(40);
    const auto maybeClose = [&] {
        if (chance() % 3 == 0) Hub().SaveGameIfRequired();
        if (chance() % 3 == 0) Reopen();
    };
    const auto slot = [](int index) -> QuestSlot& { return *Hub().GetQuestSystem().GetQuestSlots().at(index); };

    int expected = Received(), expectedInCloud = 0, dayInCloud = 0;
    std::string cloud;
    for (int day = 1; day <= 40; ++day) {
        SCOPED_TRACE(day);
        // Today's quest: what a crash takes back can be done and collected again.
        for (Hub().GetQuestSystem().Process(); slot(1).GetQuest(); Hub().GetQuestSystem().Process()) {
            slot(1).CheatSkip();
            Hub().GetQuestSystem().Process();
            maybeClose();
            slot(1).CollectReward();
            Hub().RequestSaveGame();
            maybeClose();
        }
        Hub().SaveGameNow();
        ++expected;
        EXPECT_EQ(Received(), expected);

        const int before = std::max(0, LastDay());
        while (Daily().GetNumAvailableDailyRewards() > 0) {
            Daily().UserPressed_Claim(2);
            if (chance() % 2) maybeClose();
            world.Play(3);
        }
        EXPECT_EQ(LastDay(), before + 1);
        ++expected;
        EXPECT_EQ(Received(), expected);

        Hub().SaveGameNow();
        if (day == 17) {
            cloud = *Store().ConvertKeyValueDataToMemoryStream();
            expectedInCloud = expected;
            dayInCloud = LastDay();
        }
        if (day == 23) {
            Store().LoadMemoryStreamIntoCloudData(cloud);
            Hub().OnSetUseCloudData(true);
            expected = expectedInCloud;
            EXPECT_EQ(Received(), expected);
            EXPECT_EQ(LastDay(), dayInCloud);
            LookIn();
            EXPECT_EQ(Daily().GetNumAvailableDailyRewards(), 0) << "the server has given today's";
        }
        Reopen({24, 0, 0});
    }
}

struct DailySuppliesAtHome : TestGame {
    static bool IsOpen() { return ZRUIDialogManager::GetActiveDialog() != nullptr; }
};

TEST_F(DailySuppliesAtHome, TheyComeUpByThemselvesOnceADayUntilTheyHaveAPage) {
    PlayLines(R"(set player past RS02
                 set daily rewards to day 1
                 scene FrontEnd
                 wait dialog UIDialog_DailyRewards
                 wait 1
                 tap Claim
                 wait screen OpenSalvage
                 wait crates open
                 tap Continue
                 wait screen Home
                 wait 1
                 expect no dialog
                 expect daily reward claimed 1
                 skip 24 hours
                 go to screen Settings
                 wait screen Settings
                 tap Back
                 wait dialog UIDialog_DailyRewards
                 wait 1
                 tap Claim
                 wait screen OpenSalvage
                 expect daily reward claimed 2)");
}

}  // namespace
