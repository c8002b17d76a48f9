#pragma once

#include <epoxy/gl.h>

// Depths as the sun sees them.
//
// The software driver finishes all other drawing each time that shaders begin to read a texture which it has drawn
// into, until the context where that was done has gone on to draw something else. So there the map has a context of its
// own, which goes on as soon as the map is first read.
class GlShadowMap {
public:
    explicit GlShadowMap(int size);
    ~GlShadowMap();
    GlShadowMap(const GlShadowMap&) = delete;
    GlShadowMap& operator=(const GlShadowMap&) = delete;

    int Size() const { return m_size; }
    bool HasOwnContext() const { return m_hasOwnContext; }
    // In between, OpenGL is in that context. It shares all but framebuffers, vertex arrays and settings.
    void BeginDrawing();
    void EndDrawing();
    void BindAsTexture();

private:
    void GoOn();

    int m_size;
    bool m_hasOwnContext;
    GLuint m_map = 0;
    GLuint m_onePixel = 0;  // for the context to go on to
    GLuint m_framebuffer = 0;
    GLsync m_drawn = nullptr;  // until the map is first read
    GLsync m_goneOn = nullptr;
};
