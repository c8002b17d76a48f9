#include "game/player/weapons/PlayerLightningCannon.h"

#include "engine/data/Fields.h"
#include "game/combat/shots/Projectile.h"
#include "game/gamedata/hub/GameData.h"
#include "game/player/Player.h"
#include "game/player/effects/GunBarrelHeatGlow.h"
#include "game/player/effects/GunBarrelRecoil.h"
#include "game/presentation/audio/AudioBankSetup.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/input/Haptics.h"
#include "game/presentation/rendering/ZRPointLight.h"

namespace player_lightning_cannon {

constexpr float kLightRise = 6;  // level per second, as is the next
constexpr float kLightFall = 2;

float Flicker(float seconds) { return 0.7f + 0.2f * std::sin(19 * seconds) * 0.4f * std::cos(35 * seconds); }

}  // namespace player_lightning_cannon

void PlayerLightningCannon::Describe(Fields<PlayerLightningCannon>& f) {
    f.Base<PlayerBurstCannon>();
    FIELD(m_FirePulseID);
    FIELD(m_LightSource);
    FIELD(m_multiplayerProjectileTemplate);
    FIELD(m_fChargeDuration);
}

void PlayerLightningCannon::Init(int capacity, float timePerShotReloaded) {
    PlayerBurstCannon::Init(capacity, timePerShotReloaded);
    AudioBankSetup::InitializeOn(Object());
    if (m_LightSource) m_baseLightIntensity = m_LightSource->LightData.fIntensity;
    m_isMultiplayer = GameData::GetInstance().IsMultiplayerActive();
}

void PlayerLightningCannon::FireShot() {
    m_isFiring = true;
    m_timeToNextPulse = m_lightFlickerTimer = 0;
    m_pulsesRemaining = s_pulsesPerCharge;
    m_CoolDown.ConsumeCharge();
    if (std::exchange(m_currentAudioState, AudioState::Idle) != AudioState::Idle) m_voice.PlayOnce(m_FireSound);
    if (m_Recoil) m_Recoil->Trigger();
    if (Haptics* haptics = Haptics::Instance()) haptics->StartDrumroll_MediumMedium();
}

void PlayerLightningCannon::UpdateBurst(float dt) {
    if (!m_isFiring) {
        m_lightIntensity = std::max(m_lightIntensity - player_lightning_cannon::kLightFall * dt, 0.f);
    } else if (dt > 0) {
        m_timeToNextPulse -= dt;
        m_lightFlickerTimer += dt;
        m_lightIntensity = std::min(m_lightIntensity + player_lightning_cannon::kLightRise * dt, 1.f);
        for (; m_timeToNextPulse <= 0 && m_pulsesRemaining > 0; --m_pulsesRemaining) FirePulse();
        if (m_pulsesRemaining == 0) CancelFiring();
    }
    UpdateLightSource();
}

void PlayerLightningCannon::FirePulse() {
    if (m_HeatGlow) m_HeatGlow->Trigger();
    Projectile* pulse =
        WeaponParts::AllocProjectile(m_isMultiplayer ? m_multiplayerProjectileTemplate : m_ProjectileTemplate);
    WeaponParts::LaunchProjectile(pulse, EndOfBarrel().Position(), m_vNewPos, *m_player);
    if (pulse) pulse->SetLaunchTransform(m_EndOfBarrel ? m_EndOfBarrel.Get() : &Object());
    m_timeToNextPulse += m_fChargeDuration / s_pulsesPerCharge;
    ZRAudio::Play(m_FirePulseID, Object().Position());
}

void PlayerLightningCannon::UpdateLightSource() {
    if (!m_LightSource) return;
    const float level = m_baseLightIntensity * m_lightIntensity * player_lightning_cannon::Flicker(m_lightFlickerTimer);
    m_LightSource->Object().SetActive(level > 0);
    m_LightSource->LightData.fIntensity = m_baseLightIntensity * level;  // so the authored intensity counts squared
}
