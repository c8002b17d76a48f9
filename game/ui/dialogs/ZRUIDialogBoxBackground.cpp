#include "game/ui/dialogs/ZRUIDialogBoxBackground.h"

#include "engine/canvas/RawImage.h"
#include "engine/data/Fields.h"
#include "game/foundation/runtime/RealTime.h"

void ZRUIDialogBoxBackground::Describe(Fields<ZRUIDialogBoxBackground>& f) {
    f.Base<Component>();
    FIELD(FadeSpeed);
    FIELD(m_fMaxAlpha);
    FIELD(m_image);
    OPERATION(FadeIn);
    OPERATION(FadeOut);
}

void ZRUIDialogBoxBackground::FadeIn() {
    Object().SetActive(true);
    ShowAmount();
    m_fFadeRate = FadeSpeed;
    EnableEffect(true);
}

void ZRUIDialogBoxBackground::Reset() {
    EnableEffect(false);
    Object().SetActive(false);
    m_fFadeAmount = 0;
    m_fFadeRate = 0;
    m_fMaxAlpha = 1;
}

void ZRUIDialogBoxBackground::ZeroAlpha() {
    EnableEffect(false);  // nothing else would, should no dialog follow
    m_fFadeAmount = 0;
    ShowAmount();
    Object().SetActive(false);
}

void ZRUIDialogBoxBackground::OnFrame(float) {
    if (IsFading()) {
        m_fFadeAmount += RealTime::deltaTime() * m_fFadeRate;
        if (m_fFadeRate > 0 && m_fFadeAmount >= m_fMaxAlpha) {
            m_fFadeAmount = m_fMaxAlpha;
            m_fFadeRate = 0;
        } else if (m_fFadeRate < 0 && m_fFadeAmount <= 0) {
            Reset();
        }
        ShowAmount();
    }
    if (!IsFading() && !IsVisible()) Object().SetActive(false);
}

void ZRUIDialogBoxBackground::ShowAmount() {
    if (m_image) m_image->SetAlpha(m_fFadeAmount);
}
