#pragma once

#include <memory>
#include <string>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

class AspectFitter;
class KnightPhotoOverlay;
class Material;
class PhotoModeAR;
class Texture;
class ZRPhotoOverlayCapture;

// Beside a camera of its own: takes a photo of the front end's 3D view, with its own gamma and bloom and the overlay on
// top. That takes a few frames: wait for GetCapturedTexture. The template "PhotoCapture" has all that it needs.
class ZRPhotoCapture final : public Component {
public:
    static void Describe(Fields<ZRPhotoCapture>& f);
    static std::string ScreenShotName();

    int GetCaptureWidth() const;
    int GetCaptureHeight() const;

    void DoCapture(AspectFitter* display);  // which is given the photo's shape
    const std::shared_ptr<Texture>& GetCapturedTexture() const { return m_capturedTexture; }
    const std::string& GetCaptureAsJPG();  // empty without a photo
    std::string SaveImage();               // its path; empty when it could not be written
    std::string GetFilename() const { return ScreenShotName(); }
    void Discard();

    KnightPhotoOverlay* GetOverlay() const { return m_knightPhotoOverlay; }
    PhotoModeAR* GetPhotoModeAR() const { return m_photoModeAR; }

    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnBeforeRender(Camera& camera) override;
    void OnAfterRender(Camera& camera) override;

    int m_width = 480;  // pixels
    int m_height = 540;
    std::shared_ptr<Material> m_mtlSetAlpha;
    float m_bloomThreshold = 0.35f;
    float m_bloomBlurMultiplier = 1;
    float m_bloomDesaturate = 0.5f;
    Color m_bloomTint = Color::White();
    float m_gammaAdjust = 0.8f;  // below 1 darkens
    Ref<ZRPhotoOverlayCapture> m_overlayCapture;
    Ref<KnightPhotoOverlay> m_knightPhotoOverlay;
    Ref<PhotoModeAR> m_photoModeAR;

private:
    enum class Phase { Idle, Render3D, RenderOverlay };

    bool TakeTheViewOfTheSource();
    void RenderBloom(RenderTexture& output);
    void ReleaseCamera();
    void Finish(std::shared_ptr<Texture> photo);

    Phase m_phase = Phase::Idle;
    Ref<Camera> m_captureCamera;
    LayerMask m_originalCullingMask;
    std::shared_ptr<Material> m_finalBlitMtl, m_blurMtl, m_thresholdMtl, m_mtlAdjustGamma;
    std::shared_ptr<RenderTexture> m_renderTexture, m_bloomRT0, m_bloomRT1;
    std::shared_ptr<Texture> m_capturedTexture;
    std::string m_jpgBytes;
};
