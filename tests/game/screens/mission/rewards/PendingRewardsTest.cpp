#include "game/screens/mission/rewards/UIDialog_ServerRewardsPending.h"

#include <fmt/format.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <random>

#include "engine/canvas/Image.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

// What the server keeps. It outlives the game, and every process of it.
struct Shelf {
    bool holdsReward = false;
};

struct RewardServer final : FakeBackEnd {
    explicit RewardServer(Shelf& shelf) : shelf(shelf) {}
    void TryRemovingPendingRewards(const NRewardsData&, TextCallback onSuccess, TextCallback) override {
        shelf.holdsReward = false;
        onSuccess("success");
    }

    Shelf& shelf;
};

struct RewardsThatWait : TestGame {
    void Show(const NRewardsData& reward) {
        ServerRewardManager::GetInstance().m_currentPendingRewardBeingCollected = reward;
        auto& dialog =
            *ZRUIDialogManager::GetListedDialog<UIDialog_ServerRewardsPending>("UIDialog_ServerRewardsPending");
        dialog.SetUp();
        UIActions::RequestDialog(&dialog);
        PlayLines("wait dialog UIDialog_ServerRewardsPending \n wait 0.6");
    }
    // And has what it brought unpacked.
    static void Accept() {
        PlayLines("tap Accept \n wait no dialog \n wait 0.5");
        if (ZRUIScreenManager::GetInstance().GetCurrentScreenName() == "OpenSalvage")
            PlayLines("wait crates open \n tap Continue \n wait screen Home \n tap ToSettings \n wait screen Settings");
    }
    std::string Shown(std::string_view label) {
        const SceneObject& object = world.Find(fmt::format("UIDialog_ServerRewardsPending/Panel/Body/{}", label));
        return object.IsActiveInHierarchy() ? object.Get<TextLabel>()->ShownText() : "hidden";
    }

    Shelf shelf;
    std::optional<RewardServer> server;
};

TEST_F(RewardsThatWait, AnEventsResultIsReadAndAcceptedHoweverTheReplyIsDamaged) {
    PlayLines("set player past \n scene FrontEnd \n wait screen Home \n tap ToSettings \n wait screen Settings");
    server.emplace(shelf);
    const NRewardsData good{.RewardTimeStampRef = "20190314_7",
                            .RewardSource = "PeriodicChallenge",
                            .ChallengeName = "STR_MULTIPLAYER",
                            .RewardIDs = {"Free_Valor_Medals"},
                            .PlayerRankTierAchieved = 3,
                            .PlayerLBRank = 12,
                            .NumParticipants = 3400,
                            .PlayerScore = 56789,
                            .BestPlayerName = "<b>Ada</b> {0} $p$",
                            .BestPlayerScore = 99999};
    const auto changed = [&](auto change) {
        NRewardsData reward = good;
        change(reward);
        return reward;
    };
    const struct {
        NRewardsData reward;
        std::string reason, place;
        bool picture;
    } cases[] = {
        {good, "Duels #7", "12 / 3,400", true},
        {changed([](auto& r) { r.RewardTimeStampRef = "14032019", r.NumParticipants = 0; }), "Duels: 14/03/2019", "12",
         true},
        {changed([](auto& r) { r.RewardTimeStampRef = "99999999"; }), "Duels", "12 / 3,400", true},
        {changed([](auto& r) {
             r.PlayerRankTierAchieved = 99, r.RewardIDs = {"Nothing", ""};
         }),
         "Duels #7", "12 / 3,400", false},
        {changed([](auto& r) { r.PlayerRankTierAchieved = -1, r.RewardIDs.clear(); }), "Duels #7", "12 / 3,400", false},
    };
    for (const auto& c : cases) {
        Show(c.reward);
        EXPECT_EQ(Shown("EventResult/Reason"), c.reason);
        EXPECT_EQ(Shown("EventResult/Result/Place/Value"), c.place);
        EXPECT_EQ(Shown("EventResult/Result/Best/Name"), good.BestPlayerName) << "as it was typed";
        EXPECT_EQ(world.Get<Image>("EventResult/Result/Rank").IsEnabled(), c.picture);
        shelf.holdsReward = true;
        Accept();
        EXPECT_FALSE(shelf.holdsReward || ServerRewardManager::GetInstance().BusyAwardingRewards());
    }
    world.TakeWarnings();
}

TEST_F(RewardsThatWait, AMessageStandsAsItWasWrittenAndWithoutOneTheRewardsAreAnnounced) {
    PlayLines("set player past \n scene FrontEnd \n wait screen Home \n tap ToSettings \n wait screen Settings");
    server.emplace(shelf);
    NRewardsData reward{
        .RewardSource = "Support", .MessageString = "Sorry, {0} <b>$p$</b>!", .RewardIDs = {"Free_Valor_Medals"}};
    Show(reward);
    EXPECT_EQ(Shown("Message/Letter/Lines/Text"), reward.MessageString);
    Accept();
    reward.MessageString.clear();
    Show(reward);
    EXPECT_EQ(Shown("Message/Letter/Lines/Text"), GameText::Get("STR_GENERIC_REWARD_BODY"));
    Accept();
}

TEST_F(RewardsThatWait, KilledAtAnyMomentTheGameGivesAServersRewardOnce) {
    constexpr int kRewards = 12;
    constexpr unsigned kLatestKill = 60'000;  // microseconds
    Shelf& shared =
        *static_cast<Shelf*>(mmap(nullptr, sizeof(Shelf), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    std::mt19937 chance(1);
    Hub().SaveGameNow();
    int kills = 0;
    for (int given = 1; given <= kRewards; ++given) {
        const NRewardsData reward{.ServerRewardUID = std::to_string(given), .RewardIDs = {"Free_Valor_Medals"}};
        shared.holdsReward = true;
        // The first comes at once, before a quick game is done. Later ones may wait longer and longer, for a slow one.
        for (unsigned latestKill = 1; shared.holdsReward; latestKill += kLatestKill, ++kills) {
            server.reset();
            world.Restart();
            Hub();
            server.emplace(shared);
            ServerRewardManager::GetInstance().OnNRewardsPendingAvailable({reward});
            ServerRewardManager::GetInstance().StartRewardingProcessNextPendingAward();
            if (!shared.holdsReward) continue;
            world.Load(R"(<template src="ui/dialogs/ServerRewardsPending"/>)");
            auto& dialog = world.Get<UIDialog_ServerRewardsPending>("ServerRewardsPending");
            dialog.SetUp();

            const pid_t game = fork();
            ASSERT_GE(game, 0);
            if (game == 0) {
                dialog.OnPressedAcceptReward();
                while (true) pause();
            }
            usleep(chance() % latestKill);
            kill(game, SIGKILL);
            waitpid(game, nullptr, 0);
        }
        server.reset();
        world.Restart();
        ASSERT_EQ(Hub().GetRewardSystem().GetNumPendingRewards(), given) << "after " << kills << " kills";
    }
    EXPECT_GT(kills, kRewards) << "none came before the reward was safe";
    munmap(&shared, sizeof(Shelf));
}

TEST_F(RewardsThatWait, APacksRewardsStayOnTheListUntilTheyAreSaved) {
    PlayLines("set player past \n scene FrontEnd \n wait screen Home");
    ZRStoreManager::GetInstance().PendingLocalRewards() = {"Free_Valor_Medals", "Quest_Daily"};
    PlayLines("wait dialog UIDialog_GenericRewardsPending \n wait 0.6");
    EXPECT_EQ(ZRStoreManager::GetInstance().PendingLocalRewards().size(), 2u);
    PlayLines("tap Accept \n step 1");
    EXPECT_EQ(ZRStoreManager::GetInstance().PendingLocalRewards(), std::vector<std::string>{"Quest_Daily"});
}

TEST_F(RewardsThatWait, APacksRewardsAreGivenOnceAlsoWhenACosmeticComesFirst) {
    constexpr const char* kCrate = "PurpleCrateRandomItems";
    PlayLines("set player past \n scene FrontEnd \n wait screen Home");
    for (const auto& def : Hub().GetRewardSystem().GetRewardSet(kCrate)->GetAllRewardDef())
        if (def->GetSubset().empty()) def->SetWeight(0);
    ZRStoreManager::GetInstance().PendingLocalRewards() = {kCrate};
    PlayLines("wait dialog UIDialog_GenericRewardsPending \n wait 0.6 \n tap Accept \n step 1");
    EXPECT_TRUE(ZRStoreManager::GetInstance().PendingLocalRewards().empty());
}

}  // namespace
