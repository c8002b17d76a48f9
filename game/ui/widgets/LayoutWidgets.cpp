/*
 * Places canvas elements by measuring them and then writing positions, anchors or cell sizes. The
 * classes share no state. An element is kept on screen on call or a few frames after enabling, and
 * contents are centred once per switching on, while the button bar and the grid are laid out again
 * every frame and so follow changes of size without a call.
 */
#include "game/ui/widgets/LayoutWidgets.h"

#include <limits>

#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/text/TextLabel.h"

namespace {
constexpr float k_margin = 16;                // canvas units at each end of a button bar
constexpr float k_maxButtonSize = 0.333333f;  // of the width between the margins
}  // namespace

void ZRUIKeepOnScreen::Describe(Fields<ZRUIKeepOnScreen>& f) {
    f.Base<Component>();
    FIELD(m_UiElement);
    FIELD(m_parentFullScreenPanel);
    FIELD(m_FixPositionOnEnable);
    OPERATION(MoveObjectInsideScreen);
}

void ZRUIKeepOnScreen::OnEnabled() {
    if (m_FixPositionOnEnable) MoveObjectInsideScreen();
}

void ZRUIKeepOnScreen::MoveObjectInsideScreen() { StartRoutine(FixObjectPos()); }

Routine ZRUIKeepOnScreen::FixObjectPos() {
    co_await Wait::Frames(3);
    if (m_UiElement) CheckAndFixPositionObj(m_UiElement->AnchoredPosition().x, m_UiElement->AnchoredPosition().y);
}

void ZRUIKeepOnScreen::CheckAndFixPositionObj(float x, float y) {
    if (!m_UiElement || !m_parentFullScreenPanel) return;
    const Vec2 min(x - m_UiElement->Width() * m_UiElement->Pivot().x, y);
    // In a panel 1000 wide, an element 200 wide with its pivot at 0.5, asked for at x = 950, has
    // min at 850 and reaches 50 too far, so it ends at 900. At x = 50 min is -50, and it ends at
    // 100.
    const Vec2 beyond = glm::max(min + m_UiElement->Size() - m_parentFullScreenPanel->Size(), Vec2());
    m_UiElement->SetAnchoredPosition(Vec2(x, y) - beyond + glm::max(-min, Vec2()));
}

void ZRContentRectCenterer::Describe(Fields<ZRContentRectCenterer>& f) {
    f.Base<Component>();
    FIELD(ContentTransforms);
    FIELD(m_boundsImage);
}

ZRContentRectCenterer::Extents ZRContentRectCenterer::Update_TextBoxSizes() const {
    // Inside out, so that the first include() replaces both ends.
    Extents extents{Vec2(std::numeric_limits<float>::max()), Vec2(std::numeric_limits<float>::lowest())};
    const auto include = [&extents](Vec2 middle, Vec2 size) {
        extents = {glm::min(extents.min, middle - size / 2.f), glm::max(extents.max, middle + size / 2.f)};
    };
    for (const SceneObject* content : ContentTransforms) {
        if (!content || !content->IsActive()) continue;
        const Vec2 position(content->LocalPosition());
        if (const auto* label = content->Get<TextLabel>())
            include(position + label->TextBounds().Center(), label->TextBounds().Size());
        if (const auto* image = content->Get<Image>()) include(position, image->GetRect().SizeDelta());
    }
    return extents.min.x <= extents.max.x ? extents : Extents();
}

float ZRContentRectCenterer::GetContainerWidth() const { return UIRect::Of(Object()).SizeDelta().x; }

void ZRContentRectCenterer::OnFrame(float) {
    const Extents extents = Update_TextBoxSizes();
    const Vec3 middle((extents.max + extents.min) / 2.f, 0);
    if (m_boundsImage) {
        UIRect::Of(*m_boundsImage).SetSizeDelta(extents.max - extents.min);
        m_boundsImage->SetLocalPosition(middle);
    }
    // Contents from -20 to 100 have their middle at 40, so the object goes to -40 and that middle
    // falls on the parent's origin.
    Object().SetLocalPosition(-middle);
    SetEnabled(false);
}

void UIButtonBarLayout::Describe(Fields<UIButtonBarLayout>& f) {
    f.Base<Component>();
    FIELD(m_oneButtonAlign);
    FIELD(m_twoButtonAlign);
}

// Gives the part of the spare width that goes left of the first button: 0, 0.5 or 1. Split and
// Stretch give 0, as Split puts the spare between the buttons and Stretch leaves none.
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
    if (width <= 0 || m_rects.empty()) return;

    // From here on, in fractions of the bar's width.
    const size_t count = m_rects.size();
    const auto twoAre = [&](TwoButtonAlignment alignment) { return count == 2 && m_twoButtonAlign == alignment; };
    const float usable = (width - 2 * k_margin) / width;
    // At a width of 632, 600 are usable: one button gets about 200, two get 200 each or 300 when
    // stretched, and four get 150.
    const float each =
        std::min(usable / count, twoAre(TwoButtonAlignment::Stretch) ? usable : usable * k_maxButtonSize);
    const float spare = usable - each * count;
    float start = k_margin / width + spare * ShareOfSpareBefore(count);
    for (UIRect* rect : m_rects) {
        rect->SetPivot(Vec2(0.5f));
        rect->SetAnchors({start, 0}, {start + each, 1});
        // Without offsets the rect fills its anchors exactly, over the full height of the bar.
        rect->SetOffsets({}, {});
        // With two split buttons at a width of 632, the first runs from 16 to 216 and the second
        // from 416 to 616.
        start += each + (twoAre(TwoButtonAlignment::Split) ? spare : 0);
    }
}

void SizeGridCellToFit::Describe(Fields<SizeGridCellToFit>& f) {
    f.Base<Component>();
    FIELD(cellWidth);
    FIELD(cellHeight);
}

void SizeGridCellToFit::OnFrame(float) {
    auto* grid = Object().Get<GridLayout>();
    if (!grid) return;
    const Vec2 whole = grid->GetRect().Size();
    // A side that is not fitted keeps its present size.
    grid->SetCellSize({cellWidth ? whole.x : grid->CellSize().x, cellHeight ? whole.y : grid->CellSize().y});
}
