#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/services/purchases/IAPPackManager.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/services/shop/UIScreen_Deal.h"
#include "game/services/shop/UIScreen_ThemedSale.h"
#include "game/ui/actions/UIActions.h"

namespace {

void CallSale(Session& session, const SessionArguments& line) {
    IAPSaleManager& sales = IAPSaleManager::GetInstance();
    sales.ProcessSaleParams({{std::string(IAPSaleManager::c_param_itemCode), line.Text(0)},
                             {std::string(IAPSaleManager::c_param_saleType), "sale"},
                             {std::string(IAPSaleManager::c_param_themeRef), line.Has(1) ? line.Text(1) : ""},
                             {std::string(IAPSaleManager::c_param_duration), "1440"}});
    if (!sales.GetCurrentTargetedSale()) session.Fail("no product of that name is ever on sale");
}

void OpenThemedSale(Session& session, const SessionArguments&) {
    const IAPSaleManager& sales = IAPSaleManager::GetInstance();
    const IAPSale* sale = sales.GetNextEndingSale(/*themedOnly*/ true, /*unthemedOnly*/ false);
    if (!sale) return session.Fail("no sale has a theme");
    UIScreen_ThemedSale::Init(sale);
    if (!sales.ShowInterstitialForThemedSale(*sale)) session.Fail("something else is on the screen");
}

void OfferMissedDeal(Session& session, const SessionArguments&) {
    AS_IAPItem* deal = IAPPackManager::GetLastChanceDeal();
    if (!deal) return session.Fail("no deal has run out");
    UIScreen_Deal::SetLastChanceDeal(deal, /*testMode*/ false);
    UIActions::GoToScreen("Deal");
}

}  // namespace

void RegisterShopSessionLines() {
    SessionTable::AddAction("call sale PRODUCTS [THEME]", CallSale);
    SessionTable::AddAction("open themed sale", OpenThemedSale);
    SessionTable::AddAction("offer missed deal", OfferMissedDeal);
}
