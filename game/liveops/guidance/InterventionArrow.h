#pragma once

#include "engine/scene/Component.h"
#include "game/foundation/runtime/tweeners/ZRValueTweener.h"

// The arrow with which the front end's guidance points: a pointer that nods at its target, in a ring that turns.
// Unturned, it points down.
class InterventionArrow final : public Component {
public:
    static void Describe(Fields<InterventionArrow>& f);

    // Places are in its parent's space.
    void PointAt(float x, float y);
    void SetPositionAndPointAt(float px, float py, float x, float y);
    void SetRotationAndOffset(float x, float y, float angle, float offset);  // away from the target, in degrees

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    void Turn(float angle) const;

    Ref<SceneObject> m_spikes;
    Ref<SceneObject> m_mask;  // holds the pointer, and is turned
    Ref<SceneObject> m_pointer;
    float m_pointerSpeed = 4;  // nods per second, there or back
    float m_spikeSpeed = 80;   // degrees per second

    ZRValueTweener m_tweener{0, false, false};
    float m_start = 0;  // the pointer's height at rest
};
