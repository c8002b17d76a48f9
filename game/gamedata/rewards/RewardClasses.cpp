/*
 * Adds the loot and supply drop classes to the ClassRegistry, one Add call for each type, all from
 * one function.
 */
#include "engine/data/ClassRegistry.h"
#include "game/gamedata/rewards/FreeSupplyDropManager.h"
#include "game/gamedata/rewards/LootCrate.h"
#include "game/gamedata/rewards/LootDef.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/gamedata/rewards/SupplyDropLight.h"
#include "game/gamedata/rewards/SupplyDropsCrate.h"
#include "game/gamedata/rewards/SupplyDropsData.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/gamedata/rewards/SupplyRunDropsite.h"
#include "game/gamedata/rewards/SupplyRunScaner.h"

// Each class is a template argument here, so its header has to be included above. A new class
// needs its own line here as well. SupplyDropCrate has no include under its own name and comes in
// through one of the others.
void RegisterRewardClasses() {
    ClassRegistry::Add<FreeSupplyDropManager>();
    ClassRegistry::Add<LootCrate>();
    ClassRegistry::Add<LootDef>();
    ClassRegistry::Add<SupplyDrop>();
    ClassRegistry::Add<SupplyDropCrate>();
    ClassRegistry::Add<SupplyDropLight>();
    ClassRegistry::Add<SupplyDropsCrate>();
    ClassRegistry::Add<SupplyDropsData>();
    ClassRegistry::Add<SupplyRun>();
    ClassRegistry::Add<SupplyRunDropsite>();
    ClassRegistry::Add<SupplyRunScaner>();
}
