/*
 * Checks the supply run's offer of six rewards, the weighted choice among them, and the waits and
 * notices between runs. The tests change the profile, the weights or the clock, then ask SupplyRun
 * for the rewards again and compare the offers as text. Valour crates use the same class with
 * their own screen value and their own weighting by remaining stock. The last two tests need no
 * player data: they load a scene template and let time run until the scanner, the pod or the crate
 * has moved.
 */
#include "game/gamedata/rewards/SupplyRun.h"

#include <set>

#include "engine/scene/SceneObject.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/gamedata/rewards/RewardDefCustomisation.h"
#include "game/gamedata/rewards/SupplyDropsCrate.h"
#include "game/gamedata/rewards/SupplyRunScaner.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"
#include "tests/game/gamedata/rewards/RewardGame.h"
#include "tests/support/FakeNotifications.h"

namespace {

struct SupplyRuns : RewardGame {
    static constexpr SingleCrateScreen kRun = SingleCrateScreen::SupplyRun;
    static constexpr SingleCrateScreen kValour = SingleCrateScreen::ValourCrates;

    // Asks for the six positions anew at each call, so offers taken before and after a change can
    // be compared.
    static RewardList OnOffer(int seed = SupplyRun::kOwnSeed) {
        RewardList rewards;
        for (int position = 0; position < 6; ++position) rewards.push_back(SupplyRun::GetReward(position, seed, kRun));
        return rewards;
    }
    // Writes each reward as its set's ID and its index there, such as "Looks1 ". A reward reached
    // through a Subset entry appears under the set it was finally drawn from.
    static std::string NamesOf(const RewardList& rewards) {
        std::string names;
        for (const RewardPtr& reward : rewards)
            names += reward->GetRewardSetID() + std::to_string(reward->GetRewardIndex()) + " ";
        return names;
    }
};

TEST_F(SupplyRuns, EveryVisitShowsTheSameSixAndAllCanBeWon) {
    UseRewards(R"(<RewardSet ID="SupplyRunFixed"><VIPToken/><VIPToken/><VIPToken/><VIPToken/></RewardSet>
                  <RewardSet ID="SupplyRunRandom"><Customisation Type="Subset" Subset="Looks"/></RewardSet>
                  <RewardSet ID="Looks"><Customisation Weight="2"/><Customisation Weight="3"/></RewardSet>)");
    // Positions 2 and 3 are the drawn ones; the fixed set fills 0, 1, 4 and 5 in order.
    const std::string expected = "SupplyRunFixed0 SupplyRunFixed1 Looks1 Looks0 SupplyRunFixed2 SupplyRunFixed3 ";
    EXPECT_EQ(NamesOf(OnOffer()), expected);
    EXPECT_EQ(NamesOf(OnOffer(999)), expected);
    // Drawing must leave the weights as they were: 2 and 3 for the cosmetics and 1 for the entry
    // that leads to them.
    EXPECT_EQ(WeightOf("Looks", 0) + WeightOf("Looks", 1) + WeightOf("SupplyRunRandom", 0), 6);
    EXPECT_EQ(SupplyRun::GetReward(6, 0, kRun), nullptr);

    Rewards().CreateAllRewardInstances("Looks", 1);  // used up elsewhere
    // Four tokens of weight 1 plus the cosmetics' 2 and 3 make 9. Being used up elsewhere must not
    // take the cosmetics out of an offer already made.
    EXPECT_EQ(SupplyRun::GetRewardsTotalWeight_SupplyRun(OnOffer()), 9);
    // Rewards already collected can't be chosen again, so six turns are just enough to win all
    // six. A repeated choice would leave one over and fail the check below.
    for (int team = 0; team < 6; ++team)
        Profile().GetSupplyRunRewardCollected().at(SupplyRun::GetRandomRewardIndex_SupplyRun(OnOffer())) = true;
    EXPECT_TRUE(SupplyRun::IsCollectedAllRewards(kRun));
    EXPECT_EQ(SupplyRun::GetRandomRewardIndex_SupplyRun(OnOffer()), -1);
    EXPECT_EQ(SupplyRun::GetChanceOfGettingItem(0, SupplyRun::GetRewardsTotalWeight_SupplyRun(OnOffer())), 0);
}

TEST_F(SupplyRuns, TheDrawsAreSavedAndGrowWithThePlayer) {
    // With other weights than the next start has, so that drawing again would show.
    Rewards().GetRewardSet("SupplyRunRandom")->GetRewardDef(3)->SetWeight(1e9f);
    SupplyRun::Reset(kRun);
    const std::string drawn = NamesOf(OnOffer());
    SaveAndRestart();
    // The saved draw fixes which rewards are offered, not their strength: the names stay, while
    // the scaling level follows the player to 30.
    Profile().SetCurrentLevel(30);
    EXPECT_EQ(NamesOf(OnOffer()), drawn);
    EXPECT_EQ(OnOffer()[2]->GetScalingLevel(), 30);

    std::set<std::string> offers;
    for (int renewal = 0; renewal < 30; ++renewal) {
        SupplyRun::Reset(kRun);
        offers.insert(NamesOf(OnOffer()));
    }
    EXPECT_GT(offers.size(), 4u);
}

TEST_F(SupplyRuns, ACosmeticThatIsBoughtMeanwhileGivesWayToAnotherReward) {
    Rewards().GetRewardSet("SupplyRunRandom")->GetRewardDef(4)->SetWeight(1e9f);  // leads to the cosmetics
    SupplyRun::Reset(kRun);
    RewardList before = OnOffer();
    for (const size_t position : {2, 3}) {
        auto* cosmetic = before[position]->GetInstanceData<RewardInstanceDataCustomisation>();
        ASSERT_TRUE(cosmetic);
        // The flag is set before the unlock, so the cosmetic counts as won and keeps its place.
        // Clearing it afterwards makes the same unlock look like a purchase, and the reward is
        // replaced.
        Profile().GetSupplyRunRewardCollected()[position] = true;
        Hub().GetUnlockDefs().GetUnlockDef(cosmetic->m_unlockID).MarkAsUnlocked();
        EXPECT_EQ(NamesOf(OnOffer()), NamesOf(before)) << "it has been won, not bought";

        Profile().GetSupplyRunRewardCollected()[position] = false;
        const RewardList after = OnOffer();
        EXPECT_NE(NamesOf({after[position]}), NamesOf({before[position]}));
        // The replacement becomes part of the expected offer, so the checks that follow cover the
        // other positions and, after the restart, that the new draw was saved.
        before[position] = after[position];
        EXPECT_EQ(NamesOf(after), NamesOf(before)) << "the others stay";
        SaveAndRestart();
        EXPECT_EQ(NamesOf(OnOffer()), NamesOf(before));
    }
}

TEST_F(SupplyRuns, TheTwoDrawsDifferAndChangeWithMostRenewals) {
    int unchanged = 0;
    std::string before;
    for (int renewal = 0; renewal < 100; ++renewal) {
        SupplyRun::Reset(kRun);
        const RewardList offer = OnOffer();
        // Compares the definitions themselves, since two separate rewards could come from the same
        // one.
        EXPECT_NE(offer[2]->GetRewardDef(), offer[3]->GetRewardDef());
        // Puts the new offer in place of the old and compares the two in one step. The first round
        // has no earlier offer, so 99 comparisons count.
        unchanged += std::exchange(before, NamesOf(offer)) == NamesOf(offer);
    }
    EXPECT_LT(unchanged, 20);  // there are some twenty pairs, of unequal weight
}

TEST_F(SupplyRuns, RenewalWaitsForTheIntervalAndForTheTeam) {
    FakeNotifications device;
    Hub();
    // The interval is in hours, as the times below show.
    Tuning().SupplyRunInterval = 10;
    Profile().SetSalvageSpinCostIndex(3);
    Profile().GetSupplyRunRewardCollected()[1] = true;
    ASSERT_TRUE(SupplyRun::CanReset(kRun));
    SupplyRun::Reset(kRun);
    EXPECT_EQ(Profile().GetSalvageSpinCostIndex(), 0);
    EXPECT_EQ(SupplyRun::GetNumberCollectedRewards(kRun), 0);

    Pass(TimeSpan::FromHours(6));
    EXPECT_FALSE(SupplyRun::CanReset(kRun));
    // Sending the team at hour 6 starts the ten hours again, so renewal is due at hour 16. At hour
    // 12 the first interval is over but 4 hours are left; at hour 18 renewal is allowed.
    SupplyRun::SetNextFreeSalvage();
    EXPECT_EQ(device.pending.at(0).fireTime, SupplyRun::GetResetTime());
    Pass(TimeSpan::FromHours(6));
    EXPECT_FALSE(SupplyRun::CanReset(kRun));
    EXPECT_NEAR(SupplyRun::GetLeftTime().TotalHours(), 4, 0.01);
    Pass(TimeSpan::FromHours(6));
    EXPECT_TRUE(SupplyRun::CanReset(kRun));
    EXPECT_EQ(SupplyRun::GetLeftTime(), TimeSpan::Zero());
}

TEST_F(SupplyRuns, TheTeamsReturnIsToldOnceForEachWait) {
    world.Load(
        R"(<object name="Toasts"><ZRUINotificationManager m_externallyReferencedNotifications="UISimpleNotification"/>
                    <object name="UISimpleNotification" active="false"><UINotificationSimple/></object></object>)");
    for (int waits = 0; waits < 3; ++waits) {
        SupplyRun::CheckSalvageTeamAvailable();
        SupplyRun::CheckSalvageTeamAvailable();
        // Nothing is queued in the first round, as no wait has been set. After that each finished
        // wait adds one notice, although the check runs twice, and the check made during a wait
        // adds none.
        EXPECT_EQ(ZRUINotificationManager::GetQueuedNotificationCount(), waits);
        SupplyRun::SetNextFreeSalvage();
        SupplyRun::CheckSalvageTeamAvailable();
        Pass(TimeSpan::FromDays(9));
    }
}

TEST_F(SupplyRuns, ValourChestsComeFromWhatIsLeftAndTokensTwiceAsOften) {
    EXPECT_EQ(SupplyRun::GetReward(0, SupplyRun::kOwnSeed, kValour), nullptr);
    EXPECT_EQ(SupplyRun::GetRewardEntryCount_Valor(), 0);
    Hub().GetMultiplayerData().SetFlagNeedToResetValourCrate(true);
    EXPECT_FALSE(SupplyRun::CanReset(kValour)) << "the season's stock isn't known yet";

    const RewardList rewards = {Make("ValourChests", 0), Make("ValourChests", 1), Make("Collectable_VezidIverod"),
                                nullptr};
    for (int i = 0; i < 3; ++i) rewards[i]->GetRewardDef()->SetPoolSize(5);
    // With a pool of 5 each, 7 collected leaves nothing rather than -2, and 4 leaves one. The
    // total is therefore 0 + 1 + 1 = 2, and the null reward, which has no count here, is passed
    // over.
    const std::vector collected = {7, 4, 4};
    EXPECT_EQ(SupplyRun::GetRewardsTotalWeight_Valour(rewards, collected), 2);
    std::array<int, 4> wins{};
    // at() throws if the choice is -1, so a failed draw can't go unnoticed.
    for (int i = 0; i < 3000; ++i) ++wins.at(SupplyRun::GetRandomRewardIndex_Valour(rewards, collected));
    EXPECT_EQ(wins[0] + wins[3], 0);
    // One chest and one token are left, and the token counts double: two thirds of 3000 draws are
    // 2000. The margin of 150 is more than five standard deviations, so chance alone hardly fails
    // the test.
    EXPECT_NEAR(wins[2], 2000, 150);
}

TEST(SalvageMap, TheScannerSweepsOnceAndThePodComesDownAtEveryShowing) {
    TestWorld world;
    SupplyRun& map = *world.Load(R"(<template src="rewards/SalvageMap"/>)").Get<SupplyRun>();
    SceneObject& site = *map.GetDropsites().at(0);
    const SceneObject& pod = *site.FindChild("Launch_POD/DA_Droppod_Decorative");
    // The second round shows that scanner and pod start over rather than staying where the first
    // one left them.
    for (int visit = 0; visit < 2; ++visit) {
        map.StartScanning();
        world.Play(1.5f);
        EXPECT_FALSE(map.GetScaner()->IsFinishedScanning());
        world.Play(1);
        EXPECT_TRUE(map.GetScaner()->IsFinishedScanning());

        // Showing the site sets off the pod's descent, so it is still far away at this moment and
        // has landed 3 seconds later.
        site.SetActive(true);
        EXPECT_GT(glm::distance(pod.Position(), site.Position()), 5);
        world.Play(3);
        EXPECT_LT(glm::distance(pod.Position(), site.Position()), 0.3f);
        // Hides the site so that activating it in the next round is a real change.
        map.HideDropsites();
    }
}

TEST(DroppedCrate, ItFallsToTheGroundAndItsClothSinks) {
    TestWorld world;
    SupplyDropsCrate& crate = *world.Load(R"(<template src="rewards/DroppedCrate"/>)").Get<SupplyDropsCrate>();
    crate.DropIt();
    // One second is too short for the fall, which shows that the crate isn't reported as dropped
    // from the start.
    world.Play(1);
    EXPECT_FALSE(crate.IsDropped());
    ASSERT_TRUE(world.PlayUntil([&] { return crate.IsDropped(); }));
    EXPECT_NEAR(world.Find("Load").Position().y, 0, 0.1f);
    crate.PlayClothAnimation();
    EXPECT_TRUE(crate.IsPlayingClothAnimation());
    // No time has passed since the cloth began to move, so it is Reset() that ends the animation,
    // not its running out.
    crate.Reset();
    EXPECT_FALSE(crate.IsPlayingClothAnimation());
}

}  // namespace
