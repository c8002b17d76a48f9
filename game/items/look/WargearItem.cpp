#include "game/items/look/WargearItem.h"

#include "engine/data/Fields.h"

void WargearItem::Describe(Fields<WargearItem>& f) { f.Base<Component>(); }
