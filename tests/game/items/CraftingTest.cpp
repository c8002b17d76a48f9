/*
 * Drives crafting from a list of parts to a finished crate, and checks the level, quality, price,
 * time and bias that come out. Quote picks the best recipe, lets it read the parts and then asks
 * it for parameters; CreateItem turns those parameters into an item, and a pipeline holds that
 * item until its time has passed. Tuning, the hub and the forge are shared state reached through
 * the fixture, so a case sets its tuning before it asks for a quote. Time moves only by explicit
 * steps or simulated restarts, which keeps the waits exact or within a small tolerance.
 */
#include <gmock/gmock.h>

#include "engine/core/SharedRandom.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/services/platform/ZRNotifications.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/TestGame.h"

namespace {

struct ForgeReminders final : ZRNotifications {
    ForgeReminders() { UseInstance(*this); }
    bool IsRegisteredForRemoteNotifications() const override { return true; }
    void CreateNotification(std::string_view, std::string_view, std::string_view body, std::string_view, DateTime,
                            const Info& info, std::string_view key) override {
        // A second reminder for the same pipeline replaces the first text, so pending has at most
        // one entry for each pipeline.
        if (key == "ForgingDone") pending[info.at("ForgingDone")] = body;
    }
    void CancelNotification(std::string_view key, std::string_view value) override {
        // Erasing a key that is not in the map does nothing, so a cancel without an earlier
        // reminder is harmless. The map is searched by std::string, hence the conversion from the
        // view.
        if (key == "ForgingDone") pending.erase(std::string(value));
    }

    std::map<std::string, std::string> pending;  // the text, by pipeline
};

struct CraftingTest : TestGame {
    using enum ItemQuality;

    static GameDataCrafting& Forge() { return Hub().GetCraftingData(); }
    static ItemPtr Part(int level, ItemQuality quality) { return MakeItem(ItemSubType::Legs, level, quality); }

    // Round numbers, so that the cases below can be worked out by hand.
    static void UsePlainTuning(int levelCap = 60) {
        // The result is dropped: the call is there for its effect on the state that the next lines
        // overwrite, so keep it ahead of them.
        Hub();
        Tuning().FacilityGL = {levelCap};
        CoreValues::CBV& base = Tuning().CrBase;
        // The entry at the number of parts is added to the level: two parts of level 10 give 10 +
        // 1 = 11, four give 10 + 3 = 13.
        base.Mods = {0, 0, 1, 2, 3, 4, 5};
        base.CostMods = {0, 0, 1, 2, 2, 2, 2};
        // QPs holds the points a part brings by quality and QTs the points each quality needs. Two
        // Common parts bring 1 + 1 = 2, half of the 4 for Reinforced, and that half becomes the
        // critical chance.
        base.QPs = {1, 4, 16, 64, 256, 512};
        base.QTs = {0, 4, 16, 64, 256};
        base.CPens = {{0.25f, 1}, {0.5f, 2}, {0.6f, 4}};
        base.CPenMult = base.QRampPen = 2;
        // The same value at every index takes the level out of the price, so only quality, number
        // of parts and shortfall change it.
        base.SCG.assign(72, 100);
        base.HCG.assign(72, 10);
        // The multipliers are blended between qualities: half way from 1 to 2 is 1.5, so 100
        // becomes 150. Four Common parts reach exactly 2, giving 200 seconds, and the price is
        // doubled again by CostMods[4] to 400.
        base.QCMs = base.QTMs = {{1, 1}, {2, 2}, {3, 3}, {4, 4}, {5, 5}, {9, 9}};
        base.TM.S = base.HCF = base.SB = 1;
        base.HT = base.HCI = 60;
    }
    // ParseIngredients has to run before CalculateParams, which yields nothing for a recipe that
    // has read no parts. Both value() calls throw on an empty result, so a failed quote ends the
    // test instead of passing quietly.
    static CraftingRecipe::Parameters Quote(const ItemList& items, float requiredGearScore = 0) {
        CraftingRecipe recipe = CraftingRecipe::FindBest(items).value();
        recipe.ParseIngredients(items);
        return recipe.CalculateParams(ItemSubType::Scorva, requiredGearScore).value();
    }
};

}  // namespace

TEST_F(CraftingTest, IngredientsDecideLevelQualityPriceAndTime) {
    const ItemPtr common = Part(10, Common), artifact = Part(10, Artifact);
    // The required value is a gear score, level * (3 + quality). Two Common parts of level 10 give
    // 11 * 3 = 33, so a target of 66 is half missed: the level rises to 22, since 22 * 3 = 66, and
    // the critical chance halves to 0.25. A target of 616 is beyond even a Mythical item of level
    // 60, which has 60 * 8 = 480, so the result stops there.
    const struct {
        const char* what;
        ItemList items;
        float required;
        int levelCap;
        int level;
        ItemQuality quality;
        float critical;
        int soft, seconds, band;
        bool capped;
    } cases[] = {
        {"half way to the next quality", {common, common}, 0, 60, 11, Common, 0.5f, 150, 150, 0, false},
        {"exactly at a threshold", {common, common, common, common}, 0, 60, 13, Reinforced, 0, 400, 200, 0, false},
        {"a low item counts for less",
         {Part(20, Common), Part(5, Reinforced)},
         0,
         60,
         20,
         Common,
         0.5f,
         150,
         150,
         0,
         false},
        {"never Mythical by itself", {artifact, artifact}, 77, 60, 11, Artifact, 0, 500, 500, 0, false},
        {"the top level", {Part(67, Common), Part(67, Common)}, 0, 60, 60, Common, 0.5f, 150, 150, 0, false},
        {"a poor forge", {common, common}, 0, 8, 8, Common, 0.5f, 150, 150, 0, true},
        {"half short of the target", {common, common}, 66, 60, 22, Common, 0.25f, 375, 125, 1, false},
        {"short, in a poor forge", {common, common}, 66, 15, 15, Common, 0.25f, 375, 125, 1, true},
        {"beyond any item", {artifact, artifact}, 616, 60, 60, Mythical, 0, 14500, 500, 2, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // The tuning is set again for each case because the level cap of the forge is part of it.
        // With a cap of 8 the computed level 11 becomes 8 and the capped flag is set, while the
        // price stays at 150.
        UsePlainTuning(c.levelCap);
        const auto params = Quote(c.items, c.required);
        EXPECT_EQ(std::tie(params.m_level, params.m_quality, params.m_costRampBand, params.m_wasCappedByForgeTier),
                  std::tie(c.level, c.quality, c.band, c.capped));
        EXPECT_FLOAT_EQ(params.m_chanceOfCriticalCraft, c.critical);
        EXPECT_EQ(params.m_softCost, c.soft);
        // HCG is a tenth of SCG in the plain tuning, so the hard price follows the soft one.
        EXPECT_EQ(params.m_hardCost, c.soft / 10);
        EXPECT_EQ(params.m_timeInSeconds, c.seconds);
    }
    // No parts were parsed, so there is nothing to calculate from and the result is empty.
    EXPECT_FALSE(CraftingRecipe().CalculateParams(ItemSubType::Scorva, 0));
}

TEST_F(CraftingTest, TwoPiecesOfAQualityGiveAtLeastThatQuality) {
    // The tuning is left as loaded here, so this guards the real tables and not the round numbers
    // of UsePlainTuning.
    Hub();
    for (const ItemQuality quality : EnumValues<ItemQuality>())
        EXPECT_GE(Quote({Part(12, quality), Part(12, quality)}).m_quality, quality) << EnumName(quality);
    // Six parts bring more points than two, yet the quality still stops at Artifact.
    EXPECT_EQ(Quote(ItemList(6, Part(12, Artifact))).m_quality, Artifact);
}

TEST_F(CraftingTest, TheStatThatStandsOutSteersTheItem) {
    UsePlainTuning();
    const ItemPtr strong = MakeItem(ItemSubType::Legs, {.m_fStrength = 5});
    const ItemPtr tough = MakeItem(ItemSubType::Legs, {.m_fToughness = 50});
    // One part each way gives no bias although 50 is ten times 5, so the size of a stat alone does
    // not decide it.
    EXPECT_EQ(Quote({strong, tough}).m_bias, 0);
    // The null entry stands for an empty slot and has to be skipped; two tough parts against one
    // strong part then give the bias.
    EXPECT_EQ(Quote({strong, nullptr, tough, tough}).m_bias, 't');
    EXPECT_GT(CraftingRecipe::CreateItem(Quote({strong, tough, tough}))->GetStats()->m_fToughness, 0);
    // One of the two parts has a multiplayer stat, so the chance is 1 / 2.
    EXPECT_EQ(Quote({strong, MakeItem(ItemSubType::Legs, {.m_fMultiplayerFuryBuildupResistance = 1})}).m_pvpItemChance,
              0.5f);
}

TEST_F(CraftingTest, TheRecipeThatMatchesMostIsUsed) {
    Hub();
    // The reference stays bound to the tuning, so filling in recipes[1] and recipes[2] changes
    // what FindBest searches. recipes[0] asks for nothing and serves as the fallback.
    std::vector<CraftingRecipe>& recipes = Tuning().CrRe = std::vector<CraftingRecipe>(3);
    recipes[1].Qualities = {{Common, 2}};
    recipes[2].SubTypes = {{ItemSubType::Legs, 1}};
    recipes[2].NamedItems = {{"OLD", 1}};
    const ItemPtr old = Part(1, Common);
    // The recipe asks for "OLD" and the part has a longer name that contains it, so a partial
    // match has to be enough.
    old->SetName("THE_OLD_ONE");
    EXPECT_TRUE(CraftingRecipe::FindBest({Part(1, Common), Part(1, Superior)})->Qualities.empty());
    EXPECT_FALSE(CraftingRecipe::FindBest({Part(1, Common), Part(1, Common)})->Qualities.empty());
    // Both parts are Common, so recipes[1] fits too; recipes[2] has to win by its subtype and name
    // together.
    EXPECT_FALSE(CraftingRecipe::FindBest({Part(1, Common), old})->NamedItems.empty());
}

TEST_F(CraftingTest, ACriticalCraftIsNotedOnlyWhenItGivesAnItem) {
    CraftingRecipe::Parameters params{.m_quality = Artifact, .m_chanceOfCriticalCraft = 1, .m_slot = ItemSlot::Helm};
    // The chance is 1, yet Artifact stays Artifact: a critical craft does not lead to Mythical.
    EXPECT_EQ(CraftingRecipe::CreateItem(params)->GetQuality(), Artifact);
    params.m_quality = Masterwork;
    // The slot and the subtype do not go together, so no item results. The flag must then stay
    // unset, although the roll was certain to succeed.
    params.m_slot = ItemSlot::Weapon_Gun;
    params.m_subType = ItemSubType::Rendblade;
    EXPECT_FALSE(CraftingRecipe::CreateItem(params));
    EXPECT_FALSE(Forge().GetPipeline(0).IsQualityHigherThanExpected());

    params.m_subType = ItemSubType::Scorva;
    // Now the subtype fits the slot, so the critical craft lifts Masterwork by one step and
    // pipeline 0 records it.
    EXPECT_EQ(CraftingRecipe::CreateItem(params)->GetQuality(), Artifact);
    EXPECT_TRUE(Forge().GetPipeline(0).IsQualityHigherThanExpected());
}

TEST_F(CraftingTest, TheCriticalRollIsTheFirstSharedDraw) {
    Hub();
    for (uint64_t seed = 1; seed <= 20; ++seed) {
        // Seeding twice with the same value replays the sequence, so the draw read here is the one
        // CreateItem meets first. If CreateItem drew anything before its critical roll, the two
        // would disagree for some seeds.
        SharedRandom::Seed(seed);
        const bool critical = SharedRandom::Value() < 0.5f;
        SharedRandom::Seed(seed);
        const ItemPtr item = CraftingRecipe::CreateItem(
            {.m_quality = Masterwork, .m_chanceOfCriticalCraft = 0.5f, .m_slot = ItemSlot::Helm});
        EXPECT_EQ(item->GetQuality(), critical ? Artifact : Masterwork) << seed;
    }
}

TEST_F(CraftingTest, ACraftGoesOnWhileTheGameIsClosed) {
    const ItemList parts = {Part(4, Superior), Part(5, Reinforced)};
    Forge().SetSlotItem(0, 0, parts[0]);
    // Slot 1 is skipped on purpose, to show that the gap is still a gap after loading.
    Forge().SetSlotItem(0, 2, parts[1]);
    Forge().SetSlotItem(1, 0, parts[1]);  // never started
    const ItemPtr item = CraftingRecipe::CreateItem(Quote(parts));
    Forge().StartPipeline(0, item, 20, 600);
    EXPECT_FALSE(Hub().IsSaveRequested()) << "it was saved at once";

    SaveAndRestart(TimeSpan::FromSeconds(200));
    EXPECT_NEAR(Forge().GetPipelineTimeRemainingInSeconds(0), 400, 10);
    // The expected 0.8 agrees with 400 seconds left out of 600 - 100, and the tolerance of 0.02
    // with 10 seconds out of 500.
    EXPECT_NEAR(Forge().GetPipelineProgressFraction(0, 100), 0.8f, 0.02f);
    EXPECT_TRUE(Forge().IsSlotInProgress(0, 2) && !Forge().IsSlotInProgress(0, 1));
    EXPECT_EQ(Forge().GetSlotQuality(0, 2), Reinforced);
    EXPECT_EQ(Forge().GetTargetSubType(0), ItemSubType::Scorva);
    EXPECT_THAT(Forge().GetAllSlotItems(), testing::IsEmpty());
    EXPECT_GT(Forge().GetHurryCost(0), 0);
    EXPECT_FALSE(Forge().ConvertCraftedItemToCrate(0));
    // -1 means that no pipeline is free: the idle pipeline 1 is not offered either.
    EXPECT_EQ(Forge().GetFirstFreePipeline(), -1);

    SaveAndRestart(TimeSpan::FromHours(9));
    EXPECT_EQ(Forge().GetFirstCompletedPipeline(), 0);
    EXPECT_TRUE(Forge().ConvertCraftedItemsToCrates());
    // The first call emptied the pipeline, so a second one must not produce another crate.
    EXPECT_FALSE(Forge().ConvertCraftedItemsToCrates());

    SaveAndRestart();
    EXPECT_EQ(Forge().GetFirstFreePipeline(), 0);
    const ItemList crates = Hub().GetInventory().GetAllCrates();
    ASSERT_EQ(crates.size(), 1u);
    // The item was rolled before the craft began. Equal text shows that three saves and the crate
    // kept it, and that nothing was rolled anew at the end.
    EXPECT_EQ(Hub().GetInventory().CreateItemFromCrate(crates[0])->ToXmlText(), item->ToXmlText());
}

TEST_F(CraftingTest, AnotherGameOrADamagedItemLeavesThePipelineEmpty) {
    for (const char* itemText : {"", "<Item Slot=", "<Other/>"}) {
        Forge().StartPipeline(0, Part(1, Common), 1, 0);
        Forge().UpdatePipelines();
        // Without a finished craft in place, an empty pipeline after loading would prove nothing.
        ASSERT_TRUE(Forge().GetPipelineCompleted(0));
        Store().SetString("Crafting.Pipeline0.Item", itemText);
        Hub().OnLoadSuccess();
        EXPECT_EQ(Forge().GetFirstFreePipeline(), 0) << itemText;
    }
}

TEST_F(CraftingTest, HurryingChargesWholeIntervals) {
    UsePlainTuning();
    // With 100 as the price, 1000 seconds hold 16 whole intervals of 60 and the 150 left hold 2,
    // so 100 * 2 / 16 = 12.5 is charged as 12. With 50 seconds left no whole interval remains, but
    // the price stays at least 1. A craft of 60 seconds in all is free, one of 61 is not.
    const struct {
        int seconds, waited, cost;
    } cases[] = {{1000, 850, 12}, {1000, 950, 1}, {60, 0, 0}, {61, 30, 1}, {0, 0, 0}};
    for (const auto& c : cases) {
        Forge().StartPipeline(0, Part(1, Common), 100, c.seconds);
        Pass(TimeSpan::FromSeconds(c.waited));
        EXPECT_EQ(Forge().GetHurryCost(0), c.cost) << c.seconds << " " << c.waited;
    }
    EXPECT_EQ(Forge().GetHurryCostText(0), "Free");
    // The last case took zero seconds, so the fraction has to cope with an empty duration.
    EXPECT_EQ(Forge().GetPipelineProgressFraction(0, 0), 0);
}

TEST_F(CraftingTest, TheFrontEndAnnouncesACraftThatWasWaitedFor) {
    ForgeReminders reminders;
    Scenes::Load("FrontEnd", LoadMode::Single);
    // Both the front end and a current screen must exist before a craft starts, or the counts
    // below could be read too early.
    ASSERT_TRUE(
        world.PlayUntil([] { return FrontEnd::GetInstance() && ZRUIScreenManager::GetInstance().GetCurrentScreen(); }));
    const auto toasts = [] {
        return ZRUINotificationManager::GetQueuedNotificationCount() + ZRUINotificationManager::IsNotificationActive();
    };

    const ItemPtr item = Hub().GetInventory().GetEquippedItem(ItemSlot::Helm)->CreateCopy();
    Forge().StartPipeline(0, item, 5, 0);
    Forge().StartPipeline(1, item, 5, 600);
    world.Step();
    EXPECT_TRUE(Forge().GetPipelineCompleted(0) && Forge().GetPipelineIsInProgress(1));
    // Pipeline 0 took no time, so nobody waited: it gets neither a toast nor a reminder. Only
    // pipeline 1 has a reminder pending.
    EXPECT_EQ(toasts(), 0);
    EXPECT_THAT(reminders.pending, testing::ElementsAre(testing::Pair("1", testing::HasSubstr("Squire’s Helm"))));

    Pass(TimeSpan::FromSeconds(601));
    world.Step(3);
    EXPECT_TRUE(Forge().GetPipelineCompleted(1));
    EXPECT_EQ(toasts(), 1);
    // Finishing while the game runs withdraws the reminder, as the toast has taken its place.
    EXPECT_THAT(reminders.pending, testing::IsEmpty());
}

TEST_F(CraftingTest, ChaptersAndLoyaltyOpenSlots) {
    Forge().SetUpCraftingLevel();
    EXPECT_EQ(Forge().GetNumAvailableCraftingSlots(0), 4);
    Reach("HB01");
    Forge().SetUpCraftingLevel();
    EXPECT_EQ(Forge().GetNumAvailableCraftingSlots(0), 5);
    Profile().AddVIPTokens(1);
    Forge().SetSlotItem(0, 0, Part(1, Common));
    // The token would allow a sixth slot, but a part already lies in the pipeline and the count
    // holds at 5 until the pipeline is cleared.
    EXPECT_EQ(Forge().GetNumAvailableCraftingSlots(0), 5);
    EXPECT_EQ(Forge().GetNumFilledCraftingSlots(0), 1);
    Forge().ClearInactivePipelines();
    EXPECT_EQ(Forge().GetNumAvailableCraftingSlots(0), 6);
}
