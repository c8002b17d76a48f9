/*
 * Checks what a supply crate yields, when free crates can be claimed and how the crate hangar
 * behaves on screen. The reward tests share a fixture that puts in small reward sets and a
 * template crate; they call the static functions of SupplyDrop and read the outcome from the
 * inventory, the pending rewards and the profile. The free-crate fixture adds two crates on sale
 * and a timer manager living in a scene, so settings, elapsed time and world steps must come
 * before a claim. The hangar tests load a scene template and advance it step by step.
 */
#include "game/gamedata/rewards/SupplyDrop.h"

#include <set>

#include "engine/render/Light.h"
#include "engine/scene/SceneObject.h"
#include "game/gamedata/rewards/FreeSupplyDropManager.h"
#include "game/gamedata/rewards/RewardDefItem.h"
#include "game/gamedata/rewards/SupplyDropsData.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/services/purchases/ZRIAPs.h"
#include "tests/game/gamedata/rewards/RewardGame.h"
#include "tests/support/FakeNotifications.h"
#include "tests/support/Shop.h"

namespace {

struct SupplyDrops : RewardGame {
    SupplyDrops() {
        UseRewards(
            R"(<RewardSet ID="Sure"><Item Slot="Helm"/><Item Slot="Weapon_Melee" SubType="PowerFist"/></RewardSet>
                      <RewardSet ID="Random"><VIPToken Source="A"/><VIPToken Source="B"/><VIPToken Source="C"/>
                        <Customisation Source="D" Type="Subset" Subset="Looks"/></RewardSet>
                      <RewardSet ID="Looks"><Customisation Type="Emblem" ID="emblem_58"/></RewardSet>
                      <RewardSet ID="Collectable_OstrevanKnight_S"><CollectableToken Type="OstrevanKnight_S" Count="1"/></RewardSet>)");
        Hub();
        // The list belongs to the shared SupplyDropsData, so it is emptied here to leave on sale
        // just what a test adds with Offer().
        OnSale().clear();
        crate.GuaranteedItemsRewardSetID = "Sure";
        crate.RandomItemsRewardSetID = "Random";
        crate.ItemQuality = ItemQuality::Superior;
        crate.UnlockAt = "FD01";
        crate.NumberRewards = 1;
        crate.ID = 1;
    }

    // Casts away const to reach the very list that SupplyDrop's code sees. A copy would leave the
    // offers without effect.
    static std::vector<PremiumCrate>& OnSale() {
        return const_cast<SupplyDropsData&>(SupplyDropsData::Get()).PremiumCrates;
    }
    // Copies the template crate and replaces its ID, unlock point and quality; the reward sets and
    // NumberRewards come from the template as it stands at the call. Use the returned reference at
    // once, since the next Offer() may reallocate the list.
    PremiumCrate& Offer(int id, std::string unlockAt, ItemQuality quality = ItemQuality::Superior) {
        PremiumCrate& offered = OnSale().emplace_back(crate);
        offered.ID = id;
        offered.UnlockAt = std::move(unlockAt);
        offered.ItemQuality = quality;
        return offered;
    }

    PremiumCrate crate;
};

TEST_F(SupplyDrops, ACrateGivesItsItemAndOneRewardForEachTierOfAnyTemplateButTheLast) {
    // With NumberRewards at 1 the guaranteed item is all that the crate gives, so nothing is
    // pending after the first award.
    crate.RewardTemplates = {{{"A"}}, {{"B"}}, {{"C"}}};
    SupplyDrop::AwardRewards(crate, 0, false);
    EXPECT_EQ(Hub().GetInventory().GetCrates(ItemQuality::Superior).size(), 1u);
    EXPECT_EQ(Rewards().GetNumPendingRewards(), 0);

    crate.NumberRewards = 9;  // more than there are tiers
    // Each template has a single tier, so each of the 30 awards adds one pending reward although
    // nine are asked for. A, B and C are entries 0, 1 and 2 of "Random"; seeing just 0 and 1 shows
    // that the last template isn't used. If the two were equally likely, 30 awards would
    // practically never miss one.
    for (int i = 0; i < 30; ++i) SupplyDrop::AwardRewards(crate, 0, false);
    std::set<int> tiers;
    for (const RewardPtr& reward : Rewards().GetPendingRewards()) tiers.insert(reward->GetRewardIndex());
    EXPECT_EQ(Rewards().GetNumPendingRewards(), 30);
    EXPECT_EQ(tiers, (std::set{0, 1}));
}

TEST_F(SupplyDrops, AFreeCrateIsItsFreeVariantWhereThereIsOne) {
    // Nothing is on sale yet, so the free award falls back on the crate passed in, a Superior one.
    // Once a free offer with the same ID exists, the same call gives the Reinforced one instead,
    // which leaves one crate of each quality.
    SupplyDrop::AwardRewards(crate, 0, true);
    Offer(1, "FD01", ItemQuality::Reinforced).IsFree = true;
    SupplyDrop::AwardRewards(crate, 0, true);
    EXPECT_EQ(Hub().GetInventory().GetCrates(ItemQuality::Superior).size(), 1u);
    EXPECT_EQ(Hub().GetInventory().GetCrates(ItemQuality::Reinforced).size(), 1u);
    EXPECT_TRUE(SupplyDrop::IsSupplyDropAvailable());
    // The only offer is the free variant, and it is kept out of the list of available crates.
    EXPECT_TRUE(SupplyDrop::GetAvailableCrates().empty());
}

TEST_F(SupplyDrops, TheGuaranteedItemFavoursWhatIsWeakAndKeepsRareWeaponsForTheBestCrates) {
    crate.ID = 3;
    // The returned item is of no interest here. The call sets the weights of the set's entries as
    // it draws, and WeightOf() reads them afterwards, so it has to be repeated after each change
    // to the crate or the player.
    SupplyDrop::GetGuaranteedItem(crate);
    EXPECT_EQ(WeightOf("Sure", 1), 0) << "it is locked";
    const float weakHelm = WeightOf("Sure", 0);

    Reach("HB02");
    // A strong helm makes the helm slot less in need, so its weight must fall below half of what
    // it was without one.
    const auto helm = std::make_shared<InventoryItem>(ItemSlot::Helm, ItemQuality::Mythical, 60);
    helm->SetSubType(ItemSubType::Helm);
    Hub().GetInventory().AddItem(helm);
    SupplyDrop::GetGuaranteedItem(crate);
    EXPECT_EQ(WeightOf("Sure", 1), 1);
    EXPECT_LT(WeightOf("Sure", 0), weakHelm / 2);

    // Progress is the same as before and only the crate's ID has changed, so the weapon's return
    // to 0 comes from the crate.
    crate.ID = 2;
    SupplyDrop::GetGuaranteedItem(crate);
    EXPECT_EQ(WeightOf("Sure", 1), 0);
}

TEST_F(SupplyDrops, TokensComeAfterTheFirstCrateAndUntilTheCollectionIsFull) {
    crate.ItemQuality = ItemQuality::Mythical;
    SupplyDrop::AwardRewards(crate, 0, false);
    EXPECT_EQ(Rewards().GetNumPendingRewards(), 0);
    Profile().SetPurchasedFirstPremiumCrate();
    int tokens = 0;
    for (int i = 0; i < 15; ++i) {
        SupplyDrop::AwardRewards(crate, 0, false);
        tokens += Rewards().GetNumPendingRewards();
        // Opening the rewards adds the token to the collection and empties the pending list, so
        // the next count covers one crate alone. Of the 15 crates, 12 give a token and the last
        // three find the collection full.
        OpenAllPending();
    }
    EXPECT_EQ(tokens, 12);
}

TEST_F(SupplyDrops, TheCosmeticsHintLastsUntilAllAreUnlocked) {
    EXPECT_TRUE(SupplyDrop::IsCosmeticsRewardsAvailable(crate));
    // "Looks" holds a single emblem, and "Random" reaches it through its Subset entry, so opening
    // this one reward leaves no cosmetic to win.
    Make("Looks")->Open();
    EXPECT_FALSE(SupplyDrop::IsCosmeticsRewardsAvailable(crate));
}

TEST_F(SupplyDrops, PreferentialRatesPauseForAWeekAfterAPurchase) {
    Stock({PackForGold("a_gift", 0)});
    // The purchase is recorded first, yet the rates still apply, because the first premium crate
    // hasn't been bought. The week's pause shows only after that flag is set.
    ZRIAPs::GetInstance().PurchaseResult({.Result = EPurchaseResult::Succeeded, .ProductID = "a_gift"});
    EXPECT_TRUE(SupplyDrop::IsUsePreferentialRates());
    Profile().SetPurchasedFirstPremiumCrate();
    EXPECT_FALSE(SupplyDrop::IsUsePreferentialRates());
    Pass(TimeSpan::FromDays(7));
    EXPECT_TRUE(SupplyDrop::IsUsePreferentialRates());
    // Seven days forward and 400 back put the clock 393 days before the purchase. A purchase date
    // in the future must not hold the rates back.
    Pass(TimeSpan::FromDays(-400));
    EXPECT_TRUE(SupplyDrop::IsUsePreferentialRates()) << "the clock was a year ahead at the purchase";
}

TEST_F(SupplyDrops, TheNoteOfCratesToCollectIsReadInWholeNumbers) {
    // The note has the form "position,count". Text that lacks a number, isn't numeric or has a
    // negative count is dropped as a whole: "1,-4" reads as -1 and 0, not as position 1.
    const struct {
        const char* text;
        int position, count;
    } cases[] = {{"-1,0", -1, 0}, {"3,2", 3, 2},  {"12,34", 12, 34}, {"", -1, 0},
                 {"2", -1, 0},    {"x,y", -1, 0}, {"1,-4", -1, 0}};
    for (const auto& c : cases) {
        Profile().SetSupplyDropCratesToCollect(c.text);
        EXPECT_EQ(SupplyDrop::GetPurchasedPremiumCrateID(), c.position) << c.text;
        EXPECT_EQ(SupplyDrop::GetCratesToCollect(), c.count) << c.text;
    }
    SupplyDrop::SetCratesToCollect(3, 2);
    // Taking 5 from 2 stops at 0 and keeps the position, hence "3,0".
    SupplyDrop::ReduceCratesToCollect(3, 5);
    EXPECT_EQ(Profile().GetSupplyDropCratesToCollect(), "3,0");
}

TEST_F(SupplyDrops, ABoughtPackStaysTheSameCrateWhenAnEarlierOneUnlocks) {
    Offer(1, "RS03");
    Offer(4, "FD01");
    // Position 0 means the first crate the player can get now. That is crate 4, because crate 1 is
    // locked until RS03.
    SupplyDrop::SetCratesToCollect(0, 3);
    SupplyDrop::ReduceCratesToCollect(0, 1);
    // Loading drops what wasn't saved, so the count of 2 below shows that the reduction from 3 was
    // written.
    Hub().LoadGame();
    Reach("RS03");
    // This is a position, not the crate's ID: crate 1 now stands at 0 and has pushed the purchased
    // crate 4 to 1.
    EXPECT_EQ(SupplyDrop::GetPurchasedPremiumCrateID(), 1);
    EXPECT_EQ(SupplyDrop::GetCratesToCollect(), 2);
}

struct FreeSupplyDrops : SupplyDrops {
    using enum SupplyDropType;

    FreeSupplyDrops() {
        Offer(1, "FD01", ItemQuality::Reinforced);
        Offer(2, "FD01", ItemQuality::Superior);
        world.Load(R"(<object name="Free"><FreeSupplyDropManager/></object>)");
    }

    static FreeSupplyDropManager& Free() { return *FreeSupplyDropManager::Instance(); }
    // Gives Uncommon a wait of 8 hours and Rare one of 4. The manager has no valid durations
    // before these arrive.
    static void SendSettings() {
        ServerSettingsInterface::Set("FreeSupplyDrops.UncommonTimeSpan", "08:00:00");
        ServerSettingsInterface::Set("FreeSupplyDrops.RareTimeSpan", "04:00:00");
    }
    // Both conditions for a wait are met before the world steps, since the manager picks them up
    // in its updates.
    void StartWaiting() {
        SendSettings();
        Profile().SetPurchasedFirstPremiumCrate();
        world.Step(2);
    }

    // As a member it exists before the constructor's body loads the manager, so notices scheduled
    // from then on land here.
    FakeNotifications device;
};

TEST_F(FreeSupplyDrops, TheWaitsBeginWithTheSettingsAndTheFirstCrate) {
    TimeSpan wait;
    world.Step(2);
    EXPECT_FALSE(Free().HasValidSupplyDropTimerDuration());
    // MaxValue stands for a wait that hasn't begun, as does the total of -1 below.
    EXPECT_EQ(Free().TimeRemainingUntilNextFreeClaimable(Rare), TimeSpan::MaxValue());
    SendSettings();
    world.Step();
    EXPECT_EQ(Free().GetTotalFreeSupplyDropsForCollection(), -1);
    EXPECT_EQ(Free().GetNextFreeSupplyDrop(wait), Undefined);

    StartWaiting();
    // Rare comes next because its 4 hours end before Uncommon's 8.
    EXPECT_EQ(Free().GetNextFreeSupplyDrop(wait), Rare);
    EXPECT_NEAR(wait.TotalHours(), 4, 0.01);
    EXPECT_EQ(Free().ClaimFreeSupplyDrop(Rare), -1);

    Pass(TimeSpan::FromDays(400));
    world.Step();
    // Free crates don't pile up: after 400 days there is one Rare and one Uncommon, so 2 in all.
    EXPECT_EQ(Free().GetTotalFreeSupplyDropsForCollection(), 2);
    EXPECT_EQ(Free().ClaimFreeSupplyDrop(Epic), -1) << "no such crate is on sale";
    EXPECT_EQ(Free().ClaimFreeSupplyDrop(Undefined), -1);
}

TEST_F(FreeSupplyDrops, AFirstWaitGoesOnWhenTheGameIsClosedRightAfter) {
    device.allowed = false;
    SendSettings();
    Profile().SetPurchasedFirstPremiumCrate();
    // This save is made before the wait starts. The later SaveGameIfRequired() writes only if
    // starting the wait has marked the game as changed; otherwise loading would bring back a
    // profile without a wait, and the 5 hours would not count.
    Hub().SaveGameNow();
    world.Step(2);
    Hub().SaveGameIfRequired();
    Pass(TimeSpan::FromHours(5));
    Hub().LoadGame();
    world.Step();
    EXPECT_EQ(Free().GetNumFreeSupplyDropsForCollection(Rare), 1);
}

TEST_F(FreeSupplyDrops, AClaimIsSavedOnlyWithItsCrate) {
    StartWaiting();
    Hub().SaveGameNow();
    Pass(TimeSpan::FromHours(5));
    EXPECT_EQ(Free().ClaimFreeSupplyDrop(Rare), 0);
    EXPECT_EQ(Free().ClaimFreeSupplyDrop(Rare), -1);
    // The claim alone wasn't saved, so loading makes the free crate claimable again and the player
    // loses nothing.
    Hub().LoadGame();  // as if the game had ended here

    EXPECT_EQ(Free().ClaimFreeSupplyDrop(Rare), 0);
    SupplyDrop::SetCratesToCollect(1, 1);
    SupplyDrop::AwardRewards(OnSale()[1], 0, true);
    // By the time this returns, the claim and the crate must both be saved: after loading, no Rare
    // crate is waiting and the inventory holds the Superior one.
    SupplyDrop::ReduceCratesToCollect(1, 1);
    Hub().LoadGame();
    EXPECT_EQ(Free().GetNumFreeSupplyDropsForCollection(Rare), 0);
    EXPECT_EQ(Hub().GetInventory().GetCrates(ItemQuality::Superior).size(), 1u);
}

TEST_F(FreeSupplyDrops, ANewWaitReplacesItsNotice) {
    StartWaiting();
    Pass(TimeSpan::FromHours(5));
    Free().ClaimFreeSupplyDrop(Rare);
    // One notice for each of the two waits. A third would mean that the old Rare notice had been
    // left in place.
    ASSERT_EQ(device.pending.size(), 2u);
    // The notice comes ten seconds after the 4-hour wait ends.
    EXPECT_EQ(device.pending.back().fireTime, DateTime::UtcNow() + TimeSpan(4, 0, 10));
}

TEST_F(FreeSupplyDrops, AfterAResetTheTimersAreTheNewGames) {
    StartWaiting();
    // Nine hours are enough for both waits, so a timer carried over the reset would show up as a
    // crate ready to collect.
    Pass(TimeSpan::FromHours(9));
    Hub().ResetToDefaults();
    StartWaiting();
    EXPECT_EQ(Free().GetTotalFreeSupplyDropsForCollection(), 0);
    EXPECT_NEAR(Free().TimeRemainingUntilNextFreeClaimable(Uncommon).TotalHours(), 8, 0.01);
}

struct SupplyHangar : TestGame {
    using enum SupplyDrop::ECrate;
    using State = SupplyDropCrate::EState;

    SupplyHangar() {
        // The hangar moves the plain object "Eye" as its camera, so the tests can read the
        // camera's path from that object's position.
        world.Load(
            R"(<object name="Eye"/><template src="rewards/SupplyHangar" name="Hangar"><SupplyDrop m_cameraFollow="/Eye"/></template>)");
        Hangar().OnEnter();
    }

    SupplyDrop& Hangar() const { return world.Get<SupplyDrop>("Hangar"); }
    SceneObject& Part(std::string_view path) const { return *Hangar().Object().FindChild(path); }
    // Returns false if the bay hasn't opened within the time limit, so callers can assert on the
    // result.
    bool Visit(SupplyDrop::ECrate crate) {
        Hangar().SelectCrate(crate);
        return world.PlayUntil([&] { return Hangar().GetCurrentCrateState() == State::Opened; }, 4);
    }
};

TEST_F(SupplyHangar, TheCameraGlidesFromBayToBayAndOnlyOneIsOpen) {
    ASSERT_TRUE(Visit(Green));
    // The route runs in both directions and takes the change between VIP and Red both ways, as
    // these two take turns at being shown.
    for (const SupplyDrop::ECrate crate : {Blue, Purple, VIP, Red, VIP, Purple, Blue, Green}) {
        SCOPED_TRACE(EnumName(crate));
        Hangar().SelectCrate(crate);
        for (int frame = 0; frame < 200; ++frame) {
            const float before = world.Find("Eye").Position().x;
            world.Step();
            // A move of a whole unit in one step would be a jump rather than a glide.
            ASSERT_LT(std::abs(world.Find("Eye").Position().x - before), 1);
        }
        const SceneObject& shown = Part(EnumName(crate));
        EXPECT_NEAR(world.Find("Eye").Position().x, shown.Position().x, 0.01f);
        EXPECT_EQ(Hangar().GetCurrentCrateState(), State::Opened);
        for (const SupplyDropCrate* bay : Hangar().Object().GetAllBelow<SupplyDropCrate>())
            EXPECT_EQ(bay->GetState(), &bay->Object() == &shown ? State::Opened : State::Closed);
        EXPECT_EQ(Part("Red").IsActive(), crate == Red);
        EXPECT_EQ(Part("VIP").IsActive(), crate != Red);
        EXPECT_EQ(Part("Lamps/Red").Get<Light>()->intensity, crate == Red ? 20 : 0);
    }
}

TEST_F(SupplyHangar, ABayThatIsNotOnSaleCanBePassedOver) {
    ASSERT_TRUE(Visit(Green));
    EXPECT_TRUE(Visit(Red));
    EXPECT_TRUE(Visit(Blue));
    EXPECT_TRUE(Visit(VIP));
    // No time passes between the two selections, so the swap to Red is called off just as it
    // starts.
    Hangar().SelectCrate(Red);
    EXPECT_TRUE(Visit(VIP)) << "turning back during the swap";
}

TEST_F(SupplyHangar, LeavingInTheMiddleOfTheSwapEndsIt) {
    ASSERT_TRUE(Visit(VIP));
    Hangar().SelectCrate(Red);
    world.Play(1);
    Hangar().OnExit();
    // Gives any leftover part of the swap time to act. VIP must still be the one shown, with Red's
    // lamp dark.
    world.Play(3);
    EXPECT_TRUE(Part("VIP").IsActive());
    EXPECT_EQ(Part("Lamps/Red").Get<Light>()->intensity, 0);
    EXPECT_EQ(Hangar().GetCurrentCrateState(), State::Closed);
}

TEST_F(SupplyHangar, TheOpeningScreenFollowsTheCamerasMoveAndTheNextCrateIsShut) {
    int asked = 0;
    const Subscription listening = Hangar().OnSalvageRefused().Listen([&] { ++asked; });  // there are no screens here
    ASSERT_TRUE(Visit(Red));
    Hangar().CollectCrate();
    // The request must wait for the camera: none after 1 second, exactly one after 3.
    world.Play(1);
    EXPECT_EQ(asked, 0);
    world.Play(2);
    EXPECT_EQ(asked, 1);

    // The angle between the lid's rotation and no rotation at all, so 0 is shut.
    const auto lidAngle = [&] { return Math::Angle(Part("Red/Crate/Lid").LocalRotation(), Quat()); };
    EXPECT_GT(lidAngle(), 90);
    Hangar().OnEnter();
    world.Step(5);
    ASSERT_TRUE(Visit(Red));
    // The bay counts as opened while the crate's lid is shut; the lid is raised by collecting, and
    // entering again has to put it back.
    EXPECT_LT(lidAngle(), 1);
}

}  // namespace
