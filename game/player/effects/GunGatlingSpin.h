#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class Renderer;

// Spins a bundle of barrels, with a blur that turns the other way and thickens with the speed.
class GunGatlingSpin final : public Component {
public:
    static void Describe(Fields<GunGatlingSpin>& f);

    void Spin(float fTimeStep);  // in every frame in which it is driven; it runs down in the others

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    Ref<SceneObject> m_barrel;
    Ref<SceneObject> m_blurredOverlay;
    Ref<Renderer> m_blurredOverlayRenderer;
    float m_accelRate = 8;  // share of the top speed, per second
    float m_decelRate = 2;
    float m_topSpeed = 1200;  // degrees per second

    float m_speed = 0;  // 0 to 1
    float m_angle = 0;  // degrees
    bool m_isSpinning = false;
    Quat m_barrelAtRest, m_overlayAtRest;
};
