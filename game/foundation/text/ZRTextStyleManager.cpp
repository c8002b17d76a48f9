/*
 * Describes the component's list of styles on top of the fields of Component.
 */
#include "game/foundation/text/ZRTextStyleManager.h"

#include "engine/data/Fields.h"

void ZRTextStyleManager::Describe(Fields<ZRTextStyleManager>& f) {
    f.Base<Component>();
    FIELD(m_AllStyles);
}
