/*
 * Adds the input components to the ClassRegistry in one call, with the managers of both platforms
 * whichever one the game runs on.
 */
#include "engine/data/ClassRegistry.h"
#include "game/ui/input/ControlsManager.h"
#include "game/ui/input/PlatformControls.h"
#include "game/ui/input/ZROnButtonHover.h"
#include "game/ui/input/ZRVirtualCursor.h"

void RegisterControlsClasses() {
    ClassRegistry::Add<ZR::ControlsManager>();
    ClassRegistry::Add<ZR::TVOSControlsManager>();
    ClassRegistry::Add<ZR::WindowsControlsManager>();
    ClassRegistry::Add<ZROnButtonHover>();
    ClassRegistry::Add<ZRVirtualCursor>();
}
