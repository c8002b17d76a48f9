/*
 * Checks and normalises what the game asks, passes it to the PhysicsWorld, and turns uneven frame
 * times into steps of fixed length. Each query brings queued collider changes into the world
 * before it looks, so a collider moved earlier in the frame is found at its new place. Step keeps
 * the time it has not yet used in m_unspent and places the objects by that remainder.
 */
#include "engine/physics/Physics.h"

#include "engine/physics/Collider.h"
#include "engine/physics/ColliderProxy.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/DebugDraw.h"
#include "engine/scene/Scenes.h"

namespace {

constexpr float kShortestFixedStep = 0.001f;
constexpr float kLongestFixedStep = 0.1f;
constexpr float kStepSlack = 1e-5f;  // seconds; rounding must not make frames as long as the step take none, then two

PhysicsWorld& SyncedWorld() {
    Physics::Simulation().Sync();
    return Physics::Simulation();
}

std::optional<Ray> WithUnitDirection(const Ray& ray) {
    const Ray unit{ray.origin, Math::Normalized(ray.direction)};
    // The negated comparison turns away NaN along with a direction of zero length.
    if (!IsWithinReach(unit.origin) || !(Math::LengthSquared(unit.direction) > 0)) return std::nullopt;
    return unit;
}

Color ColorOf(const Collider& collider) {
    constexpr Color kTrigger = Color::FromRgb(0xffd84a), kObstacle = Color::FromRgb(0x5cff7a);
    constexpr Color kAwake = Color::FromRgb(0xff6a4a), kAsleep = Color::FromRgb(0x5aa8ff);
    if (collider.IsTrigger()) return kTrigger;
    const RigidBody* body = collider.Body();
    if (!body || !body->MovesFreely()) return kObstacle;
    return body->IsAsleep() ? kAsleep : kAwake;
}

}  // namespace

Physics::Physics() : m_world(std::make_unique<PhysicsWorld>()) {}

Physics::~Physics() = default;

std::optional<RayHit> Physics::Raycast(const Ray& ray, float length, LayerMask layers) {
    const std::optional<Ray> unit = WithUnitDirection(ray);
    return unit ? SyncedWorld().Raycast(*unit, length, layers) : std::nullopt;
}

std::optional<RayHit> Physics::RaycastBetween(Vec3 from, Vec3 to, LayerMask layers) {
    // The length is measured separately because Raycast normalises the direction. Two equal points
    // give no direction and so no hit.
    return Raycast({from, to - from}, glm::distance(from, to), layers);
}

std::vector<RayHit> Physics::RaycastAll(const Ray& ray, float length, LayerMask layers) {
    std::vector<RayHit> hits;
    RaycastAll(ray, length, layers, hits);
    return hits;
}

void Physics::RaycastAll(const Ray& ray, float length, LayerMask layers, std::vector<RayHit>& hits) {
    hits.clear();
    if (const std::optional<Ray> unit = WithUnitDirection(ray)) SyncedWorld().RaycastAll(*unit, length, layers, hits);
}

std::vector<Collider*> Physics::CollidersNear(const Bounds& bounds) {
    std::vector<Collider*> found;
    // The world goes by its broad phase boxes, which may be larger than the shapes' bounds, so
    // each candidate's own bounds are tested again.
    for (const ColliderProxy* proxy : SyncedWorld().CollidersNear(bounds))
        if (proxy->Shape().WorldBounds().Intersects(bounds)) found.push_back(&proxy->Owner());
    return found;
}

void Physics::SetFixedStep(float seconds) {
    Instance().m_fixedStep = Math::Clamp(seconds, kShortestFixedStep, kLongestFixedStep);
}

void Physics::Step(float dt) {
    m_world->Sync();  // even while time stands still, or the queue would only grow
    if (dt <= 0) return;
    m_unspent += dt;
    // With steps of 1/60 s, a dt of 0.04 takes two and leaves 0.0067, so objects are placed at a
    // share of 0.4. The slack can leave m_unspent below zero by up to 0.00001, which the next
    // frame makes up.
    while (m_unspent + kStepSlack >= m_fixedStep) {
        m_unspent -= m_fixedStep;
        m_world->FixedStep(m_fixedStep);
    }
    m_world->PlaceObjects(m_unspent / m_fixedStep);
}

void Physics::DrawIfShown() {
    if (!DebugDraw::IsShown("colliders")) return;
    for (const Collider* collider : Scenes::FindAll<Collider>()) {
        const ColliderShape shape = collider->Shape();
        // IsUsable has to come before Triangles, which dereferences the mesh.
        if (!collider->IsRunning() || !shape.IsUsable()) continue;
        const Color color = ColorOf(*collider);
        const std::vector<Vec3> corners = shape.Triangles();
        const auto edge = [&](size_t from, size_t to) { DebugDraw::Line(corners[from], corners[to], color); };
        // Mesh triangles are outlined whole. The other kinds come in sixes from AddQuad as a, b,
        // c, a, c, d, so the edges drawn are a-b, b-c, c-d and d-a.
        if (shape.kind == ColliderShape::Kind::Mesh) {
            for (size_t i = 0; i < corners.size(); i += 3) edge(i, i + 1), edge(i + 1, i + 2), edge(i + 2, i);
        } else {
            // Two triangles make a quad, whose diagonal would only confuse.
            for (size_t i = 0; i < corners.size(); i += 6)
                edge(i, i + 1), edge(i + 1, i + 2), edge(i + 4, i + 5), edge(i + 5, i);
        }
    }
}
