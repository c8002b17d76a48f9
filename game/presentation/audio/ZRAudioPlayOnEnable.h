#pragma once

#include <string>

#include "engine/scene/Component.h"

class SoundSource;

// Plays an effect at its object each time that is shown. A loop ends when the object is destroyed.
class ZRAudioPlayOnEnable : public Component {
public:
    static void Describe(Fields<ZRAudioPlayOnEnable>& f);

    std::string audioID;
    bool looping = false;
    float volume = 1;
    float delay = 0;    // scaled seconds
    int playCount = 0;  // 0: every time

    void Reset();  // it waits out its delay and plays again

    void OnEnabled() override;
    void OnFrame(float dt) override;
    void OnDestroyed() override;

private:
    Ref<SoundSource> audioSrc;  // of the loop
    float timer = 0;
    bool audioPlayed = false;
    int counter = 0;
};
