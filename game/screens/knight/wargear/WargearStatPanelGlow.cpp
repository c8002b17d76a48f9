/*
 * Keeps a rectangle at a set offset from its target and taller than it by a constant, writing only
 * what has changed since the last frame.
 */
#include "game/screens/knight/wargear/WargearStatPanelGlow.h"

#include <utility>

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"

void WargearStatPanelGlow::Describe(Fields<WargearStatPanelGlow>& f) {
    f.Base<Component>();
    FIELD(m_target).Required();
    FIELD(m_offset);
}

// The difference is taken once: a glow of 120 around a target of 100 keeps 20 extra.
void WargearStatPanelGlow::OnLoaded() { m_extraHeight = UIRect::Of(Object()).Height() - m_target->Height(); }

void WargearStatPanelGlow::OnLateFrame(float) {
    const Vec3 position = m_target->Object().Position();
    if (std::exchange(m_lastPosition, position) != position)
        Object().SetPosition(m_target->Object().PointToWorld({m_offset, 0}));
    const float height = m_target->Height();
    if (std::exchange(m_lastHeight, height) != height)
        UIRect::Of(Object()).SetSize(Axis::Vertical, height + m_extraHeight);
}
