#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// Magnifies a part of what the camera beside it sees, without turning the camera.
class OffCenterProjection final : public Component {
public:
    static void Describe(Fields<OffCenterProjection>& f);
    static constexpr int kStepOrder = 100;  // after whatever sets the field of view

    static Mat4 PerspectiveOffCenter(const Camera& cam, Vec2 vOfs, float fZoom);
    Mat4 GetMatrixForLowResCam(const Camera& cam) const { return PerspectiveOffCenter(cam, {XOfs, YOfs}, Zoom); }

    void OnLateFrame(float) override { Apply(); }
    void Apply();

    float XOfs = 0;  // in widths of the magnified window
    float YOfs = 0;  // in its heights
    float Zoom = 1;
};
