#pragma once

#include <vector>

#include "engine/core/Signal.h"
#include "game/enemies/BehaviourHandlerFaceTargetAttack.h"

class AttackableDestructibleBodyPart;
class BehaviourHandlerMovementHoverToLand;
class ClipPlayer;
class NPCMissileLauncher;

// Drops the bombs that a flyer is seen to carry, once it is above its target, near enough and heading for it.
class BehaviourHandlerBombAttack final : public BehaviourHandlerAttack {
public:
    static void Describe(Fields<BehaviourHandlerBombAttack>& f);

    void Init() override;  // hangs all bombs up again

private:
    void Update_Attacking(float dt) override;
    bool IsInPosition(const SceneObject& bomb) const;
    void OnBombLaunched();

    float MaxYAngle = 35;  // degrees to either side
    float MaxRange = 30;   // metres over the ground
    float MinRange = 10;   // metres over the ground
    float MinHeight = 5;   // metres above the aim point
    std::vector<Ref<SceneObject>> BombLaunchTransforms;

    std::vector<Ref<SceneObject>> UnusedBombLaunchTransform;
    Subscription m_shot;
};

// A face-target attack that also shows a second object with a clip of its own, before or after the unit's.
class BehaviourHandlerFaceTargetAttackPlusExtraAnimationObj final : public BehaviourHandlerFaceTargetAttack {
public:
    static void Describe(Fields<BehaviourHandlerFaceTargetAttackPlusExtraAnimationObj>& f);

    void Init() override;
    void UnInit() override;
    void OnAnimFinished();  // an event of the extra clip; it and the four below hide its object
    void OnAttackAnimFinished() override;
    void OnSecondaryAttackAnimFinished() override;
    void OnTertiaryAttackAnimFinished() override;
    void OnQuaternaryAttackAnimFinished() override;

private:
    void OnBeginAttackAnim() override;
    Routine PlayBothClips();
    void PlayExtraAnim();

    Ref<ClipPlayer> m_anim;
    float m_delayOnExtraAnim = 0;  // seconds after the unit's clip; below 0, before it
};

// The face-target attack of a flyer whose attack clip brings it down: it measures how far down that is.
class BehaviourHandlerFaceTargetAttackWithLanding final : public BehaviourHandlerFaceTargetAttack {
public:
    static void Describe(Fields<BehaviourHandlerFaceTargetAttackWithLanding>& f);

    void UnInit() override;

private:
    void OnBeginAttack() override;
    void OnFinishShooting() override;
    void Process_PreparingAttacking() override;

    Ref<BehaviourHandlerMovementHoverToLand> m_movementBH;
    Vec3 m_rayCastOriginOffset;

    bool m_needToReEnableMovementAtEndOfTakeOffAnim = false;
};

// A weapon on a part that can be shot off. It passes the commands of its slot to a launcher or to another attack
// handler until then, and lets the level say when the part can be hurt.
class BehaviourHandlerDestructibleWeapon final : public BehaviourHandlerBase {
public:
    static void Describe(Fields<BehaviourHandlerDestructibleWeapon>& f);

    void Init() override;
    void ProcessCommand(const WaypointCommand& command) override;
    void FlagAsDestroyed();

private:
    int m_bodyPartID = 1;  // the number by which commands name the part
    EBHWeaponType WeaponType = EBHWeaponType::Primary;
    Ref<AttackableDestructibleBodyPart> m_bodyPart;
    Ref<NPCMissileLauncher> m_missileLauncher;  // holds over the next
    Ref<BehaviourHandlerAttack> m_genericWeapon;

    bool m_destroyed = false;
};
