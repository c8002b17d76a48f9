#include "engine/canvas/Sprite.h"

#include "engine/render/Texture.h"

std::shared_ptr<Sprite> Sprite::FromTexture(std::shared_ptr<Texture> texture) {
    if (!texture) return nullptr;
    auto sprite = std::make_shared<Sprite>([texture] { return texture; }, texture->Size(), Rect{0, 0, 1, 1}, Margins());
    sprite->m_texture = texture;
    sprite->SetAssetName(texture->AssetName());
    return sprite;
}

Sprite::Sprite(Painter painter, Vec2 size, const Rect& uv, Margins border, Vec2 pivot)
    : m_painter(std::move(painter)), m_size(glm::max(size, Vec2(1))), m_uv(uv), m_border(border), m_pivot(pivot) {}

const std::shared_ptr<Texture>& Sprite::GetTexture() const {
    if (!m_texture) m_texture = m_painter();
    return m_texture;
}
