/*
 * Runs Bullet's world and keeps the engine's proxies in step with it. Rays use Bullet's broad
 * phase just to find boxes on their way; the exact hit comes from each collider's own shape. A
 * fixed step syncs colliders and bodies, simulates if a body is awake, places the objects, then
 * reports contacts and lastly trigger overlaps. Queued colliders reach Bullet through Sync, so
 * queries made before it see the old state.
 */
#include "engine/physics/PhysicsWorld.h"

#include <btBulletDynamicsCommon.h>

#include <algorithm>

#include "engine/physics/BodyProxy.h"
#include "engine/physics/BulletMath.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ColliderProxy.h"
#include "engine/physics/RayWalk.h"

namespace {

constexpr float kTouchingGap = 0.02f;  // metres

PhysicsProxy& ProxyOf(const btBroadphaseProxy& entry) {
    return PhysicsProxy::Of(*static_cast<const btCollisionObject*>(entry.m_clientObject));
}

// The filter group doubles as a type tag: whatever is not a free body must be a ColliderProxy, or
// this cast is wrong. Free bodies give null.
ColliderProxy* ColliderOf(const btBroadphaseProxy& entry) {
    return entry.m_collisionFilterGroup == PhysicsProxy::kFreeBody ? nullptr
                                                                   : static_cast<ColliderProxy*>(&ProxyOf(entry));
}

// Takes the place of Bullet's own group and mask test, so it repeats that test before asking about
// layers.
struct PairFilter final : btOverlapFilterCallback {
    bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override {
        return (a->m_collisionFilterGroup & b->m_collisionFilterMask) &&
               (b->m_collisionFilterGroup & a->m_collisionFilterMask) && ProxyOf(*a).CollidesWith(ProxyOf(*b));
    }
};

struct OverlapTest final : btCollisionWorld::ContactResultCallback {
    btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper*, int, int,
                             const btCollisionObjectWrapper*, int, int) override {
        // Bullet may also report points that are still a little apart; a distance of zero or less
        // means the shapes really meet.
        overlaps |= point.getDistance() <= 0;
        return 0;
    }

    bool overlaps = false;
};

const ColliderProxy* ColliderAmong(const btBroadphaseProxy& entry, int roles, LayerMask layers) {
    return (entry.m_collisionFilterGroup & roles) && layers.Has(ProxyOf(entry).Layer()) ? ColliderOf(entry) : nullptr;
}

constexpr int kColliderRoles = PhysicsProxy::kObstacle | PhysicsProxy::kSensor;

btDefaultCollisionConstructionInfo PoolSizes() {
    constexpr int kPairs = 512;  // more are taken from the heap
    btDefaultCollisionConstructionInfo sizes;
    sizes.m_defaultMaxPersistentManifoldPoolSize = sizes.m_defaultMaxCollisionAlgorithmPoolSize = kPairs;
    return sizes;
}

}  // namespace

// The order of members matters: the world holds pointers to those above it, so it is built after
// them and destroyed before them.
struct PhysicsWorld::Library {
    PairFilter filter;
    btDefaultCollisionConfiguration configuration{PoolSizes()};
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    RayWalk rayWalk;
    int leavesWhenBalanced[2] = {};  // of the broad phase's trees: what has lately moved, and the rest
};

PhysicsWorld::PhysicsWorld() : m_library(std::make_unique<Library>()) {
    constexpr float kSlowestBounce = 1;  // metres per second
    Bullet().getPairCache()->setOverlapFilterCallback(&m_library->filter);
    // Bullet then refreshes the boxes of active objects alone, so whoever moves an idle one must
    // update its box.
    Bullet().setForceUpdateAllAabbs(false);
    // Slower impacts do not bounce, which lets things come to rest.
    Bullet().getSolverInfo().m_restitutionVelocityThreshold = kSlowestBounce;
    constexpr size_t kBodiesInAHardFight = 512;
    m_bodies.reserve(kBodiesInAHardFight);
}

PhysicsWorld::~PhysicsWorld() = default;

btDiscreteDynamicsWorld& PhysicsWorld::Bullet() const { return m_library->world; }

void PhysicsWorld::Queue(Collider& collider) { m_queued.push_back(&collider); }

void PhysicsWorld::Sync() {
    // By now a queued collider may be gone or without a proxy, so both are tested. Nothing may be
    // queued during this loop, as growing the list would invalidate it.
    for (const Ref<Collider>& collider : m_queued)
        if (collider && collider->m_proxy) collider->m_proxy->Sync();
    m_queued.clear();
}

std::optional<RayHit> PhysicsWorld::Raycast(const Ray& ray, float length, LayerMask layers) const {
    return NearestHit(ray, length, kColliderRoles, layers);
}

// Sees obstacles but not sensors, and just on the layers that the given body collides with.
std::optional<RayHit> PhysicsWorld::RaycastObstacles(const Ray& ray, float length, const PhysicsProxy& body) const {
    return NearestHit(ray, length, PhysicsProxy::kObstacle, Layers::CollidingWith(body.Layer()));
}

std::optional<RayHit> PhysicsWorld::NearestHit(const Ray& ray, float length, int roles, LayerMask layers) const {
    std::optional<RayHit> nearest;
    for (const RayWalk::Crossing& crossing : m_library->rayWalk.Crossings(m_library->broadphase, ray, length)) {
        // Crossings come sorted by where the ray enters their boxes, and length shrinks to the
        // best hit so far. With boxes at 2, 3 and 6 and a hit at 5 in the first, the second is
        // still tried, since it could hide a hit at 4; the third begins too far away and ends the
        // search.
        if (crossing.distance > length) break;
        const ColliderProxy* collider = ColliderAmong(crossing.Entry(), roles, layers);
        const std::optional<RayHit> hit = collider ? collider->Raycast(ray, length) : std::nullopt;
        if (!hit) continue;
        nearest = hit;
        length = hit->distance;
    }
    return nearest;
}

void PhysicsWorld::RaycastAll(const Ray& ray, float length, LayerMask layers, std::vector<RayHit>& hits) const {
    for (const RayWalk::Crossing& crossing : m_library->rayWalk.Crossings(m_library->broadphase, ray, length)) {
        const ColliderProxy* collider = ColliderAmong(crossing.Entry(), kColliderRoles, layers);
        // Boxes are sorted by their own entry, not by the hit inside, so each hit is inserted at
        // its place. The list must come in empty or sorted.
        if (const auto hit = collider ? collider->Raycast(ray, length) : std::nullopt)
            hits.insert(std::ranges::upper_bound(hits, hit->distance, {}, &RayHit::distance), *hit);
    }
}

// Goes by broad phase boxes, so the result can hold colliders that are merely close; both callers
// test further. Free bodies are passed over.
RecycledVector<ColliderProxy*> PhysicsWorld::CollidersNear(const Bounds& bounds) const {
    struct Collector final : btBroadphaseAabbCallback {
        bool process(const btBroadphaseProxy* entry) override {
            if (ColliderProxy* collider = ColliderOf(*entry)) found.push_back(collider);
            return true;
        }
        RecycledVector<ColliderProxy*> found;
    } collector;
    m_library->broadphase.aabbTest(ToBullet(bounds.Min()), ToBullet(bounds.Max()), collector);
    // A member of a local object would be copied by a plain return, hence the move.
    return std::move(collector.found);
}

void PhysicsWorld::FixedStep(float seconds) {
    Sync();
    for (BodyProxy* body : m_bodies) {
        body->Sync();
        body->BeginStep();
    }
    if (std::ranges::any_of(m_bodies, [](const BodyProxy* body) { return body->BulletBody().isActive(); })) {
        // With 0 substeps Bullet advances once by exactly this time, without dividing it by a
        // clock of its own.
        Bullet().stepSimulation(seconds, 0);
        for (BodyProxy* body : m_bodies) body->EndStep();
        PlaceObjects(1);
    } else {
        // With no body awake the costly simulation is skipped, but colliders may still have come,
        // gone or moved, so the pairs are refreshed.
        Bullet().computeOverlappingPairs();
    }
    RebalanceTrees();
    m_touches.ReportContacts(FindContacts());
    // Placing objects and reporting contacts can both have moved colliders, and the trigger test
    // reads their proxies. Without triggers this can wait for the next Sync.
    if (!m_triggers.empty()) Sync();
    m_touches.ReportTriggerOverlaps(FindTriggerOverlaps());
}

void PhysicsWorld::PlaceObjects(float shareOfNextStep) {
    // Placing a parent carries the objects below it, so all bodies finish FollowObject before the
    // first one is placed.
    for (BodyProxy* body : m_bodies) body->FollowObject();
    for (BodyProxy* body : m_bodies) body->PlaceObject(shareOfNextStep);
}

void PhysicsWorld::AddBody(BodyProxy& body) {
    // Keeps parents ahead of children, and bodies of equal depth in the order they were added. The
    // list is not sorted again, so a depth that changes later would break this.
    m_bodies.insert(std::ranges::upper_bound(m_bodies, body.Depth(), {}, &BodyProxy::Depth), &body);
}

void PhysicsWorld::WakeBodiesAround(const btCollisionObject& object) {
    // The object must still be in Bullet's world, as its broad phase handle is used unchecked. For
    // something about to be removed, this call has to come first.
    const btBroadphaseProxy& around = *object.getBroadphaseHandle();
    for (const BodyProxy* body : m_bodies) {
        const btBroadphaseProxy* entry = body->BulletBody().getBroadphaseHandle();
        if (entry && TestAabbAgainstAabb2(entry->m_aabbMin, entry->m_aabbMax, around.m_aabbMin, around.m_aabbMax) &&
            body->CollidesWith(PhysicsProxy::Of(object)))
            body->BulletBody().activate();
    }
}

// A tree that has grown leaf by leaf, as in a scene load, is lopsided and slows every ray.
void PhysicsWorld::RebalanceTrees() {
    constexpr int kLeastGrowth = 64, kLeavesJoinedFromBelow = 16;
    for (int i = 0; i < 2; ++i) {
        btDbvt& tree = m_library->broadphase.m_sets[i];
        int& balanced = m_library->leavesWhenBalanced[i];
        // Growth is counted from the smallest size since the last rebuild. A tree balanced at 200
        // leaves is rebuilt at 364, that is 200 + 100 + 64; an empty one at 64. The fixed part
        // keeps small trees from being rebuilt all the time.
        balanced = std::min(balanced, tree.m_leaves);
        if (tree.m_leaves < balanced + balanced / 2 + kLeastGrowth) continue;
        tree.optimizeTopDown(kLeavesJoinedFromBelow);
        balanced = tree.m_leaves;
    }
}

RecycledVector<ColliderTouch> PhysicsWorld::FindContacts() const {
    RecycledVector<ColliderTouch> contacts;
    for (int i = 0; i < m_library->dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *m_library->dispatcher.getManifoldByIndexInternal(i);
        const PhysicsProxy& first = PhysicsProxy::Of(*manifold.getBody0());
        const PhysicsProxy& second = PhysicsProxy::Of(*manifold.getBody1());
        for (int k = 0; k < manifold.getNumContacts(); ++k) {
            const btManifoldPoint& point = manifold.getContactPoint(k);
            // Bullet keeps points for shapes that are merely near. An impulse counts at any gap,
            // because a hard bounce may already have parted the two by the end of the step. The
            // first point that passes stands for the whole manifold.
            if (point.getDistance() > kTouchingGap && point.getAppliedImpulse() == 0) continue;
            // Bullet's normal points from the second object to the first, and the velocity is the
            // second's against the first's, so the touch is told from the first one's side.
            // Velocities from before the step are used because the solver has since changed the
            // current ones.
            contacts.push_back({first.PartAt(point.m_index0), second.PartAt(point.m_index1),
                                FromBullet(point.getPositionWorldOnB()), FromBullet(point.m_normalWorldOnB),
                                second.VelocityBeforeStep() - first.VelocityBeforeStep()});
            break;
        }
    }
    return contacts;
}

RecycledVector<ColliderTouch> PhysicsWorld::FindTriggerOverlaps() const {
    RecycledVector<ColliderTouch> overlaps;
    for (const ColliderProxy* trigger : m_triggers) {
        for (const ColliderProxy* other : CollidersNear(trigger->Shape().WorldBounds())) {
            // The same body, or none on either side.
            if (trigger->Body() == other->Body() || !trigger->CollidesWith(*other)) continue;
            OverlapTest test;
            // The exact test is the dearest and so comes last. Two triggers that overlap can be
            // listed twice, once from each side.
            Bullet().contactPairTest(&trigger->BulletObject(), &other->BulletObject(), test);
            if (test.overlaps) overlaps.push_back({&trigger->Owner(), &other->Owner()});
        }
    }
    return overlaps;
}
