#include "game/ui/screens/ZRUIScreenGroup.h"

#include "engine/data/Fields.h"

void ZRUIScreenGroup::Describe(Fields<ZRUIScreenGroup>& f) { f.Base<Component>(); }
