/*
 * Filters the camera's finished picture: each active effect prepares its own texture from the
 * source, and one final blit combines them on the way to the destination. Two sets of flags,
 * permitted and enabled, decide which effects run, and each change to either also switches the
 * component on or off. Settings live in Params, a private copy of the shared Config, so edits
 * reach the asset only through StoreConfig. Buffers and materials are made on demand by
 * PrePostProcess, which has to run before the render steps that dereference them.
 */
#include "game/presentation/rendering/ZRMultiPostFX.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Glow.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Screen.h"
#include "engine/scene/SceneObject.h"

namespace {

// Only the first buffer's size is compared, because the two are always created together. A changed
// width or height in Params therefore replaces both at the next frame, while an unchanged one
// costs no allocation.
void PrepareBuffers(std::shared_ptr<RenderTexture>& buffer, std::shared_ptr<RenderTexture>& scratch, int width,
                    int height) {
    const RenderTextureOptions size{width, height};
    if (buffer && buffer->Options() == size) return;
    buffer = RenderTexture::Create(size);
    scratch = RenderTexture::Create(size);
}

}  // namespace

void ZRMultiPostFXParams::Describe(Fields<ZRMultiPostFXParams>& f) {
    FIELD(BloomEnabled);
    FIELD(MaskedBlurEnabled);
    FIELD(LUTEnabled);
    FIELD(m_bloomBufferWidth);
    FIELD(m_bloomBufferHeight);
    FIELD(m_bloomThreshold);
    FIELD(m_bloomBlurSpread);
    FIELD(m_bloomBlurPasses);
    FIELD(m_bloomBlurMultiplier);
    FIELD(m_bloomDesaturate);
    FIELD(m_bloomTint);
    FIELD(m_blurBufferWidth);
    FIELD(m_blurBufferHeight);
    FIELD(m_maskedBlurSpread);
    FIELD(m_maskedBlurPasses);
    FIELD(m_maskedBlurMask);
    FIELD(m_maskedBlurScale);
    FIELD(m_maskedBlurAlpha);
    FIELD(m_maskedBlurCenterPos);
    FIELD(m_LUT);
    FIELD(m_LUTStrength);
}

void ZRMultiPostFXConfig::Describe(Fields<ZRMultiPostFXConfig>& f) {
    f.Base<DataAsset>();
    FIELD(m_Params);
}

void ZRMultiPostFX::Describe(Fields<ZRMultiPostFX>& f) {
    f.Base<Component>();
    FIELD(Config);
    FIELD(Params);
    OPERATION(SetBloomEnabled);
    OPERATION(SetMaskedBlurEnabled);
    OPERATION(SetLUTEnabled);
}

// The result is in texture coordinates: a quarter of the ratio of screen to buffer, counted in
// buffer texels. With a screen 2048 wide and a buffer 512 wide the ratio is 4, so the offset is
// one texel, 1/512.
Vec2 ZRMultiPostFX::BloomSampleOffset(Vec2 bufferSize) { return Screen::Size() / (bufferSize * bufferSize) * 0.25f; }

// The first two components are a factor and the last two an offset, chosen so that the centre
// lands on 0.5, the middle of the mask. For a centre of (0.5, 0.5), a scale of 0.5 and an aspect
// of 2 the result is (2, 1, -0.5, 0): the mask spans x from 0.25 to 0.75 and the full height,
// which is a square on that screen.
Vec4 ZRMultiPostFX::MaskPlace(Vec2 center, float scale) {
    // A scale of zero or less is raised to this, which keeps the division finite.
    constexpr float kSmallestScale = 1e-4f;
    const float across = 1 / std::max(scale, kSmallestScale);
    const Vec2 stretch(across, across / Screen::Aspect());
    return {stretch, 0.5f - center * stretch};
}

void ZRMultiPostFX::OnCreated() {
    s_instance = this;
    if (Camera* camera = Object().Get<Camera>(); camera && camera->clear == Camera::Clear::Depth) {
        camera->clear = Camera::Clear::Color;
        camera->background = Color::Black();
    }
    // Without a Config this returns early, so no effect is enabled and the first rendered image
    // switches the component off.
    ApplyConfig(Config);
}

void ZRMultiPostFX::PermitEffect(ZRPostFX effect, bool permit) { SetFlags(m_iPermittedEffectFlags, effect, permit); }

void ZRMultiPostFX::EnableEffect(ZRPostFX effect, bool enable) { SetFlags(m_iEffectEnableFlags, effect, enable); }

// Changes one bit of either set, then lets the component follow the intersection of both. With
// Bloom and LUT enabled the flags are 10; clearing Bloom leaves 8. This is also what wakes the
// component after it has switched itself off.
void ZRMultiPostFX::SetFlags(int& flags, ZRPostFX effect, bool on) {
    flags = on ? flags | int(effect) : flags & ~int(effect);
    SetEnabled(ActiveEffectFlags() != 0);
}

// The argument is a copy of the pointer, so OnCreated can pass Config itself. Params must be
// replaced before its three booleans are read; from then on the flags decide what runs.
void ZRMultiPostFX::ApplyConfig(std::shared_ptr<ZRMultiPostFXConfig> config) {
    if (!config) return;
    Config = std::move(config);
    Params = Config->GetParams().Clone();
    SetBloomEnabled(Params.BloomEnabled);
    SetMaskedBlurEnabled(Params.MaskedBlurEnabled);
    SetLUTEnabled(Params.LUTEnabled);
}

void ZRMultiPostFX::StoreConfig() {
    if (Config) Config->SetParams(Params.Clone());
}

void ZRMultiPostFX::SetMaskPosition(Vec2 center, float scale, float alpha) {
    Params.m_maskedBlurCenterPos = center;
    Params.m_maskedBlurScale = scale;
    Params.m_maskedBlurAlpha = alpha;
    // The flags are touched only when alpha crosses zero, so a mask can be moved in every frame
    // without switching anything.
    if ((alpha > 0) != MaskedBlurEnabled()) SetMaskedBlurEnabled(alpha > 0);
}

// Goes by enabled effects, not active ones, so that an effect permitted later finds its resources
// ready. Active effects are a subset of the enabled ones and are covered too.
void ZRMultiPostFX::PrePostProcess() {
    if (BloomEnabled())
        PrepareBuffers(m_BloomBlurRT, m_BloomTempRT, Params.m_bloomBufferWidth, Params.m_bloomBufferHeight);
    if (MaskedBlurEnabled())
        PrepareBuffers(m_MaskedBlurRT, m_MaskedTempRT, Params.m_blurBufferWidth, Params.m_blurBufferHeight);

    // The combined value tests true when either effect is enabled, since both share the blur
    // material.
    if (!m_blurMtl && IsEnabled(ZRPostFX::Bloom | ZRPostFX::MaskedBlur))
        m_blurMtl = Material::FromShader("Corvanite/PostFX/Blur");
    if (!m_thresholdMtl && BloomEnabled()) m_thresholdMtl = Material::FromShader("Corvanite/PostFX/BloomThreshold");
    // Needed whatever the effects are, as OnRenderImage ends with it even when none is active.
    if (!m_finalBlitMtl) m_finalBlitMtl = Material::FromShader("Corvanite/PostFX/FinalBlit");
}

void ZRMultiPostFX::OnRenderImage(RenderTexture& source, RenderTexture& destination) {
    PrePostProcess();
    // The current image must still reach the destination, so the method carries on to the final
    // blit; the switch-off counts for later frames.
    if (ActiveEffectFlags() == 0) SetEnabled(false);
    ChooseKeywords();
    if (IsActive(ZRPostFX::Bloom)) RenderBloom(source);
    if (IsActive(ZRPostFX::MaskedBlur)) RenderMaskedBlur(source);
    if (IsActive(ZRPostFX::LUT)) {
        m_finalBlitMtl->SetTexture("_LUTTex", Params.m_LUT);
        m_finalBlitMtl->SetFloat("_LUTStrength", Params.m_LUTStrength);
    }
    Graphics::Blit(source, destination, *m_finalBlitMtl);
}

// In every frame, since a table or a mask may come and go while the same effects stay active.
void ZRMultiPostFX::ChooseKeywords() {
    const auto choose = [&](bool apply, ShaderName with, ShaderName without) {
        m_finalBlitMtl->ChooseKeyword(apply ? with : without, apply ? without : with);
    };
    choose(IsActive(ZRPostFX::Bloom), "APPLY_BLOOM", "NO_BLOOM");
    choose(IsActive(ZRPostFX::MaskedBlur), "APPLY_MASKEDBLUR", "NO_MASKEDBLUR");
    choose(IsActive(ZRPostFX::LUT) && Params.m_LUT && Params.m_LUTStrength > 0, "APPLY_LUT", "NO_LUT");
    // Without a mask texture the shader is told to use a round one.
    m_finalBlitMtl->SetKeyword("ROUND_MASK", !Params.m_maskedBlurMask);
}

void ZRMultiPostFX::RenderBloom(RenderTexture& source) {
    const Glow glow{.threshold = Params.m_bloomThreshold,
                    .sampleOffset = BloomSampleOffset(m_BloomBlurRT->Size()),
                    .passes = Params.m_bloomBlurPasses,
                    .spread = Params.m_bloomBlurSpread,
                    .strength = Params.m_bloomBlurMultiplier,
                    .desaturate = Params.m_bloomDesaturate,
                    .tint = Params.m_bloomTint};
    glow.Render(source, *m_BloomBlurRT, *m_BloomTempRT, *m_thresholdMtl, *m_blurMtl);
    m_finalBlitMtl->SetTexture("_BloomTex", m_BloomBlurRT);
}

// Blurs the whole picture; the mask comes in only at the final blit, through the values set here.
void ZRMultiPostFX::RenderMaskedBlur(RenderTexture& source) {
    Glow::Blur(source, *m_MaskedBlurRT, *m_MaskedTempRT, *m_blurMtl, Params.m_maskedBlurPasses,
               Params.m_maskedBlurSpread);
    m_finalBlitMtl->SetTexture("_BlurTex", m_MaskedBlurRT);
    m_finalBlitMtl->SetTexture("_BlurMaskTex", Params.m_maskedBlurMask);
    m_finalBlitMtl->SetVector("_BlurMaskPos", MaskPlace(Params.m_maskedBlurCenterPos, Params.m_maskedBlurScale));
    m_finalBlitMtl->SetFloat("_BlurMaskAlpha", Params.m_maskedBlurAlpha);
}
