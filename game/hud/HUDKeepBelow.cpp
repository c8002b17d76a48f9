/*
 * Each late frame slides the object towards its home or the place just under the other rectangle,
 * whichever is lower; enabling it jumps there at once.
 */
#include "game/hud/HUDKeepBelow.h"

#include <limits>

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/RealTime.h"

void HUDKeepBelow::Describe(Fields<HUDKeepBelow>& f) {
    f.Base<Component>();
    FIELD(m_above);
    FIELD(m_gap);
}

void HUDKeepBelow::OnCreated() { m_home = UIRect::Of(Object()).AnchoredPosition(); }

void HUDKeepBelow::OnEnabled() { Approach(std::numeric_limits<float>::max()); }

void HUDKeepBelow::OnLateFrame(float) {
    constexpr float kSpeed = 700;  // canvas units per second
    Approach(kSpeed * RealTime::deltaTime());
}

void HUDKeepBelow::Approach(float furthest) {
    // With the upper one at y -20, 100 high and a gap of 10, the limit is -130; a home at -150 is
    // already lower and stays.
    Vec2 wanted = m_home;
    if (m_above && m_above->Object().IsActiveInHierarchy())
        wanted.y = std::min(wanted.y, m_above->AnchoredPosition().y - m_above->Size().y - m_gap);
    UIRect& rect = UIRect::Of(Object());
    if (rect.AnchoredPosition() != wanted)
        rect.SetAnchoredPosition(Math::MoveTowards(rect.AnchoredPosition(), wanted, furthest));
}
