#pragma once

#include <memory>

#include "engine/scene/Component.h"

class Sprite;
class TextLabel;

// Shows how many patrol medals the player has.
class PatrolsDisplay final : public Component {
public:
    static void Describe(Fields<PatrolsDisplay>& f);
    void Refresh();

private:
    Ref<TextLabel> m_countText;
};

// Marks what only authors are to see: it hides its object in play.
class PatrolDebugInfo final : public Component {
public:
    static void Describe(Fields<PatrolDebugInfo>& f);
    void OnFirstFrame() override;
};

// One step of the animation in which a patrol's reward is multiplied.
struct PatrolMultiplierRewardAnimData {
    std::shared_ptr<Sprite> rewardTypeImg;
    float multiplier = 1;
    bool applied = false;
};
