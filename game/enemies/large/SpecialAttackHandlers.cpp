#include "game/enemies/large/SpecialAttackHandlers.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Routine.h"
#include "game/combat/AttackableDestructibleBodyPart.h"
#include "game/enemies/NPCMissileLauncher.h"
#include "game/enemies/NPCWeapon.h"
#include "game/enemies/large/AttackableLargeEnemy.h"
#include "game/enemies/large/SpecialMovementHandlers.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/mission/scripting/WaypointCommand.h"

void BehaviourHandlerBombAttack::Describe(Fields<BehaviourHandlerBombAttack>& f) {
    f.Base<BehaviourHandlerAttack>();
    FIELD(MaxYAngle);
    FIELD(MaxRange);
    FIELD(MinRange);
    FIELD(MinHeight);
    FIELD(BombLaunchTransforms);
}

void BehaviourHandlerBombAttack::Init() {
    BehaviourHandlerAttack::Init();
    SceneUtil::SetActive(BombLaunchTransforms, true);
    UnusedBombLaunchTransform = BombLaunchTransforms;
    std::erase(UnusedBombLaunchTransform, nullptr);
    if (!Weapon) return;
    if (Weapon->ShotLaunchDataList.empty()) Weapon->ShotLaunchDataList.emplace_back();
    m_shot = Weapon->OnShoot.Listen([this] { OnBombLaunched(); });
}

void BehaviourHandlerBombAttack::Update_Attacking(float) {
    if (!IsReadyToShoot()) return;
    SelectTarget();
    if (!WeaponCanFire() || UnusedBombLaunchTransform.empty()) return;
    const auto bomb =
        UnusedBombLaunchTransform.begin() + SharedRandom::Range(0, static_cast<int>(UnusedBombLaunchTransform.size()));
    if (!IsInPosition(**bomb)) return;

    Weapon->ShotLaunchDataList.front().LaunchTransform = *bomb;
    UnusedBombLaunchTransform.erase(bomb);
    Weapon->Fire();
    if (CountBurst()) OnFinishShooting();
}

bool BehaviourHandlerBombAttack::IsInPosition(const SceneObject& bomb) const {
    const Vec3 aimPoint = AimPointOn(*Target());
    const Vec3 way = Math::ProjectOnPlane(aimPoint - Object().Position(), Math::kUp);
    const float range = glm::length(way);
    return bomb.Position().y - aimPoint.y > MinHeight && range > MinRange && range < MaxRange &&
           Math::Angle(Math::ProjectOnPlane(Object().Forward(), Math::kUp), way) < MaxYAngle;
}

void BehaviourHandlerBombAttack::OnBombLaunched() {
    SceneUtil::SetActive(Weapon->ShotLaunchDataList.front().LaunchTransform, false);
}

void BehaviourHandlerFaceTargetAttackPlusExtraAnimationObj::Describe(
    Fields<BehaviourHandlerFaceTargetAttackPlusExtraAnimationObj>& f) {
    f.Base<BehaviourHandlerFaceTargetAttack>();
    FIELD(m_anim);
    FIELD(m_delayOnExtraAnim);
    OPERATION(OnAnimFinished);
}

void BehaviourHandlerFaceTargetAttackPlusExtraAnimationObj::Init() {
    BehaviourHandlerFaceTargetAttack::Init();
    OnAnimFinished();
}

void BehaviourHandlerFaceTargetAttackPlusExtraAnimationObj::UnInit() {
    BehaviourHandlerFaceTargetAttack::UnInit();
    OnAnimFinished();
}

void BehaviourHandlerFaceTargetAttackPlusExtraAnimationObj::OnBeginAttackAnim() {
    m_eAnimState = EAnimState::Active;
    StartRoutine(PlayBothClips());
}

Routine BehaviourHandlerFaceTargetAttackPlusExtraAnimationObj::PlayBothClips() {
    if (m_delayOnExtraAnim < 0) {
        PlayExtraAnim();
        co_await Wait::Seconds(-m_delayOnExtraAnim);
    }
    m_Animator->SetTrigger(AnimTrigger);
    if (m_delayOnExtraAnim > 0) co_await Wait::Seconds(m_delayOnExtraAnim);
    if (m_delayOnExtraAnim >= 0) PlayExtraAnim();
}

void BehaviourHandlerFaceTargetAttackPlusExtraAnimationObj::PlayExtraAnim() {
    if (!m_anim) return;
    m_anim->Object().SetActive(true);
    m_anim->Restart();
}

void BehaviourHandlerFaceTargetAttackPlusExtraAnimationObj::OnAnimFinished() {
    if (m_anim) m_anim->Object().SetActive(false);
}

void BehaviourHandlerFaceTargetAttackPlusExtraAnimationObj::OnAttackAnimFinished() {
    BehaviourHandlerFaceTargetAttack::OnAttackAnimFinished();
    OnAnimFinished();
}

void BehaviourHandlerFaceTargetAttackPlusExtraAnimationObj::OnSecondaryAttackAnimFinished() {
    BehaviourHandlerFaceTargetAttack::OnSecondaryAttackAnimFinished();
    OnAnimFinished();
}

void BehaviourHandlerFaceTargetAttackPlusExtraAnimationObj::OnTertiaryAttackAnimFinished() {
    BehaviourHandlerFaceTargetAttack::OnTertiaryAttackAnimFinished();
    OnAnimFinished();
}

void BehaviourHandlerFaceTargetAttackPlusExtraAnimationObj::OnQuaternaryAttackAnimFinished() {
    BehaviourHandlerFaceTargetAttack::OnQuaternaryAttackAnimFinished();
    OnAnimFinished();
}

void BehaviourHandlerFaceTargetAttackWithLanding::Describe(Fields<BehaviourHandlerFaceTargetAttackWithLanding>& f) {
    f.Base<BehaviourHandlerFaceTargetAttack>();
    FIELD(m_movementBH);
    FIELD(m_rayCastOriginOffset);
}

void BehaviourHandlerFaceTargetAttackWithLanding::UnInit() {
    BehaviourHandlerFaceTargetAttack::UnInit();
    m_needToReEnableMovementAtEndOfTakeOffAnim = false;
}

void BehaviourHandlerFaceTargetAttackWithLanding::OnBeginAttack() {
    constexpr float kLongestDrop = 50000;  // metres
    if (!m_movementBH) return;
    const Ray down{m_movementBH->FlyingPosition() + m_rayCastOriginOffset, -Math::kUp};
    if (const auto ground = Physics::Raycast(down, kLongestDrop, LayerHelper::TerrainAlignmentLayerMask()))
        m_movementBH->SetDistanceToGround(ground->distance - m_rayCastOriginOffset.y);
}

void BehaviourHandlerFaceTargetAttackWithLanding::OnFinishShooting() {
    BehaviourHandlerFaceTargetAttack::OnFinishShooting();
    m_needToReEnableMovementAtEndOfTakeOffAnim = true;
}

void BehaviourHandlerFaceTargetAttackWithLanding::Process_PreparingAttacking() {
    BehaviourHandlerFaceTargetAttack::Process_PreparingAttacking();
    if (!m_needToReEnableMovementAtEndOfTakeOffAnim || !m_movementBH || m_movementBH->Height() != 0) return;
    // A duel has switched the movement off for a reason: the unit would fly out of it.
    const auto* large = m_Attackable ? m_Attackable->As<AttackableLargeEnemy>() : nullptr;
    if (!large || !large->IsInMelee()) m_movementBH->SetEnabled(true);
}

void BehaviourHandlerDestructibleWeapon::Describe(Fields<BehaviourHandlerDestructibleWeapon>& f) {
    f.Base<BehaviourHandlerBase>();
    FIELD(m_bodyPartID);
    FIELD(WeaponType);
    FIELD(m_bodyPart);
    FIELD(m_missileLauncher);
    FIELD(m_genericWeapon);
}

void BehaviourHandlerDestructibleWeapon::Init() {
    BehaviourHandlerBase::Init();
    m_destroyed = false;
    if (m_genericWeapon) m_genericWeapon->SetEnabled(true);
}

void BehaviourHandlerDestructibleWeapon::ProcessCommand(const WaypointCommand& command) {
    if (m_destroyed) return;
    BehaviourHandlerBase::ProcessCommand(command);
    if (command.eWaypointCommand == EWPCommand::ToggleDestructibleBodyPart) {
        if (m_bodyPart && command.fCommandParam == static_cast<float>(m_bodyPartID))
            m_bodyPart->EnableDamage(command.bCommandObjParam);
        return;
    }
    if (command.eWaypointCommand != BehaviourHandlerAttack::GetEWPCommandForWeaponType(WeaponType)) return;
    if (m_missileLauncher) return m_missileLauncher->SetAttackTimes(Math::RoundToInt(command.fCommandParam));
    if (m_genericWeapon) m_genericWeapon->ProcessCommand(command);
}

void BehaviourHandlerDestructibleWeapon::FlagAsDestroyed() {
    m_destroyed = true;
    if (m_missileLauncher) return m_missileLauncher->CancelAttack();
    if (m_genericWeapon) m_genericWeapon->SetEnabled(false);
}
