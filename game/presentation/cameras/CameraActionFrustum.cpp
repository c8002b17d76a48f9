/*
 * Process starts from the direction of the walker, or of the last hostile when there is no walker,
 * and widens a left and a right edge and a range of elevations until they take in the units. The
 * target direction is the middle of both spans. With nobody there the last direction stays.
 */
#include "game/presentation/cameras/CameraActionFrustum.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/SceneObject.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"

namespace {

float ElevationOf(Vec3 direction) { return std::atan2(direction.y, std::hypot(direction.x, direction.z)); }

// Above 0 when `direction` is to the right of `edge`.
float SideOf(Vec3 edge, Vec3 direction) { return edge.z * direction.x - edge.x * direction.z; }

}  // namespace

void CameraActionFrustum::Process(Vec3 vCamPos) {
    AttackableObjectManager::GetHostileObjects(m_Objs);
    // Counted before the walker joins the list.
    m_iNumActiveHostiles = static_cast<int>(m_Objs.size());
    if (Player* walker = Game::GetWalker()) m_Objs.push_back(walker);
    if (m_Objs.empty()) return;

    const Vec3 toWalker = Math::Normalized(m_Objs.back()->Object().Position() - vCamPos);
    Vec3 left = Math::Horizontal(toWalker);
    Vec3 right = left;
    float lowest = ElevationOf(toWalker);
    float highest = lowest;
    for (const AttackableObject* unit : m_Objs) {
        const Vec3 toBase = unit->Object().Position() - vCamPos;
        const Vec3 flat = Math::Horizontal(toBase);
        // The level direction turned by 90 degrees: a unit at (0, 0, 10) with radius 2 gives (-2,
        // 0, 0), so its sides are at x -2 and 2.
        const Vec3 toLeftSide = Math::Normalized(Vec3(-flat.z, 0, flat.x)) * unit->ApproxRadius;
        if (SideOf(left, flat + toLeftSide) < 0) left = Math::Normalized(flat + toLeftSide);
        if (SideOf(right, flat - toLeftSide) > 0) right = Math::Normalized(flat - toLeftSide);
        lowest = std::min(lowest, ElevationOf(toBase));
        highest = std::max(highest, ElevationOf(toBase + Math::kUp * unit->ApproxHeight));
    }
    m_vTargetDir = Math::Normalized((left + right) / 2.f + Math::kUp * std::tan((lowest + highest) / 2));
    m_Objs.clear();
}
