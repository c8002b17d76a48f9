#pragma once

#include "engine/math/Math.h"
#include "game/combat/AttackableObject.h"
#include "game/mission/GameSpline.h"

class PlayerCameraAnimator;

// The player's walker, as the cameras and the loot see it. It does not move by itself: its scene writes its state.
class Player : public AttackableObject {
public:
    enum class EPlayerState { Normal, Melee, Dead, MPCutscene_Intro, MPCutscene_Outro };

    static void Describe(Fields<Player>& f);
    Player() { Friendly = true; }

    bool IsInMeleeMode() const { return m_eState == EPlayerState::Melee; }
    bool IsShootingAllowed() const { return m_eState == EPlayerState::Normal && m_shootingEnabled; }
    bool IsMovingQuickly() const { return m_movingQuickly; }
    bool HasPassedLastCheckpoint() const { return m_passedLastCheckpoint; }
    float InvMeleeTimeScale() const { return 1 / m_meleeTimeScale; }
    AttackableObject* GetMeleeOpponent() const { return m_meleeOpponent; }
    Vec3 GetPosition() const;
    Vec3 GetGunCameraPosition() const;

    Ref<SceneObject> m_GunCameraAttachPoint;
    Ref<PlayerCameraAnimator> m_CameraAnimator;

    EPlayerState m_eState = EPlayerState::Normal;
    const GameSpline* m_CurrentSpline = nullptr;
    GameSplineTracker m_SplineTracker;
    Vec3 m_vLookAtPos;
    Quat m_qFacingDir;
    Ref<AttackableObject> m_meleeOpponent;
    float m_meleeTimeScale = 1;
    bool m_passedLastCheckpoint = false;
    bool m_shootingEnabled = true;
    bool m_movingQuickly = false;
};
