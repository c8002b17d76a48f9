/*
 * Explains why nothing can be crafted and offers the advisor's suggestions where they can help. It
 * also holds the shared route from a suggestion to the campaign map, which the advisor rows use.
 */
#include "game/screens/knight/forge/Crafting_MessageArea.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/screens/knight/forge/Crafting_AdvisorAction.h"
#include "game/screens/knight/forge/ForgeAccess.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void Crafting_MessageArea::Describe(Fields<Crafting_MessageArea>& f) {
    f.Base<Component>();
    FIELD(m_messageText).Required();
    FIELD(m_actionsAreaParent).Required();
    FIELD(m_actionsScrollArea).Required();
    FIELD(m_actionsList).Required();
    FIELD(m_actionsTemplate).Required();
}

void Crafting_MessageArea::Refresh() {
    // A negative index means that no pipeline is free. If one is free, the shortage must be of
    // items, and only then are the suggestions visible.
    const bool anyFree = GameData::GetInstance().GetCraftingData().GetFirstFreePipeline() >= 0;
    m_messageText->SetText(GameText::Get(anyFree ? "STR_NOT_ENOUGH_ITEMS_FOR_CRAFTING" : "STR_NO_PIPELINES_AVAILABLE"));
    m_actionsAreaParent->SetActive(anyFree);
    Crafting_AdvisorAction::ShowSuggestions(forge::Advisor(), *m_actionsTemplate, *m_actionsList);
    m_actionsScrollArea->SetVerticalPosition(1);
}

void Crafting_MessageArea::GoToSuggestedMission(int missionIndex) {
    constexpr std::string_view kMap = "CampaignMap";
    // The mission is chosen before the map opens. For an unknown index the map still opens, just
    // without a choice made here.
    if (const GameDataLevel* level = GameData::GetInstance().GetLevel(missionIndex))
        UIScreen_CampaignMap::SelectMissionBeforeEnter(level->GetID(), false, false);  // which turns to its page
    forge::Advisor().Deactivate();
    UIActions::GoToScreen(kMap);
    // Going back from the map then leads to the home screen and not to the forge.
    ZRUIScreenManager::GetInstance().SetBackScreen(kMap, ZRUIScreenManager::HOME_SCREEN_ID);
}
