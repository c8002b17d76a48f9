#include <fmt/format.h>

#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/online/transport/NData.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/Shop.h"
#include "tests/support/TestGame.h"

namespace server_events_test {

// An event as the server sends it; a test replaces parts of the text.
std::string EventText(std::string_view id = "Hunt", int index = 12) {
    return fmt::format(
        R"({{"ChallengeID":"{}","PeriodicChallengeDef":{{"ChallengeName":"STR_EVENT_HUNT_NAME","RetryCosts":[0,5,10],"MaxLevel":14}},
        "PeriodicChallengeState":{{"Active":1,"StartDate":0,"EndDate":99999999999999,"ChallengeIndex":{},"History":["LB.run.h_11","LB.run.h_12"],"LeaderboardID":"LB.run.h_12"}},
        "PeriodicChallengeKnight":{{"UsePlayerKnight":true}},
        "PeriodicChallengeRewards":{{"RewardData":{{"Tiers":[-1,100],"Rewards":[["A","B"],["C"]]}}}}}})",
        id, index);
}

std::string With(std::string text, std::string_view part, std::string_view replacement) {
    const size_t at = text.find(part);
    EXPECT_NE(at, std::string::npos) << part;
    return text.replace(at, part.size(), replacement);
}

struct ServerEvents : TestGame {
    struct Server : FakeBackEnd {
        void GetAllAvailablePeriodicChallenges(RecordsCallback callback) override {
            ++requests;
            reply = std::move(callback);
        }
        int requests = 0;
        RecordsCallback reply;
    };

    void Receive(const std::vector<std::string>& texts) {
        std::vector<NData> records;
        for (const std::string& text : texts) records.push_back(*NData::Parse(text));
        Events().OnAllAvailablePeriodicChallengesReceived(records);
    }
    static PeriodicChallengeCollection& Events() { return Hub().GetPeriodicChallengeCollection(); }
    static const PeriodicChallengeData& Data(std::string_view id = "Hunt") {
        return *Events().GetChallengeByID(id)->GetChallengeData();
    }

    Server server;
};

TEST_F(ServerEvents, ARecordIsReadAndWhatItLacksTakesItsDefault) {
    Receive({EventText()});
    const PeriodicChallengeData& data = Data();
    EXPECT_EQ(data.m_ChallengeDef.RetryCosts, (std::vector{0, 5, 10}));
    EXPECT_EQ(data.m_ChallengeDef.MaxLevel, 14);
    EXPECT_EQ(data.m_ChallengeDef.MaxGearRating, 5000);
    EXPECT_EQ(data.m_ChallengeRewards.Rewards[0], (std::vector<std::string>{"A", "B"}));
    EXPECT_EQ(data.m_ChallengeRewards.Tiers, (std::vector<float>{-1, 100}));
    EXPECT_TRUE(data.m_ChallengeState.Active);

    const std::string full = With(
        EventText(), R"("RetryCosts")",
        R"("SpecialType":"Multiplayer","AllowedAlternativeEnvironmentIDs":["RS02","Nowhere","HB01"],"CollectableTokens":{"Type":"VezidIverod","Amount":"15"},"RetryCosts")");
    Receive({With(full, R"("History":["LB.run.h_11","LB.run.h_12"])", R"("History":[])")});
    EXPECT_EQ(Data().m_ChallengeDef.AllowedAltEnvironmentIDs, (std::vector<std::string>{"RS02", "HB01"}));
    EXPECT_TRUE(Data().m_ChallengeDef.HasCollectables());
    EXPECT_EQ(Data().m_ChallengeRewards.Context, PeriodicChallengeContext::Multiplayer);
    EXPECT_EQ(Data().m_ChallengeState.History, std::vector<std::string>{"LB.run.h_12"});

    Receive({With(EventText(), R"("RetryCosts")", R"("CollectableTokens":{"Type":"VezidIverod"},"RetryCosts")")});
    EXPECT_EQ(world.TakeErrors().size(), 1u);
}

TEST_F(ServerEvents, AnOccurrenceIsActiveOnlyForAOneAndWithAKnightThatCanBeBuilt) {
    const std::string lent =
        R"("PeriodicChallengeKnight":{"UsePlayerKnight":false,"Level":9,"Quality":"Superior","GunSlot":"Scorva","CannonSlot":"BattleCannon","CarapaceSlot":"AutoCannon","MeleeSlot":"PowerFist"})";
    const std::string own = R"("PeriodicChallengeKnight":{"UsePlayerKnight":true})";
    for (const auto& [part, replacement, active] :
         {std::tuple{std::string(R"("Active":1)"), std::string(R"("Active":true)"), false},
          {R"("Active":1)", R"("Active":"1.0")", false},
          {R"("Active":1)", R"("Active":2)", false},
          {R"("Active":1)", R"("Active":"1")", true},
          {own, lent, true},
          {own, With(lent, "Superior", "3"), true},
          {own, With(lent, "Superior", "superior"), false},
          {own, With(lent, "Superior", "6"), false},
          {own, With(lent, "Scorva", "99"), false},
          {own, With(lent, "Scorva", "Helm"), false}}) {
        Receive({With(EventText(), part, replacement)});
        EXPECT_EQ(Data().m_ChallengeState.Active, active) << replacement;
    }
    EXPECT_EQ(Data().m_ChallengeKnight.GunSlot, ItemSubType::Brennet);
}

TEST_F(ServerEvents, AnOddRecordIsLeftOutAndAMissingListDropsTheReply) {
    for (const auto& [part, replacement] : {std::pair{R"("ChallengeID":"Hunt",)", ""},
                                            {"PeriodicChallengeDef", "NoDef"},
                                            {"PeriodicChallengeState", "NoState"},
                                            {"PeriodicChallengeRewards", "NoRewards"},
                                            {"[0,5,10]", "[]"},
                                            {"[0,5,10]", "[0,-5]"},
                                            {"[-1,100]", "[]"},
                                            {R"("LeaderboardID":"LB.run.h_12")", R"("LeaderboardID":"LB")"},
                                            {R"("LB.run.h_11")", R"("LB.run")"}}) {
        Receive({With(EventText(), part, replacement), EventText("Daily")});
        EXPECT_EQ(Events().ChallengeCount(), 1) << part;
        EXPECT_TRUE(Events().GetPCByID("Daily"));
    }
    int refreshes = 0;
    const Subscription heard = Events().SubscribeToPCRefreshed([&] { ++refreshes; });
    for (const char* list : {R"("RetryCosts":[0,5,10],)", R"("History":["LB.run.h_11","LB.run.h_12"],)",
                             R"("Tiers":[-1,100],)", R"("RewardData":)"}) {
        Receive({EventText("New"),
                 With(EventText(), list, list[1] == 'R' && list[2] == 'e' && list[3] == 'w' ? R"("x":)" : "")});
        EXPECT_EQ(Events().ChallengeCount(), 1) << list;
    }
    EXPECT_EQ(refreshes, 0);
    Receive({});
    EXPECT_EQ(refreshes, 1);
}

TEST_F(ServerEvents, AttemptsOutlastTheGameButNotTheirOccurrence) {
    Receive({EventText()});
    const auto play = [] {
        GameDataPeriodicChallengeBase& event = *Events().GetChallengeByID("Hunt");
        event.AttemptCount = 3;
        event.RecentlyEnteredEvents = {"LB.run.h_11", "LB.run.h_1"};
    };
    for (const auto& [index, attempts] : {std::pair{12, 3}, {13, 0}}) {
        play();
        SaveAndRestart();
        EXPECT_EQ(Events().ChallengeCount(), 0);
        Receive({EventText("Hunt", index)});
        EXPECT_EQ(Events().GetChallengeByID("Hunt")->AttemptCount, attempts);
        EXPECT_EQ(Events().GetChallengeByID("Hunt")->RecentlyEnteredEvents, std::vector<std::string>{"LB.run.h_11"});
    }
    Receive({EventText("Daily")});
    EXPECT_EQ(Events().GetChallengeList().size(), 2u) << "an event that the server no longer names stays";
}

TEST_F(ServerEvents, ARunCountsForTheOccurrenceInWhichItBegan) {
    GameDataUnlocking::UnlockAllMissions();
    Receive({EventText()});
    Events().RefreshPeriodicChallengesIfNeeded();
    const PeriodicChallengeCollection::EventPtr event = Events().GetChallengeByID("Hunt");
    ASSERT_TRUE(Hub().BeginPeriodicChallenge(event));
    Receive({EventText("Hunt", 13)});
    EXPECT_EQ(event->ChallengeIndex(), 12);
    Events().RefreshPeriodicChallengesIfNeeded();
    EXPECT_EQ(server.requests, 1) << "on the way out of the hangar, the answer would be ignored again";

    Hub().EndLoadoutSwapState();
    Events().RefreshPeriodicChallengesIfNeeded();
    EXPECT_EQ(server.requests, 2) << "back in the hangar, the new one is asked for at once";
    Receive({EventText("Hunt", 13)});
    EXPECT_EQ(event->ChallengeIndex(), 13);
}

TEST_F(ServerEvents, TheServerIsAskedEveryTenMinutesOnceEventsAreOpen) {
    Events().RefreshPeriodicChallengesIfNeeded();
    EXPECT_EQ(server.requests, 0);
    GameDataUnlocking::UnlockAllMissions();
    for (const auto& [minutes, requests] : {std::pair{0, 1}, {10, 1}, {1, 2}, {-60, 3}}) {  // the clock is set back
        Pass(TimeSpan::FromMinutes(minutes));
        Events().RefreshPeriodicChallengesIfNeeded();
        Events().RefreshPeriodicChallengesIfNeeded();
        EXPECT_EQ(server.requests, requests) << minutes;
    }
    Events().RefreshWithAllAvailablePeriodicChallenges();  // after a login
    EXPECT_EQ(server.requests, 4);
    Events().Load(Store());  // the cloud's game, with another day's attempts
    Events().RefreshPeriodicChallengesIfNeeded();
    EXPECT_EQ(server.requests, 5);
    EXPECT_EQ(Events().GetLowestTimeRemainingOnAPeriodicChallenge(), TimeSpan(0, 13, 37));
    server.reply({});
    EXPECT_EQ(Events().GetLowestTimeRemainingOnAPeriodicChallenge(), TimeSpan::MaxValue());
    Hub().ResetToDefaults();
    server.reply({*NData::Parse(EventText())});
    EXPECT_EQ(Events().ChallengeCount(), 0) << "a reply to the game before the reset";
}

TEST_F(ServerEvents, AnEventWaitsToBePlayedUntilItsAttemptsAreUsed) {
    GameDataUnlocking::UnlockAllMissions();
    const std::string season =
        With(EventText("Multiplayer"), R"("MaxLevel":14)", R"("MaxLevel":14,"SpecialType":"Multiplayer")");
    Receive({EventText(), EventText("Daily"), season});
    ASSERT_TRUE(Events().GetChallengeByID("Multiplayer")->IsChallengeEnterable());
    EXPECT_EQ(Events().GetNumAvailableUnplayedEvents(), 2) << "the season is on another page";
    GameDataPeriodicChallengeBase& event = *Events().GetChallengeByID("Hunt");
    for (const auto& [pass, attempts, waiting] : {std::tuple{false, 1, 1}, {true, 1, 2}, {true, 2, 1}}) {
        HoldMonthlyPass(pass);
        event.AttemptCount = attempts;
        EXPECT_EQ(Events().GetNumAvailableUnplayedEvents(), waiting);
    }
}

}  // namespace server_events_test
