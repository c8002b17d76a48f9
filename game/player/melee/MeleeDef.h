#pragma once

#include <memory>
#include <vector>

#include "engine/assets/Asset.h"

class AttackDef;
class MeleeSequence;

// How hard a duel is, and how much its blows hurt.
class MeleeDef final : public DataAsset {
public:
    static void Describe(Fields<MeleeDef>& f);

    std::shared_ptr<AttackDef> m_AttackDefiniton;  // the opponent's blow

    // A weapon of the threshold's damage, at level 1, gives middling windows. The scales are multiples of it.
    float m_WeaponDamageThreshold = 250;
    float m_WeaponDamageScaleHardest = 0.5f;
    float m_WeaponDamageScaleEasiest = 5;

    float m_MaxAnimSkip = 1;  // not read by the duel
    float m_OverallTimeScale = 1;
    float m_ChargeDamageMultiplier = 2;  // on the walker's hit in the opening
    bool m_PauseForFirstAction = false;  // time stands still until the first tap
    bool m_PauseInCritZone = true;       // it does so in the middle of the window, else early in it

    // For the first, second… blow that a side lands. The last entry repeats.
    std::vector<float> m_PlayerDamageMultipliers{1, 1.5f, 3, 5, 10};
    std::vector<float> m_EnemyDamageMultipliers{1, 2, 5, 20, 50, 100};

    std::vector<std::shared_ptr<MeleeSequence>> m_SequenceOverride;  // in place of the opponent's own
};
