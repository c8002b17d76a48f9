/*
 * Presents one pack with its contents, its price and the time it has left, and leads to its
 * purchase. Enter picks the pack and keeps it in m_IAPItem, which the other methods read. A
 * last-chance deal set beforehand takes precedence over the current one, and changes both the
 * title and the way out, which then goes through a dialog that asks again. Exit undoes what Enter
 * did to the currency bar and decides whether the last-chance deal is remembered.
 */
#include "game/services/shop/UIScreen_Deal.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/Inventory.h"
#include "game/services/purchases/AS_IAPItem.h"
#include "game/services/purchases/IAPPackManager.h"
#include "game/services/purchases/UIPurchaseHelper.h"
#include "game/services/shop/UIDialog_LastChanceDeal.h"
#include "game/services/shop/UIDialog_ShopPackDetails.h"
#include "game/services/shop/UIShopPackPanel.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButtonBadges.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace deal_screen {

// Kept through PerRun and not in the screen, because it is set before the page opens and has to
// last while the player visits another page and comes back.
struct LastChance {
    AS_IAPItem* deal = nullptr;
};

// The highest count that each picture stands for. It must stay in ascending order, since
// ShowContents searches it with lower_bound.
constexpr int kMostVIPTokens[] = {3, 5, 6, 8, 12, 20};  // on each of the pictures
constexpr int kFewRevives = 10;

}  // namespace deal_screen

void UIScreen_Deal::Describe(Fields<UIScreen_Deal>& f) {
    f.Base<UIFrontEndScreen>();
    f.Base<DealView>();
    FIELD(m_title).Required();
    FIELD(m_revives).Required();
    FIELD(m_vipTokens).Required();
    FIELD(m_currency).Required();
    FIELD(m_softCurrencyIcon);
    FIELD(m_hardCurrencyIcon);
    FIELD(m_vipTokensImages);
    FIELD(m_reviveImages);
    FIELD(m_itemsCount).Required();
    FIELD(m_itemsCountAndLivery).Required();
    FIELD(m_liveryOwned).Required();
    FIELD(m_timer).Required();
    FIELD(m_dialogDef).Required();
    OPERATION(Purchase);
    OPERATION(ViewDetails);
    OPERATION(ExitDealScreen);
    OPERATION(DeclineLastChance);
}

// Returns a reference to the pointer, so the same call serves to read the deal and to replace it.
AS_IAPItem*& UIScreen_Deal::s_lastChanceDeal() { return PerRun<deal_screen::LastChance>().deal; }

void UIScreen_Deal::SetLastChanceDeal(AS_IAPItem* item, bool /*testMode*/) { s_lastChanceDeal() = item; }

bool UIScreen_Deal::IsContainsLivery(const AS_IAPItem& item) {
    return std::ranges::any_of(item.Unlocks, &AS_IAPItem::IAPUnlock::IsLivery);
}

void UIScreen_Deal::Enter() {
    const bool isLastChance = s_lastChanceDeal() != nullptr;
    m_IAPItem = isLastChance ? s_lastChanceDeal() : IAPPackManager::GetCurrentPackDeal();
    // Without a deal m_IAPItem stays null, which is why OnFrame, Purchase and ViewDetails test it.
    if (!m_IAPItem) return UIActions::GoToPreviousScreen();
    m_title->SetText(GameText::Get(isLastChance ? "STR_SHOP_LAST_CHANCE_TO_BUY" : "STR_SHOP_LIMITED_TIME_OFFER"));
    // Comes before the deal is shown, so that the items are read with the scaling applied.
    m_IAPItem->ApplyItemLevelScaling();
    ShowDeal(*m_IAPItem);
    ShowContents();
    ShowTimeLeft();
    if (UICurrencyBar* bar = UICurrencyBar::GetInstance()) bar->SetShopButtonEnabled(false);
}

void UIScreen_Deal::ShowContents() {
    using namespace deal_screen;
    const AS_IAPItem& deal = *m_IAPItem;
    m_revives->SetText(fmt::to_string(deal.Revives));
    m_vipTokens->SetText(fmt::format("{}{}", GameText::GetVIPColorString(), deal.VIPTokens));
    // lower_bound finds the first limit that is not below the count: 3 tokens give picture 0, 4
    // give picture 1, and 7 give picture 3, whose limit is 8.
    SceneUtil::ShowOnly(m_vipTokensImages, std::ranges::lower_bound(kMostVIPTokens, deal.VIPTokens) - kMostVIPTokens);
    // Exactly 10 revives still count as few; 11 get the second picture.
    SceneUtil::ShowOnly(m_reviveImages, deal.Revives <= kFewRevives ? 0 : 1);
    ShowCurrency();
    m_liveryOwned->SetActive(UIShopPackPanel::IsLiveryOwned(deal));

    // At most one of the two labels is active. A pack without items shows neither, even if it has
    // a livery.
    const bool hasItems = !deal.Items.empty(), hasLivery = IsContainsLivery(deal);
    m_itemsCount->Object().SetActive(hasItems && !hasLivery);
    m_itemsCountAndLivery->Object().SetActive(hasItems && hasLivery);
    if (hasItems)
        (hasLivery ? m_itemsCountAndLivery : m_itemsCount)->SetText(UIShopPackPanel::GetItemsCountString(deal));
}

void UIScreen_Deal::ShowCurrency() {
    // Gold wins in a pack that holds both currencies, as there is a single label for the amount.
    const bool isGold = m_IAPItem->HardCurrency > 0;
    if (!isGold && m_IAPItem->SoftCurrency <= 0) return;
    SceneUtil::SetActive(m_hardCurrencyIcon, isGold);
    SceneUtil::SetActive(m_softCurrencyIcon, !isGold);
    m_currency->SetText(isGold ? GameText::GetCurrencyString(ECurrencyType::Hard, m_IAPItem->HardCurrency)
                               : GameText::GetCurrencyString(ECurrencyType::Soft, m_IAPItem->SoftCurrency));
}

void UIScreen_Deal::ShowTimeLeft() { m_timer->SetState(true, m_IAPItem->GetLeftExpiryTime(), true, false); }

void UIScreen_Deal::OnFrame(float) {
    if (m_IAPItem) ShowTimeLeft();
}

void UIScreen_Deal::Purchase() {
    if (!m_IAPItem) return;
    Inventory& inventory = GameData::GetInstance().GetInventory();
    // Checked before the action is pushed, so a purchase refused for a full inventory leaves
    // nothing on the stack.
    if (!inventory.UpdateAndCheckLimitStatus(Inventory::LimitStatus::UltraHard))
        return UIActions::ThrowInventoryCapDialog(inventory.GetLimitStatus());
    // The screen may be gone by the time the purchase is through, so the callback tests its Ref
    // before going back.
    UIPurchaseHelper::PushPostPurchaseAction({}, [screen = Ref(this)] {
        if (screen) screen->PurchaseSuccessful();
    });
    UIActions::ShopPurchase(*m_IAPItem);
}

void UIScreen_Deal::PurchaseSuccessful() { ZRUIScreenManager::GoBackToPreviousScreen(); }

void UIScreen_Deal::ViewDetails() {
    if (!m_IAPItem) return;
    // Buying from the details dialog comes back through Purchase, so the inventory check and the
    // return to the previous page hold there too. The item passed in is the one in m_IAPItem.
    UIDialog_ShopPackDetails::Show(*m_IAPItem, [screen = Ref(this)](AS_IAPItem& item) {
        if (screen) screen->PurchasePack(item);
    });
}

void UIScreen_Deal::ExitDealScreen() {
    auto* dialog = ZRUIDialogManager::GetListedDialog<UIDialog_LastChanceDeal>("UIDialog_LastChanceDeal");
    // The dialog is queued just for a last-chance deal; any other deal, or a missing dialog, leads
    // straight back.
    if (!s_lastChanceDeal() || !dialog) return UIActions::GoToPreviousScreen();
    dialog->SetDefinition(*m_dialogDef);
    ZRUIDialogManager::QueueDialog(dialog, ZRUIDialogManager::BackgroundMode::Blur, 0);
    dialog->SetUp(*m_IAPItem);
}

void UIScreen_Deal::DeclineLastChance() {
    // Cleared before leaving, so that the deal that was turned down is not kept by the pack
    // manager.
    IAPPackManager::ClearLastChanceDeal();
    UIActions::GoToPreviousScreen();
}

void UIScreen_Deal::Exit() {
    if (UICurrencyBar* bar = UICurrencyBar::GetInstance()) bar->SetShopButtonEnabled(true);
    DestroyItemIcons();
    // The currency bar leads to pages from which the player comes back to this one.
    const ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    const ZRUIScreen* next = screens.GetNextScreen();
    // If the next page leads back here, the deal is kept and Enter offers it again. With no next
    // page, or one that leads elsewhere, the player has left for good.
    if (!next || screens.GetBackScreen(*next) != GetName()) SetLastChanceDeal(nullptr, false);
}
