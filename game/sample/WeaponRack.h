#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "game/items/ItemEnums.h"

class KnightState;
class Player;

// Lends the walker of a test ground any weapon at the press of a key. The player's own knight is left as it is.
class WeaponRack final : public Component {
public:
    static void Describe(Fields<WeaponRack>& f);

    void Lend(ItemSubType weapon, int level);  // a common one

    void OnFrame(float dt) override;
    void OnDestroyed() override;

private:
    std::shared_ptr<KnightState> m_knight;
    Ref<Player> m_armedWalker;
};
