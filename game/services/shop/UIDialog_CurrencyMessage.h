#pragma once

#include "game/ui/dialogs/ZRUIDefaultDialog.h"

class TextLabel;

// Tells of an amount that the player has been given.
class UIDialog_CurrencyMessage final : public ZRUIDefaultDialog {
public:
    static void Describe(Fields<UIDialog_CurrencyMessage>& f);

    void SetMessage(std::string_view strID, std::string_view extendedMsg) override;

private:
    Ref<TextLabel> m_textObject;
};
