/*
 * Describes the component with nothing beyond the fields of its base.
 */
#include "game/liveops/QuestsNPC.h"

#include "engine/data/Fields.h"

void QuestsNPC::Describe(Fields<QuestsNPC>& f) { f.Base<Component>(); }
