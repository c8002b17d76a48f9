#pragma once

#include <memory>

#include "engine/scene/Component.h"

class Material;

// Makes something of a camera's picture, in a small texture of its own.
class ZRRenderTextureEffect : public Component {
public:
    static void Describe(Fields<ZRRenderTextureEffect>& f);

    virtual void SetUp() {}
    virtual void Process(RenderTexture& /*source*/, RenderTexture& /*destination*/) {}
    virtual std::shared_ptr<RenderTexture> GetOutputTexture() const { return m_outputTexture; }

    void OnCreated() override { SetUp(); }

    int m_width = 256;  // pixels
    int m_height = 128;
    std::shared_ptr<Material> m_effectMtl;

protected:
    std::shared_ptr<RenderTexture> m_outputTexture;
};

// The blur behind dialogs. It needs an object of its own, which sleeps until Enable. Its material is "ScreenBlur"
// unless another is set. The camera's own picture passes unchanged.
class ZRRenderTextureEffect_Blur final : public ZRRenderTextureEffect {
public:
    static void Describe(Fields<ZRRenderTextureEffect_Blur>& f);

    void Enable(bool active);

    void SetUp() override;
    void Process(RenderTexture& source, RenderTexture& destination) override;

private:
    std::shared_ptr<RenderTexture> m_pass1Texture;
};
