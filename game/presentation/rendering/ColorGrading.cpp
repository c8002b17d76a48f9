#include "game/presentation/rendering/ColorGrading.h"

#include "engine/data/Fields.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"

void ColorGrading::Describe(Fields<ColorGrading>& f) {
    f.Base<Component>();
    FIELD(saturation);
    FIELD(contrast);
    FIELD(shadows);
    FIELD(highlights);
}

void ColorGrading::OnRenderImage(RenderTexture& source, RenderTexture& destination) {
    if (!m_material) m_material = Material::FromShader("ColorGrading");
    m_material->SetFloat("_Saturation", saturation);
    m_material->SetFloat("_Contrast", contrast);
    m_material->SetColor("_Shadows", shadows);
    m_material->SetColor("_Highlights", highlights);
    Graphics::Blit(source, destination, *m_material);
}
