#include "game/gamedata/rewards/SupplyDropLight.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

void SupplyDropLight::Describe(Fields<SupplyDropLight>& f) {
    f.Base<Component>();
    FIELD(m_light);
    FIELD(m_eulerAngleWhenNotRotated);
    FIELD(m_eulerAngleWhenRotated);
}

void SupplyDropLight::RotateLight() {
    m_isRotated = !m_isRotated;
    if (m_light) m_light->SetLocalEuler(m_isRotated ? m_eulerAngleWhenRotated : m_eulerAngleWhenNotRotated);
}
