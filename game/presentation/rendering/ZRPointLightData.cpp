/*
 * Lists a light's authored fields and copies values between lights, leaving the Referable base
 * alone so that references keep pointing at their own light.
 */
#include "game/presentation/rendering/ZRPointLightData.h"

#include "engine/data/Fields.h"

void ZRPointLightData::Describe(Fields<ZRPointLightData>& f) {
    FIELD(vPos);
    FIELD(color);
    FIELD(fIntensity);
    FIELD(fAtten);
}

ZRPointLightData& ZRPointLightData::operator=(const ZRPointLightData& other) {
    vPos = other.vPos;
    color = other.color;
    fIntensity = other.fIntensity;
    fAtten = other.fAtten;
    vCol = other.vCol;
    return *this;
}
