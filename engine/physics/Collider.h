#pragma once

#include <memory>
#include <optional>

#include "engine/core/EnumNames.h"
#include "engine/math/Geometry.h"
#include "engine/physics/RayHit.h"
#include "engine/scene/Component.h"

class ColliderProxy;
class Mesh;
class RigidBody;
struct ColliderShape;

// A shape that rays hit and rigid bodies bump into, on its object's layer. It follows its object within the frame, and
// is nowhere while it is switched off.
class Collider : public Component {
public:
    static void Describe(Fields<Collider>& f);
    ~Collider() override;

    // A trigger stops nothing but rays. It and whatever enters or leaves it hear of that, if either has a RigidBody.
    bool IsTrigger() const { return m_trigger; }
    void SetTrigger(bool trigger) { m_trigger = trigger, NoteChanged(); }

    std::optional<RayHit> Raycast(const Ray& ray, float length = kEndlessRay) const;  // against this one alone
    RigidBody* Body() const;  // the nearest running one at or above its object
    virtual ColliderShape Shape() const = 0;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnReparented() override { NoteChanged(); }
    void OnLayerChanged() override { NoteChanged(); }
    void OnFieldsWritten() override { NoteChanged(); }

protected:
    Collider();
    void NoteChanged();

private:
    friend class PhysicsWorld;
    friend class RigidBody;

    bool m_trigger = false;
    std::unique_ptr<ColliderProxy> m_proxy;  // while it runs
};

class BoxCollider final : public Collider {
public:
    static void Describe(Fields<BoxCollider>& f);

    Vec3 Center() const { return m_center; }
    void SetCenter(Vec3 center) { m_center = center, NoteChanged(); }
    void SetSize(Vec3 size) { m_size = size, NoteChanged(); }
    ColliderShape Shape() const override;

private:
    Vec3 m_center;
    Vec3 m_size{1};
};

// It stays round: the largest of its object's scales counts.
class SphereCollider final : public Collider {
public:
    static void Describe(Fields<SphereCollider>& f);

    Vec3 Center() const { return m_center; }
    void SetRadius(float radius) { m_radius = radius, NoteChanged(); }
    ColliderShape Shape() const override;

private:
    Vec3 m_center;
    float m_radius = 0.5f;
};

class CapsuleCollider final : public Collider {
public:
    enum class Axis { X, Y, Z };
    friend ENUM_NAMES(Axis, X, Y, Z);
    static void Describe(Fields<CapsuleCollider>& f);

    Vec3 Center() const { return m_center; }
    ColliderShape Shape() const override;

private:
    Vec3 m_center;
    float m_radius = 0.5f;
    float m_height = 2;  // from tip to tip
    Axis m_axis = Axis::Y;
};

// The triangles of a mesh, hit from their front only. On a body that moves freely it bumps as their convex hull.
class MeshCollider final : public Collider {
public:
    static void Describe(Fields<MeshCollider>& f);

    std::shared_ptr<Mesh> GetMesh() const;  // without one of its own, that of the MeshRenderer beside it
    void SetMesh(std::shared_ptr<Mesh> mesh) { m_mesh = std::move(mesh), NoteChanged(); }  // also after changing it
    ColliderShape Shape() const override;

private:
    std::shared_ptr<Mesh> m_mesh;
};
