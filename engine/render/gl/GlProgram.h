#pragma once

#include <map>
#include <optional>
#include <span>
#include <vector>

#include "engine/render/ShaderValues.h"
#include "engine/render/gl/GlResources.h"

class Shader;

// Which of a shader's many programs is meant.
struct ShaderVariant {
    int pass = 0;
    uint64_t keywords = 0;  // a bit for each of the shader's
    int detail = 0;
    bool depthOnly = false;  // without the fragment stage
    auto operator<=>(const ShaderVariant&) const = default;
};

// One variant, compiled. It remembers its uniforms' values and sends only those that change.
class GlProgram final : public GlResource {
public:
    struct Uniform {
        ShaderName name;
        GLint location;
        GLenum type;
        int count;
        int unit = -1;                          // of a sampler
        bool isEngines = false;                 // "u_..."
        std::optional<ShaderName> texelSizeOf;  // for "NAME_TexelSize"
        std::vector<float> sent;
    };

    // With `reportErrors`, the driver's are logged with the places in the shader's files.
    GlProgram(GlContextLife context, const Shader& shader, const ShaderVariant& variant, bool reportErrors);
    ~GlProgram() override;

    bool IsUsable() const { return m_program != 0; }
    void Use() const { glUseProgram(m_program); }
    std::span<Uniform> Uniforms() { return m_uniforms; }

    // `value` is made of floats: a vector, a matrix, or an array of them. Nothing, for a uniform that is not in use.
    template <class T>
    void Set(ShaderName name, const T& value) {
        for (Uniform& uniform : m_uniforms)
            if (uniform.name == name) return Send(uniform, value);
    }
    template <class T>
    static void Send(Uniform& uniform, const T& value) {
        SendFloats(uniform, {reinterpret_cast<const float*>(&value), sizeof(T) / sizeof(float)});
    }

private:
    static void SendFloats(Uniform& uniform, std::span<const float> floats);
    void FindUniforms();

    GLuint m_program = 0;
    std::vector<Uniform> m_uniforms;
};

// The variants of one shader that have been asked for.
class GlShader final : public GlResource {
public:
    explicit GlShader(GlContextLife context) : GlResource(context), m_context(std::move(context)) {}

    GlProgram* Program(const Shader& shader, const ShaderVariant& variant);  // none for one that does not compile

private:
    GlContextLife m_context;
    std::map<ShaderVariant, GlProgram> m_programs;
    bool m_hasFailed = false;  // its errors are told once, not for each variant
};
