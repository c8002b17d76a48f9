#include "engine/data/ClassRegistry.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/items/knight/WargearSet.h"
#include "game/items/look/WargearItem.h"

void RegisterItemClasses() {
    ClassRegistry::Add<WargearDatabase>();
    ClassRegistry::Add<WargearItem>();
    ClassRegistry::Add<WargearLivery>();
    ClassRegistry::Add<WargearSet>();
}
