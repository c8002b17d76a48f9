/*
 * Adds PerformActionWhenInternetConnects to the ClassRegistry when RegisterLegacyOnlineClasses()
 * is called.
 */
#include "engine/data/ClassRegistry.h"
#include "game/online/legacy/PerformActionWhenInternetConnects.h"

void RegisterLegacyOnlineClasses() { ClassRegistry::Add<PerformActionWhenInternetConnects>(); }
