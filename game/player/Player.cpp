#include "game/player/Player.h"

#include "engine/data/Fields.h"
#include "game/player/PlayerCameraAnimator.h"
#include "game/player/PlayerMovement.h"
#include "game/player/PlayerWeaponControl.h"

void Player::Describe(Fields<Player>& f) {
    f.Base<AttackableObject>();
    FIELD(m_GunCameraAttachPoint);
    FIELD(m_CameraAnimator);
}

Player::Player() : m_Movement(std::make_unique<PlayerMovement>(*this)) { Friendly = true; }
Player::~Player() = default;

Vec3 Player::GetPosition() const { return Object().Position(); }

Vec3 Player::GetGunCameraPosition() const {
    return m_GunCameraAttachPoint ? m_GunCameraAttachPoint->Position() : GetPosition();
}
PlayerInputControl& Player::InputController() { return PlayerInputControl::GetInstance(); }
PlayerWeaponControl& Player::WeaponController() { return PlayerWeaponControl::GetInstance(); }
bool Player::IsMovingQuickly() const { return m_Movement->IsMovingQuickly(); }
bool Player::HasPassedLastCheckpoint() const { return m_passedLastCheckpoint; }
float Player::InvMeleeTimeScale() const { return 1 / m_meleeTimeScale; }
AttackableObject* Player::GetMeleeOpponent() const { return m_meleeOpponent; }
void Player::SetGameSpline(GameSpline*, bool, int) {}
Vec3 Player::GetSplinePosition(float) const { return {}; }
int Player::GetFurthestSplinePointPassed() const { return {}; }
void Player::Toggle(bool) {}
void Player::StartPlayerSprint(SceneObject*, const std::string&) {}
void Player::StartPlayerRun(SceneObject*, const std::string&) {}
void Player::StartPlayerWalk(SceneObject*, const std::string&) {}
void Player::StartPlayerSlowWalk(SceneObject*, const std::string&) {}
void Player::StartPlayerPause(SceneObject*, const std::string&) {}
void Player::SetGameFeaturesData(SceneObject*, const std::string&) {}
void Player::SwitchSpline(SceneObject*, const std::string&) {}
void Player::SetFacingTarget(SceneObject*, float) {}
float Player::GetHealthBarFillValue() const { return {}; }
bool Player::BeginMelee(AttackableObject&, MeleeEnemy&, bool, bool) { return {}; }
void Player::EndMelee() {}
float Player::GetEnemyHealthBarFillValue() const { return {}; }
bool Player::HasPowerFist() const { return {}; }
PlayerCooldown* Player::GetPrimaryWeaponCooldown() const { return {}; }
PlayerCooldown* Player::GetSpecialWeaponCooldown() const { return {}; }
PlayerCooldown* Player::GetBrennetWeaponCooldown() const { return {}; }
bool Player::IsPrimaryWeaponActive() { return {}; }
bool Player::IsSpecialWeaponActive() { return {}; }
bool Player::IsBrennetWeaponActive() { return {}; }
void Player::WeaponButtonPressed() {}
void Player::SpecialWeaponButtonPressed() {}
void Player::StartCutsceneIntroOutro(int) {}
void Player::OnEndCutsceneIntroOutro() {}
float Player::GetFuryPercentage() const { return {}; }
float Player::GetMultiplayerWargearStatOpponentDmgResistance() { return {}; }
float Player::GetMultiplayerWargearStatOpponentDmgMultiplier() { return {}; }
float Player::GetMultiplayerWargearStatFuryBuildupMultiplier() { return {}; }
float Player::GetMultiplayerWargearStatFuryBuildupResistance() { return {}; }
void Player::OnPress(const Touch&) {}
void Player::OnShortClick() {}
bool Player::IsTouchOverPlayer(Vec2) { return {}; }
float Player::Demo_ScaleDamageToKeepMeAlive(float) const { return {}; }
