#pragma once

#include <functional>
#include <memory>

#include "engine/assets/Asset.h"
#include "engine/canvas/Margins.h"
#include "engine/math/Geometry.h"

class Texture;

// A picture for images, texts and sprite renderers: a part of a texture, with a size of its own and the borders that
// slicing leaves unstretched. "ui/Basic#Panel" is one of a sheet (docs/sprites.md), painted when first drawn.
class Sprite final : public Asset {
public:
    using AssetKind = Sprite;
    using Painter = std::function<std::shared_ptr<Texture>()>;

    static std::shared_ptr<Sprite> FromTexture(std::shared_ptr<Texture> texture);  // all of it, a unit for each pixel
    Sprite(Painter painter, Vec2 size, const Rect& uv, Margins border, Vec2 pivot = Vec2(0.5f));

    Vec2 Size() const { return m_size; }  // canvas units, as the border is
    const Margins& Border() const { return m_border; }
    Vec2 Pivot() const { return m_pivot; }  // a fraction of its size, from the lower left
    const Rect& Uv() const { return m_uv; }
    const std::shared_ptr<Texture>& GetTexture() const;
    bool IsPainted() const { return m_texture != nullptr; }

private:
    Painter m_painter;
    mutable std::shared_ptr<Texture> m_texture;
    Vec2 m_size;
    Rect m_uv;
    Margins m_border;
    Vec2 m_pivot;
};
