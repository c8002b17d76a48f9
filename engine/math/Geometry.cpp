#include "engine/math/Geometry.h"

#include <algorithm>
#include <cmath>
#include <limits>

bool Rect::Overlaps(const Rect& other) const {
    return other.x < x + width && x < other.x + other.width && other.y < y + height && y < other.y + other.height;
}

bool Bounds::Contains(Vec3 point) const { return Intersects({point}); }

bool Bounds::Intersects(const Bounds& other) const {
    const Vec3 gap = glm::abs(center - other.center) - extents - other.extents;
    return gap.x <= 0 && gap.y <= 0 && gap.z <= 0;
}

std::optional<float> Bounds::Raycast(const Ray& ray) const {
    float enter = 0;
    float leave = std::numeric_limits<float>::infinity();
    for (int axis = 0; axis < 3; ++axis) {
        const float offset = center[axis] - ray.origin[axis];
        if (ray.direction[axis] == 0) {
            if (std::abs(offset) > extents[axis]) return std::nullopt;
            continue;
        }
        const float a = (offset - extents[axis]) / ray.direction[axis];
        const float b = (offset + extents[axis]) / ray.direction[axis];
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    return enter <= leave ? std::optional(enter) : std::nullopt;
}

Bounds Bounds::Transformed(const Mat4& matrix) const {
    return {Math::TransformPoint(matrix, center), glm::abs(Vec3(matrix[0])) * extents.x +
                                                      glm::abs(Vec3(matrix[1])) * extents.y +
                                                      glm::abs(Vec3(matrix[2])) * extents.z};
}

void Bounds::Encapsulate(Vec3 point) { Encapsulate(Bounds{point}); }

void Bounds::Encapsulate(const Bounds& other) {
    *this = FromMinMax(glm::min(Min(), other.Min()), glm::max(Max(), other.Max()));
}

Plane Plane::Through(Vec3 point, Vec3 normal) {
    normal = Math::Normalized(normal);
    return {normal, -glm::dot(normal, point)};
}

std::optional<float> Plane::Raycast(const Ray& ray) const {
    const float approach = glm::dot(ray.direction, normal);
    if (std::abs(approach) < 1e-7f) return std::nullopt;
    const float distance = -SignedDistance(ray.origin) / approach;
    return distance >= 0 ? std::optional(distance) : std::nullopt;
}

Frustum Frustum::FromMatrix(const Mat4& worldToClip) {
    const Mat4 rows = glm::transpose(worldToClip);
    Frustum frustum;
    for (int i = 0; i < 6; ++i) {
        const Vec4 plane = rows[3] + rows[i / 2] * (i % 2 == 0 ? 1.f : -1.f);
        const float length = std::max(glm::length(Vec3(plane)), std::numeric_limits<float>::min());
        frustum.planes[i] = {Vec3(plane) / length, plane.w / length};
    }
    return frustum;
}

bool Frustum::Contains(Vec3 point) const { return Intersects({point}); }

bool Frustum::Intersects(const Bounds& bounds) const {
    return std::ranges::none_of(planes, [&](const Plane& plane) {
        return plane.SignedDistance(bounds.center) < -glm::dot(bounds.extents, glm::abs(plane.normal));
    });
}
