#include "game/player/PlayerMovement.h"

#include <utility>

#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "game/combat/Steering.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/score/ScoreData.h"
#include "game/player/Player.h"
#include "game/player/PlayerWeaponControl.h"

namespace player_movement {

constexpr float c_fSteeringTargetDistFowards = 5;  // metres ahead on the path
constexpr float kFastestTurn = 250;                // degrees per second
constexpr float kPaceChangeRate = 1.5f;            // share of the difference, per second

struct Pace {
    float walkValue;
    float animSpeed;
};

Pace PaceOf(EPlayerMovementSpeed speed) {
    switch (speed) {
    case EPlayerMovementSpeed::SlowWalk: return {0.5f, 0.5f};
    case EPlayerMovementSpeed::Walk: return {0.5f, 0.75f};
    case EPlayerMovementSpeed::Run: return {1, 1};
    case EPlayerMovementSpeed::Sprint: return {1, 1.5f};
    case EPlayerMovementSpeed::Pause: return {0, 1};
    case EPlayerMovementSpeed::Unpause: break;  // never in force
    }
    return {3, 3};
}

}  // namespace player_movement

float PlayerMovement::GetWalkSpeedValue(EPlayerMovementSpeed eSpd) { return player_movement::PaceOf(eSpd).walkValue; }

float PlayerMovement::GetAnimSpeedValue(EPlayerMovementSpeed eSpd) { return player_movement::PaceOf(eSpd).animSpeed; }

bool PlayerMovement::IsMovingQuickly() const {
    using enum EPlayerMovementSpeed;
    return m_Speed == Run || m_Speed == Sprint || m_Speed == Unpause;
}

void PlayerMovement::RequestSpeed(EPlayerMovementSpeed eSpd) {
    using enum EPlayerMovementSpeed;
    // The latest order replaces one that waits, be it for the fingers or for the end of the shooting.
    m_bPreparingMoveOn = m_bWaitingToStopShootingToResumeSpeed = false;
    // In the frame in which the walker sets off nothing has to wait.
    const bool mustWait = eSpd != Pause && m_Speed == Pause && m_TargetSpeed == Pause;
    m_DelayTargetSpeed = mustWait ? eSpd : Pause;
    if (!mustWait) m_TargetSpeed = eSpd;

    if (eSpd == Pause || !m_standingStillTimerEnabled) return;
    ScoreData::GetInstance().AddPlayerActualStopTime(m_timeStandingStill);
    m_standingStillTimerEnabled = false;
}

void PlayerMovement::SetTimeExpectedToStandStill(float t) {
    ScoreData::GetInstance().AddPlayerExpectedStopTime(t);
    m_timeStandingStill = 0;
    m_standingStillTimerEnabled = true;
}

void PlayerMovement::Process(float fTimeStep) {
    TakeTargetSpeed();
    const Player::EPlayerState state = m_Player.GetState();
    if (state != Player::EPlayerState::Dead) CountDownToMoveOn(fTimeStep);
    if (state != Player::EPlayerState::Dead && state != Player::EPlayerState::Melee) Walk(fTimeStep);

    if (m_bWaitingToStopShootingToResumeSpeed && Player::WeaponController().State() == WeaponControlState::Idle)
        RequestSpeed(EPlayerMovementSpeed::Unpause);
    if (m_standingStillTimerEnabled && m_Speed == EPlayerMovementSpeed::Pause) m_timeStandingStill += fTimeStep;
}

void PlayerMovement::TakeTargetSpeed() {
    if (m_TargetSpeed == EPlayerMovementSpeed::Unpause) m_TargetSpeed = m_PrevSpeed;
    m_Speed = m_TargetSpeed;
    if (m_Speed != EPlayerMovementSpeed::Pause) m_PrevSpeed = m_Speed;
}

void PlayerMovement::CountDownToMoveOn(float dt) {
    using enum EPlayerMovementSpeed;
    if (!m_bPreparingMoveOn) {
        m_bPreparingMoveOn =
            m_DelayTargetSpeed != Pause && m_Speed == Pause && Player::InputController().AllTouchesLost();
        m_fDelayTargetSpeedEnableTimer = 0;
        return;
    }
    m_fDelayTargetSpeedEnableTimer += dt;
    if (m_fDelayTargetSpeedEnableTimer < m_Player.m_UnPauseDelay) return;
    m_TargetSpeed = std::exchange(m_DelayTargetSpeed, Pause);
    m_bPreparingMoveOn = false;
}

void PlayerMovement::Walk(float dt) {
    using namespace player_movement;
    if (!m_Player.GetSpline()) return;
    SceneObject& body = m_Player.Object();

    const Vec3 course = Math::Normalized(m_Player.GetSplinePosition(c_fSteeringTargetDistFowards) - body.Position());
    SteerTowards(body, course * m_fDirectionMultiplier, kFastestTurn * dt);

    const Pace pace = PaceOf(m_Speed);
    const float change = pace.walkValue == 0 ? 1 : kPaceChangeRate * dt;
    m_fCurWalkSpeed = Math::Lerp(m_fCurWalkSpeed, pace.walkValue, change);
    m_fCurAnimSpeed = Math::Lerp(m_fCurAnimSpeed, pace.animSpeed, change);
    if (Animator* animator = m_Player.GetAnimator()) {
        const bool inCutscene = m_Player.GetState() != Player::EPlayerState::Normal;
        animator->speed = inCutscene ? 1 : m_fCurAnimSpeed;
        animator->SetFloat("WalkSpeed", m_fCurWalkSpeed * m_fDirectionMultiplier);
    }

    const Vec3 position = body.Position();
    body.SetPosition({position.x, m_Player.GetSplinePosition(0).y, position.z});
}

void PlayerMovement::PlaceOnSpline(int iStartPoint) {
    const GameSpline* path = m_Player.GetSpline();
    if (!path) return;
    const GameSplineSample start = path->SampleAtPoint(path->ControlPointToRealPoint(iStartPoint));
    m_Player.Object().SetPlace(start.vPos, Math::LookRotation({start.vDir.x, 0, start.vDir.z}));
}

void PlayerMovement::OnDeath() {
    m_Speed = m_TargetSpeed = EPlayerMovementSpeed::Pause;
    m_fCurAnimSpeed = 1;
    Animator* animator = m_Player.GetAnimator();
    if (!animator) return;
    animator->speed = 1;
    animator->SetTrigger("Dead");
}
