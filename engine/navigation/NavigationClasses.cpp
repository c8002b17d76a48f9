/*
 * Adds both navigation components to the class registry in one call.
 */
#include "engine/data/ClassRegistry.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationArea.h"

void RegisterNavigationClasses() {
    ClassRegistry::Add<NavigationAgent>();
    ClassRegistry::Add<NavigationArea>();
}
