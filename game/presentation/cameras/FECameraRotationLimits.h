#pragma once

#include "engine/scene/Component.h"

// How far the player may drag a camera pivot of the front end, in degrees.
class FECameraRotationLimits final : public Component {
public:
    static void Describe(Fields<FECameraRotationLimits>& f);

    float YMin = -35;  // pitch
    float YMax = 10;
    float XMin = 0;  // yaw; equal values leave it free
    float XMax = 0;
};
