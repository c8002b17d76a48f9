/*
 * Each step bounds the hostiles and the focus by a circle seen from above and a range of heights,
 * and eases m_vBounds towards them. A second mix, weighted by m_fBlendToSpline, draws the result
 * towards a small sphere above the focus, and m_vCurrentBounds holds what the camera is given. The
 * two are kept apart so that drifting to the focus does not disturb the tracking of the fight.
 */
#include "game/presentation/cameras/CameraActionTracker.h"

#include <algorithm>

#include "game/combat/AttackableObjectManager.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/presentation/cameras/CameraManager.h"

namespace {

constexpr float kFocusHeight = 8;  // metres
constexpr float kFocusRadius = 2;
constexpr float kSmallestFightRadius = 4;
constexpr float kSeedRadius = 0.0001f;

// Shares per second.
constexpr float kFollowRateInFight = 0.5f;
constexpr float kFollowRateAlone = 2;
constexpr float kDriftToFightRate = 0.333f;
constexpr float kDriftToFocusRate = 0.667f;

}  // namespace

void CameraActionTracker::Process(float fTimeStep) {
    float low = 0, high = 0;
    m_Points.clear();
    AttackableObjectManager::GetHostileObjectPositions(m_Points, low, high);
    const bool hostiles = high > low;

    const Vec3 focus = m_Points.emplace_back(Focus());
    low = std::min(low, focus.y);
    high = std::max(high, focus.y);
    const Vec4 circle = ComputeBoundingCircle(m_Points);
    const Vec4 fight(circle.x, (high + low) / 2, circle.z, std::max(circle.w, kSmallestFightRadius));

    // The share of the remaining way: at 0.5 per second a step of 0.02 seconds covers 1 percent.
    // The first step takes a share of 1 and so jumps.
    const float catchUp = m_bInitialised ? (hostiles ? kFollowRateInFight : kFollowRateAlone) * fTimeStep : 1;
    m_vBounds = Math::Lerp(m_vBounds, fight, catchUp);
    m_fHalfHeight = Math::Lerp(m_fHalfHeight, (high - low) / 2, catchUp);
    m_bInitialised = true;

    const Player* walker = Game::GetWalker();
    const bool fighting = hostiles && !(walker && walker->IsMovingQuickly());
    // The full way to the focus takes about 1.5 seconds, the way back about 3.
    m_fBlendToSpline =
        Math::Clamp01(m_fBlendToSpline + (fighting ? -kDriftToFightRate : kDriftToFocusRate) * fTimeStep);
    const Vec4 focusBounds(focus + Math::kUp * kFocusHeight, kFocusRadius);
    m_vCurrentBounds = Math::Lerp(m_vBounds, focusBounds, Math::SmoothStep(0, 1, m_fBlendToSpline));
}

Vec3 CameraActionTracker::Focus() const {
    if (const Player* walker = Game::GetWalker(); walker && m_bIncludePlayer) return walker->GetPosition();
    const CameraManager* cameras = CameraManager::GetInstance();
    return cameras ? cameras->GetLookTowardsPos() : Vec3();
}

// The "bouncing bubble": two passes draw the circle towards whatever is outside it, and a last one takes in the rest.
Vec4 CameraActionTracker::ComputeBoundingCircle(std::span<const Vec3> points) {
    if (points.empty()) return {};

    Vec2 center(points[0].x, points[0].z);
    // Not 0, because the ratio below divides by it.
    float radius = kSeedRadius;
    for (int pass = 0; pass < 2; ++pass) {
        for (const Vec3& point : points) {
            const Vec2 flat(point.x, point.z);
            const float ratio = glm::distance(center, flat) / radius;
            if (ratio <= 1) continue;
            // The new circle just touches the point: with radius 1 and a point at distance 2 the
            // radius becomes 1.25 and the centre moves by 0.75. The far side moves from -1 to
            // -0.5, so points there may drop out, which is why the last pass is needed.
            radius *= (ratio + 1 / ratio) / 2;
            center = Math::Lerp(center, flat, (1 - 1 / (ratio * ratio)) / 2);
        }
    }
    for (const Vec3& point : points) {
        const Vec2 flat(point.x, point.z);
        const float distance = glm::distance(center, flat);
        if (distance <= radius) continue;
        // Here the old circle stays inside the new one, so no point is lost again: radius 1 and
        // distance 2 give radius 1.5 and a move of 0.5, which spans -1 to 2.
        radius = (radius + distance) / 2;
        center = Math::Lerp(center, flat, (distance - radius) / distance);
    }
    return {center.x, 0, center.y, radius};
}
