#pragma once

#include "game/player/weapons/PlayerCarapaceWeapon.h"
#include "game/player/weapons/WeaponParts.h"

class MuzzleFlash;

// Launches guided projectiles from its two sides in turn.
class AlternatingLaunch {
public:
    struct Order {
        const SceneObject* projectile;  // a template with a missile on it
        Vec3 barrelPoint;
        float maxSideOffset;  // metres
        float maxStray;       // degrees
        bool straightAtTarget = false;
    };

    static AttackDef* AttackOf(const SceneObject* projectile);
    void Launch(const SceneObject& weapon, Player& walker, const AttackableObject& target, const Order& order);

private:
    float m_side = 1;  // 1 right, -1 left
};

// The base of the shoulder weapons that turn to each of their targets.
class PlayerRotatingLauncher : public PlayerCarapaceWeapon {
public:
    static void Describe(Fields<PlayerRotatingLauncher>& f);

protected:
    void TargetNext() override;
};

// A rocket for each lock, which flies to where its target was.
class PlayerRocketLauncher final : public PlayerRotatingLauncher {
public:
    static void Describe(Fields<PlayerRocketLauncher>& f);
    bool WeaponCanTarget(const AttackableObject& obj) const override;

private:
    AttackDef* AmmoDef() const override { return AlternatingLaunch::AttackOf(m_missile); }
    void FireBurst(AttackableObject& target) override;

    Ref<SceneObject> m_missile;
    AlternatingLaunch m_launch;
};

// A homing missile for each lock. It turns only once, to the middle of all its targets.
class PlayerMissileLauncher final : public PlayerCarapaceWeapon {
public:
    static void Describe(Fields<PlayerMissileLauncher>& f);
    bool WeaponCanTarget(const AttackableObject& obj) const override;

private:
    AttackDef* AmmoDef() const override { return AlternatingLaunch::AttackOf(m_homingMissile); }
    Vec3 ChooseFacing() const override;
    void FireBurst(AttackableObject& target) override;

    Ref<SceneObject> m_homingMissile;
    AlternatingLaunch m_launch;
};

// A few shots for each lock, which hit at once and whatever stands in the way.
class PlayerAutoCannon final : public PlayerRotatingLauncher {
public:
    static void Describe(Fields<PlayerAutoCannon>& f);
    bool WeaponCanTarget(const AttackableObject& obj) const override;

    void OnFirstFrame() override { m_impact.Create(m_ImpactEffectTemplate); }
    void OnDestroyed() override { m_impact.Destroy(); }

private:
    AttackDef* AmmoDef() const override { return m_attackDef.get(); }
    int ShotsPerBurst() const override { return m_bulletsPerBurst; }
    void Init() override;
    void BeginFiring(const PlayerAttackBurstTarget& target) override;
    void FireBurst(AttackableObject& target) override;
    void Update_Internal(float dt) override;

    Vec3 FlashNextBarrel();  // gives its muzzle

    std::shared_ptr<AttackDef> m_attackDef;  // of one shot
    int m_bulletsPerBurst = 3;
    std::shared_ptr<SoundClip> m_gunSound;
    std::vector<Ref<MuzzleFlash>> m_MuzzleFlashes;  // one for each barrel
    Ref<ZRPointLight> m_muzzleFlashLight;
    std::shared_ptr<BulletDef> m_TracerBulletDef;
    Ref<SceneObject> m_ImpactEffectTemplate;

    size_t m_shotCount = 0;
    WeaponVoice m_voice;
    WeaponFlashLight m_flashLight;
    WeaponImpactEffect m_impact;
};
