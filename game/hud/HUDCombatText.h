#pragma once

#include "engine/math/Math.h"
#include "game/foundation/runtime/ZRPoolable.h"

class TextLabel;

// The number that springs from a hit. It moves in unscaled time, so also through a duel's slow motion, but stands
// still with the game.
class HUDCombatText final : public ZRPoolable {
public:
    enum class Style { Default, Melee, RapidFire, CriticalStrike, ContinuousStream };

    static void Describe(Fields<HUDCombatText>& f);

    void Init(Vec3 worldPos, int damage, Style style, bool crit);  // a second call adds to the first one's damage
    bool IsRunningStream() const { return m_life.style == Style::ContinuousStream; }

    void OnReturnToPool() override;
    // One that a cinematic has hidden, or that sprang up behind it, does not come back.
    void OnEnabled() override { m_life.timer = 0; }
    void OnLateFrame(float dt) override;

private:
    struct Life {
        Style style = Style::Default;
        Vec3 worldPos;
        Vec2 offset, velocity, acceleration;  // canvas units and seconds
        int64_t damage = 0;
        float critBounce = 0;  // from 1 down to 0
        float timer = 0;       // seconds left
    };

    void Show();

    Ref<TextLabel> Label;
    Life m_life;
};
