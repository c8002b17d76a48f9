/*
 * Adds the wargear classes to ClassRegistry one after another and then calls
 * RegisterItemSessionLines, so one call to RegisterItemClasses does it all; a further class needs
 * its own Add line here.
 */
#include "engine/data/ClassRegistry.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/items/knight/WargearSet.h"
#include "game/items/look/KnightMaterialHack.h"
#include "game/items/look/WargearHotlinksBase.h"
#include "game/items/look/WargearItem.h"
#include "game/items/look/WargearManager.h"

void RegisterItemSessionLines();

void RegisterItemClasses() {
    ClassRegistry::Add<WargearDatabase>();
    ClassRegistry::Add<WargearItem>();
    ClassRegistry::Add<WargearLivery>();
    ClassRegistry::Add<WargearSet>();
    ClassRegistry::Add<KnightMaterialHack>();
    ClassRegistry::Add<WargearHotlinksBase>();
    ClassRegistry::Add<WargearManager>();
    RegisterItemSessionLines();
}
