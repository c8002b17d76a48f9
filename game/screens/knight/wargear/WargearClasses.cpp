#include "engine/data/ClassRegistry.h"
#include "game/screens/knight/wargear/DestroyItemChecker.h"
#include "game/screens/knight/wargear/DraggableInventoryItem.h"
#include "game/screens/knight/wargear/InventoryItemList.h"
#include "game/screens/knight/wargear/ItemCompareLayout.h"
#include "game/screens/knight/wargear/ItemComparison.h"
#include "game/screens/knight/wargear/ItemScrapper.h"
#include "game/screens/knight/wargear/ItemUpgradeDots.h"
#include "game/screens/knight/wargear/UIScrapCompleteNotification.h"
#include "game/screens/knight/wargear/UIScreen_ViewKnight.h"
#include "game/screens/knight/wargear/UIScreen_Wargear.h"
#include "game/screens/knight/wargear/UpgradingItemStats.h"
#include "game/screens/knight/wargear/WargearAdvisorHotlinks.h"
#include "game/screens/knight/wargear/WargearHotlinks.h"
#include "game/screens/knight/wargear/WargearItemInfoPanel.h"
#include "game/screens/knight/wargear/WargearItemSlotButton.h"
#include "game/screens/knight/wargear/WargearRequirements.h"
#include "game/screens/knight/wargear/WargearSlotNotification.h"
#include "game/screens/knight/wargear/WargearStatPanelGlow.h"

void RegisterWargearClasses() {
    ClassRegistry::Add<CraftingItemListEntry>();
    ClassRegistry::Add<DestroyItemChecker>();
    ClassRegistry::Add<DraggableInventoryItem>();
    ClassRegistry::Add<InventoryItemList>();
    ClassRegistry::Add<InventoryItemListEntry>();
    ClassRegistry::Add<ItemCompareLayout>();
    ClassRegistry::Add<ItemComparison>();
    ClassRegistry::Add<ItemInfoPanel>();
    ClassRegistry::Add<ItemScrapper>();
    ClassRegistry::Add<ItemUpgradeDots>();
    ClassRegistry::Add<SubHeaderListEntry>();
    ClassRegistry::Add<UIScrapCompleteNotification>();
    ClassRegistry::Add<UIScreen_ViewKnight>();
    ClassRegistry::Add<UIScreen_Wargear>();
    ClassRegistry::Add<UpgradingItemStats>();
    ClassRegistry::Add<WargearAdvisorHotlinks>();
    ClassRegistry::Add<WargearHotlinks>();
    ClassRegistry::Add<WargearIconList>();
    ClassRegistry::Add<WargearItemInfoPanel>();
    ClassRegistry::Add<WargearItemListEntry>();
    ClassRegistry::Add<WargearItemSlotButton>();
    ClassRegistry::Add<WargearItemWarning>();
    ClassRegistry::Add<WargearOverallSlot>();
    ClassRegistry::Add<WargearRequirements>();
    ClassRegistry::Add<WargearSlotNotification>();
    ClassRegistry::Add<WargearStatPanelGlow>();
}
