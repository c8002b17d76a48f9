#include "game/items/look/WargearHotlinksBase.h"

#include "engine/data/Fields.h"

void WargearHotlinksBase::Describe(Fields<WargearHotlinksBase>& f) { f.Base<Component>(); }
