#pragma once

#include <memory>
#include <string_view>

#include "engine/math/Color.h"
#include "game/foundation/runtime/ZRRandom.h"

class RewardInstance;
class Sprite;

// What a reward turned out to be for its level and seed, and how the screens show it. Each kind of RewardDef has its
// own.
class RewardInstanceData {
public:
    virtual ~RewardInstanceData() = default;

    // Every random choice starts again from the seed.
    void UpdateData(const RewardInstance& inst, int seed, int scalingLevel);

    virtual Color GetKeyColor() const = 0;
    virtual std::shared_ptr<Sprite> GetSmallSprite() const { return nullptr; }
    virtual std::shared_ptr<Sprite> GetBackingArt() const { return nullptr; }
    std::shared_ptr<Sprite> LoadLargeSprite() const;  // the small one where there is no larger
    virtual std::string_view GetTooltipStringID() const { return {}; }

protected:
    // From the instance's definition, unless that is of another kind.
    virtual void Fill(const RewardInstance& inst, int scalingLevel) = 0;

    ZRRandom m_rng{0};
};
