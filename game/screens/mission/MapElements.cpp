/*
 * Describes the map component, which adds no fields to its base.
 */
#include "game/screens/mission/MapElements.h"

#include "engine/data/Fields.h"

void MapElements::Describe(Fields<MapElements>& f) { f.Base<Component>(); }
