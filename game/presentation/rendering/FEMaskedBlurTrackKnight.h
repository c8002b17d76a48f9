#pragma once

#include "engine/scene/Component.h"

class ZRMultiPostFX;

// Keeps the clear part of the front end's masked blur on the knight, and the blur off while the knight is hidden.
class FEMaskedBlurTrackKnight final : public Component {
public:
    static void Describe(Fields<FEMaskedBlurTrackKnight>& f);

    void OnFrame(float dt) override;

    Ref<SceneObject> posToTrack;
    Ref<ZRMultiPostFX> postFX;
    Ref<Camera> mainCam;
};
