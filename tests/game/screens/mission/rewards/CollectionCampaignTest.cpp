#include "game/screens/mission/rewards/UIDialog_CollectionCampaign.h"

#include <fmt/format.h>

#include "engine/scene/SceneObject.h"
#include "engine/widgets/Slider.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

constexpr std::string_view kLivery = "premiumlivery_47";
constexpr std::string_view kDialog = "UIDialog_CollectionEvent_Thessyn";

struct CollectionDialog : TestGame {
    static bool Open(int collected, std::string_view screen, bool rewarded = false) {
        PlayLines(fmt::format(
            "set player past RS04 \n scene FrontEnd \n wait screen Home \n go to screen {} \n wait screen {}", screen,
            screen));
        ZRCollectablesManager& manager = ZRCollectablesManager::Instance();
        manager.DeleteCampaign("Test");
        ZRCollectableCampaign& campaign = *manager.CreateCampaign("Test", "OstrevanKnight_S", 20);
        campaign.CurrentCollected = collected;
        campaign.Rewarded = rewarded;
        UIDialog_CollectionCampaign::FindListed(kDialog)->SetupAndQueueDialog("Test", kLivery);
        PlayLines("wait 0.8");
        return ZRUIDialogManager::IsDialogActive();
    }
    static bool OwnsLivery() { return Hub().GetUnlockDefs().IsDefUnlocked(kLivery); }
};

TEST_F(CollectionDialog, ShowsHowFarItHasComeAndGrantsTheLiveryOnceItIsComplete) {
    ASSERT_TRUE(Open(7, "Settings"));
    EXPECT_FLOAT_EQ(world.Get<Slider>("UIDialog_CollectionEvent_Thessyn/Panel/Body/Counter/Root/Progress").Value(),
                    0.35f);
    PlayLines("expect text \"Collect 20\" \n expect text \"7 / 20\" \n key Escape \n wait no dialog");
    EXPECT_FALSE(OwnsLivery());

    ASSERT_TRUE(Open(20, "Settings"));
    EXPECT_TRUE(OwnsLivery()) << "before any button is pressed";
    PlayLines("tap EquipNow \n wait screen Customise");
    EXPECT_FALSE(Open(20, "Settings", true)) << "it was rewarded";
}

TEST_F(CollectionDialog, OverTheHomeScreenItOnlyCongratulates) {
    ASSERT_TRUE(Open(20, "Home"));
    PlayLines("expect no reachable EquipNow \n tap Collect \n wait no dialog \n wait 1 \n expect screen Home");
    EXPECT_TRUE(OwnsLivery());
}

}  // namespace
