/*
 * Lists the tuning values of a duel by member name for the field system. A new member of MeleeDef
 * needs its own FIELD line here to be among them.
 */
#include "game/player/melee/MeleeDef.h"

#include "engine/data/Fields.h"
#include "game/combat/AttackDef.h"
#include "game/player/melee/MeleeSequence.h"

void MeleeDef::Describe(Fields<MeleeDef>& f) {
    f.Base<DataAsset>();
    FIELD(m_AttackDefiniton);
    FIELD(m_WeaponDamageThreshold);
    FIELD(m_WeaponDamageScaleHardest);
    FIELD(m_WeaponDamageScaleEasiest);
    FIELD(m_MaxAnimSkip);
    FIELD(m_OverallTimeScale);
    FIELD(m_ChargeDamageMultiplier);
    FIELD(m_PauseForFirstAction);
    FIELD(m_PauseInCritZone);
    FIELD(m_PlayerDamageMultipliers);
    FIELD(m_EnemyDamageMultipliers);
    FIELD(m_SequenceOverride);
}
