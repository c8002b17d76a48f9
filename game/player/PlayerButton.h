#pragma once

#include "engine/scene/Component.h"

class KnightName;
class UIRect;

// A plate with the player's level and the knight's name, as wide as the two need.
class PlayerButton final : public Component {
public:
    static void Describe(Fields<PlayerButton>& f);

    void Refresh();

private:
    Ref<KnightName> m_knightName;
    Ref<UIRect> m_playerLevelDisplay;  // the level's badge
};
