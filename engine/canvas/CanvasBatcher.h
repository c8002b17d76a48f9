#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/canvas/Graphic.h"
#include "engine/canvas/HalfPlane.h"
#include "engine/render/Mesh.h"

class Mask;

using ClipRegion = std::vector<HalfPlane>;  // in the space of a canvas

// What a graphic keeps for its canvas between frames.
struct Graphic::Drawing {
    // One part of the mesh as it is drawn. Its stamp is new whenever it has changed.
    struct Piece {
        std::shared_ptr<Texture> texture;
        std::shared_ptr<Material> material;
        uint32_t part;
        uint64_t stamp;
    };

    bool stale = true;
    bool moved = true;
    Rect bounds;           // of `baked`
    float brightness = 1;  // of a tint above white, which the colour of a vertex cannot hold
    std::vector<Piece> pieces;
    UIMesh baked;  // in the canvas's space, tinted and clipped

    UIMesh own;
    Ref<Canvas> canvas;
    Mat4 toCanvas;
    float alpha = 1;
    float pixelsPerUnit = 0;
    std::shared_ptr<const ClipRegion> clip;
};

// Triangles of one canvas that are drawn in one go, in its object's space.
struct CanvasBatch {
    Mesh mesh;
    std::shared_ptr<Texture> texture;    // none: the material's
    std::shared_ptr<Material> material;  // none: the plain one
    std::vector<uint64_t> stamps;        // of the pieces in the mesh
    MeshRecycler meshes;
};

// Turns the graphics of one canvas into few batches, and does again only what has changed since it was last asked.
class CanvasBatcher {
public:
    explicit CanvasBatcher(Canvas& canvas) : m_canvas(canvas) {}

    // For a change in which graphics there are, in their order, or in the groups and masks over them.
    static void MarkTreeChanged(const SceneObject& object);
    static void MarkGraphicChanged(Canvas& canvas);

    const std::vector<Ref<Graphic>>& Graphics();  // in the order of drawing
    const std::vector<CanvasBatch>& Batches();

    // These hold once Graphics has been asked.
    static bool IsClippedAway(const Graphic& graphic, Vec3 worldPoint);
    static bool MayBeSeen(const Graphic& graphic);

private:
    struct Inherited {
        float alpha = 1;
        float pixelsPerUnit = 1;
        std::shared_ptr<const ClipRegion> clip;
    };
    struct Member {
        const Graphic::Drawing* drawing;
        const Graphic::Drawing::Piece* piece;
    };
    struct Run {
        const Graphic::Drawing::Piece* look;
        Rect bounds;
        size_t indexCount;
        std::vector<Member> members;
    };

    void Collect(const SceneObject& object, Inherited inherited);
    void Enlist(Graphic& graphic, const Inherited& inherited);
    std::shared_ptr<const ClipRegion> Narrow(const ClipRegion* region, const Mask& mask) const;
    Mat4 ToCanvas(const SceneObject& object) const;
    void Refresh(Graphic& graphic);
    void Bake(Graphic& graphic);
    void AddToRun(const Member& member);
    void SetBatchCount(size_t count);
    static void Fill(CanvasBatch& batch, const Run& run);
    static void AddPieces(MeshData& data, const Run& run);

    Canvas& m_canvas;
    uint64_t m_treeVersion = 0;
    bool m_changed = true;
    std::vector<Ref<Graphic>> m_graphics;
    std::vector<Run> m_runs;  // kept for their memory
    size_t m_runCount = 0;
    std::vector<CanvasBatch> m_batches;
    std::vector<CanvasBatch> m_spareBatches;  // kept for their memory
};
