#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"

class Material;

// On a quad that fills the screen: fades in a blurred still of some cameras, and rests them while it covers them.
class ScreenBlur final : public Component {
public:
    static void Describe(Fields<ScreenBlur>& f);

    void FadeIn();  // takes the still
    void FadeOut();
    bool IsVisible() const { return m_fFadeAmount > 0; }
    void Reset();

    void OnCreated() override;
    void OnFrame(float dt) override;

    std::vector<Ref<Camera>> SourceCameras;
    Ref<Camera> BlurCamera;  // takes each one's place in turn
    int Width = 256;         // pixels of the still
    int Height = 256;
    std::shared_ptr<Material> BlurMtl;    // of two passes
    std::shared_ptr<Material> OutputMtl;  // the quad's; it is given the still

private:
    enum class Direction { In, Out };

    void Render();
    void SwitchSourceCameras(bool on);
    void ShowFade();

    std::shared_ptr<RenderTexture> m_CaptureRT, m_TempRT;
    float m_fFadeAmount = 0;
    float m_fFadeRate = 0;  // share of the full blur, per second; 0 while it is not fading
    Direction m_eFadeDir = Direction::Out;
};
