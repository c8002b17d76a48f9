#pragma once

#include <memory>

#include "game/gamedata/GameDataPlayer.h"
#include "game/items/ItemQuality.h"

enum class EConsumable { Revive, BoostXP, BoostLoot, BoostCurrency, BoostKnight, Count, Random, Invalid };
ENUM_NAMES(EConsumable, Revive, BoostXP, BoostLoot, BoostCurrency, BoostKnight, Count, Random, Invalid);

struct RewardInstanceData {
    virtual ~RewardInstanceData() = default;
};

struct RewardInstanceDataCurrency : RewardInstanceData {
    ECurrencyType m_curType = ECurrencyType::Soft;
};

struct RewardInstanceDataItem : RewardInstanceData {
    ItemQuality m_quality = ItemQuality::Common;
};

struct RewardInstanceDataConsumable : RewardInstanceData {
    EConsumable m_consumable = EConsumable::Revive;
};

// One reward as it was drawn; so far only what its tooltip tells.
class RewardInstance {
public:
    std::shared_ptr<RewardInstanceData> m_instData;  // may be none
};
