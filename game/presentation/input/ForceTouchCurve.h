#pragma once

template <class T>
class Fields;

// How the pressure of a touch becomes an effect from 0 to 1: nothing in a dead zone, then three straight pieces.
struct ForceTouchCurve {
    static constexpr float LowCurveYFraction = 0.1f;  // the effect at the two bends
    static constexpr float HighCurveYFraction = 0.9f;

    static void Describe(Fields<ForceTouchCurve>& f);
    float Evaluate(float force) const;

    float DeadzoneForce = 0.2f;
    float LowCurveXFraction = 0.12f;  // where the bends are, between the dead zone and MaxForce
    float HighCurveXFraction = 0.66f;
    float MaxForce = 4.8f;
};
