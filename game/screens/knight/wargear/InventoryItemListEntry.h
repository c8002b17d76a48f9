#pragma once

#include <array>

#include "engine/math/Color.h"
#include "game/foundation/runtime/ZRPoolable.h"
#include "game/items/Forward.h"

class Image;
class InventoryItemList;
class ItemUpgradeDots;
class TextLabel;
class WargearSlotNotification;
class ZRUIHoldableScreenButton;
class ZRUIScreenButton;

// What the rows of a list of items show, as flags, and the sets of them that the screens use.
enum class InventoryItemListMode {
    RequirementsWarning = 1,    // what fails the selected mission's entry conditions is in the warning colour
    ScrappingAllowed = 2,       // spare items have a scrap button
    DisplayNew = 4,             // new items have a badge
    ShowComparisonArrows = 16,  // arrows compare the item with the worn one
    ShowUpgradeDots = 32,
    ShowCategories = 64,         // headings stand between the rows
    ShowUpgradesCategory = 128,  // what an upgrade would make good enough for the mission has a heading of its own
    HighlightSelected = 256,     // the selected row has a frame

    Rewards = 0,
    WargearNoRequirements = ScrappingAllowed | DisplayNew | ShowComparisonArrows | ShowUpgradeDots,
    WargearWithRequirements = WargearNoRequirements | RequirementsWarning,
    Crafting = ScrappingAllowed | DisplayNew | ShowCategories,
    UpgradingForSpecificRequirement = ScrappingAllowed | DisplayNew | HighlightSelected,
    UpgradingNoRequirements = UpgradingForSpecificRequirement | ShowUpgradeDots | ShowCategories,
    UpgradingForRequirements = UpgradingNoRequirements | ShowUpgradesCategory,
};

// A row of a list of items: name, gear score, how it compares with what is worn, and a button to hold for scrapping it.
// Its list hands what happens to it on to the screen.
class InventoryItemListEntry : public ZRPoolable {
public:
    static void Describe(Fields<InventoryItemListEntry>& f);
    static bool CheckModeFlag(InventoryItemListMode mode, InventoryItemListMode flag) {
        return static_cast<int>(mode) & static_cast<int>(flag);
    }

    // `equippedItem` is what it is compared with, and may be none.
    virtual void ShowItem(ItemPtr item, const ItemPtr& equippedItem, InventoryItemListMode mode, bool selected);
    virtual void SetSelected(bool selected, bool highlight);

    const ItemPtr& GetItem() const { return m_item; }
    bool GetWasSeen() const { return m_wasSeen; }
    void SetWasSeen(bool seen) { m_wasSeen = seen; }
    ZRUIScreenButton* GetMainButton() const { return m_mainButton; }
    ZRUIHoldableScreenButton* GetScrapButton() const { return m_scrapButton; }

    // What its buttons call, and, for the last three, its list and the proxy that is dragged in its place.
    void OnPressed();
    void OnCancel();
    void OnScrapStarted();
    void OnScrap();
    void EndScrap();
    void OnDragStart();
    void OnDragEquip();
    void OnDragEnd();

    void OnReturnToPool() override;

private:
    void ShowNewBadge(InventoryItemListMode mode);
    void ShowComparison(const ItemPtr& equippedItem, Color neutralColor);
    void ShowScrapButton(InventoryItemListMode mode);
    void ForgetNew();

    Ref<TextLabel> m_nameLabel;
    Ref<TextLabel> m_gearScoreLabel;
    Ref<SceneObject> m_selectedFrame;
    Ref<Image> m_iconBG, m_icon;
    Ref<Image> m_pvpFlames;
    Ref<ZRUIScreenButton> m_mainButton;
    Ref<ZRUIHoldableScreenButton> m_scrapButton;
    Ref<InventoryItemList> m_itemList;
    std::array<Ref<Image>, 3> m_comparisonArrows;
    Ref<ItemUpgradeDots> m_upgradeDots;
    Ref<SceneObject> m_equippedMarker;
    Ref<WargearSlotNotification> m_newItemBadge;

    ItemPtr m_item;
    bool m_wasSeen = false;
};

// The row of the wargear screen.
class WargearItemListEntry final : public InventoryItemListEntry {
public:
    static void Describe(Fields<WargearItemListEntry>& f);
};

// The row of the forge.
class CraftingItemListEntry final : public InventoryItemListEntry {
public:
    static void Describe(Fields<CraftingItemListEntry>& f);
};
