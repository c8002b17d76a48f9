#include "game/screens/knight/forge/Crafting_SourceArea.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/screens/knight/forge/ForgeAccess.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"
#include "game/screens/knight/wargear/InventoryItemList.h"

void Crafting_SourceArea::Describe(Fields<Crafting_SourceArea>& f) {
    f.Base<Component>();
    FIELD(m_sourceItemsPanel).Required();
    FIELD(m_noItemsText).Required();
    FIELD(m_parentScreen).Required();
    FIELD(m_inventoryItemList).Required();
}

void Crafting_SourceArea::OnCreated() { m_inventoryItemList->SetReceiver(this); }

void Crafting_SourceArea::CreateObjectPools() { m_inventoryItemList->CreateObjectPools(); }

void Crafting_SourceArea::DestroyObjectPools() { m_inventoryItemList->DestroyObjectPools(); }

void Crafting_SourceArea::Refresh(CraftingScreenMode mode) {
    m_sourceItemsPanel->SetActive(true);
    ItemList items = mode == CraftingScreenMode::Upgrading ? SetUpForUpgrading() : SetUpForCrafting();
    if (m_exclusions.m_excludeEquippedItems)
        std::erase_if(items, [](const ItemPtr& item) { return item->IsEquipped(); });
    m_noItemsText->Object().SetActive(items.empty());

    const ItemList placed = forge::Pipelines().GetAllSlotItems();
    std::erase_if(items, [&](const ItemPtr& item) { return std::ranges::count(placed, item) > 0; });
    m_lastItemCount = static_cast<int>(items.size());
    m_inventoryItemList->PopulateItemList(items, /*removeEquipped*/ false, /*keepScrollPosition*/ true);
}

ItemList Crafting_SourceArea::SetUpForCrafting() {
    constexpr int kItemsOfLesson = 2;
    m_inventoryItemList->SetMode(InventoryItemListMode::Crafting);
    m_inventoryItemList->EnableDragAndDrop(true);
    m_noItemsText->SetText(GameText::Get("STRDLG_NOT_ENOUGH_ITEMS_AVAILABLE_FOR_CRAFTING"));
    Inventory& inventory = GameData::GetInstance().GetInventory();
    return WargearTutorialsChecker::IsCraftingTutorialComplete()
               ? inventory.GetItemListForCrafting(/*sort*/ true, m_exclusions.m_gearScoreLimit)
               : inventory.GetWorstItems(kItemsOfLesson);
}

ItemList Crafting_SourceArea::SetUpForUpgrading() {
    const bool anyRequirements = forge::Advisor().GetNumRequirementsRemaining() > 0;
    m_inventoryItemList->SetMode(anyRequirements ? InventoryItemListMode::UpgradingForRequirements
                                                 : InventoryItemListMode::UpgradingNoRequirements);
    m_inventoryItemList->EnableDragAndDrop(false);
    m_noItemsText->SetText(GameText::Get("STR_NO_ITEMS_FOR_UPGRADING"));
    return GameData::GetInstance().GetInventory().GetItemListForUpgrading(/*sort*/ true, m_exclusions.m_gearScoreLimit,
                                                                          anyRequirements);
}

void Crafting_SourceArea::OnItemSelected(InventoryItemListEntry& entry) { m_parentScreen->OnItemSelected(entry); }

void Crafting_SourceArea::OnItemScrapStart(InventoryItemListEntry& entry) { m_parentScreen->OnItemScrapStart(entry); }

void Crafting_SourceArea::OnItemScrapped(InventoryItemListEntry& entry) { m_parentScreen->OnItemScrapped(entry); }

void Crafting_SourceArea::OnItemDragStart(InventoryItemListEntry& entry) { m_parentScreen->OnItemDragStart(entry); }

void Crafting_SourceArea::OnItemDragEnd(InventoryItemListEntry& entry) { m_parentScreen->OnItemDragEnd(entry); }

void Crafting_SourceArea::OnItemDragEquipped(InventoryItemListEntry& entry) {
    m_parentScreen->OnItemDroppedOnSlots(entry);
}
