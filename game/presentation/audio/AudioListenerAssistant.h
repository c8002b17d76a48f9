#pragma once

#include "engine/scene/Component.h"

// Sits beside the SoundListener, so that the photo mode can take the ears along to another camera.
class AudioListenerAssistant : public Component {
public:
    static void Describe(Fields<AudioListenerAssistant>& f);
    static AudioListenerAssistant* Instance() { return s_instance; }  // the last one created

    void Attach(SceneObject* t);

    void OnCreated() override { s_instance = this; }

private:
    static inline Ref<AudioListenerAssistant> s_instance;
};
