#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/input/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "game/foundation/runtime/ZRPoolable.h"
#include "game/items/Forward.h"
#include "game/screens/knight/wargear/InventoryItemListEntry.h"

class IInventoryItemListParent;
class ItemScrapper;
class ParticleEmitter;
class ScrollArea;
class TextLabel;
class UIRect;

// The scrolling list of the player's items. A row can be pulled out over one edge and onto the knight. Its own object
// is the area on which its rows are pulled, and lies below the scroll area.
class InventoryItemList : public Component, public IBeginDragHandler, public IDragHandler, public IEndDragHandler {
public:
    enum class ItemDragDirections { None, LeftEdge, RightEdge };
    friend ENUM_NAMES(ItemDragDirections, None, LeftEdge, RightEdge);
    enum class SubHeadings { Upgradeable, EquippedWeapon, EquippedArmour, UnequippedWeapon, UnequippedArmour, Count };

    static constexpr int DefaultNumListEntryObjectsInPool = 10;
    static constexpr int DefaultNumSubHeadersInPool = 5;

    static void Describe(Fields<InventoryItemList>& f);

    // From the owner's entry until its exit.
    void CreateObjectPools();
    void DestroyObjectPools();
    void MakeRowsAhead(int count) const;  // a few at each call until there are so many: a long list then opens at once

    void SetMode(InventoryItemListMode mode) { m_mode = mode; }
    void SetReceiver(IInventoryItemListParent* receiver) { m_receiver = receiver; }  // which outlives the list
    // In the order given. With `removeEquipped`, what is worn leaves `items`, but is still what all are compared with.
    // The place stays when at most one item has come or gone.
    void PopulateItemList(ItemList& items, bool removeEquipped, bool keepScrollPosition);
    void ClearItemList();
    int GetNumRows() const { return static_cast<int>(m_rows.size()); }

    void Select(const ItemPtr& item);
    bool SelectByItem(const ItemPtr& item);  // as a tap on its row; for none, on the first row
    void SteerToFirstRow();                  // for a player without a pointer
    bool IsItemSelected(const ItemPtr& item) const { return m_selectedItem == item; }
    Vec3 LastSelectedWorldPos() const { return m_lastSelectedWorldPos; }
    void ClearNewFlags();  // of the items that the player has seen

    void EnableDragAndDrop(bool enable) { m_dragAndDropEnabled = enable; }
    void EnableListScrolling(bool enable);
    void TemporarilyWidenScrollRect();  // makes room for a row that is being pulled
    void ReturnScrollRectToRegularWidth();
    void EndItemSlide();  // the row that is being pulled slides back
    void EndScrapItem(InventoryItemListEntry& entry);
    void ShowScrapped(const InventoryItemListEntry& entry);  // sparks and a crunch, before the item goes

    // What the rows tell.
    virtual void OnItemDeselected(InventoryItemListEntry& entry);
    virtual void OnItemEquipped(InventoryItemListEntry& entry);
    virtual void OnItemDragStart(InventoryItemListEntry& entry);
    virtual void OnItemDragEnd(InventoryItemListEntry& entry);
    void OnItemSelected(InventoryItemListEntry& entry);
    void OnItemScrapStart(InventoryItemListEntry& entry);
    void OnItemScrapped(InventoryItemListEntry& entry);

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame(float dt) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    struct SubHeader {
        SubHeadings heading;
        int itemIndex;  // of the item before which it stands
    };
    // A row that follows the finger sideways. Fractions of the list's width, towards the edge where it comes out.
    struct Grab {
        Ref<SceneObject> row;
        float start = 0;
        float current = 0;
    };

    void SetUpRow(InventoryItemListEntry& row, const ItemPtr& item, const ItemPtr& equippedItem);
    void ReturnToPool(SceneObject& child);
    void AddSubHeadings(const ItemList& items);
    void KeepScrollPosition(float contentY);
    void SetSeenFlagsForDisplayedItems();

    void StartItemSlide(const PointerEvent& event);
    void UpdateItemSlide(const PointerEvent& event);
    void PullGrabbedRow(float dt);
    float PointerFraction(const PointerEvent& event) const;
    void ModifyScrollRectWidth(float factor);
    bool CanPullRows() const { return m_dragAndDropEnabled && !m_isScrapHeld; }
    void EndScrapHold();
    void HandOverToScrollArea(PointerEvent& event);

    Ref<UIRect> m_listParent;  // holds the rows, headings and both templates
    Ref<InventoryItemListEntry> m_entryTemplate;
    Ref<SceneObject> m_subHeaderTemplate;  // may be none
    Ref<ScrollArea> m_scrollRect;
    Ref<ItemScrapper> m_itemScrapper;    // may be none
    Ref<ParticleEmitter> m_scrapSparks;  // may be none; they fly from the row that is gone
    ItemDragDirections m_dragDirection = ItemDragDirections::None;
    float m_grabNudgeDistance = 30;  // canvas units, as soon as a row is grabbed
    float m_grabSlideDistance = 50;  // canvas units more, at the edge
    float m_grabAnimSpeed = 17;      // share of the way, per second

    InventoryItemListMode m_mode = InventoryItemListMode::Rewards;
    IInventoryItemListParent* m_receiver = nullptr;
    std::vector<Ref<InventoryItemListEntry>> m_rows;  // filled ones, from the top
    ItemPtr m_selectedItem;
    Vec3 m_lastSelectedWorldPos;
    bool m_dragAndDropEnabled = true;
    bool m_isScrapHeld = false;  // no row is pulled meanwhile
    float m_directionSign = 1;
    std::optional<int> m_gestureFinger;  // that pulls or scrolls through this list
    Grab m_grab;
    bool m_dragAndDropStarted = false;
    bool m_scrollRectWidened = false;
};

// A heading between the rows.
class SubHeaderListEntry final : public ZRPoolable {
public:
    static void Describe(Fields<SubHeaderListEntry>& f);

    void SetTitle(std::string_view textId);

private:
    Ref<TextLabel> m_title;
};
