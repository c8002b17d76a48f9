#include <fmt/format.h>

#include "engine/text/TextLabel.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/events/UIScreen_EventDetails.h"
#include "game/liveops/events/UIScreen_PeriodicChallengeFailureScreen.h"
#include "game/liveops/events/UIScreen_PeriodicChallengePauseMenu.h"
#include "game/liveops/events/UIScreen_PeriodicChallengeResultsScreen.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/screens/UINavButton.h"
#include "tests/support/EventHost.h"
#include "tests/support/FakeVideos.h"
#include "tests/support/SessionLines.h"
#include "tests/support/SignIn.h"
#include "tests/support/TestGame.h"

namespace event_screens_test {

struct EventScreens : TestGame {
    EventScreens() { EventHost::ChooseFor(""); }
    static GameDataPeriodicChallengeBase& Event() { return *Hub().GetActivePeriodicChallenge(); }
    std::string Text(std::string_view path) { return world.Get<TextLabel>(path).ShownText(); }

    struct Host : EventHost {
        bool IsSyncedTimeValid() const override { return knowsTime; }
        bool knowsTime = true;
    };
    Host server;
};

struct EventMissionScreens : EventScreens {
    template <class Screen>
    Screen& Open(std::string_view templateName) {
        world.Load(fmt::format(
            R"(<object name="Canvas"><Canvas/><template src="events/{0}" name="{0}" active="true"/></object>)",
            templateName));
        Screen& screen = world.Get<Screen>(templateName);
        screen.Enter();
        screen.SetState(ZRUIScreenState::Active);
        return screen;
    }
    std::string Offers(ZRUIScreen& screen) {
        screen.Process(0.1f);
        const SceneObject& buttons = *screen.Object().FindChild("Buttons");
        return std::string(buttons.FindChild("Restart")->Get<UINavButton>()->InteractableFlag() ? "gold " : "") +
               (screen.Object().FindDescendant("Advert")->IsActive() ? "video" : "");
    }

    FakeVideos videos;
};

TEST_F(EventMissionScreens, AnotherAttemptIsOfferedOnlyWhileTheEventLasts) {
    ZRUIScreen* const screens[] = {&Open<UIScreen_PeriodicChallengePauseMenu>("PauseMenu"),
                                   &Open<UIScreen_PeriodicChallengeResultsScreen>("ResultsScreen"),
                                   &Open<UIScreen_PeriodicChallengeFailureScreen>("FailureScreen")};
    EXPECT_EQ(Offers(*screens[0]), "gold ") << "nothing has been charged yet";
    EXPECT_EQ(Offers(*screens[1]), "gold video");
    Event().HardCurrencyAttemptCount = 1;
    screens[0]->Enter();
    EXPECT_EQ(Offers(*screens[0]), "gold video");
    EXPECT_EQ(Text("PauseMenu/Buttons/Restart/Label"), "Restart: 10");
    Pass(TimeSpan::FromHours(6));
    for (ZRUIScreen* screen : screens) EXPECT_EQ(Offers(*screen), "") << screen->GetName();
    for (const char* why : {"PauseMenu/Tip/Text", "FailureScreen/Page/Hint"})
        EXPECT_EQ(Text(why), "This event has ended.") << why;
}

TEST_F(EventMissionScreens, AWatchedVideoPaysForTheNextAttemptAndAClosedOneForNothing) {
    Profile().AddCurrency(100, ECurrencyType::Hard);
    Event().HardCurrencyAttemptCount = 1;
    auto& failure = Open<UIScreen_PeriodicChallengeFailureScreen>("FailureScreen");
    const int before = Profile().GetCurrency(ECurrencyType::Hard);
    for (const auto& [watched, cost] : {std::pair{false, 10}, {true, 0}}) {
        videos.pays = watched;
        failure.DisplayAdvertDialog();
        world.Step(2);
        const int balance = Profile().GetCurrency(ECurrencyType::Hard);
        Event().OnPeriodicChallengeLevelLoaded();
        EXPECT_EQ(balance - Profile().GetCurrency(ECurrencyType::Hard), cost);
    }
    EXPECT_EQ(before - Profile().GetCurrency(ECurrencyType::Hard), 10);
}

TEST_F(EventMissionScreens, TheRankIsShownOnceTheServerHasTakenTheScore) {
    ScoreData::GetResults() = {.m_baseScore = 12'000, .m_totalScore = 13'500, .m_timeBonus = 1'500};
    auto& results = Open<UIScreen_PeriodicChallengeResultsScreen>("ResultsScreen");
    results.Process(0.1f);
    EXPECT_EQ(Text("Lines/Total/Value"), "13,500");
    EXPECT_EQ(Text("Rank/Name"), "Your place is being worked out");
    EXPECT_TRUE(server.boards.empty());
    Event().OnScorePostSuccess(13'500, 5, 2, 1000);
    results.Process(0.1f);
    results.Process(0.1f);
    EXPECT_EQ(Text("Rank/Name"), "Gold");
    EXPECT_EQ(Text("Rank/Among"), "Top 10");
    EXPECT_EQ(server.boards, std::vector<std::string>{"LB.run.h_7 MyScore"});

    Event().OnPeriodicChallengeLevelLoaded();
    results.Enter();
    Event().OnScorePostSuccess(1, 900, 99, 1000);
    results.Process(0.1f);
    EXPECT_EQ(Text("Rank/Name"), "Your place is being worked out");

    Event().OnPeriodicChallengeLevelLoaded();
    results.Enter();
    results.Process(0.1f);
    server.boards.clear();
    Pass(TimeSpan::FromHours(6));
    results.Process(0.1f);
    results.Process(0.1f);
    EXPECT_EQ(Text("Rank/Name"), "This event has ended") << "the score came too late for a place";
    EXPECT_EQ(server.boards, std::vector<std::string>{"LB.run.h_7 MyScore"});
}

struct EventPage : EventScreens {
    void Open() {
        SignInToGamesService();
        PlayLines("set player past HB02 \n scene FrontEnd \n wait screen Home");
        GameDataUnlocking::UnlockAllMissions();
        EventHost::ChooseFor("");
        PlayLines("go to screen EventDetails \n wait screen EventDetails");
    }
    std::string Page() { return Text("Heading/Title") + ", " + Text("Heading/Info"); }
};

TEST_F(EventPage, ItOpensOnWhatMattersAndTurnsThroughItsHistory) {
    Open();
    EXPECT_EQ(UIScreen_EventDetails::GetCurrentPage(), 5) << "what it is about";
    PlayLines("tap Newer \n wait 0.3");
    EXPECT_EQ(Page(), "Past results, Event 3");
    PlayLines("tap Older \n wait 0.3 \n tap Older \n wait 0.3");
    EXPECT_EQ(server.boards.back(), "LB.run.h_7 MyScore");

    PlayLines("tap Leaderboard/Tabs/Best");
    for (const char* page : {"EventRewards", "Settings"}) {
        PlayLines(fmt::format("go to screen {0} \n wait screen {0} \n key Escape \n wait screen EventDetails", page));
        EXPECT_EQ(UIScreen_EventDetails::GetCurrentPage(), 4) << "as it was left";
        EXPECT_EQ(server.boards.back(), "LB.run.h_7 Global") << "as it was left";
    }
    PlayLines("tap Newer \n tap Back \n wait screen Home");
    Event().AttemptCount = 1;
    PlayLines("go to screen EventDetails \n wait screen EventDetails");
    EXPECT_EQ(UIScreen_EventDetails::GetCurrentPage(), 4) << "the running board";
}

TEST_F(EventPage, ATapOnAPrizeSaysWhatItIs) {
    Open();
    PlayLines(R"(expect no text "Gold buys"
                 tap Prizes/Rewards/First
                 wait text "Gold buys" within 1
                 tap ToEventRewards
                 wait screen EventRewards
                 tap Rows/First/Rewards/Second
                 wait text "Ore pays" within 1)");
}

TEST_F(EventPage, AnAttemptIsPaidForAfterAskingAndALostLoginLeadsHome) {
    Open();
    Event().HardCurrencyAttemptCount = 1;
    PlayLines("tap Back \n wait screen Home \n go to screen EventDetails \n wait screen EventDetails");
    EXPECT_EQ(Text("Solo/Deploy/Label"), "Deploy: 10");
    Profile().AddCurrency(100, ECurrencyType::Hard);
    const char* const kAsk = "tap Solo/Deploy \n wait dialog DialogDef_ConfirmSpendDialogDef \n wait 0.5";
    PlayLines(kAsk);
    PlayLines("key Escape \n wait 1 \n expect screen EventDetails");
    EXPECT_FALSE(Hub().IsPeriodicChallengeActive());
    PlayLines(kAsk);
    Pass(TimeSpan::FromHours(6));
    PlayLines("tap Confirm \n wait 1 \n expect screen EventDetails");
    EXPECT_FALSE(Hub().IsPeriodicChallengeActive()) << "it has ended while the player was asked";
    EXPECT_FALSE(world.Get<UINavButton>("Solo/Deploy").InteractableFlag());
    server.signedIn = false;
    PlayLines("wait screen Home within 3");
}

TEST_F(EventPage, ALookAtAnotherWindowLeavesItsPagesAsTheyWere) {
    Open();
    const auto lookAway = [this] {  // the server is asked for the time anew
        server.knowsTime = false;
        PlayLines("wait 0.5");
        server.knowsTime = true;
        PlayLines("wait 0.5");
    };
    lookAway();
    EXPECT_EQ(UIScreen_EventDetails::GetCurrentPage(), 5) << "what it is about";
    PlayLines("tap ToEventRewards \n wait screen EventRewards");
    lookAway();
    PlayLines("expect screen EventRewards");
}

TEST_F(EventPage, AnEventThatBeginsAnewBringsItsNewKnight) {
    Open();
    const auto next = EventHost::Running("DailyChallenge");
    ++next->m_ChallengeState.ChallengeIndex;
    next->m_ChallengeKnight.UsePlayerKnight = false;
    next->m_ChallengeKnight.Livery = "LP44";
    Hub().GetPeriodicChallengeCollection().Apply({next});
    world.Play(0.1f);
    EXPECT_TRUE(
        FrontEnd::GetInstance()
            ->GetKnightObject(KnightModel::MeshType::VezidIverod, ReflectionState::Unreflected, NPCType::PlayerKnight)
            ->IsActive());
}

TEST_F(EventPage, ASeasonThatBeginsAnewHasAllItsTokensAgain) {
    Open();
    PeriodicChallengeCollection& events = Hub().GetPeriodicChallengeCollection();
    const auto begin = [&](int number) {
        const auto season = EventHost::Running("Multiplayer");
        season->m_ChallengeDef.SpecialType = "Multiplayer";
        season->m_ChallengeDef.CollectablesType = "VezidIverod";
        season->m_ChallengeDef.CollectablesTotal = 15;
        season->m_ChallengeState.ChallengeIndex = number;
        events.Apply({season});
    };
    begin(7);
    ZRCollectablesManager::Instance().GetCollectionCampaign("MP_VezidIverod")->Introduced = true;
    ZRCollectablesManager::Instance().OnCollectTokens("VezidIverod", 4);
    Hub().SetActivePeriodicChallenge(events.GetChallengeByID("Multiplayer"));
    PlayLines("tap Back \n wait screen Home \n go to screen EventDetails \n wait screen EventDetails");
    PlayLines("wait text \"left this season: 11\" within 1");
    begin(8);
    PlayLines("wait text \"left this season: 15\" within 1");
}

TEST_F(EventPage, WhoeverLooksAtThePrizesAsTheEventEndsComesHomeWithTheWholeBarInUse) {
    Open();
    const auto lendsItsKnight = EventHost::Running("DailyChallenge");
    lendsItsKnight->m_ChallengeKnight.UsePlayerKnight = false;
    Hub().GetPeriodicChallengeCollection().Apply({lendsItsKnight});
    PlayLines(R"(tap Back
                 wait screen Home
                 go to screen EventDetails
                 wait screen EventDetails
                 tap ToEventRewards
                 wait screen EventRewards)");
    Pass(TimeSpan::FromHours(6));
    PlayLines("wait screen Home within 5 \n tap ToSettings \n wait screen Settings within 5");
}

}  // namespace event_screens_test
