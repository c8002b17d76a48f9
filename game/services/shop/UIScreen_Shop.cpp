/*
 * Runs the shop's front page, a set of category tiles found below one root object. BeginEnter
 * collects the tiles, Enter refreshes them, and Process refreshes them again when the store's
 * state or the number of sales changes. Process also pays out gold pending from the offerwall.
 * GotoNextCategory steps from one category's packs to the next, and can be called without the page
 * having been entered first.
 */
#include "game/services/shop/UIScreen_Shop.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataAdvertising.h"
#include "game/services/adverts/OfferwallProvider.h"
#include "game/services/adverts/ZRAdvertisingOfferwall.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/purchases/IAPPackManager.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/services/shop/UIShopCategory.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/ZRUIScreenButton.h"

void UIScreen_Shop::Describe(Fields<UIScreen_Shop>& f) {
    f.Base<UIScreen>();
    FIELD(m_sixPanelRoot);
    FIELD(m_freeGoldButton);
    OPERATION(DisplayOfferwall);
}

void UIScreen_Shop::BeginEnter() {
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->ChangeCamera("FEScreen_Shop", false);
    if (!m_sixPanelRoot) return;
    m_sixPanelRoot->SetActive(true);
    CollectCategories();
}

void UIScreen_Shop::CollectCategories() {
    m_currentCategories.clear();
    if (!m_sixPanelRoot) return;
    // Hidden tiles are included, so that one that is switched off now can still be refreshed
    // later.
    for (UIShopCategory* tile : m_sixPanelRoot->GetAllBelow<UIShopCategory>(Hidden::Include))
        m_currentCategories.emplace_back(tile);
}

void UIScreen_Shop::RefreshCategories() {
    // Both values are noted with every refresh, and Process compares them with the current ones to
    // tell when the next is due.
    m_storeWasOpen = ZRStoreManager::GetInstance().CanPurchase();
    m_salesShown = IAPSaleManager::GetInstance().CountSales();
    for (const auto& tile : m_currentCategories)
        if (tile) tile->Refresh(/*forceHideNavButton*/ true);
}

void UIScreen_Shop::Enter() {
    // Comes first, while the way the player came is still to be noted.
    UIActions::StoreScreenPriorToShop();
    UIScreen::Enter();
    if (FrontEnd* frontEnd = FrontEnd::GetInstance())
        frontEnd->SetupKnight(FEKnightLocation::Default, nullptr, /*updateWargear*/ true);
    IAPPackManager::CheckForUnlockedDeals();

    // BeginEnter has usually filled the list already; this covers the case where it is still
    // empty.
    if (m_currentCategories.empty()) CollectCategories();
    // The list holds Refs, which turn null when a tile is destroyed. One lost tile is enough to
    // leave the page.
    const bool anyGone = std::ranges::any_of(m_currentCategories, [](const auto& tile) { return !tile; });
    if (m_currentCategories.empty() || anyGone) return UIActions::GoToPreviousScreen();
    RefreshCategories();
    if (m_freeGoldButton) m_freeGoldButton->Object().SetActive(ZRAdvertisingOfferwall::IsSupported());
}

void UIScreen_Shop::Process(float fTimeStep) {
    UIScreen::Process(fTimeStep);
    // A store that was out of reach opens the tiles as soon as it answers, and a sale marks them while it lasts.
    if (m_storeWasOpen != ZRStoreManager::GetInstance().CanPurchase() ||
        m_salesShown != IAPSaleManager::GetInstance().CountSales())
        RefreshCategories();
    // Gold is paid out only while the page is idle and current, not in the middle of a change of
    // screens.
    if (!ZRAdvertisingOfferwall::IsSupported() || !IdleOnCurrentScreen()) return;
    OfferwallProvider& offerwall = OfferwallProvider::GetInstance();
    if (offerwall.AnyPendingAwards()) offerwall.RewardPendingGold();
}

void UIScreen_Shop::Exit() {
    // Clears the callback, so that it can't be called on behalf of a page that has been left.
    UIActions::SetScrapWorstItemsCallback({});
    UIScreen::Exit();
}

void UIScreen_Shop::DisplayOfferwall() {
    if (!ZRAdvertisingOfferwall::IsSupported()) return;
    ZRAdvertisingOfferwall::DisplayOfferwall();
    GameDataAdvertising& adverts = GameData::GetInstance().GetAdvertisingData();
    // Raised before the event is recorded, so the count that is sent includes this visit.
    adverts.IncrementOfferwallVisitsCount();
    Analytics::GetCastedInstance().RecordEvent_OfferwallState(Analytics::EOfferwallType::View, "offerwall_shop", 0,
                                                              adverts.GetOfferwallVisitsCount(),
                                                              adverts.GetOfferwallSuccessCount());
}

void UIScreen_Shop::GotoNextCategory(AS_IAPItem::IAPTypes currentFilter) {
    if (m_currentCategories.empty()) {  // the player has come to the packs past this page
        CollectCategories();
        RefreshCategories();
    }
    const size_t count = m_currentCategories.size();
    const auto current = std::ranges::find_if(
        m_currentCategories, [&](const auto& tile) { return tile && tile->CompoundItemFilter() == currentFilter; });
    // If no tile has this filter the search starts from 0, so tile 1 is tried first and tile 0
    // last.
    const size_t start = current == m_currentCategories.end() ? 0 : current - m_currentCategories.begin();
    // Goes round the list once. With six tiles and the current one at 4, the order is 5, 0, 1, 2,
    // 3, 4, so the current category comes up again if no other is active. An empty list skips the
    // loop, and with it the division by zero in the remainder.
    for (size_t i = 1; i <= count; ++i) {
        UIShopCategory* tile = m_currentCategories[(start + i) % count].Get();
        if (!tile || tile->IsSupplyDrops()) continue;
        // Refreshed before the test, so that CategoryIsActive answers for the present state of the
        // tile.
        tile->Refresh(/*forceHideNavButton*/ false);
        if (!tile->CategoryIsActive()) continue;
        UIActions::TryGoToShopPackDetails(tile->CompoundItemFilter());
        return;
    }
}
