#include <fmt/format.h>

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/gamedata/records/GameDataAdvertising.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/screens/mission/map/UIDialog_ChapterUnlockOptions.h"
#include "game/screens/mission/map/UIDialog_PatrolRescan.h"
#include "game/screens/mission/map/UIDialog_SpecialMission.h"
#include "game/services/adverts/AdvertisingData.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButton.h"
#include "tests/support/FakeVideos.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

struct MapDialogs : TestGame {
    template <class Dialog>
    static Dialog& Listed(std::string_view name, std::string_view progress = "RS04") {
        PlayLines(fmt::format("set player past {} \n scene FrontEnd \n wait screen Home", progress));
        return *ZRUIDialogManager::GetListedDialog<Dialog>(name);
    }
    static void Show(ZRUIDialogBase& dialog) {
        ZRUIDialogManager::QueueDialog(&dialog, ZRUIDialogManager::BackgroundMode::Blur, 0);
        PlayLines("wait dialog \n wait 0.5");
    }
};

TEST_F(MapDialogs, ARescanIsPaidOnceAndTheFreeOnesRunOut) {
    AdvertisingData::Get().PatrolsPerDay = 2;
    auto& dialog = Listed<UIDialog_PatrolRescan>("UIDialog_PatrolRescan");
    int paid = 0, free = 0;
    dialog.SetCurrency(ECurrencyType::Hard, 3);
    dialog.SetOnPurchasePressed([&] { ++paid; });
    dialog.SetOnVideoAdWatched([&] { ++free; });
    Show(dialog);
    PlayLines("tap Pay \n step \n expect no dialog");
    EXPECT_EQ(paid, 1);

    dialog.FinishedWatchingAd(false);
    EXPECT_EQ(free, 0);
    EXPECT_TRUE(Hub().GetAdvertisingData().IsFreePatrolAvailable());
    dialog.FinishedWatchingAd(true);
    dialog.FinishedWatchingAd(true);
    EXPECT_EQ(free, 2);
    EXPECT_FALSE(Hub().GetAdvertisingData().IsFreePatrolAvailable());
}

TEST_F(MapDialogs, AVideoForARescanSaysWhenItPaysAgain) {
    FakeVideos videos;
    auto& dialog = Listed<UIDialog_PatrolRescan>("UIDialog_PatrolRescan");
    while (Hub().GetAdvertisingData().IsFreePatrolAvailable())
        Hub().GetAdvertisingData().IncrementUsedFreePatrolsCounter();
    Show(dialog);
    EXPECT_TRUE(dialog.Object().FindChild("Panel/Buttons/Watch/Timer/Badge")->IsActive());
}

TEST_F(MapDialogs, AClosedChapterSaysWhatItNeedsAndTakesThePlayerThere) {
    const struct {
        int stars, medals;
        const char *needs, *takesTo;
    } cases[] = {{6, 0, "stars × 4, patrol medals × 1", "To the patrols"},
                 {6, 1, "stars × 4", "To the campaign"},
                 {10, 0, "patrol medals × 1", "To the patrols"}};
    auto& dialog = Listed<UIDialog_ChapterUnlockOptions>("UIDialog_ChapterUnlockOptions");
    for (const auto& c : cases) {
        SCOPED_TRACE(c.needs);
        Profile().SetUseFakeMedalCounts(true, c.stars, c.medals);
        bool bought = false;
        dialog.Setup(2, 5, [&] { bought = true; });
        Show(dialog);
        PlayLines(fmt::format(R"(expect text "{}"
                           expect text "{}"
                           tap Skip
                           wait dialog DialogDef_ConfirmSpendDialogDef
                           wait 0.5
                           key Escape
                           wait dialog UIDialog_ChapterUnlockOptions
                           wait 0.5
                           tap Skip
                           wait dialog DialogDef_ConfirmSpendDialogDef
                           wait 0.5
                           tap ButtonA
                           wait no dialog)",
                              c.needs, c.takesTo));
        EXPECT_TRUE(bought);
        Profile().AddCurrency(5, ECurrencyType::Hard);
    }
}

TEST_F(MapDialogs, ASpecialMissionsPrizeIsOnlyPromisedOnce) {
    auto& dialog = Listed<UIDialog_SpecialMission>("UIDialog_SpecialMission");
    GameDataChallenge& challenge = *Level("RS01").GetChallenge(0);
    dialog.SetUp(challenge);
    EXPECT_TRUE(world.Find("Prize/Left/Reward").IsActive());
    EXPECT_TRUE(world.Get<UINavButton>("UIDialog_SpecialMission/Panel/Buttons/ButtonB").IsHighlighted());
    challenge.IncBonusItemLootedCount();
    dialog.SetUp(challenge);
    EXPECT_FALSE(world.Find("Prize/Left").IsActive());
    EXPECT_TRUE(world.Find("Prize/Taken").IsActive());
    EXPECT_FALSE(world.Get<UINavButton>("UIDialog_SpecialMission/Panel/Buttons/ButtonB").IsHighlighted());
}

}  // namespace
