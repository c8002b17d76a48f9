#pragma once

#include "engine/scene/Component.h"

// The quartermaster in the hangar, who gives the quests.
class QuestsNPC : public Component {
public:
    enum class Animation { Idle, Look, Celebrate };

    static void Describe(Fields<QuestsNPC>& f);
    virtual void PlayAnimation(Animation) {}
};
