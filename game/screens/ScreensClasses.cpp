#include "engine/data/ClassRegistry.h"
#include "game/screens/knight/KnightName.h"

void RegisterForgeClasses();
void RegisterLootClasses();
void RegisterMissionScreenClasses();
void RegisterWargearClasses();
void RegisterStatusClasses();

void RegisterScreensClasses() {
    RegisterMissionScreenClasses();
    RegisterForgeClasses();
    RegisterWargearClasses();
    RegisterLootClasses();
    RegisterStatusClasses();
    ClassRegistry::Add<KnightName>();
}
