#pragma once

#include <memory>

#include "engine/core/Recycled.h"
#include "engine/physics/PhysicsProxy.h"

class PhysicsWorld;
class RigidBody;
class btCompoundShape;
class btRigidBody;

// A freely moving body in the library's world, where it stands at its centre of mass.
class BodyProxy final : public PhysicsProxy {
public:
    BodyProxy(RigidBody& body, PhysicsWorld& world);
    ~BodyProxy();

    void NoteChanged() { m_changed = true; }
    void Sync();  // takes over what the game has done to the body, its colliders and its object
    void FollowObject();
    void BeginStep();
    void EndStep();
    void PlaceObject(float shareOfNextStep);

    int Depth() const { return m_depth; }  // of its object in the hierarchy
    btRigidBody& BulletBody() const { return *m_bulletBody; }
    Collider* PartAt(int index) const override;
    Vec3 VelocityBeforeStep() const override { return m_velocityBeforeStep; }

private:
    struct Pose {  // of the object
        Vec3 position;
        Quat rotation;
        bool operator==(const Pose&) const = default;
    };
    struct Part {
        Ref<Collider> collider;
        std::unique_ptr<btCollisionShape> shape;
    };

    void Rebuild();
    void BuildShape();
    void NoteObjectPose();
    Pose SimulatedPose() const;
    void Teleport(const Pose& pose);

    RigidBody& m_body;
    PhysicsWorld& m_world;
    bool m_changed = true;
    int m_depth = 0;
    Vec3 m_centerOfMass;  // from the object, along its axes
    float m_innerRadius = 0;
    Vec3 m_velocityBeforeStep;
    Pose m_beforeStep;
    Pose m_shown;
    Pose m_shownLocally;
    RecycledVector<Part> m_parts;
    std::unique_ptr<btCompoundShape> m_shape;
    std::unique_ptr<btRigidBody> m_bulletBody;
};
