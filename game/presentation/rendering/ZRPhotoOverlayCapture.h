#pragma once

#include <memory>

#include "engine/scene/Component.h"

class Texture;

// Beside a camera that does not clear its colours: draws the photo's overlay on a picture and reads the result back.
// Its object and the overlay are hidden at all other times.
class ZRPhotoOverlayCapture final : public Component {
public:
    static void Describe(Fields<ZRPhotoOverlayCapture>& f);

    void RenderOverlay(std::shared_ptr<RenderTexture> picture, float aspect);  // when the cameras next draw
    std::shared_ptr<Texture> CheckForOutput();                                 // once, and none before and after
    void Cancel();

    void OnCreated() override;
    void OnAfterRender(Camera& camera) override;

    Ref<SceneObject> m_overlayRoot;

private:
    void Show(bool shown);

    std::shared_ptr<Texture> m_capturedTexture;
};
