#pragma once

#include <epoxy/gl.h>

#include <map>
#include <memory>

#include "engine/render/GpuCopy.h"
#include "engine/render/MeshPatches.h"
#include "engine/render/Texture.h"
#include "engine/render/TriangleSieve.h"

struct RenderTextureOptions;

// Lives as long as a context. Meshes and textures may outlive it, and must then leave their numbers alone.
using GlContextLife = std::weak_ptr<const void>;

class GlResource : public GpuResource {
public:
    explicit GlResource(GlContextLife context) : m_context(std::move(context)) {}
    GlResource(const GlResource&) = delete;
    GlResource& operator=(const GlResource&) = delete;

    bool IsLive() const { return !m_context.expired(); }

    // What `copy` holds, if that was made in the present context.
    template <class T>
    static T* In(const GpuCopy& copy) {
        T* resource = static_cast<T*>(copy.get());
        return resource && resource->IsLive() ? resource : nullptr;
    }

private:
    GlContextLife m_context;
};

class GlMesh final : public GlResource {
public:
    // The declarations that go with the places that Bind fills.
    static const char* const kShaderInputs;

    struct Patches {
        MeshPatches sorted;
        GLuint indexBuffer;
    };

    static GlMesh& Of(const Mesh::Geometry& geometry, const GlContextLife& context);
    GlMesh(GlContextLife context, const MeshData& data);
    ~GlMesh() override;

    GLuint IndexBuffer() const { return m_indices; }
    const Patches& PatchesOf(const Mesh::Geometry& data, SubMesh range);  // sorted when they are first asked for
    void Bind(GLuint indexBuffer);
    // In a new vertex array, which takes the place of `array`: for a morph, or in another context than the mesh's own.
    void BindAnew(GLuint& array, const GlMesh* morphTarget, GLuint indexBuffer) const;
    // Binds, in the place of `indexBuffer`, those indices of its `range` that can show, and says where they are.
    SubMesh BindSifted(const MeshData& data, GLuint indexBuffer, SubMesh range, const TriangleSieve::View& view);

private:
    GLuint m_vertexArray = 0;  // once it is first bound
    GLuint m_vertices;
    GLuint m_indices;
    std::map<std::pair<uint32_t, uint32_t>, Patches> m_patches;
    std::map<GLuint, TriangleSieve> m_sieves;  // by index buffer
    GLuint m_sifted = 0;
};

// A texture's pixels, and for a render texture what it takes to draw into them.
class GlTexture final : public GlResource {
public:
    explicit GlTexture(GlContextLife context);
    GlTexture(GlContextLife context, const Texture& texture, const RenderTextureOptions& options);
    ~GlTexture() override;

    // To the active unit, brought up to date with the pixels and the sampling.
    void Bind(const Texture& texture, int skippedLevels);

    GLuint Name() const { return m_texture; }
    GLuint DrawBuffer() const { return m_sampled ? m_sampled : m_framebuffer; }
    GLuint ReadBuffer() const { return m_framebuffer; }
    void PrepareDrawing();  // or reading, through these buffers
    void FinishDrawing(const Texture& texture);

private:
    void BindPixels(const Texture& texture);  // of the largest level
    void MoveWithMipmaps(const Texture& texture);

    GLuint m_texture = 0;
    uint32_t m_version = 0;
    bool m_hasMipmaps = false;
    bool m_hasMoved = false;  // since it was last drawn into
    GLuint m_framebuffer = 0;
    GLuint m_sampled = 0;  // the framebuffer with several samples a pixel
    GLuint m_sampledColor = 0;
    GLuint m_depth = 0;
};
