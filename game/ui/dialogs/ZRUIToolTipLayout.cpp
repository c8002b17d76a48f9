/*
 * Shows a text box with an arrow beside its trigger, one box at a time through s_currentlyOpen.
 * Show activates the object and leaves the placing to the next OnFrame, where LayOut sizes the
 * box, pins it to the trigger and then moves it under the holder. Later frames watch for input or
 * a change of selection and call Hide, which plays the tween backward. When that has ended,
 * FinishHiding switches the object off and returns it to the trigger, ready for the next LayOut.
 */
#include "game/ui/dialogs/ZRUIToolTipLayout.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutElements.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "engine/input/Selection.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Button.h"
#include "game/foundation/runtime/tweeners/ZRTweenerExtended.h"
#include "game/ui/input/ZRMouse.h"

namespace {

constexpr float kNarrowestToolTip = 10;  // canvas units

// Gives the anchor as a fraction of the parent's rectangle, with y growing upward.
Vec2 PointOf(ZRUIToolTipLayout::AnchorTypes anchor) {
    using enum ZRUIToolTipLayout::AnchorTypes;
    switch (anchor) {
    case Left: return {0, 0.5f};
    case Right: return {1, 0.5f};
    case Top: return {0.5f, 1};
    case Bottom: return {0.5f, 0};
    case Center: break;
    }
    return Vec2(0.5f);
}

// Equal anchors make a single point, so the position is an offset from it and the rectangle
// doesn't stretch with its parent.
void PinTo(UIRect& rect, Vec2 anchor, Vec2 position) {
    rect.SetAnchors(anchor, anchor);
    rect.SetAnchoredPosition(position);
}

}  // namespace

void ZRUIToolTipLayout::Describe(Fields<ZRUIToolTipLayout>& f) {
    f.Base<Component>();
    FIELD(m_tooltipContent);
    FIELD(m_text);
    FIELD(m_arrow_left);
    FIELD(m_arrow_right);
    FIELD(m_arrow_top);
    FIELD(m_arrow_bottom);
    FIELD(m_padding);
    FIELD(m_expansion);
    FIELD(m_anchor);
    FIELD(m_slide);
    FIELD(m_extraOffset);
    FIELD(m_width);
    FIELD(m_triggerButton);
    FIELD(m_triggerRect);
    FIELD(m_holderRect);
    OPERATION(Show);
    OPERATION(Hide);
    OPERATION(SetText);
    OPERATION(Enable);
    OPERATION(Disable);
}

void ZRUIToolTipLayout::Initialise(ExpansionTypes direction, AnchorTypes anchor, float slide, Vec2 positionalOffset,
                                   Button* triggerButton, float textWidth, SceneObject* triggerRect,
                                   SceneObject* holderRect) {
    m_expansion = direction;
    m_anchor = anchor;
    m_slide = slide;
    m_extraOffset = positionalOffset;
    m_triggerButton = triggerButton;
    m_width = textWidth;
    m_triggerRect = triggerRect;
    m_holderRect = holderRect;
    SetUp();
}

void ZRUIToolTipLayout::OnFirstFrame() {
    // Show may already have done the set-up; doing it again would hide the tooltip through
    // FinishHiding.
    if (!m_initialised) SetUp();
}

void ZRUIToolTipLayout::SetUp() {
    m_initialised = true;
    m_myTransform = &UIRect::Of(Object());
    m_tweener = Object().Get<ZRTweenerExtended>();
    if (m_tweener) m_tweener->Reset();
    FinishHiding();
    // Assigning replaces the subscription of an earlier set-up; without a button it is left empty.
    m_triggerClicked = m_triggerButton ? m_triggerButton->onClick.Listen([this] { Show(); }) : Subscription();
}

void ZRUIToolTipLayout::SetText(std::string_view text) {
    if (m_text) m_text->SetText(text);
}

bool ZRUIToolTipLayout::IsAnimating() const { return m_tweener && m_tweener->IsTweening(); }

void ZRUIToolTipLayout::Show() {
    if (!m_initialised) SetUp();
    // A tooltip on its way out can't be shown again until FinishHiding has run, and an empty text
    // never opens a box.
    if (!m_enabled || m_currentlyShown || m_hiding || IsAnimating() || !m_text || m_text->Text().empty()) return;
    if (s_currentlyOpen) s_currentlyOpen->Hide();
    s_currentlyOpen = this;
    m_currentlyShown = true;
    m_selectedWhenShown = Selection::Current();
    m_layoutNextFrame = true;
    Object().SetActive(true);
    if (m_tweener) m_tweener->Play(true);
}

void ZRUIToolTipLayout::Hide() {
    if (!m_currentlyShown) return;
    if (m_tweener) m_tweener->Play(false);
    m_currentlyShown = false;
    m_hiding = true;
}

void ZRUIToolTipLayout::OnFrame(float) {
    // This frame does nothing but the layout, so the input that opened the tooltip isn't taken for
    // the one that closes it.
    if (m_layoutNextFrame) return LayOut();
    if (ZRMouse::GetButtonDown(0) || Input::AnythingWentDown() || Selection::Current() != m_selectedWhenShown) Hide();
    // Without a tweener nothing animates, and the tooltip goes in the same frame as the call to
    // Hide.
    if (m_hiding && !IsAnimating()) FinishHiding();
}

void ZRUIToolTipLayout::FinishHiding() {
    m_currentlyShown = m_hiding = false;
    Object().SetActive(false);
    // LayOut pins the object relative to its parent, so it has to be under the trigger again
    // before the next showing.
    if (m_triggerRect && Object().Parent() != m_triggerRect) Object().SetParent(m_triggerRect);
    // Another tooltip may have taken the place while this one was fading; its entry must stay.
    if (s_currentlyOpen == this) s_currentlyOpen = nullptr;
}

void ZRUIToolTipLayout::LayOut() {
    m_layoutNextFrame = false;
    if (!m_tooltipContent || !m_text) return;
    // A width of 10 or less counts as not set and gives the default.
    if (auto* element = m_text->Object().Get<LayoutElement>())
        element->SetPreferredWidth(m_width > kNarrowestToolTip ? m_width : DEFAULT_TOOLTIP_WIDTH);
    Layout::Force(m_tooltipContent->Object());  // the arrow's place depends on the box's size

    SceneObject* arrow = nullptr;
    Vec2 pivot(0.5f), away;
    // The arrow sits on the side that faces the trigger. Opening to the left, the box has its
    // pivot on its right edge and so extends leftward, and a padding of 8 moves it by -8 in x.
    switch (m_expansion) {
    case ExpansionTypes::Left: arrow = m_arrow_right, pivot = {1, LateralPivot(true)}, away = {-1, 0}; break;
    case ExpansionTypes::Right: arrow = m_arrow_left, pivot = {0, LateralPivot(true)}, away = {1, 0}; break;
    case ExpansionTypes::Up: arrow = m_arrow_bottom, pivot = {LateralPivot(false), 0}, away = {0, 1}; break;
    case ExpansionTypes::Down: arrow = m_arrow_top, pivot = {LateralPivot(false), 1}, away = {0, -1}; break;
    }
    m_tooltipContent->SetPivot(pivot);
    m_tooltipContent->SetAnchoredPosition({});
    PinTo(*m_myTransform, PointOf(m_anchor), away * m_padding + m_extraOffset);
    // The arrow's anchor is the same fraction as the box's pivot, so the two agree on the place
    // along the edge.
    if (arrow) PinTo(UIRect::Of(*arrow), pivot, {});
    for (SceneObject* each : {m_arrow_left, m_arrow_right, m_arrow_top, m_arrow_bottom})
        if (each) each->SetActive(each == arrow);
    // This comes last, since the anchors above are reckoned against the trigger; keeping the world
    // place holds the box where it was put while its parent changes.
    if (m_holderRect) Object().SetParent(m_holderRect, Keep::WorldPlace);
}

// The arrow stays clear of the box's corners.
float ZRUIToolTipLayout::LateralPivot(bool alongHeight) const {
    const int axis = alongHeight ? 1 : 0;
    const Image* box = m_tooltipContent->Object().Get<Image>();
    const float side = m_tooltipContent->Size()[axis];
    // Without a sliced border there are no corners to avoid, and a side of 0 can't be divided by;
    // the slide is then used as it is, without clamping.
    if (!box || box->GetType() != Image::Type::Sliced || !box->GetSprite() || !m_arrow_left || side == 0)
        return 1 - m_slide;
    const Margins& border = box->GetSprite()->Border();
    // The inset is the border plus half the arrow, as a share of the side. With a border of 20, an
    // arrow of 20 and a side of 100 it is 0.3, so slides of 0, 0.5 and 1 give pivots of 0.7, 0.5
    // and 0.3. The left arrow's size stands for all four.
    const float inset =
        ((alongHeight ? border.bottom : border.left) + UIRect::Of(*m_arrow_left).Size()[axis] / 2) / side;
    return 1 - (inset + (1 - 2 * inset) * std::clamp(m_slide, 0.f, 1.f));
}
