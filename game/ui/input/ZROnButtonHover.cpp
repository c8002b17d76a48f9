/*
 * Lists the component's base classes and its two events for the field system.
 */
#include "game/ui/input/ZROnButtonHover.h"

#include "engine/data/Fields.h"

void ZROnButtonHover::Describe(Fields<ZROnButtonHover>& f) {
    f.Base<Component>();
    f.Base<IPointerEnterHandler>();
    f.Base<IPointerLeaveHandler>();
    FIELD(m_OnHoverEnterAction);
    FIELD(m_OnHoverExitAction);
}
