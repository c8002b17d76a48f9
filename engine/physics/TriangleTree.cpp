#include "engine/physics/TriangleTree.h"

#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btTriangleMesh.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>

#include <algorithm>
#include <map>

#include "engine/core/PerRun.h"
#include "engine/physics/BulletMath.h"
#include "engine/physics/ColliderShape.h"
#include "engine/render/Mesh.h"

namespace {

// Trees last as long as their meshes, so that switching a collider off and on builds nothing.
struct KnownTrees {
    std::map<std::weak_ptr<const Mesh::Geometry>, std::shared_ptr<TriangleTree>, std::owner_less<>> byGeometry;
};

std::vector<Vec3> CornersOf(const MeshData& mesh) {
    std::vector<Vec3> corners;
    if (mesh.topology != MeshData::Topology::Triangles) return corners;
    for (size_t i = 0; i < mesh.indices.size() / 3 * 3; ++i) corners.push_back(mesh.vertices[mesh.indices[i]].position);
    return corners;
}

class NearestTriangle final : public btTriangleRaycastCallback {
public:
    NearestTriangle(const btVector3& from, const btVector3& to)
        : btTriangleRaycastCallback(from, to, kF_FilterBackfaces) {}

    btScalar reportHit(const btVector3& hitNormal, btScalar fraction, int, int) override {
        normal = FromBullet(hitNormal);
        return fraction;
    }

    std::optional<Vec3> normal;
};

}  // namespace

std::shared_ptr<TriangleTree> TriangleTree::Of(const std::shared_ptr<Mesh>& mesh) {
    if (!mesh) return nullptr;
    auto& byGeometry = PerRun<KnownTrees>().byGeometry;
    const auto known = byGeometry.find(mesh->SharedGeometry());
    if (known != byGeometry.end()) return known->second;

    std::erase_if(byGeometry, [](const auto& entry) { return entry.first.expired(); });
    std::vector<Vec3> corners = CornersOf(mesh->Data());
    std::shared_ptr<TriangleTree> tree;
    if (!corners.empty() && std::ranges::all_of(corners, IsWithinReach))
        tree = std::make_shared<TriangleTree>(std::move(corners));
    byGeometry[mesh->SharedGeometry()] = tree;
    return tree;
}

TriangleTree::TriangleTree(std::vector<Vec3> corners)
    : m_corners(std::move(corners)), m_triangles(std::make_unique<btTriangleMesh>()) {
    for (size_t i = 0; i < m_corners.size(); i += 3)
        m_triangles->addTriangle(ToBullet(m_corners[i]), ToBullet(m_corners[i + 1]), ToBullet(m_corners[i + 2]));
    m_shape = std::make_unique<btBvhTriangleMeshShape>(m_triangles.get(), /*useQuantizedAabbCompression=*/true);
    m_bounds = Bounds::FromMinMax(FromBullet(m_shape->getLocalAabbMin()), FromBullet(m_shape->getLocalAabbMax()));
}

TriangleTree::~TriangleTree() = default;

std::optional<RayHit> TriangleTree::Raycast(const Ray& ray, float length) {
    // Only the stretch within the bounds is cast: the library works in shares of the ray's length.
    constexpr float kLeeway = 0.01f;
    float begin = 0, end = length;
    for (int axis = 0; axis < 3; ++axis) {
        if (ray.direction[axis] == 0) continue;
        const float middle = (m_bounds.center[axis] - ray.origin[axis]) / ray.direction[axis];
        const float reach = (m_bounds.extents[axis] + kLeeway) / std::abs(ray.direction[axis]);
        begin = std::max(begin, middle - reach);
        end = std::min(end, middle + reach);
    }
    if (!(begin < end)) return std::nullopt;

    const btVector3 from = ToBullet(ray.At(begin));
    const btVector3 to = ToBullet(ray.At(end));
    NearestTriangle nearest(from, to);
    m_shape->performRaycast(&nearest, from, to);
    if (!nearest.normal) return std::nullopt;
    const float distance = Math::Lerp(begin, end, nearest.m_hitFraction);
    return RayHit{.point = ray.At(distance), .normal = *nearest.normal, .distance = distance};
}
