#pragma once

#include "engine/math/Math.h"

class SceneObject;

// Turns a walker, a soldier or a vehicle about its vertical, to face `direction`. `fullLock` is how far it turns in
// this step, in degrees, when it is 45 degrees off course. Nearer to it the turn is gentle, so that nobody weaves;
// further off it grows up to the square of `mostLock`.
void SteerTowards(SceneObject& body, Vec3 direction, float fullLock, float mostLock = 1);
