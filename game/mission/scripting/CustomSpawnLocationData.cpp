/*
 * Lists the stored fields of a carrier's spawn row and works out where its units stand and where
 * their jumps end.
 */
#include "game/mission/scripting/CustomSpawnLocationData.h"

#include "engine/data/Fields.h"

void CustomSpawnLocationData::Describe(Fields<CustomSpawnLocationData>& f) {
    f.Base<Component>();
    FIELD(iID);
    FIELD(fWidth);
    FIELD(iSpawnPoints);
    FIELD(fJumpDistance);
    FIELD(fJumpHeight);
    FIELD(fJumpTime);
    FIELD(fZoffsetMin);
    FIELD(fZoffsetMax);
    FIELD(fMinMoveDelay);
    FIELD(fMaxMoveDelay);
    FIELD(fVehicleUnitArmorBuff);
    FIELD(aJumpHeightCurve);
}

Vec3 CustomSpawnLocationData::GetWorldPositionOfSpawnLocation(int index) const {
    // At least one slot, so that a count of 0 doesn't divide by zero.
    const float slotWidth = fWidth / std::max(1, iSpawnPoints);
    // Takes the middle of the slot: with a width of 4 and 4 points, index 0 lies at -1.5 and index
    // 3 at +1.5.
    return Object().Position() + Object().Right() * (slotWidth * (index + 0.5f) - fWidth / 2);
}

Vec3 CustomSpawnLocationData::GetWorldPositionOfJumpEndLocation(int index) const {
    return GetWorldPositionOfSpawnLocation(index) + Object().Forward() * fJumpDistance + Math::kUp * fJumpHeight;
}
