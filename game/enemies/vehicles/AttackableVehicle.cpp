/*
 * Holds what vehicles share at their end: a blaze that burns from death until the return to the
 * pool, the quest event for a kill, and helpers for the subclasses to stop the movement and set
 * off a blast.
 */
#include "game/enemies/vehicles/AttackableVehicle.h"

#include "engine/data/Fields.h"
#include "game/combat/effects/ExplosionPooled.h"
#include "game/enemies/BehaviourHandlerWaypointMovement.h"
#include "game/gamedata/hub/GameData.h"
#include "game/liveops/quests/QuestSystem.h"

void AttackableVehicle::Describe(Fields<AttackableVehicle>& f) {
    f.Base<AttackableWaypointNPC>();
    FIELD(m_blaze);
}

void AttackableVehicle::OnKilled(const AttackInfo* attack) {
    // Lit before the base call. Should that already return the vehicle to its pool, OnReturnToPool
    // puts the blaze out; lit afterwards, it would burn on into the next life.
    if (m_blaze) m_blaze->SetActive(true);
    AttackableWaypointNPC::OnKilled(attack);
}

void AttackableVehicle::OnReturnToPool() {
    AttackableWaypointNPC::OnReturnToPool();
    if (m_blaze) m_blaze->SetActive(false);
}

void AttackableVehicle::HandleQuestEvent() {
    GameData::GetInstance().GetQuestSystem().HandleQuestEvent(EQuestEvent::Kill, EQuestKill::Vehicle);
}

void AttackableVehicle::EnableMovement(bool enable) const {
    if (auto* movement = Object().Get<BehaviourHandlerWaypointMovement>()) movement->SetEnabled(enable);
}

void AttackableVehicle::ApplyBlast(const SceneObject* explosion, Vec3 from, Vec3 to) const {
    // Callers may pass on whatever a spawn gave them: null, or an effect without ExplosionPooled,
    // does nothing.
    if (auto* blast = explosion ? explosion->Get<ExplosionPooled>() : nullptr)
        blast->ApplyBlastAOE(from, to, GetLevel());
}
