/*
 * Hands the tutorial classes to the ClassRegistry in one function, with one Add for each class.
 * The list takes in whole tutorials, the steps they are made of, and a screen. Since the calls are
 * written out, a class that is left off the list is not registered here, however complete its own
 * code may be. Add takes the class as its template argument, so the header that declares it has to
 * be included above.
 */
#include "engine/data/ClassRegistry.h"
#include "game/hud/tutorials/AS_BaseTutorial.h"
#include "game/hud/tutorials/ArtilleryShellTutorialSteps.h"
#include "game/hud/tutorials/BaseTutorialSteps.h"
#include "game/hud/tutorials/BaseTutorial_ToggleRipple.h"
#include "game/hud/tutorials/MeleeTutorialSteps.h"
#include "game/hud/tutorials/MultiplayerTutorialSteps.h"
#include "game/hud/tutorials/ShieldTutorialSteps.h"
#include "game/hud/tutorials/TutorialCallOut.h"
#include "game/hud/tutorials/UIScreen_Tutorial_Weapon.h"
#include "game/hud/tutorials/WeaponTutorialSteps.h"

// The list is sorted by name in ASCII order, in which capitals come before the underscore and the
// underscore before small letters. So AS_BaseTutorial stands before ArtilleryShellTutorial, and
// Shield_Tutorial after the ShieldTutorial_ steps. Keeping to that order makes a missing or
// doubled entry easy to spot.
void RegisterTutorialStepClasses() {
    ClassRegistry::Add<AS_BaseTutorial>();
    ClassRegistry::Add<ArtilleryShellTutorial>();
    ClassRegistry::Add<ArtilleryShellTutorial_FindProjectile>();
    ClassRegistry::Add<ArtilleryShellTutorial_ShowBlockInfo>();
    ClassRegistry::Add<BaseTutorial_CheckAttackableObjectIsAlive>();
    ClassRegistry::Add<BaseTutorial_CheckIfNeedToStartTutorial>();
    ClassRegistry::Add<BaseTutorial_DisableWeaponAndShieldInput>();
    ClassRegistry::Add<BaseTutorial_FindAttackableObject>();
    ClassRegistry::Add<BaseTutorial_HighlightWithInfo>();
    ClassRegistry::Add<BaseTutorial_IncrementTutorialShowCount>();
    ClassRegistry::Add<BaseTutorial_IsPlayerEquipedWithItem>();
    ClassRegistry::Add<BaseTutorial_RestoreWeaponAndShieldInput>();
    ClassRegistry::Add<BaseTutorial_SetTimeScale>();
    ClassRegistry::Add<BaseTutorial_ToggleLargeCentralInfoBox>();
    ClassRegistry::Add<BaseTutorial_TogglePauseBtn>();
    ClassRegistry::Add<BaseTutorial_ToggleRipple>();
    ClassRegistry::Add<BaseTutorial_ToggleThreatIndicatorInteraction>();
    ClassRegistry::Add<BaseTutorial_ToggleWeaponAndShielAvailability>();
    ClassRegistry::Add<BaseTutorial_Wait>();
    ClassRegistry::Add<BaseTutorial_WaitForTap>();
    ClassRegistry::Add<ControlOptionsPopup>();
    ClassRegistry::Add<ControlsTutorial>();
    ClassRegistry::Add<GrenadeTutorial_FindProjectile>();
    ClassRegistry::Add<MeleeTutorial>();
    ClassRegistry::Add<MeleeTutorial_CheckIfUnitKilled>();
    ClassRegistry::Add<MeleeTutorial_FailedToTapOnMeleeIndicator>();
    ClassRegistry::Add<MeleeTutorial_FindMeleeIndicator>();
    ClassRegistry::Add<MeleeTutorial_MeleeTap>();
    ClassRegistry::Add<MeleeTutorial_ShowMeleeBarInteraction>();
    ClassRegistry::Add<MeleeTutorial_TapOnMeleeIndicator>();
    ClassRegistry::Add<MeleeTutorial_ToggleMeleeIndicatorTap>();
    ClassRegistry::Add<MeleeTutorial_ToggleMeleeThreatIndicatorTapInfo>();
    ClassRegistry::Add<MeleeTutorial_WaitForMeleeBarToProgressBeforeAllowingTap>();
    ClassRegistry::Add<MeleeTutorial_WaitForMeleeInitiatedByEnemy>();
    ClassRegistry::Add<MeleeTutorial_WarningAboutMeleeInitiatedByEnemy>();
    ClassRegistry::Add<MultiplayerTutorial_PresentFuryBarHint>();
    ClassRegistry::Add<MultiplayerTutorial_SetEnemyFuryConstraint>();
    ClassRegistry::Add<MultiplayerTutorial_WaitForMeleeWarning>();
    ClassRegistry::Add<ShieldTutorial_BlockShieldXTimes>();
    ClassRegistry::Add<ShieldTutorial_End>();
    ClassRegistry::Add<ShieldTutorial_FindRandomAttackableEnemyWithShieldIndicator>();
    ClassRegistry::Add<ShieldTutorial_FindShieldIndicator>();
    ClassRegistry::Add<ShieldTutorial_ModifyShieldChargeReloadSpeed>();
    ClassRegistry::Add<ShieldTutorial_ShowBlockWithShieldInfo>();
    ClassRegistry::Add<ShieldTutorial_ToggleBlockWithShieldInfoWithoutTarget>();
    ClassRegistry::Add<ShieldTutorial_ToggleShieldAmmoHint>();
    ClassRegistry::Add<ShieldTutorial_ToggleShieldAvailability>();
    ClassRegistry::Add<ShieldTutorial_WaitForShieldToNearCompletion>();
    ClassRegistry::Add<Shield_Tutorial>();
    ClassRegistry::Add<TutorialCallOut>();
    // A UIScreen and not a TutorialStep: the registry takes both, as each brings a static Describe
    // that lists its fields.
    ClassRegistry::Add<UIScreen_Tutorial_Weapon>();
    ClassRegistry::Add<WeaponTutorial>();
    // From here to the end of the list stand the steps of WeaponTutorialSteps.cpp. A new step
    // there needs its Describe, which starts with the fields of TutorialStep, and a line here.
    ClassRegistry::Add<WeaponTutorial_HideWeaponInfoOverEnemy>();
    ClassRegistry::Add<WeaponTutorial_ShowWeaponInfoOverEnemy>();
    ClassRegistry::Add<WeaponTutorial_ToggleBasicAvailability>();
    ClassRegistry::Add<WeaponTutorial_ToggleCarapaceAvailability>();
    ClassRegistry::Add<WeaponTutorial_ToggleForceTouchZoomingAbility>();
    ClassRegistry::Add<WeaponTutorial_ToggleWeaponInteraction>();
    ClassRegistry::Add<WeaponTutorial_UpdateCarapaceWeaponAnim>();
    ClassRegistry::Add<WeaponTutorial_WaitForWeaponInput>();
    // The zoom steps are declared together with the weapon steps; only their prefix moves them to
    // the end.
    ClassRegistry::Add<ZoomTutorial_TogglePlayerZoomAbility>();
    ClassRegistry::Add<ZoomTutorial_ToggleZoomTutorialUI>();
    ClassRegistry::Add<ZoomTutorial_WaitForZoom>();
}
