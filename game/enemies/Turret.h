#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "game/enemies/TurretMount.h"

class AttackableObjectReference;
class NPCWeapon;

// A gun that needs no commands: while it is enabled it follows the walker, and fires the NPCWeapon beside it so that
// the warning ends as it comes on target.
class Turret final : public Component, public TurretMount {
public:
    static void Describe(Fields<Turret>& f);

    void Init();  // at rest and not enabled
    void Enable(bool enable);
    bool IsActive() const { return GetState() != EState::Idle; }

    void OnCreated() override { Init(); }
    void OnDisabled() override { Forget(); }
    void OnFrame(float dt) override;

private:
    struct Life {
        bool enabled = false;
        std::shared_ptr<AttackableObjectReference> target;
        Vec3 localAimPoint;
        Vec3 aimPoint;  // in the world; kept when the target is gone
    };

    void Forget();
    void LookForTarget();
    void Track(float dt);
    void FollowWhileFiring();
    void CalculateDesiredAngles(bool isNewMovement);

    Ref<NPCWeapon> m_Weapon;
    Life m_life;
};
