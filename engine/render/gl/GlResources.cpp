#include "engine/render/gl/GlResources.h"

#include <fmt/format.h>

#include <algorithm>
#include <bit>
#include <cstddef>
#include <utility>

#include "engine/core/Log.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderTexture.h"

namespace {

struct GlFormat {
    GLenum stored, channels, type;
};

GlFormat GlFormatOf(PixelFormat format) {
    switch (format) {
    case PixelFormat::Rgba: break;
    case PixelFormat::Gray: return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
    case PixelFormat::Rgb565: return {GL_RGB8, GL_RGB, GL_UNSIGNED_BYTE};  // the memory is not worth the bands
    case PixelFormat::RgbaHalf: return {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT};
    }
    return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
}

GLenum GlWrapOf(TextureWrap wrap) {
    switch (wrap) {
    case TextureWrap::Clamp: break;
    case TextureWrap::Repeat: return GL_REPEAT;
    case TextureWrap::Mirror: return GL_MIRRORED_REPEAT;
    }
    return GL_CLAMP_TO_EDGE;
}

void SetSampling(GLenum shrinking, GLenum growing, GLenum wrap) {
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrinking);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, growing);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

void StorePixels(const Texture& texture, std::span<const uint8_t> pixels) {
    const GlFormat format = GlFormatOf(texture.Format());
    glTexImage2D(GL_TEXTURE_2D, 0, format.stored, texture.Width(), texture.Height(), 0, format.channels, format.type,
                 pixels.data());
    if (texture.Format() != PixelFormat::Gray) return;
    for (GLenum channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
        glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
}

// Each pixel is the mean of the four that it covers.
template <int kChannels>
std::vector<uint8_t> Halved(std::span<const uint8_t> pixels, glm::ivec2 size, glm::ivec2 half) {
    std::vector<uint8_t> halved(size_t(half.x) * half.y * kChannels);
    const size_t toRight = size.x > 1 ? kChannels : 0, toAbove = size.y > 1 ? size_t(size.x) * kChannels : 0;
    uint8_t* to = halved.data();
    for (int y = 0; y < half.y; ++y) {
        const uint8_t* from = &pixels[size_t(y) * 2 * size.x * kChannels];
        for (int x = 0; x < half.x; ++x, from += 2 * kChannels)
            for (int c = 0; c < kChannels; ++c)
                *to++ = (from[c] + from[c + toRight] + from[c + toAbove] + from[c + toAbove + toRight] + 2) / 4;
    }
    return halved;
}

// The software driver would draw the levels, with code that it first has to compile: ten times as long as this.
void StoreMipmaps(const Texture& texture, std::span<const uint8_t> largest) {
    const GlFormat format = GlFormatOf(texture.Format());
    const auto halve = texture.Format() == PixelFormat::Gray ? Halved<1> : Halved<4>;
    std::vector<uint8_t> pixels;
    glm::ivec2 size(texture.Width(), texture.Height());
    for (int level = 1; size != glm::ivec2(1); ++level) {
        const glm::ivec2 half = glm::max(size / 2, 1);
        pixels = halve(level == 1 ? largest : pixels, size, half);
        size = half;
        glTexImage2D(GL_TEXTURE_2D, level, format.stored, size.x, size.y, 0, format.channels, format.type,
                     pixels.data());
    }
}

GLuint BindNewFramebuffer() {
    GLuint framebuffer = 0;
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    return framebuffer;
}

GLuint AttachRenderbuffer(GLenum attachment, GLenum format, const Texture& size, int samples) {
    GLuint buffer = 0;
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, format, size.Width(), size.Height());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
    return buffer;
}

// Of vertices or indices: what it is for shows when it is bound again.
template <class T>
GLuint NewBuffer(const std::vector<T>& items) {
    GLuint buffer = 0;
    glGenBuffers(1, &buffer);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glBufferData(GL_ARRAY_BUFFER, items.size() * sizeof(T), items.data(), GL_STATIC_DRAW);
    return buffer;
}

void PointAttribute(GLuint place, int count, size_t offset, GLenum type = GL_FLOAT) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, count, type, type != GL_FLOAT, sizeof(Vertex), reinterpret_cast<void*>(offset));
}

// Into the buffer that is bound.
void PointVertexAttributes() {
    PointAttribute(0, 3, offsetof(Vertex, position));
    PointAttribute(1, 3, offsetof(Vertex, normal));
    PointAttribute(2, 4, offsetof(Vertex, color), GL_UNSIGNED_BYTE);
    PointAttribute(3, 2, offsetof(Vertex, uv));
    PointAttribute(4, 2, offsetof(Vertex, uv2));
    PointAttribute(5, 1, offsetof(Vertex, glow));
    PointAttribute(6, 4, offsetof(Vertex, extra));
}

}  // namespace

const char* const GlMesh::kShaderInputs = R"(
layout(location = 0) in vec3 a_position;
layout(location = 1) in vec3 a_normal;
layout(location = 2) in vec4 a_color;
layout(location = 3) in vec2 a_uv;
layout(location = 4) in vec2 a_uv2;
layout(location = 5) in float a_glow;
layout(location = 6) in vec4 a_extra;
layout(location = 7) in vec3 a_nextPosition;
layout(location = 8) in vec3 a_nextNormal;
)";

GlMesh& GlMesh::Of(const Mesh::Geometry& geometry, const GlContextLife& context) {
    if (!In<GlMesh>(geometry.gpu)) geometry.gpu = std::make_unique<GlMesh>(context, geometry);
    return *In<GlMesh>(geometry.gpu);
}

GlMesh::GlMesh(GlContextLife context, const MeshData& data)
    : GlResource(std::move(context)), m_vertices(NewBuffer(data.vertices)), m_indices(NewBuffer(data.indices)) {}

GlMesh::~GlMesh() {
    if (!IsLive()) return;
    glDeleteVertexArrays(1, &m_vertexArray);
    glDeleteBuffers(1, &m_vertices);
    glDeleteBuffers(1, &m_indices);
    glDeleteBuffers(1, &m_sifted);
    for (const auto& [range, patches] : m_patches)
        if (patches.indexBuffer != m_indices) glDeleteBuffers(1, &patches.indexBuffer);
}

const GlMesh::Patches& GlMesh::PatchesOf(const Mesh::Geometry& data, SubMesh range) {
    const std::pair key(range.firstIndex, range.indexCount);
    if (const auto known = m_patches.find(key); known != m_patches.end()) return known->second;
    MeshPatches sorted(data, range);
    const GLuint buffer = sorted.indices.empty() ? m_indices : NewBuffer(sorted.indices);
    return m_patches.emplace(key, Patches{std::move(sorted), buffer}).first->second;
}

void GlMesh::Bind(GLuint indexBuffer) {
    if (!m_vertexArray) return BindAnew(m_vertexArray, nullptr, indexBuffer);
    glBindVertexArray(m_vertexArray);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
}

// New each time: the software driver lays out an array that has been changed a few times in another way, and compiles
// every shader again for it.
void GlMesh::BindAnew(GLuint& array, const GlMesh* morphTarget, GLuint indexBuffer) const {
    glDeleteVertexArrays(1, &array);  // if any
    glGenVertexArrays(1, &array);
    glBindVertexArray(array);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
    PointVertexAttributes();
    if (!morphTarget) return;
    glBindBuffer(GL_ARRAY_BUFFER, morphTarget->m_vertices);
    PointAttribute(7, 3, offsetof(Vertex, position));
    PointAttribute(8, 3, offsetof(Vertex, normal));
}

SubMesh GlMesh::BindSifted(const MeshData& data, GLuint indexBuffer, SubMesh range, const TriangleSieve::View& view) {
    if (!m_sieves.contains(indexBuffer)) {
        std::span<const uint32_t> indices = data.indices;
        for (const auto& [key, patches] : m_patches)
            if (indexBuffer != m_indices && patches.indexBuffer == indexBuffer) indices = patches.sorted.indices;
        m_sieves.try_emplace(indexBuffer, data.vertices, indices);
    }
    const std::vector<uint32_t> kept = m_sieves.at(indexBuffer).Sift(range, view);
    if (!m_sifted) glGenBuffers(1, &m_sifted);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_sifted);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, std::span(kept).size_bytes(), kept.data(), GL_STREAM_DRAW);
    return {0, static_cast<uint32_t>(kept.size())};
}

GlTexture::GlTexture(GlContextLife context) : GlResource(std::move(context)) { glGenTextures(1, &m_texture); }

GlTexture::GlTexture(GlContextLife context, const Texture& texture, const RenderTextureOptions& options)
    : GlTexture(std::move(context)) {
    BindPixels(texture);
    m_framebuffer = BindNewFramebuffer();
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_texture, 0);

    GLint mostSamples = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
    const int samples = std::min(options.samples, mostSamples);
    if (samples > 1) {
        m_sampled = BindNewFramebuffer();
        m_sampledColor =
            AttachRenderbuffer(GL_COLOR_ATTACHMENT0, GlFormatOf(texture.Format()).stored, texture, samples);
    }
    if (options.depth) m_depth = AttachRenderbuffer(GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24, texture, samples);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        Log::Error(
            fmt::format("the graphics driver cannot draw into {} x {} pixels", texture.Width(), texture.Height()));
}

GlTexture::~GlTexture() {
    if (!IsLive()) return;
    glDeleteTextures(1, &m_texture);
    for (GLuint framebuffer : {m_framebuffer, m_sampled}) glDeleteFramebuffers(1, &framebuffer);
    for (GLuint renderbuffer : {m_sampledColor, m_depth}) glDeleteRenderbuffers(1, &renderbuffer);
}

void GlTexture::BindPixels(const Texture& texture) {
    glBindTexture(GL_TEXTURE_2D, m_texture);
    if (m_version == texture.Version()) return;
    // A driver that is not told of the levels to come copies the picture into a larger store when they do.
    SetSampling(texture.sampling.mipmaps ? GL_NEAREST_MIPMAP_NEAREST : GL_NEAREST, GL_NEAREST, GL_CLAMP_TO_EDGE);
    StorePixels(texture, texture.IsRenderTexture() ? std::span<const uint8_t>() : texture.Bytes());
    m_version = texture.Version();
    m_hasMipmaps = false;
}

void GlTexture::Bind(const Texture& texture, int skippedLevels) {
    BindPixels(texture);
    const Sampling& sampling = texture.sampling;
    if (sampling.mipmaps && !m_hasMipmaps) {
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, 0);
        if (!texture.IsRenderTexture())
            StoreMipmaps(texture, texture.Bytes());
        else if (texture.Format() == PixelFormat::Rgba)
            MoveWithMipmaps(texture);
        else
            glGenerateMipmap(GL_TEXTURE_2D);
        m_hasMipmaps = true;
    }
    const int lastLevel = std::bit_width(static_cast<unsigned>(std::max(texture.Width(), texture.Height()))) - 1;
    const bool limited = sampling.mipmaps && !texture.IsRenderTexture();
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, limited ? std::clamp(skippedLevels, 0, lastLevel) : 0);

    const bool smooth = sampling.filter == TextureFilter::Bilinear;
    const GLenum growing = smooth ? GL_LINEAR : GL_NEAREST;
    // Blending two levels doubles the work, and only a texture that repeats into the distance would show their seam.
    const GLenum smoothLevels =
        sampling.wrap == TextureWrap::Clamp ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
    const GLenum throughLevels = smooth ? smoothLevels : GL_NEAREST_MIPMAP_NEAREST;
    SetSampling(sampling.mipmaps ? throughLevels : growing, growing, GlWrapOf(sampling.wrap));
}

// To a texture that nothing was drawn into: the software driver may finish all other drawing each time that shaders
// begin to read one that it has ever drawn into.
void GlTexture::MoveWithMipmaps(const Texture& texture) {
    std::vector<uint8_t> pixels(size_t(texture.Width()) * texture.Height() * sizeof(Color32));
    glGetTexImage(GL_TEXTURE_2D, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    glDeleteTextures(1, &m_texture);
    glGenTextures(1, &m_texture);
    glBindTexture(GL_TEXTURE_2D, m_texture);
    StorePixels(texture, pixels);
    StoreMipmaps(texture, pixels);
    m_hasMoved = true;
}

void GlTexture::PrepareDrawing() {
    if (!std::exchange(m_hasMoved, false)) return;
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_texture, 0);
}

void GlTexture::FinishDrawing(const Texture& texture) {
    m_hasMipmaps = false;
    if (!m_sampled) return;
    const int width = texture.Width(), height = texture.Height();
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_sampled);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_framebuffer);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}
