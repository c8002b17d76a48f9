#include "engine/canvas/LayoutElements.h"

#include "engine/canvas/LayoutGroups.h"
#include "engine/data/Fields.h"

namespace {

constexpr float kLargestAspect = 1000;

// A fitter gives way to a group above that sizes the same axis: they would undo each other's work for ever.
bool IsSizedByParent(const UIRect& rect, Axis axis) {
    const SceneObject* parent = rect.Object().Parent();
    const LayoutGroup* group = parent ? parent->Get<LayoutGroup>() : nullptr;
    return group && group->IsEnabled() && group->SizesChildren(axis) && LayoutGroup::TakesPart(rect.Object());
}

}  // namespace

void LayoutComponent::Describe(Fields<LayoutComponent>& f) { f.Base<Component>(); }

UIRect& LayoutComponent::GetRect() const { return UIRect::Of(Object()); }

void LayoutElement::Describe(Fields<LayoutElement>& f) {
    f.Base<LayoutComponent>();
    f.Base<ILayoutElement>();
    f.Field("ignoreLayout", &LayoutElement::m_ignoreLayout);
    f.Field("minWidth", &LayoutElement::m_minWidth);
    f.Field("minHeight", &LayoutElement::m_minHeight);
    f.Field("preferredWidth", &LayoutElement::m_preferredWidth);
    f.Field("preferredHeight", &LayoutElement::m_preferredHeight);
    f.Field("flexibleWidth", &LayoutElement::m_flexibleWidth);
    f.Field("flexibleHeight", &LayoutElement::m_flexibleHeight);
}

SizeWish LayoutElement::Wish(Axis axis) {
    if (axis == Axis::Horizontal) return {m_minWidth, m_preferredWidth, m_flexibleWidth};
    return {m_minHeight, m_preferredHeight, m_flexibleHeight};
}

void ContentFitter::Describe(Fields<ContentFitter>& f) {
    f.Base<LayoutComponent>();
    f.Base<ILayoutController>();
    f.Field("width", &ContentFitter::m_width);
    f.Field("height", &ContentFitter::m_height);
}

void ContentFitter::Arrange(Axis axis) {
    const Fit fit = axis == Axis::Horizontal ? m_width : m_height;
    UIRect& rect = GetRect();
    if (fit == Fit::None || IsSizedByParent(rect, axis)) return;
    const SizeWish wish = Layout::Measure(rect, axis);
    rect.SetSize(axis, fit == Fit::Min ? wish.min : wish.preferred);
}

void AspectFitter::Describe(Fields<AspectFitter>& f) {
    f.Base<LayoutComponent>();
    f.Base<ILayoutController>();
    f.Field("mode", &AspectFitter::m_mode);
    f.Field("ratio", &AspectFitter::m_ratio);
}

void AspectFitter::Arrange(Axis axis) {
    if (axis == Axis::Horizontal && m_mode != Mode::HeightFromWidth) return;
    const float ratio = m_ratio > 0 ? Math::Clamp(m_ratio, 1 / kLargestAspect, kLargestAspect) : 1;
    UIRect& rect = GetRect();
    switch (m_mode) {
    case Mode::None: break;
    case Mode::HeightFromWidth:
        if (!IsSizedByParent(rect, Axis::Vertical)) rect.SetSize(Axis::Vertical, rect.Width() / ratio);
        break;
    case Mode::WidthFromHeight:
        if (!IsSizedByParent(rect, Axis::Horizontal)) rect.SetSize(Axis::Horizontal, rect.Height() * ratio);
        break;
    case Mode::FitInParent:
    case Mode::CoverParent: FitToParent(ratio); break;
    }
}

void AspectFitter::FitToParent(float ratio) {
    UIRect& rect = GetRect();
    const UIRect* parent = rect.ParentRect();
    if (!parent) return;
    const Vec2 room = parent->Size();
    const float width =
        m_mode == Mode::FitInParent ? std::min(room.x, room.y * ratio) : std::max(room.x, room.y * ratio);
    // Stretched, so that each change of the parent reaches this rectangle and asks for a new fit.
    rect.SetAnchors({0, 0}, {1, 1});
    rect.SetAnchoredPosition({});
    rect.SetSizeDelta(Vec2(width, width / ratio) - room);
}
