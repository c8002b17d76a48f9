/*
 * Names the data fields of the patrol unit tables and finds the armour of an entry.
 */
#include "game/mission/patrol/PatrolEnemyDef.h"

#include "engine/data/Fields.h"
#include "game/combat/ArmorDef.h"
#include "game/combat/AttackableObject.h"
#include "game/mission/scripting/Spawner.h"

void PatrolEnemyDef::PatrolEnemyEntry::Describe(Fields<PatrolEnemyEntry>& f) {
    FIELD(m_name);
    FIELD(m_missionAvailable);
    FIELD(m_armorDef);
}

const ArmorDef* PatrolEnemyDef::PatrolEnemyEntry::GetArmorDef() const {
    // The entry's own armour goes before that of the spawnable template. Null comes back if the
    // template, its AttackableObject or its armour is missing; the caller does not own the result.
    if (m_armorDef) return m_armorDef.get();
    const SceneObject* source = Spawner::FindSpawnable(m_name);
    const AttackableObject* unit = source ? source->Get<AttackableObject>() : nullptr;
    return unit ? unit->Armor.get() : nullptr;
}

void PatrolEnemyDef::PatrolEnemyList::Describe(Fields<PatrolEnemyList>& f) {
    f.Field("enemy", &PatrolEnemyList::m_enemies).Unwrapped();
}

void PatrolEnemyDef::Describe(Fields<PatrolEnemyDef>& f) {
    f.Base<DataAsset>();
    FIELD(m_enemyDefs);
}
