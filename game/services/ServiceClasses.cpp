#include "engine/data/ClassRegistry.h"
#include "game/services/platform/UIDialog_SoftNotifications.h"
#include "game/services/shop/UIDialog_InsufficientCurrency.h"

void RegisterServiceClasses() {
    ClassRegistry::Add<UIDialog_InsufficientCurrency>();
    ClassRegistry::Add<UIDialog_SoftNotifications>();
}
