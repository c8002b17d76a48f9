/*
 * Turns two optional objects about their z axis each frame, by unscaled time, so that they keep
 * turning when game time is slowed or stopped.
 */
#include "game/ui/widgets/NewIndicator.h"

#include "engine/core/Time.h"
#include "engine/data/Fields.h"

void NewIndicator::Describe(Fields<NewIndicator>& f) {
    f.Base<Component>();
    FIELD(m_spikySpinner);
    FIELD(m_spikySpinSpeed);
}

void NewIndicator::OnFrame(float) {
    const float degrees = Time::UnscaledDelta() * m_spikySpinSpeed;
    if (m_spikySpinner[0]) m_spikySpinner[0]->Turn(Math::FromEuler({0, 0, degrees}));
    if (m_spikySpinner[1]) m_spikySpinner[1]->Turn(Math::FromEuler({0, 0, -2 * degrees}));
}
