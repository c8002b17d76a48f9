#pragma once

#include "engine/math/Math.h"

class SceneObject;

// Turns the two joints above `end`, a hip and a knee or a shoulder and an elbow, so that `end` comes to a place in the
// world or as near as it can. The limb bends the way it is already bent. With a `weight` below 1 they turn part of the
// way.
void ReachFor(SceneObject& end, Vec3 place, float weight = 1);
