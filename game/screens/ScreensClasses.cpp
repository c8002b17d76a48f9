#include "engine/data/ClassRegistry.h"
#include "game/screens/knight/KnightName.h"

void RegisterForgeClasses();
void RegisterMissionScreenClasses();
void RegisterWargearClasses();

void RegisterScreensClasses() {
    RegisterMissionScreenClasses();
    RegisterForgeClasses();
    RegisterWargearClasses();
    ClassRegistry::Add<KnightName>();
}
