#pragma once

#include "engine/scene/Component.h"
#include "game/items/Forward.h"
#include "game/screens/knight/wargear/IInventoryItemListParent.h"

class InventoryItemList;
class TextLabel;
class UIScreen_Crafting;
enum class CraftingScreenMode;

// The player's items beside the forge: those that may be melted down, or those that can still be upgraded.
class Crafting_SourceArea final : public Component, public IInventoryItemListParent {
public:
    struct Exclusions {
        int m_gearScoreLimit = 0;  // stronger items are not listed
        bool m_excludeEquippedItems = false;
    };

    static void Describe(Fields<Crafting_SourceArea>& f);

    // From the screen's entry until its exit.
    void CreateObjectPools();
    void DestroyObjectPools();

    void SetExclusions(const Exclusions& exclusions) { m_exclusions = exclusions; }
    void Refresh(CraftingScreenMode mode);
    int GetLastItemCount() const { return m_lastItemCount; }
    InventoryItemList& GetList() const { return *m_inventoryItemList; }

    void OnCreated() override;
    void OnItemSelected(InventoryItemListEntry& entry) override;
    void OnItemDeselected(InventoryItemListEntry&) override {}
    void OnItemScrapStart(InventoryItemListEntry& entry) override;
    void OnItemScrapped(InventoryItemListEntry& entry) override;
    void OnItemDragStart(InventoryItemListEntry& entry) override;
    void OnItemDragEnd(InventoryItemListEntry& entry) override;
    void OnItemDragEquipped(InventoryItemListEntry& entry) override;

private:
    ItemList SetUpForCrafting();
    ItemList SetUpForUpgrading();

    Ref<SceneObject> m_sourceItemsPanel;
    Ref<TextLabel> m_noItemsText;
    Ref<UIScreen_Crafting> m_parentScreen;
    Ref<InventoryItemList> m_inventoryItemList;

    Exclusions m_exclusions;
    int m_lastItemCount = -1;  // none yet
};
