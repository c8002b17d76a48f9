#pragma once

#include <memory>

#include "engine/render/Renderer.h"

// Draws a mesh at its object's place: <MeshRenderer mesh="Cube" material="Lit" color="#c8553d"/>.
// Those of static objects are batched when they are first drawn; after changing such a mesh, set it again.
class MeshRenderer : public Renderer {
public:
    static void Describe(Fields<MeshRenderer>& f);

    MeshRenderer() { castShadows = true; }

    const std::shared_ptr<Mesh>& GetMesh() const { return m_mesh; }
    void SetMesh(std::shared_ptr<Mesh> mesh);

    // Joins the meshes so that they are drawn in few calls. Each can still be hidden, destroyed or given another
    // material; one that moves or changes its mesh leaves the batch.
    static void Batch(const std::vector<MeshRenderer*>& renderers);
    static void BatchNewStatics();  // before each camera
    bool IsBatched() const;

    Bounds WorldBounds() const override;
    void Submit(DrawList& list) override;
    void OnEnabled() override;

protected:
    bool HasSteadyBounds() const override;

private:
    struct BatchPiece {
        std::shared_ptr<Mesh> mesh;
        int subMesh = 0;
    };

    std::shared_ptr<Mesh> m_mesh;
    struct Batched {
        std::vector<BatchPiece> pieces;  // one for each sub-mesh of its own
        std::shared_ptr<const void> geometry;
        uint32_t placement = 0;
    } m_batched;
};
