#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/math/Geometry.h"
#include "engine/physics/RayHit.h"
#include "engine/physics/Touches.h"
#include "engine/scene/Layers.h"

class BodyProxy;
class ColliderProxy;
class PhysicsProxy;
class btCollisionObject;
class btDiscreteDynamicsWorld;

// The physics library's world and the proxies in it. The game speaks to Physics and the components instead.
class PhysicsWorld {
public:
    PhysicsWorld();
    ~PhysicsWorld();

    void Queue(Collider& collider);
    void Sync();  // brings the queued colliders up to date; the questions below count on that

    // The rays' directions are of length 1.
    std::optional<RayHit> Raycast(const Ray& ray, float length, LayerMask layers) const;
    std::optional<RayHit> RaycastObstacles(const Ray& ray, float length, const PhysicsProxy& body) const;
    void RaycastAll(const Ray& ray, float length, LayerMask layers, std::vector<RayHit>& hits) const;
    RecycledVector<ColliderProxy*> CollidersNear(const Bounds& bounds) const;

    void FixedStep(float seconds);
    void PlaceObjects(float shareOfNextStep);

    void AddBody(BodyProxy& body);
    void RemoveBody(BodyProxy& body) { std::erase(m_bodies, &body); }
    void AddTrigger(ColliderProxy& trigger) { m_triggers.push_back(&trigger); }
    void RemoveTrigger(ColliderProxy& trigger) { std::erase(m_triggers, &trigger); }
    void WakeBodiesAround(const btCollisionObject& object);
    btDiscreteDynamicsWorld& Bullet() const;

private:
    struct Library;

    std::optional<RayHit> NearestHit(const Ray& ray, float length, int roles, LayerMask layers) const;
    void RebalanceTrees();
    RecycledVector<ColliderTouch> FindContacts() const;
    RecycledVector<ColliderTouch> FindTriggerOverlaps() const;

    std::unique_ptr<Library> m_library;
    std::vector<Ref<Collider>> m_queued;
    std::vector<BodyProxy*> m_bodies;  // parents first, since placing one carries those below it
    std::vector<ColliderProxy*> m_triggers;
    Touches m_touches;
};
