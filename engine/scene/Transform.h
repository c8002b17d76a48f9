#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Math.h"

class SceneObject;

// Hears that an object's place in the world is no longer what was last read: once, until that place is read again.
class PlacementWatcher {
public:
    virtual void OnMoved() = 0;  // only note it: the tree is being walked

protected:
    ~PlacementWatcher() = default;
};

// Where a scene object stands: against its parent, and from that in the world, which is worked out when asked for.
class Transform {
public:
    Vec3 LocalPosition() const { return m_localPosition; }
    Quat LocalRotation() const { return m_localRotation; }
    Vec3 LocalScale() const { return m_localScale; }
    Vec3 LocalEuler() const { return Math::ToEuler(m_localRotation); }
    void SetLocalPosition(Vec3 position) { m_localPosition = position, Invalidate(); }
    void SetLocalRotation(Quat rotation) { m_localRotation = rotation, Invalidate(); }
    void SetLocalScale(Vec3 scale) { m_localScale = scale, Invalidate(); }
    void SetLocalEuler(Vec3 degrees) { SetLocalRotation(Math::FromEuler(degrees)); }

    Vec3 Position() const { return Vec3(LocalToWorld()[3]); }
    Quat Rotation() const { return Refresh(), m_worldRotation; }
    Vec3 Euler() const { return Math::ToEuler(Rotation()); }
    Vec3 WorldScale() const;  // only roughly right where a turned object has an unevenly scaled parent
    Vec3 Right() const { return Rotation() * Math::kRight; }
    Vec3 Up() const { return Rotation() * Math::kUp; }
    Vec3 Forward() const { return Rotation() * Math::kForward; }
    void SetPosition(Vec3 position);
    void SetRotation(Quat rotation);
    void SetEuler(Vec3 degrees) { SetRotation(Math::FromEuler(degrees)); }
    void SetPlace(Vec3 position, Quat rotation) { SetPosition(position), SetRotation(rotation); }

    void Move(Vec3 worldOffset) { SetPosition(Position() + worldOffset); }
    void Turn(Quat localTurn) { SetLocalRotation(glm::normalize(m_localRotation * localTurn)); }
    void LookAt(Vec3 point);  // stays as it is for its own position

    const Mat4& LocalToWorld() const { return Refresh(), m_localToWorld; }
    Mat4 WorldToLocal() const;  // flattens along an axis whose scale is 0
    Vec3 PointToWorld(Vec3 point) const { return Math::TransformPoint(LocalToWorld(), point); }
    Vec3 PointToLocal(Vec3 point) const;
    Vec3 DirectionToWorld(Vec3 direction) const { return Rotation() * direction; }  // directions are not scaled
    Vec3 DirectionToLocal(Vec3 direction) const { return glm::conjugate(Rotation()) * direction; }

    // Differs from its last answer when the place in the world may have changed.
    uint32_t PlacementVersion() const { return Refresh(), m_version; }
    void AddWatcher(PlacementWatcher& watcher) { m_watchers.push_back(&watcher); }
    void ReserveWatchers(size_t count) { m_watchers.reserve(count); }
    void RemoveWatcher(PlacementWatcher& watcher) { std::erase(m_watchers, &watcher); }

private:
    friend class SceneObject;
    Transform() = default;

    void Invalidate() {
        if (!m_stale) MarkStale();
    }
    void Refresh() const {
        if (m_stale) Recompute();
    }
    void MarkStale();
    void Recompute() const;

    SceneObject* m_parent = nullptr;
    std::vector<SceneObject*> m_children;
    mutable bool m_stale = true;  // then so is everything below
    mutable uint32_t m_version = 0;
    Vec3 m_localPosition;
    Quat m_localRotation;
    Vec3 m_localScale{1};
    mutable Quat m_worldRotation;
    mutable Mat4 m_localToWorld;
    std::vector<PlacementWatcher*> m_watchers;
};
