#pragma once

#include "game/player/EPlayerMovementSpeed.h"

class Player;

// Takes the walker along its path: keeps its pace, steers it and times the stops that are scored. It is the walking
// clips that carry it forward; this only sets their blend and their speed.
class PlayerMovement {
public:
    explicit PlayerMovement(Player& player) : m_Player(player) {}

    void Process(float fTimeStep);
    void PlaceOnSpline(int iStartPoint);
    void OnDeath();

    // A walker that stands sets off only when every finger has been lifted, so that no target is lost in mid-aim.
    void RequestSpeed(EPlayerMovementSpeed eSpd);
    void SetDirection(float dir) { m_fDirectionMultiplier = dir; }  // 1 forwards, -1 backwards
    EPlayerMovementSpeed GetSpeed() const { return m_Speed; }
    bool IsMovingQuickly() const;

    void SetWaitingToStopShootingToResumeSpeed() { m_bWaitingToStopShootingToResumeSpeed = true; }
    void SetTimeExpectedToStandStill(float t);  // begins a scored stop, which the next order to move ends

    static float GetWalkSpeedValue(EPlayerMovementSpeed eSpd);  // the graph's "WalkSpeed"
    static float GetAnimSpeedValue(EPlayerMovementSpeed eSpd);  // how fast the clips play

private:
    void TakeTargetSpeed();
    void CountDownToMoveOn(float dt);
    void Walk(float dt);

    Player& m_Player;
    EPlayerMovementSpeed m_Speed = EPlayerMovementSpeed::Pause;
    EPlayerMovementSpeed m_TargetSpeed = EPlayerMovementSpeed::Walk;
    EPlayerMovementSpeed m_PrevSpeed = EPlayerMovementSpeed::Pause;
    EPlayerMovementSpeed m_DelayTargetSpeed = EPlayerMovementSpeed::Pause;  // waits for the fingers; Pause for none
    float m_fCurWalkSpeed = 0;
    float m_fCurAnimSpeed = 1;
    float m_fDirectionMultiplier = 1;
    float m_fDelayTargetSpeedEnableTimer = 0;  // seconds since the fingers were lifted
    bool m_bPreparingMoveOn = false;
    bool m_bWaitingToStopShootingToResumeSpeed = false;
    float m_timeStandingStill = 0;  // seconds
    bool m_standingStillTimerEnabled = false;
};
