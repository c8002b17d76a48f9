#include "game/foundation/runtime/ZRCatmullRomSpline.h"

#include <cmath>

void ZRCubicPolynomial::InitCubicPoly(float x0, float x1, float t0, float t1) {
    c0 = x0;
    c1 = t0;
    c2 = 3 * x1 - 3 * x0 - 2 * t0 - t1;
    c3 = 2 * x0 - 2 * x1 + t0 + t1;
}

void ZRCatmullRomSpline::InitCatmullRom(Vec3 v0, Vec3 v1, Vec3 v2, Vec3 v3) {
    InitAxes(v1, v2, (v2 - v0) * 0.5f, (v3 - v1) * 0.5f);
}

void ZRCatmullRomSpline::InitNonuniformCatmullRom(Vec3 v0, Vec3 v1, Vec3 v2, Vec3 v3, float dt0, float dt1, float dt2) {
    InitAxes(v1, v2, ((v1 - v0) / dt0 - (v2 - v0) / (dt0 + dt1) + (v2 - v1) / dt1) * dt1,
             ((v2 - v1) / dt1 - (v3 - v1) / (dt1 + dt2) + (v3 - v2) / dt2) * dt1);
}

void ZRCatmullRomSpline::InitCentripetalCR(Vec3 v0, Vec3 v1, Vec3 v2, Vec3 v3) {
    const auto interval = [](Vec3 from, Vec3 to, float whenTheyCoincide) {
        constexpr float kShortest = 0.0001f;
        const float length = std::pow(Math::LengthSquared(to - from), 0.25f);
        return length < kShortest ? whenTheyCoincide : length;
    };
    const float dt1 = interval(v1, v2, 1);
    InitNonuniformCatmullRom(v0, v1, v2, v3, interval(v0, v1, dt1), dt1, interval(v2, v3, dt1));
}

void ZRCatmullRomSpline::InitAxes(Vec3 from, Vec3 to, Vec3 fromSlope, Vec3 toSlope) {
    m_px.InitCubicPoly(from.x, to.x, fromSlope.x, toSlope.x);
    m_py.InitCubicPoly(from.y, to.y, fromSlope.y, toSlope.y);
    m_pz.InitCubicPoly(from.z, to.z, fromSlope.z, toSlope.z);
}
