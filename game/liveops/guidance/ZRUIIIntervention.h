#pragma once

#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"

class ZRUIIInterventionData;

// When the runner looks whether something starts or is done.
enum class ZRUIInterventionTriggerPoint {
    ScreenActivation,  // a switch to the screen is asked for
    ScreenEntry,       // the screen has become the current one
    ScreenEntered,     // and has faded in
    ScreenExit,        // only for what is done: a switch away from the screen is asked for
    Refresh,           // a screen asks for another look
    Immediate,         // at every look; what is done Immediately is done as soon as it starts
    Never
};
ENUM_NAMES(ZRUIInterventionTriggerPoint, ScreenActivation, ScreenEntry, ScreenEntered, ScreenExit, Refresh, Immediate,
           Never);

enum class InterventionActionType {
    InterventionPopup,
    DialogByDefinition,
    Dialog,
    JumpToScreen,
    JumpBackToScreen,
    PlayMusic,
    SetSelectedMission,
    SetSelectedMissionAndForce,
    GoToNextLockedChapterGate,
    GoToAppStoreRating,
    NoAction
};
ENUM_NAMES(InterventionActionType, InterventionPopup, DialogByDefinition, Dialog, JumpToScreen, JumpBackToScreen,
           PlayMusic, SetSelectedMission, SetSelectedMissionAndForce, GoToNextLockedChapterGate, GoToAppStoreRating,
           NoAction);

// One step of the guidance, as its runner sees it.
class ZRUIIIntervention {
public:
    virtual ~ZRUIIIntervention() = default;

    virtual void SetUpCheckAndActionFunctions() = 0;  // once, asked of the first step for all
    virtual bool IsCompleted() const = 0;
    virtual bool InterruptsScreenTransition() const = 0;

    virtual ZRUIInterventionTriggerPoint GetTriggerPoint() const = 0;
    virtual const std::string& GetTriggerScreen() const = 0;  // "Any" for all
    virtual bool CheckTriggerConditions() = 0;
    virtual bool TriggerActionNow(ZRUIIInterventionData& data) = 0;  // false when it is not to be shown again

    virtual ZRUIInterventionTriggerPoint GetCompletionPoint() const = 0;
    virtual const std::string& GetCompletionScreen() const = 0;
    virtual bool CheckCompletionConditions() = 0;
    virtual void TriggerCompletion() = 0;

    virtual std::string GetUniqueIdentifier() const = 0;
    virtual InterventionActionType GetActionType() const = 0;
    virtual std::string DebugName() const = 0;
};

// All steps, in the order in which the runner looks at them.
class ZRUIIInterventionData {
public:
    virtual ~ZRUIIInterventionData() = default;

    virtual int GetInterventionCount() const = 0;
    virtual ZRUIIIntervention* GetIntervention(int index) = 0;
    virtual ZRUIIIntervention* GetInterventionBySaveID(int saveID) = 0;  // none if there is no such step
    virtual ZRUIIIntervention* GetIntervention(std::string_view actionData) = 0;
    virtual void Reset() = 0;  // none of them is done
};
