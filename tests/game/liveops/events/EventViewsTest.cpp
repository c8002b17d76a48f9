#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/UIRect.h"
#include "engine/text/TextLabel.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/liveops/events/EventOverviewPanel.h"
#include "game/liveops/events/PeriodicChallengeRankList.h"
#include "game/liveops/events/PeriodicChallengeRewardTier.h"
#include "game/liveops/events/PeriodicChallengeRewardTierBar.h"
#include "game/liveops/events/UIScreen_EventsOverview.h"
#include "tests/support/EventHost.h"
#include "tests/support/Shop.h"
#include "tests/support/TestGame.h"

namespace event_views_test {

struct EventViews : TestGame {
    using EventPtr = std::shared_ptr<GameDataPeriodicChallengeBase>;

    static std::shared_ptr<PeriodicChallengeData> Running(std::string id, int order = 0, int maxLevel = 50) {
        return EventHost::Running(std::move(id), order, maxLevel);
    }
    static EventPtr Make(std::shared_ptr<PeriodicChallengeData> data) {
        auto event = std::make_shared<GameDataPeriodicChallengeBase>();
        event->Init(data);
        event->RefreshPeriodicChallengeData(data);
        return event;
    }

    EventHost server;
};

TEST_F(EventViews, TheArrowStandsAmongTheTiersAsThePlayerAmongTheKnights) {
    const std::vector<float> tiers = {-1, -10, 10, 50, 100};
    using Bar = PeriodicChallengeRewardTierBar;
    for (const auto& [player, position] : {std::pair{Bar::Standing{2, 5, 1000}, 1 + 4 / 9.f},
                                           {{1, 1, 1000}, 0.f},
                                           {{5, 1000, 1000}, 5.f},
                                           {{4, 1, 1}, 0.f},
                                           {{2, 1, 0}, 0.f},
                                           {{0, 5, 1000}, -1.f},
                                           {{6, 5, 1000}, -1.f}})
        EXPECT_NEAR(Bar::CalcRankArrowPos(tiers, player), position, 0.001f) << player.tier;
    EXPECT_EQ(Bar::CalcRankArrowPos({50, 50}, {2, 60, 101}), 1) << "a tier without room";
}

TEST_F(EventViews, ATierIsNamedByWhoIsInIt) {
    const PeriodicChallengeRewards rewards{.Tiers = {-10, 25, 100}};
    using enum PeriodicChallengeRewards::StringType;
    for (const auto& [type, tier, text] : {std::tuple{TopX, 0, "Top 10"},
                                           {TopXPlayers, 0, "Top 10"},
                                           {TopXPlayers, 1, "Top 25%"},
                                           {TopXPlayers, 2, ""},
                                           {TopNPlayersWin, 2, "For the top 100%"},
                                           {TopX, 3, ""},
                                           {TopX, -1, ""}})
        EXPECT_EQ(rewards.GetTopPlayersString(type, tier), text);
}

TEST_F(EventViews, ABarHasARowForEachTierWhateverItsLayoutHas) {
    world.Load(R"(<object name="Canvas"><Canvas/><object name="Bar" rect="top 0"><VerticalLayout widths="Fill"/>
        <PeriodicChallengeRewardTierBar m_tiers="First" m_rankArrowSprite="Arrow"/>
        <template src="events/Tier" name="First"/><object name="Arrow" rect="top-right 0 0 10 10"><LayoutElement ignoreLayout="true"/><Image/></object></object></object>)");
    const EventPtr event = Make(Running("Hunt"));
    auto& bar = world.Get<PeriodicChallengeRewardTierBar>("Bar");
    bar.Init(*event, true);
    world.Step(3);
    EXPECT_EQ(world.Find("Bar").GetAllBelow<PeriodicChallengeRewardTierBarTier>().size(), 5u);
    EXPECT_FALSE(world.Find("Bar/Arrow").IsActive());
    const auto chosen = [this] {
        std::string marks;
        for (const auto* row : world.Find("Bar").GetAllBelow<PeriodicChallengeRewardTierBarTier>())
            marks += row->Object().FindChild("Chosen")->IsActive() ? '+' : '-';
        return marks;
    };
    event->OnScorePostSuccess(100, 5, 2, 1000);
    world.Step(2);
    EXPECT_NEAR(world.Get<UIRect>("Bar/Arrow").AnchoredPosition().y, -84 * (1 + 4 / 9.f), 0.5f);
    EXPECT_EQ(chosen(), "-+---");
    event->OnScorePostSuccess(100, 500, 4, 1000);
    world.Step(2);
    EXPECT_EQ(chosen(), "---+-") << "others have overtaken the player";
    bar.Init(*event, true);
    const auto rows = world.Find("Bar").GetAllBelow<PeriodicChallengeRewardTierBarTier>();
    EXPECT_EQ(rows.size(), 5u);
    event->OnScorePostSuccess(120, 200, 3, 1000);
    world.Step(3);
    EXPECT_EQ(chosen(), "--+--") << "the player has climbed right after the page was opened";

    const auto shorter = Running("Short");
    shorter->m_ChallengeRewards.Tiers = {-10, 100};
    const EventPtr other = Make(shorter);
    bar.Init(*other, true);
    EXPECT_EQ(std::ranges::count_if(rows, [](const auto* row) { return row->Object().IsActive(); }), 2)
        << "the rest were the other event's";
}

TEST_F(EventViews, AStripShowsAndACycleTurnsThroughNothingButRewards) {
    world.Load(R"(<object name="Strip"><CanvasGroup/><PeriodicChallengeRewardTierCycle m_rewardViews="1, 2, 3"/>
        <template src="ui/rewards/RewardViewSimple" name="1"/><template src="ui/rewards/RewardViewSimple" name="2"/>
        <template src="ui/rewards/RewardViewSimple" name="3"/></object>)");
    auto& strip = world.Get<PeriodicChallengeRewardTierCycle>("Strip");
    const auto shown = [this] {
        std::string names;
        for (const char* name : {"1", "2", "3"})
            if (world.Find(std::string("Strip/") + name).IsActive()) names += name;
        return names;
    };
    strip.SetupRewardsFromChallenge(*Make(Running("Hunt")), 0);
    std::string sequence;
    for (int i = 0; i < 4; ++i) {
        sequence += shown();
        world.Play(2.55f);
    }
    EXPECT_EQ(sequence, "1212");
    for (const auto& [tier, views] : {std::pair{1, "1"}, {2, ""}, {7, ""}, {-1, ""}}) {
        strip.SetupRewardsFromChallenge(*Make(Running("Hunt")), tier);
        EXPECT_EQ(shown(), views) << tier;
        world.Step();
        EXPECT_EQ(world.Get<CanvasGroup>("Strip").Alpha(), 1) << "it was fading";
    }
}

TEST_F(EventViews, TheOverviewKeepsTheServersOrderAndPutsWhatWasOutgrownLast) {
    Profile().SetCurrentLevel(20);
    const auto outgrown = Make(Running("Outgrown", 0, 19)), entered = Make(Running("Entered", 1, 19));
    entered->RecentlyEnteredEvents = {"LB.run.h_4"};
    outgrown->RecentlyEnteredEvents = {"LB.run.h_3"};
    auto season = Running("Multiplayer", 0);
    season->m_ChallengeDef.SpecialType = "Multiplayer";
    std::string order;
    for (const EventPtr& event :
         UIScreen_EventsOverview::SortAndFilter({Make(Running("C", 3)), entered, outgrown, Make(Running("A", 1, 20)),
                                                 Make(season), Make(Running("B", 2))}))
        order += event->GetChallengeID() + " ";
    EXPECT_EQ(order, "A B C Entered ");
}

TEST_F(EventViews, AnEventsPanelHasRoomForOneNote) {
    world.Load(R"(<object name="Canvas"><Canvas/><template src="events/OverviewPanel" name="Panel"/></object>)");
    const auto data = Running("Hunt");
    const EventPtr event = Make(data);
    const auto shown = [&](int attempts, int maxLevel) {
        event->AttemptCount = attempts;
        data->m_ChallengeDef.MaxLevel = maxLevel;
        world.Get<EventOverviewPanel>("Panel").Setup(event, EventOverviewPanel::StateOf(*event));
        std::string names;
        for (const SceneObject* note : world.Find("Panel/Notes").Children())
            if (note->IsActive()) names += note->Name();
        return names;
    };
    HoldMonthlyPass();
    EXPECT_EQ(shown(0, 10), "Free");
    EXPECT_EQ(shown(1, 10), "Free") << "with the pass";
    EXPECT_EQ(shown(1, 50), "Warning") << "the rivals are much stronger";
    EXPECT_EQ(shown(2, 10), "");
}

TEST_F(EventViews, AnEventsPanelSaysWhetherItCanBeEntered) {
    using enum EventOverviewPanel::State;
    const auto data = Running("Hunt");
    const EventPtr event = Make(data);
    EXPECT_EQ(EventOverviewPanel::StateOf(*event), Available_New);
    event->AttemptCount = 1;
    EXPECT_EQ(EventOverviewPanel::StateOf(*event), Available_Entered);
    data->m_ChallengeDef.MinLevel = 9;
    EXPECT_EQ(EventOverviewPanel::StateOf(*event), Locked_AndEntered);
    event->AttemptCount = 0;
    EXPECT_EQ(EventOverviewPanel::StateOf(*event), LockedByRequirements);
    Pass(TimeSpan::FromHours(6));
    EXPECT_EQ(EventOverviewPanel::StateOf(*event), ProcessingRewards);
    data->m_ChallengeState.Active = false;
    EXPECT_EQ(EventOverviewPanel::StateOf(*event), Inactive);
}

}  // namespace event_views_test
