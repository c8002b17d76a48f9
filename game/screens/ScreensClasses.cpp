#include "engine/data/ClassRegistry.h"
#include "game/screens/knight/KnightName.h"
#include "game/screens/knight/wargear/UIScrapCompleteNotification.h"

void RegisterForgeClasses();
void RegisterMissionScreenClasses();

void RegisterScreensClasses() {
    RegisterMissionScreenClasses();
    RegisterForgeClasses();
    ClassRegistry::Add<KnightName>();
    ClassRegistry::Add<UIScrapCompleteNotification>();
}
