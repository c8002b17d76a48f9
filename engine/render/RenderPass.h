#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Recycled.h"
#include "engine/render/DrawCall.h"
#include "engine/render/Environment.h"

class RenderTexture;

// The lights of one camera's picture.
struct PassLighting {
    struct Sun {
        bool MayShade(const Frustum& view, const Bounds& caster) const;

        Vec3 towards = Math::kUp;
        Vec3 color;  // black for none
        LayerMask layers;
    };
    struct Lamp {
        Vec3 position;
        float range = 0;
        Vec3 color;
        LayerMask layers;
    };
    // A ball before the camera in which the sun casts shadows.
    struct Shadows {
        Mat4 worldToClip;
        Vec3 center;
        float radius = 0;
        float strength = 1;
        int mapSize = 0;
        RecycledVector<DrawCall> unseenCasters;
    };

    Atmosphere atmosphere;
    Sun sun;
    RecycledVector<Lamp> lamps;
    std::optional<Shadows> shadows;
};

// One stretch of drawing into one target, with all that it needs, so that it can be carried out at any later time.
struct RenderPass {
    enum class Kind {
        Scene,
        Flat,  // an overlay or a copy: no depth, both sides, in the order of the calls
    };

    // Into the whole of `target`, with the globals, the clocks and the quality of this moment.
    RenderPass(Kind kind, RenderTexture& target);

    void SetViewport(const Rect& fraction);  // of the target
    bool CoversTarget() const;
    std::vector<const DrawCall*> InOrder() const;

    Kind kind;
    std::shared_ptr<RenderTexture> target;
    Rect viewport;  // whole pixels
    std::optional<Color> clearColor;
    bool clearsDepth = false;
    bool fillsViewport = false;  // its calls leave nothing of what was there

    Mat4 worldToView;
    Mat4 projection;
    Vec3 eye;
    bool orthographic = false;
    PassLighting lighting;

    ShaderValues globals;
    Vec2 time;  // scaled and unscaled seconds
    int shaderDetail;
    int textureLimit;
    RecycledVector<DrawCall> calls;
};
