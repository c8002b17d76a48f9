#pragma once

#include "game/enemies/BehaviourHandlerAttack.h"
#include "game/enemies/TurretMount.h"

class AttackableDestructibleBodyPart;

// The attack of a turret that obeys weapon commands: for each burst it swings on to the target and fires, and after the
// last it goes back to rest.
class BehaviourHandlerTurretAttack : public BehaviourHandlerAttack, public TurretMount {
public:
    static void Describe(Fields<BehaviourHandlerTurretAttack>& f);

    void Init() override;
    void UnInit() override;

protected:
    void Update_Attacking(float dt) override;
    void HandleWaypointCommand_Weapon(const WaypointCommand& command) override;
    void OnFinishShooting() override;

private:
    struct Sight {
        Vec3 aimPoint;  // in the world; kept when the target is gone
        bool ableToPointTowardTargetY = false;
    };

    void Forget();
    void BeginBurst();
    void Track(float dt);
    bool IsTimeToFire() const;
    void FollowWhileFiring();
    void EndBurst();
    void CalculateDesiredAngles(bool isNewMovement);

    bool StopWhenAttack = false;

    Ref<BehaviourHandlerWaypointMovement> m_movementBH;  // only if it stops
    Sight m_sight;
};

// A turret that can be shot off its unit. It then stays as it is, whatever it is told.
class BehaviourHandlerDestroyableSubTurret final : public BehaviourHandlerTurretAttack {
public:
    static void Describe(Fields<BehaviourHandlerDestroyableSubTurret>& f);

    void Init() override;

    bool IsDestroyed() const { return m_isDestroyed; }
    void SetDestroyed(bool destroyed);

protected:
    void Update_Attacking(float dt) override;
    void HandleWaypointCommand_Weapon(const WaypointCommand& command) override;

private:
    Ref<AttackableDestructibleBodyPart> m_destructibleBodyPart;

    bool m_isDestroyed = false;
};
