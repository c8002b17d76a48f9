#pragma once

#include "game/presentation/cameras/ShotCamera.h"

class ClipPlayer;

// A shot in a level whose object is moved by a clip. A Camera beside it gives the field of view, and never draws.
class AnimatedCameraData final : public Component {
public:
    static void Describe(Fields<AnimatedCameraData>& f);

    void OnCreated() override;

    Ref<ClipPlayer> CameraAnim;  // its object's own when left out
    std::string AnimName;        // empty: the default clip
    float Duration = 1;          // seconds; a named clip's length replaces it
    bool ReturnToPreviousCam = false;

    Ref<Camera> CamComponent;
};

// Plays such a shot. It ends early when another camera takes over.
class CameraAnimated final : public ShotCamera {
public:
    static void Describe(Fields<CameraAnimated>& f);

    void SetData(AnimatedCameraData& data, const std::string& prevCam);
    void Process(float fTimeStep) override;

private:
    void StopClip();

    Ref<AnimatedCameraData> m_Data;  // none between shots
};
