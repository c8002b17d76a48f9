/*
 * Registers the classes of the game's services, one function for each group and DDNADrivenOverlay
 * by itself, and declares the start option that names a file for reported events.
 */
#include "engine/app/StartOptions.h"
#include "engine/data/ClassRegistry.h"
#include "game/services/analytics/DDNADrivenOverlay.h"
#include "game/services/analytics/SimulatedAnalytics.h"

void RegisterAdvertClasses();
void RegisterPlatformClasses();
void RegisterPurchaseClasses();
void RegisterShopClasses();
void RegisterSimulatedClasses();

void RegisterServiceClasses() {
    RegisterAdvertClasses();
    RegisterPlatformClasses();
    RegisterPurchaseClasses();
    RegisterShopClasses();
    RegisterSimulatedClasses();
    ClassRegistry::Add<DDNADrivenOverlay>();
    StartOptions::Declare(kEventsOption, "write what the game reports of play into a file", "FILE");
}
