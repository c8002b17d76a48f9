/*
 * Tests the conditions that mission scripts wait for, and describes their fields for storage.
 * Process asks the derived class through InternalProcess and keeps the answer as the state; the
 * list at the end moves events of mixed types in and out of their stored form.
 */
#include "game/mission/scripting/KeyEvent.h"

#include "game/combat/AttackableObjectManager.h"
#include "game/mission/MixedListForms.h"
#include "game/mission/host/Game.h"
#include "game/mission/scripting/Objective.h"
#include "game/player/Player.h"

void KeyEvent::Describe(Fields<KeyEvent>& f) { FIELD(m_RefID); }

bool KeyEvent::Process() {
    // The state is worked out afresh on each call, so an event that was done goes back to
    // Processing when its condition no longer holds.
    m_State = InternalProcess() ? State::Done : State::Processing;
    return IsDone();
}

void KeyEvent_UnitDestroyed::Describe(Fields<KeyEvent_UnitDestroyed>& f) {
    f.Base<KeyEvent>();
    FIELD(m_UnitID);
}

bool KeyEvent_UnitDestroyed::InternalProcess() const {
    return AttackableObjectManager::GetActiveObjectCountWithID(m_UnitID) == 0;
}

void KeyEvent_UnitHealthUnder::Describe(Fields<KeyEvent_UnitHealthUnder>& f) {
    f.Base<KeyEvent>();
    FIELD(m_UnitID);
    FIELD(m_healthPercentage);
}

std::string KeyEvent_UnitHealthUnder::GetDebugString() const {
    return fmt::format("UnitID={}HealthPercentageUnder={}", m_UnitID, m_healthPercentage);
}

bool KeyEvent_UnitHealthUnder::InternalProcess() const {
    const AttackableObject* unit = UnitOf(AttackableObjectManager::GetFirstActiveObjectRefWithID(m_UnitID));
    // A missing unit counts as under the limit, which also avoids reading its health. The
    // comparison is strict: with the default of 1, a unit at full health doesn't pass, but the
    // first damage is enough.
    return !unit || unit->GetHP() / unit->GetInitialHP() < m_healthPercentage;
}

void KeyEvent_ObjectiveCompleted::Describe(Fields<KeyEvent_ObjectiveCompleted>& f) {
    f.Base<KeyEvent>();
    FIELD(m_Objective);
}

std::string KeyEvent_ObjectiveCompleted::GetDebugString() const {
    return fmt::format("Objective '{}'", m_Objective ? m_Objective->Object().Name() : "");
}

// Without an objective assigned this never holds.
bool KeyEvent_ObjectiveCompleted::InternalProcess() const { return m_Objective && m_Objective->IsSucceeded(); }

void KeyEvent_PlayerReachedPoint::Describe(Fields<KeyEvent_PlayerReachedPoint>& f) {
    f.Base<KeyEvent>();
    FIELD(m_playerSplinePoint);
}

std::string KeyEvent_PlayerReachedPoint::GetDebugString() const {
    return fmt::format("PlayerReachedPoint '{}'", m_playerSplinePoint);
}

bool KeyEvent_PlayerReachedPoint::InternalProcess() const {
    const Player* knight = Game::GetWalker();
    const int furthest = knight && knight->GetRef()->IsValid() ? knight->GetFurthestSplinePointPassed() : -1;
    // Holds only between two points: for point 5, while the furthest passed is 4, and no longer
    // once 5 is passed. Without a valid knight the value is -1, which only point 0 matches.
    return furthest == m_playerSplinePoint - 1;
}

void KeyEventList::Describe(Fields<KeyEventList>& f) {
    f.Field("m_KeyEvents", &KeyEventList::m_items).Unwrapped();
    // A new event type needs its own list here as well as its place among the template arguments
    // of KeyEventList.
    f.Field("m_KeyEvents_UnitDestroyed", &TypedList<KeyEvent_UnitDestroyed>::items);
    f.Field("m_KeyEvents_ObjectiveCompleted", &TypedList<KeyEvent_ObjectiveCompleted>::items);
    f.Field("m_KeyEvents_PlayerReachedPoint", &TypedList<KeyEvent_PlayerReachedPoint>::items);
    f.Field("m_KeyEvents_UnitHealthUnder", &TypedList<KeyEvent_UnitHealthUnder>::items);
    FIELD(m_Types);
}

KeyEventList::Items& KeyEventList::GetKeyEvents() {
    // Has to come first, as the events may still be in the stored form after OnBeforeSerialize.
    TakeFromStoredForm();
    return m_items;
}

void KeyEventList::OnBeforeSerialize() { MoveToStoredForm(); }
