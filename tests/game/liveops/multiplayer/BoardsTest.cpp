#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/UIRect.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/multiplayer/FriendsListPanel.h"
#include "game/liveops/multiplayer/LeaderboardEntry.h"
#include "game/liveops/multiplayer/LeaderboardPanel.h"
#include "game/liveops/multiplayer/MultiplayerPVPStatsDataView.h"
#include "game/liveops/multiplayer/UIScreen_KnightProfile.h"
#include "game/liveops/multiplayer/UIScreen_SocialLogin.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/screens/UINavButton.h"
#include "tests/support/EventHost.h"
#include "tests/support/SessionLines.h"
#include "tests/support/SignIn.h"
#include "tests/support/TestGame.h"

namespace boards_test {

struct Boards : TestGame {
    LeaderboardPanel& LoadPanel() {
        world.Load(R"(<object name="Canvas"><Canvas/>
            <object name="Frame" rect="center 720 546"><template src="profiles/Leaderboard"/></object></object>)");
        return world.Get<LeaderboardPanel>("Leaderboard");
    }
    std::vector<std::string> Names() {
        std::vector<std::string> names;
        for (const LeaderboardEntry* row : world.Find("Leaderboard").GetAllBelow<LeaderboardEntry>())
            names.push_back(row->Object().FindChild("Name")->Get<TextLabel>()->ShownText());
        return names;
    }

    struct Host : EventHost {
        std::string NakamaDisplayName() const override { return "Own"; }
    };
    Host server;
};

TEST_F(Boards, TheListOpensOnThePlayersOwnRowExceptAmongTheBest) {
    LeaderboardPanel& panel = LoadPanel();
    const float cell = 88, view = 440;
    for (const auto& [shown, own, top] : {std::tuple{LeaderboardView::MyScore, 0, 0.f},
                                          {LeaderboardView::MyScore, 5, 5 * cell - (view / 2 - cell)},
                                          {LeaderboardView::MyScore, 8, 9 * cell - view},
                                          {LeaderboardView::Friends, 1, 0.f},
                                          {LeaderboardView::Global, 5, 0.f},
                                          {LeaderboardView::MyScore, 9, 0.f}}) {
        server.rows = EventHost::Rows(9, own);
        panel.Refresh("LB", "run", "h_7", shown, true);
        world.Step();
        EXPECT_NEAR(world.Get<UIRect>("Leaderboard/View/Rows").AnchoredPosition().y, top, 1) << own;
    }
    EXPECT_EQ(server.boards.front(), "LB.run.h_7 MyScore");
}

TEST_F(Boards, RowsAreNewForEachAnswerAndNamesAreNoMarkUp) {
    LeaderboardPanel& panel = LoadPanel();
    panel.Refresh("LB", "run", "h_7", LeaderboardView::Default, true);
    EXPECT_EQ(Names().size(), 9u);
    EXPECT_EQ(Names()[0], "<b>Knight 0");
    server.rows = EventHost::Rows(2, 1);
    panel.SwitchView("Global");
    EXPECT_EQ(Names(), (std::vector<std::string>{"<b>Knight 0", "<b>Knight 1"}));
    panel.SwitchView("Nonsense");
    EXPECT_EQ(server.boards.size(), 2u);
    panel.Refresh("LB", "run", "h_7", LeaderboardView::Default, false);
    EXPECT_TRUE(Names().empty());

    server.rows.clear();
    for (const auto& [view, message] :
         {std::pair{"MyScore", "No score of yours is listed here."}, {"Friends", "Nobody is listed here."}}) {
        panel.SwitchView(view);
        EXPECT_TRUE(world.Find("Leaderboard/NoData").IsActive());
        EXPECT_EQ(world.Get<TextLabel>("Leaderboard/NoData").Text(), message);
    }
}

TEST_F(Boards, AnImpossibleLevelIsCutToTheHighest) {
    LeaderboardPanel& panel = LoadPanel();
    for (const auto& [sent, shown] : {std::pair{75, "60"}, {68, "68"}, {-3, "0"}}) {
        server.rows = EventHost::Rows(1, -1);
        server.rows[0].iLevel = sent;
        panel.Refresh("LB", "run", "h_7", LeaderboardView::Default, true);
        const LeaderboardEntry& row = *world.Find("Leaderboard").GetAllBelow<LeaderboardEntry>().at(0);
        EXPECT_EQ(row.Object().FindChild("Picture/Level/Text")->Get<TextLabel>()->Text(), shown);
        EXPECT_EQ(row.Object().FindChild("Picture/Level")->IsActive(), sent > 0);
    }
}

TEST_F(Boards, FriendsAreListedByLevelAndThenByGear) {
    auto& friends = server.GetFriends().GetFriends();
    friends = {{.bIsLocalPlayer = true, .strDisplayName = "Former", .iLevel = 1}};
    Profile().SetCurrentLevel(5);
    world.Load(
        R"(<object name="List"><FriendsListPanel m_listEntryTemplate="Row" m_listEntryParent="Rows" m_youHaveNoFriends="None"/>
        <template src="profiles/FriendRow" name="Row"/><object name="Rows" rect="fill"/><object name="None"/></object>)");
    auto& list = world.Get<FriendsListPanel>("List");
    list.Refresh();
    EXPECT_TRUE(world.Find("List/None").IsActive());
    EXPECT_EQ(world.Find("List/Rows").ChildCount(), 0);

    friends.push_back({.strDisplayName = "Light", .iLevel = 9, .iGearRating = 10});
    list.Refresh();
    EXPECT_FALSE(world.Find("List/None").IsActive()) << "one friend is enough";
    friends.push_back({.strDisplayName = "Heavy", .iLevel = 9, .iGearRating = 20});
    list.Refresh();
    list.Refresh();
    const auto order = [&] {
        std::string names;
        for (const SceneObject* row : world.Find("List/Rows").Children())
            names += row->FindChild("Knight")->Get<TextLabel>()->Text() + " ";
        return names;
    };
    EXPECT_EQ(order(), "Heavy Light Own ");
    auto& first = *world.Find("List/Rows").Children().front()->Get<UINavButton>();
    first.Select();
    Profile().SetCurrentLevel(12);
    list.Refresh();
    EXPECT_TRUE(first.HasSelection()) << "the page refreshes the list every second";
    EXPECT_EQ(order(), "Own Heavy Light ") << "the server's list is older than the new level";
    EXPECT_FALSE(world.Find("List/None").IsActive());
}

TEST_F(Boards, TheGateIsNeededUnlessTheServiceOfTheLastTimeIsThere) {
    EXPECT_TRUE(UIScreen_SocialLogin::RequiresLoginPopup());
    SignInToGamesService();
    world.Step(2);
    for (const auto& [last, needed] :
         {std::pair{"None", true}, {"FB", true}, {"GC", true}, {"GPGS", false}, {"Device", false}}) {
        Profile().SetLastSocialLoginType(last);
        EXPECT_EQ(UIScreen_SocialLogin::RequiresLoginPopup(), needed) << last;
    }
}

struct Gate : Boards {
    static void Open() {
        SignInToGamesService();
        PlayLines("set player past HB02 \n scene FrontEnd \n wait screen Home");
        GameData::GetInstance().GetPlayerData().SetLastSocialLoginType("None");
        EventHost::ChooseFor("");
    }
};

TEST_F(Gate, BackFromTheEventsLeadsHomeAndNotIntoTheGateAgain) {
    Open();
    PlayLines("tap ToEventsOverview \n wait screen SocialLogin \n tap Continue \n wait screen EventsOverview");
    EXPECT_EQ(Profile().GetLastSocialLoginType(), "GPGS");
    PlayLines("tap Back \n wait screen Home \n tap ToEventsOverview \n wait screen EventsOverview");
}

TEST_F(Gate, WhoeverHasSignedOutAmongTheEventsIsAskedToSignInAtTheNextTap) {
    Open();
    PlayLines(
        "tap ToEventsOverview \n wait screen SocialLogin \n tap Continue \n wait screen EventsOverview \n wait 1");
    server.signedIn = false;
    Profile().SetLastSocialLoginType("None");
    PlayLines("tap EventOverViewPanel_DailyChallenge \n wait screen SocialLogin");
    server.signedIn = true;
    PlayLines("wait 0.5 \n tap Continue \n wait screen EventsOverview \n tap Back \n wait screen Home");
}

TEST_F(Gate, ASilentServerIsMentionedOnceAVisit) {
    Open();
    server.signedIn = false;
    PlayLines("tap ToEventsOverview \n wait screen SocialLogin \n wait 3 \n expect no dialog \n wait dialog within 3");
    PlayLines("key Escape \n wait 8 \n expect no dialog \n key Escape \n wait screen Home");
}

TEST_F(Gate, AKnightsPageShowsItsWargearAndIsLeftWhenThereIsNoKnight) {
    Open();
    EventHost::ChooseFor("KnightProfile");
    PlayLines(
        "go to screen KnightProfile \n wait screen KnightProfile \n tap Toggle \n wait 0.5 \n tap "
        "\"Loadout/Left/Chest\"");
    EXPECT_TRUE(world.Find("Card/Item").IsActive());
    PlayLines("tap \"Loadout/Left/Chest\"");
    EXPECT_FALSE(world.Find("Card/Item").IsActive());
    PlayLines("go to screen Shop \n wait screen Shop \n tap Back \n wait screen Home within 5");
    EventHost::ChooseFor("KnightProfile");
    PlayLines("go to screen KnightProfile \n wait screen KnightProfile");
    EXPECT_TRUE(world.Find("KnightProfile/Loadout").IsActive()) << "it opens as it was left";
    EXPECT_EQ(world.Get<CanvasGroup>("KnightProfile/Loadout").Alpha(), 1);
    PlayLines("tap Toggle \n wait 0.5");
    EXPECT_FALSE(world.Find("KnightProfile/Loadout").IsActive()) << "its slots would take taps unseen";
}

TEST_F(Gate, OnesOwnKnightKeepsTheLightOfItsLensesOnItsPage) {
    Open();
    Preferences::SetString(WargearManager::c_helmetLensColourKey, "PURPLE");
    UIScreen_KnightProfile::SetKnightProfile(std::make_shared<KnightProfile>(
        std::make_shared<KnightState>(), KnightProfileStats(), *NData::Parse(R"({"playerId":"me"})")));
    PlayLines("go to screen KnightProfile \n wait screen KnightProfile \n wait 0.3");
    const SceneObject& knight = *FrontEnd::GetInstance()->GetActivePlayerKnight();
    const Renderer& light = *knight.FindDescendant("Knight_Eyes_Forward_Glow")->Get<Renderer>();
    EXPECT_EQ(light.SharedMaterial()->AssetName(), "GlowPurple");
}

}  // namespace boards_test
