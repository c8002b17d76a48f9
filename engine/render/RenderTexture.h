#pragma once

#include "engine/render/Texture.h"

struct RenderTextureOptions {
    int width = 256;
    int height = 256;
    PixelFormat format = PixelFormat::Rgba;
    bool depth = false;  // a camera needs it to hide what is behind
    int samples = 1;     // for smooth edges
    bool operator==(const RenderTextureOptions&) const = default;
};

// A texture that cameras and Graphics::Blit draw into. It begins clear and keeps what was drawn.
class RenderTexture final : public Texture {
public:
    static std::shared_ptr<RenderTexture> Create(const RenderTextureOptions& options);

    const RenderTextureOptions& Options() const { return m_options; }
    std::shared_ptr<RenderTexture> Shared() { return std::static_pointer_cast<RenderTexture>(shared_from_this()); }

    // With all that has been drawn into it so far. Without a display it is black, and of the right size.
    std::shared_ptr<Texture> ReadPixels();

private:
    explicit RenderTexture(const RenderTextureOptions& options);

    RenderTextureOptions m_options;
};
