/*
 * Shows the overlay for one camera render on top of a given picture, then hides it and keeps the
 * pixels until CheckForOutput collects them. The camera's target doubles as the sign that a
 * request is pending.
 */
#include "game/presentation/rendering/ZRPhotoOverlayCapture.h"

#include <utility>

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"

void ZRPhotoOverlayCapture::Describe(Fields<ZRPhotoOverlayCapture>& f) {
    f.Base<Component>();
    FIELD(m_overlayRoot);
}

void ZRPhotoOverlayCapture::OnCreated() {
    const Camera* camera = Object().Get<Camera>();
    // A target that is already set means RenderOverlay is waiting for its render, and hiding now
    // would lose that photo.
    if (!camera || !camera->target) Show(false);  // one that was authored hidden is created by its first photo
}

void ZRPhotoOverlayCapture::RenderOverlay(std::shared_ptr<RenderTexture> picture, float aspect) {
    Camera* camera = Object().Get<Camera>();
    // Without a camera the picture is handed back as it is, with no overlay.
    m_capturedTexture = camera ? nullptr : picture->ReadPixels();
    if (!camera) return;
    camera->target = std::move(picture);
    camera->SetAspect(aspect);
    Show(true);
    if (!m_overlayRoot) return;
    for (TextLabel* label : m_overlayRoot->GetAllBelow<TextLabel>()) label->MarkMeshDirty();
}

void ZRPhotoOverlayCapture::OnAfterRender(Camera& camera) {
    if (!camera.target) return;
    std::shared_ptr<Texture> photo = camera.target->ReadPixels();
    const std::span<uint8_t> rgba = photo->EditBytes();
    // Alpha is the last of each four bytes; it is forced to opaque whatever the drawing left
    // there.
    for (size_t alpha = 3; alpha < rgba.size(); alpha += 4) rgba[alpha] = 255;
    // Cancel also clears m_capturedTexture, so the photo must be stored after it.
    Cancel();
    m_capturedTexture = std::move(photo);
}

std::shared_ptr<Texture> ZRPhotoOverlayCapture::CheckForOutput() { return std::exchange(m_capturedTexture, nullptr); }

void ZRPhotoOverlayCapture::Cancel() {
    m_capturedTexture.reset();
    if (Camera* camera = Object().Get<Camera>()) camera->target.reset();
    Show(false);
}

void ZRPhotoOverlayCapture::Show(bool shown) {
    Object().SetActive(shown);
    SceneUtil::SetActive(m_overlayRoot, shown);
}
