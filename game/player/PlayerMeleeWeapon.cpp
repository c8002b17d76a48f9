#include "game/player/PlayerMeleeWeapon.h"

#include "engine/animation/Animator.h"
#include "engine/data/Fields.h"

void PlayerMeleeWeapon::Describe(Fields<PlayerMeleeWeapon>& f) {
    f.Base<Component>();
    FIELD(m_PowerFistAnimator);
}

Animator* PlayerMeleeWeapon::GetPowerFistAnimatorComponent() const { return m_PowerFistAnimator; }
