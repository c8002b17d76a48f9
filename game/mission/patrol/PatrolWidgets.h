#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "game/combat/CombatEnums.h"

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

// An author's note of the section, faction and seed that a scene tries out.
class PatrolTester final : public Component {
public:
    static void Describe(Fields<PatrolTester>& f);

    Ref<SceneObject> m_patrolGameTemplate;
    Ref<SceneObject> m_testSection;
    FactionType m_testFactionType = FactionType::Ulvek;
    int m_testSeed = 0;
};

// One step of the animation in which a patrol's reward is multiplied.
struct PatrolMultiplierRewardAnimData {
    std::shared_ptr<Sprite> rewardTypeImg;
    float multiplier = 1;
    bool applied = false;
};
