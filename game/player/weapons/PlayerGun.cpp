/*
 * Fires rounds while the trigger is held, slows down as they run low, and refuses to fire once
 * overheated until the cooldown is full again. UpdateFiring only switches m_bFiring; the shots
 * come from OnLateFrame, by way of FireShot, Hitscan and SpendRound, while OnFrame runs the
 * cooldown and ends the overheating. Rounds are counted twice, in m_iAmmo for the rate of fire and
 * in m_CoolDown for the recovery, so code that spends rounds or changes the reload time has to
 * touch both.
 */
#include "game/player/weapons/PlayerGun.h"

#include <utility>

#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "game/combat/AttackDef.h"
#include "game/combat/shots/BulletDef.h"
#include "game/combat/shots/ProjectileLaser.h"
#include "game/enemies/large/BehaviourHandlerNPCKnightWeaponBase.h"
#include "game/items/ItemStats.h"
#include "game/items/look/WargearItem.h"
#include "game/player/Player.h"
#include "game/player/effects/GunBarrelHeatGlow.h"
#include "game/player/effects/MuzzleFlash.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/rendering/ZRPointLight.h"
#include "game/services/analytics/Analytics.h"

namespace player_gun {
constexpr float c_fTrackingSpeed = 10;
constexpr float c_fRecenterSpeed = 4;
constexpr float c_fOutOfAmmoFireRateScale = 2.5f;  // on the time between shots
constexpr float kFirstShotDelay = 0.1f;            // seconds
constexpr float kShortestTime = 0.005f;            // seconds; for an item whose statistics are 0
constexpr float kPitchGlideRate = 20;
}  // namespace player_gun

void PlayerGun::Describe(Fields<PlayerGun>& f) {
    f.Base<Component>();
    FIELD(AttackDefinition);
    FIELD(m_MuzzleFlash);
    FIELD(m_MuzzleFlashLight);
    FIELD(m_HeatGlow);
    FIELD(m_ImpactEffectTemplate);
    FIELD(m_TracerBulletDef);
    FIELD(m_shotsPerTracer);
    FIELD(m_BeamTemplate);
    FIELD(m_MuzzleEndMarker);
    FIELD(m_OverheatThreshold);
    FIELD(m_SlowdownThreshold);
    FIELD(m_OverheatReloadModifier);
    FIELD(WarmUpSound);
    FIELD(LoopingSound);
    FIELD(EndSound);
    FIELD(OverheatLoop);
    FIELD(m_fAudioVolume);
    FIELD(m_fTimePerShotInLoopingSound);
    OPERATION(OnAttach);
}

void PlayerGun::OnAttach(const WeaponWargearAttachData& data) {
    m_player = WeaponParts::WalkerOf(data);
    if (m_player) m_player->m_SmallGun = this;
    WeaponParts::HandToOpponent(*this, data, EBHWeaponType::Secondary,
                                {.heatGlow = m_HeatGlow, .impactTemplate = m_ImpactEffectTemplate});
}

void PlayerGun::OnFirstFrame() {
    m_impact.Create(m_ImpactEffectTemplate);
    if (m_MuzzleFlashLight) m_MuzzleFlashLight->SetEnabled(false);
    m_voice.Attach(Object());
    if (SoundSource* source = m_voice.Source()) {
        // Read before any shot, because SetPitchFor writes to the same source and scales from this
        // value.
        m_fPresetAudioPitch = source->pitch;
        source->volume = m_fAudioVolume;
    }
    TakeItemStats();
    m_CoolDown.Init(m_iAmmoCapacity, m_fTimePerShotReloaded, 1, 1 - m_OverheatThreshold, 1 - m_SlowdownThreshold);
    if (m_MuzzleFlash) m_MuzzleFlash->Init();
}

void PlayerGun::TakeItemStats() {
    const ItemStats* stats = WeaponParts::EquippedStats(ItemSlot::Weapon_Gun);
    if (!stats) return;
    const WeaponParts::Magazine magazine = WeaponParts::EquippedMagazine(ItemSlot::Weapon_Gun, {});
    m_iAmmo = m_iAmmoCapacity = magazine.capacity;
    // The lower limit matters: HoldBeam and SetPitchFor divide by times between shots, and a
    // reload time of 0 would keep the loop in Reload from ending.
    m_fTimePerShot = std::max(stats->m_fAttackRate * WeaponParts::kSecondsPerMillisecond, player_gun::kShortestTime);
    m_fReloadShotTime = m_fTimePerShotReloaded = std::max(magazine.reloadTime, player_gun::kShortestTime);
    m_fTimePerShotReloadedOverheat = m_fTimePerShotReloaded * m_OverheatReloadModifier;
    // For example, 100 rounds with an overheat threshold of 0.75 overheat once 25 are left. A
    // slowdown threshold of 0.5 then gives the longer interval from 49 rounds down to 26.
    m_iOverheatAmmoCapacity = std::max(Math::TruncateToInt((1 - m_OverheatThreshold) * m_iAmmoCapacity), 1);
    // At 0 the gun would fire on at full rate with nothing in it.
    m_iSlowdownAmmoCapacity = std::max(Math::TruncateToInt((1 - m_SlowdownThreshold) * m_iAmmoCapacity), 1);
}

void PlayerGun::OnDestroyed() {
    m_impact.Destroy();
    DropBeam();
}

bool PlayerGun::IsContinuous() const { return AttackDefinition && AttackDefinition->Type == AttackType::Rovededu; }

bool PlayerGun::OwesFirstShot() const {
    // A held beam deals the damage of one shot over several frames, so the shot counts as owed
    // until what is left of its interval fits into one frame.
    return m_bFiring && (m_firstShotDue || (m_continuousBeam && m_fTimeToNextShot > Time::Delta()));
}

// At 60 frames per second the first delay is 0.1 less 0.0083, about 0.0917 seconds. Five frames
// leave 0.0083 and the sixth takes it below 0, so the round leaves on the sixth. The timer runs
// only while firing, so a click that ends early leaves the rest of the delay to the next one.
void PlayerGun::UpdateFiring(bool bFiring, Vec3 vTarget) {
    m_vTargetPos = vTarget;
    if (bFiring == m_bFiring) return;
    if (!bFiring) return StopFiring();
    if (m_bIsOverheated) return;
    m_bFiring = true;
    m_CoolDown.BeginStepAnew();  // as its rounds do, or the gauge would promise more than there are
    // Quick clicks share one delay: if each began it anew, they would never fire. It lasts a whole number of frames, at
    // whose end a trembling clock would leave the round for the next one; half a frame earlier it never does.
    if (!std::exchange(m_firstShotDue, true)) m_fTimeToNextShot = player_gun::kFirstShotDelay - Time::Delta() / 2;
    m_currentAudioState = GunAudioState::Idle;
}

void PlayerGun::StopFiring() {
    m_bFiring = false;
    // An overheated gun still counts as firing until the trigger is released, so its cooling sound
    // begins here and not in Overheat.
    if (m_bIsOverheated) {
        m_currentAudioState = GunAudioState::Overheat;
        // With the loop's own interval the ratio is 1, which puts the preset pitch back at once
        // before the overheating sound starts.
        SetPitchFor(m_fTimePerShotInLoopingSound, 1);
        m_voice.Loop(OverheatLoop);
    } else if (m_currentAudioState != GunAudioState::Idle) {
        m_currentAudioState = GunAudioState::Idle;
        m_voice.PlayOnce(EndSound);
    }
    if (IsContinuous() && m_MuzzleFlash) m_MuzzleFlash->Stop();
}

void PlayerGun::OnFrame(float dt) {
    m_voice.ResumeIfMissionIsActive();
    m_CoolDown.Process(dt, !m_bFiring, m_bIsOverheated);
    if (!m_bIsOverheated || !m_CoolDown.IsFull()) return;

    m_bIsOverheated = false;
    if (m_currentAudioState != GunAudioState::Overheat) return;
    m_currentAudioState = GunAudioState::Idle;
    m_voice.Stop();
    ZRAudio::Play("Player_SecondaryReady", Object().Position());
}

void PlayerGun::OnLateFrame(float dt) {
    if (m_bFiring) {
        WeaponParts::TurnTowards(Object(), m_vTargetPos, player_gun::c_fTrackingSpeed, dt);
        // A round that is partly reloaded is lost as soon as firing begins again.
        m_fReloadTimer = 0;
        m_fTimeToNextShot -= dt;
        if (m_fTimeToNextShot <= 0 && dt > 0 && !m_bIsOverheated) FireShot(dt);
        // Comes after FireShot, which may have just made the beam. FireShot makes one only with
        // m_player and AttackDefinition set, and HoldBeam uses both unchecked.
        if (m_continuousBeam) HoldBeam(dt);
        if (m_currentAudioState == GunAudioState::WarmUp && m_voice.IsAboutToEnd()) LoopFiringSound();
    } else {
        WeaponParts::TurnToRest(Object(), player_gun::c_fRecenterSpeed, dt);
        Reload(dt);
        // Makes the first round of the next burst carry a tracer. With m_shotsPerTracer at 3,
        // rounds 1, 4 and 7 have one.
        m_shotsUntilTracer = 0;
        DropBeam();
    }
    m_flashLight.Update(m_MuzzleFlashLight, dt);
}

void PlayerGun::Reload(float dt) {
    // With both times at 0.1, a frame of 0.25 seconds gives two rounds and keeps 0.05 for the next
    // frame.
    for (m_fReloadTimer += dt; m_fReloadTimer > m_fReloadShotTime; m_fReloadTimer -= m_fTimePerShotReloaded)
        m_iAmmo = std::min(m_iAmmo + 1, m_iAmmoCapacity);
}

void PlayerGun::FireShot(float dt) {
    m_firstShotDue = false;
    if (!m_player || !AttackDefinition) return;
    if (m_HeatGlow) m_HeatGlow->Trigger();
    if (--m_shotsUntilTracer <= 0) {
        WeaponParts::LaunchTracer(m_TracerBulletDef, Object().Position(), m_vTargetPos, *m_player);
        m_shotsUntilTracer = m_shotsPerTracer;
    }
    BeginFiringSound();
    Hitscan();
    if (m_MuzzleFlash) m_MuzzleFlash->Play();
    // Added and not set, so that lateness carries over: at -0.005 with an interval of 0.1, the
    // next round is due in 0.095 seconds.
    m_fTimeToNextShot += SpendRound(dt);
    if (CameraManager* cameras = CameraManager::GetInstance()) cameras->TriggerWobble();
    m_flashLight.Flash();
}

PlayerShotRaycaster::Shot PlayerGun::Trace() {
    const Vec3 origin = Object().Position();
    return m_ShotRaycaster.FireShot(*AttackDefinition, {origin, Math::Normalized(m_vTargetPos - origin)},
                                    m_player->GetLevel());
}

void PlayerGun::Hitscan() {
    const auto shot = Trace();
    // With a beam template the trace only tells where the beam ends, and Damage is not called
    // here.
    if (m_BeamTemplate)
        FireBeam(shot.end);
    else if (shot.attackable)
        m_ShotRaycaster.Damage(*shot.attackable);

    if (!shot.hit) return;
    m_impact.Play(shot.hit->point, shot.hit->normal);
    if (!IsContinuous()) WeaponParts::MarkScenery(*shot.hit);
}

// A continuous weapon takes one beam and keeps it until DropBeam, leaving the launch to HoldBeam.
// Other weapons launch a new projectile for each round.
void PlayerGun::FireBeam(Vec3 target) {
    if (!IsContinuous())
        WeaponParts::LaunchProjectile(WeaponParts::AllocProjectile(m_BeamTemplate), MuzzleEnd(), target, *m_player);
    else if (!m_continuousBeam && m_BeamTemplate->Get<ProjectileLaser>())
        m_continuousBeam = WeaponParts::AllocProjectile(m_BeamTemplate)->As<ProjectileLaser>();
}

// A held beam hurts in every frame, so each frame gets its share of one shot. Set anew that often, it also keeps up
// with the muzzle and the aim.
void PlayerGun::HoldBeam(float dt) {
    const Vec3 from = MuzzleEnd(), at = Trace().end;
    // At 60 frames per second and 0.1 seconds per shot, each frame deals a sixth, so six frames
    // add up to one shot.
    m_continuousBeam->Launch(
        *m_player,
        {.vFrom = from, .vAt = at, .sourceFaction = FactionType::Duskwarden, .fDamageBuffFactor = dt / m_fTimePerShot});
    m_continuousBeam->UpdateBeam(from, at);
}

Vec3 PlayerGun::MuzzleEnd() const { return m_MuzzleEndMarker ? m_MuzzleEndMarker->Position() : Object().Position(); }

void PlayerGun::DropBeam() {
    if (m_continuousBeam) m_continuousBeam->StopFiring();
    m_continuousBeam = nullptr;
}

void PlayerGun::BeginFiringSound() {
    if (m_currentAudioState != GunAudioState::Idle) return;
    if (!WarmUpSound) return LoopFiringSound();
    m_currentAudioState = GunAudioState::WarmUp;
    m_voice.PlayOnce(WarmUpSound);
}

void PlayerGun::LoopFiringSound() {
    m_currentAudioState = GunAudioState::Loop;
    m_voice.Loop(LoopingSound);
}

// Gives the seconds until the next shot.
float PlayerGun::SpendRound(float dt) {
    m_iAmmo = std::max(m_iAmmo - 1, 0);
    m_CoolDown.ConsumeCharge();
    // The round just fired is already taken off here. This branch also undoes the slower reload
    // that Overheat sets, for both counts.
    if (m_iAmmo >= m_iSlowdownAmmoCapacity) {
        m_CoolDown.SetCooldownTime(m_fTimePerShotReloaded);
        m_fReloadShotTime = m_fTimePerShotReloaded;
        SetPitchFor(m_fTimePerShot, 1);
        return m_fTimePerShot;
    }
    if (m_iAmmo > m_iOverheatAmmoCapacity) {
        const float interval = m_fTimePerShot * player_gun::c_fOutOfAmmoFireRateScale;
        // Goes only part of the way with each round, a third at 60 frames per second, so the sound
        // sinks gradually and does not jump.
        SetPitchFor(interval, player_gun::kPitchGlideRate * dt);
        return interval;
    }
    Overheat();
    // OnLateFrame fires nothing while m_bIsOverheated is set, so no interval is needed to hold the
    // next round back.
    return 0;
}

// Moves the pitch by that share of the way to where the loop's shots come at that interval.
void PlayerGun::SetPitchFor(float interval, float share) {
    SoundSource* source = m_voice.Source();
    if (!source) return;
    // A loop with 0.1 seconds between its shots, played for an interval of 0.25, heads for 0.4 of
    // the preset pitch.
    source->pitch = Math::Lerp(source->pitch, m_fTimePerShotInLoopingSound / interval * m_fPresetAudioPitch, share);
}

void PlayerGun::Overheat() {
    m_bIsOverheated = true;
    m_CoolDown.SetCooldownTime(m_fTimePerShotReloadedOverheat);
    m_fReloadShotTime = m_fTimePerShotReloadedOverheat;
    Analytics::GetStatsTracker().OnOverheat();
    Analytics::GetCastedInstance().RecordEvent_Overheat();
}
