#pragma once

#include <string>

#include "engine/scene/Component.h"

class ClipPlayer;

// Runs a clip on unscaled time, so that it goes on while the game stands still.
class ForceAnimationUpdate final : public Component {
public:
    static void Describe(Fields<ForceAnimationUpdate>& f);

    void OnFrame(float dt) override;

    Ref<ClipPlayer> m_Anim;
    std::string m_AnimName;
};

// Lets the events of a clip play sounds at its object.
class AnimAudio final : public Component {
public:
    static void Describe(Fields<AnimAudio>& f);

    void PlayAnimAudio(const std::string& soundID) const;
};
