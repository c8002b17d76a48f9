#include "engine/render/gl/GlProgram.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/render/Shader.h"

namespace {

constexpr int kLongestDriverText = 4096;

std::string StageSource(const Shader& shader, const ShaderVariant& variant, GLenum stage) {
    std::string source = fmt::format("#version 330 core\n#define SHADER_DETAIL {}\n", variant.detail);
    for (size_t bit = 0; bit < shader.keywords.size(); ++bit)
        if (variant.keywords >> bit & 1) source += fmt::format("#define {} 1\n", shader.keywords[bit].Text());

    const Shader::Pass& pass = shader.passes[variant.pass];
    if (stage == GL_VERTEX_SHADER)
        return source + "#define VERTEX 1\n#define varying out\n" + GlMesh::kShaderInputs + pass.vertex;
    if (variant.depthOnly) return source + "void main() {}\n";
    return source + "#define FRAGMENT 1\n#define varying in\nout vec4 o_color;\n" + pass.fragment;
}

// Drivers begin a line with the place, as "0:12(3): ", "ERROR: 0:12: " or "0(12) : ".
void ReportDriverErrors(const Shader& shader, std::string_view text) {
    for (std::string_view line : Strings::Words(text, "\n")) {
        if (line.find("warning") != std::string_view::npos) continue;
        if (line.starts_with("ERROR: ")) line.remove_prefix(std::string_view("ERROR: ").size());
        int number = 1;
        const bool placed = std::sscanf(std::string(line).c_str(), "%*d%*[:(]%d", &number) == 1;
        if (const size_t end = line.find(": "); placed && end != std::string_view::npos) line.remove_prefix(end + 2);
        const size_t file = std::min<size_t>(number / Shader::kLinesPerFile, shader.files.size() - 1);
        Log::Slip({InternFileName(shader.files[file]), number % Shader::kLinesPerFile}, line);
    }
}

// Gives the driver's complaints, or none.
std::optional<std::string> AttachStage(GLuint program, GLenum stage, const std::string& source) {
    const GLuint compiled = glCreateShader(stage);
    const char* text = source.c_str();
    glShaderSource(compiled, 1, &text, nullptr);
    glCompileShader(compiled);
    GLint succeeded = GL_FALSE;
    glGetShaderiv(compiled, GL_COMPILE_STATUS, &succeeded);
    char complaints[kLongestDriverText] = "";
    glGetShaderInfoLog(compiled, sizeof complaints, nullptr, complaints);
    glAttachShader(program, compiled);
    glDeleteShader(compiled);
    return succeeded ? std::nullopt : std::optional<std::string>(complaints);
}

std::optional<std::string> LinkStages(GLuint program) {
    glLinkProgram(program);
    GLint succeeded = GL_FALSE;
    glGetProgramiv(program, GL_LINK_STATUS, &succeeded);
    char complaints[kLongestDriverText] = "";
    glGetProgramInfoLog(program, sizeof complaints, nullptr, complaints);
    return succeeded ? std::nullopt : std::optional<std::string>(complaints);
}

}  // namespace

GlProgram::GlProgram(GlContextLife context, const Shader& shader, const ShaderVariant& variant, bool reportErrors)
    : GlResource(std::move(context)), m_program(glCreateProgram()) {
    std::optional<std::string> complaints;
    for (GLenum stage : {GL_VERTEX_SHADER, GL_FRAGMENT_SHADER})
        if (!complaints) complaints = AttachStage(m_program, stage, StageSource(shader, variant, stage));
    if (!complaints) complaints = LinkStages(m_program);
    if (!complaints) {
        FindUniforms();
        return;
    }
    if (reportErrors) ReportDriverErrors(shader, *complaints);
    glDeleteProgram(m_program);
    m_program = 0;
}

GlProgram::~GlProgram() {
    if (IsLive()) glDeleteProgram(m_program);
}

void GlProgram::FindUniforms() {
    constexpr std::string_view kTexelSize = "_TexelSize";
    Use();
    GLint total = 0;
    glGetProgramiv(m_program, GL_ACTIVE_UNIFORMS, &total);
    for (int index = 0, units = 0; index < total; ++index) {
        char text[256] = "";
        GLint count = 0;
        GLenum type = 0;
        glGetActiveUniform(m_program, index, sizeof text, nullptr, &count, &type, text);
        const std::string_view name = Strings::Split(text, '[').front();

        Uniform& uniform = m_uniforms.emplace_back(Uniform{name, glGetUniformLocation(m_program, text), type, count});
        uniform.isEngines = name.starts_with("u_");
        if (name.ends_with(kTexelSize)) uniform.texelSizeOf = name.substr(0, name.size() - kTexelSize.size());
        if (type != GL_SAMPLER_2D && type != GL_SAMPLER_2D_SHADOW) continue;
        uniform.unit = units++;
        glUniform1i(uniform.location, uniform.unit);
    }
}

void GlProgram::SendFloats(Uniform& uniform, std::span<const float> floats) {
    if (std::ranges::equal(uniform.sent, floats)) return;
    uniform.sent.assign(floats.begin(), floats.end());

    const GLint at = uniform.location;
    const auto count = [&](size_t floatsInEach) { return std::min<int>(uniform.count, floats.size() / floatsInEach); };
    switch (uniform.type) {
    case GL_FLOAT: return glUniform1fv(at, count(1), floats.data());
    case GL_FLOAT_VEC2: return glUniform2fv(at, count(2), floats.data());
    case GL_FLOAT_VEC3: return glUniform3fv(at, count(3), floats.data());
    case GL_FLOAT_VEC4: return glUniform4fv(at, count(4), floats.data());
    case GL_FLOAT_MAT3: return glUniformMatrix3fv(at, count(9), GL_FALSE, floats.data());
    case GL_FLOAT_MAT4: return glUniformMatrix4fv(at, count(16), GL_FALSE, floats.data());
    case GL_INT:
    case GL_BOOL: return glUniform1i(at, Math::RoundToInt(floats.front()));
    }
}

GlProgram* GlShader::Program(const Shader& shader, const ShaderVariant& variant) {
    GlProgram& program = m_programs.try_emplace(variant, m_context, shader, variant, !m_hasFailed).first->second;
    m_hasFailed |= !program.IsUsable();
    return program.IsUsable() ? &program : nullptr;
}
