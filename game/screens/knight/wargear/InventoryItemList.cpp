/*
 * Keeps a scrolling column of pooled rows in step with a list of items, and turns a sideways pull
 * on a row into drag-and-drop. CreateObjectPools comes first; PopulateItemList then reuses the
 * rows already standing, takes more from the pool and puts headings between them. Rows report to
 * this list, which tells the receiver, if there is one, and updates selection, scrap hold and
 * scrolling. A gesture runs through OnBeginDrag, OnDrag and OnEndDrag, which record in m_grab how
 * far the finger has come, while OnFrame moves the row.
 */
#include "game/screens/knight/wargear/InventoryItemList.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/input/PointerEvents.h"
#include "engine/input/Selection.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/runtime/ZRPool.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/InventoryItem.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/input/Haptics.h"
#include "game/screens/knight/wargear/IInventoryItemListParent.h"
#include "game/screens/knight/wargear/ItemScrapper.h"
#include "game/ui/widgets/ZRUIHoldableScreenButton.h"

namespace {

constexpr float kWidenFactor = 0.25f;
// Compared with a strict less-than: going from 12 rows to 11 items is a change of 1 and keeps the
// place, while going to 10 is a change of 2 and jumps to the top.
constexpr int kMostKept = 2;  // items that may not have come or gone, for the place in the list to stay

// Indexed by the value of SubHeadings, so both must keep the same order; Count has no text.
constexpr std::string_view kSubHeadingTexts[] = {"STR_UPGRADEABLE_ITEMS", "STR_EQUIPPED_WEAPONS", "STR_EQUIPPED_ARMOUR",
                                                 "STR_UNEQUIPPED_WEAPONS", "STR_UNEQUIPPED_ARMOUR"};

}  // namespace

void InventoryItemList::Describe(Fields<InventoryItemList>& f) {
    f.Base<Component>();
    f.Base<IBeginDragHandler>();
    f.Base<IDragHandler>();
    f.Base<IEndDragHandler>();
    // Required marks the fields that are used without a null check. The other references may be
    // empty and are tested before use.
    FIELD(m_listParent).Required();
    FIELD(m_entryTemplate).Required();
    FIELD(m_subHeaderTemplate);
    FIELD(m_scrollRect).Required();
    FIELD(m_itemScrapper);
    FIELD(m_scrapSparks);
    FIELD(m_dragDirection);
    FIELD(m_grabNudgeDistance);
    FIELD(m_grabSlideDistance);
    FIELD(m_grabAnimSpeed);
}

// ---- Filling

void InventoryItemList::CreateObjectPools() {
    ZRPoolManager::InitPool(m_entryTemplate->Object(), DefaultNumListEntryObjectsInPool);
    if (m_subHeaderTemplate) ZRPoolManager::InitPool(*m_subHeaderTemplate, DefaultNumSubHeadersInPool);
}

// The order matters: ClearNewFlags reads m_rows and so runs before they are cleared, and the
// children go back before their pools are removed. With no rows left, Select(nullptr) only forgets
// the item.
void InventoryItemList::DestroyObjectPools() {
    ClearNewFlags();
    m_rows.clear();
    const std::vector<SceneObject*> children = m_listParent->Object().Children();
    for (SceneObject* child : children) ReturnToPool(*child);
    Select(nullptr);
    ZRPoolManager::RemovePool(m_entryTemplate->Object());
    if (m_subHeaderTemplate) ZRPoolManager::RemovePool(*m_subHeaderTemplate);
}

// CreateObjectPools must have run, as the pool is used unchecked. With a count of 20 and 10
// objects in the pool, 10 are missing but only 4 are made in this call; later calls make the rest,
// and once there are enough the call does nothing.
void InventoryItemList::MakeRowsAhead(int count) const {
    constexpr int kMostAtOnce = 4;
    SceneObject& source = m_entryTemplate->Object();
    const std::shared_ptr<ZRPool> pool = ZRPoolManager::GetPool(source);
    const int missing = std::min(count - pool->GetTotalCount(), kMostAtOnce);
    if (missing <= 0) return;
    // A copy of a hidden row would take its first steps only when it is needed.
    const bool isShown = source.IsActive();
    source.SetActive(true);
    // Asks for the free rows plus the missing ones, so rows in use are not counted as spare: with
    // 3 free and 4 missing it asks for 7.
    ZRPoolManager::InitPool(source, pool->GetFreeCount() + missing);
    source.SetActive(isShown);
}

// The two templates stay in the list.
void InventoryItemList::ReturnToPool(SceneObject& child) {
    // The templates are the source of later copies and the keys of their pools, so they are only
    // hidden.
    if (&child == &m_entryTemplate->Object() || &child == m_subHeaderTemplate)
        child.SetActive(false);
    else
        ZRPoolManager::ReturnToPool(child);
}

void InventoryItemList::PopulateItemList(ItemList& items, bool removeEquipped, bool keepScrollPosition) {
    // Both values are taken before the rows change, since they describe the list as the player
    // last saw it.
    const int change = std::abs(GetNumRows() - static_cast<int>(items.size()));
    const float contentY = m_listParent->AnchoredPosition().y;

    // Only the first equipped item is compared with and can be removed; further equipped ones stay
    // in the list.
    const auto worn = std::ranges::find_if(items, [](const ItemPtr& item) { return item->IsEquipped(); });
    // Copied out before the erase, which makes `worn` invalid; the rows still need the item for
    // their arrows.
    const ItemPtr equippedItem = worn == items.end() ? nullptr : *worn;
    if (equippedItem && removeEquipped) items.erase(worn);

    // Puts a grabbed row back in its column first, or it would show its next item while still
    // shifted sideways.
    EndItemSlide();
    EndScrapHold();  // of a row that will show another item, or none
    m_rows.clear();
    m_rows.reserve(items.size());
    size_t next = 0;
    // Works on a copy of the child list, because handing a child back may change the original
    // during the loop.
    const std::vector<SceneObject*> children = m_listParent->Object().Children();
    for (SceneObject* child : children) {
        // Standing rows, the row template among them, are filled in child order. With children
        // heading, row, row and three items, the heading is put away, the two rows take items 0
        // and 1, and item 2 gets a row from the pool below. Headings have no row component, so
        // they always leave here and are placed afresh.
        auto* row = next < items.size() ? child->Get<InventoryItemListEntry>() : nullptr;
        if (row)
            SetUpRow(*row, items[next++], equippedItem);
        else
            ReturnToPool(*child);
    }
    while (next < items.size()) {
        SceneObject& row =
            ZRPoolManager::AllocFromPool(m_entryTemplate->Object(), &m_listParent->Object(), Vec3(), Quat());
        SetUpRow(*row.Get<InventoryItemListEntry>(), items[next++], equippedItem);
    }

    // OnItemDragStart turns scrolling off, so a refill in the middle of a drag has to turn it on
    // again.
    EnableListScrolling(true);
    if (!items.empty() && InventoryItemListEntry::CheckModeFlag(m_mode, InventoryItemListMode::ShowCategories))
        AddSubHeadings(items);

    if (keepScrollPosition && change < kMostKept)
        KeepScrollPosition(contentY);
    else
        m_scrollRect->SetVerticalPosition(1);
    SetSeenFlagsForDisplayedItems();
}

// The rows must be set up from the top down, as m_rows takes its order from these calls.
void InventoryItemList::SetUpRow(InventoryItemListEntry& row, const ItemPtr& item, const ItemPtr& equippedItem) {
    m_rows.emplace_back(&row);
    row.Object().SetActive(true);
    // The drag that changed the list ends only in the next frame; a mark on a grey button would be gone for good.
    if (ZRUIScreenButton* button = row.GetMainButton()) button->SetInteractable(true);
    row.ShowItem(item, equippedItem, m_mode, false);
    // ShowItem was told the row is not selected, because it would show the frame whatever the
    // mode; this call also asks for HighlightSelected.
    row.SetSelected(IsItemSelected(item),
                    InventoryItemListEntry::CheckModeFlag(m_mode, InventoryItemListMode::HighlightSelected));
}

// The new flags go first: after the refill m_rows is empty, and what the player has seen would be
// lost.
void InventoryItemList::ClearItemList() {
    ClearNewFlags();
    ItemList none;
    PopulateItemList(none, false, false);
}

// Each heading stands once, before the first item that belongs to it. The items should therefore
// arrive grouped, as a later item of an earlier group gets no second heading.
void InventoryItemList::AddSubHeadings(const ItemList& items) {
    const auto headingOf = [this](const InventoryItem& item) {
        // Tested first, so in this mode a worn item that can be upgraded stands under Upgradeable
        // and not under the equipped headings.
        if (InventoryItemListEntry::CheckModeFlag(m_mode, InventoryItemListMode::ShowUpgradesCategory) &&
            item.CanBeUpgradedToSatisfyEntryConditions())
            return SubHeadings::Upgradeable;
        if (item.IsEquipped()) return item.IsWeapon() ? SubHeadings::EquippedWeapon : SubHeadings::EquippedArmour;
        return item.IsWeapon() ? SubHeadings::UnequippedWeapon : SubHeadings::UnequippedArmour;
    };
    std::vector<SubHeader> headers;
    for (int i = 0; i < static_cast<int>(items.size()); ++i) {
        const SubHeadings heading = headingOf(*items[i]);
        if (std::ranges::count(headers, heading, &SubHeader::heading) == 0) headers.push_back({heading, i});
    }

    SceneObject& list = m_listParent->Object();
    for (int k = 0; k < static_cast<int>(headers.size()); ++k) {
        if (!m_subHeaderTemplate) return;
        // Every heading already placed pushes the rows down by one, hence the `+ k`. Headings
        // before items 0, 4 and 7 go to child positions 0, 5 and 9. The first is always at 0 and
        // uses the template itself, which has to be the first child for the other positions to be
        // right.
        const int position = headers[k].itemIndex + k;
        SceneObject& header = position == 0 ? *m_subHeaderTemplate
                                            : ZRPoolManager::AllocFromPool(*m_subHeaderTemplate, &list, Vec3(), Quat());
        if (position > 0) header.SetSiblingIndex(position);
        header.SetActive(true);
        if (auto* title = header.Get<SubHeaderListEntry>())
            title->SetTitle(kSubHeadingTexts[static_cast<size_t>(headers[k].heading)]);
    }
}

// The layout is updated first, or the height would still be that of the old rows. With 900 units
// of rows in a view of 600 the most is 300, so an old place of 350 becomes 300; a list shorter
// than its view goes to 0.
void InventoryItemList::KeepScrollPosition(float contentY) {
    Layout::Update();
    const float most = std::max(0.f, m_listParent->Height() - m_scrollRect->Viewport().Height());
    m_listParent->SetAnchoredPosition({m_listParent->AnchoredPosition().x, std::clamp(contentY, 0.f, most)});
}

// ---- What is new, and what is selected

void InventoryItemList::SetSeenFlagsForDisplayedItems() {
    constexpr float kEdge = 0.5f;  // canvas units; the first row ends where the view does
    // Everything is compared in the viewport's own space by adding the list's local position to
    // the child's, which relies on the list lying directly in the viewport, unscaled.
    const Rect view = m_scrollRect->Viewport().LocalRect();
    const float offset = m_listParent->Object().LocalPosition().y;
    bool found = false;
    for (SceneObject* child : m_listParent->Object().Children()) {
        if (!child->IsActive()) continue;
        const Rect rect = UIRect::Of(*child).LocalRect();
        const float y = offset + child->LocalPosition().y;
        // A row counts as seen only when it is in view from bottom to top, give or take kEdge.
        const bool visible = y + rect.Min().y > view.Min().y - kEdge && y + rect.Max().y < view.Max().y + kEdge;
        // Children run from top to bottom, so the first one out of view after a visible row ends
        // the search. A visible heading does not set `found`.
        if (!visible && found) return;
        auto* row = visible ? child->Get<InventoryItemListEntry>() : nullptr;
        if (!row) continue;
        row->SetWasSeen(true);
        found = true;
    }
}

// Has to run before the rows are refilled, because ShowItem marks its row as unseen again. Items
// that were never scrolled into view stay new.
void InventoryItemList::ClearNewFlags() {
    for (InventoryItemListEntry* row : m_rows) {
        if (!row || !row->GetWasSeen() || !row->GetItem() || !row->GetItem()->IsNew()) continue;
        row->GetItem()->SetNew(false);
        GameData::GetInstance().RequestSaveGame();
    }
}

void InventoryItemList::Select(const ItemPtr& item) {
    m_selectedItem = item;
    const bool highlight = InventoryItemListEntry::CheckModeFlag(m_mode, InventoryItemListMode::HighlightSelected);
    for (InventoryItemListEntry* row : m_rows) {
        if (!row) continue;
        // Without the test for an item, selecting none would match rows that hold none.
        const bool selected = item && row->GetItem() == item;
        row->SetSelected(selected, highlight);
        // Written only on a match, so the last place remains known after the selection is cleared
        // or its row is gone.
        if (selected) m_lastSelectedWorldPos = row->Object().Position();
    }
}

// Goes through OnItemSelected and not Select, so that the receiver hears of it too. Returns false
// when no active row shows the item.
bool InventoryItemList::SelectByItem(const ItemPtr& item) {
    for (InventoryItemListEntry* row : m_rows) {
        if (!row || !row->Object().IsActive() || (item && row->GetItem() != item)) continue;
        OnItemSelected(*row);
        return true;
    }
    return false;
}

void InventoryItemList::SteerToFirstRow() {
    InventoryItemListEntry* first = m_rows.empty() ? nullptr : m_rows.front().Get();
    if (first && first->GetMainButton()) first->GetMainButton()->Select();
}

// ---- What the rows tell

void InventoryItemList::OnItemSelected(InventoryItemListEntry& entry) {
    // Keeps its own hold on the item, because the receiver may refill the list and `entry` may
    // then show another. Select comes last and so marks the rows as they are by then.
    const ItemPtr item = entry.GetItem();
    if (m_receiver) m_receiver->OnItemSelected(entry);
    if (m_itemScrapper) m_itemScrapper->End();
    Select(item);
}

// Also when the scrap button is let go too early.
void InventoryItemList::OnItemDeselected(InventoryItemListEntry& entry) {
    EndScrapHold();
    if (m_receiver) m_receiver->OnItemDeselected(entry);
}

void InventoryItemList::OnItemEquipped(InventoryItemListEntry& entry) {
    if (m_receiver) m_receiver->OnItemDragEquipped(entry);
}

void InventoryItemList::OnItemScrapStart(InventoryItemListEntry& entry) {
    if (m_receiver) m_receiver->OnItemScrapStart(entry);
    if (m_itemScrapper) m_itemScrapper->Begin(entry);
    // Makes CanPullRows false until EndScrapHold, so a finger that slides while holding the button
    // does not pull the row out.
    m_isScrapHeld = true;
}

void InventoryItemList::OnItemScrapped(InventoryItemListEntry& entry) {
    if (m_receiver) m_receiver->OnItemScrapped(entry);
    EndScrapHold();
    if (Haptics* haptics = Haptics::Instance()) haptics->TriggerImpact(Haptics::ImpactTypes::Medium);
}

void InventoryItemList::OnItemDragStart(InventoryItemListEntry& entry) {
    if (m_receiver) m_receiver->OnItemDragStart(entry);
    m_scrollRect->SetVerticalPosition(Math::Clamp01(m_scrollRect->NormalizedPosition().y));  // or it hangs past its end
    EnableListScrolling(false);
    ReturnScrollRectToRegularWidth();
}

void InventoryItemList::OnItemDragEnd(InventoryItemListEntry& entry) {
    if (m_receiver) m_receiver->OnItemDragEnd(entry);
    EnableListScrolling(true);
}

void InventoryItemList::EndScrapItem(InventoryItemListEntry& entry) {
    EndScrapHold();
    entry.EndScrap();
}

// Must be called while the row still stands in its place, since the sparks are moved to its
// position.
void InventoryItemList::ShowScrapped(const InventoryItemListEntry& entry) {
    ZRAudio::Play2D("FrontEnd_Scrap");
    if (!m_scrapSparks) return;
    m_scrapSparks->Object().SetPosition(entry.Object().Position());
    m_scrapSparks->Restart();
}

void InventoryItemList::EndScrapHold() {
    if (m_itemScrapper) m_itemScrapper->End();
    m_isScrapHeld = false;
}

// ---- Pulling a row out

void InventoryItemList::OnEnabled() { m_directionSign = m_dragDirection == ItemDragDirections::LeftEdge ? -1 : 1; }

void InventoryItemList::OnDisabled() {
    // OnBeginDrag refuses a gesture while a finger is noted, so one left here would block the list
    // after it is enabled again.
    m_gestureFinger.reset();
    EndItemSlide();
    EndScrapHold();
}

void InventoryItemList::OnFrame(float dt) {
    if (m_listParent->Object().IsActiveInHierarchy()) SetSeenFlagsForDisplayedItems();
    PullGrabbedRow(dt);
}

void InventoryItemList::OnBeginDrag(PointerEvent& event) {
    if (!event.IsPrimary() || m_gestureFinger) return;
    if (Haptics* haptics = Haptics::Instance()) haptics->Prewarm_ImpactGenerators();
    // Noted even when rows can't be pulled: OnDrag then recognises the finger and hands the
    // gesture over at its first move.
    m_gestureFinger = event.fingerId;
    if (!CanPullRows()) return;
    // The scroll area gets the same events as the row, so the list can scroll while a row is being
    // pulled.
    m_scrollRect->OnBeginDrag(event);
    if (m_itemScrapper) m_itemScrapper->End();
    StartItemSlide(event);
    TemporarilyWidenScrollRect();
}

void InventoryItemList::OnDrag(PointerEvent& event) {
    if (!event.IsPrimary() || m_gestureFinger != event.fingerId) return;
    // This can become true in mid-gesture too, when a scrap hold begins or drag-and-drop is
    // switched off.
    if (!CanPullRows()) return HandOverToScrollArea(event);
    m_scrollRect->OnDrag(event);
    UpdateItemSlide(event);
}

void InventoryItemList::OnEndDrag(PointerEvent& event) {
    if (!event.IsPrimary() || m_gestureFinger != event.fingerId) return;
    m_gestureFinger.reset();
    m_scrollRect->OnEndDrag(event);
    EndItemSlide();
}

// The rest of the gesture only scrolls.
void InventoryItemList::HandOverToScrollArea(PointerEvent& event) {
    // With the finger forgotten, further events of this gesture are ignored here. The scroll area
    // becomes the drag target and is sent the two events that open a drag, as it would have had
    // them if it had been touched directly.
    m_gestureFinger.reset();
    EndItemSlide();
    SceneObject& scroller = m_scrollRect->Object();
    event.dragTarget = &scroller;
    Selection::Set(&scroller, Selection::Look::Unmarked);
    PointerEvents::Deliver(&scroller, &IPotentialDragHandler::OnPotentialDrag, event);
    PointerEvents::Deliver(&scroller, &IBeginDragHandler::OnBeginDrag, event);
}

void InventoryItemList::StartItemSlide(const PointerEvent& event) {
    m_dragAndDropStarted = false;
    m_grab = {};
    SceneObject* pressed = Selection::Current();
    // The proxy on the knight follows the first finger only.
    if (m_dragDirection == ItemDragDirections::None || !pressed || event.fingerId != 0) return;
    // Only the main button of a filled row can be grabbed; a press on another control, such as the
    // scrap button, leaves m_grab empty.
    const bool isRow = std::ranges::any_of(m_rows, [pressed](const InventoryItemListEntry* row) {
        return row && row->GetMainButton() && &row->GetMainButton()->Object() == pressed;
    });
    if (!isRow) return;
    const float fraction = PointerFraction(event);
    // Start and current are equal, so the pull begins at zero wherever on the row the finger is.
    m_grab = {pressed, fraction, fraction};
}

void InventoryItemList::UpdateItemSlide(const PointerEvent& event) {
    if (!m_grab.row || m_dragAndDropStarted || Selection::Current() != m_grab.row) return;
    const float fraction = PointerFraction(event);
    // Up to 1 the finger is still over the list and only its place is noted. Beyond 1 it has
    // crossed the edge and drag-and-drop starts, once, as the flag then stops further updates
    // until EndItemSlide.
    if (fraction <= 1) {
        m_grab.current = fraction;
        return;
    }
    m_dragAndDropStarted = true;
    if (auto* row = m_grab.row->GetAbove<InventoryItemListEntry>()) row->OnDragStart();
}

// Puts the row back at once, without animation, and keeps its height in the list. It may be called
// with nothing grabbed, and also takes back the widening.
void InventoryItemList::EndItemSlide() {
    if (m_grab.row) m_grab.row->SetLocalPosition({0, m_grab.row->LocalPosition().y, 0});
    m_grab = {};
    m_dragAndDropStarted = false;
    ReturnScrollRectToRegularWidth();
}

void InventoryItemList::PullGrabbedRow(float dt) {
    if (!m_grab.row) return;
    constexpr float kJustPastTheEdge = 1.01f;
    // When the finger moves away from the edge the start follows it, so the pull is never negative
    // and grows again as soon as the finger turns back.
    m_grab.start = std::min(m_grab.start, m_grab.current);
    // Share of the way from the start to the edge. From 0.21 to 0.61 it is 0.4 / 0.8 = 0.5, which
    // with the default distances gives 30 + 25 = 55 units. Ending a little past 1 keeps the
    // divisor above zero for a grab right at the edge.
    const float pulled = (m_grab.current - m_grab.start) / (kJustPastTheEdge - m_grab.start);
    const float target = m_grabNudgeDistance + pulled * m_grabSlideDistance;
    const Vec3 place = m_grab.row->LocalPosition();
    // The sign turns x into a distance towards the exit edge, and the next line turns it back. At
    // speed 17 a frame of 0.02 s covers 0.34 of what remains; the clamp keeps a long frame from
    // overshooting.
    const float offset = Math::Lerp(place.x * m_directionSign, target, Math::Clamp01(dt * m_grabAnimSpeed));
    m_grab.row->SetLocalPosition({m_directionSign * offset, place.y, place.z});
}

float InventoryItemList::PointerFraction(const PointerEvent& event) const {
    // Measured on this object and not on the scroll window, whose width changes during the pull.
    const UIRect& area = UIRect::Of(Object());
    const std::optional<Vec2> point = area.ScreenToLocal(event.position);
    if (!point) return 0.5f;
    const Rect rect = area.LocalRect();
    // Left unclamped, since UpdateItemSlide waits for values above 1. A point a quarter of the way
    // from the left gives 0.75 for LeftEdge and 0.25 for RightEdge.
    const float x = (point->x - rect.Min().x) / rect.width;
    switch (m_dragDirection) {
    case ItemDragDirections::None: break;
    case ItemDragDirections::LeftEdge: return 1 - x;
    case ItemDragDirections::RightEdge: return x;
    }
    return 0.5f;
}

void InventoryItemList::EnableListScrolling(bool enable) { m_scrollRect->SetEnabled(enable); }

void InventoryItemList::TemporarilyWidenScrollRect() {
    // The flag pairs each widening with one return, so repeated calls from OnItemDragStart and
    // EndItemSlide can't shrink the window twice.
    if (!std::exchange(m_scrollRectWidened, true)) ModifyScrollRectWidth(kWidenFactor);
}

void InventoryItemList::ReturnScrollRectToRegularWidth() {
    if (std::exchange(m_scrollRectWidened, false)) ModifyScrollRectWidth(-kWidenFactor);
}

// Over the edge where rows come out. The rows stay where they are.
void InventoryItemList::ModifyScrollRectWidth(float factor) {
    // With the default distances this is (30 + 50) * 2 * 0.25 = 40 units, and the negative factor
    // takes the same 40 away. The distances must not change between the two calls.
    const Vec2 growth((m_grabNudgeDistance + m_grabSlideDistance) * 2 * factor, 0);
    const Vec2 left = m_dragDirection == ItemDragDirections::LeftEdge ? growth : Vec2();
    const Vec2 right = m_dragDirection == ItemDragDirections::RightEdge ? growth : Vec2();
    UIRect& window = UIRect::Of(m_scrollRect->Object());
    window.SetOffsets(window.OffsetMin() - left, window.OffsetMax() + right);
    // The list lies inside the window, so it gets the opposite change and the rows keep their
    // place and width.
    m_listParent->SetOffsets(m_listParent->OffsetMin() + left, m_listParent->OffsetMax() - right);
}

void SubHeaderListEntry::Describe(Fields<SubHeaderListEntry>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_title);
}

void SubHeaderListEntry::SetTitle(std::string_view textId) {
    if (m_title) m_title->SetText(GameText::Get(textId));
}
