/*
 * Follows a reward from its definition in XML to what the player ends up with. A set and a source
 * lead to a definition, perhaps through a subset, and an instance fixes amount and kind from a
 * level and a seed. Award then puts items into the inventory as crates and queues other rewards,
 * which pay out when they are opened. The four suites share one fixture under different names: the
 * first two mostly bring their own XML, and the last two run on the game's data.
 */
#include <climits>
#include <set>

#include "engine/assets/Assets.h"
#include "engine/canvas/Sprite.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/gamedata/rewards/RewardDefCustomisation.h"
#include "game/gamedata/rewards/RewardDefItem.h"
#include "game/gamedata/rewards/SupplyDropsData.h"
#include "tests/game/gamedata/rewards/RewardGame.h"
#include "tests/support/Shop.h"

namespace {

using RewardDraws = RewardGame;
using RewardKinds = RewardGame;
using PendingRewards = RewardGame;
using ShippedRewards = RewardGame;

// A point without a multiplier counts as 1, and between two points the multiplier runs in a
// straight line.
TEST_F(RewardDraws, AmountsFollowTheirTableAndAreHeldAtBothEnds) {
    UseRewards(
        R"(<RewardScalingTable ID="Three"><RewardScalingPoint Level="5"/><RewardScalingPoint Level="14" Multiplier="2"/>
                    <RewardScalingPoint Level="20" Multiplier="8"/></RewardScalingTable>
                  <RewardScalingTable ID="One"><RewardScalingPoint Level="5" Multiplier="1.3"/></RewardScalingTable>
                  <RewardScalingTable ID="None"/>)");
    // Level 8 is a third of the way from 5 to 14, so 100 becomes 133.3 and is rounded to 135;
    // level 17 is halfway from 2 to 8 and gives 500. Larger amounts are rounded more coarsely
    // (4980 to 5000) and small ones to whole numbers (9.1 to 9). Without a usable table the input
    // comes back untouched, so 133 stays 133.
    const struct {
        const char* table;
        int input, level, expected;
    } cases[] = {{"Three", 100, 8, 135}, {"Three", 100, 17, 500},  {"Three", 100, INT_MAX, 800},
                 {"Three", 100, 1, 100}, {"Three", 4980, 5, 5000}, {"One", 7, 1, 9},
                 {"One", 7, 50, 9},      {"None", 60, 3, 60},      {"Unknown", 133, 9, 133},
                 {"", 133, 9, 133}};
    for (const auto& c : cases)
        EXPECT_EQ(Rewards().ScaleRewardValue(c.input, c.table, c.level), c.expected) << c.table << " at " << c.level;
}

// The tokens have the indices 0, 1 and 2, as the XML comment and the unknown tag take none.
TEST_F(RewardDraws, ASourcePicksItsOwnAndTheIndexCountsTheWholeSet) {
    UseRewards(
        R"(<RewardSet ID="S"><VIPToken/><!-- no index --><Other/><VIPToken Source="Story" Weight="0"/><VIPToken Source="B"/></RewardSet>)");
    // The last argument counts among the rewards of that source, while the index that comes back
    // counts in the whole set. Story owns only the reward at index 1, so asking for its first
    // gives 1 and asking for its second gives nothing.
    EXPECT_EQ(Rewards().GetRewardInstance("S", "Story", 1, 0, 0)->GetRewardIndex(), 1);
    // An empty source takes in all rewards, whatever source they name.
    EXPECT_EQ(Rewards().GetRewardInstance("S", "", 1, 0, 2)->GetRewardIndex(), 2);
    EXPECT_EQ(Rewards().GetRewardInstance("S", "Story", 1, 0, 1), nullptr);
    EXPECT_EQ(Rewards().CreateRewardInstance("S", "Story", 1)->GetRewardIndex(), 1)
        << "a weight of 0 is drawn when it is alone";
    EXPECT_EQ(Rewards().CreateAllRewardInstances("S", 7).size(), 3u);
}

TEST_F(RewardDraws, WhatDoesNotExistGivesNothing) {
    UseRewards(
        R"(<RewardSet ID="S"><Item Source="Lost" Subset="Gone"/><Item Source="Bare" Subset="Empty"/></RewardSet><RewardSet ID="Empty"/>)");
    EXPECT_EQ(Rewards().GetRewardInstance("Gone", "", 1), nullptr);
    EXPECT_EQ(Rewards().GetRewardInstance("S", "Nobody", 1), nullptr);
    // The definition is there, but the subset it leads to is not.
    EXPECT_EQ(Rewards().GetRewardInstance("S", "Lost", 1), nullptr);
    EXPECT_EQ(Rewards().GetRewardInstance("S", "", 1, 0, -1), nullptr);
    EXPECT_EQ(Rewards().CreateRewardInstance("Gone", "", 1, true), nullptr);
    EXPECT_TRUE(Rewards().CreateAllRewardInstances("Gone", 0).empty());
    // Looked at before the next call, so that the single error counted below belongs to it: the
    // last argument decides whether a missing set is reported.
    EXPECT_TRUE(world.TakeErrors().empty());
    EXPECT_EQ(Rewards().CreateRewardInstance("Gone", "", 1, false), nullptr);
    EXPECT_EQ(world.TakeErrors().size(), 1u);

    // Here the subset exists but is empty. That gives an instance with index -1 rather than null,
    // and awarding it must do no harm.
    const RewardPtr bare = Rewards().GetRewardInstance("S", "Bare", 1);
    EXPECT_EQ(bare->GetRewardIndex(), -1);
    bare->Award(ItemCrateType::Bonus);
    EXPECT_EQ(Rewards().GetNumPendingRewards(), 0);
}

// Repeats the draws beside the system with a generator of the same seed, so the number and order
// of draws are part of what is checked.
TEST_F(RewardDraws, ASeedDrawsTheSetAndThenItsSubset) {
    UseRewards(R"(<RewardSet ID="Top"><VIPToken Weight="1"/><VIPToken Weight="3" Subset="Sub"/></RewardSet>
                  <RewardSet ID="Sub"><VIPToken/><VIPToken/></RewardSet>)");
    for (int seed = 1; seed < 40; ++seed) {
        ZRRandom rng(seed);
        // The weights add up to 4, and the first reward holds the part up to 1, so anything above
        // that leads to the subset.
        const bool subset = rng.Range(0.f, 4.f) > 1;
        const RewardPtr drawn = Rewards().GetRewardInstance("Top", "", 1, seed, true);
        EXPECT_EQ(drawn->GetRewardSetID(), subset ? "Sub" : "Top") << seed;
        // The second draw is made only if the first led to the subset, which has two rewards of
        // weight 1.
        EXPECT_EQ(drawn->GetRewardIndex(), subset && rng.Range(0.f, 2.f) > 1 ? 1 : 0) << seed;
    }
}

// Drawing a cosmetic is enough to use it up; nothing is awarded or opened here.
TEST_F(RewardDraws, EachCosmeticComesOnceAndThenTheWayToThemCloses) {
    UseRewards(R"(<RewardSet ID="Top"><Customisation Type="Subset" Subset="Looks"/></RewardSet>
                  <RewardSet ID="Looks"><Customisation Type="Emblem" ID="a"/><Customisation Type="Emblem" ID="b"/></RewardSet>)");
    const int first = Rewards().GetRewardInstance("Top", "", 1)->GetRewardIndex();
    EXPECT_EQ(WeightOf("Top", 0), 1);
    // Of the two indices 0 and 1 only the other one is left.
    EXPECT_EQ(Rewards().GetRewardInstance("Top", "", 1)->GetRewardIndex(), 1 - first);
    // With both looks gone, the entry that leads to them weighs nothing and can no longer win a
    // draw.
    EXPECT_EQ(WeightOf("Top", 0), 0);
}

TEST_F(RewardDraws, ACosmeticThatThePlayerOwnsIsNoPrize) {
    UseRewards(R"(<RewardSet ID="Top"><Customisation Type="Subset" Subset="Looks"/></RewardSet>
                  <RewardSet ID="Looks"><Customisation Type="Paint" ID="vesper_purple"/><Customisation Type="Paint" ID="beacon_yellow"/></RewardSet>)");
    // The unlock is named after the type and the ID of the reward, here paint and vesper_purple.
    Hub().GetUnlockDefs().GetUnlockDef("paint_vesper_purple").MarkAsUnlocked();
    // The paint at index 0 is owned, so the other must come, and after it the subset is used up as
    // well.
    EXPECT_EQ(Rewards().GetRewardInstance("Top", "", 1)->GetRewardIndex(), 1);
    EXPECT_EQ(WeightOf("Top", 0), 0);
}

// If the exhausted subset still counted with its weight of 999999, the token would win about once
// in a million draws. A result from Top itself therefore shows that it was left out.
TEST_F(RewardDraws, WhoOwnsAllTheLooksDrawsSomethingElse) {
    UseRewards(
        R"(<RewardSet ID="Top"><Customisation Type="Subset" Subset="Looks" Weight="999999"/><VIPToken/></RewardSet>
                  <RewardSet ID="Looks"><Customisation Type="Paint" ID="vesper_purple"/></RewardSet>)");
    Hub().GetUnlockDefs().GetUnlockDef("paint_vesper_purple").MarkAsUnlocked();
    EXPECT_EQ(Rewards().GetRewardInstance("Top", "", 1)->GetRewardSetID(), "Top");
}

// The pass is worked into the amount when the instance is made, so it shows in advance; the rank's
// share is added only on opening.
TEST_F(RewardKinds, ThePassGrowsMedalsAsShownAndRankGrowsAllCurrencyAsGiven) {
    UseRewards(
        R"(<RewardSet ID="S"><Currency Type="Soft" Min="101" Max="102"/><Currency Type="ValourMedal" Count="11"/></RewardSet>)");
    Hub();
    Tuning().MonthlyPassBonuses.VALMEDALMUL = 2.5f;
    Tuning().VIPBens.back().CuRe = 1.5f;
    EXPECT_EQ(AmountOf(Make("S", 1)), 11);

    HoldMonthlyPass();  // which is also the top rank
    EXPECT_EQ(AmountOf(Make("S", 0)), 101);
    // 11 x 2.5 is 27.5, and the fraction is dropped.
    EXPECT_EQ(AmountOf(Make("S", 1)), 27);
    const RewardPtr ore = Make("S", 0);
    ore->Open();
    // 101 x 1.5 is 151.5 and again loses its fraction. The sum is written back into the reward, so
    // that it shows what was paid.
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Soft), 151);
    EXPECT_EQ(AmountOf(ore), 151) << "the crate's row shows it";
}

TEST_F(RewardKinds, ARandomConsumableIsNeverExperienceAtTheLevelCap) {
    UseRewards(R"(<RewardSet ID="S"><Consumable Type="Random" Min="2" Max="5"/></RewardSet>)");
    // 99 seeds are plenty to meet each of the few kinds.
    const auto kindsSeen = [] {
        std::set<EConsumable> kinds;
        for (int seed = 1; seed < 100; ++seed)
            kinds.insert(Make("S", 0, 1, seed)->GetInstanceData<RewardInstanceDataConsumable>()->m_consumable);
        return kinds;
    };
    EXPECT_EQ(kindsSeen().size(), 5u);

    // Repeats the reward's own draws with the same seed. The amount must come before the kind
    // here, or both would differ from what the reward gives.
    ZRRandom rng(77);
    const int amount = rng.Range(2, 5);
    const GameDataConsumable& stock = *Hub().GetConsumables().Get(static_cast<EConsumable>(rng.Range(0, 5)));
    const int before = stock.GetCount();
    Make("S", 0, 1, 77)->Open();
    EXPECT_EQ(stock.GetCount(), before + amount) << "the amount is drawn first";

    // At the cap, experience would be of no use, so one of the five kinds drops out.
    Profile().SetCurrentLevel(GameDataLevelling::GetPlayerLevelCap());
    EXPECT_EQ(kindsSeen().size(), 4u);
    EXPECT_FALSE(kindsSeen().contains(EConsumable::BoostXP));
}

TEST_F(RewardKinds, AVIPTokenIsNoPrizeAtTheHighestLevelUnlessThereIsNoOther) {
    UseRewards(R"(<RewardSet ID="S"><Currency Type="Hard" Count="1"/><VIPToken Count="1"/></RewardSet>
                  <RewardSet ID="Token"><VIPToken Count="1"/></RewardSet>)");
    const auto tokensDrawn = [] {
        int tokens = 0;
        // The token has index 1 and the currency index 0, so the sum of the indices is the number
        // of tokens.
        for (int i = 0; i < 50; ++i) tokens += Rewards().CreateRewardInstance("S", "", 1)->GetRewardIndex();
        return tokens;
    };
    // Both weigh the same, so fifty draws without a token are all but impossible.
    EXPECT_GT(tokensDrawn(), 0);
    // Enough tokens for the last rank in the table, after which more would gain nothing.
    Profile().AddVIPTokens(Tuning().VIPBens.back().UnlockAt);
    EXPECT_EQ(tokensDrawn(), 0);
    // Left out of a draw only when something else can be drawn; alone in its set it still comes.
    EXPECT_TRUE(Rewards().CreateRewardInstance("Token", "", 1));
}

TEST_F(RewardKinds, ItemsGoIntoTheInventoryAsCrates) {
    UseRewards(
        R"(<RewardSet ID="S"><Item Slot="Legs" Quality="3" Level="12" PVPCrate="1"/><Item Template="gone" Quality="1"/></RewardSet>)");
    // The instance is made for level 30, but the level of 12 in the definition takes precedence.
    Make("S", 0, 30)->Award(ItemCrateType::QuestReward);
    const ItemPtr legs = Hub().GetInventory().GetCrates(ItemQuality::Masterwork).at(0);
    EXPECT_EQ(legs->GetSubType(), ItemSubType::Legs);
    EXPECT_EQ(legs->GetLevel(), 12);
    EXPECT_EQ(legs->GetCrateType(), ItemCrateType::QuestReward);
    EXPECT_TRUE(legs->GetIsPVPCrate());

    // An unknown template leaves the kind open, and with no level given the instance's 30 is used.
    const RewardPtr random = Make("S", 1, 30);
    random->Award(ItemCrateType::Bonus);
    const ItemPtr crate = Hub().GetInventory().GetCrates(ItemQuality::Reinforced).at(0);
    EXPECT_EQ(crate->GetLevel(), 30);
    EXPECT_NE(crate->GetSubType(), ItemSubType::None);
    // The kind is picked when the reward is awarded and written back, so the reward can show what
    // is in the crate.
    EXPECT_EQ(random->GetInstanceData<RewardInstanceDataItem>()->m_subType, crate->GetSubType());
    // Items go straight to the inventory and do not wait among the pending rewards.
    EXPECT_EQ(Rewards().GetNumPendingRewards(), 0);

    EXPECT_EQ(GameText::GetTooltipRewardString(*random), GameText::Get("STR_TOOLTIP_REWARD_GREEN_LOOT_CRATE"));
    // A reward whose set does not exist has no definition to describe, and must give an empty
    // text.
    EXPECT_EQ(GameText::GetTooltipRewardString(*Make("Gone")), "");
}

// The same seed must lead to the same item whether it is only previewed or really awarded, saved,
// loaded and unpacked.
TEST_F(RewardKinds, ANamedItemFollowsFromItsSeedAndStaysItselfInItsCrate) {
    UseRewards(R"(<RewardSet ID="S"><Item NamedItem="noon" Quality="4"/></RewardSet>)");
    const RewardPtr reward = Make("S", 0, 9, 1234);
    const auto& data = *reward->GetInstanceData<RewardInstanceDataItem>();
    EXPECT_EQ(data.m_nameStringID, "STRI_NAMED_NOON");
    ZRRandom rng(1234);
    // Made before the restart, with a fresh generator, so that it shares nothing with the awarded
    // item but data and seed.
    const ItemPtr preview = dynamic_cast<RewardDefItem&>(*reward->GetRewardDef()).GenerateItemFromRewardInst(data, rng);

    reward->Award(ItemCrateType::Bonus);
    // From here on the crate is the one read back from the save.
    SaveAndRestart();
    const ItemPtr item = Hub().GetInventory().CreateItemFromCrate(Hub().GetInventory().GetAllCrates().at(0));
    EXPECT_FALSE(item->IsCrate());
    EXPECT_EQ(item->GetSubType(), ItemSubType::ThermalCannon);
    // Level 9 comes from the instance and the quality from the definition, where 4 stands for
    // Artifact.
    EXPECT_EQ(item->CalcGearScore(), InventoryItem::CalcGearScore(9, ItemQuality::Artifact));
    EXPECT_EQ(item->GetInfoPanelText(), preview->GetInfoPanelText());
    EXPECT_EQ(item->GetItemStatsText(), preview->GetItemStatsText());
    EXPECT_TRUE(item->ContainsName("STRI_NAMED_NOON"));
}

// The XML contradicts itself on purpose: the template is a gun, while slot and subtype say legs.
TEST_F(RewardKinds, AWeaponTemplateDecidesSlotAndKindOverTheAttributes) {
    UseRewards(R"(<RewardSet ID="S"><Item Template="Scorva" Slot="Legs" SubType="Legs"/></RewardSet>)");
    const RewardPtr reward = Make("S");
    EXPECT_EQ(world.TakeErrors().size(), 1u);  // that nothing reads the slot
    EXPECT_EQ(reward->GetInstanceData<RewardInstanceDataItem>()->m_nameStringID, "STRI_WEAPONSUBTYPE_Scorva");
    reward->Award(ItemCrateType::Bonus);
    const ItemPtr item = Hub().GetInventory().CreateItemFromCrate(Hub().GetInventory().GetAllCrates().at(0));
    EXPECT_EQ(item->GetSlot(), ItemSlot::Weapon_Gun);
    EXPECT_EQ(item->GetSubType(), ItemSubType::Scorva);
}

TEST_F(RewardKinds, TokensAndCosmeticsArriveWhenOpened) {
    UseRewards(R"(<RewardSet ID="S"><VIPToken Count="2"/><CollectableToken Type="VezidIverod" Count="3"/>
                  <Customisation Type="Emblem" ID="emblem_58"/><Customisation Type="Emblem" ID="misspelt"/></RewardSet>)");
    for (int idx = 0; idx < 3; ++idx) Make("S", idx)->Award(ItemCrateType::Bonus);
    // Set up before the tokens are opened, so that there is a campaign to count them.
    const ZRCollectableCampaign* campaign = ZRCollectablesManager::Instance().CreateCampaign("MP", "VezidIverod", 9);
    // Awarding has only queued the rewards; nothing is unlocked until they are opened.
    EXPECT_FALSE(Hub().GetUnlockDefs().IsDefUnlocked("emblem_58"));
    OpenAllPending();
    EXPECT_EQ(Profile().GetVIPTokens(), 2);
    EXPECT_EQ(campaign->CurrentCollected, 3);
    EXPECT_TRUE(Hub().GetUnlockDefs().IsDefUnlocked("emblem_58"));

    const RewardPtr misspelt = Make("S", 3);
    // An ID without an unlock still makes a reward, only one without a name.
    EXPECT_EQ(misspelt->GetInstanceData<RewardInstanceDataCustomisation>()->m_nameStringID, "");
}

TEST_F(PendingRewards, ARewardIsQueuedOnceAndOpenedOnce) {
    const RewardPtr medals = Make("Free_Valor_Medals");
    // Not awarded yet and so not on the list, which means that opening it must pay nothing.
    Rewards().OpenPendingReward(medals);
    medals->Award(ItemCrateType::Bonus);
    medals->Award(ItemCrateType::Bonus);
    EXPECT_EQ(Rewards().GetNumPendingRewards(), 1);
    Rewards().OpenPendingReward(medals);
    Rewards().OpenPendingReward(medals);
    // Three calls to open and two to award come to a single payment.
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::ValourMedal), AmountOf(medals));
}

TEST_F(PendingRewards, TheyOutlastARestartWithTheirAmountAndCrate) {
    const RewardPtr owed = Make("OfferwallRewards");
    // An amount set by hand is not in the definition and cannot be drawn again, so it has to be
    // saved with the reward.
    owed->OverrideCurrencyValue(321);
    owed->Award(ItemCrateType::DailyReward);
    Make("N_Emblem58")->Award(ItemCrateType::Bonus);
    SaveAndRestart();
    Hub().LoadGame();  // a second load replaces the list
    // Two and not four, which shows that loading clears the list first.
    ASSERT_EQ(Rewards().GetNumPendingRewards(), 2);
    EXPECT_EQ(AmountOf(Rewards().GetPendingRewards()[0]), 321);
    EXPECT_EQ(Rewards().GetPendingRewards()[0]->GetCrateType(), ItemCrateType::DailyReward);

    OpenAllPending();
    SaveAndRestart();
    EXPECT_EQ(Rewards().GetNumPendingRewards(), 0);
    // The entries of the earlier save must go as well; a shorter list alone would leave them in
    // the store.
    EXPECT_FALSE(RewardInstance::IsSaved(Store(), "PendingRewards.0"));
}

// Uses a store of its own, with an entry 1 but no entry 0, a negative amount and a false count.
TEST_F(PendingRewards, ADamagedListGivesWhatCanBeRead) {
    ZRKeyValueStore store;
    Make("OfferwallRewards")->Save(store, "PendingRewards.1");
    store.SetInt("PendingRewards.1.currency", -50);
    // The huge count must neither be trusted for the length of the loop nor hide the one entry
    // that exists; a negative count means an empty list.
    for (const auto& [count, expected] : {std::pair{INT_MAX, 1}, {-3, 0}}) {
        store.SetInt("PendingRewards.Count", count);
        Rewards().Load(store);
        EXPECT_EQ(Rewards().GetNumPendingRewards(), expected);
        OpenAllPending();
    }
    // The reward with -50 was opened above, and the balance must not have fallen.
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Hard), GameDataPlayer::k_iStartingHardCurrency);
}

// The names are spelt out here as the game asks for them, so a set renamed in the data shows up as
// a failure.
TEST_F(ShippedRewards, EverySetAndSourceThatTheGameAsksForIsThere) {
    const std::pair<const char*, const char*> asked[] = {{"Mission_StarReward", "Story"},
                                                         {"Mission_StarReward", "Challenge"},
                                                         {"Mission_StarReward", "Patrol"},
                                                         {"Mission_StarReward", "Periodic"},
                                                         {"Mission_RepeatableReward", "Story"},
                                                         {"Mission_RepeatableReward", "Challenge"},
                                                         {"Mission_RepeatableReward", "Patrol"},
                                                         {"Patrol_Reward", "Patrol"},
                                                         {"PatrolsRandom", ""},
                                                         {"SupplyRunFixed", ""},
                                                         {"SupplyRunRandom", ""},
                                                         {"VideoAdvertRewards", "FreeSoftCurrency"},
                                                         {"LevelUpGold", "Default"},
                                                         {"GS_PremiumLivery45", ""},
                                                         {"N_Emblem58", ""},
                                                         {"OfferwallRewards", "FreeHardCurrency"},
                                                         {"Free_Valor_Medals", ""},
                                                         {"Quest_Progress", ""},
                                                         {"Quest_Daily", ""},
                                                         {"Quest_Weekly", ""},
                                                         {"Quest_VIP", ""},
                                                         {"PurpleCrateRandomItems", ""},
                                                         {"VIPCrateRandomItems", ""},
                                                         {"Monthly_Pass_Blessings", ""},
                                                         {"Collectable_OstrevanKnight_S", ""},
                                                         {"Collectable_VezidIverod", ""}};
    // Asks for the first match by its index instead of drawing one, so neither weights nor chance
    // play a part.
    for (const auto& [set, source] : asked)
        EXPECT_NE(Rewards().GetRewardInstance(set, source, 1, 0, 0), nullptr) << set << " " << source;
    EXPECT_EQ(Rewards().GetRewardSet("unset"), nullptr);

    // Starts at chapter 1 and so leaves out chapter 0.
    for (int chapter = 1; chapter < Hub().GetNumChapters(); ++chapter)
        for (const GameDataLevel* level : Hub().GetLevelsOf(Hub().GetChapter(chapter)))
            for (const auto& challenge : level->GetChallenges()) {
                EXPECT_GT(challenge->GetBonusItemDropChance(), 0) << level->GetID() << " " << challenge->GetID();
                EXPECT_GT(challenge->CalcTotalCurrencyRewardForStars(), 0) << level->GetID();
            }

    for (const PremiumCrate& crate : SupplyDropsData::Get().PremiumCrates) {
        EXPECT_NE(Hub().GetLevelByID(crate.UnlockAt), nullptr) << crate.ID;
        EXPECT_NE(Assets::Load<Sprite>(crate.ImageReference), nullptr) << crate.ID;
        EXPECT_NE(Rewards().GetRewardSet(crate.GuaranteedItemsRewardSetID), nullptr) << crate.ID;
        for (const PremiumCrateRewardTemplate& filling : crate.RewardTemplates) {
            // A crate of five rewards needs four tiers in each filling, which leaves one reward
            // over.
            EXPECT_EQ(std::ssize(filling.ItemTiers), crate.NumberRewards - 1) << crate.ID;
            // A tier serves as the source within the crate's random set, so each must have at
            // least one reward there.
            for (const std::string& tier : filling.ItemTiers)
                EXPECT_NE(Rewards().GetRewardInstance(crate.RandomItemsRewardSetID, tier, 1, 0, 0), nullptr)
                    << crate.ID << " " << tier;
        }
    }
}

// Attributes are read silently, so a misspelt one shows only in what the reward gives.
TEST_F(ShippedRewards, EachGivesSomething) {
    for (const auto& [id, set] : Rewards().GetAllRewardSets())
        for (int idx = 0; idx < set.GetNumRewardDefs(); ++idx) {
            // Names the set and the index in any failure below, since the same checks run for all
            // the data.
            SCOPED_TRACE(id + " " + std::to_string(idx));
            const RewardPtr reward = Make(id, idx);
            // The instance is made directly, without following the subset. It is enough that the
            // subset exists, as the outer loop comes to its rewards by itself.
            if (const std::string& subset = reward->GetRewardDef()->GetSubset(); !subset.empty()) {
                EXPECT_NE(Rewards().GetRewardSet(subset), nullptr);
            } else if (const auto* currency = reward->GetInstanceData<RewardInstanceDataCurrency>()) {
                // Count is the end of the list of currencies and not one of them, so finding it
                // here means that the type was not read.
                EXPECT_TRUE(currency->m_count > 0 && currency->m_curType != ECurrencyType::Count);
            } else if (const auto* consumable = reward->GetInstanceData<RewardInstanceDataConsumable>()) {
                EXPECT_TRUE(consumable->m_count > 0 && consumable->m_consumable < EConsumable::Count);
            } else if (const auto* item = reward->GetInstanceData<RewardInstanceDataItem>()) {
                EXPECT_EQ(item->m_itemTypeKnown, item->m_subType != ItemSubType::None);
                // Kept from before the award, which may fill in a kind that was left open.
                const ItemSubType promised = item->m_subType;
                reward->Award(ItemCrateType::Bonus);
                Inventory& inventory = Hub().GetInventory();
                // The crate just awarded is the first and only one, because each round unpacks its
                // own before the next begins.
                const ItemPtr given = inventory.CreateItemFromCrate(inventory.GetAllCrates().at(0));
                ASSERT_NE(given, nullptr);
                // A reward that promised no kind may give any; one that did must keep to it.
                EXPECT_TRUE(promised == ItemSubType::None || given->GetSubType() == promised);
                EXPECT_EQ(given->CalcGearScore(), item->m_gearScore);
            } else if (const auto* cosmetic = reward->GetInstanceData<RewardInstanceDataCustomisation>()) {
                // A cosmetic that a new player already has would be no prize. None is opened in
                // this loop, so an earlier round cannot have unlocked it.
                EXPECT_FALSE(Hub().GetUnlockDefs().GetUnlockDef(cosmetic->m_unlockID).IsUnlocked());
            }
        }
}

}  // namespace
