#include "engine/data/ClassRegistry.h"
#include "game/services/simulated/AdvertPage.h"
#include "game/services/simulated/SimulatedPage.h"
#include "game/services/simulated/SimulatedPageRow.h"
#include "game/services/simulated/SimulatedStorePrices.h"
#include "game/services/simulated/StarRow.h"

void RegisterSimulatedSessionLines();

void RegisterSimulatedClasses() {
    ClassRegistry::Add<AdvertPage>();
    ClassRegistry::Add<SimulatedPage>();
    ClassRegistry::Add<SimulatedPageRow>();
    ClassRegistry::Add<StarRow>();
    ClassRegistry::Add<SimulatedStorePrices>();
    RegisterSimulatedSessionLines();
}
