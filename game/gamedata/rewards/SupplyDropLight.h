#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// Turns the front end's sun so that it shines into the supply-drop hangar, and back.
class SupplyDropLight final : public Component {
public:
    static void Describe(Fields<SupplyDropLight>& f);

    void RotateLight();
    bool IsRotated() const { return m_isRotated; }

private:
    Ref<SceneObject> m_light;
    Vec3 m_eulerAngleWhenNotRotated;  // degrees, local
    Vec3 m_eulerAngleWhenRotated;

    bool m_isRotated = false;
};
