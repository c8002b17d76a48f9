#include "game/player/weapons/PlayerCannon.h"

#include "engine/audio/SoundClip.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "game/enemies/large/BehaviourHandlerNPCKnightWeaponBase.h"
#include "game/hud/HUD.h"
#include "game/items/look/WargearItem.h"
#include "game/player/Player.h"
#include "game/player/PlayerWeaponControl.h"
#include "game/player/effects/GunBarrelHeatGlow.h"
#include "game/player/effects/GunBarrelRecoil.h"
#include "game/player/effects/MuzzleFlash.h"
#include "game/player/effects/ShellEjector.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/input/Haptics.h"
#include "game/services/analytics/Analytics.h"

namespace player_cannon {
constexpr float c_fTrackingSpeed = 8;
constexpr float c_fRecenterSpeed = 3.5f;
constexpr float kCameraKick = 0.9f;  // metres
constexpr float kSoundRange = 200;   // metres
constexpr WeaponParts::Magazine kWithoutItem{.capacity = 3, .reloadTime = 9};
}  // namespace player_cannon

void PlayerCannon::Describe(Fields<PlayerCannon>& f) {
    f.Base<Component>();
    FIELD(m_MuzzleFlashEffects);
    FIELD(m_MuzzleFlash);
    FIELD(m_EndOfBarrel);
    FIELD(m_ProjectileTemplate);
    FIELD(m_Recoil);
    FIELD(m_HeatGlow);
    FIELD(m_ShellEjector);
    FIELD(m_FireSound);
    FIELD(m_DryFireSound);
    FIELD(m_AimingSound);
    OPERATION(OnAttach);
}

void PlayerCannon::OnAttach(const WeaponWargearAttachData& data) {
    m_player = WeaponParts::WalkerOf(data);
    if (m_player) m_player->m_PrimaryCannon = this;
    if (m_player && m_MuzzleFlash) m_MuzzleFlash->Init();
    WeaponParts::HandToOpponent(*this, data, EBHWeaponType::Primary, {m_Recoil, m_HeatGlow, m_ShellEjector});
}

void PlayerCannon::OnFirstFrame() {
    const auto magazine = WeaponParts::EquippedMagazine(ItemSlot::Weapon_Cannon, player_cannon::kWithoutItem);
    Init(magazine.capacity, magazine.reloadTime);
}

void PlayerCannon::Init(int capacity, float timePerShotReloaded) {
    m_CoolDown.Init(capacity, timePerShotReloaded);
    m_CoolDown.SetRechargeAudio("Player_PrimaryAmmoUp", Object());
}

void PlayerCannon::OnFrame(float dt) {
    if (m_bActive)
        WeaponParts::TurnTowards(Object(), m_vTargetPos, player_cannon::c_fTrackingSpeed, dt);
    else
        WeaponParts::TurnToRest(Object(), player_cannon::c_fRecenterSpeed, dt);
    Update_Internal(dt);
}

void PlayerCannon::BeginAiming() {
    if (m_AimingSound) ZRAudio::Play(m_AimingSound, Object().Position(), 1, player_cannon::kSoundRange, false);
    if (Haptics* haptics = Haptics::Instance()) haptics->Prewarm_ImpactGenerators();
}

void PlayerCannon::UpdateFiring(bool bFire) {
    if (!bFire || !m_player) return;
    m_vNewPos = m_vTargetPos;
    FireShot();
    Analytics::GetStatsTracker().Count(AnalyticsStatsTracker::ECount::CannonUses);
}

void PlayerCannon::FireShot() {
    WeaponParts::LaunchProjectile(WeaponParts::AllocProjectile(m_ProjectileTemplate), EndOfBarrel().Position(),
                                  m_vNewPos, *m_player);
    if (m_FireSound) ZRAudio::Play(m_FireSound, Object().Position(), 1, player_cannon::kSoundRange, false);
    for (ParticleEmitter* effect : m_MuzzleFlashEffects)
        if (effect) effect->Play();
    if (m_MuzzleFlash) m_MuzzleFlash->Play();
    if (m_Recoil) m_Recoil->Trigger();
    if (CameraManager* cameras = CameraManager::GetInstance())
        cameras->TriggerJolt(Math::Normalized(EndOfBarrel().Position() - m_vNewPos) * player_cannon::kCameraKick);
    if (m_HeatGlow) m_HeatGlow->Trigger();
    if (m_ShellEjector) m_ShellEjector->Trigger();
    m_CoolDown.ConsumeCharge();
    if (Haptics* haptics = Haptics::Instance()) haptics->TriggerImpact(Haptics::ImpactTypes::Medium);
}

void PlayerCannon::DryFire() { ZRAudio::Play("Player_PrimaryFail", Object().Position()); }

void PlayerCannon::SetCrosshairState(bool isActive, Vec2 screenPos, float colorLerp, float overheatFactor,
                                     float zoomTimer) const {
    HUD* hud = HUD::GetInstance();
    if (!hud) return;
    const auto type = AllowSingleTouch() ? HUD::ECrosshairType::GatlingCannon : HUD::ECrosshairType::BattleCannon;
    hud->SetCrosshairState({type, isActive, screenPos, colorLerp, overheatFactor, zoomTimer});
}

void PlayerBurstCannon::Describe(Fields<PlayerBurstCannon>& f) {
    f.Base<PlayerCannon>();
    FIELD(m_AimingLoop);
}

void PlayerBurstCannon::Init(int capacity, float timePerShotReloaded) {
    PlayerCannon::Init(capacity, timePerShotReloaded);
    m_voice.Attach(Object());
}

void PlayerBurstCannon::BeginAiming() {
    if (m_currentAudioState != AudioState::Idle) return;
    m_currentAudioState = AudioState::AimStart;
    m_voice.PlayOnce(m_AimingSound);
}

void PlayerBurstCannon::EnterAimLoop() {
    m_currentAudioState = AudioState::AimLoop;
    m_voice.Loop(m_AimingLoop);
}

void PlayerBurstCannon::DryFire() {
    if (!m_isFiring) CancelFiring();  // the last charge's burst goes on
}

void PlayerBurstCannon::CancelFiring() {
    if (Haptics* haptics = Haptics::Instance(); haptics && m_isFiring) haptics->StopDrumroll();
    m_isFiring = false;
    UpdateAiming(false, {});
}

void PlayerBurstCannon::Update_Internal(float dt) {
    m_voice.ResumeIfMissionIsActive();
    UpdateBurst(dt);
    if (m_currentAudioState == AudioState::AimStart && m_voice.IsAboutToEnd()) EnterAimLoop();

    // An aim that ends without a shot, for want of a charge or because shooting was forbidden, winds down.
    const bool spinning = m_currentAudioState == AudioState::AimStart || m_currentAudioState == AudioState::AimLoop;
    if (!spinning || Player::WeaponController().State() == WeaponControlState::CannonShooting) return;
    m_voice.PlayOnce(m_DryFireSound, DryFireSoundStart());
    m_currentAudioState = AudioState::Idle;
}

void PlayerBurstCannon::LateUpdate_Internal(float dt) {
    if (!m_isFiring) PlayerCannon::LateUpdate_Internal(dt);
}
