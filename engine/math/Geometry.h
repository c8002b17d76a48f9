#pragma once

#include <array>
#include <optional>

#include "engine/math/Math.h"

// A rectangle from its lower left corner; y points up, on the screen as well. In files: "x y width height".
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    static Rect FromMinMax(Vec2 min, Vec2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }

    Vec2 Min() const { return {x, y}; }
    Vec2 Max() const { return {x + width, y + height}; }
    Vec2 Size() const { return {width, height}; }
    Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    bool Contains(Vec2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
    bool Overlaps(const Rect& other) const;
    bool operator==(const Rect&) const = default;
};

struct Ray {
    Vec3 origin;
    Vec3 direction = Math::kForward;  // of length 1

    Vec3 At(float distance) const { return origin + direction * distance; }
};

// A box along the axes.
struct Bounds {
    Vec3 center;
    Vec3 extents;  // half its size

    static Bounds FromMinMax(Vec3 min, Vec3 max) { return {(min + max) / 2.f, (max - min) / 2.f}; }

    Vec3 Min() const { return center - extents; }
    Vec3 Max() const { return center + extents; }
    Vec3 Size() const { return extents * 2.f; }
    bool Contains(Vec3 point) const;
    bool Intersects(const Bounds& other) const;
    Vec3 ClosestPoint(Vec3 point) const { return glm::clamp(point, Min(), Max()); }
    std::optional<float> Raycast(const Ray& ray) const;  // the distance; 0 from inside
    Bounds Transformed(const Mat4& matrix) const;
    void Encapsulate(Vec3 point);
    void Encapsulate(const Bounds& other);
};

struct Plane {
    Vec3 normal = Math::kUp;
    float offset = 0;  // the signed distance of the origin

    static Plane Through(Vec3 point, Vec3 normal);

    float SignedDistance(Vec3 point) const { return glm::dot(normal, point) + offset; }
    std::optional<float> Raycast(const Ray& ray) const;  // the distance
};

// What a camera sees: left, right, bottom, top, near and far planes, facing inwards.
struct Frustum {
    std::array<Plane, 6> planes;

    static Frustum FromMatrix(const Mat4& worldToClip);

    bool Contains(Vec3 point) const;
    bool Intersects(const Bounds& bounds) const;  // may say yes for a box just outside a corner
};
