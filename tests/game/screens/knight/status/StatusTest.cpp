/*
 * Tests the knight's wear and repair, and the panel that lists what a mission asks for. The
 * Repairs tests wear the knight to a given integrity, open the repair dialog from Home, and check
 * gold and integrity after paying, watching a video or backing out. Integrity runs from 0 to 1 and
 * is shared by the dialog, the gauge on Home and the battle display, so a direct change to it must
 * show up after a few frames. The Overview test needs no session: it loads the panel by itself and
 * feeds it one set of conditions after another.
 */
#include <fmt/format.h>

#include <cmath>
#include <pugixml.hpp>

#include "engine/canvas/Image.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/items/Inventory.h"
#include "game/screens/knight/status/OverviewPanel.h"
#include "game/services/adverts/AdvertisingData.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "tests/support/EventHost.h"
#include "tests/support/FakeVideos.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace {

struct Repairs : TestGame {
    Repairs() { PlayLines("set player past RS04 \n scene FrontEnd \n wait screen Home \n earn Hard 100"); }
    // Has to be called on Home with no dialog open, since it taps the gauge there. The extra half
    // second lets the dialog settle before anything in it is tapped.
    static void Open(float integrity) {
        PlayLines(fmt::format("wear knight to {} \n tap Repairs \n wait dialog UIDialog_RepairKnight \n wait 0.5",
                              integrity));
    }
};

TEST_F(Repairs, GoldRepairsTheKnightOnceThePriceIsConfirmedAndBackingOutReturnsToTheOffer) {
    // Shown as 37% and not 38%: the percentage is cut off, so the knight never looks better than
    // it is.
    Open(0.379f);
    // The price is read while the knight is still worn, because after the repair there is no
    // damage left to price.
    const int gold = Profile().GetCurrency(ECurrencyType::Hard), price = Profile().GetStructuralIntegrityRepairCost();
    PlayLines(
        "expect text \"37%\" \n tap Repair \n wait dialog DialogDef_ConfirmSpendDialogDef \n wait 0.5 \n tap Cancel");
    PlayLines("wait dialog UIDialog_RepairKnight \n wait 0.5");
    EXPECT_LT(Profile().GetStructuralIntegrity(), 0.5f);

    PlayLines("tap Repair \n wait dialog DialogDef_ConfirmSpendDialogDef \n wait 0.5 \n tap Confirm \n wait no dialog");
    EXPECT_EQ(gold - Profile().GetCurrency(ECurrencyType::Hard), price);
    EXPECT_EQ(Profile().GetStructuralIntegrity(), 1);
    PlayLines("wait saved Player.m_structuralIntegrity 1065353216");  // the bits of 1
}

TEST_F(Repairs, OneThatIsDoneWhileThePlayerIsAskedCostsNothing) {
    Open(0.9f);
    const int gold = Profile().GetCurrency(ECurrencyType::Hard);
    PlayLines("tap Repair \n wait dialog DialogDef_ConfirmSpendDialogDef \n wait 0.5");
    // Makes the repair needless behind the open question. Confirm has to look at the knight again
    // and must not rely on what held when the question was put.
    Profile().SetStructuralIntegrity(1);
    PlayLines("tap Confirm \n wait no dialog");
    EXPECT_EQ(Profile().GetCurrency(ECurrencyType::Hard), gold);
}

TEST_F(Repairs, AWreckIsToldWhenItMayWalkAndNonsenseCountsAsAWreck) {
    Open(0.05f);
    PlayLines("expect text \"Unfit for Battle\" \n expect object Whole inactive");
    // A value that is not a number fails all comparisons, so it could slip through simple range
    // checks. It has to come back as about 0.1, low enough for a wreck, and not as a sound knight.
    Profile().SetStructuralIntegrity(std::nanf(""));
    world.Step(2);
    EXPECT_NEAR(Profile().GetStructuralIntegrity(), 0.1f, 0.01f);
    Profile().SetStructuralIntegrity(1);
    PlayLines("step 2 \n expect object Whole active \n expect object Repair inactive");
}

TEST_F(Repairs, AnEventWeakensNoKnightButItsPagesCallAWreckAWreck) {
    world.Load(R"(<object name="Canvas"><Canvas/><template src="hud/Vitals"/></object>)");
    EventHost server;
    EventHost::ChooseFor("");
    Profile().SetStructuralIntegrity(0.05f);
    world.Step(2);
    EXPECT_TRUE(world.Get<Image>("Vitals/Health/Integrity/Inner").IsEnabled());
    // The integrity stays at 0.05, so the mark on the health bar can go out for no other reason
    // than the event that begins here.
    Hub().BeginPeriodicChallenge(Hub().GetActivePeriodicChallenge()->shared_from_this());
    world.Step(2);
    EXPECT_FALSE(world.Get<Image>("Vitals/Health/Integrity/Inner").IsEnabled());
    Open(0.05f);
    PlayLines("expect text \"Unfit for Battle\"");
}

TEST_F(Repairs, AVideoRepairsAPartAndBringsTheOfferBack) {
    FakeVideos videos;
    // Percentage points of a whole knight, not of the damage: 0.30 + 0.25 = 0.55, which is checked
    // below with a little room for rounding.
    AdvertisingData::Get().RestoreIntegrityPercentage = 25;
    Open(0.3f);
    const auto takeThanks = [] {
        PlayLines("wait dialog UIDialog_AdReward \n wait 0.5 \n tap UIDialog_AdReward/Panel/Buttons/Close");
    };
    // Without a reward the offer comes back and nothing is repaired. The same dialog must then
    // accept a second try.
    videos.pays = false;
    PlayLines("tap Video \n wait dialog UIDialog_RepairKnight \n wait 0.5");
    EXPECT_LT(Profile().GetStructuralIntegrity(), 0.35f);
    videos.pays = true;
    PlayLines("tap Video");
    takeThanks();
    PlayLines("wait dialog UIDialog_RepairKnight \n wait 0.5 \n key Escape \n wait no dialog \n wait 0.5");
    EXPECT_NEAR(Profile().GetStructuralIntegrity(), 0.55f, 0.02f);

    Open(0.3f);
    videos.pays = false;
    PlayLines("tap Video \n wait dialog UIDialog_RepairKnight \n wait 0.5");
    // The reward is given although no video is running any more. The repair counts at once, but
    // the thanks wait until the open dialog has been closed.
    videos.videoRewarded.Emit("");  // later than the player left
    EXPECT_NEAR(Profile().GetStructuralIntegrity(), 0.55f, 0.02f);
    PlayLines("key Escape");
    takeThanks();
    // After a late reward the offer is not brought back, unlike after a video that was watched to
    // its end.
    PlayLines("wait 0.5 \n expect no dialog");
}

TEST_F(Repairs, TheGaugeWarnsOnlyWhenTheKnightCannotWalk) {
    PlayLines("wear knight to 0.1 \n wait 0.5 \n expect object Repairs/Warning active");
    PlayLines("wear knight to 0.6 \n wait 0.5 \n expect object Repairs/Warning inactive");
    // The ring is filled by the integrity itself, so 0.6 fills six tenths of it.
    EXPECT_NEAR(world.Get<Image>("Repairs/Ring").FillAmount(), 0.6f, 0.01f);
}

// Both columns, with "/" for the end of a line, "+" for a tick and "-" for a cross.
std::string Listed(TestWorld& world, const char* column) {
    std::string text = world.Get<TextLabel>(std::string("OverviewPanel/") + column).Text();
    const auto replace = [&](const std::string& from, const std::string& to) {
        // Searches on from the place of the last replacement, so the new text must not contain the
        // old one, or the loop would not end.
        for (size_t at = 0; (at = text.find(from)) != text.npos;) text.replace(at, from.size(), to);
    };
    replace(GameText::GetCheckBoxString(ECheckBoxState::Tick), "+");
    replace(GameText::GetCheckBoxString(ECheckBoxState::Cross), "-");
    replace("\n", "/");
    return text;
}

TEST(Overview, ListsWhatAMissionAsksForAndWhetherTheKnightHasIt) {
    // The knight owns a Crucible Cannon and a Helm, both made with 10. With 30 and 8 asked of the
    // cannons, the second is met and stands alone. With 30 and 90 neither is met, so both are
    // listed with OR between them. Armour has no such choice: the Helm is ticked at 8 and the
    // missing Breastplate crossed at 900.
    const struct {
        const char* conditions;
        const char* labels;
        const char* values;
    } cases[] = {
        {"", "", ""},
        {R"(BattleCannon="30" ThermalCannon="8")", "//<u>Cannon</u>/Crucible Cannon", "///8+"},
        {R"(BattleCannon="30" ThermalCannon="90")", "//<u>Cannon</u>/Gatebreaker/OR/Crucible Cannon", "///30-//90-"},
        {R"(Helm="8" Chest="900")", "//<u>Other</u>/Helm/Breastplate", "///8+/900-"},
    };
    ItemWorld world;
    world.Give(MakeItem(ItemSubType::ThermalCannon, 10));
    world.Give(MakeItem(ItemSubType::Helm, 10));
    world.Load(R"(<object name="Canvas"><Canvas/><template src="knight/OverviewPanel"/></object>)");
    UIActions::SetWargearScreenMode(WargearScreenMode::Deploy);
    UIActions_Missions::SetCurrentMission(0);
    UIActions_Missions::SetSelectedChallengeIndex(0);
    // Refers to the game's own record, so assigning to it in the loop changes what the panel
    // reads. It has to be the challenge that was selected above, mission 0 and index 0.
    auto& conditions =
        const_cast<GameDataLevelEntryConditions&>(GameDataUnlocking::GetChallenge(0, 0)->GetEntryConditions());
    for (const auto& c : cases) {
        pugi::xml_document document;
        document.load_string(fmt::format("<Conditions {}/>", c.conditions).c_str());
        conditions = GameDataLevelEntryConditions(document.first_child());
        world.Get<OverviewPanel>("OverviewPanel").Refresh();
        const std::string labels = Listed(world, "Values/Labels"), values = Listed(world, "Values");
        // Cuts off the heading up to the first colon. Without a colon, npos + 1 wraps to 0 and the
        // whole text is compared.
        EXPECT_EQ(labels.substr(labels.find(':') + 1), c.labels);
        // Drops everything up to the first tick or cross, which belongs to a line above the
        // conditions. A column of "5+///8+" would leave "///8+".
        EXPECT_EQ(values.substr(values.find_first_of("+-") + 1), c.values);
    }
}

}  // namespace
