/*
 * Enters the HUD and tutorial classes in the class registry, one call for each type, after two
 * other registration functions have run. Nothing here runs by itself: RegisterHUDClasses has to be
 * called before anything looks these classes up. The includes supply the types that the calls
 * name.
 */
#include "engine/data/ClassRegistry.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDAnimatedMeleeIndicator.h"
#include "game/hud/HUDBuffBar.h"
#include "game/hud/HUDCheckpointNotification.h"
#include "game/hud/HUDCombatText.h"
#include "game/hud/HUDCooldown.h"
#include "game/hud/HUDDevBorders.h"
#include "game/hud/HUDEnemyHealthBar.h"
#include "game/hud/HUDFloatingHealthBars.h"
#include "game/hud/HUDFloatingText.h"
#include "game/hud/HUDFuryMeter.h"
#include "game/hud/HUDFuryWinningIcon.h"
#include "game/hud/HUDHealthBar.h"
#include "game/hud/HUDKeepBelow.h"
#include "game/hud/HUDLockedTarget.h"
#include "game/hud/HUDMPMeleeWarning.h"
#include "game/hud/HUDMeleeTimingIndicator.h"
#include "game/hud/HUDMissionDialog.h"
#include "game/hud/HUDMissionDialogPopup.h"
#include "game/hud/HUDObjective.h"
#include "game/hud/HUDPause.h"
#include "game/hud/HUDScoreBox.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/hud/InGameUIBackground.h"
#include "game/hud/InGameUIBanners.h"
#include "game/hud/TutorialAimingHand.h"
#include "game/hud/TutorialBackgroundWithHole.h"
#include "game/hud/TutorialBubble.h"
#include "game/hud/TutorialHUD.h"

// Declared here by hand instead of through a header, so a renamed definition shows up only as a
// link error.
void RegisterTutorialStepClasses();

void RegisterHUDSessionLines();

void RegisterHUDClasses() {
    RegisterHUDSessionLines();
    RegisterTutorialStepClasses();
    // From here on the list is alphabetical, with capitals before small letters: HUDMPMeleeWarning
    // stands before HUDMeleeTimingIndicator. Keeping that order makes a missing class easier to
    // spot.
    ClassRegistry::Add<HUD>();
    ClassRegistry::Add<HUDAnimatedMeleeIndicator>();
    // One header can hold several classes: HUDBuffBar.h brings HUDBuff, HUDBuffBar and
    // HUDConsumable, and each has its own line here. A new class therefore needs a line even when
    // its header is already included.
    ClassRegistry::Add<HUDBuff>();
    ClassRegistry::Add<HUDBuffBar>();
    ClassRegistry::Add<HUDCheckpointNotification>();
    // Being handed out by a pool makes no difference here: a pooled class is registered like the
    // rest.
    ClassRegistry::Add<HUDCombatText>();
    ClassRegistry::Add<HUDConsumable>();
    ClassRegistry::Add<HUDCooldown>();
    ClassRegistry::Add<HUDCooldownBrennet>();
    ClassRegistry::Add<HUDCooldownCannon>();
    ClassRegistry::Add<HUDCooldownCarapace>();
    ClassRegistry::Add<HUDCooldownSet>();
    ClassRegistry::Add<HUDCooldownShield>();
    ClassRegistry::Add<HUDDevBorders>();
    ClassRegistry::Add<HUDEnemyHealthBar>();
    ClassRegistry::Add<HUDFloatingHealthBar>();
    ClassRegistry::Add<HUDFloatingHealthBars>();
    ClassRegistry::Add<HUDFloatingText>();
    ClassRegistry::Add<HUDFuryMeter>();
    ClassRegistry::Add<HUDFuryWinningIcon>();
    ClassRegistry::Add<HUDHealthBar>();
    ClassRegistry::Add<HUDKeepBelow>();
    ClassRegistry::Add<HUDLockedTarget>();
    ClassRegistry::Add<HUDMPMeleeWarning>();
    ClassRegistry::Add<HUDMeleeTimingIndicator>();
    ClassRegistry::Add<HUDMissionDialog>();
    ClassRegistry::Add<HUDMissionDialogPopup>();
    ClassRegistry::Add<HUDMissionDialogPopupAdjuster>();
    ClassRegistry::Add<HUDObjective>();
    ClassRegistry::Add<HUDObjectiveHealthBar>();
    ClassRegistry::Add<HUDObjectiveKillCount>();
    ClassRegistry::Add<HUDObjectivePercentageBar>();
    ClassRegistry::Add<HUDObjectiveTimer>();
    ClassRegistry::Add<HUDPause>();
    ClassRegistry::Add<HUDScoreBox>();
    ClassRegistry::Add<HUDShieldCharge>();
    ClassRegistry::Add<HUDThreatIndicator>();
    ClassRegistry::Add<InGameUIBackground>();
    ClassRegistry::Add<InGameUIBanners>();
    ClassRegistry::Add<TutorialAimingHand>();
    ClassRegistry::Add<TutorialBackgroundWithHole>();
    ClassRegistry::Add<TutorialBubble>();
    ClassRegistry::Add<TutorialHUD>();
}
