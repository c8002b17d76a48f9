#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class ParticleEmitter;

// Throws its children, which are rigid bodies, upwards from its own place, one after the other and for ever. Each
// shrinks away just before its next turn.
class DebrisFountain final : public Component {
public:
    static void Describe(Fields<DebrisFountain>& f);

    void OnFrame(float dt) override;

private:
    void Throw(SceneObject& piece);

    float m_interval = 0.6f;      // seconds
    Vec2 m_speed{9, 13};          // metres a second, least and most
    float m_spread = 0.3f;        // sideways speed as a share of the upward
    Ref<ParticleEmitter> m_puff;  // played at each throw

    int m_next = 0;
    float m_untilThrow = 0;
};
