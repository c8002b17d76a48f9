#pragma once

#include <string>
#include "game/hud/tutorials/TutorialStep.h"

class NPCWeapon;

// The steps that teach shooting a shell down. They run in an ArtilleryShellTutorial.

// Waits for the tutorial's mortar tank to fire, and makes the shell the tutorial's.
class ArtilleryShellTutorial_FindProjectile : public TutorialStep {
public:
    static void Describe(Fields<ArtilleryShellTutorial_FindProjectile>& f);

protected:
    void Begin() override;
    virtual NPCWeapon* Weapon() const;
    void Update(float dt) override;

    Ref<Projectile> m_projectile;
    bool m_bProjectileShot = false;
};

// The same for a soldier's secondary weapon.
class GrenadeTutorial_FindProjectile final : public ArtilleryShellTutorial_FindProjectile {
public:
    static void Describe(Fields<GrenadeTutorial_FindProjectile>& f);

private:
    NPCWeapon* Weapon() const override;
};

// Stops time and points at the shell, until the player fires into the hole or the time-out.
class ArtilleryShellTutorial_ShowBlockInfo final : public TutorialStep {
public:
    static void Describe(Fields<ArtilleryShellTutorial_ShowBlockInfo>& f);

private:
    void Begin() override;
    void PointOut() override { SetupClickableHUDCircle(); }
    void SetupClickableHUDCircle() const;
    void Update(float dt) override;
    void End() override;

    std::string m_infoStringID;
    float m_timeout = 4.5f;   // real seconds
    bool m_hasAimed = false;  // into the hole
};
