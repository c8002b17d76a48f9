#include "engine/scene/Transform.h"

#include "engine/scene/SceneObject.h"

namespace {
Vec3 ReciprocalScale(Vec3 scale) {
    const auto reciprocal = [](float value) { return value != 0 ? 1 / value : 0; };
    return {reciprocal(scale.x), reciprocal(scale.y), reciprocal(scale.z)};
}
}  // namespace

Vec3 Transform::WorldScale() const {
    const Mat4& matrix = LocalToWorld();
    const glm::mat3 axes = glm::mat3_cast(m_worldRotation);
    return {glm::dot(Vec3(matrix[0]), axes[0]), glm::dot(Vec3(matrix[1]), axes[1]), glm::dot(Vec3(matrix[2]), axes[2])};
}

void Transform::SetPosition(Vec3 position) { SetLocalPosition(m_parent ? m_parent->PointToLocal(position) : position); }

void Transform::SetRotation(Quat rotation) {
    SetLocalRotation(glm::normalize(m_parent ? glm::conjugate(m_parent->Rotation()) * rotation : rotation));
}

void Transform::LookAt(Vec3 point) {
    const Vec3 direction = Math::Normalized(point - Position());
    if (direction != Vec3()) SetRotation(Math::LookRotation(direction));
}

Mat4 Transform::WorldToLocal() const {
    const Mat4 own =
        Math::Compose({}, {}, ReciprocalScale(m_localScale)) *
        Math::Compose(glm::conjugate(m_localRotation) * -m_localPosition, glm::conjugate(m_localRotation), Vec3(1));
    return m_parent ? own * m_parent->WorldToLocal() : own;
}

Vec3 Transform::PointToLocal(Vec3 point) const {
    if (m_parent) point = m_parent->PointToLocal(point);
    return (glm::conjugate(m_localRotation) * (point - m_localPosition)) * ReciprocalScale(m_localScale);
}

void Transform::MarkStale() {
    m_stale = true;
    for (PlacementWatcher* watcher : m_watchers) watcher->OnMoved();
    for (Transform* child : m_children) child->Invalidate();
}

void Transform::Recompute() const {
    m_stale = false;
    ++m_version;
    if (!m_parent) {
        m_worldRotation = m_localRotation;
        m_localToWorld = Math::Compose(m_localPosition, m_localRotation, m_localScale);
        return;
    }
    const Mat4& above = m_parent->LocalToWorld();
    const auto carry = [&above](Vec3 v) { return above[0] * v.x + above[1] * v.y + above[2] * v.z; };
    const glm::mat3 axes = glm::mat3_cast(m_localRotation);
    for (int axis = 0; axis < 3; ++axis) m_localToWorld[axis] = carry(axes[axis] * m_localScale[axis]);
    m_localToWorld[3] = carry(m_localPosition) + above[3];
    m_worldRotation = m_parent->m_worldRotation * m_localRotation;
}
