#include "engine/render/BloomEffect.h"

#include <array>

#include "engine/data/Fields.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"

namespace {

enum BloomPass { kPickBright, kShrink, kSpread, kCombine };  // as they stand in the shader
constexpr int kBloomLevels = 4;
constexpr int kFirstBloomShrink = 4;

}  // namespace

void BloomEffect::Describe(Fields<BloomEffect>& f) {
    f.Base<Component>();
    FIELD(threshold);
    FIELD(intensity);
    FIELD(tint);
    FIELD(vignette);
}

void BloomEffect::OnRenderImage(RenderTexture& source, RenderTexture& destination) {
    if (!m_material) m_material = Material::FromShader("engine/Bloom");
    m_material->SetFloat("_Threshold", threshold);

    std::array<std::shared_ptr<RenderTexture>, kBloomLevels> levels;
    for (int level = 0; level < kBloomLevels; ++level) {
        const int shrink = kFirstBloomShrink << level;
        levels[level] = Graphics::Temporary({source.Width() / shrink, source.Height() / shrink, PixelFormat::RgbaHalf});
        Graphics::Blit(level ? *levels[level - 1] : source, *levels[level], *m_material, level ? kShrink : kPickBright);
    }
    for (int level = kBloomLevels - 1; level > 0; --level)
        Graphics::Blit(*levels[level], *levels[level - 1], *m_material, kSpread);

    const std::shared_ptr<Material> combining = m_material->Copy();
    combining->SetTexture("_BloomTex", levels.front()->Shared());
    combining->SetColor("_BloomTint", tint * intensity);
    combining->SetFloat("_Vignette", vignette);
    Graphics::Blit(source, destination, *combining, kCombine);
}
