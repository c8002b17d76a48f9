#pragma once

#include "game/ui/screens/UIScreen.h"

class TextLabel;
class ZRUIScreenButton;

// Sells the monthly pass.
class UIScreen_MonthlyPass final : public UIScreen {
public:
    static constexpr std::string_view c_monthlyPassKey = "monthly_pass";

    static void Describe(Fields<UIScreen_MonthlyPass>& f);

    void UpdateUI();  // whether the pass can be bought
    void BuyMonthlyPass();
    static void UIDialogPurchaseStart();

    void Process(float fTimeStep) override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ShowPrice();

    Ref<ZRUIScreenButton> m_buyPassButton;
    Ref<TextLabel> m_buyButtonText;
    bool m_storeWasOpen = false;  // when the price was written

    Subscription m_pressed, m_purchased;
};
