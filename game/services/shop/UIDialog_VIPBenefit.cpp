/*
 * Shows the icon, title and description of one VIP benefit, all found from a single index.
 */
#include "game/services/shop/UIDialog_VIPBenefit.h"

#include <fmt/format.h>

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"

void UIDialog_VIPBenefit::Describe(Fields<UIDialog_VIPBenefit>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_titleText).Required();
    FIELD(m_descriptionText).Required();
    FIELD(m_sprites);
    FIELD(m_icon).Required();
}

void UIDialog_VIPBenefit::SetUp(int benefitIndex) {
    // An index outside the list switches the icon off instead of reading past the end; the texts
    // are set all the same.
    const bool hasSprite = benefitIndex >= 0 && benefitIndex < std::ssize(m_sprites);
    m_icon->SetEnabled(hasSprite);
    if (hasSprite) m_icon->SetSprite(m_sprites[static_cast<size_t>(benefitIndex)]);
    // The text IDs count from 1, so index 0 reads STR_VIP_BENEFIT_1 and STR_VIP_BENEFIT_DESC_1.
    m_titleText->SetText(GameText::Get(fmt::format("STR_VIP_BENEFIT_{}", benefitIndex + 1)));
    m_descriptionText->SetText(GameText::Get(fmt::format("STR_VIP_BENEFIT_DESC_{}", benefitIndex + 1)));
}
