#include "engine/scene/SceneObject.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/gamedata/rewards/RewardDef.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/items/InventoryItem.h"
#include "game/items/knight/KnightState.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/ui/actions/UIActions.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/Shop.h"
#include "tests/support/TestGame.h"

namespace events_test {

using Names = std::vector<std::string>;

struct Event : TestGame {
    Event() {
        data->m_challengeID = "DailyChallenge";
        def.RetryCosts = {0, 10, 20};
        state.Active = true;
        state.StartDate = DateTime::UtcNow().AddHours(-1);
        state.EndDate = state.StartDate.AddDays(7);
        state.LeaderboardID = "Board.index.season_12_a";
        state.History = {"old", state.LeaderboardID, "newer"};
        event->Init(data);
        Refresh();
    }
    void Refresh() { event->RefreshPeriodicChallengeData(data); }
    int Enter() {
        const int before = Profile().GetCurrency(ECurrencyType::Hard);
        event->OnPeriodicChallengeLevelLoaded();
        return before - Profile().GetCurrency(ECurrencyType::Hard);
    }

    FakeBackEnd server;
    std::shared_ptr<PeriodicChallengeData> data = std::make_shared<PeriodicChallengeData>();
    PeriodicChallengeDef& def = data->m_ChallengeDef;
    PeriodicChallengeState& state = data->m_ChallengeState;
    std::shared_ptr<GameDataPeriodicChallengeBase> event = std::make_shared<GameDataPeriodicChallengeBase>();
};

TEST_F(Event, AttemptsGrowDearerUnlessAnAdvertOrThePassPays) {
    Profile().AddCurrency(500, ECurrencyType::Hard);
    EXPECT_EQ(Enter(), 0);
    event->SetWatchedAdvertForAttempt();
    EXPECT_EQ(Enter(), 0);
    EXPECT_FALSE(event->IsAdvertAttemptAvailable());
    for (const int cost : {10, 20, 20}) EXPECT_EQ(Enter(), cost);

    ++state.ChallengeIndex;
    Refresh();
    HoldMonthlyPass();
    for (const int cost : {0, 0, 0, 20}) EXPECT_EQ(Enter(), cost);
    def.RetryCosts.clear();
    EXPECT_EQ(Enter(), 0);
}

TEST_F(Event, CostsResetByThePeriodWhateverTheServerSendsForIt) {
    for (const auto& [setting, hours] : {std::pair{"0", 2400}, {"-3", 2400}, {"6", 6}}) {
        ServerSettingsInterface::Set("PeriodicChallenge.CostResetEveryXHours", setting);
        ++state.ChallengeIndex;
        Refresh();
        EXPECT_EQ(event->NextTimeResetCosts, state.StartDate.AddHours(hours));
    }
    Enter();
    Refresh();
    EXPECT_EQ(event->HardCurrencyAttemptCount, 1);
    Pass(TimeSpan::FromHours(12));
    Refresh();
    EXPECT_EQ(event->HardCurrencyAttemptCount, 0);
    EXPECT_EQ(event->AttemptCount, 1);
    EXPECT_EQ(event->NextTimeResetCosts, state.StartDate.AddHours(18));
}

TEST_F(Event, ItIsClosedWhileResultsAreProcessed) {
    EXPECT_FALSE(event->IsChallengeEnterable());
    Reach("HB01");
    state.WasAutoRestarted = true;
    const DateTime start = state.StartDate, end = state.EndDate;
    for (const auto& [moment, processing, enterable] : {std::tuple{start.AddMinutes(9), true, false},
                                                        {start.AddMinutes(10), false, true},
                                                        {end, false, false},
                                                        {end.AddMinutes(10), true, false},
                                                        {end.AddMinutes(11), false, false}}) {
        Pass(moment - DateTime::UtcNow());
        EXPECT_EQ(event->isProcessingRewards(), processing) << moment.ToString();
        EXPECT_EQ(event->IsChallengeEnterable(), enterable) << moment.ToString();
    }
}

TEST_F(Event, ASuccessPostsItsScoreAndRanksAreAskedForSparingly) {
    ScoreData::GetResults().m_totalScore = 4200;
    event->RecentlyEnteredEvents = {"forgotten"};
    event->OnScorePostSuccess(3000, 40, 5, 90);  // of the last attempt, and late
    event->OnChallengeEnded(true);
    event->RequestRankRefresh();
    ASSERT_EQ(server.rankRequests.size(), 2u);
    EXPECT_EQ(server.rankRequests[0].score, 4200);
    EXPECT_EQ(server.rankRequests[1].score, -1);
    EXPECT_EQ(event->RecentlyEnteredEvents, Names{state.LeaderboardID});
    EXPECT_FALSE(event->WasRecentlyEntered(0));
    EXPECT_TRUE(event->WasRecentlyEntered(1));

    server.rankRequests[1].reply(3000, 40, 5, 90);
    EXPECT_FALSE(event->ScorePosted()) << "asked later, but answered before the score had arrived";
    server.rankRequests[0].reply(4200, 7, 2, 90);
    EXPECT_TRUE(event->ScorePosted());
    EXPECT_EQ(event->GetLBRankTier(), 2);
    ++state.ChallengeIndex;
    Refresh();
    EXPECT_LE(event->GetLBRankTier(), 0) << "nothing has been posted to the next one";
    event = nullptr;
    server.rankRequests[1].reply(4200, 7, 2, 90);
}

TEST_F(Event, AScoreThatWasLostWithTheConnectionHidesNoLaterRank) {
    ScoreData::GetResults().m_totalScore = 4200;
    server.signedIn = false;
    event->OnChallengeEnded(true);
    server.signedIn = true;
    event->ForceRankRefresh();
    ASSERT_FALSE(server.rankRequests.empty());
    server.rankRequests.back().reply(3000, 40, 5, 90);
    EXPECT_EQ(event->GetPlayerRank(), 40);
}

TEST_F(Event, LeaderboardsAreNamedByDateOrNumber) {
    for (const auto& [id, name] : {std::pair{"Daily.date.01062026", "Event of 01/06/2026"},
                                   {"Daily.date.x", "[Error parsing date!]"},
                                   {"Board.index.season_12_a", "Event 12"},
                                   {"nodots", "Event 0"},
                                   {"a.b.c", "Event 0"}})
        EXPECT_EQ(event->GetFormattedChallengeNumberOrDateString(id, false), name);
    state.LeaderboardID = "nodots";
    EXPECT_EQ(event->GetLeaderboardPartitionValue(), "");
}

TEST_F(Event, ItsOwnKnightLeavesThePlayersAloneAndSpendsNoBoost) {
    EXPECT_EQ(event->GetKnightState(), Hub().GetMainKnightState());
    data->m_ChallengeKnight = {.UsePlayerKnight = false, .Level = 20, .Livery = "LP1"};
    Refresh();
    EXPECT_EQ(event->GetKnightState()->m_level, 20);
    EXPECT_EQ(Hub().GetMainKnightState()->m_currentSpecialLivery, "");

    Hub().GetConsumables().AddConsumables(EConsumable::BoostXP, 1);
    ASSERT_TRUE(Hub().BeginPeriodicChallenge(event));
    Hub().GetConsumables().OnMissionStart();
    EXPECT_FALSE(Hub().GetConsumables().IsCurrentlyActive(EConsumable::BoostXP));

    EXPECT_EQ(event->GetRandomPeriodicChallenge_Challenge(Level("MP01")), Level("MP01").GetChallenge(0));
    def.AllowedGameplayIDs = {"V1_Tutorial"};
    EXPECT_EQ(event->GetRandomPeriodicChallenge_Challenge(Level("MP01"))->GetID(), "V1_Tutorial");
}

TEST_F(Event, ItsKnightsGearFollowsFromTheOccurrencesSeedAlone) {
    using enum ItemSubType;
    data->m_ChallengeKnight = {.UsePlayerKnight = false, .Level = 20};
    PeriodicChallengeKnight& knight = data->m_ChallengeKnight;
    knight.Quality = ItemQuality::Artifact;
    std::tie(knight.GunSlot, knight.CannonSlot, knight.CarapaceSlot, knight.MeleeSlot) =
        std::tuple{Scorva, ThermalCannon, AutoCannon, PowerFist};
    const auto gearFor = [this](int seed) {
        state.Seed = seed;
        Refresh();
        Names gear;
        for (const ItemPtr& item : event->GetKnightState()->GetEquippedItems()) gear.push_back(item->ToXmlText());
        return gear;
    };
    const Names first = gearFor(5);
    EXPECT_EQ(event->GetKnightState()->CalcTotalGearScore(), 10 * InventoryItem::CalcGearScore(20, knight.Quality));
    EXPECT_EQ(event->GetKnightState()->GetEquippedItem(ItemSlot::Weapon_Cannon)->GetSubType(), ThermalCannon);
    for (int seed = 6; seed < 20; ++seed) {
        const Names other = gearFor(seed);
        EXPECT_NE(other, first);
        EXPECT_EQ(gearFor(seed), other) << seed;
    }
    Reach("HB02");  // every player gets the same, however far on
    EXPECT_EQ(gearFor(5), first);
}

struct Season : Event {
    Season() {
        def.SpecialType = data->m_challengeID = "Multiplayer";
        def.CollectablesType = "VezidIverod";
        def.CollectablesTotal = 15;
        HandIn();
    }
    static GameDataMultiplayer& Record() { return Hub().GetMultiplayerData(); }
    void HandIn() {
        Hub().GetPeriodicChallengeCollection().Apply({data});
        event = Hub().GetPeriodicChallengeCollection().GetChallengeByID("Multiplayer");
    }
    const MultiplayerOpponentQuery& LastQuery() const { return server.opponentRequests.back().query; }

    // The hardest first.
    void Answer(const Names& ids, bool valid = true) {
        MultiplayerOpponentList list;
        for (const std::string& id : ids) {
            MultiplayerOpponentData& opponent = *list.emplace_back(std::make_shared<MultiplayerOpponentData>());
            opponent.GSPlayerID = id;
            opponent.Difficulty = static_cast<EDifficulty>(4 - list.size());
            opponent.RankpointWin = 10 * static_cast<int>(opponent.Difficulty);
            opponent.LevelMatchedWithMatchmaking = valid;
            opponent.m_knightState = std::make_shared<KnightState>();
        }
        const auto reply = server.opponentRequests.back().reply;
        reply(list);
    }
    void ScreenAsks(bool clear) {
        Record().FetchOpponentList(
            [this](const MultiplayerOpponentList* list) { answers.push_back(list ? "list" : "none"); }, clear, false);
    }

    Names answers;
};

TEST_F(Season, AWinReplacesOnlyTheBeatenOpponent) {
    Answer({"hard", "medium", "easy"});
    ScreenAsks(false);
    EXPECT_EQ(answers, Names{"list"});
    Record().SetCurrentOpponent(Record().GetOpponents()->at(1));
    EXPECT_EQ(server.matchStart.leaderboardPartitionID, "season_12_a");

    event->OnChallengeEnded(true);
    EXPECT_EQ(LastQuery().specificIDs, (Names{"hard", "NeedNewOpponent", "easy"}));
    EXPECT_EQ(LastQuery().idsNotInList, Names{"medium"});
    EXPECT_EQ(Hub().GetStatTracker().GetValue("MultiplayerBattlesWon"), 1);
    EXPECT_FALSE(Record().GetIsRankPointChangeAvailable());
    server.matchEndReply(MultiplayerRankPointsChangeData{.Rank = 3}, "");
    EXPECT_EQ(Record().GetRankPointChange()->Rank, 3);
    ScreenAsks(false);
    EXPECT_EQ(answers.size(), 1u) << "the beaten one is not on offer again";
    Answer({"hard", "new", "easy"});
    EXPECT_EQ(answers.size(), 2u);

    server.signedIn = false;
    event->OnChallengeEnded(false);
    EXPECT_TRUE(Record().GetIsRankPointChangeAvailable());
    EXPECT_EQ(Record().GetRankPointCustomError(), "no_connection");
}

TEST_F(Season, ASavedListIsAskedForAgainOnlyWhenItIsWhole) {
    for (const Names& ids : {Names{"c", "b", "a"}, Names{"c", "b"}}) {
        Answer(ids);
        Hub().SaveGameNow();
        Hub().LoadGame();
        ScreenAsks(false);
        EXPECT_EQ(LastQuery().specificIDs, ids.size() == 3 ? ids : Names{});
        EXPECT_EQ(LastQuery().difficulties, ids.size() == 3 ? (Names{"hard", "medium", "easy"}) : Names{});
    }
}

TEST_F(Season, InvalidListsAreRetriedEverMoreSlowlyAndThenGivenUp) {
    ScreenAsks(true);
    const auto failAndCountFrames = [this] {
        const size_t asked = server.opponentRequests.size();
        Answer({"cheat"}, false);
        int frames = 0;
        world.PlayUntil([&] { return ++frames, server.opponentRequests.size() > asked; }, 40);
        return frames;
    };
    const int first = failAndCountFrames();
    EXPECT_GT(first, 10);
    EXPECT_GT(failAndCountFrames(), first * 3 / 2);
    Answer({"cheat"}, false);
    EXPECT_TRUE(answers.empty());
    world.Step();
    EXPECT_EQ(answers, Names{"none"});
    EXPECT_EQ(server.reportedIDs.size(), 3u);

    const size_t asked = server.opponentRequests.size();
    ScreenAsks(true);
    Record().FetchOpponentList({}, true, false);
    world.Play(3);
    EXPECT_EQ(server.opponentRequests.size(), asked);
    world.Play(2);
    EXPECT_EQ(server.opponentRequests.size(), asked + 1);
    Answer({"c", "b", "a"});
    EXPECT_EQ(answers, (Names{"none", "list"}));
}

TEST_F(Season, WithoutAServerThereIsNoListAFrameLater) {
    server.signedIn = false;
    ScreenAsks(true);
    EXPECT_TRUE(answers.empty());
    world.Step();
    EXPECT_EQ(answers, Names{"none"});
}

TEST_F(Season, AHandInRescansOnlyForANewSeasonOrADriftedLevel) {
    const auto rescans = [this] {
        Answer({"c", "b", "a"});
        Hub().SaveGameNow();
        const size_t asked = server.opponentRequests.size();
        HandIn();
        return server.opponentRequests.size() > asked;
    };
    const int drift = Tuning().MultiplayerValues.MaxLevelDiffSinceLastFullRescan;
    for (const auto& [level, expected] :
         {std::pair{drift, false}, {drift + 1, true}, {drift + 1, false}, {drift, true}}) {
        Profile().SetCurrentLevel(level);
        EXPECT_EQ(rescans(), expected) << level;
    }
    Answer({"c", "b", "a"});
    ++state.ChallengeIndex;
    HandIn();
    EXPECT_TRUE(Record().GetOpponents()->empty());
}

TEST_F(Season, AdvertRescansReturnAtTheSeasonsOwnEndOfDay) {
    while (Record().IsVideoAdRescanAllowed()) Record().IncreaseAmountOfVideoAdRescansDone();
    for (const auto& [hours, allowed] : {std::pair{22, false}, {2, true}}) {
        Pass(TimeSpan::FromHours(hours));
        HandIn();
        EXPECT_EQ(Record().IsVideoAdRescanAllowed(), allowed);
    }
    while (Record().IsVideoAdRescanAllowed()) Record().IncreaseAmountOfVideoAdRescansDone();
    Pass(TimeSpan::FromDays(-400));
    HandIn();
    EXPECT_TRUE(Record().IsVideoAdRescanAllowed()) << "the clock was a year ahead";
}

TEST_F(Season, MissingValourCratesAreAskedForSevenTimesMore) {
    SceneObject::Create("Actions").Add<UIActions>();
    int retries = -1;
    do {
        ++retries;
        std::exchange(server.valourReply, {})(std::nullopt);
    } while (world.PlayUntil([this] { return server.valourReply != nullptr; }, 21) && retries < 10);
    EXPECT_EQ(retries, 7);

    state.Seed = 77;
    HandIn();
    server.valourReply(ValourCrateData("Valour"));
    EXPECT_EQ(Record().GetValourMedalSeed(), 77);
    EXPECT_TRUE(Record().GetFlagNeedToResetValourCrate());
}

TEST_F(Season, ItsValourChestsStayOnOfferWhileTheServerIsAskedAgain) {
    server.valourReply(ValourCrateData("ValourChests"));
    HandIn();
    EXPECT_TRUE(Record().IsValourCrateDataAvailable());
    server.valourReply(std::nullopt);
    EXPECT_TRUE(Record().IsValourCrateDataAvailable());
    ++state.Seed;
    HandIn();
    EXPECT_FALSE(Record().IsValourCrateDataAvailable()) << "the next season has chests of its own";
}

TEST_F(Season, AStockThatTheGameDoesNotKnowKeepsTheNextFromBeingCountedOut) {
    constexpr SingleCrateScreen kValour = SingleCrateScreen::ValourCrates;
    state.Seed = 77;
    HandIn();
    server.valourReply(ValourCrateData("Gone"));
    EXPECT_FALSE(SupplyRun::CanReset(kValour));
    HandIn();
    server.valourReply(ValourCrateData("ValourChests"));
    EXPECT_TRUE(SupplyRun::CanReset(kValour));
}

TEST_F(Season, WithoutTokensToCollectThereIsNoCollection) {
    ZRCollectablesManager::Instance().DeleteCampaign(Record().CollectionCampaignRef());
    def.CollectablesTotal = 0;
    HandIn();
    EXPECT_FALSE(Record().HasCollectables() || Record().CurrentCollectableCampaign());
    ZRCollectablesManager::Instance().OnCollectTokens("VezidIverod", 1);
    EXPECT_EQ(Record().TokensCollectedThisSeason(), 0);
}

TEST_F(Season, ItsValourChestsAreTheServersSetAndEmptyAfterTheirPools) {
    constexpr SingleCrateScreen kValour = SingleCrateScreen::ValourCrates;
    state.Seed = 77;
    HandIn();
    server.valourReply(ValourCrateData("ValourChests"));
    ASSERT_TRUE(SupplyRun::CanReset(kValour));
    SupplyRun::Reset(kValour);

    RewardList chests;
    std::vector<int> pools;
    for (int position = 0; position < SupplyRun::GetRewardEntryCount_Valor(); ++position) {
        chests.push_back(SupplyRun::GetReward(position, SupplyRun::kOwnSeed, kValour));
        pools.push_back(chests.back()->GetRewardDef()->GetPoolSize());
    }
    EXPECT_EQ(chests.at(0)->RandomSeed(), 77);
    std::vector<int>& counts = Profile().GetValourChestsCollectCounts();
    while (!SupplyRun::IsCollectedAllRewards(kValour)) {
        const int won = SupplyRun::GetRandomRewardIndex_Valour(chests, counts);
        ASSERT_GE(won, 0);
        Profile().GetValourChestsFullyCollected().at(won) = ++counts.at(won) == pools[won];
    }
    EXPECT_EQ(counts, pools);
    EXPECT_EQ(SupplyRun::GetRandomRewardIndex_Valour(chests, counts), -1);
}

TEST_F(Season, ItsFirstTokenComesFourTimesAsOftenAndTheRestTwice) {
    Record().RefreshCollectableTokens();
    const RewardList chests = {std::make_shared<RewardInstance>("Free_Valor_Medals", 0, 1, 0),
                               std::make_shared<RewardInstance>("Collectable_VezidIverod", 0, 1, 0)};
    for (const int tokensIn3000 : {2400, 2000}) {
        int tokens = 0;
        for (int i = 0; i < 3000; ++i) tokens += SupplyRun::GetRandomRewardIndex_Valour(chests, {0, 0});
        EXPECT_NEAR(tokens, tokensIn3000, 130);
        chests[1]->Open();
    }
}

TEST_F(Season, TokensCountUpToTheTotalAndUnlockTheLivery) {
    for (const int tokens : {14, 2, 5}) ZRCollectablesManager::Instance().OnCollectTokens("VezidIverod", tokens);
    EXPECT_EQ(Record().TokensCollectedThisSeason(), 16);
    Record().RefreshCollectableTokens();
    EXPECT_TRUE(Hub().GetUnlockDefs().IsDefUnlocked("premiumlivery_44"));
    ++state.ChallengeIndex;
    Refresh();
    EXPECT_EQ(Record().TokensRemainingThisSeason(), 15);
}

TEST_F(Season, ADeveloperResetsTheSeasonsTokensOrTheWholeCollection) {
    ZRCollectablesManager::Instance().OnCollectTokens("VezidIverod", 9);
    Record().DEV_ResetPerSeasonCollection();
    EXPECT_EQ(Record().TokensRemainingThisSeason(), 15);
    EXPECT_EQ(Record().CurrentCollectableCampaign()->CurrentCollected, 9);

    ZRCollectablesManager::Instance().OnCollectTokens("VezidIverod", 15);
    EXPECT_FALSE(Record().HasActiveCollectableCampaign());
    Record().DEV_ResetEntireCollectionEvent();
    EXPECT_EQ(Record().TokensRemainingThisSeason(), 15);
    ASSERT_TRUE(Record().HasActiveCollectableCampaign());
    EXPECT_EQ(Record().CurrentCollectableCampaign()->CurrentCollected, 0);
}

TEST_F(Season, RepliesAndTokensFromBeforeAResetReachNothing) {
    ScreenAsks(true);
    ZRCollectablesManager::Instance().OnCollectTokens("VezidIverod", 15);
    Hub().ResetToDefaults();
    Answer({"c", "b", "a"});
    server.valourReply(ValourCrateData{});
    EXPECT_TRUE(answers.empty());
    EXPECT_FALSE(Record().HasValidOpponentList() || Record().IsValourCrateDataAvailable());
    HandIn();
    EXPECT_FALSE(Hub().GetUnlockDefs().IsDefUnlocked("premiumlivery_44"));
}

}  // namespace events_test
