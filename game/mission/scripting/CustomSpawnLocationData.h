#pragma once

#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// A row of places across a carrier, where infantry waits and from where it jumps out along the object's +z.
class CustomSpawnLocationData final : public Component {
public:
    static void Describe(Fields<CustomSpawnLocationData>& f);

    int SlotOf(int unitNumber) const { return iSpawnPoints == 0 ? unitNumber : unitNumber % iSpawnPoints; }
    Vec3 GetWorldPositionOfSpawnLocation(int index) const;
    Vec3 GetWorldPositionOfJumpEndLocation(int index) const;
    void SetAmountOfSpawnPoints(int count) { iSpawnPoints = count; }

    int iID = 0;
    float fWidth = 4;  // metres
    int iSpawnPoints = 4;
    float fJumpDistance = 5;     // metres
    float fJumpHeight = 2;       // metres of the jump's end above the place
    float fJumpTime = 1;         // seconds
    float fZoffsetMin = -2;      // metres
    float fZoffsetMax = 2;       // metres
    float fMinMoveDelay = 0.4f;  // seconds before a unit jumps
    float fMaxMoveDelay = 0.6f;
    float fVehicleUnitArmorBuff = 0;
    Curve aJumpHeightCurve;
};
