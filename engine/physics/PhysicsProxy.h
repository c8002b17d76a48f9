#pragma once

#include <memory>

#include "engine/core/Ref.h"
#include "engine/math/Math.h"

class Collider;
class btCollisionObject;
class btCollisionShape;
struct ColliderShape;

// What stands for a component inside the physics library, whose objects point back to it.
class PhysicsProxy {
public:
    // The library's filter groups. Only free bodies bump into anything; a Sensor is there for rays and triggers.
    enum Role { kFreeBody = 1, kObstacle = 2, kSensor = 4 };

    // Pooled debris and shots make and drop theirs all through a fight, so the memory is recycled.
    static void* operator new(size_t bytes);
    static void operator delete(void* memory, size_t bytes);

    static PhysicsProxy& Of(const btCollisionObject& object);
    static std::unique_ptr<btCollisionShape> MakeShape(const ColliderShape& shape, Role role);

    int Layer() const { return m_layer; }
    bool CollidesWith(const PhysicsProxy& other) const;

    virtual Collider* PartAt(int index) const = 0;  // by the library's number for the part of a shape
    virtual Vec3 VelocityBeforeStep() const { return {}; }

protected:
    ~PhysicsProxy() = default;

    int m_layer = 0;
};
