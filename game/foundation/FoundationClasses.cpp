/*
 * Adds the foundation's classes to ClassRegistry, one call for each type, in three blocks: saves
 * and data, then text, then diagnostics and device services. The runtime classes go in first
 * through a function of their own, so a single call to RegisterFoundationClasses covers both sets.
 * The calls pass nothing but the type, and none uses the result of another.
 */
#include "engine/data/ClassRegistry.h"
#include "game/foundation/data/ZRData.h"
#include "game/foundation/data/ZRSettings.h"
#include "game/foundation/data/ZRXmlResource_Example.h"
#include "game/foundation/diagnostics/ZRCrashLogger.h"
#include "game/foundation/diagnostics/ZRCrashReportingSetup.h"
#include "game/foundation/diagnostics/ZRMultiTouchDebug.h"
#include "game/foundation/diagnostics/ZROnDeviceLogging.h"
#include "game/foundation/diagnostics/ZROnScreenAsserts.h"
#include "game/foundation/diagnostics/ZROnScreenExceptions.h"
#include "game/foundation/runtime/DeviceBridges.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/save/ZRCloudSaveManager.h"
#include "game/foundation/text/LocalisationSettings.h"
#include "game/foundation/text/ZRLanguageImageSelector.h"
#include "game/foundation/text/ZRStyledText.h"
#include "game/foundation/text/ZRTextBlock.h"
#include "game/foundation/text/ZRTextCycler.h"
#include "game/foundation/text/ZRTextModifierGroup.h"
#include "game/foundation/text/ZRTextStringID.h"
#include "game/foundation/text/ZRTextStyle.h"
#include "game/foundation/text/ZRTextStyleManager.h"
#include "game/foundation/text/ZRTextStylesAndFontsManager.h"

// Declared by hand, so this line has to agree with the definition: if the function moves to a
// namespace or gains a parameter, the program no longer links until this is changed too.
void RegisterRuntimeClasses();

void RegisterFoundationClasses() {
    RegisterRuntimeClasses();
    ClassRegistry::Add<ZRCloudSaveManager>();
    ClassRegistry::Add<ZRData>();
    ClassRegistry::Add<ZRSettings>();
    ClassRegistry::Add<ZRXmlResource_Example>();

    // This one is in the namespace ZR, while the others carry ZR as part of a global name.
    ClassRegistry::Add<ZR::LocalisationSettings>();
    ClassRegistry::Add<ZRLanguageImageSelector>();
    ClassRegistry::Add<ZRStyledText>();
    ClassRegistry::Add<ZRTextBlock>();
    ClassRegistry::Add<ZRTextCycler>();
    ClassRegistry::Add<ZRTextModifierGroup>();
    ClassRegistry::Add<ZRTextStringID>();
    ClassRegistry::Add<ZRTextStyle>();
    ClassRegistry::Add<ZRTextStyleManager>();
    ClassRegistry::Add<ZRTextStylesAndFontsManager>();

    ClassRegistry::Add<ZRCrashLogger>();
    ClassRegistry::Add<ZRCrashReportingSetup>();
    ClassRegistry::Add<ZRGenericBridge>();
    ClassRegistry::Add<ZRInternet>();
    ClassRegistry::Add<ZRMultiTouchDebug>();
    ClassRegistry::Add<ZROnDeviceLogging>();
    ClassRegistry::Add<ZROnScreenAsserts>();
    ClassRegistry::Add<ZROnScreenExceptions>();
}
