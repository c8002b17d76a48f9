#pragma once

#include "engine/scene/Component.h"
#include "game/player/PlayerCooldown.h"
#include "game/player/weapons/PlayerShotRaycaster.h"
#include "game/player/weapons/WeaponParts.h"

class GunBarrelHeatGlow;
class MuzzleFlash;
class ProjectileLaser;

// The gun on the walker's chest, which fires while a finger is down. Its shots hit at once, or it holds a beam. Long
// fire first slows it and then overheats it, and it stays silent until it has cooled completely. Capacity, rate of fire
// and reload time are those of the equipped item.
class PlayerGun final : public Component {
public:
    static void Describe(Fields<PlayerGun>& f);

    void OnAttach(const WeaponWargearAttachData& data);
    void UpdateFiring(bool bFiring, Vec3 vTarget);
    void OnEnterPause() { m_voice.Pause(); }

    bool IsFiring() const { return m_bFiring; }
    bool OwesFirstShot() const;  // which even the shortest click gets, and of a beam the whole round
    bool IsOverheated() const { return m_bIsOverheated; }
    bool IsRecharging() const { return !m_CoolDown.IsFull(); }
    PlayerCooldown& GetCooldown() { return m_CoolDown; }
    int GetAmmo() const { return m_iAmmo; }
    float GetAmmoPercentage() const { return static_cast<float>(m_iAmmo) / m_iAmmoCapacity; }
    float GetOverHeatAmmoCapacity() const { return m_iOverheatAmmoCapacity; }
    float GetLowAmmoWarningValue() const { return 1 - Math::Clamp01(4 * GetAmmoPercentage()); }
    static bool ShouldTweakWeaponValueOnTvos() { return false; }

    void OnFirstFrame() override;
    void OnFrame(float dt) override;
    void OnLateFrame(float dt) override;
    void OnDestroyed() override;

private:
    enum class GunAudioState { Idle, WarmUp, Loop, Overheat };

    void TakeItemStats();
    bool IsContinuous() const;
    void StopFiring();
    void Reload(float dt);
    void FireShot(float dt);
    PlayerShotRaycaster::Shot Trace();
    void Hitscan();
    void FireBeam(Vec3 target);
    void HoldBeam(float dt);
    Vec3 MuzzleEnd() const;
    void DropBeam();
    void BeginFiringSound();
    void LoopFiringSound();
    float SpendRound(float dt);
    void SetPitchFor(float interval, float share);
    void Overheat();

    std::shared_ptr<AttackDef> AttackDefinition;  // of the type Rovededu, it holds one beam for the whole burst
    Ref<MuzzleFlash> m_MuzzleFlash;
    Ref<ZRPointLight> m_MuzzleFlashLight;
    Ref<GunBarrelHeatGlow> m_HeatGlow;
    Ref<SceneObject> m_ImpactEffectTemplate;
    std::shared_ptr<BulletDef> m_TracerBulletDef;
    int m_shotsPerTracer = 2;
    Ref<SceneObject> m_BeamTemplate;  // a projectile, which then does the damage
    Ref<SceneObject> m_MuzzleEndMarker;
    float m_OverheatThreshold = 0.5f;    // share of the capacity that is spent when it overheats
    float m_SlowdownThreshold = 0.5f;    // and when it slows down
    float m_OverheatReloadModifier = 4;  // how much more slowly it cools after an overheat
    std::shared_ptr<SoundClip> WarmUpSound, LoopingSound, EndSound, OverheatLoop;
    float m_fAudioVolume = 0.6f;
    float m_fTimePerShotInLoopingSound = 1 / 15.f;  // seconds

    Ref<Player> m_player;
    bool m_bFiring = false;
    bool m_bIsOverheated = false;
    Vec3 m_vTargetPos;
    int m_iAmmoCapacity = 100;
    int m_iAmmo = 100;  // decides how it fires, and when it overheats
    int m_iOverheatAmmoCapacity = 100;
    int m_iSlowdownAmmoCapacity = 100;
    int m_shotsUntilTracer = 0;
    bool m_firstShotDue = false;
    float m_fTimePerShot = 1 / 15.f;                  // seconds
    float m_fTimePerShotReloaded = 1 / 15.f;          // seconds
    float m_fTimePerShotReloadedOverheat = 1 / 30.f;  // seconds
    float m_fReloadShotTime = 1;                      // seconds of rest before a round comes back
    float m_fReloadTimer = 0;                         // seconds
    float m_fTimeToNextShot = 0;                      // seconds
    PlayerCooldown m_CoolDown;                        // the same rounds for the gauge; an overheat ends when it is full
    GunAudioState m_currentAudioState = GunAudioState::Idle;
    float m_fPresetAudioPitch = 1;
    WeaponVoice m_voice;
    WeaponFlashLight m_flashLight;
    WeaponImpactEffect m_impact;
    Ref<ProjectileLaser> m_continuousBeam;
    PlayerShotRaycaster m_ShotRaycaster;
};
