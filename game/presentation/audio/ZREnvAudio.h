#pragma once

#include <string>

#include "engine/scene/Component.h"

class SoundSource;

// A sound of the surroundings that plays while the main camera is within its object's SphereCollider.
class ZREnvAudio : public Component {
public:
    static void Describe(Fields<ZREnvAudio>& f);

    std::string envAudioID;
    bool looping = true;
    float volume = 1;
    float distance = 40;     // metres
    bool repeat = true;      // of a sound that does not loop
    float minRepeatGap = 5;  // seconds
    float maxRepeatGap = 10;
    bool playImmediately = false;  // without waiting for the camera

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame(float dt) override;
    void OnTriggerEntered(Collider& other) override;
    void OnTriggerLeft(Collider& other) override;

private:
    SoundSource* PlayOnce();
    void Begin();
    void DrawGap();

    Ref<SoundSource> audioSrc;  // of the loop
    float repeatTimer = 0;
    bool repeatActive = false;
    bool awaitsPlayer = false;  // the camera is there, ZRAudio is not
};
