#include "game/presentation/audio/ZRAnimSFX.h"

#include "engine/data/Fields.h"

void ZRAnimSFX::Describe(Fields<ZRAnimSFX>& f) {
    FIELD(ID);
    FIELD(Volume);
    FIELD(transform);
}
