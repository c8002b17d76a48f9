#pragma once

#include <optional>
#include <vector>

#include "game/services/purchases/IAPSale.h"
#include "game/shell/frontend/UIFrontEndScreen.h"

class TextLabel;
class UIShopPanel;

// Presents the packs of a sale with a theme.
class UIScreen_ThemedSale final : public UIFrontEndScreen {
public:
    static void Describe(Fields<UIScreen_ThemedSale>& f);
    using UIFrontEndScreen::Init;
    static void Init(const IAPSale* sale);  // before the page opens; one without a theme changes nothing

    void ViewDetails();

    void Enter() override;
    void Process(float fTimeStep) override;
    void Exit() override;

private:
    static constexpr int kNeverWritten = -1;

    void UpdateTimer();
    static std::optional<IAPSale>& s_themedSale();

    std::vector<Ref<UIShopPanel>> m_itemPanels;  // as many as the sale has packs
    Ref<TextLabel> m_saleTitleText, m_saleTimerText, m_saleSavingText;

    int m_lastTimerSeconds = kNeverWritten;
};
