/*
 * Adds the online facade's data-described classes to the engine's ClassRegistry in one call; a
 * further class of this kind needs both its include and its own line in RegisterFacadeClasses.
 */
#include "engine/data/ClassRegistry.h"
#include "game/online/facade/AtBootServerUpdateChecker.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/BackEndDebug.h"
#include "game/online/facade/NakamaSettings.h"
#include "game/online/facade/ServerFileLocalCacheManager.h"
#include "game/online/facade/ServerSettingsInterface.h"

void RegisterFacadeClasses() {
    ClassRegistry::Add<AtBootServerUpdateChecker>();
    ClassRegistry::Add<BackEnd>();
    ClassRegistry::Add<BackEndDebug>();
    ClassRegistry::Add<NakamaSettings>();
    ClassRegistry::Add<ServerFileLocalCacheManager>();
    ClassRegistry::Add<ServerSettingsInterface>();
}
