#pragma once

#include <array>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// Lets a cable of six links sag between two moving points. Each link lies along its own x.
class LightningCannonCable final : public Component {
public:
    static constexpr int k_numPoints = 6;

    static void Describe(Fields<LightningCannonCable>& f);

    void OnLateFrame(float dt) override;

private:
    Ref<SceneObject> m_firstPoint;
    Ref<SceneObject> m_targetPoint;
    Vec3 m_firstPointOffset;  // metres along the first point's axes, added
    Vec3 m_finalPointOffset;  // along the target's, subtracted
    std::array<Ref<SceneObject>, k_numPoints> m_controlPointsOnCurve;
};
