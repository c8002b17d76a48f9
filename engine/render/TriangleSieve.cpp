#include "engine/render/TriangleSieve.h"

#include <algorithm>
#include <bit>
#include <glm/matrix.hpp>
#include <unordered_map>

namespace {

using PlaceBits = std::array<uint32_t, 3>;

struct PlaceHash {
    size_t operator()(const PlaceBits& bits) const {
        return (uint64_t{bits[0]} * 73856093) ^ (uint64_t{bits[1]} * 19349663) ^ (uint64_t{bits[2]} * 83492791);
    }
};

float SideOf(const Vec4& plane, const Vec3& point) {
    return plane.x * point.x + plane.y * point.y + plane.z * point.z + plane.w;
}

}  // namespace

TriangleSieve::TriangleSieve(std::span<const Vertex> vertices, std::span<const uint32_t> indices) {
    std::unordered_map<PlaceBits, uint32_t, PlaceHash> firstInPlace(indices.size() / 3);
    m_triangles.resize(indices.size() / 3);
    for (size_t at = 0; at < m_triangles.size(); ++at) {
        Triangle& triangle = m_triangles[at];
        Vec3 points[3];
        for (int corner = 0; corner < 3; ++corner) {
            const uint32_t index = indices[at * 3 + corner];
            const Vec3 point = points[corner] = vertices[index].position;
            const auto place = std::bit_cast<PlaceBits>(std::array{point.x, point.y, point.z});
            triangle.corners[corner] = index;
            triangle.sharedCorners[corner] = firstInPlace.try_emplace(place, index).first->second;
        }
        const Vec3 normal = glm::cross(points[1] - points[0], points[2] - points[0]);
        triangle.plane = Vec4(normal, -glm::dot(normal, points[0]));
        triangle.center = (points[0] + points[1] + points[2]) / 3.f;
        for (const Vec3& point : points)
            triangle.radius = std::max(triangle.radius, glm::distance(point, triangle.center));
    }
}

std::vector<uint32_t> TriangleSieve::Sift(SubMesh range, const View& view) const {
    // All is done in the mesh's own space. Each row is a plane there, and a point's side of it is one clip coordinate.
    const Mat4 rows = glm::transpose(view.localToClip);
    const Vec4 x = rows[0], y = rows[1], z = rows[2], w = rows[3];
    std::array<Vec4, 4> edges{w + x, w - x, w + y, w - y};
    for (Vec4& edge : edges) edge /= glm::length(Vec3(edge));

    // The one point with x, y and w of 0; for parallel rays it is a direction. Its sign puts it on the near side.
    const Vec3 ax(x), ay(y), aw(w);
    Vec4 eye(-(glm::cross(ay, aw) * x.w + glm::cross(aw, ax) * y.w + glm::cross(ax, ay) * w.w),
             glm::dot(ax, glm::cross(ay, aw)));
    if (glm::dot(z, eye) > 0) eye = -eye;

    std::vector<uint32_t> kept(range.indexCount);
    auto end = kept.begin();
    for (const Triangle& triangle : std::span(m_triangles).subspan(range.firstIndex / 3, range.indexCount / 3)) {
        // Without branches, which would be guessed wrong half of the time.
        bool hidden = view.dropsBackFaces & (glm::dot(triangle.plane, eye) < 0);
        for (const Vec4& edge : edges) hidden |= SideOf(edge, triangle.center) < -triangle.radius;
        std::ranges::copy(view.depthOnly ? triangle.sharedCorners : triangle.corners, end);
        end += hidden ? 0 : 3;
    }
    kept.erase(end, kept.end());
    return kept;
}
