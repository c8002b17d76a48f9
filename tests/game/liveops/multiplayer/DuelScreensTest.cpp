#include <fmt/format.h>

#include <map>

#include "engine/text/TextLabel.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/items/Inventory.h"
#include "game/items/knight/KnightState.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/liveops/multiplayer/MultiplayerOpponentDataView.h"
#include "game/liveops/multiplayer/UIScreen_MultiplayerResultsScreen.h"
#include "game/liveops/multiplayer/UIScreen_Multiplayer_SelectOpponent.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/screens/UINavButton.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace duel_screens_test {

struct DuelScreens : TestGame {
    void BeginSeason(const char* arena = "MP01", int number = 7) {
        const auto data = std::make_shared<PeriodicChallengeData>();
        data->m_challengeID = data->m_ChallengeDef.SpecialType = "Multiplayer";
        data->m_ChallengeDef.RetryCosts = {0};
        data->m_ChallengeState.Active = true;
        data->m_ChallengeState.StartDate = DateTime::UtcNow().AddHours(-1);
        data->m_ChallengeState.EndDate = DateTime::UtcNow().AddDays(7);
        data->m_ChallengeState.Environment = arena;
        data->m_ChallengeState.ChallengeIndex = number;
        data->m_ChallengeState.LeaderboardID = "LB_Season.season.s_7";
        data->m_ChallengeRewards.Tiers = {-1, -10, 10, 50, 100};
        Hub().GetPeriodicChallengeCollection().Apply({data});
        Season().SetMultiplayerPeriodicChallenge(
            Hub().GetPeriodicChallengeCollection().GetChallengeByID("Multiplayer"));
    }
    static GameDataMultiplayer& Season() { return Hub().GetMultiplayerData(); }

    // The first brings the most points.
    void Answer(int count) {
        MultiplayerOpponentList list;
        for (int i = 0; i < count; ++i) {
            MultiplayerOpponentData& rival = *list.emplace_back(std::make_shared<MultiplayerOpponentData>());
            rival.GSPlayerID = std::to_string(i);
            rival.KnightName = fmt::format("<b>Rival {}", i);
            rival.RankpointWin = 30 - 10 * i;
            rival.LevelMatchedWithMatchmaking = true;
            rival.m_knightState = std::make_shared<KnightState>();
            Hub().GetInventory().LoadDefaultInventory("prologue", rival.m_knightState.get());
        }
        const auto reply = std::exchange(server.opponentRequests.back().reply, {});
        ASSERT_TRUE(reply);
        reply(list);
    }

    void Open() {
        PlayLines("set player past HB02 \n scene FrontEnd \n wait screen Home");
        BeginSeason();
        PlayLines("go to screen Multiplayer_SelectOpponent \n wait screen Multiplayer_SelectOpponent \n wait 0.5");
    }
    std::string Card(const char* name) {
        const SceneObject& card = world.Find(fmt::format("Cards/{}", name));
        return card.IsActive() ? card.FindChild("Name")->Get<TextLabel>()->ShownText() : "-";
    }
    static bool IsRivalInTheHangar() {
        return FrontEnd::GetInstance()
            ->GetKnightObject(KnightState().m_knightMesh, ReflectionState::Unreflected, NPCType::NPCKnight)
            ->IsActive();
    }
    bool CanPress(const char* path) { return world.Get<UINavButton>(path).InteractableFlag(); }

    FakeBackEnd server;
};

TEST_F(DuelScreens, TheMiddleRivalIsChosenAndTheWayBackIsAlwaysOpen) {
    Open();
    EXPECT_TRUE(CanPress("Multiplayer_SelectOpponent/Header/Back"));
    EXPECT_FALSE(CanPress("Buttons/Deploy"));
    EXPECT_FALSE(CanPress("Buttons/Rescan")) << "while a list is on its way";
    Answer(3);
    EXPECT_EQ(Card("First") + Card("Second") + Card("Third"), "<b>Rival 0<b>Rival 1<b>Rival 2");
    EXPECT_FALSE(CanPress("Buttons/Deploy")) << "while the lift moves";
    EXPECT_TRUE(CanPress("Multiplayer_SelectOpponent/Header/Back"));
    PlayLines("wait 3");
    EXPECT_TRUE(CanPress("Buttons/Deploy"));
    EXPECT_TRUE(CanPress("Buttons/Rescan"));
    server.signedIn = false;
    PlayLines("key Escape \n wait no screen Multiplayer_SelectOpponent");
}

TEST_F(DuelScreens, APadBeginsWithTheMatchAndStaysWithTheRivalItChooses) {
    Open();
    PlayLines("pad A \n wait 0.5");
    Answer(3);
    PlayLines("wait 3 \n expect selected Deploy \n pad Up \n expect selected Cards/Third");
    PlayLines("pad A \n wait 3 \n expect object Cards/Third/Chosen active \n expect selected Cards/Third");
}

TEST_F(DuelScreens, WhoeverWasChosenStaysSoUntilANewListComes) {
    Open();
    Answer(3);
    PlayLines("wait 3 \n tap Cards/Third \n wait 3 \n tap Buttons/ToWargear \n wait screen Wargear \n wait 0.5");
    PlayLines(
        "key Escape \n wait screen Multiplayer_SelectOpponent \n wait 3 \n expect object Cards/Third/Chosen active");
    Season().FetchOpponentList(UIScreen_Multiplayer_SelectOpponent::CALLBACK_OnOpponentListReceived, true, false);
    Answer(3);
    PlayLines("wait 3 \n expect object Cards/Second/Chosen active");
}

TEST_F(DuelScreens, AMatchThatCannotBeginGivesTheButtonsBack) {
    Open();
    Answer(3);
    BeginSeason("Nowhere");
    PlayLines("wait 3 \n tap Deploy \n wait 3 \n expect screen Multiplayer_SelectOpponent");
    EXPECT_EQ(world.TakeWarnings().size(), 1u);
    EXPECT_TRUE(CanPress("Buttons/Deploy"));
    PlayLines("key Escape \n wait screen Home");
}

TEST_F(DuelScreens, WhoeverHasDeployedChoosesNoOtherRivalOnTheWay) {
    Open();
    Answer(3);
    PlayLines("wait 3 \n tap Deploy \n wait 0.5");
    UIScreen_Multiplayer_SelectOpponent::GetInstance()->SelectOpponent(2);
    EXPECT_FALSE(world.Find("Cards/Third/Chosen").IsActive()) << "it would not be the one who is fought";
}

// In the hangar the knight stands otherwise beside a rival than alone.
TEST_F(DuelScreens, ItsWargearPageShowsTheSamePartsOfTheKnightAsForAMission) {
    Open();
    Answer(3);
    PlayLines("wait 3 \n tap \"Buttons/ToWargear\" \n wait screen Wargear \n wait 0.5");
    PlayLines("go to screen Shop \n wait screen Shop \n tap Back \n wait screen Wargear \n wait 0.5");
    FrontEnd& hangar = *FrontEnd::GetInstance();
    const auto pauldronFrom = [&](const SceneObject& view) {
        const Vec3 pauldron = hangar.GetActivePlayerKnight()->PointToWorld({3, 7, 1});
        return view.DirectionToLocal(pauldron - view.Position());
    };

    constexpr std::string_view kForDuels = "_Multiplayer";
    std::map<std::string, Vec3> places;
    for (const SceneObject* view : hangar.GetCameraPositionObject("FEScreen_Wargear")->Parent()->Children())
        if (const std::string& name = view->Name(); name.ends_with(kForDuels))
            places[name.substr(0, name.size() - kForDuels.size())] = pauldronFrom(*view);
    ASSERT_FALSE(places.empty());
    hangar.SetupKnight(FEKnightLocation::Default, nullptr, false);
    world.Play(0.5f);
    for (const auto& [name, place] : places)
        EXPECT_LT(glm::distance(pauldronFrom(*hangar.GetCameraPositionObject(name)), place), 0.2f) << name;
}

TEST_F(DuelScreens, ALateListBringsNoRivalIntoTheHangar) {
    Open();
    PlayLines("key Escape \n wait screen Home \n wait 1");
    Answer(3);
    PlayLines("wait 3");
    EXPECT_FALSE(IsRivalInTheHangar());
}

TEST_F(DuelScreens, NeitherARivalNorADeadTopBarStaysWhenAnotherPageComesUpInPlaceOfTheirs) {
    Open();
    Answer(3);
    PlayLines("wait 3 \n key Escape \n wait screen Home \n wait 3 \n go to screen Multiplayer_SelectOpponent");
    ASSERT_TRUE(world.PlayUntil(IsRivalInTheHangar));  // still below the floor, while Home fades
    PlayLines("go to screen Shop \n wait screen Shop \n wait 5");
    EXPECT_FALSE(IsRivalInTheHangar());
    PlayLines("key Escape \n wait screen Home \n tap Purse \n wait screen Shop within 2");
}

TEST_F(DuelScreens, FewerRivalsLeaveNoStrangerOnACard) {
    Open();
    Answer(3);
    PlayLines("wait 3");
    UIScreen_Multiplayer_SelectOpponent::GetInstance()->SelectOpponent(2);
    PlayLines("wait 3");
    Season().FetchOpponentList(UIScreen_Multiplayer_SelectOpponent::CALLBACK_OnOpponentListReceived, true, false);
    Answer(1);
    EXPECT_EQ(Card("First") + Card("Second") + Card("Third"), "<b>Rival 0--");
    PlayLines("wait 3 \n tap Deploy \n wait scene MP01 within 20");
    EXPECT_EQ(server.matchStart.opponent.GSPlayerID, "0");
}

TEST_F(DuelScreens, ANewSeasonBringsItsOwnRivals) {
    Open();
    Answer(3);
    PlayLines("wait 3 \n expect text \"Season 7\"");
    BeginSeason("MP01", 8);
    PlayLines("wait 0.5 \n expect text \"Season 8\"");
    EXPECT_FALSE(CanPress("Buttons/Deploy")) << "against one of the last season";
    Answer(2);
    EXPECT_EQ(Card("First") + Card("Second") + Card("Third"), "<b>Rival 0<b>Rival 1-");
    BeginSeason("MP01", 9);
    PlayLines("wait 3");
    EXPECT_TRUE(CanPress("Buttons/ToWargear")) << "the lift is open";
    EXPECT_FALSE(CanPress("Buttons/Deploy")) << "but its knight is one of the last season";
}

TEST_F(DuelScreens, RivalsWhoComeWithANewSeasonWhileThePlayerIsAskedForThePriceOfOthersCostNothing) {
    Open();
    Answer(3);
    PlayLines("wait 3");
    Profile().AddCurrency(100, ECurrencyType::Hard);
    const int gold = Profile().GetCurrency(ECurrencyType::Hard);
    PlayLines("tap Rescan \n wait dialog DialogDef_ConfirmSpendDialogDef \n wait 0.5");
    BeginSeason("MP01", 8);
    PlayLines("wait 0.2");
    Answer(3);
    PlayLines("wait 0.2 \n tap Confirm \n wait 1");
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Hard), gold);
}

TEST_F(DuelScreens, RivalsThatWerePaidForComeAfterALostLogin) {
    Open();
    Answer(3);
    PlayLines("wait 3");
    Profile().AddCurrency(100, ECurrencyType::Hard);
    const int gold = Profile().GetCurrency(ECurrencyType::Hard);
    PlayLines("tap Rescan \n wait dialog DialogDef_ConfirmSpendDialogDef \n wait 0.5");
    server.signedIn = false;
    PlayLines("tap Confirm \n wait 1");
    EXPECT_LT(Profile().GetCurrency(ECurrencyType::Hard), gold);
    const size_t asked = server.opponentRequests.size();
    server.signedIn = true;
    PlayLines("wait 0.5");
    ASSERT_EQ(server.opponentRequests.size(), asked + 1) << "the old ones are still held";
    Answer(2);
    EXPECT_EQ(Card("First") + Card("Second") + Card("Third"), "<b>Rival 0<b>Rival 1-");
}

TEST_F(DuelScreens, AnEmptyAnswerIsNotAskedForWithoutEnd) {
    Open();
    const size_t before = server.opponentRequests.size();
    for (int frame = 0; frame < 600; ++frame) {
        if (server.opponentRequests.back().reply) Answer(0);
        world.Step();
    }
    EXPECT_LT(server.opponentRequests.size() - before, 8u);
    EXPECT_TRUE(CanPress("Multiplayer_SelectOpponent/Header/Back"));
}

TEST_F(DuelScreens, TheMedalsOfAMatchComeOnceWhetherOrNotAnybodyWaitsForThem) {
    BeginSeason();
    Season().SetCurrentOpponent(std::make_shared<MultiplayerOpponentData>());
    Season().ReportMatchWin();
    world.Load(
        R"(<object name="Canvas"><Canvas/><template src="duels/ResultsScreen" name="Results" active="true"/></object>)");
    UIScreen_MultiplayerResultsScreen& results = world.Get<UIScreen_MultiplayerResultsScreen>("Results");
    Hub().SetActivePeriodicChallenge(Season().GetMultiplayerPeriodicChallenge());
    results.Enter();
    results.Process(0.1f);
    EXPECT_TRUE(world.Find("Score/Loading").IsActive());
    EXPECT_EQ(world.Find("Results/Buttons").ChildCount(), 1) << "another attempt would count for nothing";
    server.matchEndReply(
        MultiplayerRankPointsChangeData{
            .Rank = 2, .NewRankPoints = 1240, .RankPointDifferenceFromOld = 24, .ValourMedalsEarnedForMatch = 40},
        "");
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::ValourMedal), 40);
    EXPECT_EQ(Store().GetInt("Player.m_ValourMedalCurrency"), 40) << "saved at once, since the server pays only once";
    for (int i = 0; i < 3; ++i) results.Process(0.1f);
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::ValourMedal), 40);
    EXPECT_EQ(world.Get<TextLabel>("Change/Value").ShownText(), "+24");
    EXPECT_EQ(world.Get<TextLabel>("Score/Loaded/Rank/Name").ShownText(),
              GameDataPeriodicChallengeBase::GetRankString(GameDataPeriodicChallengeBase::RankStringType::Short,
                                                           PeriodicChallengeContext::Multiplayer, 2));

    Season().ReportMatchLoss();
    results.Enter();
    server.matchEndReply(std::nullopt, "SOME TIMEOUT");
    results.Process(0.1f);
    EXPECT_EQ(world.Get<TextLabel>("Score/Error").ShownText(), "Not available now");
    EXPECT_FALSE(world.Find("Score/Loaded").IsActive());
}

}  // namespace duel_screens_test
