#pragma once

#include <optional>

#include "game/enemies/BehaviourHandlerWaypointMovement.h"

enum class EWPCommand;

// The movement of large enemies whose clips say how high they are, by the graph's float "Height".

// A walker with wings. A Jump makes it take off ("FlyOff") and hover on the spot, and the next makes it land ("Land").
class BehaviourHandlerMovementXalvorn final : public BehaviourHandlerWaypointMovement {
public:
    static void Describe(Fields<BehaviourHandlerMovementXalvorn>& f);

    void Init() override;
    void UnInit() override;
    void ProcessCommand(const WaypointCommand& command) override;
    void OnComingOutOfPause() override;

    // Events of its clips. They tell a running command sequence that the Jump is done; the first only when given 1.
    void OnAnimationLanded(int reportToSequencer);
    void OnAnimationReachedHover();

private:
    void Update_Movement(float dt) override;
    void HandleWaypointCommand_SetMovementSpeed(const WaypointCommand& command) override;
    void HandleWaypointCommand_ChangeHoverMode();
    void ReportFinished(EWPCommand command) const;

    float m_hoverHeight = 2;  // metres at a Height of 1
    bool m_moveOnLanding = false;
    bool m_isPatrolDemon = false;  // it also moves on after a pause

    std::optional<Vec3> m_lastGroundPosition;  // where it took off, while it hovers
};

struct HoverToLandLife {
    float m_distanceToGroundFromAttackWaypoint = 0;    // metres
    std::optional<Vec3> m_lastNormalMovementPosition;  // at its flying height
};

// A flyer that comes down to attack: at a Height of 0 it flies its path, and at 1 it is on the ground below.
class BehaviourHandlerMovementHoverToLand final : public BehaviourHandlerWaypointMovement, public HoverToLandLife {
public:
    static void Describe(Fields<BehaviourHandlerMovementHoverToLand>& f);

    void UnInit() override;
    void SetDistanceToGround(float metres) { m_distanceToGroundFromAttackWaypoint = metres; }
    float Height() const;
    Vec3 FlyingPosition() const;  // where it would be, had it not come down

    bool ReadyToMoveAfterAttack = false;  // it sets off again whenever it is halted above the ground

private:
    void Update_Movement(float dt) override;
};
