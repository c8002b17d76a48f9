#pragma once

#include "engine/math/Curve.h"
#include "game/foundation/runtime/ZRPoolable.h"

class Renderer;

// The flash of the shield's field where a blocked shot strikes. Its y points along the field's normal.
class ShieldImpactEffect final : public ZRPoolable {
public:
    static void Describe(Fields<ShieldImpactEffect>& f);

    void OnAllocFromPool() override;
    void OnFrame(float dt) override;

private:
    void Tint();

    ColorGradient ColorGrad;
    float Duration = 0.3f;  // seconds

    float m_timer = 0;  // 0 to 1
    Ref<Renderer> m_meshRenderer;
};
