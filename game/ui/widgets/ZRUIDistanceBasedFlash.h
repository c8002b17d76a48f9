#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class Image;

// An image that pulses ever faster as something nears its goal.
class ZRUIDistanceBasedFlash final : public Component {
public:
    enum class FlashFadeDir { Increase, Decrease };

    static void Describe(Fields<ZRUIDistanceBasedFlash>& f);

    void StartFlashing(SceneObject& movingTransform, Vec3 endPos);
    void StopFlashing();

    void OnFrame(float dt) override;

private:
    float m_FlashingRate = 1;  // alpha per second, at the goal
    Ref<Image> m_FlashingImg;

    bool m_isFlashing = false;
    Ref<SceneObject> m_movingTransform;
    Vec3 m_endPosition;
    float m_InitialMagnitudeFromPoint = 0;
    float m_flashTimer = 0;
    FlashFadeDir m_flashDir = FlashFadeDir::Increase;
};
