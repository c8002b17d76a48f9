#include "engine/render/BloomEffect.h"

#include "engine/data/Fields.h"
#include "engine/render/Glow.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"

namespace {

constexpr int kGlowRows = 120;  // whatever the picture's size, so that the glow is as wide on every screen
constexpr float kGlowSpread = 1.9f;
constexpr float kGlowStrength = 2;

}  // namespace

void BloomEffect::Describe(Fields<BloomEffect>& f) {
    f.Base<Component>();
    FIELD(threshold);
    FIELD(intensity);
    FIELD(tint);
    FIELD(vignette);
}

void BloomEffect::OnRenderImage(RenderTexture& source, RenderTexture& destination) {
    if (!m_combine) {
        m_bright = Material::FromShader("engine/Bright");
        m_blur = Material::FromShader("engine/Blur");
        m_combine = Material::FromShader("engine/Bloom");
    }
    const RenderTextureOptions size{kGlowRows * source.Width() / source.Height(), kGlowRows};
    const std::shared_ptr<RenderTexture> buffer = Graphics::Temporary(size), scratch = Graphics::Temporary(size);
    const Glow glow{.threshold = threshold,
                    .sampleOffset = 0.25f / buffer->Size(),
                    .spread = kGlowSpread,
                    .strength = intensity * kGlowStrength,
                    .tint = tint};
    glow.Render(source, *buffer, *scratch, *m_bright, *m_blur);

    m_combine->SetTexture("_BloomTex", buffer->Shared());
    m_combine->SetFloat("_Vignette", vignette);
    Graphics::Blit(source, destination, *m_combine);
}
