/*
 * Switches the main camera's blur along with the dialog's backdrop, if the backdrop is set to use
 * it, and puts the blur's texture in the image.
 */
#include "game/shell/dialogs/UIDialogBoxBackground.h"

#include "engine/canvas/RawImage.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "game/presentation/rendering/ScreenBlur2.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void UIDialogBoxBackground::Describe(Fields<UIDialogBoxBackground>& f) {
    f.Base<ZRUIDialogBoxBackground>();
    FIELD(m_useBlurEffect);
}

void UIDialogBoxBackground::EnableEffect(bool enable) {
    if (m_useBlurEffect) ShowBlurOf(ZRUIScreenManager::GetMainCamera(), m_image, enable);
}

void UIDialogBoxBackground::ShowBlurOf(const Camera* camera, RawImage* image, bool enable) {
    ScreenBlur2* blur = camera ? camera->Object().GetBelow<ScreenBlur2>() : nullptr;
    if (!blur) return;
    blur->EnableProcessing(enable, enable);
    // Fetched after the switch, and when the blur is turned off as well.
    if (image) image->SetTexture(blur->GetTexture());
}
