/*
 * Enters the component classes of the forge's page in the class registry, in one call of
 * RegisterForgeClasses. The headers are needed for the class types that are passed as template
 * arguments. A class need not have a header of its own name: no include here is called after
 * Crafting_Workbench or Crafting_Facilities, for instance.
 */
#include "engine/data/ClassRegistry.h"
#include "game/screens/knight/forge/CraftingPanels.h"
#include "game/screens/knight/forge/CraftingSlot.h"
#include "game/screens/knight/forge/CraftingTemplate.h"
#include "game/screens/knight/forge/Crafting_AdvisorAction.h"
#include "game/screens/knight/forge/Crafting_AdvisorArea.h"
#include "game/screens/knight/forge/Crafting_Cast.h"
#include "game/screens/knight/forge/Crafting_ForgeAnimator.h"
#include "game/screens/knight/forge/Crafting_ItemsToCollectNotification.h"
#include "game/screens/knight/forge/Crafting_LockedPipeline.h"
#include "game/screens/knight/forge/Crafting_MessageArea.h"
#include "game/screens/knight/forge/Crafting_PipelineButton.h"
#include "game/screens/knight/forge/Crafting_PipelineSelectionArea.h"
#include "game/screens/knight/forge/Crafting_SourceArea.h"
#include "game/screens/knight/forge/Crafting_UnlockedPipeline.h"
#include "game/screens/knight/forge/Crafting_UpgradesArea.h"
#include "game/screens/knight/forge/UICraftingCompleteNotification.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"

// A new component of this page needs its header above and a line here, and the list is kept in
// alphabetical order. UICraftingCompleteNotificationData is left out: it is no component with
// fields to describe, but a plain object that is constructed with its notification and its item.
void RegisterForgeClasses() {
    ClassRegistry::Add<CraftingSlot>();
    ClassRegistry::Add<CraftingTemplate>();
    ClassRegistry::Add<Crafting_AdvisorAction>();
    ClassRegistry::Add<Crafting_AdvisorArea>();
    ClassRegistry::Add<Crafting_AdvisorRequirement>();
    ClassRegistry::Add<Crafting_Cast>();
    ClassRegistry::Add<Crafting_CompletedItem>();
    ClassRegistry::Add<Crafting_Facilities>();
    ClassRegistry::Add<Crafting_ForgeAnimator>();
    ClassRegistry::Add<Crafting_ItemsToCollectNotification>();
    ClassRegistry::Add<Crafting_LockedPipeline>();
    ClassRegistry::Add<Crafting_MessageArea>();
    ClassRegistry::Add<Crafting_PipelineButton>();
    ClassRegistry::Add<Crafting_PipelineSelectionArea>();
    ClassRegistry::Add<Crafting_SourceArea>();
    ClassRegistry::Add<Crafting_UnlockedPipeline>();
    ClassRegistry::Add<Crafting_UpgradesArea>();
    ClassRegistry::Add<Crafting_Workbench>();
    ClassRegistry::Add<UICraftingCompleteNotification>();
    ClassRegistry::Add<UIScreen_Crafting>();
}
