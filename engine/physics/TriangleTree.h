#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/math/Geometry.h"
#include "engine/physics/RayHit.h"

class Mesh;
class btBvhTriangleMeshShape;
class btTriangleMesh;

// The triangles of a mesh, sorted for rays and contacts. All colliders of one mesh share them.
class TriangleTree {
public:
    static std::shared_ptr<TriangleTree> Of(const std::shared_ptr<Mesh>& mesh);  // none without triangles

    explicit TriangleTree(std::vector<Vec3> corners);
    ~TriangleTree();

    const std::vector<Vec3>& Corners() const { return m_corners; }  // three a triangle
    const Bounds& LocalBounds() const { return m_bounds; }
    btBvhTriangleMeshShape& BulletShape() { return *m_shape; }
    std::optional<RayHit> Raycast(const Ray& ray, float length);  // front faces only

private:
    std::vector<Vec3> m_corners;
    Bounds m_bounds;
    std::unique_ptr<btTriangleMesh> m_triangles;
    std::unique_ptr<btBvhTriangleMeshShape> m_shape;
};
