#include "engine/render/DrawKind.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <bit>
#include <glm/ext/matrix_clip_space.hpp>

#include "engine/data/XmlFile.h"
#include "engine/render/DrawList.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderPass.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Shader.h"

namespace draw_kind {
namespace {

constexpr int kEvenSide = 4, kOddSide = 6;         // pixels
constexpr int kShrinkOfScreen = 8;                 // leaves a side even or odd as it was, like the halvings of a blur
constexpr float kSmallFace = 1, kLargeFace = 100;  // metres

DrawKind::Sides SidesOf(const Texture& texture) {
    using enum DrawKind::Sides;
    if (texture.Size() == Vec2(1)) return Single;
    const bool evenWidth = std::has_single_bit(unsigned(texture.Width()));
    const bool evenHeight = std::has_single_bit(unsigned(texture.Height()));
    if (evenWidth && evenHeight) return Even;
    if (texture.IsRenderTexture()) return OfScreen;
    return evenWidth ? EvenWidth : evenHeight ? EvenHeight : Odd;
}

glm::ivec2 SizeFor(DrawKind::Sides sides) {
    switch (sides) {
    case DrawKind::Sides::Single: return {1, 1};
    case DrawKind::Sides::Even: break;
    case DrawKind::Sides::EvenWidth: return {kEvenSide, kOddSide};
    case DrawKind::Sides::EvenHeight: return {kOddSide, kEvenSide};
    case DrawKind::Sides::Odd: return {kOddSide, kOddSide};
    case DrawKind::Sides::OfScreen: return glm::ivec2(Graphics::ScreenTarget().Size()) / kShrinkOfScreen;
    }
    return {kEvenSide, kEvenSide};
}

// Which side is culled makes no new code.
RenderState DepartureFromShader(const RenderPass& pass, const DrawCall& call) {
    const RenderState& usual = call.shader->passes[std::max(call.pass, 0)].state;
    const auto unless = [](auto value, auto same) { return value == same ? std::nullopt : value; };
    RenderState state{.blend = unless(call.state.blend, usual.blend),
                      .colorWrite = unless(call.state.colorWrite, usual.colorWrite),
                      .depthOffset = unless(call.state.depthOffset, usual.depthOffset)};
    if (pass.kind == RenderPass::Kind::Flat) return state;
    state.depthTest = unless(call.state.depthTest, usual.depthTest);
    state.depthWrite = unless(call.state.depthWrite, usual.depthWrite);
    return state;
}

// "Rgba Even Repeat Point mipmaps drawn", in any order and without what is usual.
std::optional<DrawKind::Sampler> ParseSampler(ShaderName name, std::string_view text) {
    DrawKind::Sampler sampler{name};
    for (std::string_view word : Strings::Words(text)) {
        if (word == "mipmaps") {
            sampler.sampling.mipmaps = true;
        } else if (word == "drawn") {
            sampler.isDrawn = true;
        } else if (!ParseValue(word, sampler.format) && !ParseValue(word, sampler.sides) &&
                   !ParseValue(word, sampler.sampling.wrap) && !ParseValue(word, sampler.sampling.filter)) {
            return std::nullopt;
        }
    }
    return sampler;
}

std::string TextOf(const DrawKind::Sampler& sampler) {
    std::vector<std::string_view> words{EnumName(sampler.sides)};
    if (sampler.format != PixelFormat::Rgba) words.push_back(EnumName(sampler.format));
    if (sampler.sampling.wrap != Sampling().wrap) words.push_back(EnumName(sampler.sampling.wrap));
    if (sampler.sampling.filter != Sampling().filter) words.push_back(EnumName(sampler.sampling.filter));
    if (sampler.sampling.mipmaps) words.push_back("mipmaps");
    if (sampler.isDrawn) words.push_back("drawn");
    return fmt::format("{}", fmt::join(words, " "));
}

bool ParseAttribute(DrawKind& kind, std::string_view name, std::string_view text) {
    const Shader& shader = *kind.shader;
    if (name == "pass") return ParseValue(text, kind.pass) && kind.pass >= 0 && kind.pass < std::ssize(shader.passes);
    if (name == "morph") return ParseValue(text, kind.morph);
    if (name == "lines") return ParseValue(text, kind.lines);
    if (name == "flat") return ParseValue(text, kind.flat);
    if (name == "into") return ParseValue(text, kind.into);
    if (name == "intoDepth") return ParseValue(text, kind.intoDepth);
    if (name == "keywords") {
        const std::vector<std::string_view> words = Strings::Words(text);
        for (ShaderName keyword : shader.keywords)
            if (std::ranges::count(words, keyword.Text())) kind.keywords.push_back(keyword);
        return kind.keywords.size() == words.size();
    }
    if (!std::ranges::count(shader.samplers, ShaderName(name))) return kind.state.Parse(name, text);
    const std::optional<DrawKind::Sampler> sampler = ParseSampler(name, text);
    if (sampler) kind.samplers.push_back(*sampler);
    return sampler.has_value();
}

bool AsksAbout(const Shader& shader, ShaderName keyword) { return std::ranges::count(shader.keywords, keyword) > 0; }

// One that is drawn gets a pass that clears it: a driver does not read a render texture that nothing has drawn into.
std::shared_ptr<Texture> StandInFor(const DrawKind::Sampler& sampler,
                                    std::vector<std::shared_ptr<RenderPass>>& passes) {
    const glm::ivec2 size = SizeFor(sampler.sides);
    std::shared_ptr<Texture> texture;
    if (sampler.isDrawn) {
        const std::shared_ptr<RenderTexture> drawn = RenderTexture::Create({size.x, size.y, sampler.format});
        passes.push_back(std::make_shared<RenderPass>(RenderPass::Kind::Flat, *drawn));
        passes.back()->clearColor = Color::Black();
        texture = drawn;
    } else {
        texture = Texture::Create(size.x, size.y, sampler.format);
    }
    texture->sampling = sampler.sampling;
    return texture;
}

// The eye, the sun's ball and the lamps are all at the corner of the square that is drawn.
PassLighting LightingFor(const DrawKind::Light& light, const Mat4& projection) {
    PassLighting lighting{.sun = {.color = Vec3(1), .layers = LayerMask::Everything()}};
    for (int i = 0; i < light.lamps; ++i)
        lighting.lamps.push_back({.range = kLargeFace, .color = Vec3(1), .layers = LayerMask::Everything()});
    if (light.shadow != DrawKind::Light::Shadow::None)
        lighting.shadows = {.worldToClip = projection, .radius = kLargeFace, .mapSize = Graphics::ShadowMapSize()};
    return lighting;
}

}  // namespace
}  // namespace draw_kind

DrawKind DrawKind::Of(const RenderPass& pass, const DrawCall& call) {
    DrawKind kind{.shader = call.shader,
                  .pass = call.pass,
                  .state = draw_kind::DepartureFromShader(pass, call),
                  .morph = call.morphTarget != nullptr,
                  .lines = call.geometry->topology == MeshData::Topology::Lines,
                  .flat = pass.kind == RenderPass::Kind::Flat,
                  .into = pass.target->Format(),
                  .intoDepth = pass.target->Options().depth};
    for (ShaderName keyword : call.shader->keywords)
        if (call.HasKeyword(keyword) || pass.globals.HasKeyword(keyword)) kind.keywords.push_back(keyword);
    for (ShaderName name : call.shader->samplers) {
        const Texture* texture = call.TextureFor(name, pass.globals);
        if (!texture) continue;
        kind.samplers.push_back(
            {name, texture->Format(), draw_kind::SidesOf(*texture), texture->sampling, texture->IsRenderTexture()});
    }
    return kind;
}

std::optional<DrawKind> DrawKind::Read(const XmlFile& xml, pugi::xml_node node) {
    const pugi::xml_attribute shaderName = node.attribute("shader");
    DrawKind kind{.shader = Shader::Find(shaderName.value())};
    if (!kind.shader) return xml.Slip(node, fmt::format("no such shader: {}", shaderName.value())), std::nullopt;
    for (pugi::xml_attribute attribute : node.attributes())
        if (attribute != shaderName && !draw_kind::ParseAttribute(kind, attribute.name(), attribute.value()))
            return xml.SlipUnreadable(attribute), std::nullopt;
    std::ranges::sort(kind.samplers, {},
                      [&](const Sampler& sampler) { return std::ranges::find(kind.shader->samplers, sampler.name); });
    return kind;
}

std::string DrawKind::ToXml() const {
    std::string text = fmt::format("<draw shader=\"{}\"", shader->Name());
    const auto add = [&](std::string_view name, const auto& value) { text += fmt::format(" {}=\"{}\"", name, value); };
    const DrawKind usual;
    if (pass != usual.pass) add("pass", pass);
    std::vector<std::string_view> words;
    for (ShaderName keyword : keywords) words.push_back(keyword.Text());
    if (!words.empty()) add("keywords", fmt::format("{}", fmt::join(words, " ")));
    if (morph) add("morph", morph);
    if (lines) add("lines", lines);
    if (flat) add("flat", flat);
    if (into != usual.into) add("into", EnumName(into));
    if (!intoDepth) add("intoDepth", intoDepth);
    if (state.blend) add("blend", EnumName(*state.blend));
    if (state.depthTest) add("depthTest", EnumName(*state.depthTest));
    if (state.depthWrite) add("depthWrite", *state.depthWrite);
    if (state.colorWrite) add("colorWrite", EnumName(*state.colorWrite));
    if (state.depthOffset) add("depthOffset", *state.depthOffset);
    for (const Sampler& sampler : samplers) add(sampler.name.Text(), draw_kind::TextOf(sampler));
    return text + "/>";
}

bool DrawKind::HeedsLamps() const { return !flat && draw_kind::AsksAbout(*shader, EngineKeywords::kLamps); }

std::vector<DrawKind::Light> DrawKind::Lights(bool withShadows, bool withLamps) const {
    using draw_kind::AsksAbout;
    withShadows &= !flat;
    std::vector<Light> lights(1);
    const auto alsoWith = [&](size_t count, auto change) {
        for (size_t i = 0; i < count; ++i) change(lights.emplace_back(Light(lights[i])));
    };
    if (AsksAbout(*shader, EngineKeywords::kSmallFaces))
        alsoWith(lights.size(), [](Light& light) { light.smallFaces = true; });
    if (withShadows && AsksAbout(*shader, EngineKeywords::kShadows))
        alsoWith(lights.size(), [](Light& light) { light.shadow = Light::Shadow::Received; });
    if (const size_t unlit = lights.size(); withLamps && HeedsLamps()) {
        alsoWith(unlit, [](Light& light) { light.lamps = 1; });
        alsoWith(unlit, [](Light& light) { light.lamps = 2; });
    }
    if (withShadows && shader->queue <= RenderQueue::kLastOpaque) lights.push_back({.shadow = Light::Shadow::Cast});
    return lights;
}

std::vector<std::shared_ptr<RenderPass>> DrawKind::Sample(const Light& light) const {
    using namespace draw_kind;
    std::vector<std::shared_ptr<RenderPass>> passes;
    Material material(std::const_pointer_cast<Shader>(shader));
    material.state = state;
    material.state.cull = Cull::Off;
    for (ShaderName keyword : keywords) material.SetKeyword(keyword);
    std::shared_ptr<Texture> lightmap;
    for (const Sampler& sampler : samplers) {
        const std::shared_ptr<Texture> texture = StandInFor(sampler, passes);
        if (sampler.name == DrawCall::kLightmap) lightmap = texture;
        material.SetTexture(sampler.name, texture);
    }

    const int samples = intoDepth ? Graphics::ScreenTarget().Options().samples : 1;
    const auto target = RenderTexture::Create({kEvenSide, kEvenSide, into, intoDepth, samples});
    RenderPass& sample = *passes.emplace_back(
        std::make_shared<RenderPass>(flat ? RenderPass::Kind::Flat : RenderPass::Kind::Scene, *target));
    const float side = light.smallFaces ? kSmallFace : kLargeFace;
    sample.projection = glm::ortho(0.f, side, 0.f, side, -side, side);
    sample.lighting = LightingFor(light, sample.projection);

    MeshData square{.topology = lines ? MeshData::Topology::Lines : MeshData::Topology::Triangles};
    square.AddRect({0, 0, side, side}, Color32::From(Color::White()));
    const Mesh mesh(square), morphTarget(square);  // two, as in play: the code depends on where each attribute lies
    const bool casts = light.shadow == Light::Shadow::Cast;
    RecycledVector<DrawCall>& calls = casts ? sample.lighting.shadows->unseenCasters : sample.calls;
    DrawList(calls, nullptr).Add({.mesh = &mesh, .material = &material, .morphTarget = morph ? &morphTarget : nullptr});
    calls.back().pass = pass;
    calls.back().castsShadows = casts;
    calls.back().lightmap = lightmap;
    return passes;
}
