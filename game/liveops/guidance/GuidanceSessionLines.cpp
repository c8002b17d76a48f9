/*
 * Lets a scripted session drive and check the guidance. The functions in guidance_lines are the
 * bodies of lines such as "hear out" and "arrow", which RegisterGuidanceSessionLines enters in the
 * SessionTable. They act on the same intervention system, dialogs and screens as the game and keep
 * no state of their own, so a result depends on the step and screen that are current when the line
 * runs.
 */
#include <fmt/format.h>

#include "engine/scene/SceneObject.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/hud/tutorials/TutorialCallOut.h"
#include "game/liveops/guidance/Intervention.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "game/ui/widgets/ZRRecommendedActivityBase.h"
#include "game/ui/widgets/ZRRecommendedActivityHolder.h"

namespace guidance_lines {

constexpr float kPatience = 30;  // seconds

// Steps are told apart by their ActionData. Empty stands for no current step, for one of another
// class and for one without data.
std::string RunningStep() {
    const auto* step = dynamic_cast<const Intervention*>(ZRInterventionSystem::GetCurrentIntervention());
    return step ? step->ActionData : "";
}

// Waits for a talk, reads it and taps through all its pages. Without a name: one that may come now.
void HearOut(Session& session, const SessionArguments& arguments) {
    std::string talk = arguments.Has(0) ? arguments.Text(0) : "";
    // Both are needed: a step can be current while its dialog still waits out its delay, and a
    // dialog can be open without a step.
    const auto isTold = [&] {
        const bool isRead = ZRUIDialogManager::GetActiveDialog() && !RunningStep().empty();
        return isRead && (talk.empty() || RunningStep() == talk);
    };
    // A named talk has 30 seconds to come before the line fails. Without a name, 2 seconds without
    // a talk end the line quietly.
    if (!session.PlayUntil(isTold, talk.empty() ? 2 : kPatience)) {
        if (talk.empty()) return;
        session.Fail(fmt::format("the guidance is at \"{}\"", RunningStep()));
    }
    talk = RunningStep();
    // At most nine taps, each with a second of play before and after it. The loop ends once
    // another step or none is current, so a talk that follows is not tapped away.
    for (int page = 0; page < 9 && RunningStep() == talk; ++page) {
        session.Play(1);
        SessionTable::Play(session, "tap \"UIDialog_StoryPopup/Continue\"");
        session.Play(1);
    }
    if (RunningStep() == talk) session.Fail("the talk does not end");
}

// What repeats goes on, such as the way to a missed deal.
void EndTalks(Session&, const SessionArguments&) {
    ZRUIIInterventionData* guidance = ZRInterventionSystem::GetInterventionData();
    for (int i = 0; guidance && i < guidance->GetInterventionCount(); ++i)
        guidance->GetIntervention(i)->TriggerCompletion();
}

void BeginAnew(Session&, const SessionArguments&) { ZRInterventionSystem::ResetToInitialState(); }

Finding CheckArrow(Session&, const SessionArguments& arguments) {
    const std::string shown = TutorialCallOut::TargetName();
    if (shown.empty()) return {false, "no arrow is shown"};
    // Without a name, any shown arrow passes. The text names the target either way, so a failed
    // check tells where the arrow points.
    return {!arguments.Has(0) || shown == arguments.Text(0), "the arrow points at " + shown};
}

// One of Home's cards, whether or not it has something to suggest. The carousel rests on it.
void ShowCard(Session& session, const SessionArguments& arguments) {
    SceneObject& home = ZRUIScreenManager::GetInstance().GetCurrentScreen()->Object();
    for (auto* carousel : home.GetAllBelow<ZRRecommendedActivityHolder>(Hidden::Include)) carousel->Pause(true);
    bool isFound = false;
    for (auto* card : home.GetAllBelow<ZRRecommendedActivityBase>(Hidden::Include)) {
        // Comes before the name is compared, so that cards not asked for do not stay in view
        // beside the chosen one.
        card->HideActivity();
        if (card->Object().Name() != arguments.Text(0)) continue;
        isFound = true;
        card->InitIfRequired();
        card->Refresh();
        card->ShowActivity(true);
        card->SetToPosition(ZRRecommendedActivityBase::eMoveToPosition::CENTRE);
    }
    if (!isFound) session.Fail("this screen has no card of that name");
}

}  // namespace guidance_lines

void RegisterGuidanceSessionLines() {
    using namespace guidance_lines;
    SessionTable::AddAction("hear out [TALK]", HearOut);
    SessionTable::AddAction("set guidance new", BeginAnew);
    SessionTable::AddAction("set guidance heard", EndTalks);
    SessionTable::AddAction("show card NAME", ShowCard);
    SessionTable::AddCheck("arrow [BUTTON]", CheckArrow);
}
