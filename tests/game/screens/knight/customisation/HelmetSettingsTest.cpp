/*
 * Presses the buttons of the helmet page and compares what is worn, paid and stored before and
 * after. The fixture takes a player past the opening and adds 1000 hard currency, and each test
 * loads the panel from a template with its own list of style ids. A press raises the click signal
 * directly, and a scripted tap answers the dialog that may follow. Shapes are read back from the
 * wargear manager, lens colours from the preferences and prices from the profile, so what is
 * checked is the lasting result and not the panel's own picture of it.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <set>

#include "engine/app/Engine.h"
#include "engine/core/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Button.h"
#include "game/items/look/WargearManager.h"
#include "game/screens/knight/customisation/UIHelmetSettingsSwitcher.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "tests/support/FakeBackEnd.h"
#include "tests/support/SessionLines.h"
#include "tests/support/Shop.h"
#include "tests/support/TestGame.h"

namespace {

using testing::HasSubstr;

struct HelmetSettings : TestGame {
    HelmetSettings() {
        PlayLines("set player past \n scene FrontEnd \n wait screen Home");
        Profile().AddCurrency(1000, ECurrencyType::Hard);
    }
    // The old panel goes before the next one is loaded, so a test can open the page several times
    // without two of them in the world. The list is written into the template as the component's
    // own field, which is how a test decides what can be drawn.
    void Open(std::string_view styles = "NONE AT1 AT1_M AT1_Q AT1_C AT1_D AT10") {
        if (panel) panel->DestroyNow();
        panel = &world.Load(fmt::format(
            R"(<template src="customisation/HelmetSettings"><UIHelmetSettingsSwitcher><m_helmetIDList>{}</m_helmetIDList></UIHelmetSettingsSwitcher></template>)",
            styles));
    }
    Button& ButtonOf(std::string_view name) const {
        return *panel->FindChild("Buttons")->FindChild(name)->Get<Button>();
    }
    // No pointer and no hit test is involved, so a test can also press a button that is switched
    // off and see that still no dialog comes.
    void Press(std::string_view name) const { ButtonOf(name).onClick.Emit(); }
    // Fits only presses that ask for a price, because the script waits for a dialog. With the
    // monthly pass the shape changes without one, and Press is used alone.
    void Buy(std::string_view name) const {
        Press(name);
        PlayLines("wait dialog \n wait 0.5 \n tap ButtonA \n wait no dialog");
    }
    static std::string Worn() { return WargearManagers::Get(KnightInstance::Player).GetEquippedHelmModelID(); }
    static int Gold() { return Profile().GetCurrency(ECurrencyType::Hard); }

    Ref<SceneObject> panel;
};

}  // namespace

TEST_F(HelmetSettings, AShapeThatIsPaidForIsAlwaysAnother) {
    Open();
    std::set<std::string> seen;
    // All 30 purchases come out of the purse filled in the fixture, with no refill. If the draw is
    // even among the shapes not worn, one given shape stays unseen in 30 draws only about once in
    // five thousand runs, so the set below can be compared exactly.
    for (int i = 0; i < 30; ++i) {
        const std::string before = Worn();
        const int gold = Gold();
        Buy("Switch");
        EXPECT_NE(Worn(), before);
        EXPECT_LT(Gold(), gold);
        seen.insert(Worn());
        if (i % 5 == 0) Open();  // it knows what is worn when it is shown anew
    }
    // AT10 and NONE are in the default list too, but money must never bring them. AT10 turns up in
    // the test of the pass.
    EXPECT_EQ(seen, (std::set<std::string>{"AT1", "AT1_M", "AT1_Q", "AT1_C", "AT1_D"}));
}

TEST_F(HelmetSettings, WithNothingToDrawTheButtonIsOff) {
    const std::string before = Worn();
    // Leaving out NONE and AT10, the three lists offer nothing, nothing and AT1 alone. A single
    // shape is therefore not enough for a draw.
    for (const char* styles : {"NONE", "NONE AT10", "NONE AT1 AT10"}) {
        Open(styles);
        EXPECT_EQ(ButtonOf("Switch").IsInteractable(), false) << styles;
        Press("Switch");
        PlayLines("expect no dialog");
    }
    PlayLines("set livery LP44 \n wait 0.1");  // with a helm of its own
    // The default list has five shapes to draw, so it is the livery that switches the button off
    // this time.
    Open();
    EXPECT_EQ(ButtonOf("Switch").IsInteractable(), false);
    EXPECT_EQ(Worn(), before);
}

TEST_F(HelmetSettings, ThePassWalksThroughAllOfThemAndResetBringsTheHelmsOwn) {
    const std::string own = Worn();
    HoldMonthlyPass();
    Open();
    const int gold = Gold();
    std::vector<std::string> seen;
    for (int i = 0; i < 7; ++i) {
        Press("Switch");
        seen.push_back(Worn());
    }
    // Seven presses give six different ids, so exactly one id comes twice, and the next line shows
    // that it is not AT10.
    EXPECT_EQ(std::set<std::string>(seen.begin(), seen.end()).size(), 6);
    EXPECT_EQ(std::ranges::count(seen, "AT10"), 1);
    Press("Reset");
    EXPECT_EQ(Worn(), own);
    EXPECT_EQ(Gold(), gold);
    EXPECT_TRUE(Hub().IsSaveRequested());
    // The pass is still held, so this shows that the livery outweighs even the pass.
    PlayLines("set livery LP44 \n wait 0.1");  // which would hide them all
    Open();
    EXPECT_FALSE(ButtonOf("Switch").IsInteractable());
}

// Reset swaps between the helm's own shape and the one bought. The third press leaves the own
// shape on while the panel is replaced, so the bought one has to be remembered outside the panel
// for the fourth press to find it.
TEST_F(HelmetSettings, ASecondPressOnResetBringsBackWhatWasPaidForAlsoOnAnotherVisit) {
    const std::string own = Worn();
    Open();
    Buy("Switch");
    const std::string bought = Worn();
    Press("Reset");
    EXPECT_EQ(Worn(), own);
    Press("Reset");
    EXPECT_EQ(Worn(), bought);
    Press("Reset");
    Open();
    Press("Reset");
    EXPECT_EQ(Worn(), bought);
}

TEST_F(HelmetSettings, NobodyPaysForTheShapeThatResetBringsBack) {
    // Only AT1_M and AT1_Q can be drawn for money. After a reset the helm's own shape is worn
    // although one of the two is already paid for, so the purchase must give the other. An even
    // draw that looked only at what is worn would pass all five rounds once in 32 runs.
    Open("NONE AT1_M AT1_Q AT10");
    Buy("Switch");
    for (int i = 0; i < 5; ++i) {
        const std::string before = Worn();
        Press("Reset");
        Buy("Switch");
        EXPECT_NE(Worn(), before);
    }
}

TEST_F(HelmetSettings, OthersMeetTheNewShapeAtOnce) {
    HoldMonthlyPass();
    Open();
    // Made after the panel has opened, so a send caused by the opening cannot set the flag and the
    // press has to.
    struct Server : FakeBackEnd {
        void TriggerKnightProfileSend() override { isSent = true; }
        bool isSent = false;
    } server;
    Press("Switch");
    EXPECT_TRUE(server.isSent);
}

TEST_F(HelmetSettings, LensesChangeOnceTheyArePaidFor) {
    Open();
    for (const auto& [button, colour] :
         {std::pair{"Orange", "ORANGE"}, {"Blue", "BLUE"}, {"Green", "GREEN"}, {"Purple", "PURPLE"}}) {
        Press(button);
        // ButtonB refuses the first offer, which must leave the stored colour alone. Only the
        // second round, answered with ButtonA, may change it.
        PlayLines("wait dialog \n wait 0.3 \n tap ButtonB \n wait no dialog");
        EXPECT_NE(Preferences::GetString(WargearManager::c_helmetLensColourKey), colour);
        Buy(button);
        EXPECT_EQ(Preferences::GetString(WargearManager::c_helmetLensColourKey), colour);
        // The file is read as well as the value in memory, so the colour must be written out with
        // the purchase and not at some later moment.
        EXPECT_THAT(Files::Read(Engine::Instance().DataFolder() + "/preferences.txt").value(), HasSubstr(colour));
        Press(button);
        PlayLines("wait 0.3 \n expect no dialog");  // it is worn already
    }
}

TEST_F(HelmetSettings, WhatIsPaidForFromTheShopIsWornAsWell) {
    // With an empty purse the confirmed purchase cannot be paid and leads on to the dialog about
    // insufficient currency.
    Profile().SubtractCurrency(Gold(), ECurrencyType::Hard);
    const std::string before = Worn();
    for (const char* button : {"Switch", "Green"}) {
        Open();
        Press(button);
        PlayLines("wait dialog \n wait 0.5 \n tap ButtonA \n wait dialog UIDialog_InsufficientCurrency \n wait 0.3");
        ZRUIDialogManager::CloseCurrentDialogWrapper();  // as the button that buys a pack does
        PlayLines("wait no dialog");
        // The page is gone before the currency arrives, so the waiting purchase must be finished
        // without the panel that began it.
        panel->DestroyNow();
        Profile().AddCurrency(1000, ECurrencyType::Hard);
        UIActions::PurchaseCompleted();
        // The purse was empty before exactly 1000 was added, so anything less means that the
        // waiting purchase has been paid.
        EXPECT_LT(Gold(), 1000);
        Profile().SubtractCurrency(Gold(), ECurrencyType::Hard);
    }
    EXPECT_NE(Worn(), before);
    EXPECT_EQ(Preferences::GetString(WargearManager::c_helmetLensColourKey), "GREEN");
}
