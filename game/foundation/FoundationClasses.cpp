#include "engine/data/ClassRegistry.h"
#include "game/foundation/data/ZRData.h"
#include "game/foundation/data/ZRSettings.h"
#include "game/foundation/data/ZRXmlResource_Example.h"
#include "game/foundation/diagnostics/ZRCrashLogger.h"
#include "game/foundation/diagnostics/ZRCrashReportingSetup.h"
#include "game/foundation/diagnostics/ZROnDeviceLogging.h"
#include "game/foundation/diagnostics/ZROnScreenExceptions.h"
#include "game/foundation/save/ZRCloudSaveManager.h"

void RegisterFoundationClasses() {
    ClassRegistry::Add<ZRCloudSaveManager>();
    ClassRegistry::Add<ZRData>();
    ClassRegistry::Add<ZRSettings>();
    ClassRegistry::Add<ZRXmlResource_Example>();

    ClassRegistry::Add<ZRCrashLogger>();
    ClassRegistry::Add<ZRCrashReportingSetup>();
    ClassRegistry::Add<ZROnDeviceLogging>();
    ClassRegistry::Add<ZROnScreenExceptions>();
}
