/*
 * Covers the screen with a blurred still whose opacity is the fade amount. FadeIn takes the still
 * and sets a direction and a rate; OnFrame then moves the amount, switches the source cameras and
 * updates the quad until the end is reached and the rate returns to 0. The amount decides both
 * whether the quad is drawn and whether the cameras run.
 */
#include "game/presentation/rendering/ScreenBlur.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/RealTime.h"

namespace {

constexpr float kStillFadeRate = 2;  // share of the full blur, per second
constexpr int kStillBlurPasses = 3;

}  // namespace

void ScreenBlur::Describe(Fields<ScreenBlur>& f) {
    f.Base<Component>();
    FIELD(SourceCameras);
    FIELD(BlurCamera);
    FIELD(Width);
    FIELD(Height);
    FIELD(BlurMtl);
    FIELD(OutputMtl);
    OPERATION(FadeIn);
    OPERATION(FadeOut);
    OPERATION(Reset);
}

void ScreenBlur::OnCreated() {
    m_CaptureRT = RenderTexture::Create({.width = Width, .height = Height, .depth = true});
    m_TempRT = RenderTexture::Create({Width, Height});
    if (OutputMtl) OutputMtl->SetMainTexture(m_CaptureRT);
    if (BlurCamera) BlurCamera->SetEnabled(false);
    ShowFade();
}

// The still is taken before the fade starts, while the sources have not yet been switched off by
// it.
void ScreenBlur::FadeIn() {
    Render();
    m_eFadeDir = Direction::In;
    m_fFadeRate = kStillFadeRate;
}

void ScreenBlur::FadeOut() {
    m_eFadeDir = Direction::Out;
    m_fFadeRate = kStillFadeRate;
}

void ScreenBlur::Reset() {
    // Has to come before the amount is cleared, because IsVisible reads it.
    if (IsVisible()) SwitchSourceCameras(true);
    m_fFadeAmount = m_fFadeRate = 0;
    ShowFade();
}

void ScreenBlur::Render() {
    if (!m_CaptureRT || !BlurCamera) return;
    for (const Camera* source : SourceCameras) {
        if (!source) continue;
        BlurCamera->CopyFrom(*source);
        // Set after the copy, so that the picture keeps the source's proportions although the
        // still may have others, such as 256 by 256.
        BlurCamera->SetAspect(source->Aspect());
        BlurCamera->target = m_CaptureRT;
        BlurCamera->Render();
    }
    for (int pass = 0; BlurMtl && pass < kStillBlurPasses; ++pass) {
        Graphics::Blit(*m_CaptureRT, *m_TempRT, *BlurMtl, 0);
        // Each round ends back in m_CaptureRT, the texture that the output material was given.
        Graphics::Blit(*m_TempRT, *m_CaptureRT, *BlurMtl, 1);
    }
}

void ScreenBlur::OnFrame(float) {
    const Vec3 scale = Object().LocalScale();
    Object().SetLocalScale({Screen::Aspect() * scale.y, scale.y, scale.z});
    if (m_fFadeRate <= 0) return;

    const float end = m_eFadeDir == Direction::In ? 1 : 0;
    // Runs on RealTime and not on the frame's dt; at a rate of 2 a full fade takes half a second.
    m_fFadeAmount = Math::MoveTowards(m_fFadeAmount, end, RealTime::deltaTime() * m_fFadeRate);
    if (m_fFadeAmount == end) m_fFadeRate = 0;
    // The sources rest only at full cover; the first step of a fade out wakes them, as the quad
    // then lets them show through.
    SwitchSourceCameras(m_fFadeAmount < 1);
    ShowFade();
}

void ScreenBlur::SwitchSourceCameras(bool on) {
    for (Camera* source : SourceCameras)
        if (source) source->SetEnabled(on);
}

void ScreenBlur::ShowFade() {
    Renderer* quad = Object().Get<Renderer>();
    if (!quad) return;
    quad->SetEnabled(IsVisible());
    if (!IsVisible()) return;
    Material& material = quad->OwnMaterial();
    material.SetMainColor(material.MainColor().WithAlpha(m_fFadeAmount));
}
