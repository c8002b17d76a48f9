#include "engine/app/StartOptions.h"
#include "engine/data/ClassRegistry.h"
#include "game/services/adverts/UIAdButton.h"
#include "game/services/adverts/UIDialog_AdReward.h"
#include "game/services/analytics/DDNADrivenOverlay.h"
#include "game/services/analytics/SimulatedAnalytics.h"
#include "game/services/shop/UIDialog_InsufficientCurrency.h"
#include "game/services/shop/UIShopPanel.h"

void RegisterAdvertClasses();
void RegisterPlatformClasses();
void RegisterPurchaseClasses();
void RegisterSimulatedClasses();

void RegisterServiceClasses() {
    RegisterAdvertClasses();
    RegisterPlatformClasses();
    RegisterPurchaseClasses();
    RegisterSimulatedClasses();
    ClassRegistry::Add<DDNADrivenOverlay>();
    ClassRegistry::Add<UIDialog_InsufficientCurrency>();
    ClassRegistry::Add<UIShopPanel>();
    StartOptions::Declare(kEventsOption, "write what the game reports of play into a file", "FILE");
}
