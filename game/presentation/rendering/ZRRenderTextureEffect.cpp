/*
 * Blurs a small copy of the camera's picture and keeps it in the output texture, while the picture
 * itself goes on unchanged. SetUp makes both textures once and puts the object to sleep, and
 * Process ping-pongs between them. The two passes of the material belong together: pass 0 fills
 * the inner texture, pass 1 the output.
 */
#include "game/presentation/rendering/ZRRenderTextureEffect.h"

#include "engine/data/Fields.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/SceneObject.h"

void ZRRenderTextureEffect::Describe(Fields<ZRRenderTextureEffect>& f) {
    f.Base<Component>();
    FIELD(m_width);
    FIELD(m_height);
    FIELD(m_effectMtl);
}

void ZRRenderTextureEffect_Blur::Describe(Fields<ZRRenderTextureEffect_Blur>& f) { f.Base<ZRRenderTextureEffect>(); }

void ZRRenderTextureEffect_Blur::Enable(bool active) { Object().SetActive(active); }

void ZRRenderTextureEffect_Blur::SetUp() {
    constexpr PixelFormat k_textureFormat = PixelFormat::Rgb565;
    if (!m_effectMtl) m_effectMtl = Material::Find("ScreenBlur");
    m_pass1Texture = RenderTexture::Create({m_width, m_height, k_textureFormat});
    m_outputTexture = RenderTexture::Create({m_width, m_height, k_textureFormat});
    Enable(false);
}

void ZRRenderTextureEffect_Blur::Process(RenderTexture& source, RenderTexture& destination) {
    constexpr int k_numPasses = 2;
    // The second round starts from the first one's output, so the blur widens without a third
    // texture. Lacking a material, the output stays as it was.
    for (int pass = 0; m_effectMtl && m_outputTexture && pass < k_numPasses; ++pass) {
        Graphics::Blit(pass == 0 ? source : *m_outputTexture, *m_pass1Texture, *m_effectMtl, 0);
        Graphics::Blit(*m_pass1Texture, *m_outputTexture, *m_effectMtl, 1);
    }
    Graphics::Blit(source, destination);
}
