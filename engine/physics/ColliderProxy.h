/*
 * Stands between a collider and its Bullet object, holding the state last carried over so that
 * Sync can tell a plain move from a change that needs a new shape.
 */
#pragma once

#include <memory>
#include <optional>

#include "engine/physics/ColliderShape.h"
#include "engine/physics/PhysicsProxy.h"
#include "engine/scene/Transform.h"

class PhysicsWorld;
class RigidBody;

// A running collider in the library's world. Changes are only noted; Sync carries them over when somebody asks.
class ColliderProxy final : public PhysicsProxy, private PlacementWatcher {
public:
    ColliderProxy(Collider& collider, PhysicsWorld& world);
    ~ColliderProxy();

    // Forces a full re-entry at the next Sync, whereas OnMoved only has the placement compared.
    void NoteChanged();
    void Sync();

    bool IsPresent() const { return m_bulletShape != nullptr; }
    const RigidBody* Body() const { return m_body; }
    Collider& Owner() const { return m_collider; }
    const ColliderShape& Shape() const { return m_shape; }
    btCollisionObject& BulletObject() const { return *m_object; }
    std::optional<RayHit> Raycast(const Ray& ray, float length) const;
    Collider* PartAt(int) const override { return &m_collider; }

private:
    void OnMoved() override;
    void Enter();
    void Leave();
    void Place();
    void NoteOffsetFromBody();

    Collider& m_collider;
    PhysicsWorld& m_world;
    // The body found at the last Enter, which Leave has to notify even if the collider has since
    // come under another.
    Ref<RigidBody> m_body;
    Role m_role = kObstacle;
    bool m_queued = false;
    bool m_changed = false;
    // As of the last Sync; rays are tested against this and not against Bullet's shape.
    ColliderShape m_shape;
    Vec3 m_offsetFromBody;
    std::unique_ptr<btCollisionShape> m_bulletShape;  // while it is in the world
    std::unique_ptr<btCollisionObject> m_object;
};
