/*
 * Lists the tunable forces and bends as data, and turns a raw force into an effect by
 * interpolating between the bends.
 */
#include "game/presentation/input/ForceTouchCurve.h"

#include "engine/data/Fields.h"

void ForceTouchCurve::Describe(Fields<ForceTouchCurve>& f) {
    FIELD(DeadzoneForce);
    FIELD(LowCurveXFraction);
    FIELD(HighCurveXFraction);
    FIELD(MaxForce);
}

float ForceTouchCurve::Evaluate(float force) const {
    if (force < DeadzoneForce) return 0;
    if (force > MaxForce) return 1;

    const float along = Math::InverseLerp(DeadzoneForce, MaxForce, force);
    const auto between = [&](Vec2 from, Vec2 to) {
        return Math::Lerp(from.y, to.y, Math::InverseLerp(from.x, to.x, along));
    };
    const Vec2 low(LowCurveXFraction, LowCurveYFraction);
    const Vec2 high(HighCurveXFraction, HighCurveYFraction);
    // With the defaults, force 2.5 is 0.5 along, 0.70 of the way between the bends, and gives 0.1
    // + 0.70 * 0.8 = 0.66.
    if (along <= low.x) return between({0, 0}, low);
    return along <= high.x ? between(low, high) : between(high, {1, 1});
}
