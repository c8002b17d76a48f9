#pragma once

#include "engine/math/Math.h"

// How hard a walker, a soldier or a vehicle turns about the vertical to face `direction`: 1 is full lock to the right.
// It is gentle at small angles, so that nobody weaves. `mostLock` widens or narrows the angle up to which it grows.
float SteeringShare(Vec3 forward, Vec3 direction, float mostLock = 1);
