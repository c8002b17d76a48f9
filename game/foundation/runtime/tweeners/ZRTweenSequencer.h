#pragma once

#include <vector>

#include "game/foundation/runtime/tweeners/ZRTweener.h"

struct ZRTweenSequenceEntry {
    static void Describe(Fields<ZRTweenSequenceEntry>& f);

    Ref<ZRTweener> tweener;
    bool waitUntilComplete = false;
    float delayAfter = 0;  // seconds before the next step
};

// Starts tweeners one after another, one a frame at most. Its own progress only says how it stands: 0 reset, 0.5
// running, 1 finished.
class ZRTweenSequencer : public ZRTweener {
public:
    static void Describe(Fields<ZRTweenSequencer>& f);

    void InternalUpdate(float fTimeStep) override;
    void Play(bool bForward) override;
    void Skip() override;
    void Reset() override;

protected:
    void ApplyValue() override {}

private:
    static constexpr int kNoStep = -1;

    bool IsStepTweening(int index) const;
    void StartNextStep();
    void TellEveryStep(void (ZRTweener::*operation)());

    std::vector<ZRTweenSequenceEntry> m_tweenerSequence;

    int m_currentTweener = 0;  // the next to start
    float m_delayTimer = 0;    // seconds
    int m_waitUntilCompleteIndex = kNoStep;
    bool m_tellingSteps = false;  // a scene file can make a step lead back to its own sequence
};
