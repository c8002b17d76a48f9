#include "game/combat/AttackData.h"

#include "engine/core/PerRun.h"

AttackData& AttackData::GetInstance() { return PerRun<AttackData>(); }

bool AttackData::AddPlayerAttack(std::string id, AttackType type, float baseDamage, float aoePercentage,
                                 float blastRadius, float falloffPercentage) {
    return Add(std::move(id), {type, AttackSource::Player, baseDamage}, aoePercentage, blastRadius, falloffPercentage);
}

bool AttackData::AddEnemyAttack(std::string id, AttackType type, float baseDamage, bool blockable, float aoePercentage,
                                float blastRadius, float falloffPercentage) {
    AttackInfo attack(type, AttackSource::Enemy, baseDamage);
    attack.Blockable = blockable;
    return Add(std::move(id), attack, aoePercentage, blastRadius, falloffPercentage);
}

bool AttackData::Add(std::string id, AttackInfo attack, float aoePercentage, float blastRadius,
                     float falloffPercentage) {
    attack.AoEPercentage = aoePercentage;
    attack.BlastRadius = blastRadius;
    attack.FalloffPercentage = falloffPercentage;
    return m_attacks.emplace(std::move(id), std::move(attack)).second;
}

void AttackData::Get(std::string_view id, AttackInfo& info) const {
    if (const auto found = m_attacks.find(id); found != m_attacks.end()) info.CopyFrom(found->second);
}
