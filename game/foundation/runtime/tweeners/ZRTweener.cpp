/*
 * Moves a progress by rate times real time and hands it to ApplyValue; Play, Skip and Reset all
 * end in InternalUpdate(0), which shows the new value at once.
 */
#include "game/foundation/runtime/tweeners/ZRTweener.h"

#include "engine/data/Fields.h"
#include "game/foundation/runtime/RealTime.h"

void ZRTweener::Describe(Fields<ZRTweener>& f) {
    f.Base<Component>();
    FIELD(duration);
    OPERATION(Play);
    OPERATION(Skip);
    OPERATION(Reset);
}

void ZRTweener::OnFrame(float) { InternalUpdate(RealTime::deltaTime()); }

void ZRTweener::InternalUpdate(float fTimeStep) {
    m_fValue += m_fRate * fTimeStep;
    if ((m_fRate > 0 && m_fValue >= 1) || (m_fRate < 0 && m_fValue <= 0)) {
        m_fValue = Math::Clamp01(m_fValue);
        m_fRate = 0;
        SetEnabled(false);
    }
    ApplyValue();
}

void ZRTweener::Play(bool bForward) {
    // A duration of 0.5 gives a rate of 2, so 0.25 seconds cover half the way.
    m_fRate = duration > 0 ? (bForward ? 1 : -1) / duration : 0;
    if (duration <= 0) m_fValue = bForward ? 1 : 0;
    // Must come before the update, which switches the tweener off again if it already stands at
    // the end it is sent to.
    SetEnabled(true);
    InternalUpdate(0);
}

void ZRTweener::JumpTo(float value) {
    m_fValue = value;
    m_fRate = 0;
    InternalUpdate(0);
}
