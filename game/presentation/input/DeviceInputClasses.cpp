/*
 * Enters the device input components in the class registry, one call for each class; a further
 * component of this kind needs its own line here to be registered with them.
 */
#include "engine/data/ClassRegistry.h"
#include "game/presentation/input/ForceTouchDevSetup.h"
#include "game/presentation/input/ForceTouchProcessor.h"
#include "game/presentation/input/GestureKit.h"
#include "game/presentation/input/Haptics.h"
#include "game/presentation/input/TVRemote.h"

void RegisterDeviceInputClasses() {
    ClassRegistry::Add<AbsoluteTouchPad>();
    ClassRegistry::Add<ForceTouchDevSetup>();
    ClassRegistry::Add<ForceTouchProcessor>();
    ClassRegistry::Add<GestureKit>();
    ClassRegistry::Add<Haptics>();
    ClassRegistry::Add<TVRemoteButtonListener>();
    ClassRegistry::Add<TVRemoteTouchpadListener>();
}
