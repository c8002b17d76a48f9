#pragma once

#include <memory>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class BodyProxy;
class btRigidBody;

// Lets its object fall, tumble and bounce, in the shape of the colliders at and below it and on its own object's layer.
// Placing the object by hand puts the body there. Being hidden or made kinematic brings it to rest.
class RigidBody final : public Component {
public:
    static void Describe(Fields<RigidBody>& f);
    RigidBody();
    ~RigidBody() override;

    // A kinematic body goes only where its object is put, and ignores velocities and impulses.
    void SetKinematic(bool kinematic);
    bool MovesFreely() const { return IsRunning() && !m_kinematic; }
    bool IsAsleep() const;

    Vec3 Velocity() const;
    void SetVelocity(Vec3 velocity);
    void SetAngularVelocity(Vec3 degrees);
    void AddImpulse(Vec3 impulse);        // newton seconds
    void AddTorqueImpulse(Vec3 impulse);  // newton metre seconds
    void AddForce(Vec3 force);            // newtons, for the length of one fixed step

    void SetMass(float kilograms) { m_mass = kilograms, NoteChanged(); }
    void SetGravity(bool pulls) { m_gravity = pulls, NoteChanged(); }
    void SetDrag(float drag) { m_drag = drag, NoteChanged(); }
    void SetAngularDrag(float drag) { m_angularDrag = drag, NoteChanged(); }
    // Whether the object is shown between the last two fixed steps, rather than at the last.
    void SetInterpolated(bool interpolated) { m_interpolated = interpolated; }

    void OnEnabled() override;
    void OnDisabled() override;
    void OnLayerChanged() override { NoteChanged(); }
    void OnFieldsWritten() override;

private:
    friend class BodyProxy;
    friend class ColliderProxy;

    void NoteChanged();
    void SetFree(bool free);
    btRigidBody* Woken();

    float m_mass = 1;             // kilograms
    float m_drag = 0;             // the share of its speed that it loses in a second, roughly
    float m_angularDrag = 0.05f;  // likewise
    float m_maxSpin = 400;        // degrees per second
    float m_friction = 0.6f;
    float m_bounce = 0;  // the share of its speed with which it comes back
    bool m_gravity = true;
    bool m_kinematic = false;
    bool m_interpolated = false;

    std::unique_ptr<BodyProxy> m_proxy;  // while it moves freely
};
