#pragma once

#include <memory>

#include "engine/render/Renderer.h"

// Draws a figure between two poses that are whole meshes of the same vertices. Crowds are animated by swapping those.
class MorphRenderer final : public Renderer {
public:
    static void Describe(Fields<MorphRenderer>& f);

    MorphRenderer() { castShadows = true; }

    Bounds WorldBounds() const override;
    void Submit(DrawList& list) override;

    std::shared_ptr<Mesh> mesh;
    std::shared_ptr<Mesh> nextMesh;  // with none, or one of other vertices, `mesh` is drawn as it is
    float blend = 0;                 // 0 to 1

private:
    bool Morphs() const;
};
