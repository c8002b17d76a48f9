#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/render/RenderState.h"
#include "engine/render/ShaderValues.h"
#include "engine/render/Texture.h"

class Shader;
class XmlFile;
struct DrawCall;
struct RenderPass;
namespace pugi {
class xml_node;
}

// All that a driver makes machine code for when it first meets it in a draw: shader, switches, and the formats of
// target and textures. Draws that differ only in mesh, place and numbers are of one kind. See docs/drawing.md.
struct DrawKind {
    // The software driver has code of its own for a side that is a power of two.
    enum class Sides { Single, Even, EvenWidth, EvenHeight, Odd, OfScreen };
    friend ENUM_NAMES(Sides, Single, Even, EvenWidth, EvenHeight, Odd, OfScreen);

    struct Sampler {
        ShaderName name;
        PixelFormat format = PixelFormat::Rgba;
        Sides sides = Sides::Even;
        Sampling sampling;
        bool isDrawn = false;  // a render texture
        bool operator==(const Sampler&) const = default;
    };

    // What changes with where a thing stands, so that every kind is met in all the ways that its shader tells apart.
    struct Light {
        enum class Shadow { None, Received, Cast };

        Shadow shadow = Shadow::None;
        int lamps = 0;
        bool smallFaces = false;
    };

    static DrawKind Of(const RenderPass& pass, const DrawCall& call);
    static std::optional<DrawKind> Read(const XmlFile& xml, pugi::xml_node node);  // none after a slip
    std::string ToXml() const;

    bool HeedsLamps() const;
    std::vector<Light> Lights(bool withShadows, bool withLamps) const;
    // A few pixels of this kind, in a target of their own. The last pass draws them; any before it fill its textures.
    std::vector<std::shared_ptr<RenderPass>> Sample(const Light& light) const;

    bool operator==(const DrawKind&) const = default;

    std::shared_ptr<const Shader> shader;
    int pass = -1;  // all of them
    std::vector<ShaderName> keywords;
    RenderState state;  // where it is not the shader's
    bool morph = false;
    bool lines = false;
    bool flat = false;  // in the overlay, or a copy
    PixelFormat into = PixelFormat::Rgba;
    bool intoDepth = true;
    std::vector<Sampler> samplers;
};
