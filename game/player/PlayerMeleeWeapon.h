#pragma once

#include "engine/scene/Component.h"

class Animator;

// The blade or fist on a knight's left arm.
class PlayerMeleeWeapon final : public Component {
public:
    static void Describe(Fields<PlayerMeleeWeapon>& f);

    Animator* GetPowerFistAnimatorComponent() const;  // null for a blade

private:
    Ref<Animator> m_PowerFistAnimator;
};
