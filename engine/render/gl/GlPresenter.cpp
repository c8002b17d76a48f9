#include "engine/render/gl/GlPresenter.h"

#include <limits>

#include "engine/platform/Window.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/gl/GlState.h"

GlPresenter::GlPresenter(Window& window) : m_window(window), m_thread([this] { Run(); }) {}

GlPresenter::~GlPresenter() {
    {
        const std::lock_guard lock(m_mutex);
        m_ending = true;
    }
    m_changed.notify_all();
    m_thread.join();
}

void GlPresenter::Show(const RenderTexture& picture) {
    const GLsync drawn = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    glFlush();
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [&] { return !m_next; });
    m_next = {GlResource::In<GlTexture>(picture.gpu)->Name(),
              drawn,
              {picture.Width(), picture.Height()},
              {m_window.Width(), m_window.Height()}};
    m_changed.notify_all();
}

void GlPresenter::Run() {
    m_window.UseShowingContext(true);
    GLuint framebuffer = 0;
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);

    std::unique_lock lock(m_mutex);
    while (true) {
        m_changed.wait(lock, [&] { return m_next || m_ending; });
        if (!m_next) break;
        lock.unlock();
        Present(*m_next);
        lock.lock();
        m_next.reset();
        m_changed.notify_all();
    }
    glDeleteFramebuffers(1, &framebuffer);
    m_window.UseShowingContext(false);
}

void GlPresenter::Present(const Picture& picture) {
    glClientWaitSync(picture.drawn, 0, std::numeric_limits<GLuint64>::max());
    glDeleteSync(picture.drawn);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture.texture, 0);
    if (m_window.IsShown()) {
        GlState::CopyToWindow(picture.size, picture.windowSize);
        m_window.Present();
    } else {
        // Fetching the pixels costs about as much.
        m_unseenPixels.resize(size_t(picture.size.x) * picture.size.y * sizeof(Color32));
        glReadPixels(0, 0, picture.size.x, picture.size.y, GL_RGBA, GL_UNSIGNED_BYTE, m_unseenPixels.data());
    }
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, 0, 0);
}
