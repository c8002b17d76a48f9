#include "game/services/analytics/DDNADrivenOverlay.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

void DDNADrivenOverlay::Describe(Fields<DDNADrivenOverlay>& f) {
    f.Base<Component>();
    FIELD(TimedEvent);
}

void DDNADrivenOverlay::ActivateIfNecessary() { Object().SetActive(IsOverlayAllowed()); }
