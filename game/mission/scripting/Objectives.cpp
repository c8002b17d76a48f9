/*
 * Decides when objectives of killing, stopping, health and time are met or failed. Unit events
 * only change counts or health; the verdict is drawn in OnFrame, or in EndObjective when the
 * objective is closed from outside, and goes to ObjectiveEnded. The kinds that count units share
 * one flow and differ in what they count, their verdict and their widget, while a time limit can
 * begin, watch and end another objective. Loading a checkpoint record puts the counters back
 * before RestoreState is called.
 */
#include "game/mission/scripting/Objectives.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/combat/AttackableObject.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/UnitHighlightManager.h"
#include "game/foundation/text/GameText.h"
#include "game/hud/HUDObjective.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"

namespace objectives {

// An empty list accepts any unit. With partly set, the id "Grunt" accepts a unit called
// "UlvekGrunt"; without it the two must be equal.
bool IsListed(const AttackableObject& unit, const std::vector<std::string>& ids, bool partly) {
    return ids.empty() || std::ranges::any_of(ids, [&](const std::string& id) {
               return partly ? unit.UnitID.find(id) != std::string::npos : unit.UnitID == id;
           });
}

template <class Widget>
Widget* WidgetAs(const HUDObjective* widget) {
    return widget ? widget->As<Widget>() : nullptr;
}

}  // namespace objectives

void ObjectiveOfUnits::Describe(Fields<ObjectiveOfUnits>& f) {
    f.Base<Objective>();
    FIELD(m_MessageTextID);
    FIELD(m_UnitIDs);
    FIELD(m_PartialStringMatch);
    FIELD(m_Highlight);
}

bool ObjectiveOfUnits::Matches(const AttackableObject& unit) const {
    return objectives::IsListed(unit, m_UnitIDs, m_PartialStringMatch);
}

void ObjectiveOfUnits::Highlight(const AttackableObject& unit) const {
    if (m_Highlight != EUnitHighlightType::None) UnitHighlightManager::Add(unit.GetRef(), m_Highlight);
}

void ObjectiveOfUnits::BeginObjective() {
    Objective::BeginObjective();
    TakeWidget();
    RefreshHUD();
    // With no ids listed, units already present are left unmarked; those that spawn later are
    // still highlighted by the event handlers.
    if (m_UnitIDs.empty()) return;
    for (const AttackableObject* unit : AttackableObjectManager::GetAllObjects())
        if (Matches(*unit)) Highlight(*unit);
}

void ObjectiveOfUnits::OnFrame(float) {
    // The stored count starts at -1, so the first frame redraws too; after that only a changed
    // kill count does.
    if (std::exchange(m_iPrevKills, m_iKillCount) != m_iKillCount) RefreshHUD();
    if (const EObjectiveState verdict = Verdict(); verdict != EObjectiveState::Active) ObjectiveEnded(verdict);
}

void ObjectiveOfUnits::EndObjective() {
    if (IsActive()) OnFrame(0);  // the last kill may have come since the last frame's test
    if (IsActive()) ObjectiveEnded(EObjectiveState::Failure);
}

void ObjectiveOfUnits::CheckpointLoad(const std::any& record) {
    // The pointer form of any_cast gives null instead of throwing when the record holds another
    // type, and the objective is then left as it is.
    const auto* saved = std::any_cast<CheckpointData>(&record);
    if (!saved) return;
    m_iKillCount = saved->iKillCount;
    m_iMissCount = saved->iMissCount;
    RestoreState(saved->eState);
}

void ObjectiveOfUnits::ApplyReviveBodge(std::any& record) const {
    auto* saved = std::any_cast<CheckpointData>(&record);
    if (!saved) return;
    // With 3 kills at the checkpoint and 7 at death, the record now says 7, while the misses stay
    // as they were at the checkpoint.
    saved->iKillCount = m_iKillCount;  // also of one that is met: the script may begin it again
    if (IsSucceeded()) saved->eState = EObjectiveState::Success;
}

std::string ObjectiveOfUnits::GetGoalString() const { return GameText::Get(m_MessageTextID); }

void ObjectiveKillUnits::Describe(Fields<ObjectiveKillUnits>& f) {
    f.Base<ObjectiveOfUnits>();
    FIELD(m_KillsRequired);
}

void ObjectiveKillUnits::OnAttackableObjectEvent(EObjectiveAttackableEvent event, AttackableObject& unit, float) {
    // Without a list, destructible objects do not count as kills; naming them in the list brings
    // them in.
    if (!Matches(unit) || (m_UnitIDs.empty() && unit.Faction == FactionType::DestructibleObject)) return;
    if (event == EObjectiveAttackableEvent::AttackableSpawned) Highlight(unit);
    if (event == EObjectiveAttackableEvent::AttackableKilled && !unit.IsFriendly()) ++m_iKillCount;
}

EObjectiveState ObjectiveKillUnits::Verdict() const {
    return m_iKillCount >= m_KillsRequired ? EObjectiveState::Success : EObjectiveState::Active;
}

int ObjectiveKillUnits::GetProgressPercentage() const {
    // The required number is a float, so 3 kills of 4 give 0.75 and then 75. A requirement of zero
    // counts as complete instead of dividing by it.
    return m_KillsRequired > 0 ? Math::TruncateToInt(m_iKillCount / m_KillsRequired * 100) : 100;
}

void ObjectiveKillUnits::TakeWidget() { GetHUDObjective(EHUDObjectiveLayout::KillCount, m_MessageTextID); }

void ObjectiveKillUnits::RefreshHUD() const {
    if (auto* counter = objectives::WidgetAs<HUDObjectiveKillCount>(m_HUDObjective))
        counter->Refresh(fmt::format("{} / {}", m_iKillCount, m_KillsRequired));
}

void ObjectiveStopUnits::Describe(Fields<ObjectiveStopUnits>& f) {
    f.Base<ObjectiveOfUnits>();
    FIELD(m_MissesAllowed);
    FIELD(m_NumUnitsToStop);
}

void ObjectiveStopUnits::OnAttackableObjectEvent(EObjectiveAttackableEvent event, AttackableObject& unit, float) {
    if (!Matches(unit)) return;
    if (event == EObjectiveAttackableEvent::AttackableSpawned) Highlight(unit);
    if (event == EObjectiveAttackableEvent::AttackableKilled) ++m_iKillCount;
    // The IsDead test keeps a killed unit that later despawns from counting as a miss as well.
    if (event == EObjectiveAttackableEvent::AttackableDespawned && !unit.IsDead()) ++m_iMissCount;
}

EObjectiveState ObjectiveStopUnits::Verdict() const {
    // Misses are tested first, so failure wins if both limits are passed in one frame. With 2
    // misses allowed, the third one fails.
    if (m_iMissCount > m_MissesAllowed) return EObjectiveState::Failure;
    return m_iKillCount >= m_NumUnitsToStop ? EObjectiveState::Success : EObjectiveState::Active;
}

void ObjectiveStopUnits::TakeWidget() { GetHUDObjective(EHUDObjectiveLayout::PercentageBar, m_MessageTextID); }

void ObjectiveStopUnits::RefreshHUD() const {
    const float fullAt = std::max(1, m_NumUnitsToStop - m_MissesAllowed);
    if (auto* bar = objectives::WidgetAs<HUDObjectivePercentageBar>(m_HUDObjective))
        bar->Refresh(Math::Clamp01(m_iKillCount / fullAt));
}

void ObjectiveHealthBar::Describe(Fields<ObjectiveHealthBar>& f) {
    f.Base<Objective>();
    FIELD(m_messageTextID);
    FIELD(m_passHPPercentage);
    FIELD(m_passCondition);
    FIELD(m_unitIDs);
    FIELD(m_partialStringMatch);
}

bool ObjectiveHealthBar::Protects() const {
    return m_passCondition == HealthBarType::ProtectEndCheck || m_passCondition == HealthBarType::ProtectInstantCheck;
}

void ObjectiveHealthBar::BeginObjective() {
    Objective::BeginObjective();
    GetHUDObjective(EHUDObjectiveLayout::HealthBar, m_messageTextID);
    RefreshHUD();
}

void ObjectiveHealthBar::OnAttackableObjectEvent(EObjectiveAttackableEvent event, AttackableObject& unit,
                                                 float damage) {
    if (!objectives::IsListed(unit, m_unitIDs, m_partialStringMatch)) return;
    if (event == EObjectiveAttackableEvent::AttackableAttacked) m_health.current -= damage;
    if (event != EObjectiveAttackableEvent::AttackableSpawned) return;
    // The first unit replaces the placeholder of 1000 and later ones add up: 200 and 300 give a
    // total of 500, with the mark for 2 percent at 10. Starting from zero health instead would
    // meet an instant check before any unit came.
    if (m_health.defaultSetting) m_health = {.total = 0, .current = 0, .defaultSetting = false};
    m_health.total += unit.GetHP();
    m_health.current += unit.GetHP();
}

void ObjectiveHealthBar::OnFrame(float) {
    RefreshHUD();
    if (m_health.current > PassHP()) return;
    // The two end checks pass through here without a verdict and are judged in EndObjective.
    if (m_passCondition == HealthBarType::DamageInstantCheck) ObjectiveEnded(EObjectiveState::Success);
    if (m_passCondition == HealthBarType::ProtectInstantCheck) ObjectiveEnded(EObjectiveState::Failure);
}

void ObjectiveHealthBar::EndObjective() {
    if (!IsActive()) return;
    RefreshHUD();
    const bool met = Protects() ? m_health.current >= PassHP() : m_health.current <= PassHP();
    ObjectiveEnded(met ? EObjectiveState::Success : EObjectiveState::Failure);
}

void ObjectiveHealthBar::CheckpointLoad(const std::any& record) {
    const auto* saved = std::any_cast<CheckpointData>(&record);
    if (!saved) return;
    m_health = saved->health;
    RestoreState(saved->state);
}

std::string ObjectiveHealthBar::GetGoalString() const { return GameText::Get(m_messageTextID); }

int ObjectiveHealthBar::GetProgressPercentage() const {
    // Progress is measured from the pass mark, not from zero health. With a total of 400 and a
    // pass share of 50 percent the mark is 200, so 350 left gives 75 for protecting and 25 for
    // damaging. A mark at the full total leaves no range to divide by, hence the 0.
    const float range = m_health.total - PassHP();
    const int left = range > 0 ? Math::TruncateToInt((m_health.current - PassHP()) / range * 100) : 0;
    return Protects() ? left : 100 - left;
}

void ObjectiveHealthBar::RefreshHUD() const {
    if (auto* bar = objectives::WidgetAs<HUDObjectiveHealthBar>(m_HUDObjective))
        bar->Refresh(Math::InverseLerp(PassHP(), m_health.total, m_health.current));
}

void ObjectiveTimeLimit::Describe(Fields<ObjectiveTimeLimit>& f) {
    f.Base<Objective>();
    FIELD(m_MessageTextID);
    FIELD(m_TimeInSeconds);
    FIELD(m_TimerType);
    FIELD(m_TimedObjective);
    FIELD(m_EndMission);
}

void ObjectiveTimeLimit::OnCreated() {
    Objective::OnCreated();
    // The clock is filled here and not in BeginObjective, so beginning the objective again does
    // not refill it.
    m_fTimer = m_TimeInSeconds;
}

void ObjectiveTimeLimit::BeginObjective() {
    // A timed objective that is already running or has ended is not begun again.
    if (m_TimedObjective && m_TimedObjective->IsIdle()) m_TimedObjective->BeginObjective();
    Objective::BeginObjective();
    GetHUDObjective(EHUDObjectiveLayout::Timer, m_MessageTextID);
    RefreshHUD();
}

void ObjectiveTimeLimit::OnFrame(float dt) {
    m_fTimer = std::max(0.f, m_fTimer - dt);
    RefreshHUD();
    if (m_fTimer <= 0) return OnTimeUp();
    if (!m_TimedObjective) return;
    if (m_TimedObjective->IsFailed()) ObjectiveEnded(EObjectiveState::Failure);
    // For the survive type, meeting the timed objective early does not stop the clock.
    if (m_TimedObjective->IsSucceeded() && m_TimerType == ETimeLimitType::TimedObjective)
        ObjectiveEnded(EObjectiveState::Success);
}

void ObjectiveTimeLimit::OnTimeUp() {
    const bool stillOpen = m_TimedObjective && m_TimedObjective->IsActive();
    // EndObjective makes an objective that counts units test its counts once more, so the fifth
    // kill of 5 in the last frame still turns into a success here.
    if (stillOpen) m_TimedObjective->EndObjective();
    if (m_TimerType == ETimeLimitType::TimedObjective) {
        const bool justInTime = m_TimedObjective && m_TimedObjective->IsSucceeded();
        return ObjectiveEnded(justInTime ? EObjectiveState::Success : EObjectiveState::Failure);
    }
    if (stillOpen && m_TimedObjective->IsFailed()) return ObjectiveEnded(EObjectiveState::Failure);
    ObjectiveEnded(EObjectiveState::Success);
    // Only the survive type gets this far, as the other one has returned above.
    if (m_EndMission) Game::GetInstance()->GetLevelManager()->LevelSucceeded();
}

void ObjectiveTimeLimit::EndObjective() {
    if (IsActive()) ObjectiveEnded(EObjectiveState::Success);
}

void ObjectiveTimeLimit::CheckpointLoad(const std::any& record) {
    const auto* saved = std::any_cast<CheckpointData>(&record);
    if (!saved) return;
    m_fTimer = saved->fTimer;
    RestoreState(saved->eState);
}

void ObjectiveTimeLimit::ApplyReviveBodge(std::any& record) const {
    // With 30 seconds in all the bonus is 9: a saved 12 becomes 21, and 25 is capped at 30. It is
    // written into the record, so a further revive from the same checkpoint adds it again. An
    // objective that is idle or met gets none.
    if (auto* saved = std::any_cast<CheckpointData>(&record); saved && (IsActive() || IsFailed()))
        saved->fTimer = std::min(saved->fTimer + k_fBonusTimePercentageForRevive * m_TimeInSeconds, m_TimeInSeconds);
}

std::string ObjectiveTimeLimit::GetGoalString() const { return GameText::Get(m_MessageTextID); }

int ObjectiveTimeLimit::GetProgressPercentage() const { return Math::TruncateToInt(m_fTimer / m_TimeInSeconds * 100); }

void ObjectiveTimeLimit::RefreshHUD() const {
    if (auto* timer = objectives::WidgetAs<HUDObjectiveTimer>(m_HUDObjective)) timer->Refresh(m_fTimer);
}
