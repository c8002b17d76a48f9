#pragma once

#include <memory>
#include <optional>

#include "game/combat/scenery/AttackableSceneryItem.h"

class AttackDef;

// Fuel drums, a store of shells: a prop whose end hurts the enemies who stand near, and sets off the next.
class ExplosiveScenery final : public AttackableSceneryItem {
public:
    static void Describe(Fields<ExplosiveScenery>& f);

    void OnKilled(const AttackInfo* attack) override;
    void OnFrame(float dt) override;

    std::shared_ptr<AttackDef> m_Blast;
    float m_BlastDelay = 0.15f;  // seconds, so that a row of them goes up one after the other

private:
    void Blast();

    std::optional<float> m_fuse;  // seconds left
};
