#include "game/gamedata/rewards/RewardScalingTable.h"

#include "game/foundation/data/XmlUtil.h"
#include "game/foundation/runtime/ZRMath.h"

RewardScalingTable::RewardScalingTable(pugi::xml_node element) {
    for (const pugi::xml_node point : element.children("RewardScalingPoint"))
        m_scalingPoints.push_back({XmlUtil::GetInt(point, "Level", 1), XmlUtil::GetFloat(point, "Multiplier", 1)});
}

int RewardScalingTable::ScaleValue(int input, int level) const {
    return ZRMath::RoundToNiceFriendlyInt(MultiplierAt(level) * static_cast<float>(input));
}

float RewardScalingTable::MultiplierAt(int level) const {
    if (m_scalingPoints.empty()) return 1;
    if (level <= m_scalingPoints.front().m_level) return m_scalingPoints.front().m_multiplier;
    for (size_t i = 1; i < m_scalingPoints.size(); ++i) {
        const RewardScalingPoint& from = m_scalingPoints[i - 1];
        const RewardScalingPoint& to = m_scalingPoints[i];
        if (level > to.m_level) continue;
        const float t = Math::InverseLerp(static_cast<float>(from.m_level), static_cast<float>(to.m_level),
                                          static_cast<float>(level));
        return Math::Lerp(from.m_multiplier, to.m_multiplier, t);
    }
    return m_scalingPoints.back().m_multiplier;
}
