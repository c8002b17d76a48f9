#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class UIRect;

// Moves its object down out of the way of one that grows above it. Both hang by their top from the screen's.
class HUDKeepBelow final : public Component {
public:
    static void Describe(Fields<HUDKeepBelow>& f);

    void OnCreated() override;
    void OnEnabled() override;
    void OnLateFrame(float dt) override;

private:
    void Approach(float furthest);  // canvas units

    Ref<UIRect> m_above;
    float m_gap = 10;  // canvas units

    Vec2 m_home;
};
