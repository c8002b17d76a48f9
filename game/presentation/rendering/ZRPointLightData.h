#pragma once

#include "engine/core/Ref.h"
#include "engine/math/Color.h"
#include "engine/math/Math.h"

template <class T>
class Fields;

// One moving light, as ZRLightManager hands it to the shaders. Its light goes out with it; a copy is another light.
struct ZRPointLightData : Referable {
    static void Describe(Fields<ZRPointLightData>& f);

    ZRPointLightData() = default;
    ZRPointLightData(const ZRPointLightData& other) : Referable() { *this = other; }
    ZRPointLightData& operator=(const ZRPointLightData& other);

    Vec3 vPos;  // in the world
    Color color = Color::White();
    float fIntensity = 1;
    float fAtten = 1;  // metres at which it has fallen to a fifth
    Vec3 vCol;         // colour times intensity, written by the manager
};
