/*
 * Turns each charge into a burst cut into ticks of a sixtieth of a second, each dealing at most
 * one hit. Init derives the number of ticks and the bullets that each stands for; FireShot loads
 * m_ticksLeft, and UpdateBurst pays the ticks out as time passes. In a tick, CheckForHit casts the
 * rays and FireTick applies the damage. m_isFiring and m_currentAudioState, shared with the base,
 * decide when the firing loop gives way to another sound.
 */
#include "game/player/weapons/PlayerGatlingCannon.h"

#include "engine/audio/SoundClip.h"
#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "game/combat/AttackDef.h"
#include "game/combat/shots/BulletDef.h"
#include "game/items/ItemStats.h"
#include "game/player/Player.h"
#include "game/player/PlayerInputControl.h"
#include "game/player/effects/GunBarrelHeatGlow.h"
#include "game/player/effects/GunGatlingSpin.h"
#include "game/player/effects/MuzzleFlash.h"
#include "game/player/effects/ShellEjector.h"
#include "game/presentation/input/Haptics.h"

namespace player_gatling_cannon {
constexpr float kTickTime = 1 / 60.f;  // seconds
constexpr int kTicksPerFlash = 3;
constexpr int kRaysPerTick = 4;
constexpr float kNearestShownHit = 3;  // metres
}  // namespace player_gatling_cannon

void PlayerGatlingCannon::Describe(Fields<PlayerGatlingCannon>& f) {
    f.Base<PlayerBurstCannon>();
    FIELD(m_attackDefinition);
    FIELD(m_FireLoop);
    FIELD(m_FireTail);
    FIELD(m_targetConeAngle);
    FIELD(m_ImpactEffectTemplate);
    FIELD(m_TracerBulletDef);
    FIELD(m_BarrelSpinner);
    FIELD(m_fBurstDuration);
}

void PlayerGatlingCannon::Init(int capacity, float timePerShotReloaded) {
    PlayerBurstCannon::Init(capacity, timePerShotReloaded);
    m_impact.Create(m_ImpactEffectTemplate);
    // At least 1, since the number is a divisor below and a burst without ticks would fire
    // nothing.
    m_ticksPerBurst = std::max(Math::RoundToInt(m_fBurstDuration / player_gatling_cannon::kTickTime), 1);

    const ItemStats* stats = WeaponParts::EquippedStats(ItemSlot::Weapon_Cannon);
    if (!stats || stats->m_fAttackRate <= 0) return;
    const float bullets = Math::Round(m_fBurstDuration / (stats->m_fAttackRate * WeaponParts::kSecondsPerMillisecond));
    // With a burst of 1 second and an attack rate of 50 milliseconds, 20 bullets spread over 60
    // ticks make each hit worth a third of a bullet. Without an item or a rate it stays at 1.
    m_bulletsPerShot = bullets / m_ticksPerBurst;
}

void PlayerGatlingCannon::OnDestroyed() {
    PlayerBurstCannon::OnDestroyed();
    m_impact.Destroy();
}

void PlayerGatlingCannon::FireShot() {
    m_isFiring = true;
    // Set, not added to: a shot during a burst starts the count afresh.
    m_ticksLeft = m_ticksPerBurst;
    m_CoolDown.ConsumeCharge();
    if (Haptics* haptics = Haptics::Instance()) haptics->StartDrumroll_LightFast();
    // The loop starts only out of one of the aiming sounds. If it is running already, it is left
    // alone and does not begin again.
    if (m_currentAudioState == AudioState::Idle || m_currentAudioState == AudioState::FireLoop) return;
    m_currentAudioState = AudioState::FireLoop;
    m_voice.Loop(m_FireLoop);
}

void PlayerGatlingCannon::UpdateBurst(float dt) {
    if (m_ShellEjector) m_ShellEjector->SetContinuousEjection(m_isFiring);
    if (!m_isFiring) return EndFireLoop();
    if (dt <= 0) return;

    if (m_BarrelSpinner) m_BarrelSpinner->Spin(dt);
    m_timeToNextShot -= dt;
    // The timer keeps its remainder, so slow frames catch up: at 30 frames per second, about two
    // ticks fall in each. It stands still between bursts, as the method has returned by then.
    for (; m_timeToNextShot <= 0 && m_ticksLeft > 0; --m_ticksLeft) {
        FireTick();
        m_timeToNextShot += player_gatling_cannon::kTickTime;
    }
    if (m_ticksLeft == 0) CancelFiring();
}

void PlayerGatlingCannon::EndFireLoop() {
    if (m_currentAudioState != AudioState::FireLoop) return;
    if (Player::InputController().CurrentTouchState() == TouchState::DualTouchHeld) return EnterAimLoop();
    m_currentAudioState = AudioState::Idle;
    m_voice.PlayOnce(m_FireTail);
}

// The wind-down joins the spin-up at the speed that the barrels had reached.
float PlayerGatlingCannon::DryFireSoundStart() const {
    // A progress of 0.3 gives a start at 0.7; one of 0.8 gives 0.5, the least there is during the
    // spin-up.
    return m_currentAudioState == AudioState::AimStart ? std::max(1 - m_voice.Progress(), 0.5f) : 0;
}

void PlayerGatlingCannon::FireTick() {
    if (m_HeatGlow) m_HeatGlow->Trigger();
    if (AttackableObject* target = CheckForHit()) m_shotRaycaster.Damage(*target, m_bulletsPerShot);
    if (m_currentShotCount++ % player_gatling_cannon::kTicksPerFlash == 0 && m_MuzzleFlash) m_MuzzleFlash->Play();
}

// Tries a ray in each quarter of the cone, until one meets a unit. Only the first is seen.
AttackableObject* PlayerGatlingCannon::CheckForHit() {
    if (!m_attackDefinition || !m_player) return nullptr;
    const Vec3 origin = EndOfBarrel().Position();
    const Vec3 ahead = Math::Normalized(m_vNewPos - origin);
    const Vec3 right = glm::cross(Math::kUp, ahead), up = glm::cross(ahead, right);
    // As `ahead` has length 1, the tangent of half the angle is the widest stray that may be added
    // to it: about 0.057 for 6.5 degrees.
    const float radius = std::tan(m_targetConeAngle / 2 * Math::kRadiansPerDegree);
    const float phase = SharedRandom::Range(0.f, 2 * Math::kPi);

    for (int ray = 0; ray < player_gatling_cannon::kRaysPerTick; ++ray) {
        const float angle = phase + ray * Math::kPi / 2;
        const Vec3 stray = (right * std::cos(angle) + up * (std::sin(angle) / 2)) * (radius * SharedRandom::Value());
        const auto shot = m_shotRaycaster.FireShot(*m_attackDefinition, {origin, Math::Normalized(ahead + stray)},
                                                   m_player->GetLevel());
        if (ray == 0) ShowShot(shot);
        if (shot.attackable) return shot.attackable;
    }
    return nullptr;
}

void PlayerGatlingCannon::ShowShot(const PlayerShotRaycaster::Shot& shot) {
    const Vec3 origin = EndOfBarrel().Position();
    // Shots that end this close get no tracer, impact or mark. The damage is unaffected, as
    // CheckForHit returns the unit separately.
    if (glm::distance(origin, shot.end) <= player_gatling_cannon::kNearestShownHit) return;
    WeaponParts::LaunchTracer(m_TracerBulletDef, origin, shot.end, *m_player);
    if (!shot.hit) return;
    m_impact.Play(shot.hit->point, shot.hit->normal);
    WeaponParts::MarkScenery(*shot.hit);
}
