#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/math/Geometry.h"

class GlProgram;
class GlShadowMap;
class GlTexture;
class RenderTexture;
class Shader;
class Texture;
struct DrawCall;
struct GlRun;
struct RenderPass;
struct ShaderVariant;

// Carries out passes with OpenGL. The context must be current for all of its life.
class GlDriver {
public:
    GlDriver();
    ~GlDriver();

    void Execute(const RenderPass& pass);
    void FinishTarget(RenderTexture& target);  // puts its samples together, before anyone reads it
    void ReadPixels(RenderTexture& target, std::span<uint8_t> rgba);
    void CopyToWindow(RenderTexture& target, int width, int height);

    bool IsSoftware() const;

private:
    void DrawShadowMap(const RenderPass& pass, const std::vector<GlRun>& casters);
    // Gives the number of indices that went to the driver.
    uint32_t Draw(const RenderPass& pass, const GlRun& run, const Mat4& worldToClip, bool asShadow);
    void SendValues(GlProgram& program, const RenderPass& pass, const DrawCall& call);
    void BindTexture(const Texture* texture, const RenderPass& pass);

    GlProgram* ProgramOf(const Shader& shader, const ShaderVariant& variant);
    GlTexture& TargetOf(RenderTexture& target);

    std::shared_ptr<const void> m_life = std::make_shared<int>();
    std::string m_name;
    std::shared_ptr<Texture> m_white;
    std::shared_ptr<Texture> m_clear;
    std::unique_ptr<GlShadowMap> m_shadowMap;
    std::array<uint32_t, 2> m_newArrays{};  // of vertices, for the last draw that needed one: here, and for shadows
};
