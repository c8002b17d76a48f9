#include "game/player/Player.h"

#include "engine/data/Fields.h"
#include "game/player/PlayerCameraAnimator.h"

void Player::Describe(Fields<Player>& f) {
    f.Base<AttackableObject>();
    FIELD(m_GunCameraAttachPoint);
    FIELD(m_CameraAnimator);
}

Vec3 Player::GetPosition() const { return Object().Position(); }

Vec3 Player::GetGunCameraPosition() const {
    return m_GunCameraAttachPoint ? m_GunCameraAttachPoint->Position() : GetPosition();
}
