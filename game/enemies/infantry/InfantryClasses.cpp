#include "engine/data/ClassRegistry.h"
#include "game/enemies/infantry/AttackableOldDropPod.h"
#include "game/enemies/infantry/AttackableSmallHumanoidCaptain.h"
#include "game/enemies/infantry/SmallHumanoidCoverPoint.h"

void RegisterInfantryClasses() {
    ClassRegistry::Add<AttackableOldDropPod>();
    ClassRegistry::Add<AttackableSmallHumanoid>();
    ClassRegistry::Add<AttackableSmallHumanoidCaptain>();
    ClassRegistry::Add<SmallHumanoidCoverPoint>();
}
