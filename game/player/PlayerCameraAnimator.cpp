#include "game/player/PlayerCameraAnimator.h"

#include "engine/data/Fields.h"

void PlayerCameraAnimator::Describe(Fields<PlayerCameraAnimator>& f) {
    f.Base<Component>();
    FIELD(m_CameraPosObj);
    FIELD(m_FoV);
}
