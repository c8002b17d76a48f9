/*
 * Steps one unit through a sequencer's commands. Init gives the first command, and Process, called
 * with the elapsed time, moves on once the current step is finished, either by its pause running
 * out or by a report from outside. The sequencer holds just the list; index, timer and finished
 * flag belong to the run.
 */
#include "game/mission/scripting/WaypointCommandSequencer.h"

#include "engine/data/Fields.h"
#include "game/combat/AttackableObject.h"

void WaypointCommandSequencer::Describe(Fields<WaypointCommandSequencer>& f) {
    f.Base<Component>();
    f.Field("command", &WaypointCommandSequencer::m_waypointCommandActionList).Unwrapped();
}

void WaypointCommandSequencer::Run::Init(const WaypointCommandSequencer& sequencer, AttackableObject& unit) {
    m_sequencer = &sequencer;
    m_attackableObject = &unit;
    m_WCProcessingIndex = 0;
    TriggerCurrentStep();
}

const WaypointCommand* WaypointCommandSequencer::Run::CurrentCommand() const {
    if (!m_sequencer || !m_attackableObject || !IsInitialised()) return nullptr;
    const std::vector<WaypointCommand>& steps = m_sequencer->GetWaypCommSeqActionList();
    return m_WCProcessingIndex < std::ssize(steps) ? &steps[m_WCProcessingIndex] : nullptr;
}

bool WaypointCommandSequencer::Run::Process(float dt) {
    if (const WaypointCommand* command = CurrentCommand()) {
        // The timer runs for a Pause only, as the first test guards the subtraction.
        if (command->eWaypointCommand == EWPCommand::Pause && (m_waitTimer -= dt) <= 0) m_finished = true;
        if (!m_finished) return false;
        ++m_WCProcessingIndex;
    }
    // Reached after the last step, and also when the run has no unit, sequencer or index; each
    // ends the sequence.
    if (!CurrentCommand()) {
        OnSequenceCompleted();
        return true;
    }
    TriggerCurrentStep();
    return false;
}

void WaypointCommandSequencer::Run::TriggerCurrentStep() {
    // Cleared before the command is given, so that a report made during ProcessCommand still
    // counts.
    m_finished = false;
    const int first = m_WCProcessingIndex;
    for (size_t jumps = 0; const WaypointCommand* command = CurrentCommand(); ++jumps) {
        if (command->eWaypointCommand == EWPCommand::Pause) return StartWaitFor(command->fCommandParam);
        if (command->eWaypointCommand != EWPCommand::WaypCommSeqGOTO)
            return m_attackableObject->ProcessCommand(*command);
        // A chain of more jumps than there are steps must repeat itself. The run then returns to
        // where it began and treats that step as finished, so the next Process goes on after it.
        const bool inCircles = jumps > m_sequencer->GetWaypCommSeqActionList().size();
        if (inCircles) m_WCProcessingIndex = first;
        if (inCircles || !Jump(*command)) break;
    }
    m_finished = true;
}

bool WaypointCommandSequencer::Run::Jump(const WaypointCommand& jump) {
    const float health = m_attackableObject->GetHP() / m_attackableObject->GetInitialHP();
    // Both comparisons are strict: at exactly the given share neither holds, and the run goes on
    // to the following step.
    const bool holds = jump.eWaypointCommParam == EWPCondition::HealthOver ? health > jump.fCommandParam2
                                                                           : health < jump.fCommandParam2;
    // Steps are numbered from 1 in the data: a parameter of 3 leads to index 2, and 0 is refused.
    const int target = Math::FloorToInt(jump.fCommandParam - 1);
    if (!holds || target < 0 || target >= std::ssize(m_sequencer->GetWaypCommSeqActionList())) return false;
    m_WCProcessingIndex = target;
    return true;
}
