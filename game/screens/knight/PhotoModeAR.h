#pragma once

#include "engine/scene/Component.h"

// The photo mode that stands the knight in the player's room. This platform has no camera for it.
class PhotoModeAR : public Component {
public:
    static bool GetArAvailable() { return false; }
    static void RemoveItemIfRequired() {}
    static bool GetArEnabled() { return false; }

    Ref<Camera> m_arCamera;
};

// The show that the knight puts on in that room.
class PhotoModeAR_DemoSequence {
public:
    static bool IsPlaying() { return false; }
};
