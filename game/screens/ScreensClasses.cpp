#include "engine/data/ClassRegistry.h"
#include "game/screens/knight/wargear/UIScrapCompleteNotification.h"

void RegisterScreensClasses() { ClassRegistry::Add<UIScrapCompleteNotification>(); }
