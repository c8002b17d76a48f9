/*
 * Pops a tooltip open and shut by scaling its object between nothing and full size. Show makes it
 * active and starts the tweener forward; OnFrame applies the eased value and calls Hide on a
 * press, or when s_last names a newer tooltip. After showing, the box is fitted to its text by a
 * routine that waits for the layout.
 */
#include "game/ui/dialogs/ZRUIToolTip.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "engine/scene/Routine.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/ui/input/ZRMouse.h"

void ZRUIToolTip::Describe(Fields<ZRUIToolTip>& f) {
    f.Base<Component>();
    FIELD(m_text);
    FIELD(m_rtLeft);
    FIELD(m_rtRight);
    FIELD(m_onlyShowWhenNotInteractable);
    FIELD(m_showOnAwake);
    FIELD(m_dontCloseOthers);
    OPERATION(Show);
    OPERATION(Hide);
}

void ZRUIToolTip::Initialise() {
    if (m_initialised) return;
    m_initialised = true;
    m_rt = &UIRect::Of(Object());
    // The sign is read once, before UpdateScale first writes the scale; at a scale of 0 the
    // mirroring would be lost.
    m_xScale = Object().LocalScale().x < 0 ? -1 : 1;
    m_yScale = Object().LocalScale().y < 0 ? -1 : 1;
    // Turns of 90, -90 and 270 degrees all give 90 here and count as lying on the side; 0 and 180
    // give 0.
    const float degrees = std::fmod(std::abs(Object().LocalEuler().z), 180.f);
    m_resizeHorizontally = std::abs(degrees - 90) < 1;
}

void ZRUIToolTip::OnFirstFrame() {
    if (m_showOnAwake) Show(false);
}

bool ZRUIToolTip::Show(bool buttonInteractable) {
    Initialise();
    if ((buttonInteractable && m_onlyShowWhenNotInteractable) || !SetUpPositionAndText()) return true;
    Object().SetActive(true);
    s_last = this;
    if (m_text) m_text->Rebuild();
    m_mustResize = true;
    UpdateScale(0);
    // Keeps the press that opened the tooltip from closing it in the next OnFrame.
    m_justActivated = true;
    m_tweener.Forward();
    return false;
}

void ZRUIToolTip::Hide() {
    // Above 0 this just turns the tweener back; a call that finds it at 0 switches the object off.
    if (m_tweener.GetValue() != 0) return m_tweener.Backward();
    m_tweener.Reset();
    Object().SetActive(false);
}

void ZRUIToolTip::OnFrame(float) {
    const bool replaced = s_last != this && !m_dontCloseOthers;
    const bool pressed = ZRMouse::GetButtonDown(0) || Input::AnythingWentDown();
    if (replaced || (pressed && !m_justActivated)) Hide();
    m_tweener.Update(true);
    UpdateScale(ZRMath::EaseIn(m_tweener.GetValue()));
    m_justActivated = false;
    // The request stays pending while the object is inactive.
    if (!m_mustResize || !Object().IsActiveInHierarchy()) return;
    m_mustResize = false;
    AdjustSizeToFitText();
}

void ZRUIToolTip::UpdateScale(float scaleValue) {
    Object().SetLocalScale({m_xScale * scaleValue, m_yScale * scaleValue, 1});
}

void ZRUIToolTip::AdjustSizeToFitText() { StartRoutine(ResizeOnceLaidOut()); }

Routine ZRUIToolTip::ResizeOnceLaidOut() {
    constexpr int kFramesToSettle = 3;
    co_await Wait::Frames(kFramesToSettle);
    if (!m_text) co_return;
    // A text 100 high gives 165; one 40 high gives 105, which is raised to 120.
    const float length = std::max(m_text->TextBounds().height + Margin, MinTextSize);
    if (!m_resizeHorizontally) co_return m_rt->SetSize(Axis::Vertical, length);
    if (!m_rtLeft || !m_rtRight) co_return;
    const float left = m_rtLeft->Width(), right = m_rtRight->Width();
    const float whole = left + right + m_rt->Width();
    if (whole <= 0) co_return;
    // The end pieces keep their share of the whole: with 20, 60 and 20 units and a length of 165,
    // each end becomes 33.
    m_rtLeft->SetSize(Axis::Horizontal, length * left / whole);
    m_rtRight->SetSize(Axis::Horizontal, length * right / whole);
}

SceneObject* ZRUIToolTip::GetToolTipTextGO() const { return m_text ? &m_text->Object() : nullptr; }
