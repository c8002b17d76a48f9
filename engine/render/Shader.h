#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/render/GpuCopy.h"
#include "engine/render/RenderState.h"
#include "engine/render/ShaderValues.h"

struct AssetFile;

// The keywords that the engine switches for each draw.
struct EngineKeywords {
    static inline const ShaderName kShadows = "SHADOWS", kCaster = "SHADOW_CASTER", kLamps = "LAMPS",
                                   kSeveralLamps = "SEVERAL_LAMPS", kSmallFaces = "SMALL_FACES", kLightmap = "LIGHTMAP",
                                   kMorph = "MORPH", kTextured = "TEXTURED";
};

// A ".shader" file: GLSL with pragmas for passes, state and defaults. See docs/drawing.md.
class Shader final : public Asset {
public:
    using AssetKind = Shader;

    // A stage's #line directives count each file from a multiple of this. Drivers lose GLSL's own file numbers.
    static constexpr int kLinesPerFile = 10000;

    struct Pass {
        RenderState state;
        std::string vertex;
        std::string fragment;
    };

    static std::shared_ptr<Shader> Find(std::string_view name);  // "Lit", "PostFX/Blur"; none when there is none
    static std::shared_ptr<Shader> Read(const AssetFile& file);

    const std::string& Name() const { return AssetPath(); }
    bool HasUniform(ShaderName name) const;

    std::vector<Pass> passes;  // at least one
    int queue = RenderQueue::kOpaque;
    ShaderValues defaults;
    std::vector<ShaderName> uniforms;
    std::vector<ShaderName> samplers;  // those of them that take a texture
    std::vector<ShaderName> keywords;  // whatever its #if lines ask about
    std::vector<std::string> files;    // its own, then those that it includes
    // Its vertices stay where the mesh has them unless one of these keywords is on. None: they may go anywhere.
    std::optional<std::vector<ShaderName>> rigidUnless;
    mutable GpuCopy gpu;
};
