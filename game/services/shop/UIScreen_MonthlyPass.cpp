/*
 * Sells the monthly pass through one button that carries the price. While the page is open,
 * Process keeps checking whether the pass can be bought, and writes the price again when the store
 * opens or closes. A press goes through BuyMonthlyPass, which asks for a dialog in either case:
 * one for a purchase under way, or one for a store that can't be reached.
 */
#include "game/services/shop/UIScreen_MonthlyPass.h"

#include <fmt/format.h>

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/online/calls/NManager.h"
#include "game/services/purchases/UIPurchaseHelper.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIToolTip.h"
#include "game/ui/screens/ZRUIScreenButton.h"

void UIScreen_MonthlyPass::Describe(Fields<UIScreen_MonthlyPass>& f) {
    f.Base<UIScreen>();
    FIELD(m_buyPassButton).Required();
    FIELD(m_buyButtonText).Required();
    OPERATION(BuyMonthlyPass);
}

void UIScreen_MonthlyPass::OnEnabled() {
    UpdateUI();
    ShowPrice();
    m_purchased = ZRStoreManager::GetInstance().OnPurchaseCompleted.Listen([this] { UpdateUI(); });
    m_pressed = m_buyPassButton->onClick.Listen([this] { BuyMonthlyPass(); });
}

void UIScreen_MonthlyPass::OnDisabled() {
    // Ended here because both callbacks hold a bare this; OnEnabled listens anew.
    m_purchased.End();
    m_pressed.End();
}

// The store and the game's server may answer while the page is open.
void UIScreen_MonthlyPass::Process(float fTimeStep) {
    UIScreen::Process(fTimeStep);
    UpdateUI();
    // The button's state is cheap to set on each step, but the price is written again only when
    // the store's state differs from the one ShowPrice noted.
    if (m_storeWasOpen != ZRStoreManager::GetInstance().CanPurchase()) ShowPrice();
}

void UIScreen_MonthlyPass::UpdateUI() {
    const NManager* server = NManager::GetInstance();
    const bool holdsPass = ZRStoreManager::IsSubscriptionValid();
    // The login counts only if there is a server object; without one the button depends on the
    // pass alone.
    m_buyPassButton->SetInteractable((!server || server->IsLoggedIn()) && !holdsPass);
    ZRUIToolTip& why = *m_buyPassButton->m_toolTip;  // says that the server is out of reach
    why.SetEnabled(!holdsPass);
    if (holdsPass) why.Object().SetActive(false);  // switched off, it could not close itself
}

void UIScreen_MonthlyPass::ShowPrice() {
    const ZRStoreManager& store = ZRStoreManager::GetInstance();
    // Noted on each write, or Process would go on writing the price at every step after a change.
    m_storeWasOpen = store.CanPurchase();
    const std::string price = store.GetProductFormattedPrice(c_monthlyPassKey);
    const std::string& month = GameText::Get("STRIAP_MONTHLYPASS_PANEL_MONTH");
    // A store that has no price to give yields an empty string, and the button then shows just the
    // month without a stray slash.
    m_buyButtonText->SetText(price.empty() ? month : fmt::format("{} / {}", price, month));
}

void UIScreen_MonthlyPass::BuyMonthlyPass() {
    ZRStoreManager& store = ZRStoreManager::GetInstance();
    // The product is looked up as well, since a store that can sell may still not list the pass.
    if (!ZRIAPs::GetInstance().CanPurchase() || !store.FindProduct(c_monthlyPassKey)) {
        if (const UIPurchaseHelper* helper = UIPurchaseHelper::GetInstance())
            UIActions::RequestDialog(helper->CouldntConnectDialog());
        return;
    }
    UIDialogPurchaseStart();
    store.purchaseProduct(c_monthlyPassKey, 1);
}

void UIScreen_MonthlyPass::UIDialogPurchaseStart() {
    // Without a helper no dialog appears, but BuyMonthlyPass goes on with the purchase.
    if (const UIPurchaseHelper* helper = UIPurchaseHelper::GetInstance())
        UIActions::RequestDialog(helper->PurchasingDialog());
}
