#include "game/enemies/Leap.h"

#include <cmath>

#include "game/combat/Steering.h"
#include "game/enemies/AttackableWaypointNPC.h"
#include "game/mission/scripting/Spawner.h"

namespace leap {

constexpr float c_fJumpAnimStartT = 0.18f;  // the shares of its time between which the body travels
constexpr float c_fJumpAnimEndT = 0.65f;
constexpr float kTimeToWaypoint = 4 / 3.f;  // seconds, however far that is
constexpr float kArc = 0.35f;               // metres for each metre between the heights of its ends
constexpr float kTurnRate = 225;            // degrees per second

}  // namespace leap

std::optional<Leap> Leap::ToNextWaypoint(const AttackableWaypointNPC& unit) {
    const int next = unit.GetLastWaypointPassed() + 1;
    if (!unit.m_Spawner || !unit.m_Spawner->GetWayPoint(next)) return {};
    const SpawnerPathSample landing = unit.m_Spawner->SampleAtWayPoint(next);
    const Vec3 ahead = Math::Normalized(Math::Horizontal(landing.vDir));
    const Vec3 right(ahead.z, 0, -ahead.x);
    return Leap{.from = unit.Object().Position(),
                .to = landing.vPos + right * (unit.GetSpawnOfset().x * landing.fHalfWidth),
                .duration = leap::kTimeToWaypoint};
}

float Leap::Advance(float dt) {
    elapsed += dt;
    return Math::InverseLerp(leap::c_fJumpAnimStartT, leap::c_fJumpAnimEndT, elapsed / duration);
}

void Leap::CarryToWaypoint(SceneObject& body, float dt) {
    const float flown = Advance(dt);
    const float arc = std::abs(to.y - from.y) * leap::kArc * std::sin(Math::kPi * flown);
    body.SetPosition(Math::Lerp(from, to, flown) + Math::kUp * arc);
    SteerTowards(body, to - from, leap::kTurnRate * dt);
}
