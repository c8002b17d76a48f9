/*
 * Adds the concrete collider kinds and the rigid body to the class registry in one call.
 */
#include "engine/data/ClassRegistry.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

void RegisterPhysicsClasses() {
    ClassRegistry::Add<BoxCollider>();
    ClassRegistry::Add<CapsuleCollider>();
    ClassRegistry::Add<MeshCollider>();
    ClassRegistry::Add<RigidBody>();
    ClassRegistry::Add<SphereCollider>();
}
