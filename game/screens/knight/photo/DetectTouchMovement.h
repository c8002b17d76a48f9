#pragma once

// Two fingers that twist and pinch. Whoever needs them calls Calculate once a frame, and then reads the four results.
class DetectTouchMovement {
public:
    static constexpr float pinchTurnRatio = 1.5707964f;
    static constexpr float minTurnAngle = 0;  // degrees
    static constexpr float pinchRatio = 1;
    static constexpr float minPinchDistance = 0;  // pixels
    static constexpr float panRatio = 1;
    static constexpr float minPanDistance = 0;  // pixels

    static void Calculate();

    static inline float turnAngleDelta = 0;      // degrees since the last frame, times pinchTurnRatio
    static inline float turnAngle = 0;           // degrees, counter-clockwise from the x axis
    static inline float pinchDistanceDelta = 0;  // pixels since the last frame
    static inline float pinchDistance = 0;       // pixels
};
