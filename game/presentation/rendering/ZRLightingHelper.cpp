/*
 * Puts a scene's lights into their playing state as soon as the component is created, then takes
 * shadows away from the game light and from the listed casters. The object references may be left
 * empty: a missing game light or probe group is passed over.
 */
#include "game/presentation/rendering/ZRLightingHelper.h"

#include "engine/data/Fields.h"
#include "engine/render/BakedLight.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/SceneUtil.h"

void ZRLightingHelper::Describe(Fields<ZRLightingHelper>& f) {
    f.Base<Component>();
    FIELD(m_probes);
    FIELD(m_gameLight);
    FIELD(m_bakedLights);
    FIELD(m_excludeFromLightmapBake);
    FIELD(m_excludeFromLightprobeBake);
    FIELD(m_bakedShadowCasters);
}

void ZRLightingHelper::OnCreated() {
    SetMode(ZRLightingHelperMode::Game);
    // The object may be set and still carry no Light, so both are tested before the light's
    // settings are forced over the authored ones.
    if (Light* light = m_gameLight ? m_gameLight->Get<Light>() : nullptr) {
        light->intensity = 1;
        light->shadows = false;
    }
    // Entries of the list can be empty references, and those are skipped.
    for (Renderer* caster : m_bakedShadowCasters)
        if (caster) caster->castShadows = false;
}

void ZRLightingHelper::SetMode(ZRLightingHelperMode mode) {
    SceneUtil::SetActive(m_gameLight, mode == ZRLightingHelperMode::Game);
    SceneUtil::SetActive(m_bakedLights, true);
    SceneUtil::SetActive(m_excludeFromLightmapBake, false);
    SceneUtil::SetActive(m_excludeFromLightprobeBake, true);
    if (m_probes) m_probes->Object().SetActive(true);
}

ZRLightingHelperMode ZRLightingHelper::GetMode() const {
    const bool baking = m_bakedLights && m_bakedLights->IsActiveInHierarchy();
    return baking ? ZRLightingHelperMode::BakeLightmaps : ZRLightingHelperMode::Game;
}
