#pragma once

#include <array>

#include "game/gamedata/rewards/RewardInstance.h"

// The supply run's two random rewards. They are drawn once for each renewal and saved, so that every visit shows the
// same two, whatever has become of the weights since. Only a cosmetic that the player has got elsewhere is replaced.
class SupplyRunDraws {
public:
    static constexpr int kFirstPosition = 2;  // among the run's rewards

    // 0 was drawn as the likelier of the two. At the player's present level; none when there is nothing to draw.
    RewardPtr Get(int which);
    void Draw();  // for the player's present supply-run seed

    void Load(const ZRKeyValueStore& store);
    void Save(ZRKeyValueStore& store) const;

private:
    void Replace(int which);

    std::array<RewardPtr, 2> m_rewards;
    int m_drawnForSeed = 0;
};
