/*
 * Follows the advice of the wargear advisor and checks where each piece leads and what it says
 * about a mission. The fixture starts on the home screen with some gold, and its helpers put an
 * item straight into a pipeline or press a row made for a single piece of advice. Most tests then
 * wait in a script for the screen, dialog or text that should follow. The last one runs the
 * advisor itself on made-up requirements and looks at the area that lists them.
 */
#include <fmt/format.h>

#include "game/foundation/data/XmlUtil.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/screens/knight/forge/Crafting_AdvisorAction.h"
#include "game/screens/knight/forge/Crafting_AdvisorArea.h"
#include "game/screens/knight/forge/Crafting_ItemsToCollectNotification.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "tests/support/ItemWorld.h"
#include "tests/support/SessionLines.h"
#include "tests/support/TestGame.h"

namespace forge_advisor_test {

using Type = WargearAdvisorActionType;

struct Advice : TestGame {
    Advice() { PlayLines("set player past HB01 \n scene FrontEnd \n wait screen Home \n earn Hard 500"); }

    static GameDataCrafting& Pipelines() { return Hub().GetCraftingData(); }
    // The pipeline is unlocked before it is started, so any index can be used. With 0 seconds the
    // item is done at once, and with 5000 it stays in the making for a whole test.
    static ItemPtr Forge(int pipeline, int seconds) {
        const ItemPtr item = MakeItem(ItemSubType::Helm, 20);
        Pipelines().UnlockPipeline(pipeline);
        Pipelines().StartPipeline(pipeline, item, 10, seconds);
        return item;
    }
    // The row is loaded for this press alone, so a test can follow advice of its own making,
    // whatever the advisor would offer at that moment.
    void Press(const WargearAdvisorAction& action) {
        auto& row = *world.Load("<template src='forge/AdvisorRow'/>").Get<Crafting_AdvisorAction>();
        row.Refresh(action);
        row.Pressed();
        row.Object().Destroy();
    }
};

TEST_F(Advice, LeadsToWhereItCanBeFollowed) {
    // Occupies pipeline 1 through all the rounds below, so that the advice to hurry has something
    // to act on each time.
    const ItemPtr item = Forge(1, 5000);
    const struct Case {
        WargearAdvisorAction action;
        // The same advice can end differently on the two screens: from the wargear screen some of
        // it leads only as far as the forge.
        const char *fromForge, *fromWargear;  // what follows there
    } cases[] = {
        {{.m_actionType = Type::GoToPatrols, .m_pipelineOrMissionIndex = Hub().GetLevelIndexByID("PL01")},
         "wait screen CampaignMap \n wait reachable MissionButtonPL01",
         "wait screen Crafting"},
        {{.m_actionType = Type::GoToSupplyDrop}, "wait screen SupplyDrops", "wait screen Crafting"},
        {{.m_actionType = Type::UpgradeItem, .m_item = item},
         "expect text \"Ore makes an item stronger.\"",
         "wait text \"Ore makes an item stronger.\""},
        {{.m_actionType = Type::CraftNewItem, .m_pipelineOrMissionIndex = 0, .m_targetSubType = ItemSubType::Legs},
         "wait text \"To be forged\"",
         "wait screen Crafting"},
        {{.m_actionType = Type::HurryPipeline, .m_item = item, .m_pipelineOrMissionIndex = 1},
         "wait dialog \n wait 0.5 \n tap Cancel \n wait no dialog",
         "wait text \"Forging: \""},
    };
    // Five pieces of advice from two screens make ten rounds. Each ends on the home screen, so the
    // next one enters its screen afresh.
    for (const Case& test : cases)
        for (const bool inForge : {true, false}) {
            SCOPED_TRACE(fmt::format("{} {}", EnumName(test.action.m_actionType), inForge));
            const char* screen = inForge ? "Crafting" : "Wargear";
            PlayLines(fmt::format("go to screen {0} \n wait screen {0} \n wait 0.3", screen));
            Press(test.action);
            PlayLines(inForge ? test.fromForge : test.fromWargear);
            PlayLines("wait 0.5 \n go to screen Home \n wait screen Home");
        }
}

TEST_F(Advice, AForgedItemIsCountedAndCollectedFromTheWargearScreen) {
    Forge(0, 0), Forge(1, 0);
    // Both items were done at once, so the screen has to show 2.
    PlayLines("set quest progress_first_craft \n go to screen Wargear \n wait screen Wargear \n wait text 2");
    Press({.m_actionType = Type::CollectItem, .m_item = Pipelines().GetPipelineItem(0), .m_pipelineOrMissionIndex = 0});
    // Collecting empties the pipeline, and the item goes on to be opened as a crate, which also
    // completes the quest.
    EXPECT_TRUE(Pipelines().GetPipeline(0).IsIdle());
    PlayLines("wait screen OpenSalvage \n expect quest done Progress");
}

TEST_F(Advice, TheKnightsPageTellsOfAnItemThatIsDoneWhileItIsOpen) {
    PlayLines("go to screen ViewKnight \n wait screen ViewKnight");
    // The item is finished only after the page has opened, so the badge must be switched on by the
    // open page itself.
    Forge(0, 0);
    PlayLines("wait 0.5 \n expect object \"Tiles/ToCrafting/Notifier/Badge\" active");
}

TEST_F(Advice, SaysWhatFallsShortForTheSelectedMission) {
    pugi::xml_document conditions;
    conditions.load_string(R"(<Conditions Legs="55" Helm="70"/>)");
    // The getter gives a const reference, hence the cast to write two requirements over the
    // mission's own. This is done before the advisor is activated, so it works with these.
    const_cast<GameDataLevelEntryConditions&>(Level("RS01").GetChallenge(0)->GetEntryConditions()) =
        GameDataLevelEntryConditions(conditions.document_element());
    UIActions_Missions::SetCurrentMission(Hub().GetLevelIndexByID("RS01"));
    UIActions_Missions::SetSelectedChallengeIndex(0);
    WargearAdvisor& advisor = FrontEnd::GetInstance()->GetWargearAdvisor();
    advisor.Activate();
    // The advisor is brought up to date before the area is, because the area shows the
    // requirements that the advisor holds.
    advisor.Refresh(true);

    auto& area =
        *world.Load("<object><Canvas/><template src='forge/AdvisorArea'/></object>").GetBelow<Crafting_AdvisorArea>();
    area.Refresh();
    EXPECT_EQ(world.Find("AdvisorArea/Requirements/View/List").ChildCount(), 2);
    // Index 1 is the second of the two rows, and the advisor must now name the same one as its
    // current requirement.
    area.SelectRequirement(1);
    EXPECT_EQ(advisor.GetCurrentRequirementItem(), advisor.GetRequirementItem(1));
    EXPECT_GT(world.Find("AdvisorArea/Actions/View/List").ChildCount(), 0);
}

}  // namespace forge_advisor_test
