#include "game/liveops/multiplayer/ValourChestPanel.h"

#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/online/calls/NManager.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

struct ValourChestsOnTheSuppliesPage : TestGame {
    std::string Sign() {
        world.Step(2);
        if (!world.Find("ToValourChests/Overlay").IsActive()) return "";
        return world.Get<TextLabel>("ToValourChests/Overlay/Text").Text();
    }
    FakeBackEnd server;
};

TEST_F(ValourChestsOnTheSuppliesPage, ASignSaysWhyTheyAreClosed) {
    using enum NakamaActivationStatus;
    PlayLines(
        "set player past RS04 \n scene FrontEnd \n wait screen Home \n go to screen LootScreen \n "
        "wait screen LootScreen \n wait 0.5");
    NManager::SetActivationStatus(Active);
    EXPECT_EQ(Sign(), GameText::Get("STR_TOOLTIP_MP_BLOCKED_PROGRESS"));
    Reach("HB03");
    const struct {
        NakamaActivationStatus status;
        bool signedIn;
        const char* textID;
    } cases[] = {
        {Blocked_ServerMaintenance, true, "STR_TOOLTIP_PC_MAINTENANCE"},
        {Blocked_ClientTooOld, true, "STR_TOOLTIP_PC_VERSION"},
        {Blocked_FromUsingCachedServerSettings, true, "STR_TOOLTIP_PC_DISCONNECTED"},
        {Blocked_FromBeingBanned, true, "STR_PC_UNAVAILABLE_DIALOG_HEADER"},
        {Active, false, "STR_TOOLTIP_PC_DISCONNECTED"},
        {Active, true, "STR_SHOP_NOT_AVAILABLE"},  // the season's stock has not come
    };
    for (const auto& c : cases) {
        NManager::SetActivationStatus(c.status);
        server.signedIn = c.signedIn;
        EXPECT_EQ(Sign(), GameText::Get(c.textID)) << EnumName(c.status);
    }
    PlayLines("tap ToValourChests \n wait 1 \n expect screen LootScreen");

    Hub().GetMultiplayerData().RefreshValourCrateData();
    server.valourReply(ValourCrateData("ValourChests", {90, 12, 60}));
    EXPECT_EQ(Sign(), "");
    PlayLines("expect reachable ToValourChests");
}

}  // namespace
