#pragma once

#include <memory>

#include "engine/assets/Asset.h"
#include "engine/math/Color.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class Material;
class Texture;

enum class ZRPostFX { Bloom = 2, MaskedBlur = 4, LUT = 8 };
constexpr ZRPostFX operator|(ZRPostFX a, ZRPostFX b) { return ZRPostFX(int(a) | int(b)); }

struct ZRMultiPostFXParams {
    static void Describe(Fields<ZRMultiPostFXParams>& f);
    ZRMultiPostFXParams Clone() const { return *this; }

    bool BloomEnabled = false;
    bool MaskedBlurEnabled = false;
    bool LUTEnabled = false;

    int m_bloomBufferWidth = 512;  // pixels
    int m_bloomBufferHeight = 256;
    float m_bloomThreshold = 0.15f;
    float m_bloomBlurSpread = 1;  // texels of the buffer
    int m_bloomBlurPasses = 2;
    float m_bloomBlurMultiplier = 1;
    float m_bloomDesaturate = 0.5f;
    Color m_bloomTint{0.5f, 0.5f, 0.5f, 1};

    int m_blurBufferWidth = 512;
    int m_blurBufferHeight = 256;
    float m_maskedBlurSpread = 1;
    int m_maskedBlurPasses = 1;
    std::shared_ptr<Texture> m_maskedBlurMask;  // white is blurred; none: a round, soft, clear hole
    float m_maskedBlurScale = 1;
    float m_maskedBlurAlpha = 1;
    Vec2 m_maskedBlurCenterPos{0.5f, 0.5f};  // 0 to 1 across the screen

    std::shared_ptr<Texture> m_LUT;  // a cube of colours as a row of squares: see docs/post-processing.md
    float m_LUTStrength = 1;
};

class ZRMultiPostFXConfig final : public DataAsset {
public:
    static void Describe(Fields<ZRMultiPostFXConfig>& f);

    const ZRMultiPostFXParams& GetParams() const { return m_Params; }
    void SetParams(const ZRMultiPostFXParams& params) { m_Params = params; }

    ZRMultiPostFXParams m_Params;
};

// On the main camera: bloom, a blur seen through a mask and a colour look-up, joined in one last pass. An effect is
// active when the device permits it and the scene enables it; with none active this switches itself off.
class ZRMultiPostFX final : public Component {
public:
    static void Describe(Fields<ZRMultiPostFX>& f);
    static ZRMultiPostFX* GetInstance() { return s_instance; }
    static Vec2 BloomSampleOffset(Vec2 bufferSize);
    static Vec4 MaskPlace(Vec2 center, float scale);  // what takes a shader from the screen into a square mask

    bool IsPermitted(ZRPostFX effect) const { return m_iPermittedEffectFlags & int(effect); }
    bool IsEnabled(ZRPostFX effect) const { return m_iEffectEnableFlags & int(effect); }
    bool IsActive(ZRPostFX effect) const { return ActiveEffectFlags() & int(effect); }
    using Component::IsEnabled;
    void PermitEffect(ZRPostFX effect, bool permit);
    void EnableEffect(ZRPostFX effect, bool enable);

    bool BloomEnabled() const { return IsEnabled(ZRPostFX::Bloom); }
    bool MaskedBlurEnabled() const { return IsEnabled(ZRPostFX::MaskedBlur); }
    bool LUTEnabled() const { return IsEnabled(ZRPostFX::LUT); }
    void SetBloomEnabled(bool enable) { EnableEffect(ZRPostFX::Bloom, enable); }
    void SetMaskedBlurEnabled(bool enable) { EnableEffect(ZRPostFX::MaskedBlur, enable); }
    void SetLUTEnabled(bool enable) { EnableEffect(ZRPostFX::LUT, enable); }

    void ApplyConfig(std::shared_ptr<ZRMultiPostFXConfig> config);  // none changes nothing
    void StoreConfig();
    void SetMaskPosition(Vec2 center, float scale, float alpha);  // an alpha of 0 disables the masked blur
    void PrePostProcess();                                        // makes the buffers and materials beforehand

    void OnCreated() override;
    void OnRenderImage(RenderTexture& source, RenderTexture& destination) override;

    std::shared_ptr<ZRMultiPostFXConfig> Config;  // one that a scene sets is applied when this is created
    ZRMultiPostFXParams Params;

private:
    int ActiveEffectFlags() const { return m_iPermittedEffectFlags & m_iEffectEnableFlags; }
    void SetFlags(int& flags, ZRPostFX effect, bool on);
    void ChooseKeywords();
    void RenderBloom(RenderTexture& source);
    void RenderMaskedBlur(RenderTexture& source);

    static inline Ref<ZRMultiPostFX> s_instance;

    int m_iPermittedEffectFlags = 0xFFFF;
    int m_iEffectEnableFlags = 0;
    std::shared_ptr<Material> m_finalBlitMtl, m_blurMtl, m_thresholdMtl;
    std::shared_ptr<RenderTexture> m_BloomTempRT, m_BloomBlurRT, m_MaskedTempRT, m_MaskedBlurRT;
};
