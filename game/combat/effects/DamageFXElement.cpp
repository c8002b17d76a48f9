#include "game/combat/effects/DamageFXElement.h"

#include "engine/data/Fields.h"

void DamageFXElement::Describe(Fields<DamageFXElement>& f) { f.Base<Component>(); }
