/*
 * Fills the dialog's one label with a localised text followed by a ready-made string.
 */
#include "game/services/shop/UIDialog_CurrencyMessage.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"

void UIDialog_CurrencyMessage::Describe(Fields<UIDialog_CurrencyMessage>& f) {
    f.Base<ZRUIDefaultDialog>();
    FIELD(m_textObject).Required();
}

void UIDialog_CurrencyMessage::SetMessage(std::string_view strID, std::string_view extendedMsg) {
    std::string text;
    // An empty ID skips the lookup, which leaves the extended message alone on the label.
    if (!strID.empty()) text = GameText::Get(strID);
    m_textObject->SetText(text += extendedMsg);
}
