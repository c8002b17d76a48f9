/*
 * Binds the panel's timer and badge by name, and offers its click as an operation.
 */
#include "game/ui/actions/TimeBasedClickablePanel.h"

#include "engine/data/Fields.h"
#include "game/ui/screens/UINavButtonBadges.h"

void TimeBasedClickablePanel::Describe(Fields<TimeBasedClickablePanel>& f) {
    f.Base<Component>();
    FIELD(m_timer);
    FIELD(m_badge);
    OPERATION(OnClick);
}
