#pragma once

#include "engine/scene/Component.h"
#include "game/mission/host/Game.h"

class AttackableObject;
class GameSpline;
class SupplyDropsCrate;

// Stands in for a mission, to try loot crates: the walker goes straight ahead, and a wreck before it sheds a crate of
// each quality in turn. Supplies come down beside the way.
class LootRange final : public Component {
public:
    static void Describe(Fields<LootRange>& f);

    void OnFirstFrame() override;
    void OnFrame(float dt) override;
    void OnDestroyed() override;

private:
    Routine ShedCrates();
    Routine DropSupplies();

    Ref<Player> m_walker;
    Ref<GameSpline> m_path;
    Ref<AttackableObject> m_wreck;
    Ref<SupplyDropsCrate> m_supplies;
    float m_interval = 1.5f;  // seconds between crates

    Game m_host;
};
