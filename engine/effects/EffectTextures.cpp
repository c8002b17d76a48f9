#include "engine/effects/EffectTextures.h"

#include <cmath>
#include <map>

#include "engine/core/PerRun.h"
#include "engine/render/Texture.h"

namespace {

constexpr int kPicturePixels = 64;

struct PaintedPictures {
    std::map<EffectPicture, std::shared_ptr<Texture>> textures;
};

float FadeOut(float distance, float from, float to) {
    return Math::SmoothStep(1, 0, Math::InverseLerp(from, to, distance));
}

// `at` runs from -1 to 1.
float OpacityAt(EffectPicture picture, Vec2 at) {
    const float distance = glm::length(at);
    switch (picture) {
    case EffectPicture::None: break;
    case EffectPicture::Glow: return std::pow(FadeOut(distance, 0, 1), 1.5f);
    case EffectPicture::Disc: return FadeOut(distance, 0.88f, 0.97f);
    case EffectPicture::Ring: return FadeOut(std::abs(distance - 0.82f), 0.02f, 0.15f);
    case EffectPicture::Star: return FadeOut(std::sqrt(std::abs(at.x)) + std::sqrt(std::abs(at.y)), 0.6f, 1.1f);
    case EffectPicture::Beam: return FadeOut(std::abs(at.y), 0.1f, 0.98f);
    }
    return 1;
}

}  // namespace

std::shared_ptr<Texture> TextureOf(EffectPicture picture) {
    if (picture == EffectPicture::None) return nullptr;
    std::shared_ptr<Texture>& texture = PerRun<PaintedPictures>().textures[picture];
    if (texture) return texture;

    texture = Texture::Create(kPicturePixels, kPicturePixels);
    texture->sampling.mipmaps = true;
    for (int y = 0; y < kPicturePixels; ++y) {
        for (int x = 0; x < kPicturePixels; ++x) {
            const Vec2 at = (Vec2(x, y) + 0.5f) * (2.f / kPicturePixels) - 1.f;
            texture->SetPixel(x, y, Color32::From(Color::White().WithAlpha(OpacityAt(picture, at))));
        }
    }
    return texture;
}
