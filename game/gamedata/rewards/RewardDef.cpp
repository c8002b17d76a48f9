/*
 * Reads the attributes that every kind of reward has in common, and supplies the default award,
 * which queues the instance with the RewardSystem to be opened later.
 */
#include "game/gamedata/rewards/RewardDef.h"

#include "game/foundation/data/XmlUtil.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/rewards/RewardSystem.h"

RewardDef::RewardDef(pugi::xml_node element)
    : m_authoredWeight(XmlUtil::GetFloat(element, "Weight", 1)),
      m_weight(m_authoredWeight),
      m_source(XmlUtil::GetString(element, "Source")),
      m_subset(XmlUtil::GetString(element, "Subset")),
      m_poolSize(XmlUtil::GetInt(element, "PoolSize", 1)) {}

void RewardDef::Award(RewardInstance& inst, ItemCrateType crateType) {
    inst.SetCrateType(crateType);
    // The instance must already be held by a shared_ptr, or shared_from_this throws
    // std::bad_weak_ptr.
    GameData::GetInstance().GetRewardSystem().AddPendingReward(inst.shared_from_this());
}
