#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "game/player/PlayerCooldown.h"
#include "game/player/weapons/WeaponParts.h"

class GunBarrelHeatGlow;
class GunBarrelRecoil;
class MuzzleFlash;
class ShellEjector;

// The cannon on the walker's right arm: it follows the aim, and fires one projectile for each charge. The charges and
// their reload time are those of the equipped item.
class PlayerCannon : public Component {
public:
    static void Describe(Fields<PlayerCannon>& f);

    void OnAttach(const WeaponWargearAttachData& data);
    virtual bool AllowSingleTouch() const { return false; }  // it fires for a while, and keeps its aim meanwhile

    virtual void BeginAiming();
    void UpdateAiming(bool bActive, Vec3 vTarget) { m_bActive = bActive, m_vTargetPos = vTarget; }
    virtual void UpdateFiring(bool bFire);  // at the last aim point
    virtual void DryFire();
    virtual void CancelFiring() {}
    virtual void OnEnterPause() {}
    void SetCrosshairState(bool isActive, Vec2 screenPos, float colorLerp, float overheatFactor, float zoomTimer) const;
    PlayerCooldown& GetCooldown() { return m_CoolDown; }

    void OnFirstFrame() override;
    void OnFrame(float dt) override;
    void OnLateFrame(float dt) override { LateUpdate_Internal(dt); }

protected:
    virtual void Init(int capacity, float timePerShotReloaded);
    virtual void Update_Internal(float /*dt*/) {}
    virtual void LateUpdate_Internal(float dt) { m_CoolDown.Process(dt, true, false); }
    virtual void FireShot();

    const SceneObject& EndOfBarrel() const { return m_EndOfBarrel ? *m_EndOfBarrel : Object(); }

    std::vector<Ref<ParticleEmitter>> m_MuzzleFlashEffects;
    Ref<MuzzleFlash> m_MuzzleFlash;
    Ref<SceneObject> m_EndOfBarrel;
    Ref<SceneObject> m_ProjectileTemplate;
    Ref<GunBarrelRecoil> m_Recoil;
    Ref<GunBarrelHeatGlow> m_HeatGlow;
    Ref<ShellEjector> m_ShellEjector;
    std::shared_ptr<SoundClip> m_FireSound, m_DryFireSound, m_AimingSound;

    Ref<Player> m_player;
    Vec3 m_vNewPos;  // where it was aimed when it was fired
    PlayerCooldown m_CoolDown;

private:
    bool m_bActive = false;  // it is being aimed
    Vec3 m_vTargetPos;
};

// A cannon whose charge is a burst that lasts a while, with a voice of its own that spins up while it is aimed.
// Charges do not come back during a burst.
class PlayerBurstCannon : public PlayerCannon {
public:
    static void Describe(Fields<PlayerBurstCannon>& f);

    bool AllowSingleTouch() const override { return true; }
    void BeginAiming() override;
    void DryFire() override;
    void CancelFiring() override;
    void OnEnterPause() override { m_voice.Pause(); }

    void OnDestroyed() override { CancelFiring(); }

protected:
    enum class AudioState { Idle, AimStart, AimLoop, FireLoop };

    PlayerBurstCannon() = default;

    void Init(int capacity, float timePerShotReloaded) override;
    void Update_Internal(float dt) override;
    void LateUpdate_Internal(float dt) override;
    virtual void UpdateBurst(float dt) = 0;  // in every frame, firing or not
    virtual float DryFireSoundStart() const { return 0; }

    void EnterAimLoop();

    std::shared_ptr<SoundClip> m_AimingLoop;

    bool m_isFiring = false;
    AudioState m_currentAudioState = AudioState::Idle;
    WeaponVoice m_voice;
};
