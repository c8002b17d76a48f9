/*
 * Shows the packs of one themed sale with its highest saving and a countdown, and goes back when
 * the time has run out. It works on a copy of the sale that Init stores before the page opens.
 * Enter looks for a running themed sale if there is no copy, Process keeps the countdown going,
 * and Exit drops the copy.
 */
#include "game/services/shop/UIScreen_ThemedSale.h"

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/mission/score/ScoreData.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/services/shop/UIShopPanel.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace themed_sale {

// A copy, since the sale itself may end while its page is open.
struct Remembered {
    std::optional<IAPSale> sale;
};

}  // namespace themed_sale

void UIScreen_ThemedSale::Describe(Fields<UIScreen_ThemedSale>& f) {
    f.Base<UIFrontEndScreen>();
    FIELD(m_itemPanels);
    FIELD(m_saleTitleText).Required();
    FIELD(m_saleTimerText).Required();
    FIELD(m_saleSavingText).Required();
    OPERATION(ViewDetails);
}

std::optional<IAPSale>& UIScreen_ThemedSale::s_themedSale() { return PerRun<themed_sale::Remembered>().sale; }

void UIScreen_ThemedSale::Init(const IAPSale* sale) {
    // A null or unthemed sale leaves an earlier copy as it was.
    if (sale && sale->IsThemed()) s_themedSale() = *sale;
}

void UIScreen_ThemedSale::Enter() {
    UIFrontEndScreen::Enter();
    // On the way back from a page that the currency bar led to, the sale is still on.
    if (!s_themedSale())
        Init(IAPSaleManager::GetInstance().GetNextEndingSale(/*themedOnly*/ true, /*unthemedOnly*/ false));
    const std::optional<IAPSale>& sale = s_themedSale();
    // The panels are fixed in the layout and are paired with the packs by index, so the two counts
    // must be equal. Otherwise the page goes back before it fills in anything.
    if (!sale || sale->SaleItems_All().size() != m_itemPanels.size()) return UIActions::GoToPreviousScreen();
    for (size_t i = 0; i < m_itemPanels.size(); ++i)
        m_itemPanels[i]->SetUp(static_cast<AS_IAPItem&>(*sale->SaleItems_All()[i]));
    m_saleSavingText->SetText(GameText::Format("STR_SHOP_PERCENTAGE_OFFSAVE", sale->GetHighestSalePercentage()));
    m_saleTitleText->SetText(GameText::Get("STR_SALE"));
    // Forces the first write, even if the seconds left happen to equal those last shown.
    m_lastTimerSeconds = kNeverWritten;
    UpdateTimer();
}

void UIScreen_ThemedSale::Process(float fTimeStep) {
    UIFrontEndScreen::Process(fTimeStep);
    UpdateTimer();
    const bool isOver = s_themedSale() && s_themedSale()->TimeRemaining() <= TimeSpan::Zero();
    // If the screen is not idle when the sale ends, the test comes round again on the next frame.
    if (isOver && IdleOnCurrentScreen()) UIActions::GoToPreviousScreen();
}

void UIScreen_ThemedSale::UpdateTimer() {
    if (!s_themedSale()) return;
    const TimeSpan left = s_themedSale()->TimeRemaining();
    // The text is rewritten once a second at most: 59.9 and 59.2 seconds left both count as 59.
    if (left.WholeSeconds() == m_lastTimerSeconds) return;
    m_lastTimerSeconds = left.WholeSeconds();
    m_saleTimerText->SetText(ScoreData::FormatTimeSpan(left, /*forTimer*/ true));
}

void UIScreen_ThemedSale::Exit() {
    UIFrontEndScreen::Exit();
    s_themedSale().reset();
}

void UIScreen_ThemedSale::ViewDetails() {
    if (!s_themedSale()) return UIActions::GoToPreviousScreen();
    ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    // Read before the move and then given to both shop pages, so that going back from either leads
    // to where the player was before this sale.
    const std::string before = screens.GetBackScreen(*this);
    if (s_themedSale()->Theme() == IAPSale::ThemedSaleTypes::xj_customisation)
        UIActions::GoToShopCosmeticBundles();
    else
        UIActions::GoToShopHardCurrency();
    screens.SetBackScreen("Shop", before);
    screens.SetBackScreen("ShopPackDetails", before);  // past this page
}
