#pragma once

#include "engine/math/Math.h"
#include "game/enemies/BehaviourHandlerBase.h"

class BehaviourHandlerWaypointSlideMovement;

// Rocks the body of a buggy: it pitches with the speed, rolls with the slide, and rumbles.
class BehaviourHandlerChasisMovement final : public BehaviourHandlerBase {
public:
    static void Describe(Fields<BehaviourHandlerChasisMovement>& f);

    void OnCreated() override;
    void UnInit() override;
    void OnFrame(float dt) override;

private:
    Ref<SceneObject> m_chasisTransform;
    Ref<BehaviourHandlerWaypointSlideMovement> m_movementBehaviour;
    float m_ChasisRollMovementFactor = 2;   // degrees for each degree of slide, at full speed
    float m_ChasisPitchMovementFactor = 1;  // degrees for a speed multiplier that is 1 away from the level one
    float m_RollLimit = 8;                  // degrees
    float m_PitchLimit = 8;                 // degrees
    float m_BlendRate = 6;                  // share of the way to both, per second
    bool m_RollWobble = true;
    float m_Rumble = 0.06f;  // metres

    float m_pitch = 0, m_roll = 0;  // degrees
    Vec3 m_chassisLocalPos;         // at rest
};
