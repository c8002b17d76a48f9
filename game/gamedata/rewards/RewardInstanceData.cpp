/*
 * Fills a reward's data from its seed, and finds the large version of its sprite.
 */
#include "game/gamedata/rewards/RewardInstanceData.h"

#include "engine/assets/Assets.h"
#include "engine/canvas/Sprite.h"

void RewardInstanceData::UpdateData(const RewardInstance& inst, int seed, int scalingLevel) {
    // Seeding comes before Fill, whose draws must start from the same point each time.
    m_rng.Seed(static_cast<uint32_t>(seed));
    Fill(inst, scalingLevel);
}

std::shared_ptr<Sprite> RewardInstanceData::LoadLargeSprite() const {
    const std::shared_ptr<Sprite> small = GetSmallSprite();
    if (!small) return nullptr;
    const std::string& path = small->AssetName();
    // Keeps what follows the last slash or hash: "Icons/Atlas#ore" gives "ore". With neither,
    // find_last_of returns npos, adding 1 wraps to 0, and the whole path is kept.
    const std::string name = path.substr(path.find_last_of("/#") + 1);
    const std::shared_ptr<Sprite> large = Assets::Load<Sprite>("LargeRewardSprites/" + name);
    return large ? large : small;
}
