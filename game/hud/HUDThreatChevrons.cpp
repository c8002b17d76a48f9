#include "game/hud/HUDThreatChevrons.h"

#include "engine/canvas/Image.h"
#include "engine/scene/SceneObject.h"

void HUDThreatChevrons::Apply(std::span<const Ref<Image>> chevrons, std::span<const Ref<SceneObject>> pivots) const {
    constexpr float kOpenAngle = 60;  // degrees from the horizontal
    const float t = Math::Clamp01(timer);
    for (Image* chevron : chevrons) {
        chevron->SetEnabled(shown);
        chevron->SetColor(color.WithAlpha(std::min(1.f, 4 * (1 - t))));  // whole after a quarter of the time
        chevron->Object().SetLocalScale({scale, scale, 1});
    }
    const float open = kOpenAngle * t;
    const float angles[] = {180 + open, 180 - open, open, -open};
    for (size_t i = 0; i < std::min(pivots.size(), std::size(angles)); ++i) pivots[i]->SetLocalEuler({0, 0, angles[i]});
}
