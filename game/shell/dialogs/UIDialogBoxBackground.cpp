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
    const Camera* camera = m_useBlurEffect ? ZRUIScreenManager::GetMainCamera() : nullptr;
    ScreenBlur2* blur = camera ? camera->Object().GetBelow<ScreenBlur2>() : nullptr;
    if (!blur) return;
    blur->EnableProcessing(enable, enable);
    if (m_image) m_image->SetTexture(blur->GetTexture());
}
