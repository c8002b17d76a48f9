#include "engine/data/ClassRegistry.h"
#include "game/services/shop/SupplyDropScreenTokenCounter.h"
#include "game/services/shop/SupplyRunToolTips.h"
#include "game/services/shop/UIDialog_CurrencyMessage.h"
#include "game/services/shop/UIDialog_InsufficientCurrency.h"
#include "game/services/shop/UIDialog_LastChanceDeal.h"
#include "game/services/shop/UIDialog_ShopPackDetails.h"
#include "game/services/shop/UIDialog_VIPBenefit.h"
#include "game/services/shop/UIMonthlyPassEmblem.h"
#include "game/services/shop/UIScreen_Deal.h"
#include "game/services/shop/UIScreen_MonthlyPass.h"
#include "game/services/shop/UIScreen_MultiplayerIAPs.h"
#include "game/services/shop/UIScreen_Shop.h"
#include "game/services/shop/UIScreen_ShopPackDetails.h"
#include "game/services/shop/UIScreen_ThemedSale.h"
#include "game/services/shop/UIScreen_VIP.h"
#include "game/services/shop/UIShopCategory.h"
#include "game/services/shop/UIShopCurrencyPanel.h"
#include "game/services/shop/UIShopPackPanel.h"
#include "game/services/shop/UISupplyDropsPackPanel.h"
#include "game/services/shop/UIThemedSalePanel.h"

void RegisterShopSessionLines();

void RegisterShopClasses() {
    ClassRegistry::Add<SupplyDropScreenTokenCounter>();
    ClassRegistry::Add<UIDialog_CurrencyMessage>();
    ClassRegistry::Add<UIDialog_InsufficientCurrency>();
    ClassRegistry::Add<UIDialog_LastChanceDeal>();
    ClassRegistry::Add<UIDialog_ShopPackDetails>();
    ClassRegistry::Add<UIDialog_VIPBenefit>();
    ClassRegistry::Add<UIMonthlyPassEmblem>();
    ClassRegistry::Add<UIScreen_Deal>();
    ClassRegistry::Add<UIScreen_MonthlyPass>();
    ClassRegistry::Add<UIScreen_MultiplayerIAPs>();
    ClassRegistry::Add<UIScreen_Shop>();
    ClassRegistry::Add<UIScreen_ShopPackDetails>();
    ClassRegistry::Add<UIScreen_ThemedSale>();
    ClassRegistry::Add<UIScreen_VIP>();
    ClassRegistry::Add<UIShopCategory>();
    ClassRegistry::Add<UIShopCurrencyPanel>();
    ClassRegistry::Add<UIShopPackPanel>();
    ClassRegistry::Add<UIShopPanel>();
    ClassRegistry::Add<UISupplyDropsPackPanel>();
    ClassRegistry::Add<UIThemedSalePanel>();
    ClassRegistry::Add<UIToolTipSupplyRunExtraTeam>();
    ClassRegistry::Add<UIToolTipSupplyRunFreeTeam>();
    RegisterShopSessionLines();
}
