#include "engine/data/ClassRegistry.h"
#include "game/services/simulated/SimulatedPage.h"

void RegisterSimulatedSessionLines();

void RegisterSimulatedClasses() {
    ClassRegistry::Add<SimulatedPage>();
    RegisterSimulatedSessionLines();
}
