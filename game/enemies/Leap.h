#pragma once

#include <optional>

#include "engine/math/Math.h"

class AttackableWaypointNPC;
class SceneObject;

// A leap of a soldier or a giant. Its clip begins with a crouch and ends with a landing, and the body travels in
// between.
struct Leap {
    // To the waypoint after the last that the unit has passed, in the unit's own lane. None from the last.
    static std::optional<Leap> ToNextWaypoint(const AttackableWaypointNPC& unit);

    float Advance(float dt);                            // gives the share of the way that is flown
    void CarryToWaypoint(SceneObject& body, float dt);  // one step, along an arc and turning to where it goes
    bool HasLanded() const { return elapsed >= duration; }

    Vec3 from, to;
    float duration = 1;  // seconds
    float elapsed = 0;
};
