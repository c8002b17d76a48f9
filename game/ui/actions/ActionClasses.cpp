/*
 * Adds the three action components to the class registry, then registers the session lines that go
 * with them.
 */
#include "engine/data/ClassRegistry.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"

void RegisterActionSessionLines();

void RegisterActionClasses() {
    ClassRegistry::Add<UIActions>();
    ClassRegistry::Add<UIActions_Loyalty>();
    ClassRegistry::Add<UIActions_Missions>();

    RegisterActionSessionLines();
}
