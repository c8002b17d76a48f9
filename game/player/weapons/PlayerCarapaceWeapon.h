#pragma once

#include <span>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "game/combat/AttackInfo.h"
#include "game/player/PlayerCooldown.h"
#include "game/player/weapons/CarapaceTargets.h"

class AttackDef;
class Player;
struct WeaponWargearAttachData;

// The base of the weapons on the walker's back. One gesture locks as many enemies on the screen as there are charges;
// when it ends, the weapon turns to each in turn and fires a burst for each lock. It locks again only when all charges
// are back. Subclasses say what a shot is.
class PlayerCarapaceWeapon : public Component {
public:
    enum class State { StartAttack, Turning, Recentering, PrepareFiring, Firing, Locking };

    static void Describe(Fields<PlayerCarapaceWeapon>& f);
    static bool& ControlToggle();  // a developer's switch, which no weapon minds

    void OnAttach(const WeaponWargearAttachData& data);

    // Positions are pixels. The unit under `aimingPos` is locked first, whatever its kind.
    void BeginTargetLocking(Vec2 aimingPos);
    void UpdateTargetLocking();  // lets go of the units that are gone
    void EndTargetLocking(bool shootingAllowed);
    void RefreshCrosshair(Vec2 screenPos, float zoomTimer) const;  // red while it cannot lock

    State GetState() const { return m_currentState; }
    const std::vector<PlayerLockedTarget>& GetLockedTargets() const { return m_lockedTargets; }
    PlayerCooldown& GetCooldown() { return m_coolDown; }
    virtual bool WeaponCanTarget(const AttackableObject& /*obj*/) const { return true; }  // advice; locking ignores it

    void OnCreated() override;
    void OnFrame(float dt) override;

protected:
    PlayerCarapaceWeapon() = default;

    virtual AttackDef* AmmoDef() const = 0;
    virtual int ShotsPerBurst() const { return 1; }
    virtual void Init() {}
    virtual void BeginFiring(const PlayerAttackBurstTarget& target);
    virtual void FireBurst(AttackableObject& target) = 0;  // one shot
    virtual void Update_Internal(float dt);
    virtual Vec3 ChooseFacing() const;  // at the start of a volley: towards its first target
    virtual void TargetNext();
    virtual void SortLeftToRight(std::span<AttackableObject*> units) const;  // as they stand on the screen
    virtual void SortRightToLeft(std::span<AttackableObject*> units) const;

    AttackInfo& GetBurstDamage();
    Vec3 BarrelPoint() const { return Object().Position() + m_barrellOffset; }
    Vec3 DirectionTo(const PlayerAttackBurstTarget& target) const;
    void StartTurning(Vec3 facing);

    float m_rotRandomisation = 10;    // degrees by which a projectile may stray as it leaves
    float m_launchOffset = 1;         // metres to the side, at most
    float m_shotCooldownTime = 0.1f;  // seconds between shots

    Ref<Player> m_player;
    std::vector<PlayerAttackBurstTarget> m_attackTargets;  // in the order of firing
    AttackInfo m_attackInfo;
    float m_shotTimer = 0;

private:
    bool IsAttacking() const;
    AttackableObject* PickUnitAt(Vec2 screenPos) const;
    std::vector<AttackableObject*> FindTargets(Vec2 screenPos) const;
    void Lock(AttackableObject& unit);
    HUDLockedTarget* ApplyFirstLock(const AttackableObject& unit);
    void AddLock(const PlayerLockedTarget& lock);
    void PrepareFiring();
    void ValidateTargets();
    void Update_PrepareFiring(float dt);
    void Update_Firing(float dt);
    void Update_Facing(float dt);

    float m_trackingSpeed = 5;         // share of the angle, per second
    float m_recenterSpeed = 1;         // share of the angle, per second
    float m_burstCoolDownTime = 0.1f;  // seconds from facing a target to firing at it
    Vec3 m_barrellOffset{0, 1, 0};     // metres, along the world's axes
    std::vector<AttackableLockType> m_lockPriorities = {AttackableLockType::GroundTroop, AttackableLockType::LargeUnit,
                                                        AttackableLockType::Flying, AttackableLockType::Projectile};

    State m_currentState = State::Recentering;
    PlayerCooldown m_coolDown;
    std::vector<PlayerLockedTarget> m_lockedTargets;
    AttackableRef m_currentTarget;
    int m_shotsLeft = 0;  // for that one
    float m_burstCoolDown = 0;
    Vec3 m_endFacingVec;
    Quat m_prevWorldRot;
    int m_frameCounter = 0;
};
