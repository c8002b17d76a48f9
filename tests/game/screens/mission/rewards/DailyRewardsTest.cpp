#include "game/screens/mission/rewards/UIDialog_DailyRewards.h"

#include <fmt/format.h>

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/ClassRegistry.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/liveops/dailyrewards/DailyRewards.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

using Mode = UIDialog_DailyRewards::DisplayModes;

// Takes the place of the game's own, since it is made first.
struct Depot final : DailyRewards {
    static void Describe(Fields<Depot>& f) { f.Base<DailyRewards>(); }
    void UserPressed_Claim(float) override { heard += "claim "; }
    void UserPressed_NotNow() override { heard += "not now "; }
    void UserPressed_Never() override { heard += "never "; }
    std::string heard;
};

struct DailyRewardsDialog : TestGame {
    DailyRewardsDialog() {
        ClassRegistry::Add<Depot>("Depot");
        world.Load(R"(<object name="Depot"><Depot/></object>)");
        world.Find("Depot").KeepAcrossScenes();
        PlayLines("set player past \n scene FrontEnd \n wait screen Home \n tap ToSettings \n wait screen Settings");
    }
    static UIDialog_DailyRewards& Dialog() {
        return *ZRUIDialogManager::GetListedDialog<UIDialog_DailyRewards>("UIDialog_DailyRewards");
    }
    static DailyRewardResponse Calendar(int today, int length, int special = 0) {
        DailyRewardResponse reply{.IndexOfCurrentReward = today};
        for (int day = 1; day <= length; ++day)
            reply.RewardsList.RewardsList.push_back({.RewardID = "Free_Valor_Medals", .IsSpecial = day == special});
        return reply;
    }
    void Show(Mode mode, const DailyRewardResponse& reply, UIDialog_DailyRewards::Situation situation) {
        Dialog().SetupAndQueueDialog(mode, reply, situation, true);
        PlayLines("wait dialog UIDialog_DailyRewards \n wait 1.5");
    }
    // "4 5 [6] 7": the days of the row, with today in brackets, or in round ones once it is claimed.
    std::string Row() {
        std::string row;
        for (const SceneObject* dot : world.Find("UIDialog_DailyRewards/Panel/Body/Row").Children()) {
            if (!dot->Get<DailyRewardTile>() || !dot->IsActive()) continue;
            const std::string day = dot->FindChild("Day/Text")->Get<TextLabel>()->Text().substr(4);
            const bool today = dot->FindChild("Today")->IsActive(), claimed = dot->FindChild("Claimed")->IsActive();
            row += fmt::format(fmt::runtime(!today ? "{} " : claimed ? "({}) " : "[{}] "), day);
        }
        return row;
    }
    bool IsShown(std::string_view part) {
        return world.Find(fmt::format("UIDialog_DailyRewards/Panel/{}", part)).IsActiveInHierarchy();
    }
};

TEST_F(DailyRewardsDialog, TheRowShowsTheDayThatWasClaimedLast) {
    const struct {
        int today, lastClaimed;
        bool available;
        std::string row;
    } cases[] = {
        {1, -1, true, "[1] 2 3 4 5 6 7 8 9 10 11 12 13 "},
        {10, 9, true, "8 9 [10] 11 12 13 14 15 16 17 18 19 20 21 22 "},
        {10, 9, false, "7 8 (9) 10 11 12 13 14 15 16 17 18 19 20 21 "},
        {10, 10, false, "8 9 (10) 11 12 13 14 15 16 17 18 19 20 21 22 "},
    };
    for (const auto& c : cases) {
        Profile().DR_SetLastRewardIndex_Reg(c.lastClaimed);
        Show(Mode::Normal, Calendar(c.today, 60), {.regularRewardAvailable = c.available});
        EXPECT_EQ(Row(), c.row);
        EXPECT_EQ(IsShown("Buttons/Claim"), c.available);
        Dialog().Close();
        world.Play(0.5f);
    }
}

TEST_F(DailyRewardsDialog, ADayOfMedalsDoesNotLookLikeADayOfGold) {
    Show(Mode::Normal, Calendar(1, 3), {.regularRewardAvailable = true});
    const SceneObject* lastDay = world.Find("UIDialog_DailyRewards/Panel/Body/Row").Children().back();
    EXPECT_EQ(lastDay->FindChild("Reward/Currency/Icon")->Get<Image>()->GetSprite(),
              UIIcons::GetInstance().GetCurrencyIcon(ECurrencyType::ValourMedal));
}

TEST_F(DailyRewardsDialog, AMilestoneIsLookedForThirtyDaysAhead) {
    for (const auto& [special, text] : {std::pair{25, "Day 25"}, {2, ""}, {50, ""}}) {
        Show(Mode::Normal, Calendar(5, 60, special), {.regularRewardAvailable = true});
        EXPECT_EQ(IsShown("Body/Tiles/Milestone"), *text != 0) << special;
        if (*text) {
            EXPECT_EQ(world.Get<TextLabel>("Tiles/Milestone/Day/Text").Text(), text);
        }
        Dialog().Close();
        world.Play(0.5f);
    }
}

TEST_F(DailyRewardsDialog, WhateverTheReplyLacksItCanBeClosed) {
    DailyRewardResponse unknownSets = Calendar(3, 4);
    for (auto& day : unknownSets.RewardsList.RewardsList) day.RewardID = day.VIPRewardID = "Nothing";
    for (const DailyRewardResponse& reply :
         {DailyRewardResponse(), Calendar(-7, 5), Calendar(0, 0), Calendar(2'147'483'647, 3), unknownSets}) {
        Show(Mode::Normal, reply, {.isVIP = true, .vipRewardAvailable = true});
        PlayLines("tap Claim");
        Dialog().Close();
        world.Play(0.5f);
        Show(Mode::Normal, reply, {});
        PlayLines("tap \"UIDialog_DailyRewards/Panel/Buttons/Back\" \n wait no dialog");
    }
    EXPECT_EQ(world.Get<Depot>("Depot").heard, "claim claim claim claim claim ");
}

TEST_F(DailyRewardsDialog, ASuggestionToConnectHasThreeAnswers) {
    Show(Mode::SuggestSocialConnection, Calendar(8, 7), {.regularRewardAvailable = true});
    EXPECT_FALSE(IsShown("Buttons/Claim") || IsShown("Buttons/Back"));
    PlayLines("expect reachable Connect \n tap Never \n wait no dialog");
    EXPECT_EQ(world.Get<Depot>("Depot").heard, "never ");
}

}  // namespace
