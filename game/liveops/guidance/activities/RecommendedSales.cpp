/*
 * Cards that advertise bundles, currency and sales, and lead to the matching place in the shop. A
 * card looks up its product or sale in Refresh or CheckWantsToBeShown, hands it to a panel in
 * OnAboutToShow and opens a dialog or shop screen in ActivitySelected. The pack and sale item
 * cards keep a raw pointer between these steps, so the lookup must run before the card is shown or
 * tapped. The themed sale card stores nothing and asks the sale manager again at each step, so it
 * copes with a sale that ends in between.
 */
#include "game/liveops/guidance/activities/RecommendedSales.h"

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/text/Culture.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/services/purchases/AshreaverIAPs.h"
#include "game/services/purchases/IAPPackManager.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/services/shop/UIDialog_ShopPackDetails.h"
#include "game/services/shop/UIScreen_ShopPackDetails.h"
#include "game/services/shop/UIScreen_ThemedSale.h"
#include "game/services/shop/UIShopCurrencyPanel.h"
#include "game/services/shop/UIThemedSalePanel.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/widgets/ZRRecommendedActivityHolder.h"

namespace recommended_sales {
namespace {

using IAPType = AS_IAPItem::IAPType;

bool IsUnlocked(std::string_view id) { return GameData::GetInstance().GetUnlockDefs().GetUnlockDef(id).IsUnlocked(); }

// Returns the first available bundle whose store ID contains the given text, or null if there is
// no match or no shop. Only the store ID is put in lower case, so the argument must be lower case
// already: "zovov" finds an ID containing "Zovov", but "Zovov" would find nothing.
AS_IAPItem* FindBundle(std::string_view partOfStoreID) {
    const AshreaverIAPs* shop = GameData::GetInstance().IAPCollection();
    if (!shop) return nullptr;
    for (AS_IAPItem* pack : shop->GetCurrentAvailableIAPList(IAPType::AllBundles))
        if (Culture::ToLower(pack->StoreConnectID()).find(partOfStoreID) != std::string::npos) return pack;
    return nullptr;
}

void SetUp(UIShopPanel* panel, AS_IAPItem& item) {
    if (panel) panel->SetUp(item);
}

}  // namespace
}  // namespace recommended_sales

// ---- Cards without fields of their own

void RecommendedSaleThemed::Describe(Fields<RecommendedSaleThemed>& f) {
    f.Base<ZRRecommendedActivityBase>();
    FIELD(m_themedSalePanel);
}
void RecommendedShopVezidIverod::Describe(Fields<RecommendedShopVezidIverod>& f) {
    f.Base<ZRRecommendedActivityBase>();
}
void RecommendedShopOstrevanSelvane::Describe(Fields<RecommendedShopOstrevanSelvane>& f) {
    f.Base<ZRRecommendedActivityBase>();
}

void RecommendedSaleDealExpiry::Describe(Fields<RecommendedSaleDealExpiry>& f) { f.Base<RecommendedPackBase>(); }
void RecommendedShopGraviton::Describe(Fields<RecommendedShopGraviton>& f) { f.Base<RecommendedPackBase>(); }

// ---- One pack

void RecommendedPackBase::Describe(Fields<RecommendedPackBase>& f) {
    f.Base<ZRRecommendedActivityBase>();
    FIELD(m_packPanel);
}

void RecommendedPackBase::OnAboutToShow() {
    // The pack may be missing by now, and the panel needs a real item, so the card withdraws
    // instead.
    if (!m_displayedDealPack) return HideActivity();
    recommended_sales::SetUp(m_packPanel, *m_displayedDealPack);
}

void RecommendedPackBase::ActivitySelected() {
    if (!m_displayedDealPack) return;
    UIDialog_ShopPackDetails::Show(*m_displayedDealPack);
    // Asked for after the dialog is opened, so the carousel is evaluated again once the player
    // closes it.
    m_ActivityHolder->ReEvaluateAndTransitionOnDialogClose();
}

// ---- The deal that is about to end

void RecommendedSaleDealExpiry::Refresh() {
    // Cleared before the connection test, so that going offline drops the previous deal.
    m_displayedDealPack = nullptr;
    if (!ZRInternet::IsConnected()) return;
    // The check for unlocked deals runs before the current deal is read, so the choice reflects
    // its outcome.
    IAPPackManager::CheckForUnlockedDeals();
    m_displayedDealPack = IAPPackManager::GetCurrentPackDeal();
}

bool RecommendedSaleDealExpiry::CheckWantsToBeShown() { return ZRInternet::IsConnected() && m_displayedDealPack; }

std::string RecommendedSaleDealExpiry::GetAnalyticsName() const {
    return "SalePackExpiring(" + (m_displayedDealPack ? m_displayedDealPack->StoreConnectID() : "") + ")";
}

// ---- Out of the running sale

void RecommendedSaleItems::Describe(Fields<RecommendedSaleItems>& f) {
    f.Base<ZRRecommendedActivityBase>();
    FIELD(m_packPanel);
    FIELD(m_currencyPanel);
    FIELD(m_softCurrencySparkles);
    FIELD(m_hardCurrencySparkles);
}

// Collects candidates from the unthemed sale that ends next; themed ones belong to
// RecommendedSaleThemed. Products that are not an AS_IAPItem, or are neither currency nor bundle,
// are left out because ShowItem has a panel for just those two kinds.
void RecommendedSaleItems::Refresh() {
    m_allValidSaleItems.clear();
    const IAPSale* sale = IAPSaleManager::GetInstance().GetNextEndingSale(/*themedOnly*/ false, /*unthemedOnly*/ true);
    if (!sale) return;
    for (ZRIAPItem* product : sale->SaleItems_Available())
        if (auto* item = dynamic_cast<AS_IAPItem*>(product); item && (item->IsACurrencyType() || item->IsABundleType()))
            m_allValidSaleItems.push_back(item);
}

bool RecommendedSaleItems::CheckWantsToBeShown() {
    return ZRInternet::IsConnected() && ZRIAPs::GetInstance().IsStoreDataAvailable() && !m_allValidSaleItems.empty();
}

// Picks a random starting point and shows the first item from there that could be purchased. The
// index wraps round, so each item is tried at most once: with 3 items and a start of 2, the order
// is 2, 0, 1.
void RecommendedSaleItems::OnAboutToShow() {
    if (!ZRIAPs::GetInstance().IsStoreDataAvailable()) return HideActivity();
    const int count = static_cast<int>(m_allValidSaleItems.size());
    // An empty list must stop here, since the modulo below would divide by zero.
    if (count == 0) return;
    const int first = SharedRandom::Range(0, count);
    for (int i = 0; i < count; ++i) {
        AS_IAPItem& item = *m_allValidSaleItems[(first + i) % count];
        if (item.CouldBePurchased()) return ShowItem(item);
    }
}

// Remembers the item for the tap and the analytics name, then switches on one panel and the other
// off. An item that is no bundle is taken as currency, which holds because Refresh admits no other
// kind.
void RecommendedSaleItems::ShowItem(AS_IAPItem& item) {
    m_displayedSaleItem = &item;
    const bool isBundle = item.IsABundleType();
    if (m_packPanel) m_packPanel->Object().SetActive(isBundle);
    if (m_currencyPanel) m_currencyPanel->Object().SetActive(!isBundle);
    recommended_sales::SetUp(isBundle ? m_packPanel : m_currencyPanel, item);
    // The card may have shown another item before, so both sets go dark before the one matching
    // this item is lit.
    SceneUtil::SetActive(m_softCurrencySparkles, false);
    SceneUtil::SetActive(m_hardCurrencySparkles, false);
    if (!isBundle)
        SceneUtil::SetActive(
            UIShopCurrencyPanel::FindSparkles(m_softCurrencySparkles, m_hardCurrencySparkles, item.ImageReferences),
            true);
}

void RecommendedSaleItems::ActivitySelected() {
    if (m_displayedSaleItem) UIActions::TryGoToShopPackDetails(m_displayedSaleItem->Type);
}

std::string RecommendedSaleItems::GetAnalyticsName() const {
    return "SaleItem(" + (m_displayedSaleItem ? m_displayedSaleItem->StoreConnectID() : "") + ")";
}

// ---- A themed sale

const IAPSale* RecommendedSaleThemed::m_saleToDisplay() {
    return IAPSaleManager::GetInstance().GetNextEndingSale(/*themedOnly*/ true, /*unthemedOnly*/ false);
}

bool RecommendedSaleThemed::CheckWantsToBeShown() {
    const IAPSale* sale = m_saleToDisplay();
    // Looks through all of the sale's items and needs just one that could be purchased; a sale
    // with nothing left to buy hides the card.
    return ZRInternet::IsConnected() && sale &&
           std::ranges::any_of(sale->SaleItems_All(), &ZRIAPItem::CouldBePurchased);
}

void RecommendedSaleThemed::OnAboutToShow() {
    const IAPSale* sale = m_saleToDisplay();
    if (!sale) return HideActivity();
    if (m_themedSalePanel) m_themedSalePanel->SetUp(*sale);
}

void RecommendedSaleThemed::ActivitySelected() {
    if (const IAPSale* sale = m_saleToDisplay()) {
        UIScreen_ThemedSale::Init(sale);
        IAPSaleManager::GetInstance().ShowInterstitialForThemedSale(*sale);
    }
    // Stands outside the test, so a tap after the sale has ended still makes the carousel evaluate
    // its cards again.
    m_ActivityHolder->ReEvaluateAndTransitionOnDialogClose();
}

std::string RecommendedSaleThemed::GetAnalyticsName() const {
    const IAPSale* sale = m_saleToDisplay();
    return "SaleThemed(" + (sale ? sale->ThemeRef() : "") + ")";
}

// ---- Single packs

bool RecommendedShopVezidIverod::CheckWantsToBeShown() {
    using namespace recommended_sales;
    // The card stays until both liveries are unlocked: with only one of them it still shows,
    // provided a matching bundle is on offer.
    return !(IsUnlocked("premiumlivery_42") && IsUnlocked("premiumlivery_43")) && FindBundle("zovov");
}

void RecommendedShopVezidIverod::ActivitySelected() { UIActions::GoToShopWargearAndBoostBundles(); }

// This check also stores the pack. The class has no Refresh of its own, so the inherited
// OnAboutToShow and ActivitySelected depend on this call having come first.
bool RecommendedShopGraviton::CheckWantsToBeShown() {
    m_displayedDealPack = recommended_sales::FindBundle("pack_weapon_graviton_base");
    return m_displayedDealPack != nullptr;
}

bool RecommendedShopOstrevanSelvane::CheckWantsToBeShown() {
    return !recommended_sales::IsUnlocked("premiumlivery_48") && recommended_sales::FindBundle("selvane");
}

void RecommendedShopOstrevanSelvane::ActivitySelected() {
    // The scroll target is requested before the shop is opened.
    UIScreen_ShopPackDetails::ScrollToSelvaneIAPPanel();
    UIActions::GoToShopWargearAndBoostBundles();
}
