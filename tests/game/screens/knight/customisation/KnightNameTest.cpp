/*
 * Checks how a knight's name is typed, cleaned, stored and given up, both on the first visit to
 * the naming screen and on a later rename. The pure rules are tested by calling the filter and the
 * confirmation directly. The rest plays scripted taps, clicks and keys against the real screen and
 * then reads the name from the profile. Several tests depend on timing, since the welcome has to
 * be heard out before the line can be used and two quick clicks count differently from two slow
 * ones.
 */
#include "game/screens/knight/customisation/KnightNameInput.h"

#include <fmt/format.h>

#include "game/screens/knight/customisation/UIScreen_EnterName.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/input/ZRVirtualCursor.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

struct Naming : TestGame {
    void OpenFirst() { PlayLines("scene FrontEnd \n wait screen EnterName \n hear out UJ00Welcome \n wait 0.5"); }
    // The renaming mode is set before the screen is entered, so that the screen opens as a rename
    // and Escape can lead back to Home.
    void OpenRename() {
        PlayLines("set player past \n scene FrontEnd \n wait screen Home");
        UIScreen_EnterName::SetIsRenaming();
        PlayLines("go to screen EnterName \n wait screen EnterName \n wait 0.5");
    }
};

}  // namespace

// The order shows in "   Ash Oath 12345": the first 12 characters are "   Ash Oath ", trimming
// leaves "Ash Oath", and the filter takes out the inner space. Trimming first would have let some
// of the digits through.
TEST_F(Naming, WhatIsTypedIsCutThenTrimmedThenFiltered) {
    const std::pair<const char*, const char*> cases[] = {{"Gravewarden", "Gravewarden"},
                                                         {"ABCDEFGHIJKLMNOP", "ABCDEFGHIJKL"},
                                                         {"   Ash Oath 12345", "AshOath"},
                                                         {"Æthel_-!9", "thel_-!9"},
                                                         {"рыцарь", ""},
                                                         {"<b>Odo", "bOdo"}};
    for (const auto& [typed, kept] : cases) EXPECT_EQ(KnightNameInput::FilterName(typed), kept) << typed;
}

TEST_F(Naming, AShortNameBecomesTheDefaultAndNoneKeepsTheOldOne) {
    OpenFirst();
    auto& input = *world.Find("EnterName").GetBelow<KnightNameInput>();
    // Three letters are enough and two are not, so "Al" gives way to the default. An empty entry
    // keeps the name from before, and only when that is empty as well does the default step in.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"Morv", "Odo", "Odo"}, {"Morv", "Al", "Aldreth"}, {"Morv", "", "Morv"}, {"", "", "Aldreth"}};
    for (const auto& [before, typed, after] : cases) {
        Profile().SetKnightName(before);
        input.ConfirmName(typed);
        EXPECT_EQ(Profile().GetKnightName(), after) << typed;
        EXPECT_TRUE(Hub().IsSaveRequested());
    }
}

TEST_F(Naming, ANameOutlastsAQuitOnTheNextScreen) {
    OpenFirst();
    PlayLines(
        "tap EnterName/Card/Name \n type Morvessa \n key Return \n wait 0.2 \n tap Done \n wait screen Customise");
    // The test asks for no save of its own before the restart, so leaving the screen with Done
    // must have seen to it.
    world.Restart();
    EXPECT_EQ(Profile().GetKnightName(), "Morvessa");
    EXPECT_TRUE(Profile().GetDoneNameEntry());
}

TEST_F(Naming, ACancelledEntryChangesNothingAndGivesTheCursorBack) {
    OpenFirst();
    // Cursor objects are removed first, hidden ones too, so the flag is tested without them and
    // starts from a known true.
    for (const auto* unused : Scenes::FindAll<ZRVirtualCursor>(Hidden::Include)) unused->Object().DestroyNow();
    ZRVirtualCursor::SetAvailable(true);
    PlayLines("tap EnterName/Card/Name \n type Morvessa \n step 2");
    EXPECT_FALSE(ZRVirtualCursor::IsAvailable());
    // Escape ends the typing but not the visit: the screen stays, and the name is still the
    // default.
    PlayLines("key Escape \n wait 0.2 \n expect screen EnterName");
    EXPECT_TRUE(ZRVirtualCursor::IsAvailable());
    EXPECT_EQ(Profile().GetKnightName(), GameDataPlayer::GetDefaultKnightName());
}

TEST_F(Naming, ATapBesideTheLineKeepsAnyNameThatIsLongEnough) {
    OpenFirst();
    // The order matters. "Bertram" is kept by the tap beside the line, and the short "Al" must
    // then leave it in place, where a confirmed "Al" would have become the default.
    for (const char* typed : {"Bertram", "Al"}) {
        PlayLines(fmt::format("tap EnterName/Card/Name \n type {} \n tap 100 560 \n wait 0.2", typed));
        EXPECT_EQ(Profile().GetKnightName(), "Bertram") << typed;
    }
}

TEST_F(Naming, OnlyTheSecondPressOfADoubleClickLeavesTheUntouchedLineOpen) {
    OpenFirst();
    // The second click comes 0.1 seconds after the first, before anything is typed, and must not
    // close the line, or "Zoe" would go nowhere.
    PlayLines(
        "mouse at EnterName/Card/Name \n mouse Left 0.05 \n wait 0.1 \n mouse Left 0.05 \n type Zoe \n key Return");
    EXPECT_EQ(Profile().GetKnightName(), "Zoe");
    PlayLines("wait 0.5 \n tap 300 454 \n wait 0.1 \n tap 300 454 \n type Odo \n key Return");
    EXPECT_EQ(Profile().GetKnightName(), "Odo");
    // With 0.6 seconds between them the taps are no double click. The second one closes the line,
    // which is why Done can be reached again.
    PlayLines("wait 0.5 \n tap 300 454 \n wait 0.6 \n tap 300 454 \n wait 0.2 \n expect reachable Done");
}

TEST_F(Naming, ACancelledRenameBringsTheOldNameBack) {
    OpenRename();
    // The new name has already been confirmed and is shown when Escape is pressed, so the cancel
    // has to restore the old one in the saved game as well as on the page.
    PlayLines("tap EnterName/Card/Name \n type Morvessa \n key Return \n wait 0.2 \n expect text Morvessa");
    PlayLines("key Escape \n wait screen Home \n expect text Aldreth \n expect saved Player.KnightName Aldreth");
    EXPECT_EQ(UIActions::GetCustomiseScreenMode(), CustomiseScreenMode::Normal);
}

TEST_F(Naming, TheNameWaitsForTheWelcomeToEndAndComesAtOnceToWhoeverIsBack) {
    PlayLines(
        "scene FrontEnd \n wait screen EnterName \n wait dialog \n wait 1 \n expect object EnterName/Card inactive \n "
        "expect object EnterName/Header/Back inactive");  // or keys would find it alone, and skip the naming
    PlayLines("hear out UJ00Welcome \n wait reachable Done");
    PlayLines("tap Done \n wait screen Customise \n wait 1");
    // The second visit has no welcome to wait for, so Done must be reachable within 3 seconds and
    // no dialog may appear.
    ZRUIScreenManager::ActivateScreen("EnterName");
    PlayLines("wait screen EnterName \n wait reachable Done within 3 \n expect no dialog");
}
