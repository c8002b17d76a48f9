/*
 * Plays whole sessions with the screen that opens crates. The tests hand crates or rewards to the
 * player, ask for the screen through EnterSalvageScreen, by its name or by going Home, and then
 * compare the inventory, the purse, the clock and the rows with what they were before. Control
 * passes back and forth between scripts run by PlayLines and direct reads of the game's state, so
 * a number that is needed for comparison has to be taken before the request. Rounds that repeat
 * within a test leave through Continue or wait for Settings first, since the next request starts
 * from there.
 */
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"

#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/rewards/RewardSystem.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/screens/knight/wargear/InventoryItemListEntry.h"
#include "game/services/platform/AchievementManager.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/Guide.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"
#include "tests/support/TextFit.h"

namespace {

// Away from Home, where crates are opened without being asked for.
struct OpenSalvage : TestGame {
    OpenSalvage() { PlayLines("set player past RS04 \n scene FrontEnd \n wait screen Home \n tap ToSettings"); }

    static Inventory& Items() { return Hub().GetInventory(); }
    static bool Enter(const ItemPtr& itemToEquip = {}, std::string_view source = {}) {
        return UIScreen_OpenSalvage::EnterSalvageScreen({}, itemToEquip, source);
    }
    // Measures played time in steps of 0.1 seconds. The wait has to come first, because the loop
    // uses the screen's instance at once. A screen that never finishes ends the loop at about 60
    // instead of hanging the test.
    float SecondsToOpenAll() {
        PlayLines("wait screen OpenSalvage");
        float seconds = 0;
        for (; !UIScreen_OpenSalvage::GetInstance()->HasOpenedAll() && seconds < 60; seconds += 0.1f) world.Play(0.1f);
        return seconds;
    }
};

TEST_F(OpenSalvage, AllIsThePlayersBeforeTheFirstCrateFallsAndIsShownFromPlainToRare) {
    PlayLines("wait screen Settings \n give crate Mythical \n give crate Common \n give reward SupplyRunFixed 0");
    // Both are read before the request, because the request itself already turns crates into items
    // and pays out rewards, long before a row shows them.
    const int items = Items().GetNumNonCrates(), ore = Profile().GetCurrency(ECurrencyType::Soft);
    ASSERT_TRUE(Enter());
    PlayLines("wait screen OpenSalvage \n step 30 \n expect text \"Opening Crates\"");
    int rows = 0;
    // Rows that are still to come exist but are inactive, so each child adds 1 or 0 to the sum.
    for (const SceneObject* row : world.Find("OpenSalvage/List/Rows").Children()) rows += row->IsActive();
    EXPECT_EQ(rows, 1) << "but for the one that is being opened, nothing is told ahead";
    // The game's clock stands still as long as the screen is up. Continue has to set it going
    // again, which is checked at the end.
    EXPECT_EQ(Time::Scale(), 0);
    // Neither count can be below zero, so a sum of 0 means that both stores are empty. The two
    // crates account for the two new items below, and the reward shows in the ore.
    EXPECT_EQ(Items().GetNumCrates() + Hub().GetRewardSystem().GetNumPendingRewards(), 0);
    EXPECT_EQ(Items().GetNumNonCrates(), items + 2);
    EXPECT_GT(Profile().GetCurrency(ECurrencyType::Soft), ore);

    PlayLines("wait crates open");
    std::vector<ItemQuality> fromTheTop;
    for (const auto* row : world.Find("OpenSalvage/List/Rows").GetAllBelow<WargearItemListEntry>())
        fromTheTop.push_back(row->GetItem()->GetQuality());
    // Plain crates open first and later rows go on top, so the Mythical one, opened after the
    // Common one, is read first. The reward has no wargear entry and is missing from this list.
    EXPECT_EQ(fromTheTop, (std::vector{ItemQuality::Mythical, ItemQuality::Common}));
    const Camera& hangar = *FrontEnd::GetInstance()->Get3DCamera();
    EXPECT_FALSE(hangar.IsRunning()) << "the crates cover it";
    PlayLines("tap Continue \n wait screen Settings");
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_TRUE(hangar.IsRunning());
}

TEST_F(OpenSalvage, ARequestThatIsRefusedDoesNotBarTheNext) {
    PlayLines("wait screen Settings \n give crate Common");
    {
        // The guide lives just for this block. It interrupts when a screen is activated, which
        // makes the request fail, and it is gone before the next request is made.
        Guide guide;
        guide.steps[0].starts = ZRUIInterventionTriggerPoint::ScreenActivation;
        guide.steps[0].interrupts = true;
        EXPECT_FALSE(Enter());
    }
    ZRUIScreenManager::ActivateScreen("Credits");  // its group has to be loaded first
    EXPECT_FALSE(Enter());
    PlayLines("wait screen Credits");
    EXPECT_TRUE(Enter());
    EXPECT_FALSE(Enter()) << "it is on its way";
    // Another crate is waiting by now, so a lack of crates cannot be what refuses the last
    // request.
    PlayLines("wait screen OpenSalvage \n give crate Common");
    EXPECT_FALSE(Enter()) << "it is there";
}

TEST_F(OpenSalvage, WithNothingToShowItLeadsOnAndHoldsNothing) {
    // Three ways to arrive with nothing to show: no crate at all, a crate with an unknown item,
    // and a pending reward with an unknown name.
    const std::function<void()> cases[] = {
        [] {},
        [] {  // an item that the game no longer has
            auto crate = std::make_shared<InventoryItem>(ItemSlot::None, ItemQuality::Common, 1);
            crate->SetAsCrate(ItemCrateType::Supply);
            crate->SetItemId("gone");
            Items().AddItem(crate);
        },
        [] { Hub().GetRewardSystem().AddPendingReward(std::make_shared<RewardInstance>("Gone", 0, 1, 1)); },
    };
    for (const auto& prepare : cases) {
        PlayLines("wait screen Settings");
        prepare();
        // Goes to the screen by name, past the checks of EnterSalvageScreen, so the screen itself
        // has to notice that it has nothing to show.
        ZRUIScreenManager::ActivateScreen("OpenSalvage");
        // Ore that is earned after the screen has led on must reach the purse on Home. A display
        // that was still held back would show 7 too little.
        PlayLines("step 2 \n wait screen Settings \n earn Soft 7 \n key Escape \n wait screen Home \n wait 1");
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_EQ(Hub().GetRewardSystem().GetNumPendingRewards(), 0);
        const std::string ore =
            GameText::GetCurrencyString(ECurrencyType::Soft, Profile().GetCurrency(ECurrencyType::Soft));
        EXPECT_EQ(world.Get<TextLabel>("Purse/Ore").Text(), ore);
        PlayLines("tap ToSettings");
    }
    world.TakeWarnings();
}

TEST_F(OpenSalvage, WhoHoldsTheScreenIsSparedPlainCratesButNoRareOne) {
    // Gives the crates, opens them with or without the mouse held down, and returns the seconds it
    // took. The button is released before Continue is tapped, so that one round does not reach
    // into the next.
    const auto open = [&](const std::string& crates, bool held) {
        PlayLines("wait screen Settings \n " + crates);
        EXPECT_TRUE(Enter());
        if (held) PlayLines("wait screen OpenSalvage \n mouse at 640 600 \n mouse down Left");
        const float seconds = SecondsToOpenAll();
        PlayLines("mouse up Left \n wait 0.2 \n tap Continue");
        return seconds;
    };
    // If four plain crates take 10 seconds by themselves, holding must bring them below 7, while a
    // Mythical one must still take more than 9. The two calls may run in either order, as each
    // brings its own crates and waits for Settings.
    EXPECT_LT(open("give crate Common 4", true), 0.7f * open("give crate Common 4", false));
    EXPECT_GT(open("give crate Mythical", true), 0.9f * open("give crate Mythical", false));
}

TEST_F(OpenSalvage, AForgedItemIsWornAsSoonAsItsCrateIsOpen) {
    const ItemPtr forged = MakeItem(ItemSubType::Shield, 9, ItemQuality::Artifact);
    PlayLines("wait screen Settings \n give crate Common");
    // The crate wraps the very item that is passed to Enter, so the pointer kept here can tell
    // when it is put on.
    Items().AddGeneratedItemAsCrate(forged, ItemCrateType::Crafted);
    ASSERT_TRUE(Enter(forged, "Crafting"));
    PlayLines("wait screen OpenSalvage \n wait 2 \n expect text Forge");
    // The item is the player's from the moment of the request, but it must not be worn while its
    // crate is still closed, or the surprise would be lost.
    EXPECT_FALSE(forged->IsEquipped());
    PlayLines("wait crates open");
    EXPECT_TRUE(forged->IsEquipped());
    EXPECT_TRUE(AchievementManager::GetInstance().GetAchievement("Achievement_EquipMasterworkWargear")->IsUnlocked());
}

TEST_F(OpenSalvage, OfTheFirstWeaponsOfASlotThatComeTogetherTheBestIsWorn) {
    PlayLines("wait screen Settings");
    // The slot is emptied so that the two crates bring its first weapons. Neither is named in the
    // request, so whatever is worn afterwards was picked by the opening itself.
    for (const ItemPtr& owned : Items().GetItemListForSlot(ItemSlot::Weapon_Carapace, true, false))
        Items().RemoveItem(owned);
    for (const ItemQuality quality : {ItemQuality::Common, ItemQuality::Superior})
        Items().AddItem(MakeCrate(ItemSlot::Weapon_Carapace, 9, quality));
    ASSERT_TRUE(Enter());
    PlayLines("wait screen OpenSalvage \n wait crates open");
    const ItemPtr worn = Items().GetEquippedItem(ItemSlot::Weapon_Carapace);
    ASSERT_TRUE(worn);
    EXPECT_EQ(worn->GetQuality(), ItemQuality::Superior);
}

TEST_F(OpenSalvage, APadAloneOpensCratesAndLooksAtWhatTheyHeld) {
    // Nothing asks for the screen here: the player is sent Home first, and there the crates open
    // by themselves. Down then has to find Continue without a mouse.
    PlayLines(
        "wait screen Settings \n pad Down \n pad B \n wait screen Home \n give crate Superior \n"
        "give reward SupplyRunFixed 0 \n wait crates open \n pad Down \n wait 0.3 \n expect selected Continue");
    // From the top the order is item, reward, Continue. Two steps up from Continue reach the item,
    // one down the reward, and one more down Continue again.
    PlayLines("pad Up \n pad Up \n pad A \n wait 0.2 \n expect object Details active");
    PlayLines("pad Down \n pad A \n wait 0.2 \n expect object Details inactive");  // the reward is no wargear
    PlayLines("pad Down \n pad A \n wait screen Home");
}

TEST_F(OpenSalvage, EveryTextFitsInEveryLanguage) {
    PlayLines("size 1024 768");
    // Texts are measured twice in each language, once while the crates are opening and once with
    // an item tapped, because different texts are on show.
    for (const ZRLanguage language : GameText::s_supportedLanguages) {
        GameText::SetLanguage(language);
        GameText::RefreshAllTextInScene();
        PlayLines("wait screen Settings \n give crate Mythical \n give crate Superior \n give reward SupplyRunFixed 0");
        ASSERT_TRUE(Enter());
        PlayLines("wait screen OpenSalvage \n step 2");
        ExpectTextsToFit(world.Find("OpenSalvage"));
        PlayLines("wait crates open \n tap \"Rows/Item\" \n step 2");
        ExpectTextsToFit(world.Find("OpenSalvage"));
        PlayLines("tap \"OpenSalvage/Continue\" \n wait screen Settings");
    }
    // The language is set through a static call and would otherwise stay changed for tests that
    // run later in the same process.
    GameText::SetLanguage(ZRLanguage::en_GB);
}

}  // namespace
