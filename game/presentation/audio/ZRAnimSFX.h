#pragma once

#include <string>

#include "engine/scene/Component.h"

// A sound that an animation event plays.
struct ZRAnimSFX {
    static void Describe(Fields<ZRAnimSFX>& f);

    std::string ID;
    float Volume = 1;
    Ref<SceneObject> transform;  // what the sound follows
};
