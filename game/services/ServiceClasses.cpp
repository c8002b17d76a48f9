#include "engine/data/ClassRegistry.h"
#include "game/services/shop/UIDialog_InsufficientCurrency.h"

void RegisterServiceClasses() { ClassRegistry::Add<UIDialog_InsufficientCurrency>(); }
