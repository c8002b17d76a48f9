/*
 * Registers the hub's data class and its session lines.
 */
#include "engine/data/ClassRegistry.h"
#include "game/gamedata/hub/CoreValues.h"

void RegisterHubSessionLines();

void RegisterHubClasses() {
    ClassRegistry::Add<CoreValues>();

    RegisterHubSessionLines();
}
