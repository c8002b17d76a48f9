#pragma once

#include "engine/scene/Component.h"

class Renderer;

// Makes a barrel glow after it has fired. Heat above 1 shows no brighter, but takes longer to fade.
class GunBarrelHeatGlow final : public Component {
public:
    static void Describe(Fields<GunBarrelHeatGlow>& f);

    void Trigger();

    void OnCreated() override { Show(); }
    void OnFrame(float dt) override;

private:
    void Show();

    Ref<Renderer> m_glow;  // the alpha of its colour is the heat
    float m_heatPerShot = 1;
    float m_heatCap = 1.5f;
    float m_cooldownDuration = 4;  // seconds to lose a heat of 1

    float m_heat = 0;
    float m_targetHeat = 0;  // 0 while it cools
};
