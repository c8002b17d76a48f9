/*
 * Checks the advice given to a player whose items do not meet a mission's entry conditions: which
 * item to craft, upgrade, hurry or collect, and which to put on. A test gives items to an emptied
 * inventory, sets conditions with Select and reads the answers from one WargearAdvisor. Its
 * answers depend on shared game state, namely the selected mission, the screen mode, the forge's
 * pipelines and the campaign's progress, so the advisor is refreshed after changes. The levels are
 * chosen around the thresholds: level 24 gives 24 * 5 = 120 and just meets a condition of 120,
 * while 23 gives 115.
 */
#include "game/items/crafting/WargearAdvisor.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <climits>

#include "game/foundation/data/XmlUtil.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/SessionLines.h"
#include "tests/support/SmallCampaign.h"
#include "tests/support/TestGame.h"

namespace {

// Its items are Superior: a gear score of five for each level, and three upgrades.
struct WargearAdvisorTest : TestGame {
    using enum ItemSubType;
    using Action = WargearAdvisorActionType;

    WargearAdvisorTest() {
        UseSmallCampaign(world);
        // The loop runs over a copy of the list, since RemoveItem changes the inventory's own list
        // during the walk.
        for (const ItemPtr& item : ItemList(Owned().GetAllItems())) Owned().RemoveItem(item);
    }
    static Inventory& Owned() { return Hub().GetInventory(); }
    static GameDataCrafting& Forge() { return Hub().GetCraftingData(); }
    // Returns the item it was given, so that a call can be passed straight on to EquipItem.
    static ItemPtr Give(ItemPtr item) { return Owned().AddItem(item), item; }

    // Takes attributes such as BattleCannon="120", a subtype and the gear score it needs. They
    // overwrite the conditions of RS01's first challenge in the loaded level data, so a later call
    // replaces those of an earlier one. The mission is selected before Activate, which has to find
    // it in place.
    void Select(std::string_view conditions) {
        pugi::xml_document document;
        document.load_string(fmt::format("<Conditions {}/>", conditions).c_str());
        const_cast<GameDataLevelEntryConditions&>(Level("RS01").GetChallenge(0)->GetEntryConditions()) =
            GameDataLevelEntryConditions(document.document_element());
        UIActions_Missions::SetCurrentMission(Hub().GetLevelIndexByID("RS01"));
        UIActions_Missions::SetSelectedChallengeIndex(0);
        advisor.Activate();
        advisor.Refresh(true);
    }
    std::vector<Action> Advice() {
        // Refreshing first makes the list reflect items, pipelines and progress that changed since
        // the last call.
        advisor.Refresh(true);
        std::vector<Action> types;
        for (int i = 0; i < advisor.GetNumActions(); ++i) types.push_back(advisor.GetAction(i).m_actionType);
        return types;
    }

    WargearAdvisor advisor;
};

}  // namespace

TEST_F(WargearAdvisorTest, AWeakItemIsARequirementAndAWrongOneOnlyBarsEntry) {
    const ItemPtr weak = Give(MakeItem(BattleCannon, 20));
    Give(MakeItem(Helm, 30));
    Select(R"(BattleCannon="120")");
    advisor.ChangeCurrentRequirement(ItemSlot::Weapon_Cannon, true);
    EXPECT_EQ(advisor.GetCurrentRequirementItem(), weak);
    EXPECT_EQ(advisor.GetTargetGearScore(BattleCannon), 120);
    EXPECT_FALSE(advisor.CanPlayerEnterMission());

    // Its gear score of 250 is ample, but it is the wrong kind of cannon. That leaves no
    // requirement to work on and no advice to give, yet entry stays barred.
    Owned().EquipItem(Give(MakeItem(ThermalCannon, 50)));
    EXPECT_THAT(Advice(), testing::ElementsAre());
    EXPECT_EQ(advisor.GetNumRequirementsRemaining(), 0);
    EXPECT_FALSE(advisor.CanPlayerEnterMission() || advisor.GetCurrentRequirementItem());
    EXPECT_FALSE(advisor.CanAutoEquip(true));
    advisor.ChangeCurrentRequirement(ItemSlot::Weapon_Cannon, false);
    EXPECT_EQ(advisor.GetTemplateSubType(), BattleCannon) << "for the forge";

    const ItemPtr enough = Give(MakeItem(BattleCannon, 24));
    EXPECT_TRUE(advisor.CanAutoEquip(false) && advisor.CanAutoEquipBetterItems());
    // False means that something was changed; true means that what is worn could stay.
    EXPECT_FALSE(advisor.AutoEquip());
    advisor.Refresh(false);
    EXPECT_TRUE(enough->IsEquipped() && advisor.CanPlayerEnterMission());
    Give(MakeItem(BattleCannon, 24));
    EXPECT_TRUE(advisor.AutoEquip()) << "an equal one is no reason to change";
}

TEST_F(WargearAdvisorTest, AdviceGoesFromCraftingToUpgradingToHurryingToCollecting) {
    Give(MakeItem(BattleCannon, 20));
    Select(R"(BattleCannon="120" ThermalCannon="80")");
    advisor.ChangeCurrentRequirement(0, true);
    ASSERT_THAT(Advice(), testing::ElementsAre(Action::CraftNewItem));
    EXPECT_EQ(advisor.GetAction(0).m_targetSubType, ThermalCannon);
    EXPECT_EQ(advisor.GetAction(0).m_targetGearScore, 80);
    EXPECT_EQ(advisor.GetCostOfUpgradingItemToMeetRequirements(), 0);

    Reach("HB02");
    EXPECT_THAT(Advice(), testing::ElementsAre(Action::CraftNewItem));
    // INT_MAX says that no owned item can be upgraded far enough. An upgrade adds one level, so
    // the level 20 cannon ends at 23 * 5 = 115, short of 120.
    EXPECT_EQ(advisor.GetCostOfUpgradingItemToMeetRequirements(), INT_MAX);

    Give(MakeItem(BattleCannon, 22));
    // Both cannons need two upgrades, from 110 to 120 and from 70 to 80, so the cost decides
    // between them.
    const ItemPtr cheapest = Give(MakeItem(ThermalCannon, 14));
    ASSERT_THAT(Advice(), testing::ElementsAre(Action::UpgradeItem, Action::CraftNewItem));
    EXPECT_EQ(advisor.GetAction(0).m_item, cheapest);
    EXPECT_EQ(advisor.GetNumUpgradesForItemToMeetRequirements(), 2);
    ItemSlot slot;
    EXPECT_TRUE(advisor.WillAnUpgradeHelpUnblockThisMission(slot) && slot == ItemSlot::Weapon_Cannon);

    Forge().StartPipeline(0, MakeItem(BattleCannon, 23), 1, 900);  // too weak
    ASSERT_THAT(Advice(), testing::ElementsAre(Action::UpgradeItem, Action::CraftNewItem));
    // An index of -1 shows that the advice points to no pipeline: the one running will yield 23 *
    // 5 = 115, which does not help.
    EXPECT_EQ(advisor.GetAction(1).m_pipelineOrMissionIndex, -1);

    Forge().StartPipeline(1, MakeItem(BattleCannon, 24), 90, 900);
    // Both new items will be good enough, 120 for one condition and 200 for the other, so waiting
    // replaces crafting and upgrading. Of the two, the pipeline started with 30 is preferred to
    // the one with 90.
    Forge().StartPipeline(2, MakeItem(ThermalCannon, 40), 30, 900);
    ASSERT_THAT(Advice(), testing::ElementsAre(Action::HurryPipeline));
    EXPECT_EQ(advisor.GetAction(0).m_pipelineOrMissionIndex, 2);

    for (int i = 0; i < 3; ++i) Forge().EndPipelineNow(i);
    ASSERT_THAT(Advice(), testing::ElementsAre(Action::CollectItem));
    EXPECT_EQ(advisor.GetAction(0).m_pipelineOrMissionIndex, 1) << "the item for the harder condition";
}

TEST_F(WargearAdvisorTest, CratesAreMarkedButNeverCountedOrWorn) {
    Reach("HB02");
    const ItemPtr worn = Give(MakeItem(BattleCannon, 23));
    // Strong enough to win for missions and for duels if it were counted, so each check below
    // would notice a crate being treated as an ordinary item.
    const ItemPtr crate = MakeItem(BattleCannon, {.m_iLevel = 50, .m_fMultiplayerOpponentDmgMultiplier = 1});
    Owned().AddGeneratedItemAsCrate(crate, ItemCrateType::Crafted);
    Select(R"(BattleCannon="120")");

    ItemSlot slot;
    EXPECT_TRUE(crate->GetSatisfiesMissionEntryConditions());
    // The level 23 cannon is one upgrade short of 120. The crate meets the condition by itself,
    // but it must not make the mission look open.
    EXPECT_TRUE(advisor.WillAnUpgradeHelpUnblockThisMission(slot));
    EXPECT_FALSE(advisor.CanAutoEquip(true) || advisor.CanAutoEquipBetterItems());
    EXPECT_TRUE(advisor.AutoEquip());
    EXPECT_EQ(advisor.GetBestEquippableItem_Multiplayer(ItemSlot::Weapon_Cannon), worn);
    EXPECT_FALSE(advisor.AreThereSufficientItemsForCrafting(false));
}

TEST_F(WargearAdvisorTest, OneItemIsJudgedByTheSelectedMissionAlsoAfterTheAdviceWasFollowed) {
    Select(R"(BattleCannon="120")");
    // The item is assessed after Deactivate and is never added to the inventory, so the verdict
    // has to come from the selected mission alone.
    advisor.Deactivate();
    const ItemPtr cannon = MakeItem(BattleCannon, 23);
    advisor.AssessItemForMissionEntry(*cannon);
    EXPECT_TRUE(cannon->CanBeUpgradedToSatisfyEntryConditions());
    cannon->Upgrade(1);
    advisor.AssessItemForMissionEntry(*cannon);
    EXPECT_TRUE(cannon->GetSatisfiesMissionEntryConditions());
}

TEST_F(WargearAdvisorTest, ForDuelsValourIsWorthTwentyGearScore) {
    UIActions::SetWargearScreenMode(WargearScreenMode::Multiplayer);
    Give(MakeItem(Helm, 20));
    // Comes to 15 * 5 + 20 = 95, less than the plain helm's 100. The level 16 helm below reaches
    // 80 + 20 = 100, which is enough to replace it.
    Give(MakeItem(Helm, {.m_iLevel = 15, .m_fMultiplayerOpponentDmgMultiplier = 1}));
    EXPECT_FALSE(advisor.CanAutoEquip(true));
    const ItemPtr valour = Give(MakeItem(Helm, {.m_iLevel = 16, .m_fMultiplayerOpponentDmgMultiplier = 1}));
    EXPECT_TRUE(advisor.CanAutoEquip(false));
    advisor.AutoEquip();
    EXPECT_TRUE(valour->IsEquipped());
}

TEST_F(WargearAdvisorTest, WhatIsWornStaysWhileNothingIsStronger) {
    Give(MakeItem(BattleCannon, 24));
    Give(MakeItem(ThermalCannon, 24));
    for (int i = 0; i < 2; ++i) Give(MakeItem(Helm, {.m_iLevel = 16, .m_fMultiplayerOpponentDmgMultiplier = 1}));
    // The cases are a mission without conditions, one that either cannon meets with exactly 120,
    // and one that neither can meet. None of them is a reason to change.
    for (const char* conditions : {"", R"(ThermalCannon="120" BattleCannon="120")", R"(BattleCannon="200")"}) {
        Select(conditions);
        EXPECT_FALSE(advisor.CanAutoEquipBetterItems()) << conditions;
        EXPECT_TRUE(advisor.AutoEquip()) << conditions;
    }
    UIActions::SetWargearScreenMode(WargearScreenMode::Multiplayer);
    EXPECT_TRUE(advisor.AutoEquip());
}

TEST_F(WargearAdvisorTest, WithoutAMissionNothingIsRequired) {
    Give(MakeItem(Helm, 1));
    Select(R"(Helm="50")");
    // A requirement is chosen first, so that the test shows Activate dropping it once no mission
    // is selected.
    advisor.ChangeCurrentRequirement(0, true);
    UIActions_Missions::SetCurrentMission(-1);
    advisor.Activate();
    EXPECT_THAT(Advice(), testing::ElementsAre());
    EXPECT_FALSE(advisor.GetCurrentRequirementItem() || advisor.CanAutoEquip(true) ||
                 advisor.CanAutoEquipBetterItems());
    // A mission that asks for nothing differs from having no mission: the answer now depends on
    // the argument, although the helm is the same.
    Select("");
    EXPECT_TRUE(advisor.CanAutoEquip(true) && !advisor.CanAutoEquip(false));
}

TEST_F(WargearAdvisorTest, AtTheForgeItPointsToMissionsOrToTheChapterThatImprovesTheForge) {
    PlayLines("set player past \n scene FrontEnd \n wait screen Home \n go to screen Crafting \n wait screen Crafting");
    // Sets the forge's gear level to 100. The first helm, at 19 * 5 = 95, is close to it.
    Tuning().FacilityGL = {100};
    Give(MakeItem(Helm, 19));
    for (const char* level : {"FD01", "RS01", "RS02", "RS03"}) Win(level, 1);
    // Advice about chapters is looked for at the end of the list, since other advice may stand
    // before it.
    EXPECT_EQ(Advice().back(), Action::GoToChapter);

    Win("RS04", 1);  // too few stars to open the next chapter
    ASSERT_EQ(Advice().back(), Action::ViewNextLockedChapter);
    EXPECT_EQ(advisor.GetAction(advisor.GetNumActions() - 1).m_pipelineOrMissionIndex, Hub().GetLevelIndexByID("HB01"));

    // Progress is unchanged, but the helm now worn is worth 85 instead of 95. That alone turns the
    // advice back from the locked chapter.
    Owned().EquipItem(Give(MakeItem(Helm, 17)));
    EXPECT_EQ(Advice().back(), Action::GoToChapter) << "this forge still has more to give";
}
