#pragma once

#include <string>

#include "engine/scene/Component.h"

class ClipPlayer;

// The quartermaster in the hangar, who gives the quests. She looks up from time to time, and claps when one is done.
class QuestsNPC final : public Component {
public:
    enum class EAnimation { Idle, Look, Celebrate };

    static void Describe(Fields<QuestsNPC>& f);

    void PlayAnimation(EAnimation animation);

    void OnFrame(float dt) override;

private:
    const std::string& ClipOf(EAnimation animation) const;

    Ref<ClipPlayer> m_model;
    std::string m_idleAnim, m_lookAnim, m_celebrateAnim;  // clips of the model
    EAnimation m_animation = EAnimation::Idle;
};
