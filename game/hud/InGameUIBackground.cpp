#include "game/hud/InGameUIBackground.h"

#include "engine/canvas/RawImage.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "game/shell/Global.h"
#include "game/shell/dialogs/UIDialogBoxBackground.h"

void InGameUIBackground::Describe(Fields<InGameUIBackground>& f) { f.Base<ZRUIDialogBoxBackground>(); }

void InGameUIBackground::ShowImmediately() {
    m_delayDisablingMainCamera = 2;
    m_fFadeAmount = 1;
    FadeIn();
}

void InGameUIBackground::ForceEnable() {
    Object().SetActive(true);
    EnableEffect(false);
    m_image->SetTexture(nullptr);
    m_image->SetColor(Color::Black());
}

void InGameUIBackground::SetCovered(bool covered) { m_image->SetEnabled(!covered); }

void InGameUIBackground::EnableEffect(bool enable) {
    UIDialogBoxBackground::ShowBlurOf(Global::GetMainCamera(), m_image, enable);
}

void InGameUIBackground::OnFrame(float dt) {
    ZRUIDialogBoxBackground::OnFrame(dt);
    if (m_delayDisablingMainCamera > 0)
        --m_delayDisablingMainCamera;
    else if (Camera* camera = Global::GetMainCamera())
        camera->SetEnabled(m_fFadeAmount < 1);
}
