#include "engine/data/ClassRegistry.h"
#include "game/screens/knight/forge/UICraftingCompleteNotification.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"

void RegisterForgeClasses() {
    ClassRegistry::Add<UICraftingCompleteNotification>();
    ClassRegistry::Add<UIScreen_Crafting>();
}
