/*
 * Names the four limits as data fields, on top of those of Component.
 */
#include "game/presentation/cameras/FECameraRotationLimits.h"

#include "engine/data/Fields.h"

void FECameraRotationLimits::Describe(Fields<FECameraRotationLimits>& f) {
    f.Base<Component>();
    FIELD(YMin);
    FIELD(YMax);
    FIELD(XMin);
    FIELD(XMax);
}
