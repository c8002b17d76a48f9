/*
 * Adds the large enemies, their attack and movement handlers, and their weapons and wreckage to
 * the ClassRegistry in a single call.
 */
#include "engine/data/ClassRegistry.h"
#include "game/enemies/large/BehaviourHandlerNPCKnightWeaponBase.h"
#include "game/enemies/large/LargeEnemyKinds.h"
#include "game/enemies/large/NPCKnight.h"
#include "game/enemies/large/NPCMeleeWeapon.h"
#include "game/enemies/large/SpecialAttackHandlers.h"
#include "game/enemies/large/SpecialMovementHandlers.h"
#include "game/enemies/large/Wreckage.h"

// The entries are in alphabetical order, which makes a gap easy to spot. Base classes such as
// AttackableLargeEnemy and BehaviourHandlerNPCKnightWeaponBase have entries of their own beside
// the classes derived from them. A new class needs its header included above and its own line
// here, since nothing in this function finds classes by itself.
void RegisterLargeEnemyClasses() {
    ClassRegistry::Add<AttackableAshcolossus>();
    ClassRegistry::Add<AttackableGargantuanMawbeast>();
    ClassRegistry::Add<AttackableLargeEnemy>();
    ClassRegistry::Add<AttackablePyrewing>();
    ClassRegistry::Add<AttackableXalvorn>();
    ClassRegistry::Add<BehaviourHandlerBombAttack>();
    ClassRegistry::Add<BehaviourHandlerDestructibleWeapon>();
    ClassRegistry::Add<BehaviourHandlerFaceTargetAttackPlusExtraAnimationObj>();
    ClassRegistry::Add<BehaviourHandlerFaceTargetAttackWithLanding>();
    ClassRegistry::Add<BehaviourHandlerMovementHoverToLand>();
    ClassRegistry::Add<BehaviourHandlerMovementXalvorn>();
    ClassRegistry::Add<BehaviourHandlerNPCKnightCannon>();
    ClassRegistry::Add<BehaviourHandlerNPCKnightGun>();
    ClassRegistry::Add<BehaviourHandlerNPCKnightWeaponBase>();
    ClassRegistry::Add<GrindhulkSaw>();
    ClassRegistry::Add<NPCKnight>();
    ClassRegistry::Add<NPCMeleeWeapon>();
    ClassRegistry::Add<Wreckage>();
}
