/*
 * Runs guidance steps one at a time from the list that Init hands over. CheckTriggers takes the
 * first unfinished step that fits the screen and the moment, makes it current and runs its action
 * through BeginIntervention. The step stays current until EndIntervention or ClearIntervention
 * lets it go, and meanwhile both CheckTriggers and CheckCompletion turn back early. The static
 * methods share one State, so Init has to come before a check can find a step.
 */
#include "game/liveops/guidance/ZRInterventionSystem.h"

#include <fmt/format.h>

#include "engine/core/PerRun.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"
#include "game/hud/tutorials/TutorialCallOut.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"
#include "game/services/analytics/Analytics.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace intervention_system {
namespace {

constexpr std::string_view kAnyScreen = "Any";

// The data and the current step are plain pointers that are not deleted here, so whoever calls
// Init must keep the data alive until another Init replaces it.
struct State {
    ZRUIIInterventionData* s_data = nullptr;
    ZRUIIIntervention* s_currentIntervention = nullptr;
    std::string s_triggeringScreenID;
    bool s_clearArrowOnScreenTrans = false;
    ZRModuleLog s_Log{"Interventions"};
};

State& Now() { return PerRun<State>(); }

// An empty screen still matches a step that wants "Any"; CheckTriggers turns empty names away
// before it gets this far.
bool IsFor(std::string_view wanted, std::string_view screen) { return wanted == screen || wanted == kAnyScreen; }

// The map is on its way to a mission's details, and must not be turned to another mission.
bool WouldTurnTheMap(const ZRUIIIntervention& intervention, std::string_view screen) {
    // There is no default, so a compiler that warns of unhandled enumerators points here when an
    // action type is added. A step held back stays unfinished and can be found at a later check.
    switch (intervention.GetActionType()) {
    case InterventionActionType::SetSelectedMission:
    case InterventionActionType::SetSelectedMissionAndForce:
    case InterventionActionType::GoToNextLockedChapterGate:
        return screen == "CampaignMap" && UIScreen_CampaignMap::GetInstance() &&
               UIScreen_CampaignMap::JustPassingThrough();
    case InterventionActionType::InterventionPopup:
    case InterventionActionType::DialogByDefinition:
    case InterventionActionType::Dialog:
    case InterventionActionType::JumpToScreen:
    case InterventionActionType::JumpBackToScreen:
    case InterventionActionType::PlayMusic:
    case InterventionActionType::GoToAppStoreRating:
    case InterventionActionType::NoAction: return false;
    }
    return false;
}

}  // namespace
}  // namespace intervention_system

void ZRInterventionSystem::Init(ZRUIIInterventionData* data) {
    auto& state = intervention_system::Now();
    ClearIntervention();
    // An empty list is stored as null, so the checks have one pointer to test and index 0 exists
    // on the next line.
    state.s_data = data && data->GetInterventionCount() > 0 ? data : nullptr;
    if (state.s_data) state.s_data->GetIntervention(0)->SetUpCheckAndActionFunctions();
}

void ZRInterventionSystem::ResetToInitialState() {
    if (intervention_system::Now().s_data) intervention_system::Now().s_data->Reset();
}

void ZRInterventionSystem::CheckTriggers(std::string_view screen, Point point) {
    bool ignored = false;
    CheckTriggers(screen, point, ignored);
}

void ZRInterventionSystem::CheckTriggers(std::string_view screen, Point point, bool& interruptScreenTransition) {
    auto& state = intervention_system::Now();
    interruptScreenTransition = false;
    // Stands before the early return, so the arrow closes even without guidance or while a step
    // runs. Only ScreenActivation uses up the flag; other points leave it set.
    if (point == Point::ScreenActivation && std::exchange(state.s_clearArrowOnScreenTrans, false))
        TutorialCallOut::CloseCurrent();
    if (!state.s_data || state.s_currentIntervention || screen.empty()) return;

    ZRUIIIntervention* intervention = FindTriggered(screen, point);
    if (!intervention) return;
    // Set before the action runs, so that the action can already ask for it. If the action
    // declines, EndIntervention empties it again.
    state.s_triggeringScreenID = screen;
    interruptScreenTransition = intervention->InterruptsScreenTransition();
    BeginIntervention(*intervention);
}

// Needs s_data, which CheckTriggers has tested. The order of the list is the priority: the first
// step that fits wins.
ZRUIIIntervention* ZRInterventionSystem::FindTriggered(std::string_view screen, Point point) {
    using namespace intervention_system;
    ZRUIIInterventionData& data = *Now().s_data;
    for (int i = 0; i < data.GetInterventionCount(); ++i) {
        ZRUIIIntervention& intervention = *data.GetIntervention(i);
        if (intervention.IsCompleted()) continue;
        const Point wanted = intervention.GetTriggerPoint();
        // Immediate ignores both point and screen. A step that wants ScreenEntry on "Any" fits the
        // entry of whichever screen, but not a Refresh.
        const bool isNow =
            wanted == Point::Immediate || (wanted == point && IsFor(intervention.GetTriggerScreen(), screen));
        // The step's own conditions come last, so they are asked only when time and screen already
        // fit.
        if (isNow && !WouldTurnTheMap(intervention, screen) && intervention.CheckTriggerConditions())
            return &intervention;
    }
    return nullptr;
}

// Finishes at most one step per call, the first in the list that qualifies. Whether that step was
// ever started is not looked at here.
bool ZRInterventionSystem::CheckCompletion(std::string_view nextOrCurrentScreen, Point point,
                                           std::string_view previousScreen) {
    using namespace intervention_system;
    const State& state = Now();
    if (!state.s_data || state.s_currentIntervention) return false;
    for (int i = 0; i < state.s_data->GetInterventionCount(); ++i) {
        ZRUIIIntervention& intervention = *state.s_data->GetIntervention(i);
        if (intervention.IsCompleted()) continue;
        const Point wanted = intervention.GetCompletionPoint();
        const std::string& where = intervention.GetCompletionScreen();
        // Leaving a screen is noticed when the next one is asked for. Going from the map to Home
        // arrives as Home, ScreenActivation and the map, so a step done at ScreenExit is compared
        // with the last of the three.
        const bool isNow =
            wanted == Point::Immediate || (wanted == point && IsFor(where, nextOrCurrentScreen)) ||
            (wanted == Point::ScreenExit && point == Point::ScreenActivation && IsFor(where, previousScreen));
        if (!isNow || !intervention.CheckCompletionConditions()) continue;
        CompleteIntervention(&intervention);
        return true;
    }
    return false;
}

void ZRInterventionSystem::Refresh() {
    const std::string screen = ZRUIScreenManager::GetInstance().GetCurrentScreenName();
    if (screen.empty()) return;
    // Triggers come first: a step that starts here and stays current makes CheckCompletion return
    // at once.
    CheckTriggers(screen, Point::Refresh);
    CheckCompletion(screen, Point::Refresh, "");
}

void ZRInterventionSystem::BeginIntervention() {
    const auto& state = intervention_system::Now();
    if (!state.s_currentIntervention) return;
    ZRUIIIntervention& intervention = *state.s_currentIntervention;
    Log(fmt::format("---ZRUIInterventionSystem: BeginIntervention(): {}", intervention.DebugName()));
    const std::string identifier = intervention.GetUniqueIdentifier();
    // A step that declines is dropped without an event, which leaves the runner free for another
    // at the next check.
    if (!intervention.TriggerActionNow(*state.s_data)) return EndIntervention();
    Analytics::GetCastedInstance().RecordEvent_Intervention(identifier);
}

void ZRInterventionSystem::BeginIntervention(ZRUIIIntervention& intervention) {
    Log(
        fmt::format("---ZRUIInterventionSystem: BeginIntervention(intervention): Setting current and beginning "
                    "intervention: {}",
                    intervention.DebugName()));
    // Takes the place of whatever step was current, and leaves the triggering screen as it was. A
    // direct call skips the tests of CheckTriggers.
    intervention_system::Now().s_currentIntervention = &intervention;
    BeginIntervention();
}

void ZRInterventionSystem::CompleteIntervention(ZRUIIIntervention* intervention) {
    // Does not touch the current step; letting that go takes a call of its own.
    if (intervention) intervention->TriggerCompletion();
}

void ZRInterventionSystem::EndIntervention() {
    if (intervention_system::Now().s_currentIntervention) ClearIntervention();
}

void ZRInterventionSystem::ClearIntervention() {
    intervention_system::Now().s_currentIntervention = nullptr;
    intervention_system::Now().s_triggeringScreenID.clear();
}

void ZRInterventionSystem::ClearArrowOnNextScreenTransition() {
    // Only a note for later: CheckTriggers closes the arrow at the next ScreenActivation.
    intervention_system::Now().s_clearArrowOnScreenTrans = true;
}
const std::string& ZRInterventionSystem::GetTriggeringScreen() {
    // This refers to the live string, which empties when the step ends. Copy it to keep the name
    // longer.
    return intervention_system::Now().s_triggeringScreenID;
}
const ZRUIIIntervention* ZRInterventionSystem::GetCurrentIntervention() {
    return intervention_system::Now().s_currentIntervention;
}
ZRUIIInterventionData* ZRInterventionSystem::GetInterventionData() { return intervention_system::Now().s_data; }
void ZRInterventionSystem::Log(std::string_view line) { intervention_system::Now().s_Log.Write(line); }
