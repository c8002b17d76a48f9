/*
 * Registers two purchase classes with ClassRegistry, then the session line that buys a product.
 */
#include "engine/data/ClassRegistry.h"
#include "game/services/purchases/AshreaverIAPs.h"
#include "game/services/purchases/UIPurchaseHelper.h"

void RegisterPurchaseSessionLines();

void RegisterPurchaseClasses() {
    ClassRegistry::Add<AshreaverIAPs>();
    ClassRegistry::Add<UIPurchaseHelper>();
    RegisterPurchaseSessionLines();
}
