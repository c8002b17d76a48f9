#pragma once

#include <span>
#include <vector>

#include "engine/math/Math.h"

// Keeps an upright cylinder around the hostiles and a focus point, and moves it gently enough to aim a camera at.
// Without hostiles, or while the walker runs, it drifts to the focus alone.
class CameraActionTracker {
public:
    void Process(float fTimeStep);
    void Reset() { m_bInitialised = false; }  // the next step jumps to the fight
    // The focus is the walker, or else the cameras' look-towards point.
    void SetIncludePlayer(bool bInclude) { m_bIncludePlayer = bInclude; }

    Vec3 GetTarget() const { return Vec3(m_vCurrentBounds); }
    float GetRadius() const { return m_vCurrentBounds.w; }
    float GetHalfHeight() const { return m_fHalfHeight; }

    // Nearly the smallest circle around the points as seen from above: (x, 0, z, radius).
    static Vec4 ComputeBoundingCircle(std::span<const Vec3> points);

private:
    Vec3 Focus() const;

    std::vector<Vec3> m_Points;  // kept for its memory
    Vec4 m_vBounds;              // centre and radius of the fight
    Vec4 m_vCurrentBounds;       // the same, mixed with the focus
    float m_fHalfHeight = 0;
    float m_fBlendToSpline = 1;  // the share of the focus
    bool m_bInitialised = false;
    bool m_bIncludePlayer = false;
};
