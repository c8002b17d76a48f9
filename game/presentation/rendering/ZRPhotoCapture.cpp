/*
 * Takes a photo in stages spread over frames, with m_phase saying which callback may act.
 * DoCapture aims and enables the capture camera; OnAfterRender then applies gamma and bloom to
 * what it drew and hands the result to the overlay capture, which OnFrame polls until the finished
 * picture arrives. Without an overlay capture the photo is finished straight after the 3D render.
 * The finished texture is kept until the next photo or Discard, and is encoded as JPEG only on
 * request.
 */
#include "game/presentation/rendering/ZRPhotoCapture.h"

#include <cstdio>

#include "engine/app/Engine.h"
#include "engine/canvas/LayoutElements.h"
#include "engine/core/Files.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Glow.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Screen.h"
#include "engine/scene/SceneObject.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/presentation/rendering/ZRMultiPostFX.h"
#include "game/presentation/rendering/ZRPhotoOverlayCapture.h"
#include "game/screens/knight/photo/KnightPhotoOverlay.h"
#include "game/screens/knight/photo/PhotoModeAR.h"
#include "game/services/analytics/Analytics.h"
#include "game/shell/FrontEnd.h"

namespace {

constexpr int kPhotoQuality = 90;
constexpr int kPhotoBloomPasses = 4;
constexpr float kPhotoBloomSpread = 2.5f;  // texels
constexpr int kSamplesOnLowTiers = 4;

}  // namespace

void ZRPhotoCapture::Describe(Fields<ZRPhotoCapture>& f) {
    f.Base<Component>();
    FIELD(m_width);
    FIELD(m_height);
    FIELD(m_mtlSetAlpha);
    FIELD(m_bloomThreshold);
    FIELD(m_bloomBlurMultiplier);
    FIELD(m_bloomDesaturate);
    FIELD(m_bloomTint);
    FIELD(m_gammaAdjust);
    FIELD(m_overlayCapture);
    FIELD(m_knightPhotoOverlay);
    FIELD(m_photoModeAR);
}

// The name is fixed, so each saved photo takes the place of the one before.
std::string ZRPhotoCapture::ScreenShotName() { return Engine::Instance().DataFolder() + "/PhotoCapture.jpg"; }

// An augmented photo has the size and shape of the screen; others use the authored size.
int ZRPhotoCapture::GetCaptureWidth() const { return PhotoModeAR::GetArEnabled() ? Screen::Width() : m_width; }

int ZRPhotoCapture::GetCaptureHeight() const { return PhotoModeAR::GetArEnabled() ? Screen::Height() : m_height; }

// The camera stays disabled between photos, so it draws only on request. Its authored layers are
// remembered because an augmented photo overwrites them.
void ZRPhotoCapture::OnCreated() {
    m_finalBlitMtl = Material::FromShader("Corvanite/PostFX/FinalPhotoBlit");
    m_blurMtl = Material::FromShader("Corvanite/PostFX/Blur");
    m_thresholdMtl = Material::FromShader("Corvanite/PostFX/BloomThreshold");
    m_mtlAdjustGamma = Material::FromShader("Corvanite/PostFX/AdjustGamma");
    m_captureCamera = Object().Get<Camera>();
    if (!m_captureCamera) return;
    m_captureCamera->SetEnabled(false);
    m_originalCullingMask = m_captureCamera->layers;
}

void ZRPhotoCapture::DoCapture(AspectFitter* display) {
    Analytics::GetCastedInstance().RecordEvent_PhotoModePhotoTaken();
    if (!TakeTheViewOfTheSource()) return Log::Error(Object().Path() + ": there is no camera to take a photo with");
    // An overlay still pending from an earlier photo would otherwise be collected as this one.
    if (m_overlayCapture) m_overlayCapture->Cancel();

    // The texture is released after each render, so the size is worked out anew for each photo;
    // one that still exists belongs to a request that has not been drawn yet, and is reused.
    if (!m_renderTexture) {
        const bool lowTier = PerformanceManager::GetPerformanceLevel() <= EPerformanceLevel::Medium;
        m_renderTexture = RenderTexture::Create({.width = GetCaptureWidth(),
                                                 .height = GetCaptureHeight(),
                                                 .depth = true,
                                                 .samples = lowTier ? kSamplesOnLowTiers : 1});
    }
    // Camera and display share this ratio so that the picture is not stretched: 480 by 540 gives
    // about 0.89.
    const float aspect = m_renderTexture->Size().x / m_renderTexture->Size().y;
    m_captureCamera->target = m_renderTexture;
    m_captureCamera->SetAspect(aspect);
    if (display) display->SetRatio(aspect);
    m_captureCamera->SetEnabled(true);
    m_phase = Phase::Render3D;
}

// Chooses the camera to imitate and copies its position and rotation, but not its field of view.
// Normally that is the front end's 3D camera, or the main camera if there is none; an augmented
// photo accepts only the AR camera. Returns false, with nothing changed, when either camera is
// missing.
bool ZRPhotoCapture::TakeTheViewOfTheSource() {
    const bool augmented = PhotoModeAR::GetArEnabled();
    const FrontEnd* frontEnd = FrontEnd::GetInstance();
    const Camera* source = frontEnd && frontEnd->m_FE3DCamera ? frontEnd->m_FE3DCamera.Get() : Camera::Main();
    if (augmented) source = m_photoModeAR ? m_photoModeAR->m_arCamera : nullptr;
    if (!source || !m_captureCamera) return false;

    m_captureCamera->layers = augmented ? source->layers : m_originalCullingMask;
    // A sky is drawn by clearing, and belongs in the photo.
    const Camera::Clear solid = source->clear == Camera::Clear::Sky ? Camera::Clear::Sky : Camera::Clear::Color;
    m_captureCamera->clear = augmented ? Camera::Clear::Depth : solid;
    if (!augmented) m_captureCamera->ResetProjection();
    Object().SetPlace(source->Object().Position(), source->Object().Rotation());
    return true;
}

// Photo quality is on only for this camera's own render; OnAfterRender turns it off again.
void ZRPhotoCapture::OnBeforeRender(Camera&) {
    if (m_phase == Phase::Render3D) PerformanceManager::SetQualityForPhotoMode(true);
}

void ZRPhotoCapture::OnAfterRender(Camera& camera) {
    if (m_phase != Phase::Render3D) return;
    PerformanceManager::SetQualityForPhotoMode(false);
    if (m_mtlSetAlpha) Graphics::Blit(*Texture::White(), *m_renderTexture, *m_mtlSetAlpha, 0);

    // The gamma pass needs a second texture, as it cannot read and write the same one. It has
    // depth because the overlay's camera then draws into it.
    const std::shared_ptr<RenderTexture> output =
        RenderTexture::Create({.width = m_renderTexture->Width(), .height = m_renderTexture->Height(), .depth = true});
    // The shader gets the reciprocal, so the default 0.8 becomes 1.25; m_gammaAdjust must not be
    // 0. As an exponent, 1.25 takes a middle value of 0.5 down to about 0.42.
    m_mtlAdjustGamma->SetFloat("_OneOverGamma", 1 / m_gammaAdjust);
    Graphics::Blit(*m_renderTexture, *output, *m_mtlAdjustGamma);
    if (!PhotoModeAR::GetArEnabled()) RenderBloom(*output);

    m_jpgBytes.clear();
    // Set before the branches, because Finish puts the phase back to Idle; set afterwards, it
    // would leave OnFrame polling for an overlay that was never requested.
    m_phase = Phase::RenderOverlay;
    if (m_overlayCapture) {
        m_overlayCapture->RenderOverlay(output, camera.Aspect());
    } else {
        Finish(output->ReadPixels());
    }
    // Comes last, since the gamma and bloom passes read m_renderTexture, which this lets go.
    // Disabling the camera also limits it to one render per photo.
    ReleaseCamera();
}

// The glow is taken from the render before gamma and drawn onto the corrected output. Its buffers
// have half the output's size, 240 by 270 for 480 by 540, and are kept for later photos until
// Discard.
void ZRPhotoCapture::RenderBloom(RenderTexture& output) {
    if (!m_bloomRT0) {
        m_bloomRT0 = RenderTexture::Create({output.Width() / 2, output.Height() / 2});
        m_bloomRT1 = RenderTexture::Create(m_bloomRT0->Options());
    }
    const Glow glow{.threshold = m_bloomThreshold,
                    .sampleOffset = ZRMultiPostFX::BloomSampleOffset(m_bloomRT0->Size()),
                    .passes = kPhotoBloomPasses,
                    .spread = kPhotoBloomSpread,
                    .strength = m_bloomBlurMultiplier,
                    .desaturate = m_bloomDesaturate,
                    .tint = m_bloomTint};
    glow.Render(*m_renderTexture, *m_bloomRT0, *m_bloomRT1, *m_thresholdMtl, *m_blurMtl);
    Graphics::Blit(*m_bloomRT0, output, *m_finalBlitMtl);
}

void ZRPhotoCapture::ReleaseCamera() {
    m_renderTexture.reset();
    if (!m_captureCamera) return;
    m_captureCamera->SetEnabled(false);
    m_captureCamera->target.reset();
}

void ZRPhotoCapture::OnFrame(float) {
    if (m_phase != Phase::RenderOverlay || !m_overlayCapture) return;
    // CheckForOutput gives its picture away once, so it has to be stored at once.
    if (std::shared_ptr<Texture> photo = m_overlayCapture->CheckForOutput()) Finish(std::move(photo));
}

// The only place where the photo changes; until then GetCapturedTexture still returns the earlier
// one. Null removes the photo. The JPEG cache is emptied with it so that the bytes always belong
// to the current texture.
void ZRPhotoCapture::Finish(std::shared_ptr<Texture> photo) {
    m_capturedTexture = std::move(photo);
    m_jpgBytes.clear();
    m_phase = Phase::Idle;
}

// Encodes at the first call and reuses the bytes afterwards. The reference is to the member, so
// its contents change with the next photo or Discard.
const std::string& ZRPhotoCapture::GetCaptureAsJPG() {
    if (m_jpgBytes.empty() && m_capturedTexture) m_jpgBytes = m_capturedTexture->EncodeJpeg(kPhotoQuality);
    return m_jpgBytes;
}

std::string ZRPhotoCapture::SaveImage() {
    const std::string& bytes = GetCaptureAsJPG();
    // Leaves before the removal below, so a file saved earlier survives a call made without a
    // photo.
    if (bytes.empty()) return {};
    const std::string path = ScreenShotName();
    std::remove(path.c_str());  // so that an earlier photo is never taken for this one
    return Files::Replace(path, bytes) ? path : std::string();
}

// Can interrupt any phase: the cameras lose their targets, and the return to Idle makes the render
// and frame callbacks ignore what was under way.
void ZRPhotoCapture::Discard() {
    ReleaseCamera();
    if (m_overlayCapture) m_overlayCapture->Cancel();
    m_bloomRT0.reset();
    m_bloomRT1.reset();
    Finish(nullptr);
}
