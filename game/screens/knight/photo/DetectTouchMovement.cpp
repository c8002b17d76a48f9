/*
 * Turns the two active touches of a frame into pinch and twist values, by comparing where the
 * fingers are with where their deltas say they were. The results are static, so all callers share
 * those of the latest call.
 */
#include "game/screens/knight/photo/DetectTouchMovement.h"

#include <array>
#include <cmath>

#include "engine/input/Input.h"
#include "engine/math/Math.h"

namespace detect_touch_movement {

// Counter-clockwise from the x axis, 0 up to 360.
float AngleBetween(Vec2 from, Vec2 to) {
    const Vec2 way = to - from;
    if (way == Vec2()) return 0;
    const float degrees = glm::degrees(std::atan2(way.y, way.x));
    return degrees < 0 ? degrees + 360 : degrees;
}

}  // namespace detect_touch_movement

void DetectTouchMovement::Calculate() {
    // Cleared first, so that every early return below reports no gesture.
    turnAngleDelta = turnAngle = pinchDistanceDelta = pinchDistance = 0;

    std::array<const Touch*, 2> fingers{};
    size_t count = 0;
    bool moved = false;
    for (const Touch& touch : Input::Touches()) {
        if (touch.IsOver()) continue;
        // A third active finger cancels the gesture; touches that are over don't count.
        if (count == fingers.size()) return;
        fingers[count++] = &touch;
        moved |= touch.phase == TouchPhase::Moved;
    }
    if (count != fingers.size() || !moved) return;

    const Vec2 a = fingers[0]->position, b = fingers[1]->position;
    const Vec2 oldA = a - fingers[0]->delta, oldB = b - fingers[1]->delta;
    const float pinched = glm::distance(a, b) - glm::distance(oldA, oldB);
    if (std::abs(pinched) > minPinchDistance) {
        pinchDistance = glm::distance(a, b);
        pinchDistanceDelta = pinched * pinchRatio;
    }
    const float angle = detect_touch_movement::AngleBetween(a, b);
    // Takes the short way round: from 350 to 10 degrees is a turn of 20, not -340.
    const float turned = Math::DeltaAngle(detect_touch_movement::AngleBetween(oldA, oldB), angle);
    if (std::abs(turned) > minTurnAngle) {
        turnAngle = angle;
        turnAngleDelta = turned * pinchTurnRatio;
    }
}
