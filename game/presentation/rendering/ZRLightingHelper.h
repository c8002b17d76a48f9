#pragma once

#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"

class LightProbeGroup;
class Renderer;

enum class ZRLightingHelperMode { Game, BakeLightmaps };
ENUM_NAMES(ZRLightingHelperMode, Game, BakeLightmaps);

// Switches a scene between the lights that it is baked with and those that it is played with.
class ZRLightingHelper final : public Component {
public:
    static void Describe(Fields<ZRLightingHelper>& f);

    void SetMode(ZRLightingHelperMode mode);
    ZRLightingHelperMode GetMode() const;
    void RebuildBakedShadowCastingObjList() {}

    void OnCreated() override;

    Ref<LightProbeGroup> m_probes;
    Ref<SceneObject> m_gameLight;
    Ref<SceneObject> m_bakedLights;
    Ref<SceneObject> m_excludeFromLightmapBake;
    Ref<SceneObject> m_excludeFromLightprobeBake;
    std::vector<Ref<Renderer>> m_bakedShadowCasters;  // their shadows are in the lightmaps already
};
