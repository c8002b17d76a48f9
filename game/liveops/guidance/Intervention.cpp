/*
 * Takes a step of the guidance from its conditions to its end. The checks for trigger and
 * completion both go through CheckConditionList, which calls a function from s_checks for each
 * trigger; TriggerActionNow calls one from s_actions, and TriggerCompletion marks the step and its
 * dependants done. SetUpCheckAndActionFunctions has to fill both tables before any of that. Done
 * shuts a step off for good, while PreviouslyShownThisSession does so just for steps with
 * OnlyShowOnce.
 */
#include "game/liveops/guidance/Intervention.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/data/Fields.h"
#include "game/foundation/text/Culture.h"
#include "game/foundation/text/ZRText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/hud/tutorials/WargearTutorialsChecker.h"

namespace intervention {
namespace {

// To rule the step out, an entry of the comma-separated list must equal the current platform's
// name as a whole and in the same case.
bool IsAvailableOnThisPlatform(std::string_view disabledOn) {
    return std::ranges::count(Strings::Split(disabledOn, ','), EnumName(ZRText::s_currentPlatform)) == 0;
}

}  // namespace
}  // namespace intervention

// Done, PreviouslyShownThisSession and the dependants are left out: they are state and links, not
// part of the step's written data.
void Intervention::Describe(Fields<Intervention>& f) {
    FIELD(SaveID).AsElement();
    FIELD(SetFlagOnDisplay).AsElement();
    FIELD(ClearFlagOnComplete).AsElement();
    FIELD(Log).AsElement();
    FIELD(FleetingArrow).AsElement();
    FIELD(TriggerConditions);
    FIELD(CompletionConditions);
    FIELD(ActionType).AsElement();
    FIELD(ActionData).AsElement();
    FIELD(Repeats).AsElement();
    FIELD(OnlyShowOnce).AsElement();
}

void Intervention::SetUpCheckAndActionFunctions() {
    SetUpChecks();
    SetUpActions();
}

bool Intervention::InterruptsScreenTransition() const {
    return ActionType == InterventionActionType::JumpToScreen || ActionType == InterventionActionType::JumpBackToScreen;
}

std::string Intervention::DebugName() const {
    return fmt::format("[{}:{}]", EnumName(ActionType), ActionData.empty() ? "--" : ActionData);
}

bool Intervention::CheckTriggerConditions() {
    if (GameData::GetInstance().InterventionsDisabled || Done || (OnlyShowOnce && PreviouslyShownThisSession))
        return false;
    if (Log) ZRInterventionSystem::Log("----Checking Conditions for trigger of: " + DebugName());
    const bool passed = CheckConditionList(TriggerConditions);
    if (passed && Log) ZRInterventionSystem::Log("---CheckTriggerConditions() returning true for: " + DebugName());
    return passed;
}

bool Intervention::CheckCompletionConditions() {
    if (GameData::GetInstance().InterventionsDisabled || !CheckConditionList(CompletionConditions)) return false;
    ZRInterventionSystem::Log("---CheckCompletionConditions() returning true for intervention: " + DebugName());
    return true;
}

// Looks at every trigger, also when the answer is clear: some of them forget what they have told.
bool Intervention::CheckConditionList(const ConditionsData& conditions) const {
    // On a disabled platform the list fails whatever its triggers would say. This holds for
    // completion as well as for the trigger.
    if (!conditions.Triggers || !intervention::IsAvailableOnThisPlatform(conditions.DisableOnPlatforms)) return false;
    const std::vector<InterventionTrigger>& triggers = conditions.Triggers->m_triggers;
    size_t numPassed = 0;
    for (const InterventionTrigger& trigger : triggers) {
        const bool passed = s_checks[static_cast<size_t>(trigger.TriggerType)](trigger.Data);
        numPassed += passed;
        if (Log)
            ZRInterventionSystem::Log(fmt::format("--- CONDITION CHECK: {}: {}. {}", passed ? "-PASSED-" : "xFAILEDx",
                                                  EnumName(trigger.TriggerType), DebugName()));
    }
    const std::string anyOrAll = Culture::ToLower(conditions.AnyOrAll);
    // With two of three triggers passed, "any" holds and "all" does not. An empty list passes as
    // "all", 0 of 0, and fails as "any". Another word fails in either case.
    return anyOrAll == "all" ? numPassed == triggers.size() : anyOrAll == "any" && numPassed > 0;
}

bool Intervention::TriggerActionNow(ZRUIIInterventionData& data) {
    if (OnlyShowOnce && PreviouslyShownThisSession) {
        ZRInterventionSystem::Log(
            "---TriggerActionNow(): Returning false as this was previously shown and is set to "
            "only show once per session: " +
            DebugName());
        return false;
    }
    ZRInterventionSystem::Log("---TriggerActionNow(): Triggering intervention: " + DebugName());
    if (!SetFlagOnDisplay.empty()) WargearTutorialsChecker::SetTutorialFlag(SetFlagOnDisplay);
    // The action gets the old value, false on the first showing, and the mark is set after it. Set
    // earlier, it would send a popup with a button straight to its arrow, without the talk.
    s_actions[static_cast<size_t>(ActionType)](ActionData, data, PreviouslyShownThisSession);
    PreviouslyShownThisSession = true;
    if (CompletionConditions.When == ZRUIInterventionTriggerPoint::Immediate) TriggerCompletion();
    if (ActionType == InterventionActionType::InterventionPopup && FleetingArrow)
        ZRInterventionSystem::ClearArrowOnNextScreenTransition();
    return true;
}

void Intervention::TriggerCompletion() {
    if (!Repeats) {
        ZRInterventionSystem::Log("Marking intervention done: " + DebugName());
        Done = true;
        if (!ClearFlagOnComplete.empty()) WargearTutorialsChecker::ClearTutorialFlag(ClearFlagOnComplete);
        // Marked directly and not through their own TriggerCompletion: their flags stay as they
        // are and their own dependants are not followed, so steps that list each other cannot call
        // back and forth.
        for (Intervention* dependant : m_completionDependants) {
            if (dependant->Repeats) continue;
            ZRInterventionSystem::Log("Marking DEPENDENT intervention done: " + dependant->DebugName());
            dependant->Done = true;
        }
    }
    GameData::GetInstance().RequestSaveGame();
}
