/*
 * Picks up to two packs and a bundle to sell for one consumable, and carries the chosen one
 * through payment. PopulatePanels has to run before a panel's button can do anything useful, as it
 * fills the panels and stores the caller's two callbacks. Purchase then remembers the item and
 * goes either through the spending of game currency or straight to PurchaseConsumables, which
 * hands the callbacks to UIPurchaseHelper and starts the shop purchase.
 */
#include "game/screens/mission/UIDialog_InsufficientConsumables.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/services/purchases/AshreaverIAPs.h"
#include "game/services/shop/UIShopPanel.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace insufficient_consumables {

void Offer(UIShopPanel& panel, AS_IAPItem* item) {
    panel.Object().SetActive(item != nullptr);
    if (item) panel.SetUp(*item);
}

std::string_view DescriptionID(const AS_IAPItem& item) {
    // The first boost found decides the text, so a pack with several kinds is described by the
    // topmost here; one with none of the four is taken for a revive.
    if (item.BoostCurrency > 0) return "STR_CONSUMABLE_DESC_BOOSTCURRENCY";
    if (item.BoostKnight > 0) return "STR_CONSUMABLE_DESC_BOOSTKNIGHT";
    if (item.BoostLoot > 0) return "STR_CONSUMABLE_DESC_BOOSTLOOT";
    if (item.BoostXP > 0) return "STR_CONSUMABLE_DESC_BOOSTXP";
    return "STR_CONSUMABLE_DESC_REVIVE";
}

std::string NothingForSale(EConsumable type) {
    const GameDataConsumable* wanted = GameData::GetInstance().GetConsumables().Get(type);
    return wanted ? GameText::Format("STRDLG_BLESSING_SHOP_NONE", GameText::Get(wanted->GetNameStringId()),
                                     wanted->GetCount())
                  : std::string();
}

}  // namespace insufficient_consumables

void UIDialog_InsufficientConsumables::Describe(Fields<UIDialog_InsufficientConsumables>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_panel01).Required();
    FIELD(m_panel02).Required();
    FIELD(m_panel03).Required();
    FIELD(m_InfoLabel).Required();
    OPERATION(Purchase);
    OPERATION(CloseWithoutMakingPurchase);
}

UIDialog_InsufficientConsumables* UIDialog_InsufficientConsumables::FindListed() {
    return ZRUIDialogManager::GetListedDialog<UIDialog_InsufficientConsumables>("UIDialog_InsufficientConsumables");
}

void UIDialog_InsufficientConsumables::PopulatePanels(EConsumable type, CompletedFunc completed,
                                                      AcknowledgedFunc acknowledged) {
    m_purchaseCompletedAction = std::move(completed);
    m_purchaseAcknowledgedFunction = std::move(acknowledged);
    AS_IAPItem* bundle = nullptr;
    AshreaverIAPs::Packs offers;
    using enum AS_IAPItem::IAPType;
    for (AS_IAPItem* item : GameData::GetInstance().IAPCollection()->GetCurrentIAPList({Boost, BoostBundle})) {
        if (item->Type == BoostBundle)
            bundle = item;
        else if (offers.size() < 2 && item->GetConsumableCount(type) > 0)
            offers.push_back(item);
    }
    // Pads with null, so both places can be read even when fewer packs were found. The second is
    // set only if the first is, which is why testing offers[1] is enough. Packs of 5 and 2 are
    // swapped to 2 and 5.
    offers.resize(2);
    if (offers[1] && offers[1]->GetConsumableCount(type) < offers[0]->GetConsumableCount(type))
        std::swap(offers[0], offers[1]);
    using namespace insufficient_consumables;
    Offer(*m_panel01, offers[0]);
    Offer(*m_panel02, offers[1]);
    Offer(*m_panel03, ZRInternet::IsConnected() ? bundle : nullptr);
    m_InfoLabel->SetText(offers[0] ? GameText::Get(DescriptionID(*offers[0])) : NothingForSale(type));
}

void UIDialog_InsufficientConsumables::Purchase(UIShopPanel* panel) {
    if (!panel || !panel->GetIAPItem()) return;
    m_selectedItem = panel->GetIAPItem();
    // For game currency the purchase waits for the callback of SpendCurrency.
    // callerDeductsCurrency is true because the price is taken later, in PurchaseConsumables, and
    // the Ref lets the callback notice that the dialog is gone.
    if (m_selectedItem->InGamePurchase)
        UIActions::SpendCurrency(
            m_selectedItem->GetProductTitle(), false, m_selectedItem->InGameCurrencyCostType,
            m_selectedItem->InGameCurrencyCost, {},
            [dialog = Ref(this)] {
                if (dialog) dialog->PurchaseAcknowledged();
            },
            /*calledFromDialog*/ true, /*forceConfirmation*/ false, /*dontAppendCost*/ false,
            /*callerDeductsCurrency*/ true);
    else
        PurchaseConsumables();
    Close();  // or what comes next would wait behind it
}

void UIDialog_InsufficientConsumables::PurchaseConsumables() {
    if (!m_selectedItem) return;
    // Item and callback are captured by value, since another Purchase or PopulatePanels may
    // replace the members before this runs.
    const auto completed = [item = m_selectedItem, next = m_purchaseCompletedAction] {
        // Only now, with the pack: the game may be closed while the purchase runs.
        if (item->InGamePurchase)
            GameData::GetInstance().GetPlayerData().SubtractCurrency(item->InGameCurrencyCost,
                                                                     item->InGameCurrencyCostType);
        if (next) next();
    };
    // Not earlier: while gold is bought for it, the player may change his mind, and the next purchase would be charged.
    UIPurchaseHelper::PushPostPurchaseAction(completed, m_purchaseAcknowledgedFunction);
    // Started after the push, so that the actions are in place even if the purchase completes at
    // once.
    UIActions::ShopPurchase(*m_selectedItem);
}

void UIDialog_InsufficientConsumables::Open() {
    // Actions left by an earlier purchase that was never finished must not run along with the next
    // one.
    UIPurchaseHelper::ClearPostPurchaseActionStack();
    ZRUIDialogBase::Open();
}
