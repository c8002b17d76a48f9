#pragma once

#include <string>

#include "game/mission/scripting/WaypointCommand.h"
#include "game/player/EPlayerMovementSpeed.h"

// A command on the walker's path: a direction, a pace, or a trigger for its animator.
struct PlayerCommand : WaypointCommand {
    PlayerCommand(EWPCommand kind, float param, EPlayerMovementSpeed speed, std::string trigger)
        : WaypointCommand(kind, param), m_movementSpeed(speed), m_animTrigger(std::move(trigger)) {}

    EPlayerMovementSpeed MovementSpeed() const { return m_movementSpeed; }
    const std::string& AnimTrigger() const { return m_animTrigger; }

private:
    EPlayerMovementSpeed m_movementSpeed;
    std::string m_animTrigger;
};
