#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/math/Geometry.h"
#include "engine/physics/RayHit.h"

class TriangleTree;

// A collider's form as it stands in the world.
struct ColliderShape {
    enum class Kind { Box, Sphere, Capsule, Mesh };

    Kind kind = Kind::Box;
    Vec3 center;
    Quat rotation;  // a capsule lies along its own y
    Vec3 extents;   // half the size along its own axes; of a mesh, the scale
    std::shared_ptr<TriangleTree> mesh;

    bool IsUsable() const;  // not a mesh that is missing or flattened, and not absurdly far or large
    bool HasFormOf(const ColliderShape& other) const;
    Bounds WorldBounds() const;
    // The ray's direction is of length 1. The hit names no collider.
    std::optional<RayHit> Raycast(const Ray& ray, float length) const;
    // Three corners each, in the world, clockwise from outside. Round shapes are coarse.
    std::vector<Vec3> Triangles() const;
};

// False as well for what is not a number.
bool IsWithinReach(Vec3 point);
