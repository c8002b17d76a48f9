#include "engine/render/gl/GlShadowMap.h"

#include <limits>
#include <utility>

#include "engine/platform/Window.h"
#include "engine/render/gl/GlState.h"

namespace {

GLuint NewDepthTexture(int size) {
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT32F, size, size, 0, GL_DEPTH_COMPONENT, GL_FLOAT, nullptr);
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    for (GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    return texture;
}

GLsync SendAndMark() {
    const GLsync mark = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    glFlush();
    return mark;
}

void Await(GLsync& mark) {
    if (!mark) return;
    glClientWaitSync(mark, 0, std::numeric_limits<GLuint64>::max());
    glDeleteSync(std::exchange(mark, nullptr));
}

}  // namespace

GlShadowMap::GlShadowMap(int size)
    : m_size(size), m_hasOwnContext(Window::Instance().UseShadowContext(true)), m_map(NewDepthTexture(size)) {
    glGenFramebuffers(1, &m_framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    const GLenum noColor = GL_NONE;
    glDrawBuffers(1, &noColor);
    glReadBuffer(GL_NONE);
    if (!m_hasOwnContext) return;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);  // a texture may first be met here
    m_onePixel = NewDepthTexture(1);
    Window::Instance().UseShadowContext(false);
}

GlShadowMap::~GlShadowMap() {
    for (GLsync* mark : {&m_drawn, &m_goneOn}) Await(*mark);
    Window::Instance().UseShadowContext(true);
    glDeleteFramebuffers(1, &m_framebuffer);
    Window::Instance().UseShadowContext(false);
    for (GLuint texture : {m_map, m_onePixel}) glDeleteTextures(1, &texture);
}

void GlShadowMap::BeginDrawing() {
    Window::Instance().UseShadowContext(true);
    // While the driver is at one drawing, it makes room for another, and then remembers the map for both.
    for (GLsync* mark : {&m_drawn, &m_goneOn}) Await(*mark);
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, m_map, 0);
    glViewport(0, 0, m_size, m_size);
    GlState::AllowAllWrites();
    glClear(GL_DEPTH_BUFFER_BIT);
}

void GlShadowMap::EndDrawing() {
    if (!m_hasOwnContext) return;
    m_drawn = SendAndMark();
    Window::Instance().UseShadowContext(false);
}

void GlShadowMap::BindAsTexture() {
    if (m_drawn) GoOn();
    glBindTexture(GL_TEXTURE_2D, m_map);
}

void GlShadowMap::GoOn() {
    Await(m_drawn);
    Window::Instance().UseShadowContext(true);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, m_onePixel, 0);
    GlState::AllowAllWrites();
    glClear(GL_DEPTH_BUFFER_BIT);
    m_goneOn = SendAndMark();
    Window::Instance().UseShadowContext(false);
}
