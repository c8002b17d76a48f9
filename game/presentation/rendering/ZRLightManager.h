#pragma once

#include <vector>

#include "engine/scene/Component.h"

struct ZRPointLightData;

// Hands the four longest-burning point lights to the shaders, which light vertices with them. One to a scene.
class ZRLightManager final : public Component {
public:
    static void Describe(Fields<ZRLightManager>& f);

    // Both do nothing in a scene without a manager.
    static void AddLight(ZRPointLightData& light);
    static void RemoveLight(const ZRPointLightData& light);

    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnDestroyed() override;

private:
    static inline Ref<ZRLightManager> s_Instance;

    std::vector<Ref<ZRPointLightData>> m_AllLights;  // in the order in which they came
};
