#pragma once

#include "engine/math/Math.h"

struct GameSplineSample {
    Vec3 vPos;  // both in the world
    Vec3 vDir;
};

// A path that the knight walks. Without control points it runs straight along the world's z.
class GameSpline {
public:
    GameSplineSample SampleAtDistance(float distance) const { return {Math::kForward * distance, Math::kForward}; }
};

// How far along its path the knight has come.
class GameSplineTracker {
public:
    void Update(Vec3 position) { m_distance = position.z; }
    float GetDistance() const { return m_distance; }  // metres

private:
    float m_distance = 0;
};
