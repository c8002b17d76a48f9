#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "engine/assets/Asset.h"
#include "engine/render/RenderState.h"
#include "engine/render/ShaderValues.h"

class Shader;
struct AssetFile;

// A shader with values for it: how a surface looks. It begins with the shader's defaults. See docs/drawing.md.
// The standard ones are "Lit", "Unlit", "Transparent" and "Additive"; each multiplies the vertex colour, "_Color" and
// "_MainTex". What Find gives is shared by everyone: change a Copy.
class Material final : public Asset, public ShaderValues {
public:
    using AssetKind = Material;

    explicit Material(std::shared_ptr<Shader> shader);  // with none it draws nothing

    static std::shared_ptr<Material> Find(std::string_view path);
    static std::shared_ptr<Material> FromShader(std::string_view shaderName);  // a new one; logs a missing shader
    static std::shared_ptr<Material> Read(const AssetFile& file);

    std::shared_ptr<Material> Copy() const;  // under the same name
    void CopyFrom(const Material& other);    // shader, values, keywords and state

    const std::shared_ptr<Shader>& GetShader() const { return m_shader; }
    void SetShader(std::shared_ptr<Shader> shader) { m_shader = std::move(shader); }  // the values stay
    bool HasProperty(ShaderName name) const;                                          // the shader has that uniform
    int Queue() const;

    // The getters of ShaderValues, falling back on the shader's defaults.
    float GetFloat(ShaderName name) const { return GetVector(name).x; }
    Color GetColor(ShaderName name) const { return HolderOf(name).GetColor(name); }
    Vec4 GetVector(ShaderName name) const { return HolderOf(name).GetVector(name); }

    // "_Color", "_MainTex", and the two halves of "_MainTex_ST".
    Color MainColor() const;
    void SetMainColor(Color color);
    std::shared_ptr<Texture> MainTexture() const;
    void SetMainTexture(std::shared_ptr<Texture> texture);
    Vec2 MainTextureScale() const;
    Vec2 MainTextureOffset() const;
    void SetMainTextureOffset(Vec2 offset);

    RenderState state;         // over that of each of the shader's passes
    std::optional<int> queue;  // over the shader's

private:
    const ShaderValues& HolderOf(ShaderName name) const;

    std::shared_ptr<Shader> m_shader;
};
