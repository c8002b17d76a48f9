#include <fmt/format.h>

#include "engine/core/Strings.h"
#include "engine/text/TextLabel.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/screens/mission/rewards/UIRewardView.h"
#include "tests/support/TestGame.h"

namespace {

struct RewardViews : TestGame {
    // The only reward of a set, of a level 5 player with a seed of 77.
    RewardPtr Reward(std::string_view element) {
        world.AddFile("data/RewardSystem.xml", fmt::format(R"(<RewardSystem>
            <RewardSet ID="Set">{}</RewardSet></RewardSystem>)",
                                                           element));
        Hub();
        return std::make_shared<RewardInstance>("Set", 0, 5, 77);
    }
    UIRewardView& View(std::string_view kind = "RewardView") {
        return *world.Load(fmt::format(R"(<template src="ui/rewards/{}" name="View"/>)", kind)).Get<UIRewardView>();
    }
    // The names of the kinds that are shown, and what is written there.
    static std::string Shown(const UIRewardView& view) {
        std::string shown;
        for (const SceneObject* kind : view.Object().Children())
            if (kind->IsActiveInHierarchy() && kind->FindChild("Text"))
                shown += kind->Name() + ": " + kind->FindChild("Text")->Get<TextLabel>()->ShownText();
        return shown;
    }
};

struct RewardKind {
    const char *element, *shown, *tooltip;
    const char* view = "RewardView";
};

struct EachReward : RewardViews, testing::WithParamInterface<RewardKind> {};

TEST_P(EachReward, IsShownAloneAndExplained) {
    const RewardPtr reward = Reward(GetParam().element);
    UIRewardView& view = View(GetParam().view);
    view.ShowMystery("Soon");
    view.ShowReward(reward.get());
    EXPECT_EQ(Shown(view), GetParam().shown);
    EXPECT_TRUE(view.GetToolTipString().starts_with(GetParam().tooltip)) << view.GetToolTipString();
    EXPECT_EQ(view.GetRewardColour(), reward->GetInstanceData()->GetKeyColor());
}

INSTANTIATE_TEST_SUITE_P(
    Kinds, EachReward,
    testing::Values(
        RewardKind{R"(<Currency Type="Soft" Count="1200"/>)", "Currency: Ore\n1,200", "Ore pays"},
        RewardKind{R"(<Currency Type="ValourMedal" Count="2"/>)", "Currency: 2", "", "RewardViewSimple"},
        RewardKind{R"(<Consumable Type="BoostLoot" Count="3"/>)", "Consumable: Blessing of Fortune\nx3", "Better loot"},
        RewardKind{R"(<Item Quality="2" PVPCrate="true"/>)", "Item: Wargear\n25",
                   "A crate of Superior wargear that is"},
        RewardKind{R"(<Item Quality="0"/>)", "Item: Wargear\n15", "A crate of wargear."},
        RewardKind{R"(<Customisation Type="Livery" ID="LP2"/>)", "Cosmetic: Ulvekbane\nLivery",
                   "Livery bonus:\n<#ffff00>+10%"},
        RewardKind{R"(<Customisation Type="Paint" ID="tidewatch_teal"/>)", "Cosmetic: Tidewatch Teal\nPaint", ""},
        RewardKind{R"(<VIPToken Count="4"/>)", "VIP: VIP\n4", "VIP"},
        RewardKind{R"(<CollectableToken Type="VezidIverod" Count="1"/>)", "Token: Mark of Vezid Iverod",
                   "Collect them all"}));

TEST_F(RewardViews, ANamedItemIsDescribedAsItWillBeAwarded) {
    const RewardPtr reward = Reward(R"(<Item Quality="3" NamedItem="harvest_moon" SubType="Rendblade"/>)");
    UIRewardView& view = View();
    view.ShowReward(reward.get());
    const size_t owned = Hub().GetInventory().GetAllItems().size();
    reward->Award(ItemCrateType::Bonus);
    ASSERT_EQ(Hub().GetInventory().GetAllItems().size(), owned + 1);
    const ItemPtr item = Hub().GetInventory().GetAllItems().back();
    item->UnsetAsCrate();
    EXPECT_EQ(view.GetToolTipString(), Strings::Trim(item->GetInfoPanelText()));

    view.ShowReward(reward.get(), 4711);
    EXPECT_NE(view.GetToolTipString(), Strings::Trim(item->GetInfoPanelText()));
}

TEST_F(RewardViews, AChestForDuelsHasFlamesBehindItThatGoWithIt) {
    const RewardPtr chest = Reward(R"(<Item Quality="2" PVPCrate="true"/>)");
    UIRewardView& view = View();
    view.ShowReward(chest.get());
    const SceneObject& flames = *view.Object().FindChild("Flames");
    EXPECT_TRUE(flames.IsActiveInHierarchy());
    EXPECT_LT(flames.SiblingIndex(), view.Object().FindChild("Item")->SiblingIndex());
    view.ShowMystery("Soon");
    EXPECT_FALSE(flames.IsActiveInHierarchy());
}

TEST_F(RewardViews, ARewardThatNoLongerExistsHidesTheViewUntilTheNext) {
    const RewardPtr reward = Reward(R"(<Currency Type="Hard" Count="5"/>)");
    UIRewardView& view = View();
    for (const RewardPtr& gone : {RewardPtr(), std::make_shared<RewardInstance>("Gone", 3, 1, 1)}) {
        view.ShowReward(gone.get());
        EXPECT_FALSE(view.Object().IsActive());
        view.ShowReward(reward.get());
        EXPECT_EQ(Shown(view), "Currency: Gold\n5");
    }
}

}  // namespace
