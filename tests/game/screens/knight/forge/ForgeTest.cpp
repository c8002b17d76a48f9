/*
 * Plays the forge from choosing a template to wearing the result, and checks above all that no
 * item or currency is lost or taken twice. The fixture fills the purse, and its helpers lay
 * ingredients in either directly or with keys, set a mission's requirements and confirm dialogs.
 * Many tests change the game while a dialog is open, since the forge must check again when the
 * answer comes. One test kills a copy of the whole process at chosen steps and compares what the
 * saved game then holds. Others cover the ways into and out of the screen, upgrades, the guided
 * first craft and texts in each language.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <random>
#include <set>

#include "engine/canvas/Image.h"
#include "game/foundation/data/XmlUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/items/Inventory.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/liveops/guidance/NewsData.h"
#include "game/liveops/quests/CountingQuests.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/screens/knight/forge/Crafting_LockedPipeline.h"
#include "game/screens/knight/forge/Crafting_UnlockedPipeline.h"
#include "game/screens/knight/forge/Crafting_UpgradesArea.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"
#include "game/screens/knight/wargear/InventoryItemListEntry.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "game/ui/screens/ZRUIScreenButton.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/Guide.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"
#include "tests/support/TextFit.h"

namespace forge_test {

constexpr auto Soft = ECurrencyType::Soft, Hard = ECurrencyType::Hard;
using enum ItemSubType;

struct Forge : TestGame {
    // The level decides how far the player has come. FirstLesson passes an earlier one to meet the
    // guided craft.
    explicit Forge(const char* level = "HB01") {
        PlayLines(fmt::format(
            "set player past {} \n scene FrontEnd \n wait screen Home \n earn Soft 5000 \n earn Hard 500", level));
    }
    static void Open() { PlayLines("go to screen Crafting \n wait screen Crafting"); }

    static Inventory& Items() { return Hub().GetInventory(); }
    static GameDataCrafting& Pipelines() { return Hub().GetCraftingData(); }
    static ItemPtr Give(ItemSubType subType, int level) {
        const ItemPtr item = MakeItem(subType, level);
        Items().AddItem(item);
        return item;
    }
    Crafting_UnlockedPipeline& Panel() { return world.Get<Crafting_UnlockedPipeline>("Works/Pipeline"); }
    // Chooses what to make, as a press of its button does, and lays ingredients in.
    ItemList Prepare(ItemSubType wanted, int ingredients = 3) {
        // Pipeline 0 is always used. The spare legs laid in get levels 6, 7, 8 and so on, and the
        // page is refreshed at the end because the slots are filled without a press.
        UIScreen_Crafting::GetInstance()->GoToPipeline(0, wanted);
        ItemList laidIn;
        for (int i = 0; i < ingredients; ++i) {
            laidIn.push_back(Give(Legs, 6 + i));
            Panel().PutItemInNextAvailableCraftingSlot(laidIn.back());
        }
        UIScreen_Crafting::GetInstance()->RefreshAll();
        return laidIn;
    }
    // As the arrow keys and Return do.
    void LayIn(const ItemPtr& item) {
        PlayLines("wait 0.5");
        // Selects the row that shows this very item, so that Return lays it in. An item that is
        // not listed leaves the selection as it was.
        for (const auto* row : world.Find("Side/Source").GetAllBelow<InventoryItemListEntry>())
            if (row->GetItem() == item) row->GetMainButton()->Select();
        PlayLines("key Return \n step 2");
    }
    // The selected mission does.
    static void AskForLegs() { AskFor("Legs='55'"); }
    static void AskFor(std::string_view gear) {
        pugi::xml_document conditions;
        conditions.load_string(fmt::format("<Conditions {}/>", gear).c_str());
        // Writes over the requirements of the mission in place, behind a const getter, and does so
        // before the mission is selected. The change stays for the rest of the test.
        const_cast<GameDataLevelEntryConditions&>(Level("RS01").GetChallenge(0)->GetEntryConditions()) =
            GameDataLevelEntryConditions(conditions.document_element());
        UIActions_Missions::SetCurrentMission(Hub().GetLevelIndexByID("RS01"));
        UIActions_Missions::SetSelectedChallengeIndex(0);
    }
    // Ore is first and gold second, which is the order in which the tests take the pair apart.
    static std::pair<int, int> Purse() { return {Profile().GetCurrency(Soft), Profile().GetCurrency(Hard)}; }
    static bool Owns(const ItemPtr& item) { return std::ranges::count(Items().GetAllItems(), item) > 0; }
    static void Confirm() { PlayLines("wait dialog \n wait 0.5 \n tap Confirm \n wait no dialog \n wait 0.3"); }
};

TEST_F(Forge, SpareItemsBecomeOneThatIsCollectedAndWorn) {
    for (int i = 0; i < 4; ++i) Give(Chest, 9 + i);
    Open();
    const int owned = Items().GetNumNonCrates();
    PlayLines(
        "tap \"Template (Helm)\" \n wait 0.4 \n expect text \"Add two items or more\" \n tap AutoFill \n wait 0.3");
    // Four spare chests of levels 9 to 12 were given. The one of level 12 is the best of its kind,
    // so three go into the crucibles.
    const int ingredients = Pipelines().GetNumFilledCraftingSlots(0);
    EXPECT_EQ(ingredients, 3) << "the best chest is kept";
    PlayLines("tap Preparing/Forge \n wait text Forging \n tap InProgress/Hurry");
    // Read while the question about hurrying is open. The ore was paid when the forging began, but
    // the gold may go only with the confirmation that follows.
    const auto [ore, gold] = Purse();
    Confirm();
    EXPECT_LT(ore, 5000);
    EXPECT_LT(Purse().second, gold);
    PlayLines(
        "wait reachable Completed/Equip \n tap Completed/Equip \n wait crates open \n tap Continue \n wait screen "
        "Crafting");
    // Three ingredients are gone and one new item has come, and it counts here because its crate
    // has been opened.
    EXPECT_EQ(Items().GetNumNonCrates(), owned - ingredients + 1);
    EXPECT_EQ(Items().GetEquippedItem(ItemSlot::Helm)->GetSubType(), Helm);
    EXPECT_GT(Items().GetEquippedItem(ItemSlot::Helm)->GetLevel(), 8);
    PlayLines("expect text \"What shall be forged?\"");
}

TEST_F(Forge, KeysLayTheChosenItemIntoACrucible) {
    for (int i = 0; i < 3; ++i) Give(Chest, 9 + i);
    const ItemPtr chosen = Give(Chest, 12);
    Open();
    UIScreen_Crafting::GetInstance()->GoToPipeline(0, Helm);
    LayIn(chosen);
    EXPECT_EQ(Panel().GetItemsInCraftingSlots(), ItemList{chosen});
}

TEST_F(Forge, WhatWasWornAndIsNotMeltedIsWornAgain) {
    // Laying in the worn chest of level 12 puts on the one of level 11, and laying that in as well
    // leaves level 10. Each way out must bring back the first of them and not the second.
    const ItemPtr best = Give(Chest, 12), second = Give(Chest, 11);
    Give(Chest, 10);
    const std::pair<const char*, std::string_view> waysOut[] = {
        {"taken out", "tap Slots/Slot0 \n wait 0.3 \n tap Slots/Slot1"},
        {"another template", "tap Preparing/Change"},
        {"back to the templates", "tap Crafting/Header/Back"},
        {"back to the hangar", "tap Crafting/Header/Back \n wait 0.3 \n tap Crafting/Header/Back \n wait screen Home"},
    };
    for (const auto& [what, lines] : waysOut) {
        Items().EquipItem(best);
        Open();
        UIScreen_Crafting::GetInstance()->GoToPipeline(0, Helm);
        for (const ItemPtr& worn : {best, second}) {
            LayIn(worn);
            PlayLines("wait dialog \n wait 0.5 \n tap ButtonA \n wait no dialog \n wait 0.3");
        }
        // Both better chests lie in the crucibles now, so the weakest of the three is worn.
        EXPECT_EQ(Items().GetEquippedItem(ItemSlot::Chest)->GetLevel(), 10);
        PlayLines(fmt::format("{} \n wait 0.3", lines));
        EXPECT_EQ(Items().GetEquippedItem(ItemSlot::Chest), best) << what;
    }
    Open();
    UIScreen_Crafting::GetInstance()->GoToPipeline(0, Helm);
    LayIn(best);
    PlayLines("wait dialog \n wait 0.5 \n tap ButtonA \n wait no dialog \n wait 0.3");
    EXPECT_LT(Items().GetEquippedItem(ItemSlot::Chest)->GetLevel(), 12);
    // The chest still lies in a crucible when the game is closed, so it must be put on again from
    // the saved game, without the screen being left.
    world.Restart();
    EXPECT_EQ(Items().GetEquippedItem(ItemSlot::Chest)->GetLevel(), 12) << "the game was closed";
}

TEST_F(Forge, ThePlayerIsAskedBeforeTheLastOfAKindOutsideTheCruciblesIsMelted) {
    const ItemPtr first = Give(PowerFist, 12), last = Give(PowerFist, 11);
    Open();
    UIScreen_Crafting::GetInstance()->GoToPipeline(0, Helm);
    // Two fists are owned. The first goes in with no question, but then the second is the last one
    // outside, and ButtonB answers that it shall stay there.
    LayIn(first);
    LayIn(last);
    PlayLines("wait dialog \n wait 0.5 \n tap ButtonB \n wait no dialog");
    EXPECT_EQ(Panel().GetItemsInCraftingSlots(), ItemList{first});
}

TEST_F(Forge, ThePageNamesTheQualityOfWhatMythicalItemsGive) {
    Open();
    UIScreen_Crafting::GetInstance()->GoToPipeline(0, Helm);
    for (int i = 0; i < 2; ++i) {
        const ItemPtr item = MakeItem(Helm, 12, ItemQuality::Mythical);
        Items().AddItem(item);
        Panel().PutItemInNextAvailableCraftingSlot(item);
    }
    UIScreen_Crafting::GetInstance()->RefreshAll();
    PlayLines("wait 0.3 \n expect text Mythical \n expect no text Artefact");
}

TEST_F(Forge, WhatCanNoLongerBeMadeCostsNothing) {
    Open();
    struct Case {
        const char* what;
        std::function<void(const ItemList& ingredients)> meanwhile;
        int ingredientsLeft;
    } const cases[] = {
        {"an ingredient was scrapped", [](const ItemList& items) { Items().RemoveItem(items[0]); }, 2},
        {"an ingredient was put on", [](const ItemList& items) { Items().EquipItem(items[0]); }, 2},
        {"the forge has no pattern for it",
         [this](const ItemList&) {
             // An empty pattern file and a new generator made from it leave nothing to forge. Both
             // stay in force for the rest of the test, so this case has to come last.
             world.AddFile("data/LootSystem/WeaponItemGenerator.xml", "<WeaponItemGenerator/>");
             Hub().SetItemGenerator(std::make_shared<ItemGenerator>());
         },
         3},
    };
    for (const Case& test : cases) {
        const ItemList ingredients = Prepare(Brennet);
        const auto purse = Purse();
        // The price has been shown and only the answer is awaited. Each case now changes the game
        // behind the dialog, so the confirmation must check everything again before it takes gold.
        PlayLines("wait 0.3 \n tap ForgeNow \n wait dialog");
        test.meanwhile(ingredients);
        Confirm();
        EXPECT_EQ(Purse(), purse) << test.what;
        EXPECT_TRUE(Pipelines().GetPipeline(0).IsIdle()) << test.what;
        EXPECT_EQ(Pipelines().GetNumFilledCraftingSlots(0), test.ingredientsLeft) << test.what;
        // The first ingredient is the one that may be gone or worn. The other two must still be
        // owned in all three cases.
        EXPECT_TRUE(Owns(ingredients[1]) && Owns(ingredients[2])) << test.what;
        // Empties the crucibles, so that the next round starts with its own three ingredients
        // only.
        Pipelines().ClearPipeline(0);
    }
    world.TakeErrors();
}

TEST_F(Forge, WhoPaysInOreAndThenHurriesPaysLessGoldThanAtOnce) {
    Open();
    // Returns the gold that one craft costs with the given buttons. Finished items are turned into
    // crates at the end, which frees pipeline 0 for the next call.
    const auto goldFor = [&](const char* buttons) {
        Prepare(Helm);
        const int gold = Purse().second;
        PlayLines(buttons);
        Confirm();
        PlayLines("wait reachable Completed/Collect");
        EXPECT_TRUE(Pipelines().ConvertCraftedItemsToCrates());
        return gold - Purse().second;
    };
    const int atOnce = goldFor("wait 0.3 \n tap Preparing/ForgeNow");
    const int hurried = goldFor("wait 0.3 \n tap Preparing/Forge \n wait 0.5 \n tap InProgress/Hurry");
    EXPECT_GT(hurried, 0);
    // If forging at once costs 100 gold, paying in ore and hurrying straight afterwards may cost
    // at most 60.
    EXPECT_LE(hurried, atOnce * 0.6);
}

TEST_F(Forge, WhoLacksTheOreIsAskedForTheGoldAndOnlyWithoutThatForMoney) {
    Open();
    Prepare(Helm);
    // Ore runs out while the gold is untouched, so the forge must offer to take gold in its place.
    Profile().SubtractCurrency(Purse().first, Soft);
    const int gold = Purse().second;
    PlayLines("wait 0.3 \n tap Preparing/Forge \n wait text \"too little ore\"");
    Confirm();
    PlayLines("wait reachable Completed/Collect");
    EXPECT_LT(Purse().second, gold);

    Pipelines().ConvertCraftedItemsToCrates();
    Prepare(Helm);
    // The ore is still at zero from above. With the gold gone as well, nothing in the purse can
    // pay, and the dialog about insufficient currency comes.
    Profile().SubtractCurrency(Purse().second, Hard);
    PlayLines("wait 0.3 \n tap Preparing/Forge \n wait dialog UIDialog_InsufficientCurrency");
}

TEST_F(Forge, ACraftThatEndsWhileThePlayerIsAskedToHurryItIsFree) {
    Open();
    Prepare(Helm, 4);
    PlayLines("wait 0.3 \n tap Preparing/Forge \n wait 0.5 \n tap InProgress/Hurry \n wait dialog");
    Profile().SubtractCurrency(Purse().second, Hard);  // nor is any gold offered for it
    const auto purse = Purse();
    // The craft finishes while the question is still open. The confirmation must then neither
    // charge for it nor ask for more gold, and the item simply waits to be collected.
    Pass(TimeSpan::FromHours(100));
    Confirm();
    EXPECT_EQ(Purse(), purse);
    EXPECT_TRUE(Pipelines().GetPipelineCompleted(0));
    PlayLines("wait reachable Completed/Collect");
}

TEST_F(Forge, IngredientsThatAreWornOrScrappedMeanwhileAreGivenUp) {
    Profile().SetPurchasedFirstPremiumCrate();  // or the gift keeps him at the supply drops
    Open();
    const ItemList ingredients = Prepare(Helm);
    PlayLines("wait 0.3 \n tap ToSupplyDrops \n wait screen SupplyDrops");
    // Two of the three ingredients are used elsewhere while another screen is open. On the return
    // both must leave the crucibles, the one that is worn as well as the one that is gone.
    Items().EquipItem(ingredients[0]);
    UIActions::ScrapItem(ingredients[1]);
    PlayLines("wait 1 \n tap Back \n wait screen Crafting");
    EXPECT_EQ(Pipelines().GetNumFilledCraftingSlots(0), 1);

    const auto purse = Purse();
    // One ingredient is too little for a craft. Both ways of beginning are called directly, past
    // the buttons, and neither may ask for anything or take a price.
    Panel().BeginCrafting(false);
    Panel().BeginCrafting(true);
    PlayLines("wait 0.3 \n expect no dialog");
    EXPECT_EQ(Purse(), purse);
    EXPECT_TRUE(Owns(ingredients[2]));
}

TEST_F(Forge, AFullArmouryIsTheReasonGivenForShutSupplyDrops) {
    Tuning().InventoryLimits.SuperHard = 1;
    Open();
    PlayLines("wait 0.5 \n tap ToSupplyDrops \n wait text \"armoury is full\" within 1");
}

TEST_F(Forge, EveryPurchaseAsksForASaveAndAnotherPipelineMayBeChosenBeforeItIsPaid) {
    Open();
    const auto saves = [](const char* what, const std::function<void()>& act) {
        // Saving first settles any request that is still waiting, so the flag checked afterwards
        // can only come from the act itself.
        Hub().SaveGameNow();
        act();
        EXPECT_TRUE(Hub().IsSaveRequested()) << what;
    };
    saves("a furnace", [&] {
        PlayLines("tap Pipeline1 \n wait 0.4 \n tap Unlock \n wait dialog");
        // The selection moves to pipeline 0 while the question about pipeline 1 is open. The
        // purchase must still open the one that was asked about.
        Pipelines().SetCurrentlySelectedPipeline(0);
        Confirm();
    });
    EXPECT_TRUE(Pipelines().IsPipelineUnlocked(1) && !Pipelines().IsPipelineUnlocked(2));

    saves("a furnace that comes with a VIP level", [&] {
        Pipelines().UnlockPipeline(2);
        // Stands for a furnace that has become free. The refresh of the page has to open it and
        // ask for a save, though nobody pressed a button.
        Tuning().PUCSlots[3].H = 0;
        UIScreen_Crafting::GetInstance()->RefreshAll();
    });
    EXPECT_TRUE(Pipelines().IsPipelineUnlocked(3));
    const auto purse = Purse();
    world.Get<Crafting_LockedPipeline>("LockedPipeline").UnlockPipeline(4);
    EXPECT_EQ(Purse(), purse) << "one for VIPs is not for sale";

    const ItemPtr item = Give(Legs, 10);
    saves("an upgrade", [&] {
        PlayLines("tap Bar/Upgrades \n wait 0.3");
        auto& upgrades = world.Get<Crafting_UpgradesArea>("Upgrades/Area");
        upgrades.SelectItem(item);
        upgrades.UpgradeItem();
    });
    EXPECT_EQ(item->GetNumUpgrades(), 1);
}

// Crafts, hurries and collects as fast as it can, saves where a player who does the same would, and tells of each step.
[[noreturn]] void ForgeForEver(Crafting_UnlockedPipeline& panel, int pipe) {
    // Runs in a child process that is killed without warning. It therefore calls the panel
    // directly and plays no script, so each craft is over within moments.
    UIScreen_Crafting& screen = *UIScreen_Crafting::GetInstance();
    GameData& hub = GameData::GetInstance();
    const auto tell = [pipe] {
        // The empty string still holds its closing zero, and that is the one byte sent. _exit ends
        // the child at once, without the exit handlers and buffered output it inherited from the
        // test.
        if (write(pipe, "", 1) < 0) _exit(1);
    };
    for (;;) {
        const ItemList legs = hub.GetInventory().GetItemListBySubType(Legs, false, false);
        // Each craft melts four, so a stock of 16 is used up after four crafts and the child ends
        // by itself.
        if (legs.size() < 4) _exit(0);
        screen.GoToPipeline(0, Helm);
        for (int i = 0; i < 4; ++i) panel.PutItemInNextAvailableCraftingSlot(legs[i]);
        screen.RefreshAll();
        tell();
        panel.BeginCrafting(false);
        tell();
        panel.SkipSelectedCrafting();
        // Answers the question that the line above has raised, as a tap on Confirm would. The save
        // after it comes before the next step is told.
        UIActions::PurchaseConfirmed();
        hub.SaveGameIfRequired();
        tell();
        panel.CollectItem(false);
        hub.SaveGameIfRequired();
    }
}

TEST_F(Forge, KilledAtAnyMomentEveryItemIsThereOnceAndPaidForOnce) {
    constexpr int kKills = 100, kMostSteps = 6;
    constexpr unsigned kLatestKill = 2500;  // microseconds after a step
    constexpr int kStock = 16, kIngredients = 4, kOre = 50000, kGold = 5000;
    // The fixed seed gives the same delays in each run. Where exactly the child is hit still
    // depends on the machine.
    std::mt19937 chance(1);
    Open();
    std::set<int> stages;
    int ore = 0, gold = 0;  // of one craft
    for (int i = 0; i < kKills; ++i) {
        // Goes over a copy, because removing an item changes the list that would otherwise be
        // walked.
        for (const ItemPtr& item : ItemList(Items().GetAllItems()))
            if (!item->IsEquipped()) Items().RemoveItem(item);
        for (int j = 0; j < kStock; ++j) Give(Legs, 12);
        Pipelines().ClearPipeline(0);
        // Adds the difference to the wanted sum, so each round starts with exactly 50000 ore and
        // 5000 gold, whatever the last one left.
        Profile().AddCurrency(kOre - Purse().first, Soft);
        Profile().AddCurrency(kGold - Purse().second, Hard);
        // The file must match the memory before the fork. A child killed before its first save
        // then leaves exactly this state behind.
        Hub().SaveGameNow();

        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t player = fork();
        ASSERT_GE(player, 0);
        // ForgeForEver does not return, so the child never runs into the lines below, which belong
        // to the parent.
        if (player == 0) close(ends[0]), ForgeForEver(Panel(), ends[1]);
        // The parent gives up its writing end, so that read returns 0 once the child has ended and
        // the loop below cannot wait for ever.
        close(ends[1]);
        char step;
        // Waits for 1 to 6 steps in turn: round 0 for one, round 5 for six, round 6 for one again.
        // A craft tells of three steps, so the kills reach into the second and third craft.
        for (int steps = 1 + i % kMostSteps; steps > 0 && read(ends[0], &step, 1) > 0; --steps) continue;
        usleep(chance() % kLatestKill);
        kill(player, SIGKILL);
        // The child must be gone before the game is loaded, or it could still be writing the file.
        waitpid(player, nullptr, 0);
        close(ends[0]);
        // The child worked on its own copy of the memory, and only the file is shared. Loading
        // shows the parent what a player would find after the crash.
        Hub().LoadGame();

        const int left = static_cast<int>(Items().GetItemListBySubType(Legs, false, false).size());
        const int collected = Items().GetNumCrates();
        const int finished = collected + Pipelines().GetPipelineCompleted(0);
        // A craft counts as begun while its item lies in the pipeline and after it has become a
        // crate. With one crate and one item in the making, begun is 2 and 16 - 2 * 4 = 8 legs
        // must be left.
        const int begun = collected + (Pipelines().GetPipelineItem(0) != nullptr);
        ASSERT_EQ(left, kStock - begun * kIngredients) << "after kill " << i;
        // The price is learned from the first round that shows a craft and holds for all later
        // ones. If two had begun and 600 ore were missing, one would cost 300, and from then on
        // any other sum fails.
        if (begun > 0 && ore == 0) ore = (kOre - Purse().first) / begun;
        if (finished > 0 && gold == 0) gold = (kGold - Purse().second) / finished;
        ASSERT_EQ(Purse(), std::pair(kOre - begun * ore, kGold - finished * gold)) << "after kill " << i;
        // Tells the moments apart: 1 for anything begun, 2 for a craft still running, 4 for an
        // item done but not collected. A first craft gives 3 while it runs, 5 when it is done and
        // 1 once it is collected.
        stages.insert((begun > 0) + (finished < begun) * 2 + (collected < finished) * 4);
    }
    EXPECT_TRUE(ore > 0 && gold > 0);
    EXPECT_GE(stages.size(), 3u) << "too few moments were met";
}

TEST_F(Forge, AutoFillSparesWhatIsWornAndTheBestOfEachKind) {
    for (const ItemPtr& item : ItemList(Items().GetAllItems()))
        if (!item->IsEquipped()) Items().RemoveItem(item);
    Open();
    UIScreen_Crafting::GetInstance()->GoToPipeline(0, Helm);
    struct Case {
        std::vector<std::pair<ItemSubType, int>> spares;
        std::vector<int> chosen;  // their levels, in order
        const char* says;
    } const cases[] = {
        {{}, {}, "too little spare wargear"},
        {{{ThermalCannon, 5}}, {}, "the last of its kind"},
        {{{Legs, 5}, {Legs, 7}}, {}, "too little spare wargear"},  // the worn ones are weaker than both
        {{{Legs, 5}, {Legs, 7}, {Chest, 9}, {Chest, 8}, {Chest, 6}}, {8, 6, 5}, ""},
    };
    // In the last case the legs of level 7 and the chest of level 9 are the best of their kinds
    // and stay out. What remains is laid in from the highest level down: 8, 6, 5.
    for (const Case& test : cases) {
        for (const auto& [subType, level] : test.spares) Give(subType, level);
        Panel().AutoFillSlots();
        std::vector<int> levels;
        for (const ItemPtr& item : Panel().GetItemsInCraftingSlots()) levels.push_back(item->GetLevel());
        EXPECT_EQ(levels, test.chosen);
        if (*test.says)
            PlayLines(
                fmt::format("wait text \"{}\" \n wait text \"Chief Engineer Corwen\" \n wait 0.5 \n tap 640 300 \n "
                            "wait no dialog",
                            test.says));
        // The items go first, and the crucibles then give up whatever is no longer owned. The next
        // case starts with neither spares nor ingredients.
        for (const ItemPtr& item : ItemList(Items().GetAllItems()))
            if (!item->IsEquipped()) Items().RemoveItem(item);
        Pipelines().GiveUpLostIngredients();
    }
}

TEST_F(Forge, AnItemThatKeepsThePlayerOutOfAMissionIsUpgradedAtOnceWornAndLeadsBack) {
    AskForLegs();
    const ItemPtr item = Give(Legs, 9);  // of 45, and 5 more with each upgrade

    UIScreen_Crafting::SetEntryMode(CraftingScreenMode::Upgrading, ItemSlot::Legs);
    Open();
    auto& upgrades = world.Get<Crafting_UpgradesArea>("Upgrades/Area");
    upgrades.SelectItem(item);
    PlayLines("wait 0.3 \n tap Offer/Upgrade \n wait reachable Done/OK \n expect text Continue");
    // The mission asks for 55 and the item has 45, so (55 - 45) / 5 = 2 upgrades are needed, and a
    // single press has to make both.
    EXPECT_EQ(item->GetNumUpgrades(), 2);
    PlayLines("tap Done/OK \n wait screen Home");
    EXPECT_TRUE(item->IsEquipped());
}

TEST_F(Forge, WhatWasWornIsWornAgainWhenAnUpgradeLeadsBack) {
    AskForLegs();
    const ItemPtr upgraded = Give(Legs, 9), chest = Give(Chest, 12), legs = Give(Legs, 10);
    Give(Chest, 11);
    for (const ItemPtr& worn : {chest, legs}) Items().EquipItem(worn);
    UIScreen_Crafting::SetEntryMode(CraftingScreenMode::Upgrading, ItemSlot::Legs);
    Open();
    UIScreen_Crafting::GetInstance()->GoToPipeline(0, Helm);
    // Both worn pieces are laid in and confirmed, so the forge has two of them to give back when
    // the screen is left.
    for (const ItemPtr& worn : {chest, legs}) {
        LayIn(worn);
        PlayLines("wait dialog \n wait 0.5 \n tap ButtonA \n wait no dialog \n wait 0.3");
    }
    EXPECT_FALSE(chest->IsEquipped() || legs->IsEquipped());
    UIScreen_Crafting::GetInstance()->GoToUpgrading(Legs, 0);
    world.Get<Crafting_UpgradesArea>("Upgrades/Area").SelectItem(upgraded);
    PlayLines("wait 0.3 \n tap Offer/Upgrade \n wait reachable Done/OK \n tap Done/OK \n wait screen Home");
    EXPECT_TRUE(chest->IsEquipped());
    // The chest returns to its slot, but for the legs the upgraded pair goes before the pair worn
    // earlier.
    EXPECT_TRUE(upgraded->IsEquipped());
}

TEST_F(Forge, FromAMissionThatAsksForMoreItOpensOnWhatFallsShort) {
    AskForLegs();
    Give(Chest, 8);
    Give(Chest, 9);
    UIActions::SetWargearScreenMode(WargearScreenMode::Deploy);
    PlayLines("go to screen Wargear \n wait screen Wargear \n wait 0.5");
    // A pipeline chosen on an earlier occasion must not decide where the screen opens. The mission
    // that falls short on legs does.
    FrontEnd::GetInstance()->GetWargearAdvisor().SetPreSelectedPipelineIndex(1);  // an item was hurried there before
    PlayLines("tap EnterMission \n wait dialog Insufficient \n wait 0.5 \n tap ButtonA \n wait screen Crafting");
    EXPECT_EQ(Pipelines().GetTargetSubType(Pipelines().GetCurrentlySelectedPipelineIndex()), Legs);
}

TEST_F(Forge, FromAMissionThatDoesNotTakeTheWornKindItOpensOnAnother) {
    Items().EquipItem(Give(PowerFist, 30));
    // No blade of the kind the mission asks for may be left, so the knight can only forge one.
    for (const ItemPtr& blade : Items().GetItemListBySubType(Rendblade, true, false)) Items().RemoveItem(blade);
    Give(Chest, 8);
    Give(Chest, 9);
    AskFor("Rendblade='6'");
    UIActions::SetWargearScreenMode(WargearScreenMode::Deploy);
    PlayLines("go to screen Wargear \n wait screen Wargear \n tap Grid/Melee \n wait 1");
    EXPECT_FALSE(world.Find("Inventory/Panel/Advisor").IsActive()) << "it would be empty";
    PlayLines("tap EnterMission \n wait dialog Insufficient \n wait 0.5 \n tap ButtonA \n wait screen Crafting");
    EXPECT_EQ(Pipelines().GetTargetSubType(Pipelines().GetCurrentlySelectedPipelineIndex()), Rendblade);
}

TEST_F(Forge, BackLeavesTheChosenKindFirstUnlessThePlayerCameForIt) {
    const ItemPtr item = Give(Chest, 8);
    Give(Chest, 9);
    for (const bool cameForIt : {false, true}) {
        // Having come for forging, the player gets home with a single Escape. Otherwise the first
        // Escape goes back to the templates and a second one is needed. The crucibles are empty in
        // both cases.
        if (cameForIt) UIScreen_Crafting::SetEntryMode(CraftingScreenMode::Crafting, ItemSlot::None);
        Open();
        PlayLines("tap \"Template (Helm)\" \n wait 0.3");
        Panel().PutItemInNextAvailableCraftingSlot(item);
        PlayLines("key Escape \n wait 1");
        if (!cameForIt) PlayLines("expect text \"What shall be forged?\" \n key Escape \n wait screen Home");
        PlayLines("expect screen Home");
        EXPECT_EQ(Pipelines().GetNumFilledCraftingSlots(0), 0);
    }
}

// Forged or upgraded pieces may be worn at once.
TEST_F(Forge, WhoeverLeavesItIsMetByOthersAsHeIsNow) {
    struct Server : FakeBackEnd {
        void TriggerKnightProfileSend() override { isSent = true; }
        bool isSent = false;
    } server;
    Open();
    // Opening the screen may already have sent the profile, so the flag is cleared and only the
    // way out can set it.
    server.isSent = false;
    PlayLines("key Escape \n wait screen Home");
    EXPECT_TRUE(server.isSent);
}

TEST_F(Forge, FromTheHangarItOpensToForgeWhateverTheLastVisitWasFor) {
    const WargearAdvisor& advisor = FrontEnd::GetInstance()->GetWargearAdvisor();
    // Leaves traces of a visit for upgrading, together with a mission that asks for 55. Coming
    // from the hangar afterwards must wipe out both.
    UIScreen_Crafting::SetEntryMode(CraftingScreenMode::Upgrading, ItemSlot::Legs);
    AskForLegs();
    Open();
    EXPECT_EQ(advisor.GetTargetGearScore(Legs), 55);
    PlayLines("go to screen Home \n wait screen Home \n tap ToCrafting \n wait screen Crafting");
    PlayLines("expect text \"What shall be forged?\"");
    EXPECT_FALSE(UIScreen_Crafting::GetInstance()->HasHotlinked());
    EXPECT_EQ(advisor.GetTargetGearScore(Legs), 0) << "the last mission would raise the price";

    // So do the news, and the warning of a full armoury.
    for (const bool fromNews : {true, false}) {
        PlayLines("go to screen Home \n wait screen Home");
        // The target has just been dropped, so it is set again in each round. Otherwise a 0 at the
        // end would prove nothing.
        AskForLegs();
        if (fromNews)
            NewsScene{.Action = NewsAction::GoToScreen, .ActionData = "Crafting"}.DoAction();
        else
            UIActions::GoToCraftingScreenFromWarningDialog();
        PlayLines("wait screen Crafting");
        EXPECT_EQ(advisor.GetTargetGearScore(Legs), 0) << fromNews;
    }

    // And the wargear page, unless a mission waits there, and a task.
    for (const bool deploys : {true, false}) {
        PlayLines("go to screen Home \n wait screen Home");
        AskForLegs();
        if (deploys) {
            UIActions::SetWargearScreenMode(WargearScreenMode::Deploy);
            PlayLines("go to screen Wargear");
        } else {
            PlayLines("tap ToWargear");
        }
        PlayLines("wait screen Wargear \n wait 0.5 \n tap DeploymentBar/ToCrafting \n wait screen Crafting");
        // Only the visit in deploy mode has a mission waiting, so only there does the target of 55
        // stay.
        EXPECT_EQ(advisor.GetTargetGearScore(Legs), deploys ? 55 : 0);
    }
    PlayLines("go to screen Home \n wait screen Home");
    AskForLegs();
    PlayLines("set quest progress_first_craft \n go to screen Quests \n wait screen Quests");
    PlayLines("tap GoTo \n wait screen Crafting");
    EXPECT_EQ(advisor.GetTargetGearScore(Legs), 0);
}

TEST_F(Forge, OffersAllWeaponsBeforeTheArmour) {
    Open();
    const int armour = world.Find("Template (Helm)").SiblingIndex();
    EXPECT_LT(world.Find("Template (Rovededu)").SiblingIndex(), armour);
    EXPECT_LT(world.Find("Template (LightningCannon)").SiblingIndex(), armour);
}

TEST_F(Forge, TheRaysBehindANewItemStayFaintWhenItsFurnaceIsChosenAgain) {
    Pipelines().StartPipeline(0, MakeItem(Helm, 20), /*hardCost*/ 10, /*secondsToCompletion*/ 0);
    Open();
    // The item is done from the start. The pause lets the rays settle, since the strength is
    // compared exactly after the furnace is chosen again.
    PlayLines("wait reachable Completed/Collect \n wait 1.5");
    const auto strength = [&] { return world.Get<Image>("Completed/Rays").GetColor().a; };
    const float faint = strength();
    EXPECT_LT(faint, 0.5f);
    PlayLines("tap Pipeline0 \n wait 0.3");
    EXPECT_EQ(strength(), faint);
}

TEST_F(Forge, AnotherSavedGameKnowsNothingOfWhatItWasOpenedFor) {
    UIScreen_Crafting::SetEntryMode(CraftingScreenMode::Crafting, ItemSlot::Legs);
    // Looking at a locked pipeline selects it without opening it. The save and load that follow
    // must not turn the selection into a purchase.
    Pipelines().SetCurrentlySelectedPipeline(3);
    Hub().SaveGameNow();
    Hub().LoadGame();
    EXPECT_FALSE(Pipelines().IsPipelineUnlocked(3)) << "it was only looked at";
    Open();
    EXPECT_FALSE(UIScreen_Crafting::GetInstance()->HasHotlinked());
}

TEST_F(Forge, AfterTheLastItemOfAQuestOthersCanStillBeChosen) {
    const auto quest = std::dynamic_pointer_cast<QuestTypeCrafting>(
        Hub().GetQuestSystem().GetQuestDef("progress_first_craft")->Instantiate(EQuestSlot::Progress));
    quest->HandleQuestEvent(EQuestEvent::CraftItem, MakeItem(Helm, 5).get(), {});
    // Makes sure that the quest has really been used up, because that is the case in which the
    // templates could stay shut.
    ASSERT_EQ(quest->GetRemainingItems(), 0);
    UIScreen_Crafting::SetDoingQuestCrafting(quest);
    Open();
    PlayLines("expect reachable \"Template (Helm)\"");
}

TEST_F(Forge, ThePoseFollowsFromTheTimeOfTheCraftAlone) {
    Open();
    Prepare(Helm, 4);
    // Reads the pose from the scene: how full the melt in the first crucible is drawn and how far
    // the left half of the mould has moved.
    const auto melt = [&] { return world.Get<Image>("Common/Slots/Slot0/Melt").FillAmount(); };
    const auto mould = [&] { return UIRect::Of(world.Find("Cast/Left")).AnchoredPosition().x; };
    world.Step();
    const float open = mould();
    EXPECT_EQ(melt(), 0);

    Panel().BeginCrafting(false);
    Pass(TimeSpan::FromSeconds(1.5));
    world.Step();
    // The melt rises from 0.9 to 2 seconds after the start. At 1.5 that makes 0.6 / 1.1, or about
    // 0.55, and by then the mould has moved its full 36 units.
    EXPECT_NEAR(melt(), (1.5 - 0.9) / (2 - 0.9), 0.03);
    EXPECT_NEAR(mould(), open + 36, 0.1);

    const float duration = Pipelines().GetPipelineDuration(0);
    Pass(TimeSpan::FromSeconds(duration / 2));
    // The page is left and entered again halfway through, so no animation that was running can
    // supply the pose. It has to be worked out from the time alone.
    PlayLines("go to screen Home \n wait screen Home \n go to screen Crafting \n wait screen Crafting");
    EXPECT_NEAR(melt(), 0.5, 0.03) << "it pours out for the rest of the time";
    EXPECT_NEAR(mould(), open + 36, 0.1);
    Pass(TimeSpan::FromSeconds(duration));
    world.Step(2);
    // The craft is over by now, and the mould must be exactly where it stood before the start.
    EXPECT_EQ(mould(), open);
}

TEST_F(Forge, WhatIsScrappedCanNoLongerBeUpgraded) {
    const ItemPtr item = Give(Legs, 10);
    Give(Legs, 9);
    UIScreen_Crafting::SetEntryMode(CraftingScreenMode::Upgrading, ItemSlot::None);
    Open();
    PlayLines("wait reachable Offer/Upgrade \n hold Main/Scrap 3");
    EXPECT_FALSE(Owns(item));
    // A second pair of legs is still owned, but it must not slip into the place of the scrapped
    // one. The player has to choose again.
    PlayLines("wait 0.3 \n expect no reachable Offer/Upgrade \n expect text \"Choose an item\"");
    EXPECT_GT(Purse().first, 5000);
}

TEST_F(Forge, AClosedCrucibleSaysWhoOpensIt) {
    Open();
    UIScreen_Crafting::GetInstance()->GoToPipeline(0, Helm);
    PlayLines("wait 0.3 \n tap Common/Slots/Slot5 \n wait dialog \n expect text Squire");
}

TEST_F(Forge, SaysWhenItsRankKeepsTheNewItemFromAHigherLevel) {
    Open();
    Prepare(Helm);
    PlayLines("wait 0.3 \n expect no text \"items up to level\"");
    // The ingredients have levels 6, 7 and 8. With the limit lowered to 8 the page has to say why
    // the new item gets no higher, and before that it must stay silent.
    Tuning().FacilityGL = {8, 8, 8};
    UIScreen_Crafting::GetInstance()->RefreshAll();
    PlayLines("wait 0.3 \n expect text \"items up to level 8\"");
}

TEST_F(Forge, EveryStageFitsInEveryLanguage) {
    PlayLines("size 1024 768");
    Open();
    // The stages build on each other: ingredients are laid in, the craft begins, it ends, then
    // come the next pipeline and an upgrade. They have to run in this order.
    const std::function<void()> stages[] = {
        [this] { Prepare(Brennet, 1); },
        [this] {
            Tuning().FacilityGL = {7, 7, 7};  // less than they would give
            Prepare(Brennet, 2);
        },
        [this] { Panel().BeginCrafting(false); },
        [] { Pipelines().EndPipelineNow(0), UIScreen_Crafting::GetInstance()->RefreshAll(); },
        [] { UIScreen_Crafting::GetInstance()->GoToPipeline(1, None); },
        [this] {
            const ItemPtr item = Give(Legs, 10);
            UIScreen_Crafting::GetInstance()->GoToUpgrading(Legs, 0);
            world.Get<Crafting_UpgradesArea>("Upgrades/Area").SelectItem(item);
        },
    };
    const SceneObject& page = UIScreen_Crafting::GetInstance()->Object();
    for (const auto& enter : stages) {
        // The last round left another language set, so each stage is entered in English and only
        // then shown in all of them.
        GameText::SetLanguage(ZRLanguage::en_GB);
        enter();
        for (const ZRLanguage language : GameText::s_supportedLanguages) {
            GameText::SetLanguage(language);
            GameText::RefreshAllTextInScene();
            UIScreen_Crafting::GetInstance()->RefreshAll();
            // Gives the new texts two frames to be laid out before they are measured.
            world.Step(2);
            ExpectTextsToFit(page);
        }
        ExpectInkOnAmber(page);
    }
    // The language is set for the whole program and not for this page, so it is put back for
    // whatever runs next.
    GameText::SetLanguage(ZRLanguage::en_GB);
}

struct FirstLesson : Forge {
    FirstLesson() : Forge("RS02") {}
};

TEST_F(FirstLesson, HoldsThePlayerOnlyWhileItCanBeFinished) {
    const Guide guide;
    for (const ItemPtr& item : ItemList(Items().GetAllItems()))
        if (!item->IsEquipped()) Items().RemoveItem(item);
    const auto backWorks = [&] {
        // The page is refreshed first, so the flag of the button reflects the items, mission and
        // ore of this moment.
        UIScreen_Crafting::GetInstance()->RefreshAll();
        return world.Get<ZRUIScreenButton>("Crafting/Header/Back").InteractableFlag();
    };
    const auto select = [](const char* mission) {
        UIActions_Missions::SetCurrentMission(Hub().GetLevelIndexByID(mission));
        UIActions_Missions::SetSelectedChallengeIndex(0);
    };
    select("RS03");
    Open();
    EXPECT_TRUE(backWorks()) << "nothing to melt down";
    Give(Legs, 3), Give(Legs, 4);
    // Two spare legs, a suitable mission and enough ore make the lesson possible, so Back is shut.
    // Each of the other checks takes one of the three away, and Back must work again.
    EXPECT_FALSE(backWorks());
    select("RS01");
    EXPECT_TRUE(backWorks()) << "nothing that can be chosen";
    select("RS03");
    Profile().SubtractCurrency(Profile().GetCurrency(Soft), Soft);
    EXPECT_TRUE(backWorks()) << "no ore";
}

TEST_F(FirstLesson, IsPaidForInOreAlone) {
    const Guide guide;
    Open();
    Prepare(Rendblade, 2);
    // Gold is still in the purse, but during the lesson it is not offered in place of the ore. The
    // dialog about insufficient currency comes directly.
    Profile().SubtractCurrency(Profile().GetCurrency(Soft), Soft);
    Panel().BeginCrafting(false);
    PlayLines("wait dialog UIDialog_InsufficientCurrency");
}

// The quartermaster's first task is to forge something.
TEST_F(FirstLesson, BeginsAlsoOnTheWayFromATask) {
    const Guide guide;
    PlayLines("set quest progress_first_craft \n go to screen Quests \n wait screen Quests");
    PlayLines("tap GoTo \n wait screen Crafting \n wait 0.5");
    // The way here leads through a quest and not the home screen, and the template that the lesson
    // asks for must be open all the same.
    EXPECT_TRUE(world.Get<ZRUIScreenButton>("Template (Rendblade)").InteractableFlag());
}

}  // namespace forge_test
