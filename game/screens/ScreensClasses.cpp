#include "engine/data/ClassRegistry.h"
#include "game/screens/knight/KnightName.h"
#include "game/screens/knight/wargear/UIScrapCompleteNotification.h"

void RegisterScreensClasses() {
    ClassRegistry::Add<KnightName>();
    ClassRegistry::Add<UIScrapCompleteNotification>();
}
