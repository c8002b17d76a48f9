/*
 * Sets the anchors of a bar's active children in one row on each late frame. Refresh() collects
 * the rects anew, works out one common button width and the spare room, and lets
 * ShareOfSpareBefore() say where the row starts.
 */
#include "game/ui/widgets/UIButtonBarLayout.h"

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

namespace {
constexpr float k_margin = 16;                // canvas units at each end of a button bar
constexpr float k_maxButtonSize = 0.333333f;  // of the width between the margins
}  // namespace

void UIButtonBarLayout::Describe(Fields<UIButtonBarLayout>& f) {
    f.Base<Component>();
    FIELD(m_oneButtonAlign);
    FIELD(m_twoButtonAlign);
}

float UIButtonBarLayout::ShareOfSpareBefore(size_t buttons) const {
    if (buttons == 1 && m_oneButtonAlign != OneButtonAlignment::Center)
        return m_oneButtonAlign == OneButtonAlignment::Right ? 1 : 0;
    if (buttons == 2 && m_twoButtonAlign != TwoButtonAlignment::Center)
        return m_twoButtonAlign == TwoButtonAlignment::Right ? 1 : 0;
    return 0.5f;
}

void UIButtonBarLayout::Refresh() {
    m_rects.clear();
    for (const SceneObject* child : Object().Children())
        if (UIRect* rect = child->IsActive() ? child->Get<UIRect>() : nullptr) m_rects.emplace_back(rect);
    const float width = UIRect::Of(Object()).Width();
    // The width is a divisor below.
    if (width <= 0 || m_rects.empty()) return;

    // From here on, in fractions of the bar's width.
    const size_t count = m_rects.size();
    const auto twoAre = [&](TwoButtonAlignment alignment) { return count == 2 && m_twoButtonAlign == alignment; };
    const float usable = (width - 2 * k_margin) / width;
    // At a width of 332, 300 are usable: two buttons get about 100 each and leave 100 spare, or
    // take 150 each when stretched.
    const float each =
        std::min(usable / count, twoAre(TwoButtonAlignment::Stretch) ? usable : usable * k_maxButtonSize);
    const float spare = usable - each * count;
    // Centred, those two start at 16 + 50 = 66; split, they start at 16 and the whole spare goes
    // between them.
    float start = k_margin / width + spare * ShareOfSpareBefore(count);
    for (UIRect* rect : m_rects) {
        rect->SetPivot(Vec2(0.5f));
        rect->SetAnchors({start, 0}, {start + each, 1});
        rect->SetOffsets({}, {});
        start += each + (twoAre(TwoButtonAlignment::Split) ? spare : 0);
    }
}
