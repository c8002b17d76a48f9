#include "engine/data/ClassRegistry.h"
#include "game/combat/scenery/AttackableSceneryItem.h"
#include "game/combat/scenery/AttackableSemiDestructibleScenery.h"
#include "game/combat/scenery/ExplosiveScenery.h"
#include "game/combat/scenery/SceneryHelpers.h"
#include "game/combat/scenery/SimpleAttackables.h"

void RegisterSceneryClasses() {
    ClassRegistry::Add<AnimAudio>();
    ClassRegistry::Add<AttackablePlaceholderBox>();
    ClassRegistry::Add<AttackableProjectile>();
    ClassRegistry::Add<AttackableSceneryItem>();
    ClassRegistry::Add<AttackableSemiDestructibleScenery>();
    ClassRegistry::Add<AttackableStaticObject>();
    ClassRegistry::Add<ExplosiveScenery>();
    ClassRegistry::Add<ForceAnimationUpdate>();
    ClassRegistry::Add<SceneryChunk>();
}
