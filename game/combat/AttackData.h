#pragma once

#include <map>
#include <string>
#include <string_view>

#include "game/combat/AttackInfo.h"

// Attacks that code makes up and keeps by name. Weapons use an AttackDef instead.
class AttackData {
public:
    static AttackData& GetInstance();

    // False, with nothing changed, for a name that is taken.
    bool AddPlayerAttack(std::string id, AttackType type, float baseDamage, float aoePercentage, float blastRadius,
                         float falloffPercentage);
    bool AddEnemyAttack(std::string id, AttackType type, float baseDamage, bool blockable, float aoePercentage,
                        float blastRadius, float falloffPercentage);
    void Get(std::string_view id, AttackInfo& info) const;  // an unknown name leaves `info` as it is

private:
    bool Add(std::string id, AttackInfo attack, float aoePercentage, float blastRadius, float falloffPercentage);

    std::map<std::string, AttackInfo, std::less<>> m_attacks;
};
