#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class UIRect;

// A glow behind a panel, which moves and grows with it.
class WargearStatPanelGlow final : public Component {
public:
    static void Describe(Fields<WargearStatPanelGlow>& f);

    void OnLoaded() override;
    void OnLateFrame(float dt) override;

private:
    Ref<UIRect> m_target;
    Vec2 m_offset;  // from the target's pivot, in its own units

    Vec3 m_lastPosition{-999};  // so that the first frame always places it
    float m_lastHeight = -999;
    float m_extraHeight = 0;  // canvas units, beyond the target's
};
