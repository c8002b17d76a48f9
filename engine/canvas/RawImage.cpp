#include "engine/canvas/RawImage.h"

#include <utility>

#include "engine/data/Fields.h"
#include "engine/render/Texture.h"

void RawImage::Describe(Fields<RawImage>& f) {
    f.Base<Graphic>();
    f.Field("texture", &RawImage::m_texture);
    f.Field("uvRect", &RawImage::m_uvRect);
}

void RawImage::SetTexture(std::shared_ptr<Texture> texture) {
    m_texture = std::move(texture);
    MarkMaterialDirty();
}

void RawImage::SetUvRect(const Rect& uv) {
    if (std::exchange(m_uvRect, uv) != uv) MarkMeshDirty();
}

void RawImage::SetNativeSize() {
    if (m_texture) GetRect().SetSize(m_texture->Size() * glm::abs(m_uvRect.Size()));
}

void RawImage::BuildMesh(UIMesh& mesh) { mesh.AddRect(GetRect().LocalRect(), m_uvRect, Color32::From(GetColor())); }
