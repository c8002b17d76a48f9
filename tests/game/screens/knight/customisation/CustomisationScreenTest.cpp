#include "game/screens/knight/customisation/UIScreen_Customisation.h"

#include <fmt/format.h>

#include "engine/render/Screen.h"
#include "game/foundation/text/GameText.h"
#include "game/items/Inventory.h"
#include "game/items/look/WargearManager.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/SessionLines.h"
#include "tests/support/Shop.h"
#include "tests/support/TestGame.h"
#include "tests/support/TextFit.h"

namespace {

// The paint shop with all its tabs, entered from the home screen.
struct PaintShop : TestGame {
    PaintShop() {
        PlayLines("set player past \n scene FrontEnd \n wait screen Home \n promote player to 20");
        Enter();
    }
    static void Enter() { PlayLines("go to screen Customise \n wait screen Customise \n wait 0.2"); }
    static void Leave(std::string_view screen) {
        PlayLines(fmt::format("go to screen {0} \n wait screen {0}", screen));
    }
    static void Confirm() { PlayLines("wait dialog \n wait 0.3 \n tap ButtonA \n wait no dialog \n wait 0.2"); }
    static void OwnChevronsForAFeeOf(int ore) {
        UnlockDef& chevrons = Hub().GetUnlockDefs().GetUnlockDef("pattern_3");
        chevrons.MarkAsUnlocked();
        chevrons.m_applyCost = ore;
    }
    static const KnightState& Own() { return *Hub().GetMainKnightState(); }
    static const KnightState& Shown() { return *WargearManagers::Get(KnightInstance::Player).GetKnightState(); }
    static std::string Helm(const KnightState& knight) { return knight.GetSlot(ItemSlot::Helm).m_colA; }
    static int Ore() { return Profile().GetCurrency(ECurrencyType::Soft); }
};

}  // namespace

TEST_F(PaintShop, AChoiceThatIsNotOwnedIsShownAndEveryOtherMoveTakesItBack) {
    const std::string before = Helm(Own());
    for (const char* move : {"tap Tabs/Trim \n tap Tabs/Main", "tap Slots/Legs", "tap Ways/Mode \n tap Ways/Mode"}) {
        PlayLines("tap Slots/Helm \n tap beacon_yellow \n expect reachable Unlock");
        EXPECT_EQ(Helm(Shown()), "beacon_yellow");
        PlayLines(move);
        PlayLines("expect reachable Finish");
        EXPECT_EQ(Helm(Shown()), before) << move;
    }
    EXPECT_EQ(Helm(Own()), before);
}

TEST_F(PaintShop, WhatIsBoughtIsPutOnAndOwnedAndTheNextChoiceIsNotCharged) {
    PlayLines("earn Soft 300 \n tap Slots/Helm \n tap beacon_yellow \n tap Unlock");
    EXPECT_EQ(Helm(Own()) == "beacon_yellow", false);
    Confirm();
    EXPECT_EQ(Ore(), 0);
    EXPECT_EQ(Helm(Own()), "beacon_yellow");
    EXPECT_EQ(Own().GetEquippedItem(ItemSlot::Helm)->GetMainColor(), "beacon_yellow");
    EXPECT_FALSE(Hub().GetUnlockDefs().GetUnlockDef("paint_beacon_yellow").GetUnseen());
    PlayLines("tap oathblood_red \n tap beacon_yellow \n expect reachable Finish");
    SaveAndRestart();
    EXPECT_TRUE(Hub().GetUnlockDefs().IsDefUnlocked("paint_beacon_yellow"));
    EXPECT_EQ(Helm(Own()), "beacon_yellow");
}

TEST_F(PaintShop, AFeeIsDueEachTimeUnlessTheKnightWearsItOrThePassIsHeld) {
    OwnChevronsForAFeeOf(25);
    PlayLines("earn Soft 60 \n tap Tabs/Detail \n tap bonemeal_white \n tap Tabs/Pattern \n tap pattern_chevrons");
    PlayLines("expect text Apply \n tap Unlock");
    Confirm();
    EXPECT_EQ(Ore(), 35);
    EXPECT_EQ(Own().m_currentPattern, "pattern_chevrons");

    PlayLines("tap pattern_plain \n tap pattern_chevrons \n expect reachable Finish");  // as it is already
    PlayLines("tap pattern_plain \n tap Finish \n wait screen Home");
    HoldMonthlyPass();
    Enter();
    PlayLines("tap Tabs/Pattern \n tap pattern_chevrons \n tap Finish \n wait screen Home");
    EXPECT_EQ(Own().m_currentPattern, "pattern_chevrons");
    EXPECT_EQ(Ore(), 35);
}

TEST_F(PaintShop, WhatOnlyProgressOpensIsNeverSold) {
    PlayLines("earn Soft 9999 \n tap vesper_purple \n tap Unlock \n wait dialog \n wait text \"turns up\"");
    PlayLines("key Escape \n wait no dialog");
    EXPECT_EQ(Ore(), 9999);
}

TEST_F(PaintShop, AfterALookElsewhereTheChoiceIsOpenStillOnTheGearOfToday) {
    const std::string before = Helm(Own());
    PlayLines("tap Slots/Helm \n tap beacon_yellow");
    Leave("Shop");
    EXPECT_EQ(Helm(Shown()), before);  // the hangar shows the player's own meanwhile
    const ItemPtr gun = MakeItem(ItemSubType::RocketLauncher, 9);
    Hub().GetInventory().AddItem(gun);
    Hub().GetInventory().EquipItem(gun);

    Enter();
    PlayLines("expect text Helm \n expect text \"Beacon Yellow\" \n expect reachable Unlock");
    EXPECT_EQ(Helm(Shown()), "beacon_yellow");
    EXPECT_EQ(Shown().GetEquippedItem(gun->GetSlot()), gun);
    PlayLines("tap Tabs/Trim");
    EXPECT_EQ(Helm(Shown()), before);
}

TEST_F(PaintShop, NothingIsGoneOnWithAfterHomeOrInAnotherSavedGame) {
    const std::string before = Helm(Own());
    PlayLines("tap Slots/Helm \n tap beacon_yellow");
    Leave("Home");
    Enter();
    EXPECT_EQ(Helm(Shown()), before);

    PlayLines("tap Slots/Helm \n tap beacon_yellow");
    Leave("Shop");
    Hub().LoadGame();
    Enter();
    EXPECT_EQ(Helm(Shown()), before);
    PlayLines("expect reachable Finish \n expect no text Helm");
}

TEST_F(PaintShop, WhoeverHurriesPastItMeetsTheirOwnKnight) {
    Leave("Home");
    PlayLines("go to screen Customise \n wait no screen Home \n step 2");
    Leave("Wargear");
    PlayLines("step 2");
    EXPECT_EQ(&Shown(), &Own()) << "and not the copy that was made to be painted";
}

TEST_F(PaintShop, AFinishedLookIsNotAskedAboutAtTheNextVisit) {
    Leave("Home");
    Leave("Codex");  // as good as the page of tasks, which also leads here
    Enter();
    PlayLines("tap oathblood_red \n tap Finish \n wait screen Codex");
    const ItemPtr helm = MakeItem(ItemSubType::Helm, 9);
    Hub().GetInventory().AddItem(helm);
    Hub().GetInventory().EquipItem(helm);
    Enter();
    PlayLines("tap Header/Back \n wait screen Codex");
}

TEST_F(PaintShop, ChangesAreDroppedOnlyAfterAQuestion) {
    const std::string before = Helm(Own());
    Hub().SaveGameNow();
    PlayLines("tap Header/Back \n wait screen Home");                     // nothing was touched
    PlayLines("expect saved UnlockDefs.paint_beacon_yellow_lastseen 1");  // but seen
    Enter();
    PlayLines("tap Slots/Helm \n tap oathblood_red \n tap Header/Back \n wait dialog \n wait 0.3 \n tap ButtonB");
    PlayLines("wait no dialog \n wait 0.3 \n tap Header/Back");
    Confirm();
    PlayLines("wait screen Home");
    EXPECT_EQ(Helm(Own()), before);
    EXPECT_EQ(Helm(Shown()), before);

    Enter();
    PlayLines("earn Soft 300 \n tap Slots/Helm \n tap beacon_yellow \n tap Unlock");
    Confirm();
    PlayLines("tap " + before + " \n tap Header/Back \n wait dialog");  // back to the old look is a change by now
}

TEST_F(PaintShop, ChangesBeneathALiveryAreDroppedWithTheRest) {
    const std::string own = Helm(Own());
    PlayLines("set livery LP45");
    Leave("Home");
    Enter();
    PlayLines("tap Ways/Liveries \n wait 0.1 \n tap oathblood_red \n tap Ways/Liveries \n tap Header/Back");
    Confirm();
    PlayLines("wait screen Home");
    EXPECT_EQ(Own().m_currentSpecialLivery, "LP45");
    Enter();
    PlayLines("tap Ways/Liveries \n wait 0.1");
    EXPECT_EQ(Helm(Shown()), own);
}

TEST_F(PaintShop, WhatIsPaidForFromTheShopIsPutOnAsWell) {
    OwnChevronsForAFeeOf(25);
    PlayLines("tap Tabs/Detail \n tap bonemeal_white \n tap Tabs/Pattern \n tap pattern_chevrons \n tap Unlock");
    PlayLines("wait dialog \n wait 0.3 \n tap ButtonA \n wait dialog UIDialog_InsufficientCurrency \n wait 0.3");
    ZRUIDialogManager::CloseCurrentDialogWrapper();  // as the button that buys a pack does
    PlayLines("wait no dialog");
    Leave("Shop");
    Profile().AddCurrency(25, ECurrencyType::Soft);
    UIActions::PurchaseCompleted();
    EXPECT_EQ(Ore(), 0);
    EXPECT_EQ(Own().m_currentPattern, "pattern_chevrons");
    EXPECT_EQ(Shown().m_currentPattern, "pattern_chevrons");
    Enter();
    PlayLines("expect reachable Finish");

    PlayLines("tap Slots/Helm \n tap beacon_yellow \n tap Unlock \n wait dialog \n wait 0.3 \n tap ButtonA");
    PlayLines("wait dialog UIDialog_InsufficientCurrency \n wait 0.3");
    ZRUIDialogManager::CloseCurrentDialogWrapper();
    PlayLines("wait no dialog \n wait 0.5 \n tap vesper_purple \n earn Soft 300");  // the money comes late, while
                                                                                    // another choice is open
    UIActions::PurchaseCompleted();
    EXPECT_TRUE(Hub().GetUnlockDefs().IsDefUnlocked("paint_beacon_yellow"));
    EXPECT_NE(Helm(Own()), "vesper_purple");
}

TEST_F(PaintShop, ASurpriseDrawsOnlyWhatIsOwnedAndAsksUntilItIsWanted) {
    PlayLines("tap Randomise \n wait dialog \n wait 0.3 \n tap ButtonB \n wait no dialog \n wait 0.3 \n tap Randomise");
    Confirm();
    for (int i = 0; i < 20; ++i) {
        PlayLines("tap Randomise \n expect no dialog \n expect reachable Finish");
        EXPECT_NE(Helm(Shown()), "vesper_purple");
    }
}

TEST_F(PaintShop, ASurpriseWithoutASecondColourLeadsAwayFromThePatterns) {
    PlayLines("tap Tabs/Detail \n tap bonemeal_white \n tap Tabs/Pattern \n expect object Lists/Patterns active");
    for (int i = 0; i < 200 && Shown().IsSecondaryColorAssigned(); ++i)
        UIScreen_Customisation::GetInstance()->ConfirmRandomizeKnight();
    PlayLines(
        "expect object Lists/Patterns inactive \n expect object Lists/Details active \n expect reachable Randomise");
}

TEST_F(PaintShop, AnotherFamilysLiveryBringsItsModelAndOnesOwnSchemeTakesItAway) {
    const FrontEnd& hangar = *FrontEnd::GetInstance();
    const auto shows = [&](KnightModel::MeshType mesh) {
        return hangar.GetKnightObject(mesh, ReflectionState::Unreflected, NPCType::PlayerKnight)->IsActive();
    };
    PlayLines("tap Ways/Liveries \n tap LP44 \n wait 0.1");
    EXPECT_TRUE(shows(KnightModel::MeshType::VezidIverod));
    Leave("Shop");
    EXPECT_TRUE(shows(KnightModel::MeshType::ZerazoduRadove));
    Enter();
    EXPECT_TRUE(shows(KnightModel::MeshType::VezidIverod));
    PlayLines("tap Ways/Liveries \n wait 0.1");
    EXPECT_TRUE(shows(KnightModel::MeshType::ZerazoduRadove));

    Hub().GetUnlockDefs().GetUnlockDef("premiumlivery_44").MarkAsUnlocked();
    PlayLines(
        "tap Ways/Liveries \n tap LP44 \n tap Finish \n wait dialog UIDialog_VezidIverodHeresy \n wait screen Home");
    EXPECT_EQ(Own().m_currentSpecialLivery, "LP44");
}

TEST_F(PaintShop, ALiveryThatWasJustWonIsChosenAtOnceAndOnesOwnSchemeKept) {
    PlayLines("tap oathblood_red \n tap Finish \n wait screen Home");
    Enter();
    Leave("Shop");  // with a preview to go on with
    Leave("Home");
    FrontEnd::GetInstance()->LiveryUnlockedFlow = true;
    FrontEnd::GetInstance()->LiveryUnlockedName = "premiumlivery_47";
    Hub().GetUnlockDefs().GetUnlockDef("premiumlivery_47").MarkAsUnlocked();
    Enter();
    EXPECT_EQ(Shown().m_currentSpecialLivery, "LP47");
    PlayLines("expect reachable Finish");
    EXPECT_FALSE(FrontEnd::GetInstance()->LiveryUnlockedFlow);
    PlayLines("tap Ways/Liveries \n wait 0.1");
    EXPECT_EQ(Helm(Shown()), "oathblood_red");
}

TEST_F(PaintShop, ForThePhotoContestLiveriesAreOffAndTheWayLeadsToThePhoto) {
    PlayLines("tap Ways/Liveries \n tap LP7");
    Leave("Shop");
    Leave("Home");
    PlayLines("set livery LP7");
    FrontEnd::GetInstance()->IsInPhotoCompetitionFlow = true;
    Enter();
    EXPECT_FALSE(Shown().HasSpecialLiveryEquipped());
    PlayLines("tap Ways/Liveries \n wait 0.2 \n expect object Ways/Randomise inactive \n expect text Back");
    PlayLines("expect object Panel/Liveries inactive \n tap Finish \n wait screen KnightPhoto");
}

TEST_F(PaintShop, TheEmblemsBonusFitsItsPlateInEveryLanguage) {
    Hub().GetMainKnightState()->m_currentEmblem = "emblem_3";  // the longest effect
    Hub().GetMainKnightState()->MarkAsPainted(ItemSlot::None);
    Screen::SetSize(1024, 768);
    for (const ZRLanguage language : GameText::s_supportedLanguages) {
        GameText::SetLanguage(language);
        Leave("Home");
        Enter();
        PlayLines(fmt::format("expect text \"{}\"", GameText::Get("STR_EMBLEMBONUS")));
        ExpectTextsToFit(ZRUIScreenManager::GetInstance().GetCurrentScreen()->Object());
    }
}
