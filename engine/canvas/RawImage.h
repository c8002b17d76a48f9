#pragma once

#include "engine/canvas/Graphic.h"

// Shows a part of any texture in its rectangle: a download, a photograph, what a camera has drawn.
class RawImage : public Graphic {
public:
    static void Describe(Fields<RawImage>& f);

    const std::shared_ptr<Texture>& GetTexture() const { return m_texture; }
    void SetTexture(std::shared_ptr<Texture> texture);
    const Rect& UvRect() const { return m_uvRect; }
    void SetUvRect(const Rect& uv);
    void SetNativeSize();  // a canvas unit for each pixel that is shown

    std::shared_ptr<Texture> MainTexture() const override { return m_texture; }

protected:
    void BuildMesh(UIMesh& mesh) override;

private:
    std::shared_ptr<Texture> m_texture;
    Rect m_uvRect{0, 0, 1, 1};
};
