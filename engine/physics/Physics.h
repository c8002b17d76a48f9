#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Service.h"
#include "engine/math/Geometry.h"
#include "engine/physics/RayHit.h"
#include "engine/scene/Layers.h"

class PhysicsWorld;

// Asks about the running colliders as they stand at this moment, and moves the rigid bodies in steps of fixed length.
class Physics : public Service<Physics> {
public:
    static constexpr Vec3 kGravity{0, -9.81f, 0};

    Physics();
    ~Physics();

    // A ray's direction may be of any length; one without a direction hits nothing. Triggers are hit like the rest.
    static std::optional<RayHit> Raycast(const Ray& ray, float length = kEndlessRay,
                                         LayerMask layers = LayerMask::Everything());
    static std::optional<RayHit> RaycastBetween(Vec3 from, Vec3 to, LayerMask layers = LayerMask::Everything());
    // One hit for each collider, nearest first.
    static std::vector<RayHit> RaycastAll(const Ray& ray, float length = kEndlessRay,
                                          LayerMask layers = LayerMask::Everything());
    // The same into `hits`, in place of what was there, for callers that keep a list.
    static void RaycastAll(const Ray& ray, float length, LayerMask layers, std::vector<RayHit>& hits);
    static std::vector<Collider*> CollidersNear(const Bounds& bounds);  // those whose own bounds meet these

    static float FixedStep() { return Instance().m_fixedStep; }  // scaled seconds
    static void SetFixedStep(float seconds);

    void Step(float dt);  // the fixed steps that are due, with their contacts and triggers
    void DrawIfShown();   // "colliders"

    static PhysicsWorld& Simulation() { return *Instance().m_world; }  // for this folder

private:
    std::unique_ptr<PhysicsWorld> m_world;
    float m_fixedStep = 1 / 60.f;
    float m_unspent = 0;  // seconds
};
