/*
 * Gives the forge's panels their way to the shared pipelines and advisor, and hands out finished
 * items. Advisor() needs a running front end, because it uses the instance without a null check.
 */
#include "game/screens/knight/forge/ForgeAccess.h"

#include "game/gamedata/hub/GameData.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/services/platform/AchievementManager.h"
#include "game/shell/FrontEnd.h"

GameDataCrafting& forge::Pipelines() { return GameData::GetInstance().GetCraftingData(); }

WargearAdvisor& forge::Advisor() { return FrontEnd::GetInstance()->GetWargearAdvisor(); }

ItemPtr forge::Collect(int pipeline) {
    // This is asked before the conversion, which takes the item out of the pipeline. If no item
    // comes back, nothing is counted or saved.
    const bool lucky = Pipelines().GetPipeline(pipeline).IsQualityHigherThanExpected();
    ItemPtr item = Pipelines().ConvertCraftedItemToCrate(pipeline);
    if (!item) return nullptr;
    GameData& data = GameData::GetInstance();
    data.GetQuestSystem().HandleQuestEvent(EQuestEvent::CraftItem, item.get());
    AchievementManager::GetInstance().OnItemCrafted(lucky);
    data.RequestSaveGame();
    return item;
}
