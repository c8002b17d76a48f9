/*
 * Fills a table with a row for each stat of two items, and an arrow that tells whether the second
 * item is better or worse than the first. Show is the way in: it writes the names, fits the scroll
 * view beneath them, builds the columns as text and sets the height of the scrolled area. Each
 * column is one label, so rows line up only because FillColumns pads them to equal line counts.
 * OnCreated records the untouched place of the scroll view, from which each later Show starts.
 */
#include "game/screens/knight/wargear/ItemComparison.h"

#include <algorithm>
#include <array>

#include "engine/canvas/Image.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"
#include "game/items/InventoryItem.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/ui/screens/ZRUIScreenButton.h"

namespace item_comparison {

constexpr float kNameLineHeight = 45;  // canvas units
constexpr float kBottomMargin = 30;

constexpr std::string_view kWorse = "<#d50000> <sprite=14>\n";
constexpr std::string_view kBetter = "<#349c51> <sprite=13>\n";

// Tells how b compares with a, higher being better. Each result ends in exactly one line break,
// equal values included, which lets FillColumns count one arrow line for each stat.
std::string Arrow(int a, int b) { return std::string(a == b ? "\n" : b < a ? kWorse : kBetter); }

}  // namespace item_comparison

void ItemComparison::Side::Describe(Fields<Side>& f) {
    FIELD(name);
    FIELD(iconBG);
    FIELD(icon);
    FIELD(column);
}

// Only m_scrollArea is used without a null check; a layout may leave the others out, and the parts
// they would show are skipped.
void ItemComparison::Describe(Fields<ItemComparison>& f) {
    f.Base<Component>();
    FIELD(m_item1);
    FIELD(m_item2);
    FIELD(m_headingsColumn);
    FIELD(m_arrowsColumn);
    FIELD(m_scrollArea).Required();
    FIELD(m_cancelButton);
}

void ItemComparison::OnCreated() {
    SceneObject* parent = m_scrollArea->Object().Parent();
    m_scrollView = parent ? parent->Get<ScrollArea>() : nullptr;
    // Without a scroll view the table is still filled, but it is neither moved nor scrolled.
    if (!m_scrollView) return;
    m_viewY = parent->LocalPosition().y;
    m_viewHeight = UIRect::Of(*parent).Height();
}

// Without an item the name turns into a dash, and the icons keep the sprites and colour they had.
void ItemComparison::Side::Show(const ItemPtr& item) const {
    if (name) name->SetText(item ? "<u>" + item->GetNameText() + "</u>" : "-");
    if (!item) return;
    const UIIcons& icons = UIIcons::GetInstance();
    if (iconBG) iconBG->SetSprite(icons.GetWargearIconSmall(item->GetSubType(), true));
    if (!icon) return;
    icon->SetSprite(icons.GetWargearIconSmall(item->GetSubType(), false));
    icon->SetColor(item->GetQualityColor());
}

// The order counts: the names must be set before PlaceScrollView counts their lines, the tutorial
// flags updated before the button asks for them, and the columns filled before the scroll position
// is set, since they change the height of the content.
void ItemComparison::Show(ItemSlot slot, const ItemPtr& item1, const ItemPtr& item2) {
    m_item1.Show(item1);
    m_item2.Show(item2);
    PlaceScrollView();
    FillColumns(slot, item1, item2);
    WargearTutorialsChecker::UpdateTutorialFlags();
    if (m_cancelButton)
        m_cancelButton->SetInteractable(WargearTutorialsChecker::IsWargearDetailEquipTutorialComplete());
    if (m_scrollView) m_scrollView->SetVerticalPosition(1);
}

// A name of more than one line pushes the table down.
void ItemComparison::PlaceScrollView() {
    if (!m_scrollView) return;
    // Starts at one, so an empty name cannot make the push negative.
    int lines = 1;
    for (const Side* side : {&m_item1, &m_item2})
        if (side->name) lines = std::max(lines, side->name->LineCount());
    // The longer name decides. With two lines the view moves down by 45 and loses 45 in height;
    // with three, both are 90.
    const float push = static_cast<float>(lines - 1) * item_comparison::kNameLineHeight;
    SceneObject& view = m_scrollView->Object();
    // Worked out from the recorded m_viewY and not from the present position, or the push would
    // add up with each Show.
    view.SetLocalPosition({view.LocalPosition().x, m_viewY - push, view.LocalPosition().z});
    UIRect::Of(view).SetSize(Axis::Vertical, m_viewHeight - push);
}

void ItemComparison::FillColumns(ItemSlot slot, const ItemPtr& item1, const ItemPtr& item2) {
    std::vector<ItemStats::StatID> stats;
    for (const ItemPtr& item : {item1, item2})
        if (item && item->GetStats()) item->GetStats()->AddUsedStatIDs(stats);
    // Sorting makes the order of the rows independent of which item brought a stat in.
    std::ranges::sort(stats);

    const std::array<TextLabel*, 3> labels = {m_headingsColumn, m_item1.column, m_item2.column};
    std::array<std::string, 3> columns;
    std::string arrows;
    int arrowLines = 0;
    // A dash stands for an item that is missing or has no stats, so the row still takes up a line
    // in that column.
    const auto valueOf = [](const ItemPtr& item, ItemStats::StatID stat) {
        return item && item->GetStats() ? item->GetStats()->GetValueText(stat, *item) : "-";
    };
    for (size_t k = 0; k < stats.size(); ++k) {
        // Rows alternate between white and grey by their index; the effect has its own colour
        // whichever row it falls on.
        const std::string_view prefix = stats[k] == ItemStats::StatID::Effect ? "<#ffff44>"
                                        : k % 2 == 1                          ? "<#bbbbbb>"
                                                                              : "<#ffffff>";
        // Headings follow the first item's subtype, and get None when there is no first item, even
        // if there is a second.
        const ItemSubType subType = item1 ? item1->GetSubType() : ItemSubType::None;
        columns[0].append(prefix).append(ItemStats::GetStatHeadingText(stats[k], slot, subType)) += '\n';
        columns[1].append(prefix).append(valueOf(item1, stats[k])) += '\n';
        columns[2].append(prefix).append(valueOf(item2, stats[k])) += '\n';
        arrows += ArrowFor(stats[k], item1, item2);
        ++arrowLines;

        // A long entry may wrap, and only the label knows into how many lines. So the text so far
        // is set and measured after each stat, then the shorter columns are filled up. If the
        // first heading wraps, the counts are 2, 1 and 1 with one arrow line: both value columns
        // and the arrows get one more break, and the next stat begins on the third line
        // everywhere.
        std::array<int, 3> lines{};
        for (size_t c = 0; c < columns.size(); ++c) {
            if (!labels[c]) continue;
            labels[c]->SetText(
                std::string_view(columns[c]).substr(0, columns[c].size() - 1));  // less the last line's end
            lines[c] = labels[c]->LineCount();
        }
        const int most = std::max(arrowLines, std::ranges::max(lines));
        for (size_t c = 0; c < columns.size(); ++c)
            if (labels[c]) columns[c].append(most - lines[c], '\n');
        arrows.append(most - arrowLines, '\n');
        arrowLines = most;
    }

    float height = 0;
    for (size_t c = 0; c < columns.size(); ++c) {
        if (!labels[c]) continue;
        // Set once more, as the measured text lacked the last line break and the padding added
        // after it. The tallest column then gives the height of the scrolled area.
        labels[c]->SetText(columns[c]);
        height = std::max(height, labels[c]->PreferredHeight());
    }
    if (m_arrowsColumn) m_arrowsColumn->SetText(arrows);
    m_scrollArea->SetSize(Axis::Vertical, height + item_comparison::kBottomMargin);
}

std::string ItemComparison::ArrowFor(ItemStats::StatID stat, const ItemPtr& item1, const ItemPtr& item2) {
    const ItemStats* stats1 = item1 ? item1->GetStats() : nullptr;
    const ItemStats* stats2 = item2 ? item2->GetStats() : nullptr;
    // A bare line break keeps the arrows in step where there is nothing to compare, as with
    // effects of different types below.
    if (!stats1 || !stats2) return "\n";
    if (stat == ItemStats::StatID::Effect && stats1->m_eEffectType != stats2->m_eEffectType) return "\n";
    const float value1 = stats1->GetValue(stat, *item1), value2 = stats2->GetValue(stat, *item2);
    // A shorter reload is better; its tenths count.
    if (stat == ItemStats::StatID::Reload)
        return item_comparison::Arrow(static_cast<int>(value2 * 10), static_cast<int>(value1 * 10));
    // Fractions are cut off, so 10.9 against 10.2 shows no arrow.
    return item_comparison::Arrow(static_cast<int>(value1), static_cast<int>(value2));
}
