#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/math/Color.h"
#include "engine/math/Geometry.h"
#include "engine/render/GpuCopy.h"

// The one vertex of everything that is drawn. Shaders read it as a_position, a_normal and so on.
struct Vertex {
    Vec3 position;
    Vec3 normal;
    Color32 color{255, 255, 255, 255};
    Vec2 uv;         // from the lower left of a texture
    Vec2 uv2;        // into the lightmap, unless the shader has another use for it
    float glow = 0;  // how much of its colour it shows without any light; above 1 it blooms
    Vec4 extra;      // for the shader to give a meaning
};

// A run of indices that one material draws.
struct SubMesh {
    uint32_t firstIndex = 0;
    uint32_t indexCount = 0;
};

// What a mesh is made from. A triangle faces the side from which its corners run clockwise; its normal is then
// cross(b - a, c - a).
struct MeshData {
    enum class Topology { Triangles, Lines };

    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<SubMesh> subMeshes;  // none: all indices are one
    Topology topology = Topology::Triangles;

    void AddQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d);
    void AddRect(const Rect& rect, Color32 color, const Rect& uv = {0, 0, 1, 1});  // at z = 0, facing -z
    void Append(const MeshData& other, const Mat4& matrix);  // all its indices; a mirroring keeps the faces outside
    void EndSubMesh();                                       // of the indices added since the last one
};

// Geometry that renderers share. Setting it anew in every frame is cheap.
// Built in, each one metre across: "Quad" (facing -z), "Cube", "Sphere", "Cylinder".
class Mesh final : public Asset {
public:
    using AssetKind = Mesh;

    // Never changed while it is shared, so that what has been handed in for drawing stays as it was then.
    struct Geometry : MeshData {
        mutable GpuCopy gpu;
        bool isForOneFrame = false;  // and then worth no preparation
    };

    Mesh();
    explicit Mesh(MeshData data) { Set(std::move(data)); }

    void Set(MeshData data);  // an index or sub-mesh out of range is logged, and leaves the mesh empty
    void Clear() { Set({}); }
    const MeshData& Data() const { return *m_geometry; }  // with at least one sub-mesh
    const std::shared_ptr<const Geometry>& SharedGeometry() const { return m_geometry; }
    bool IsEmpty() const { return m_geometry->indices.empty(); }
    int SubMeshCount() const { return static_cast<int>(m_geometry->subMeshes.size()); }

    const Bounds& GetBounds() const { return m_bounds; }

private:
    friend class MeshRecycler;

    explicit Mesh(std::shared_ptr<Geometry> geometry) { Adopt(std::move(geometry)); }
    void Adopt(std::shared_ptr<Geometry> geometry);

    std::shared_ptr<const Geometry> m_geometry;
    Bounds m_bounds;
};

// For what is built anew in every frame, such as particles: builds it in the memory of an earlier mesh that nobody
// holds any more.
class MeshRecycler {
public:
    void Reserve(size_t vertices, size_t indices);  // so that no frame has to, as long as one camera sees it

    // `fill` is given empty MeshData.
    Mesh Build(const auto& fill) {
        std::shared_ptr<Mesh::Geometry> geometry = TakeEmpty();
        fill(static_cast<MeshData&>(*geometry));
        return Mesh(std::move(geometry));
    }

private:
    std::shared_ptr<Mesh::Geometry> TakeEmpty();

    std::vector<std::shared_ptr<Mesh::Geometry>> m_built;
};
