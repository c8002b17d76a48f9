#include "game/enemies/large/SpecialMovementHandlers.h"

#include "engine/animation/Animator.h"
#include "engine/data/Fields.h"
#include "game/enemies/AttackableWaypointNPC.h"
#include "game/mission/scripting/WaypointCommandSequencer.h"

void BehaviourHandlerMovementXalvorn::Describe(Fields<BehaviourHandlerMovementXalvorn>& f) {
    f.Base<BehaviourHandlerWaypointMovement>();
    FIELD(m_hoverHeight);
    FIELD(m_moveOnLanding);
    FIELD(m_isPatrolDemon);
    OPERATION(OnAnimationLanded);
    OPERATION(OnAnimationReachedHover);
}

void BehaviourHandlerMovementXalvorn::Init() {
    BehaviourHandlerWaypointMovement::Init();
    SetIgnoreYInDirectionOrentation(true);
}

void BehaviourHandlerMovementXalvorn::UnInit() {
    BehaviourHandlerWaypointMovement::UnInit();
    m_lastGroundPosition.reset();
}

void BehaviourHandlerMovementXalvorn::ProcessCommand(const WaypointCommand& command) {
    BehaviourHandlerWaypointMovement::ProcessCommand(command);
    if (command.eWaypointCommand == EWPCommand::Jump) HandleWaypointCommand_ChangeHoverMode();
}

void BehaviourHandlerMovementXalvorn::HandleWaypointCommand_ChangeHoverMode() {
    if (!m_Animator) return;
    if (m_lastGroundPosition) return m_Animator->SetTrigger("Land");
    m_lastGroundPosition = Object().Position();
    SetTargetSpeedMultiplier(0);
    m_Animator->SetTrigger("FlyOff");
}

void BehaviourHandlerMovementXalvorn::HandleWaypointCommand_SetMovementSpeed(const WaypointCommand& command) {
    BehaviourHandlerWaypointMovement::HandleWaypointCommand_SetMovementSpeed(command);
    ReportFinished(EWPCommand::SetMovementSpeed);
}

void BehaviourHandlerMovementXalvorn::Update_Movement(float dt) {
    BehaviourHandlerWaypointMovement::Update_Movement(dt);
    if (m_lastGroundPosition)
        Object().SetPosition(*m_lastGroundPosition + Math::kUp * m_hoverHeight * m_Animator->GetFloat("Height"));
}

void BehaviourHandlerMovementXalvorn::OnAnimationLanded(int reportToSequencer) {
    m_lastGroundPosition.reset();
    if (m_moveOnLanding) m_TargetSpeedMultiplier = 1;
    if (reportToSequencer == 1) ReportFinished(EWPCommand::Jump);
}

void BehaviourHandlerMovementXalvorn::OnAnimationReachedHover() { ReportFinished(EWPCommand::Jump); }

void BehaviourHandlerMovementXalvorn::OnComingOutOfPause() {
    if (m_isPatrolDemon) m_TargetSpeedMultiplier = 1;
}

void BehaviourHandlerMovementXalvorn::ReportFinished(EWPCommand command) const {
    if (auto* sequence = AttackableWaypNPC ? AttackableWaypNPC->GetWaypointCommandSequencer() : nullptr)
        sequence->OnCurrentWaypointCommandFinished(command);
}

void BehaviourHandlerMovementHoverToLand::Describe(Fields<BehaviourHandlerMovementHoverToLand>& f) {
    f.Base<BehaviourHandlerWaypointMovement>();
    f.Field("m_readyToMove", &BehaviourHandlerMovementHoverToLand::ReadyToMoveAfterAttack);
}

void BehaviourHandlerMovementHoverToLand::UnInit() {
    BehaviourHandlerWaypointMovement::UnInit();
    static_cast<HoverToLandLife&>(*this) = {};
}

float BehaviourHandlerMovementHoverToLand::Height() const { return m_Animator ? m_Animator->GetFloat("Height") : 0; }

Vec3 BehaviourHandlerMovementHoverToLand::FlyingPosition() const {
    return Height() > 0 ? m_lastNormalMovementPosition.value_or(Object().Position()) : Object().Position();
}

void BehaviourHandlerMovementHoverToLand::Update_Movement(float dt) {
    const float height = Height();
    Vec3& flying = m_lastNormalMovementPosition.emplace(FlyingPosition());
    if (height > 0) {
        flying += Math::Normalized(TargetMoveDir) * Speed() * dt;
        Object().SetPosition(flying - Math::kUp * height * m_distanceToGroundFromAttackWaypoint);
    } else {
        BehaviourHandlerWaypointMovement::Update_Movement(dt);
    }
    if (m_TargetSpeedMultiplier == 0 && height < 1 && ReadyToMoveAfterAttack) m_TargetSpeedMultiplier = 1;
}
