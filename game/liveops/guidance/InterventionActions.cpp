/*
 * Supplies the functions that TriggerActionNow calls through s_actions. Where an action needs a
 * target, the step's ActionData names it: a popup, dialog, screen or mission. Dialogs are queued
 * and leave the step current, while jumps and selections hand over to the screens and then call
 * ClearIntervention themselves. A lookup that finds nothing clears the step too, since no dialog
 * would close later to do it.
 */
#include "engine/scene/SceneObject.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/liveops/guidance/Intervention.h"
#include "game/liveops/guidance/InterventionData.h"
#include "game/screens/knight/wargear/UIScreen_Wargear.h"
#include "game/screens/knight/wargear/WargearItemSlotButton.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/ZRRating.h"
#include "game/services/purchases/IAPPackManager.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/dialogs/UIDialog_StoryPopup.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"

// What a step of the guidance does when it starts. One that shows something stays the current step until that closes;
// any other ends at once.
namespace intervention_actions {
namespace {

using Dialogs = ZRUIDialogManager;
using Text = std::string_view;

constexpr float kBackdropAlpha = 0.75f;

// Puts the name of the slot button that needs an upgrade into the popup it is given. The name
// stays as it was outside the front end, without the wargear screen or when no upgrade helps.
void FindButtonOfSlotToUpgrade(InterventionPopup& popup) {
    FrontEnd* frontEnd = FrontEnd::GetInstance();
    ItemSlot slot = ItemSlot::None;
    if (!frontEnd || !frontEnd->GetWargearAdvisor().WillAnUpgradeHelpUnblockThisMission(slot)) return;
    const UIScreen_Wargear* wargear = UIScreen_Wargear::GetInstance();
    const WargearItemSlotButton* button = wargear && slot != ItemSlot::None ? wargear->GetSlotButton(slot) : nullptr;
    if (button) popup.ButtonName = button->Object().Name();
}

void DoAction_InterventionPopup(Text name, ZRUIIInterventionData& data, bool alreadyTriggered) {
    auto* own = dynamic_cast<InterventionData*>(&data);
    InterventionPopup* popup = own ? own->GetPopup(name) : nullptr;
    auto* dialog = Dialogs::GetListedDialog<UIDialog_StoryPopup>("UIDialog_StoryPopup");
    if (!popup || !dialog) return ZRInterventionSystem::ClearIntervention();
    // Comes before SetUp and arrowOnly, so that the one gets the final button name and the other
    // tests it.
    if (popup->ButtonLookupType == InterventionPopup::ButtonLookupTypes::WargearSlotNeedsUpgrade)
        FindButtonOfSlotToUpgrade(*popup);

    dialog->SetUp(*popup);
    // A later showing in the same run skips the talk if there is a button to point at. On the
    // first showing the dialog is queued, unless the layout is "ButtonOnly".
    const bool arrowOnly =
        popup->CustomScene->Layout == "ButtonOnly" || (alreadyTriggered && !popup->ButtonName.empty());
    if (arrowOnly) return dialog->CloseAndClearIntervention();
    Dialogs::SetBackgroundMaxAlpha(kBackdropAlpha);
    Dialogs::QueueDialog(dialog, Dialogs::BackgroundMode::Solid, popup->Delay);
}

// Searches below the screen that triggered the step. The first definition of that name is queued
// and ends the function; the clearing at the end is reached when there is no such screen or
// definition.
void DoAction_DialogByDefinition(Text name, ZRUIIInterventionData&, bool) {
    const ZRUIScreen* screen =
        ZRUIScreenManager::GetInstance().FindScreenByName(ZRInterventionSystem::GetTriggeringScreen());
    if (screen)
        for (ZRUIDialogDefinition* definition : screen->Object().GetAllBelow<ZRUIDialogDefinition>())
            if (definition->Object().Name() == name)
                return Dialogs::QueueDialog(definition, Dialogs::BackgroundMode::Blur, 0);
    ZRInterventionSystem::ClearIntervention();
}

void DoAction_Dialog(Text name, ZRUIIInterventionData&, bool) {
    ZRUIDialogBase* dialog = Dialogs::GetListedDialog(name);
    if (!dialog) return ZRInterventionSystem::ClearIntervention();
    Dialogs::QueueDialog(dialog, Dialogs::BackgroundMode::Blur, 0);
}

void RecordDeal() {
    Analytics& analytics = Analytics::GetCastedInstance();
    // The last-chance deal goes first, so at most one event is sent: with both deals present, just
    // the expiry is recorded.
    if (const AS_IAPItem* lastChance = IAPPackManager::GetLastChanceDeal())
        analytics.RecordEvent_InterventionDealExpired(lastChance->StoreConnectID());
    else if (const AS_IAPItem* deal = IAPPackManager::GetCurrentPackDeal())
        analytics.RecordEvent_InterventionDealActivated(deal->StoreConnectID());
}

void DoAction_JumpToScreen(Text screen, ZRUIIInterventionData&, bool) {
    // With "Deal" as the data and a step triggered on "Home", the way back from Deal leads to
    // Home. The triggering screen is read while the step is still current.
    ZRUIScreenManager::GetInstance().SetBackScreen(screen, ZRInterventionSystem::GetTriggeringScreen());
    UIActions::GoToScreen(screen);
    ZRInterventionSystem::ClearIntervention();
    if (screen == "Deal") RecordDeal();
}

void DoAction_JumpBackToScreen(Text screen, ZRUIIInterventionData&, bool) {
    UIActions::GoBackToScreen(screen);
    ZRInterventionSystem::ClearIntervention();
}

void DoAction_SetSelectedMission(Text mission, ZRUIIInterventionData&, bool) {
    UIScreen_CampaignMap::SelectMissionBeforeEnter(mission, false, false);
    ZRInterventionSystem::ClearIntervention();
}

void DoAction_SetSelectedMissionAndForce(Text mission, ZRUIIInterventionData&, bool) {
    UIScreen_CampaignMap::SelectMissionBeforeEnter(mission, true, true);
    ZRInterventionSystem::ClearIntervention();
}

// Takes no data, as the gate is looked up when the step runs. If the next locked chapter is 4, it
// selects 3.
void DoAction_GoToNextLockedChapterGate(Text, ZRUIIInterventionData&, bool) {
    UIScreen_CampaignMap::SelectChapterBeforeEnter(GameDataUnlocking::GetNextLockedChapter() - 1, false);
    ZRInterventionSystem::ClearIntervention();
}

void DoAction_GoToAppStoreRating(Text, ZRUIIInterventionData&, bool) { ZRRating::ShowRatingDialog(0); }
void DoAction_PlayMusic(Text, ZRUIIInterventionData&, bool) {}
void DoAction_NoAction(Text, ZRUIIInterventionData&, bool) {}

}  // namespace
}  // namespace intervention_actions

void Intervention::SetUpActions() {
    using namespace intervention_actions;
    // Position is the key: ActionType's value is the index, so the order has to match
    // InterventionActionType. The functions share one signature, so the compiler would accept two
    // swapped entries.
    s_actions = {DoAction_InterventionPopup,
                 DoAction_DialogByDefinition,
                 DoAction_Dialog,
                 DoAction_JumpToScreen,
                 DoAction_JumpBackToScreen,
                 DoAction_PlayMusic,
                 DoAction_SetSelectedMission,
                 DoAction_SetSelectedMissionAndForce,
                 DoAction_GoToNextLockedChapterGate,
                 DoAction_GoToAppStoreRating,
                 DoAction_NoAction};
}
