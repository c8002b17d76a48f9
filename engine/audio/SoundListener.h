#pragma once

#include "engine/scene/Component.h"

// The ears. Of several, the one enabled last hears; with none, sounds are heard from the world's origin.
class SoundListener : public Component {
public:
    static void Describe(Fields<SoundListener>& f);

    // Of every source that does not ignore it, whichever listener hears.
    static float Volume();
    static void SetVolume(float volume);

    void OnEnabled() override;
    void OnDisabled() override;
};
