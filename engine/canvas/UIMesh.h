#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Geometry.h"

class Material;
class Texture;

struct UIVertex {
    Vec3 position;
    Color32 color{255, 255, 255, 255};
    Vec2 uv;
    Vec2 uv2;  // free for a material's own use
};

// The triangles of one Graphic, in its object's space. Both sides are drawn.
class UIMesh {
public:
    // A run of triangles that are drawn alike. It ends where the next begins.
    struct Part {
        std::shared_ptr<Texture> texture;    // none: the graphic's main texture
        std::shared_ptr<Material> material;  // none: the graphic's material
        uint32_t firstIndex = 0;
    };

    void Clear();
    // For a graphic that draws with more than its main texture: holds for the triangles that are added from now on.
    void Use(std::shared_ptr<Texture> texture, std::shared_ptr<Material> material = nullptr);

    uint32_t AddVertex(const UIVertex& vertex);
    void AddQuad(const UIVertex& a, const UIVertex& b, const UIVertex& c, const UIVertex& d);  // in order round it
    void AddRect(const Rect& rect, const Rect& uv, Color32 color);

    // Three vertices for each triangle, and back. Setting keeps the first part's texture and material for them all.
    void GetTriangleStream(std::vector<UIVertex>& stream) const;
    void SetTriangleStream(std::span<const UIVertex> stream);

    std::span<const uint32_t> IndicesOf(size_t part) const;

    std::vector<UIVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Part> parts{1};  // never empty
};

// A component that rewrites the triangles of the Graphic on its object. It calls that graphic's MarkMeshDirty when its
// effect changes, also when it is enabled and disabled.
class IMeshEffect {
public:
    virtual void ModifyMesh(UIMesh& mesh) = 0;

protected:
    ~IMeshEffect() = default;
};
