#include "game/liveops/guidance/ZRCollectablesManager.h"

#include "game/foundation/text/ZRText.h"
#include "tests/support/TestGame.h"

namespace {

using Collectables = TestGame;

TEST_F(Collectables, TokensGoToEachCampaignOfTheirKindAndNeverBeyondItsTotal) {
    Hub();
    auto& manager = ZRCollectablesManager::Instance();
    manager.CreateCampaign("A", "Seal", 15)->CurrentCollected = 14;
    manager.CreateCampaign("B", "Seal", 20);
    manager.CreateCampaign("C", "Mark", 20);
    EXPECT_FALSE(manager.CreateCampaign("A", "Mark", 5) || manager.CreateCampaign("D", "Mark", 0));
    std::string heard;
    const Subscription listener = manager.AddTokenCollectListener(
        [&](std::string_view token, int count) { heard.append(token) += std::to_string(count); });
    manager.OnCollectTokens("Seal", 3);
    manager.OnCollectToken("Seal");
    manager.OnCollectTokens("Unknown", 2);
    EXPECT_EQ(heard, "Seal3Seal1Unknown2");
    EXPECT_EQ(world.TakeWarnings().size(), 1u) << "A was complete";

    // A count that is missing drops its campaign.
    Hub().SaveGameNow();
    Store().Remove("coll_campaign_C_total");
    manager.Load(Store());
    EXPECT_EQ(manager.GetCampaignByRef("A")->CurrentCollected, 15);
    EXPECT_EQ(manager.GetCampaignByRef("B")->CurrentCollected, 4);
    EXPECT_FALSE(manager.CampaignExists("C"));
}

TEST_F(Collectables, TheShippedCollectionsHaveNamesAndDescriptions) {
    for (const char* reference : {"SC_OstrevanKnight_S", "MP_VezidIverod"}) {
        const ZRCollectableCampaign campaign(reference, "", 1);
        EXPECT_EQ((campaign.GetString_CampaignName() + campaign.GetString_CampaignDesc()).find(ZRText::kMissing),
                  std::string::npos);
    }
}

}  // namespace
