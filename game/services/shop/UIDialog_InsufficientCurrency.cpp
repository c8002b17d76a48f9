/*
 * Compares a price with the player's balance and shows either one or two packs that cover the gap,
 * or a warning. PopulatePanels chooses what is shown and stores the callbacks, and Open then
 * pushes these on the stack of post-purchase actions, so it has to run second. The two ways out
 * without a pack take the action off the stack before they call Close, which resets the dialog's
 * own state but leaves the stack alone.
 */
#include "game/services/shop/UIDialog_InsufficientCurrency.h"

#include <algorithm>
#include <utility>

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/services/shop/UIShopPanel.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

void UIDialog_InsufficientCurrency::Describe(Fields<UIDialog_InsufficientCurrency>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_panel01).Required();
    FIELD(m_panel02).Required();
    FIELD(m_warningText).Required();
    FIELD(m_shopButton);
    OPERATION(CloseWithoutMakingPurchase);
    OPERATION(GoToShop);
}

void UIDialog_InsufficientCurrency::PopulatePanels(ECurrencyType type, int cost,
                                                   UIPurchaseHelper::PurchaseFlowCompletedFunc completed,
                                                   UIPurchaseHelper::PurchaseFlowAcknowledgedFunc acknowledged,
                                                   ZRUIDialogBase* previousDialog) {
    const GameData& data = GameData::GetInstance();
    const bool isGold = type == ECurrencyType::Hard;
    m_currency = type;
    m_previousDialog = previousDialog;
    // Stored here and pushed in Open, so a dialog that is filled but not opened leaves nothing on
    // the stack.
    m_postPurchaseAction = {std::move(completed), std::move(acknowledged)};
    const AshreaverIAPs::Packs packs = data.IAPCollection()->GetCurrentAvailableIAPList(
        isGold ? AS_IAPItem::IAPType::HardCurrency : AS_IAPItem::IAPType::SoftCurrency);
    if (!ZRInternet::IsConnected() || packs.empty()) return OnItemsUnavailable();

    // With a price of 500 and a balance of 380 the need is 120, and the first pack holding at
    // least 120 of that currency is taken. It is the smallest such pack as long as the list runs
    // from small to large.
    const int need = cost - data.GetPlayerData().GetCurrency(type);
    const auto enough = std::ranges::find_if(
        packs, [&](const AS_IAPItem* pack) { return (isGold ? pack->HardCurrency : pack->SoftCurrency) >= need; });
    // The callbacks are kept here, unlike in OnItemsUnavailable, so Open still pushes them.
    if (enough == packs.end()) return ShowWarning("STRDLG_PURCHASE_WARNING", /*shopHelps*/ true);
    OfferPacks(packs, enough - packs.begin());
}

void UIDialog_InsufficientCurrency::OfferPacks(const AshreaverIAPs::Packs& packs, size_t smallest) {
    m_warningText->Object().SetActive(false);
    SceneUtil::SetActive(m_shopButton, false);
    ShowPanel(*m_panel01, packs[smallest]);
    // The second panel gets the pack two places further on, or the last one if the list is
    // shorter. With six packs, 2 gives 4 and 4 gives 5; 5 gives 5 again, which is no larger, so
    // the panel is hidden.
    const size_t larger = std::min(smallest + 2, packs.size() - 1);
    ShowPanel(*m_panel02, larger > smallest ? packs[larger] : nullptr);
}

void UIDialog_InsufficientCurrency::OnItemsUnavailable() {
    ShowWarning(ZRInternet::IsConnected() ? "STRIAP_COULDNT_CONNECT" : "STRDLG_INSUFFICIENT_CURRENCY_OFFLINE",
                /*shopHelps*/ false);
    // Nothing can be bought from here, and without the callbacks Open pushes no action.
    m_postPurchaseAction.reset();
}

void UIDialog_InsufficientCurrency::ShowWarning(std::string_view textID, bool shopHelps) {
    m_warningText->SetText(GameText::Get(textID));
    m_warningText->Object().SetActive(true);
    SceneUtil::SetActive(m_shopButton, shopHelps);
    ShowPanel(*m_panel01, nullptr);
    ShowPanel(*m_panel02, nullptr);
}

void UIDialog_InsufficientCurrency::ShowPanel(UIShopPanel& panel, AS_IAPItem* pack) {
    panel.Object().SetActive(pack != nullptr);
    if (pack) panel.SetUp(*pack);
}

void UIDialog_InsufficientCurrency::Open() {
    // Remembers whether this dialog put an action on the stack, so that the ways out don't pop one
    // that belongs to someone else.
    m_isActionPushed = m_postPurchaseAction.has_value();
    if (m_isActionPushed) UIPurchaseHelper::PushPostPurchaseAction(*m_postPurchaseAction);
    ZRUIDialogBase::Open();
}

void UIDialog_InsufficientCurrency::Close() {
    m_postPurchaseAction.reset();
    m_previousDialog = nullptr;
    m_isActionPushed = false;
    ZRUIDialogBase::Close();
}

void UIDialog_InsufficientCurrency::CloseWithoutMakingPurchase() {
    // Read before Close, which clears the member. With a dialog to return to, the whole stack is
    // cleared; otherwise just the action pushed by Open is popped.
    ZRUIDialogBase* previous = m_previousDialog.Get();
    if (previous)
        UIPurchaseHelper::ClearPostPurchaseActionStack();
    else if (m_isActionPushed)
        UIPurchaseHelper::PopPostPurchaseAction();
    // The spend that waits for the top-up knows what its dialog showed, and brings it back itself.
    const bool isBack = UIActions::PurchaseCancelled();
    if (previous && !isBack) ZRUIDialogManager::QueueDialog(previous, ZRUIDialogManager::BackgroundMode::Blur, 0);
    Close();
}

void UIDialog_InsufficientCurrency::GoToShop() {
    if (m_isActionPushed) UIPurchaseHelper::PopPostPurchaseAction();
    UIActions::ForgetSpend();
    // Comes after the pop, because it resets m_isActionPushed. It leaves m_currency as it is, so
    // the page can still be chosen below.
    Close();
    if (m_currency == ECurrencyType::Hard)
        UIActions::GoToShopHardCurrency();
    else
        UIActions::GoToShopSoftCurrency();
}
