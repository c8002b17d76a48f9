/*
 * Gives the action tests a signed-in player in the front end and short helpers for what they do
 * there: visit screens, close dialogs and own a certain number of items. The helpers are static
 * and work on the running game, so a test may open the front end again after a restart.
 */
#pragma once

#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/SessionLines.h"
#include "tests/support/SignIn.h"
#include "tests/support/TestGame.h"

// A new player on "Home", with all screens and dialogs.
struct ActionWorld : TestGame {
    void SetUp() override { OpenFrontEnd(); }
    static void OpenFrontEnd() {
        SignInToGamesService();
        PlayLines("set player past \n scene FrontEnd \n wait screen Home");
    }

    static void Visit(std::initializer_list<std::string> screens) {
        for (const std::string& screen : screens) {
            UIActions::GoToScreen(screen);
            PlayLines("wait screen " + screen);
        }
    }
    static std::string BackOf(std::string_view screen) {
        return ZRUIScreenManager::GetInstance().GetBackScreen(screen);
    }

    static void ExpectAndClose(const std::string& dialog) {
        PlayLines("wait dialog " + dialog);
        ZRUIDialogManager::CloseCurrentDialogWrapper();
    }
    static void ExpectNoDialog() { EXPECT_FALSE(ZRUIDialogManager::IsDialogActiveOrQueued()); }

    // Brings the inventory to exactly count items besides crates, by adding plain ones or by
    // taking away the worst.
    static void OwnItems(int count) {
        Inventory& inventory = Hub().GetInventory();
        while (inventory.GetNumNonCrates() < count) inventory.AddItem(MakeItem(ItemSubType::Brennet, 1));
        while (inventory.GetNumNonCrates() > count) inventory.RemoveItem(inventory.GetWorstItems(1).at(0));
        // Works out the limit status for the new count, so that tests don't start from a stale
        // one.
        inventory.UpdateLimitStatus();
    }
};
