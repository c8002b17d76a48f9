#pragma once

#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

#include "engine/render/gl/GlResources.h"

class RenderTexture;
class Window;

// Shows finished pictures from a thread of its own, while the next one is being drawn. Only the software driver needs
// it: whoever shows a picture has to wait for its last pixel there, and a third of each frame would pass with that.
class GlPresenter {
public:
    explicit GlPresenter(Window& window);  // which has a showing context
    ~GlPresenter();

    // All that has been drawn into `picture` so far. Waits until the last one has been shown, which may then be drawn
    // into again.
    void Show(const RenderTexture& picture);

private:
    struct Picture {
        GLuint texture;
        GLsync drawn;
        glm::ivec2 size, windowSize;
    };

    void Run();
    void Present(const Picture& picture);

    Window& m_window;
    std::vector<uint8_t> m_unseenPixels;

    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::optional<Picture> m_next;  // until it has been shown
    bool m_ending = false;
    std::thread m_thread;
};
