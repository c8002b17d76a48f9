/*
 * Describes the one data field that poolables add to the component base.
 */
#include "game/foundation/runtime/ZRPoolable.h"

#include "engine/data/Fields.h"

void ZRPoolable::Describe(Fields<ZRPoolable>& f) {
    f.Base<Component>();
    FIELD(MadeAhead);
}
