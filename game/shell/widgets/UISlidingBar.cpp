/*
 * Moves a bar between its laid-out place and a point off towards its edge, by a fade that runs
 * from 0 to 1. Show and Hide set the direction, and each call of Slide takes one step and switches
 * the object off once a hidden bar is back at 0.
 */
#include "game/shell/widgets/UISlidingBar.h"

#include "engine/canvas/UIRect.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/ZRMath.h"

void UISlidingBar::Describe(Fields<UISlidingBar>& f) {
    f.Base<Component>();
    FIELD(m_fFadeSpeed);
}

void UISlidingBar::OnCreated() {
    // Has to be read before the first Slide, which moves the rect and reckons from this place.
    m_vInitialPos = UIRect::Of(Object()).AnchoredPosition();
    Object().SetActive(false);
}

void UISlidingBar::Show() {
    Object().SetActive(true);
    m_bVisible = true;
    if (m_fFade == 0) OnFrame(0);  // or it would be drawn once where it was laid out, with nothing written on it
}

void UISlidingBar::Hide(bool bImmediate) {
    m_bVisible = false;
    // Otherwise the object stays active, so that Slide can still carry it out.
    if (!bImmediate) return;
    Object().SetActive(false);
    m_fFade = 0;
}

bool UISlidingBar::Slide(Edge from) {
    constexpr float kWay = 150;  // canvas units
    m_fFade = Math::MoveTowards(m_fFade, m_bVisible ? 1.f : 0.f, Time::UnscaledDelta() * m_fFadeSpeed);
    if (!m_bVisible && m_fFade == 0) Object().SetActive(false);

    const float away = Math::Lerp(kWay, 0.f, ZRMath::EaseIn(m_fFade));
    const Vec2 place = m_vInitialPos + Vec2(0, from == Edge::Top ? away : -away);
    if (UIRect& rect = UIRect::Of(Object()); rect.AnchoredPosition() != place) rect.SetAnchoredPosition(place);
    return m_fFade > 0;
}
