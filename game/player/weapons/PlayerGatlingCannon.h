#pragma once

#include "game/player/weapons/PlayerCannon.h"
#include "game/player/weapons/PlayerShotRaycaster.h"

class GunGatlingSpin;

// Each charge sprays a cone with instant hits. It casts 60 rays per second whatever the item's rate of fire, and each
// does the damage of the bullets that it stands for.
class PlayerGatlingCannon final : public PlayerBurstCannon {
public:
    static void Describe(Fields<PlayerGatlingCannon>& f);

    void OnDestroyed() override;

private:
    void Init(int capacity, float timePerShotReloaded) override;
    void FireShot() override;
    void UpdateBurst(float dt) override;
    float DryFireSoundStart() const override;

    void FireTick();
    AttackableObject* CheckForHit();
    void ShowShot(const PlayerShotRaycaster::Shot& shot);
    void EndFireLoop();

    std::shared_ptr<AttackDef> m_attackDefinition;  // of one bullet
    std::shared_ptr<SoundClip> m_FireLoop, m_FireTail;
    float m_targetConeAngle = 6.5f;  // degrees across; it is half as high
    Ref<SceneObject> m_ImpactEffectTemplate;
    std::shared_ptr<BulletDef> m_TracerBulletDef;
    Ref<GunGatlingSpin> m_BarrelSpinner;
    float m_fBurstDuration = 1;  // seconds

    int m_ticksPerBurst = 60;
    float m_bulletsPerShot = 1;  // for each tick
    int m_ticksLeft = 0;
    int m_currentShotCount = 0;  // ticks, ever
    float m_timeToNextShot = 0;
    PlayerShotRaycaster m_shotRaycaster;
    WeaponImpactEffect m_impact;
};
