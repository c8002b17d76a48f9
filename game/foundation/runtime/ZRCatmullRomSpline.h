#pragma once

#include "engine/math/Math.h"

struct ZRCubicPolynomial {
    // From `x0` at 0 to `x1` at 1, with the slopes `t0` and `t1` there.
    void InitCubicPoly(float x0, float x1, float t0, float t1);
    float Eval(float t) const { return c0 + c1 * t + c2 * (t * t) + c3 * (t * t * t); }

    float c0 = 0, c1 = 0, c2 = 0, c3 = 0;
};

// One segment of a smooth path. It runs from `v1` at 0 to `v2` at 1; the outer two points only shape its slopes.
class ZRCatmullRomSpline {
public:
    void InitCatmullRom(Vec3 v0, Vec3 v1, Vec3 v2, Vec3 v3);
    void InitNonuniformCatmullRom(Vec3 v0, Vec3 v1, Vec3 v2, Vec3 v3, float dt0, float dt1, float dt2);
    void InitCentripetalCR(Vec3 v0, Vec3 v1, Vec3 v2, Vec3 v3);  // no loops or cusps between uneven points

    Vec3 Eval(float fT) const { return {m_px.Eval(fT), m_py.Eval(fT), m_pz.Eval(fT)}; }

private:
    void InitAxes(Vec3 from, Vec3 to, Vec3 fromSlope, Vec3 toSlope);

    ZRCubicPolynomial m_px, m_py, m_pz;
};
