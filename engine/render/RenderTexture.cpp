#include "engine/render/RenderTexture.h"

#include "engine/render/Graphics.h"

RenderTexture::RenderTexture(const RenderTextureOptions& options)
    : Texture(options.width, options.height, options.format), m_options(options) {}

std::shared_ptr<RenderTexture> RenderTexture::Create(const RenderTextureOptions& options) {
    return std::shared_ptr<RenderTexture>(new RenderTexture(options));
}

std::shared_ptr<Texture> RenderTexture::ReadPixels() { return Graphics::Instance().ReadPixels(*this); }
