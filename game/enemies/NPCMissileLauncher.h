#pragma once

#include <string>
#include <vector>

#include "game/combat/AttackInfo.h"
#include "game/enemies/NPCWeapon.h"
#include "game/player/weapons/CarapaceTargets.h"

class AttackDef;
class ProjectileHomingMissile;

// The shoulder launcher of a unit. It locks on to every unit of the other side that has its ID and is on screen, turns
// to them as a group, and fires one homing missile for each lock.
class NPCMissileLauncher : public Component {
public:
    enum class State { Idle, StartAttack, Turning, Recentering, ReTarget, PrepareFiring, Firing, Locking, Locked };
    static constexpr int kEndlessAttacks = -1;

    static void Describe(Fields<NPCMissileLauncher>& f);

    virtual void BeginTargetLocking();  // starts an attack, unless one is under way
    void SetAttackTimes(int count) { m_attack.amountsOfAttackTimes = count; }  // which it starts by itself
    void CancelAttack();
    void PrepareFiring();
    void ApplyFirstLock(const AttackableObject& unit) { Lock(unit, false); }

    State GetState() const { return m_attack.state; }
    AttackDef* AmmoDef() const;
    AttackInfo GetBurstDamage() const;

    void OnCreated() override;
    void OnDisabled() override;
    void OnFrame(float dt) override;
    void OnLateFrame(float dt) override;

protected:
    virtual void BeginFiring(const PlayerAttackBurstTarget& target);
    virtual void Update_Internal();
    virtual void TargetNext();
    virtual bool WeaponCanTarget(const AttackableObject&) const { return true; }

private:
    struct Attack {
        State state = State::Recentering;
        int amountsOfAttackTimes = 0;
        std::vector<PlayerLockedTarget> lockedTargets;
        std::vector<PlayerAttackBurstTarget> targets;  // the first is being served
        int shotsLeft = 0;                             // for that one
        float timer = 0;                               // seconds until its turn, or its next missile
        Vec3 endFacingVec;
    };

    bool CanOwnersAttack() const;
    void TargetAllEnemies();
    void ProcessEnemyHit(const AttackableObject& unit);
    void Lock(const AttackableObject& unit, bool additional);
    void AttackLockedTargets();
    void UpdatePrepareFiring(float dt);
    void UpdateFiring(float dt);
    void FireProjectile(const AttackableRef& target);
    Vec3 GroupDirection() const;
    void TurnToTarget(float dt);

    Vec2 m_xRotationBounds{-5, 5};         // metres: the lowest and highest aim, against its own height
    float m_trackingSpeed = 5;             // share of the turn, per second
    float m_recenterSpeed = 1;             // share of the turn, per second
    float m_acceptableShootingAngle = 10;  // degrees
    bool m_preventRotation = false;
    Ref<SceneObject> m_forwardFacingTransform;  // how it rests
    Vec3 m_barrellOffset{0, 1, 0};              // in the world: from where it aims

    std::string m_unitIDLock;
    int m_maxCharges = 20;  // locks in one attack
    Ref<ProjectileHomingMissile> m_homingMissile;
    std::vector<ShotLaunchData> m_shotLaunchDataList;
    float m_burstCoolDownTime = 0.1f;  // seconds before each unit
    float m_shotCooldownTime = 0.1f;   // seconds between two missiles
    float m_rotRandomisation = 10;     // degrees

    Ref<AttackableObject> m_parent;
    Attack m_attack;
    size_t m_projectileShotIndex = 0;
};
