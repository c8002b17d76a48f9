#pragma once

#include "engine/scene/Component.h"

// Keeps a gesture's picture where the player must touch to aim at its parent: a finger aims above itself, by as much
// as suits the screen, and a mouse aims where it points.
class TutorialAimingHand final : public Component {
public:
    static void Describe(Fields<TutorialAimingHand>& f);

    void OnLateFrame(float dt) override;
};
