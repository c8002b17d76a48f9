#include "game/presentation/rendering/FEMaskedBlurTrackKnight.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/SceneObject.h"
#include "game/presentation/rendering/ZRMultiPostFX.h"

void FEMaskedBlurTrackKnight::Describe(Fields<FEMaskedBlurTrackKnight>& f) {
    f.Base<Component>();
    FIELD(posToTrack);
    FIELD(postFX);
    FIELD(mainCam);
}

void FEMaskedBlurTrackKnight::OnFrame(float) {
    constexpr float kMaskScale = 1.25f;
    if (!posToTrack || !postFX || !mainCam) return;
    const Vec3 onScreen = mainCam->WorldToScreen(posToTrack->Position());
    const float x = onScreen.z < 0 ? 0.5f : onScreen.x / Screen::Width();
    postFX->SetMaskPosition({x, 0.5f}, kMaskScale, posToTrack->IsActiveInHierarchy() ? 1 : 0);
}
