#include "engine/data/ClassRegistry.h"
#include "game/ui/actions/UIActions.h"

void RegisterScreenClasses();

void RegisterUIClasses() {
    RegisterScreenClasses();
    ClassRegistry::Add<UIActions>();
}
