#pragma once

#include <functional>
#include <span>
#include <vector>

#include "engine/render/gl/GlResources.h"

struct DrawCall;
struct RenderPass;

// Triangles that go to the driver at once: calls that differ only in their indices, as the pieces of a batch do, or
// those patches of a large mesh that follow each other and need the same shader.
struct GlRun {
    // What the shader has to do for them.
    struct Needs {
        bool shadows = false;
        bool lamps = false;
        bool smallFaces = false;  // light and fog can be worked out at their corners
        bool operator==(const Needs&) const = default;
    };

    const DrawCall* call;
    GLuint indexBuffer;
    SubMesh range;
    Bounds bounds;  // in the world
    Needs needs;
};

// Turns the calls of a pass into runs, without the patches that cannot show.
class GlRuns {
public:
    GlRuns(const RenderPass& pass, GlContextLife context);

    std::vector<GlRun> Seen(std::span<const DrawCall* const> calls) const;
    std::vector<GlRun> Casting(std::vector<const DrawCall*> calls) const;  // into the pass's shadow map

private:
    // The call's patches, or the whole of it where the order of its triangles matters.
    std::vector<GlRun> PiecesOf(const DrawCall& call, const std::function<bool(const Bounds&)>& isWanted) const;

    const RenderPass& m_pass;
    GlContextLife m_context;
    Frustum m_view;
};
