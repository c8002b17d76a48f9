#pragma once

#include "engine/render/Mesh.h"

// A stretch of a mesh's triangles, sorted into patches that each lie close together. Of a landscape only the patches in
// sight are then drawn, and only those near a lamp pay for it.
struct MeshPatches {
    struct Patch {
        SubMesh range;
        Bounds bounds;
        float longestEdge = 0;
    };

    MeshPatches(const Mesh::Geometry& mesh, SubMesh range);  // a single patch of one for one frame

    std::vector<Patch> patches;     // neighbours follow each other
    std::vector<uint32_t> indices;  // what their ranges count in; empty for a single patch, which keeps the mesh's own
    Bounds bounds;
};
