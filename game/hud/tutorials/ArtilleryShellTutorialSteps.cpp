/*
 * Follows an enemy's shot from the weapon to the player's answer. The finding step listens to the
 * weapon and hands the shell over in the tutorial's Projectile, where the block step reads it, so
 * finding has to come first. The block step then freezes time, and ends on a press in the focus
 * circle or after enough time. Its Begin changes the time scale and an input rule that the rest of
 * the game shares, and End resets both.
 */
#include "game/hud/tutorials/ArtilleryShellTutorialSteps.h"

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "game/combat/shots/Projectile.h"
#include "game/enemies/NPCWeapon.h"
#include "game/enemies/infantry/AttackableSmallHumanoid.h"
#include "game/enemies/vehicles/GroundVehicles.h"
#include "game/hud/TutorialHUD.h"
#include "game/hud/tutorials/TutorialScreenManager.h"
#include "game/player/Player.h"
#include "game/player/PlayerWeaponControl.h"

namespace {

constexpr float kReadingTime = 1;  // real seconds

}  // namespace

void ArtilleryShellTutorial_FindProjectile::Describe(Fields<ArtilleryShellTutorial_FindProjectile>& f) {
    f.Base<TutorialStep>();
}

// The listener only notes the shot, and Update acts on it. Clearing the flag makes a repeated step
// wait for a new shell. A second shot before that Update replaces the first.
void ArtilleryShellTutorial_FindProjectile::Begin() {
    m_bProjectileShot = false;
    NPCWeapon* weapon = Unit() ? Weapon() : nullptr;
    if (!weapon) return;
    Listen(weapon->OnProjectileShot, [this](Projectile& shell) {
        m_projectile = &shell;
        m_bProjectileShot = true;
    });
}

NPCWeapon* ArtilleryShellTutorial_FindProjectile::Weapon() const {
    const auto* tank = UnitAs<AttackableMortarTank>();
    return tank ? tank->GetMainWeapon() : nullptr;
}

void ArtilleryShellTutorial_FindProjectile::Update(float) {
    auto* tutorial = m_bProjectileShot ? Tutorial<ArtilleryShellTutorial>() : nullptr;
    if (!tutorial) return;
    // The shell may have ended between the shot and this call, so both the reference and its state
    // are tested before it is handed on.
    if (!m_projectile || !m_projectile->IsRunning()) return OnFailed();
    tutorial->Projectile = m_projectile;
    OnSucceeded();
}

void GrenadeTutorial_FindProjectile::Describe(Fields<GrenadeTutorial_FindProjectile>& f) {
    f.Base<ArtilleryShellTutorial_FindProjectile>();
}

NPCWeapon* GrenadeTutorial_FindProjectile::Weapon() const {
    const auto* soldier = UnitAs<AttackableSmallHumanoid>();
    return soldier ? soldier->SecondaryWeapon.Get() : nullptr;
}

void ArtilleryShellTutorial_ShowBlockInfo::Describe(Fields<ArtilleryShellTutorial_ShowBlockInfo>& f) {
    f.Base<TutorialStep>();
    FIELD(m_infoStringID);
    FIELD(m_timeout);
}

void ArtilleryShellTutorial_ShowBlockInfo::Begin() {
    const auto* tutorial = Tutorial<ArtilleryShellTutorial>();
    const Projectile* shell = tutorial ? tutorial->Projectile.Get() : nullptr;
    if (shell && shell->GetState() != Projectile::EState::Active) return OnFailed();  // the player has shot it down
    m_hasAimed = false;
    Time::SetScale(0);
    PlayerWeaponControl::GetInstance().m_defaultWeaponInputOnlyAllowedInsideLargeFocusCircle = true;
    Listen(Walker().OnWeaponPress, [this](bool insideFocusCircle) {
        if (insideFocusCircle) OnSucceeded();
    });
    SetupClickableHUDCircle();
}

// Begin and PointOut both come through here, so the hole, the text and the manager's target are
// set from one newly computed point and stay together.
void ArtilleryShellTutorial_ShowBlockInfo::SetupClickableHUDCircle() const {
    const auto* tutorial = Tutorial<ArtilleryShellTutorial>();
    const Projectile* shell = tutorial ? Needed(tutorial->Projectile.Get(), "a projectile") : nullptr;
    if (!shell) return;
    const Vec2 at = OnScreen(shell->Object().Position());
    ShowHole(at);
    Overlay().ToggleInfoDialogOverTarget(true, at, m_infoStringID);
    TutorialScreenManager::GetInstance().SetTargetHolePos(at);
}

void ArtilleryShellTutorial_ShowBlockInfo::Update(float) {
    // Who is firing or aiming already need not press anew, but needs time to read, even if he lets go at once.
    m_hasAimed |= PlayerWeaponControl::GetInstance().IsAimedIntoFocusCircle();
    // With the default time-out, aiming at 0.2 s and letting go ends the step at 1 s, aiming for
    // the first time at 3 s ends it at once, and not aiming at all ends it at 4.5 s.
    if (SecondsShown() >= (m_hasAimed ? kReadingTime : m_timeout)) OnSucceeded();
}

// The scale goes to 1, not to what it was before Begin.
void ArtilleryShellTutorial_ShowBlockInfo::End() {
    HideHole();
    Overlay().ToggleInfoDialogOverTarget(false, {}, "");
    PlayerWeaponControl::GetInstance().m_defaultWeaponInputOnlyAllowedInsideLargeFocusCircle = false;
    Time::SetScale(1);
}
