/*
 * Shows a list of crates as a row of icons copied from one hidden template. Show sorts the
 * caller's list in place, clears the copies of the call before, and then makes new ones up to the
 * limit.
 */
#include "game/screens/mission/LostLootDisplay.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/items/InventoryItem.h"
#include "game/items/ItemOrderings.h"
#include "game/shell/widgets/UIIcons.h"

void LostLootItem::Describe(Fields<LostLootItem>& f) {
    f.Base<Component>();
    FIELD(m_Image).Required();
}

void LostLootItem::SetQuality(ItemQuality quality) {
    m_Image->SetSprite(UIIcons::GetInstance().GetCrateIcon(static_cast<EUICrateIcon>(quality)));
}

void LostLootDisplay::Describe(Fields<LostLootDisplay>& f) {
    f.Base<Component>();
    FIELD(m_noLootMessage);
    FIELD(m_itemTemplate).Required();
    FIELD(m_limit);
    FIELD(m_maxSize);
    FIELD(m_totalWidth);
}

void LostLootDisplay::Show(ItemList& items) {
    SortItems(items, CrateOpeningOrderComparer());
    SceneUtil::SetActive(m_noLootMessage, items.empty());
    m_itemTemplate->Object().SetActive(false);
    if (m_totalWidth > 0 && !items.empty()) FitCells(static_cast<int>(items.size()));

    SceneObject& row = *m_itemTemplate->Object().Parent();
    // The template lies in the same row and must survive, since the new icons are copied from it.
    for (LostLootItem* shown : row.GetAllBelow<LostLootItem>(Hidden::Include))
        if (shown != m_itemTemplate) shown->Object().DestroyNow();
    // A negative limit becomes 0 before the cast; as a size_t it would turn into a huge number and
    // lift the limit.
    const size_t count = std::min(items.size(), static_cast<size_t>(std::max(0, m_limit)));
    for (size_t i = 0; i < count; ++i) {
        LostLootItem& icon = CopyOf(*m_itemTemplate, {.parent = &row});
        icon.SetQuality(items[i]->GetQuality());
        // The template was switched off above, so its copy has to be switched on.
        icon.Object().SetActive(true);
    }
}

void LostLootDisplay::FitCells(int count) const {
    GridLayout* grid = m_itemTemplate->Object().Parent()->Get<GridLayout>();
    if (!grid) return;
    // With a width of 400 and 4 crates a side is 100, or 80 if that is the maximum. The caller
    // keeps a count of 0 away from this division.
    const int side = std::clamp(m_totalWidth / count, 0, m_maxSize);
    grid->SetCellSize(Vec2(side));
}
