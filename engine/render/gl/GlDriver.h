#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/math/Geometry.h"
#include "engine/render/Mesh.h"

class GlMesh;
class GlProgram;
class GlShadowMap;
class GlTexture;
class RenderTexture;
class Shader;
class Texture;
struct DrawCall;
struct RenderPass;
struct ShaderVariant;

// Carries out passes with OpenGL. The context must be current for all of its life.
class GlDriver {
public:
    GlDriver();
    ~GlDriver();

    void Execute(const RenderPass& pass);
    void ReadPixels(RenderTexture& target, std::span<uint8_t> rgba);
    void CopyToWindow(RenderTexture& target, int width, int height);
    void WarmUp(const Shader& shader, int detail);

    const std::string& Name() const { return m_name; }
    const std::string& Vendor() const { return m_vendor; }
    bool IsSoftware() const;

private:
    // Calls that differ only in their indices, which follow each other: the pieces of a batch.
    struct Run {
        const DrawCall* call;
        SubMesh range;
        Bounds bounds;
    };

    static std::vector<Run> JoinRuns(const std::vector<const DrawCall*>& calls);
    void DrawShadowMap(const RenderPass& pass, std::vector<const DrawCall*> casters);
    void Draw(const RenderPass& pass, const Run& run, const Mat4& worldToClip, bool asShadow);
    void SendValues(GlProgram& program, const RenderPass& pass, const DrawCall& call);
    void BindTexture(const Texture* texture, const RenderPass& pass);

    GlProgram* ProgramOf(const Shader& shader, const ShaderVariant& variant);
    const GlMesh& MeshOf(const Mesh::Geometry& geometry);
    GlTexture& TargetOf(RenderTexture& target);

    std::shared_ptr<const void> m_life = std::make_shared<int>();
    std::string m_name;
    std::string m_vendor;
    std::shared_ptr<Texture> m_white;
    std::shared_ptr<Texture> m_clear;
    std::unique_ptr<GlShadowMap> m_shadowMap;
};
