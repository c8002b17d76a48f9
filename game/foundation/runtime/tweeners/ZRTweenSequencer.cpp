/*
 * Runs a list of other tweeners as one. Play sets the progress to 0.5, and InternalUpdate then
 * starts the steps in order until the list is used up and no step is tweening. Skip and Reset set
 * the sequence's own state first and then pass the call on to the steps.
 */
#include "game/foundation/runtime/tweeners/ZRTweenSequencer.h"

#include <utility>

#include "engine/data/Fields.h"

void ZRTweenSequenceEntry::Describe(Fields<ZRTweenSequenceEntry>& f) {
    FIELD(tweener);
    FIELD(waitUntilComplete);
    FIELD(delayAfter);
}

void ZRTweenSequencer::Describe(Fields<ZRTweenSequencer>& f) {
    f.Base<ZRTweener>();
    FIELD(m_tweenerSequence);
}

void ZRTweenSequencer::InternalUpdate(float fTimeStep) {
    if (m_fValue <= 0 || m_fValue >= 1) return;
    // Returning here also holds the delay, so delayAfter counts from the end of a waited step, not
    // from its start.
    if (m_waitUntilCompleteIndex != kNoStep && IsStepTweening(m_waitUntilCompleteIndex)) return;
    m_waitUntilCompleteIndex = kNoStep;

    const int count = static_cast<int>(m_tweenerSequence.size());
    if (m_currentTweener < count) {
        m_delayTimer -= fTimeStep;
        if (m_delayTimer <= 0) StartNextStep();
        return;
    }
    for (int step = 0; step < count; ++step)
        if (IsStepTweening(step)) return;
    m_fValue = 1;
    m_fRate = 0;
}

bool ZRTweenSequencer::IsStepTweening(int index) const {
    const ZRTweener* tweener = m_tweenerSequence[index].tweener;
    return tweener && tweener->IsTweening();
}

void ZRTweenSequencer::StartNextStep() {
    const int index = m_currentTweener++;
    // The index has already moved on, so a Play that leads back here cannot start the same step
    // twice. An empty step sets no delay, and the next one follows a frame later.
    const ZRTweenSequenceEntry& step = m_tweenerSequence[index];
    if (!step.tweener) return;
    step.tweener->Play(true);
    m_delayTimer = step.delayAfter;
    if (step.waitUntilComplete) m_waitUntilCompleteIndex = index;
}

void ZRTweenSequencer::Play(bool bForward) {
    if (bForward) {
        m_fValue = 0.5f;
        // Makes IsTweening true, so that an outer sequence can wait for this one; the progress
        // does not grow by it.
        m_fRate = 1;
    }
    SetEnabled(true);
    InternalUpdate(0);
}

void ZRTweenSequencer::Skip() {
    ZRTweener::Skip();
    m_waitUntilCompleteIndex = kNoStep;
    // Past the end of the list, so no later update starts a step.
    m_currentTweener = static_cast<int>(m_tweenerSequence.size()) + 1;
    TellEveryStep(&ZRTweener::Skip);
}

void ZRTweenSequencer::Reset() {
    ZRTweener::Reset();
    m_waitUntilCompleteIndex = kNoStep;
    m_currentTweener = 0;
    TellEveryStep(&ZRTweener::Reset);
}

void ZRTweenSequencer::TellEveryStep(void (ZRTweener::*operation)()) {
    if (std::exchange(m_tellingSteps, true)) return;
    for (const ZRTweenSequenceEntry& step : m_tweenerSequence)
        if (ZRTweener* tweener = step.tweener) (tweener->*operation)();
    m_tellingSteps = false;
}
