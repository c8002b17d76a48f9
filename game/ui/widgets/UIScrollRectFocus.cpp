#include "game/ui/widgets/UIScrollRectFocus.h"

#include <fmt/format.h>

#include "engine/canvas/LayoutGroups.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/runtime/RealTime.h"

namespace {
constexpr float centeringThreshold = 10;   // canvas units
constexpr float kScrolledByHand = 0.001f;  // of the whole way
constexpr int kSettlingFrames = 2;
}  // namespace

void UIScrollRectFocus::Describe(Fields<UIScrollRectFocus>& f) {
    f.Base<Component>();
    FIELD(m_lerpSpeed);
    FIELD(m_vertical);
    FIELD(m_mode);
}

void UIScrollRectFocus::Initialise() { m_scrollRect = Object().Get<ScrollArea>(); }

void UIScrollRectFocus::SetSelectedItem(const SceneObject* item, bool instant) {
    if (!m_scrollRect) Initialise();
    if (!m_scrollRect) return;
    m_selectedRectTransform = item ? item->Get<UIRect>() : nullptr;
    if (item) m_scrollRect->StopMovement();  // or its drift would count as the player's scrolling
    m_prevNormalizedPosition = m_scrollRect->NormalizedPosition();
    if (!instant) return;
    m_instant = kSettlingFrames;
    UpdateScrolling(true);
}

void UIScrollRectFocus::OnFrame(float) {
    UpdateScrolling(m_instant > 0);
    if (m_instant > 0) --m_instant;
}

void UIScrollRectFocus::UpdateScrolling(bool instant) {
    if (!m_selectedRectTransform || !m_scrollRect || !m_scrollRect->Content()) return;
    const float moved = glm::distance(m_scrollRect->NormalizedPosition(), m_prevNormalizedPosition);
    if (m_instant <= 0 && (m_scrollRect->IsMoving() || moved > kScrolledByHand)) {
        m_selectedRectTransform = nullptr;
        return;
    }

    // All along one axis, from the content's left or lower edge.
    const int axis = m_vertical ? 1 : 0;
    const UIRect& content = *m_scrollRect->Content();
    const Rect item = m_selectedRectTransform->RectIn(content.Object());
    const float middle = (item.Center() - content.LocalRect().Min())[axis];
    const float view = UIRect::Of(Object()).Size()[axis];
    const float hidden = content.Size()[axis] - view;
    if (hidden <= 0) return;

    const float current = hidden * m_scrollRect->NormalizedPosition()[axis];
    const float room = std::max(view - item.Size()[axis], 0.f);  // an item larger than the view rests in its middle
    const float slack = m_mode == Mode::CentreSelected ? centeringThreshold : room / 2;
    const float upper = current + view / 2 + slack;
    const float lower = current + view / 2 - slack;
    if (middle > upper || middle < lower) UpdateLerp(middle > upper ? upper : lower, middle, current, hidden, instant);
}

void UIScrollRectFocus::UpdateLerp(float bound, float itemPosition, float currentPosition, float contentDifference,
                                   bool instant) {
    float target = (itemPosition - bound + currentPosition) / contentDifference;
    if (m_mode == Mode::CentreSelected) target = Math::Clamp01(target);
    const float position =
        Math::Lerp(currentPosition / contentDifference, target, instant ? 1 : m_lerpSpeed * RealTime::deltaTime());
    if (m_vertical)
        m_scrollRect->SetVerticalPosition(position);
    else
        m_scrollRect->SetHorizontalPosition(position);
    m_prevNormalizedPosition = m_scrollRect->NormalizedPosition();
}

void ZRUIScrollRectSnapper::Describe(Fields<ZRUIScrollRectSnapper>& f) {
    f.Base<UIScrollRectFocus>();
    f.Base<IDragHandler>();
    f.Base<IEndDragHandler>();
    FIELD(m_gridLayout);
    FIELD(m_minimumSpeed);
}

int ZRUIScrollRectSnapper::PageCount() const { return m_gridLayout ? m_gridLayout->Object().ChildCount() : 0; }

void ZRUIScrollRectSnapper::OnDrag(PointerEvent&) { SetSelectedItem(nullptr, false); }

void ZRUIScrollRectSnapper::DragEnd() {
    if (!m_scrollRect || PageCount() == 0) return;
    const Vec2 position = m_scrollRect->NormalizedPosition();
    const Vec2 velocity = m_scrollRect->Velocity();
    // A vertical view's first page is at the top, where its position is 1.
    const int page = m_scrollRect->IsHorizontal() ? DetermineTargetSnapIndex(position.x, velocity.x)
                                                  : DetermineTargetSnapIndex(1 - position.y, -velocity.y);
    Log::Info(fmt::format("Target: {}", page));
    SetSelectedItem(&m_gridLayout->Object().Child(page), false);
}

int ZRUIScrollRectSnapper::FindNearestSnapIndex(float position) const {
    const int last = std::max(PageCount() - 1, 0);
    return Math::Clamp(Math::FloorToInt(position * last + 0.5f), 0, last);
}

int ZRUIScrollRectSnapper::DetermineTargetSnapIndex(float position, float speed) const {
    const int fling = speed < -m_minimumSpeed ? 1 : speed > m_minimumSpeed ? -1 : 0;
    return Math::Clamp(FindNearestSnapIndex(position) + fling, 0, std::max(PageCount() - 1, 0));
}
