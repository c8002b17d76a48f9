/*
 * Slides two halves towards each other and widens their pistons by the same distance. OnCreated
 * measures the open pose, and Close works from those measurements, so repeated calls do not add
 * up.
 */
#include "game/screens/knight/forge/Crafting_Cast.h"

#include <algorithm>

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/ZRMath.h"

namespace crafting_cast {

constexpr size_t kMovingPistons = 3;

void MoveTo(UIRect& half, float x) { half.SetAnchoredPosition({x, half.AnchoredPosition().y}); }

void Stretch(const std::vector<Ref<UIRect>>& pistons, float width) {
    for (size_t i = 0; i < std::min(pistons.size(), kMovingPistons); ++i) pistons[i]->SetSize(Axis::Horizontal, width);
}

}  // namespace crafting_cast

void Crafting_Cast::Describe(Fields<Crafting_Cast>& f) {
    f.Base<Component>();
    FIELD(m_leftCast).Required();
    FIELD(m_rightCast).Required();
    FIELD(m_leftPistons).Required();
    FIELD(m_rightPistons).Required();
    FIELD(m_distanceChange);
}

void Crafting_Cast::OnCreated() {
    m_leftCastStartX = m_leftCast->AnchoredPosition().x;
    m_rightCastStartX = m_rightCast->AnchoredPosition().x;
    // The first left piston gives the starting width for both sides, so the pistons that move
    // should share one width.
    m_pistonMinSize = m_leftPistons.empty() ? 0 : m_leftPistons.front()->Width();
}

void Crafting_Cast::Close(float amount) {
    // With a distance of 36 and an eased amount of 0.5, the left half moves by +18, the right by
    // -18, and the pistons grow by 18.
    const float distance = m_distanceChange * ZRMath::EaseIn(amount);
    crafting_cast::MoveTo(*m_leftCast, m_leftCastStartX + distance);
    crafting_cast::MoveTo(*m_rightCast, m_rightCastStartX - distance);
    crafting_cast::Stretch(m_leftPistons, m_pistonMinSize + distance);
    crafting_cast::Stretch(m_rightPistons, m_pistonMinSize + distance);
}
