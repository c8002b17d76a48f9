#pragma once

#include <array>
#include <span>

#include "engine/render/Mesh.h"

// Picks out those triangles of a mesh that can show. A software driver spends far longer on a triangle that it then
// throws away than it takes to keep it from the driver.
class TriangleSieve {
public:
    struct View {
        Mat4 localToClip;
        bool dropsBackFaces = true;
        bool depthOnly = false;  // corners in one place may then stand for each other, and are worked out once
    };

    TriangleSieve(std::span<const Vertex> vertices, std::span<const uint32_t> indices);

    // The corners of `range`, without what faces away or lies beside the picture.
    std::vector<uint32_t> Sift(SubMesh range, const View& view) const;

private:
    struct Triangle {
        Vec4 plane;  // positive before its face
        Vec3 center;
        float radius = 0;
        std::array<uint32_t, 3> corners;
        std::array<uint32_t, 3> sharedCorners;
    };

    std::vector<Triangle> m_triangles;
};
