#include "engine/canvas/LayoutGroups.h"

#include <algorithm>

#include "engine/data/Fields.h"

void LayoutGroup::Describe(Fields<LayoutGroup>& f) {
    f.Base<LayoutComponent>();
    f.Base<ILayoutElement>();
    f.Base<ILayoutController>();
    f.Field("padding", &LayoutGroup::m_padding);
    f.Field("align", &LayoutGroup::m_align);
}

bool LayoutGroup::TakesPart(const SceneObject& child) {
    if (!child.IsActive()) return false;
    const LayoutElement* element = child.Get<LayoutElement>();
    return !element || !element->IsEnabled() || !element->IgnoresLayout();
}

std::vector<UIRect*> LayoutGroup::Members() const {
    std::vector<UIRect*> members;
    members.reserve(Object().Children().size());
    for (const SceneObject* child : Object().Children())
        if (UIRect* rect = TakesPart(*child) ? child->Get<UIRect>() : nullptr) members.push_back(rect);
    return members;
}

float LayoutGroup::RoomAlong(Axis axis) const { return GetRect().Size()[static_cast<int>(axis)] - PaddingAlong(axis); }

float LayoutGroup::AlignmentAlong(Axis axis) const {
    const int place = static_cast<int>(m_align);
    return (axis == Axis::Horizontal ? place % 3 : place / 3) * 0.5f;
}

float LayoutGroup::StartOf(Axis axis, float size) const {
    const float padding = axis == Axis::Horizontal ? m_padding.left : m_padding.top;
    return padding + (RoomAlong(axis) - size) * AlignmentAlong(axis);
}

void LineLayout::Describe(Fields<LineLayout>& f) {
    f.Base<LayoutGroup>();
    f.Field("spacing", &LineLayout::m_spacing);
    f.Field("widths", &LineLayout::m_widths);
    f.Field("heights", &LineLayout::m_heights);
    f.Field("reversed", &LineLayout::m_reversed);
}

SizeWish LineLayout::WishOf(UIRect& member, Axis axis) const {
    if (!SizesChildren(axis)) {
        const float size = member.SizeDelta()[static_cast<int>(axis)];
        return {size, size, 0};
    }
    SizeWish wish = Layout::Measure(member, axis);
    if (SizingAlong(axis) == Sizing::Fill) wish.flexible = std::max(wish.flexible, 1.f);
    return wish;
}

SizeWish LineLayout::WishOfAll(const std::vector<UIRect*>& members, Axis axis) const {
    const bool along = axis == m_direction;
    const auto join = [&](float& total, float one) { total = along ? total + one : std::max(total, one); };
    SizeWish total{0, 0, 0};
    for (UIRect* member : members) {
        const SizeWish wish = WishOf(*member, axis);
        join(total.min, wish.min);
        join(total.preferred, wish.preferred);
        join(total.flexible, wish.flexible);
    }
    const float gaps = PaddingAlong(axis) + (along && !members.empty() ? m_spacing * (members.size() - 1) : 0);
    return {total.min + gaps, total.preferred + gaps, total.flexible};
}

void LineLayout::Arrange(Axis axis) {
    if (axis == m_direction)
        ArrangeAlong(axis);
    else
        ArrangeAcross(axis);
}

void LineLayout::ArrangeAlong(Axis axis) {
    std::vector<UIRect*> members = Members();
    if (m_reversed) std::ranges::reverse(members);
    const SizeWish total = WishOfAll(members, axis);
    const float size = GetRect().Size()[static_cast<int>(axis)];
    const float towardsPreferred = Math::InverseLerp(total.min, total.preferred, size);
    const float perShare = total.flexible > 0 ? std::max(size - total.preferred, 0.f) / total.flexible : 0;
    const float used = Math::Lerp(total.min, total.preferred, towardsPreferred) + perShare * total.flexible;

    float inset = StartOf(axis, used - PaddingAlong(axis));
    for (UIRect* member : members) {
        const SizeWish wish = WishOf(*member, axis);
        const float given = Math::Lerp(wish.min, wish.preferred, towardsPreferred) + wish.flexible * perShare;
        member->SetSpan(axis, inset, given);
        inset += given + m_spacing;
    }
}

void LineLayout::ArrangeAcross(Axis axis) {
    const float room = RoomAlong(axis);
    const float start = StartOf(axis, room);
    for (UIRect* member : Members()) {
        const SizeWish wish = WishOf(*member, axis);
        const float given = std::max(wish.min, wish.flexible > 0 ? room : std::min(room, wish.preferred));
        member->SetSpan(axis, start + (room - given) * AlignmentAlong(axis), given);
    }
}

void HorizontalLayout::Describe(Fields<HorizontalLayout>& f) { f.Base<LineLayout>(); }

void VerticalLayout::Describe(Fields<VerticalLayout>& f) { f.Base<LineLayout>(); }

void GridLayout::Describe(Fields<GridLayout>& f) {
    f.Base<LayoutGroup>();
    f.Field("cellSize", &GridLayout::m_cellSize);
    f.Field("spacing", &GridLayout::m_spacing);
    f.Field("columns", &GridLayout::m_columns);
    f.Field("rows", &GridLayout::m_rows);
    f.Field("columnsFirst", &GridLayout::m_columnsFirst);
}

glm::ivec2 GridLayout::CellsFor(int count) const {
    if (count == 0) return {0, 0};
    const auto rest = [&](int cells) { return (count + cells - 1) / cells; };
    if (m_columns <= 0 && m_rows > 0) {
        const int rows = std::min(m_rows, count);
        return {rest(rows), rows};
    }
    constexpr float kRoundingSlack = 0.001f;
    const float fitting = (RoomAlong(Axis::Horizontal) + m_spacing.x + kRoundingSlack) / (m_cellSize.x + m_spacing.x);
    const int columns = Math::Clamp(m_columns > 0 ? m_columns : Math::FloorToInt(fitting), 1, count);
    return {columns, rest(columns)};
}

float GridLayout::Extent(Axis axis, int cells) const {
    const int a = static_cast<int>(axis);
    return cells > 0 ? cells * m_cellSize[a] + (cells - 1) * m_spacing[a] : 0;
}

SizeWish GridLayout::Wish(Axis axis) {
    const int count = static_cast<int>(Members().size());
    const auto size = [&](int cells) { return Extent(axis, cells) + PaddingAlong(axis); };
    if (axis == Axis::Horizontal && m_columns <= 0 && m_rows <= 0)
        return {size(std::min(count, 1)), size(Math::CeilToInt(std::sqrt(static_cast<float>(count))))};
    const float needed = size(CellsFor(count)[static_cast<int>(axis)]);
    return {needed, needed};
}

void GridLayout::Arrange(Axis axis) {
    const int a = static_cast<int>(axis);
    const std::vector<UIRect*> members = Members();
    const int count = static_cast<int>(members.size());
    const glm::ivec2 cells = CellsFor(count);
    const float start = StartOf(axis, Extent(axis, cells[a]));
    for (int i = 0; i < count; ++i) {
        const glm::ivec2 cell =
            m_columnsFirst ? glm::ivec2(i / cells.y, i % cells.y) : glm::ivec2(i % cells.x, i / cells.x);
        members[i]->SetSpan(axis, start + cell[a] * (m_cellSize[a] + m_spacing[a]), m_cellSize[a]);
    }
}
