#include "engine/render/Glow.h"

#include <algorithm>

#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"

namespace {

enum BlurPass { kPlainBlur, kColoringBlur };  // as they stand in the shader
constexpr float kBlurWeight = 6;              // of all its looks together
constexpr int kMostBlurPasses = 32;

void BlurBothWays(Texture& source, RenderTexture& buffer, RenderTexture& scratch, Material& blur, int passes,
                  float spread, BlurPass last) {
    passes = std::min(passes, kMostBlurPasses);
    const Vec2 step = spread / buffer.Size();
    for (int pass = 1; pass <= passes; ++pass) {
        blur.SetVector("_SampleOfs", {step.x, 0, 0, 0});
        Graphics::Blit(pass == 1 ? source : buffer, scratch, blur, kPlainBlur);
        blur.SetVector("_SampleOfs", {0, step.y, 0, 0});
        Graphics::Blit(scratch, buffer, blur, pass == passes ? last : kPlainBlur);
    }
}

}  // namespace

void Glow::Render(Texture& source, RenderTexture& buffer, RenderTexture& scratch, Material& bright,
                  Material& blur) const {
    bright.SetVector("_SampleOfs", Vec4(sampleOffset, 0, 0));
    bright.SetFloat("_Threshold", threshold);
    Graphics::Blit(source, buffer, bright);

    blur.SetFloat("_Multiplier", strength / kBlurWeight);
    blur.SetFloat("_Desaturate", desaturate);
    blur.SetColor("_Tint", tint);
    BlurBothWays(buffer, buffer, scratch, blur, passes, spread, kColoringBlur);
}

void Glow::Blur(Texture& source, RenderTexture& buffer, RenderTexture& scratch, Material& blur, int passes,
                float spread) {
    if (passes <= 0 && &source != &buffer) return Graphics::Blit(source, buffer);
    BlurBothWays(source, buffer, scratch, blur, passes, spread, kPlainBlur);
}
