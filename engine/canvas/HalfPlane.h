#pragma once

#include <span>

#include "engine/math/Math.h"

class UIMesh;

// One side of a line. Several of them make a convex region: what a mask or a fill lets through.
struct HalfPlane {
    Vec2 normal;  // points inside
    float offset = 0;

    static HalfPlane Through(Vec2 point, Vec2 normal) { return {normal, -glm::dot(normal, point)}; }

    float Depth(Vec2 point) const { return glm::dot(normal, point) + offset; }  // negative outside
    bool operator==(const HalfPlane&) const = default;
};

// Cuts off what lies outside, along z. Triangles are cut rather than pixels hidden, so it works with every material,
// breaks no batch, and what is hidden costs nothing to draw.
void ClipMesh(UIMesh& mesh, std::span<const HalfPlane> region);
