#include <random>

#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/items/Inventory.h"
#include "game/liveops/dailyrewards/DailyRewards.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/online/server/GameServer.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/FakeCloud.h"
#include "tests/support/SessionLines.h"
#include "tests/support/SignIn.h"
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

TEST_F(DailySupplies, ALateClaimDoesNotPutOffTheNextDay) {
    Hub().SaveGameNow();
    const DateTime now = DateTime::UtcNow();
    Reopen(now.Date().AddDays(1).AddHours(20) - now);
    Pass({3, 50, 0});
    Claim();
    EXPECT_EQ(LastDay(), 1);
    LookIn();
    EXPECT_EQ(Daily().GetNumAvailableDailyRewards(), 0);
    Pass({0, 15, 0});
    LookIn();
    EXPECT_EQ(Daily().GetNumAvailableDailyRewards(), 1) << "it is after midnight";
}

TEST_F(DailySupplies, WhoeverStaysUpForTheNextDayHasItsReward) {
    Claim();
    EXPECT_EQ(Daily().GetNumAvailableDailyRewards(), 0);
    Pass({24, 1, 0});
    world.Play(1);
    EXPECT_EQ(Daily().GetNumAvailableDailyRewards(), 1);
}

TEST_F(DailySupplies, AClockThatWasYearsAheadShutsNobodyOut) {
    constexpr int kDays = 1200;
    Hub().SaveGameNow();
    Reopen({kDays, 0, 0, 0});
    Claim();
    Reopen({-kDays, 0, 0, 0});
    Claim();
    EXPECT_EQ(LastDay(), 2);
    LookIn();
    EXPECT_EQ(Daily().GetNumAvailableDailyRewards(), 0) << "once a day from now on";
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

TEST_F(DailySupplies, WhoeverNeverWantsToSignInIsNotAskedAgain) {
    Profile().DR_SetLastRewardIndex_Reg(7);
    Profile().DR_SetNextQueryTimeInSeconds(-1);
    Hub().SaveGameNow();
    const auto isAsked = [this] {
        Reopen();
        NManager::SetActivationStatus(NakamaActivationStatus::Active);
        LookIn();
        return Daily().GetLatestServerData().has_value();
    };
    EXPECT_TRUE(isAsked());
    Hub().SaveGameNow();
    Daily().UserPressed_Never();
    Hub().SaveGameIfRequired();
    EXPECT_FALSE(isAsked());
}

TEST_F(DailySupplies, WhoeverSignsInForThemIsOfferedWhatTheServerHas) {
    Profile().DR_SetLastRewardIndex_Reg(7);
    Profile().DR_SetNextQueryTimeInSeconds(-1);
    Hub().SaveGameNow();
    Reopen();
    NManager::SetActivationStatus(NakamaActivationStatus::Active);
    LookIn();
    const auto firstDay = [] {
        const auto& answer = Daily().GetLatestServerData();
        return answer ? answer->RewardsList.RewardsList.front().RewardID : "none";
    };
    EXPECT_EQ(firstDay(), "Daily_Starter_1") << "with a suggestion to sign in";
    LogIn();
    Daily().ForceShowDialog();
    world.Play(2);
    EXPECT_EQ(firstDay(), "Prize_Ore_60");
    Claim();
    EXPECT_EQ(LastDay(), 8);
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

// The server has given the day's reward, but the game does not hear of it, or is closed before it can.
TEST_F(DailySupplies, AClaimWhoseAnswerIsLostIsMadeAgainAndPaidOnce) {
    LogIn();
    Profile().AddVIPTokens(1);
    Profile().DR_SetServerRewardsActive(true);
    Profile().DR_SetLastRewardIndex_Reg(9);
    Profile().DR_SetLastRewardIndex_VIP(9);
    Hub().SaveGameNow();
    Reopen();
    int day = 9, received = 0;
    for (const ServerFault::Kind kind : {ServerFault::Kind::Lost, ServerFault::Kind::Garbled})
        for (const bool closed : {false, true}) {
            SCOPED_TRACE(day);
            ASSERT_EQ(Daily().GetNumAvailableDailyRewards(), 2);
            GameServer::GetInstance()->Faults().Arrange({.call = "ClaimDailyReturnReward", .kind = kind});
            Claim();
            if (closed)
                Reopen();
            else
                world.Play(40);
            EXPECT_EQ(LastDay(), day);
            EXPECT_EQ(Received(), received);

            Claim();
            EXPECT_EQ(LastDay(), ++day);
            EXPECT_EQ(Received(), received += 2);
            Reopen();
            EXPECT_EQ(Daily().GetNumAvailableDailyRewards(), 0);
            EXPECT_FALSE(Daily().GetLatestServerData()->RegRewardIsAvailable) << "or the dialog would offer it";
            Claim();
            EXPECT_EQ(Received(), received);
            Reopen({24, 0, 0});
        }
    world.TakeErrors();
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

// Logins, quests, a match's medals and a chest's token. With restarts at random moments, some of them without a chance
// to save, and one day on which the cloud's older copy is taken.
TEST_F(DailySupplies, FortyDaysBringEveryRewardOnce) {
    backEnd.signedIn = true;
    constexpr std::string_view kToken = "Collectable_VezidIverod", kCollection = "MP_VezidIverod";
    constexpr int kMedalsAMatch = 3;
    Profile().SetCurrentLevel(20);
    Profile().AddVIPTokens(1);
    ZRCollectablesManager::Instance().CreateCampaign(std::string(kCollection), "VezidIverod", 100);
    Hub().SaveGameNow();
    Reopen();
    std::mt19937 chance(40);
    const auto maybeClose = [&] {
        if (chance() % 3 == 0) Hub().SaveGameIfRequired();
        if (chance() % 3 == 0) Reopen();
    };
    const auto slot = [](int index) -> QuestSlot& { return *Hub().GetQuestSystem().GetQuestSlots().at(index); };

    const auto finish = [&](int index) {
        slot(index).CheatSkip();
        Hub().GetQuestSystem().Process();
        maybeClose();
    };
    const auto waitingToken = [&]() -> RewardPtr {
        for (const RewardPtr& reward : Hub().GetRewardSystem().GetPendingRewards())
            if (reward->GetRewardSetID() == kToken) return reward;
        return nullptr;
    };

    struct Owned {
        int rewards, medals, tokens, lastDay;
        bool operator==(const Owned&) const = default;
    };
    const auto owned = [&] {
        return Owned{Received(), Profile().GetCurrency(ECurrencyType::ValourMedal),
                     ZRCollectablesManager::Instance().GetCampaignByRef(kCollection)->CurrentCollected,
                     std::max(0, LastDay())};
    };
    Owned expected = owned(), expectedInCloud{};
    int weekOfLastQuest = -1, weekInCloud = -1;
    std::string cloud;
    for (int day = 1; day <= 40; ++day) {
        SCOPED_TRACE(day);
        // The day's and the week's quest: what a crash takes back can be done and collected again.
        for (const int timed : {1, 2}) {
            for (Hub().GetQuestSystem().Process(); slot(timed).GetQuest(); Hub().GetQuestSystem().Process()) {
                finish(timed);
                slot(timed).CollectReward();
                Hub().RequestSaveGame();
                maybeClose();
            }
            Hub().SaveGameNow();
        }
        const int week = (day - 1) / 7;  // the first day is a Monday
        expected.rewards += std::exchange(weekOfLastQuest, week) == week ? 1 : 2;
        // A VIP always has another one.
        do finish(3);
        while (!slot(3).IsCompleted());
        slot(3).CollectReward();
        slot(3).CollectReward();
        Hub().SaveGameNow();
        ++expected.rewards;
        EXPECT_EQ(owned(), expected);

        GameDataMultiplayer& season = Hub().GetMultiplayerData();
        season.SetCurrentOpponent(std::make_shared<MultiplayerOpponentData>());
        season.ReportMatchLoss();
        std::exchange(backEnd.matchEndReply, {})(
            MultiplayerRankPointsChangeData{.ValourMedalsEarnedForMatch = kMedalsAMatch}, "");
        Hub().SaveGameIfRequired();
        maybeClose();
        expected.medals += kMedalsAMatch;

        Hub().GetRewardSystem().CreateRewardInstance(kToken, "", 1)->Award(ItemCrateType::ValourChest);
        Hub().SaveGameNow();
        while (const RewardPtr token = waitingToken()) {
            Hub().GetRewardSystem().OpenPendingReward(token);
            maybeClose();
        }
        Hub().SaveGameNow();
        ++expected.tokens;
        EXPECT_EQ(owned(), expected);

        while (Daily().GetNumAvailableDailyRewards() > 0) {
            Daily().UserPressed_Claim(2);
            if (chance() % 2) maybeClose();
            world.Play(3);
        }
        ++expected.lastDay;
        expected.rewards += 2;  // a VIP's comes on top
        EXPECT_EQ(owned(), expected);

        Hub().SaveGameNow();
        if (day == 17) {
            cloud = *Store().ConvertKeyValueDataToMemoryStream();
            expectedInCloud = expected;
            weekInCloud = week;
        }
        if (day == 23) {
            Store().LoadMemoryStreamIntoCloudData(cloud);
            Hub().OnSetUseCloudData(true);
            expected = expectedInCloud;
            weekOfLastQuest = weekInCloud;
            EXPECT_EQ(owned(), expected);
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

TEST_F(DailySuppliesAtHome, TheCalendarOpensAlsoWhereNoServerAnswersAfterTheFirstWeek) {
    PlayLines("set player past RS02 \n set daily rewards to day 8 \n scene FrontEnd \n wait screen Home \n wait 2");
    NManager::SetActivationStatus(NakamaActivationStatus::Blocked_FromProgress);
    PlayLines(R"(expect no dialog
                 tap "Daily Reward"
                 wait text "Opens once you reach “Nine Days of Silence”."
                 wait 1
                 tap Back
                 wait no dialog)");
}

// The calendar on the device is not the one that the server went on with.
TEST_F(DailySuppliesAtHome, WhoeverNeverSignsInAgainIsToldHowTheyGoOn) {
    PlayLines("set player past HB01 \n set daily rewards to day 15 \n scene FrontEnd \n wait screen Home \n wait 2");
    NManager::SetActivationStatus(NakamaActivationStatus::Active);
    Profile().DR_SetServerRewardsActive(true);
    DailyRewards::GetInstance()->OnLoadNewSaveGame();
    PlayLines(R"(tap "Daily Reward"
                 wait text "Connect an account, and your daily supplies go on."
                 wait 1
                 expect no text "Tomorrow"
                 tap Back
                 wait no dialog)");
}

TEST_F(DailySuppliesAtHome, TheyWaitForTheCloudsSavedGameAndForWhoeverIsLeavingHome) {
    FakeCloud cloud;
    cloud.slow = true;
    SignInToGamesService();
    PlayLines("set player past RS02 \n set daily rewards to day 1 \n scene FrontEnd \n wait screen Home \n wait 2");
    PlayLines("expect no dialog \n go to screen Settings");
    cloud.slow = false;
    cloud.AnswerNext();
    PlayLines(
        "wait screen Settings \n wait 0.5 \n expect no dialog \n key Escape \n wait dialog UIDialog_DailyRewards");
}

}  // namespace
