#pragma once

#include "game/gamedata/hub/GameDataLevelEntryConditions.h"
#include "game/items/Forward.h"

// A requirement: a worn item that is too weak for the selected mission.
struct WargearAdvisorEvaluation {
    ItemPtr m_item;
    ItemSlotCondition m_condition;  // the easiest on the item's slot, which may be for another sub-type
    int m_itemGearScore;
};

enum class WargearAdvisorActionType {
    GoToChapter,
    GoToPatrols,
    ViewNextLockedChapter,
    GoToSupplyDrop,
    HurryPipeline,
    UpgradeItem,
    CraftNewItem,
    CollectItem,
    EquipItem,  // these two are never suggested, but the screens carry them out
    ScrapWorstItems,
    Count,
};
ENUM_NAMES(WargearAdvisorActionType, GoToChapter, GoToPatrols, ViewNextLockedChapter, GoToSupplyDrop, HurryPipeline,
           UpgradeItem, CraftNewItem, CollectItem, EquipItem, ScrapWorstItems);

// A next step that the advisor suggests.
struct WargearAdvisorAction {
    WargearAdvisorActionType m_actionType{};
    ItemPtr m_item{};                   // to collect, hurry or upgrade
    int m_pipelineOrMissionIndex = -1;  // -1: none
    int m_targetGearScore = 0;          // to upgrade or craft to
    ItemSubType m_targetSubType{};      // to craft
};
