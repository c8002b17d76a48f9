/*
 * Switches the blur on the main camera's object on or off, shows its texture in the dialog's
 * backdrop, and places the clear hole.
 */
#include "game/presentation/rendering/FullScreenVignette.h"

#include "engine/canvas/RawImage.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "game/presentation/rendering/ScreenBlur2.h"
#include "game/presentation/rendering/ZRMultiPostFX.h"
#include "game/shell/Global.h"

void FullScreenVignette::Describe(Fields<FullScreenVignette>& f) {
    f.Base<ZRUIDialogBoxBackground>();
    OPERATION(SetHolePos);
}

void FullScreenVignette::OnLoaded() {
    ZRUIDialogBoxBackground::OnLoaded();
    s_Instance = this;
}

void FullScreenVignette::SetHolePos(float x, float y) {
    if (!m_image || !m_image->GetMaterial()) return;
    // Changing a copy keeps the new hole position out of anything else that draws with the same
    // material.
    const std::shared_ptr<Material> own = m_image->GetMaterial()->Copy();
    own->SetVector("_MaskPos", ZRMultiPostFX::MaskPlace({x, y}, m_HoleScale));
    m_image->SetMaterial(own);
}

// Without a main camera or a blur below it nothing happens. Switching off leaves the image's last
// texture in place.
void FullScreenVignette::EnableEffect(bool enable) {
    const Camera* camera = Global::GetMainCamera();
    ScreenBlur2* blur = camera ? camera->Object().GetBelow<ScreenBlur2>() : nullptr;
    if (!blur) return;
    blur->EnableProcessing(enable, enable);
    if (enable && m_image) m_image->SetTexture(blur->GetTexture());
}
