#include "game/hud/TutorialBackgroundWithHole.h"

#include "engine/canvas/RawImage.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Screen.h"
#include "game/shell/Global.h"
#include "game/shell/dialogs/UIDialogBoxBackground.h"

void TutorialBackgroundWithHole::Describe(Fields<TutorialBackgroundWithHole>& f) {
    f.Base<ZRUIDialogBoxBackground>();
    FIELD(m_BackgroundSmallHoleScale);
    FIELD(m_BackgroundBigHoleScale);
    FIELD(m_BackgroundGiantHoleScale);
}

void TutorialBackgroundWithHole::EnableEffect(bool enable) {
    UIDialogBoxBackground::ShowBlurOf(Global::GetMainCamera(), m_image, enable);
}

void TutorialBackgroundWithHole::SetHolePos(Vec2 normalisedPos, ETutorialBackgroundHoleScale eHoleScale) {
    if (!m_image || !m_image->GetMaterial()) return;
    const float sizes[] = {m_BackgroundSmallHoleScale, m_BackgroundBigHoleScale, m_BackgroundGiantHoleScale};
    const Vec2 scale = Vec2(1, 1 / Screen::Aspect()) / sizes[static_cast<size_t>(eHoleScale)];
    const std::shared_ptr<Material> own = m_image->GetMaterial()->Copy();
    own->SetVector("_MaskPos", Vec4(scale, 0.5f - normalisedPos * scale));
    m_image->SetMaterial(own);
}
