/*
 * Turns what happens in a running mission into points, experience, statistics and HUD popups.
 * Kills and other events are looked up in ScoreDefs; standard ones first move the combo multiplier
 * and then score with it, while bonuses score with the multiplier as it stands and add a popup.
 * Process drives everything that depends on time: decay of the multiplier, the end of a kill
 * streak and the age of the front popup. A checkpoint copies the running data, a revive starts
 * from that copy, and the end of the level hands the data to MissionResults.
 */
#include "game/mission/score/ScoreData.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "engine/math/Math.h"
#include "game/combat/AttackableObject.h"
#include "game/enemies/BehaviourHandlerSpawnUnits.h"
#include "game/foundation/text/Culture.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/gamedata/records/ScoreDefs.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/host/Game.h"
#include "game/mission/score/MissionResults.h"
#include "game/player/Player.h"
#include "game/services/platform/AchievementManager.h"

namespace score_data {

// Indexed by level together with kMultiplierBarSizes, so a new level needs an entry in both. An
// increment of 0.5 fills half the bar at level 0, but only a sixth of it at level 4.
constexpr std::array kMultiplierValues = {1, 2, 4, 6, 8};
constexpr std::array kMultiplierBarSizes = {1.f, 1.5f, 2.f, 2.5f, 3.f};  // the fill that leaves each level
constexpr int kTopLevel = kMultiplierValues.size() - 1;
// The position in this list plus one is the streak level, which also picks the score definition
// and the HUD text, so a further entry needs both.
constexpr std::array kKillStreakValues = {5, 10, 15, 20};
constexpr float kKillStreakTimeOut = 1.5f;  // seconds between two kills

const ScoreDefs& Defs() { return GameData::GetInstance().GetScoreDefs(); }

void CountStatistic(const ScoreDef& def) {
    if (!def.m_statID.empty()) GameData::GetInstance().GetStatTracker().Increment(def.m_statID, 1);
}

// Counts only carriers that have a spawner and still have units to release; one that has let all
// of them out brings no bonus.
bool HasUnitsAboard(const AttackableObject& unit) {
    return std::ranges::any_of(unit.m_abBehaviourHandlerList, [](const BehaviourHandlerBase* handler) {
        const auto* carrier = dynamic_cast<const BehaviourHandlerSpawnUnits*>(handler);
        return carrier && carrier->m_SpawnerBase && !carrier->HasFinishedSpawning();
    });
}

std::string TextOf(EScoreEvent type, int level) {
    switch (type) {
    case EScoreEvent::SwiftDeath: return GameText::Get("STRHUD_SCOREEVENT_SWIFTDEATH");
    case EScoreEvent::Execution: return GameText::Get("STRHUD_SCOREEVENT_EXECUTION");
    case EScoreEvent::KillStreak: return GameText::Get(fmt::format("STRHUD_SCOREEVENT_KILLSTREAK{}", level));
    case EScoreEvent::KillBeforeSpawnUnits: return GameText::Get("STRHUD_SCOREEVENT_KILLBEFORESPAWNUNITS");
    // These go through AddStandardScore, which makes no popup, so they need no text.
    case EScoreEvent::Kill:
    case EScoreEvent::DropCombo:
    case EScoreEvent::Melee: break;
    }
    return "ERROR!";
}

}  // namespace score_data

void ScoreData::OnLevelStarted(bool restartingFromCheckpoint) {
    m_currentData = restartingFromCheckpoint ? m_checkpointData : ScoreDataStore();
    if (restartingFromCheckpoint) {
        // The loot and the revive count come from the results of the attempt that just ended; the
        // checkpoint copy would set them back to what they were at the checkpoint.
        m_currentData.m_loot = m_results.m_loot;
        m_currentData.m_reviveCount = m_results.m_reviveCount;
    }
    ResetMultiplier();
    ResetKillStreak();
}

void ScoreData::OnCheckpointReached(std::string splineName, int splinePoint) {
    m_currentData.m_checkpointSpline = std::move(splineName);
    m_currentData.m_checkpointIdx = splinePoint;
    // Copied after the position is written, so that a revived run knows this checkpoint and not
    // the one before.
    m_checkpointData = m_currentData;
}

void ScoreData::OnLevelEnded(bool missionCompleted) {
    const Player* knight = Game::GetWalker();
    // Needs a selected challenge, as the pointer is dereferenced. Without a knight the health left
    // counts as 0.
    m_results = MissionResults::Settle(m_currentData, *GameData::GetInstance().GetSelectedChallenge(), missionCompleted,
                                       knight ? Math::Clamp01(knight->GetHP() / knight->GetInitialHP()) : 0);
}

void ScoreData::Process(float timeStep) {
    m_currentData.m_timeElapsed += timeStep;
    DecayMultiplier(timeStep);
    if (m_streak.timer > 0 && (m_streak.timer -= timeStep) <= 0) ResetKillStreak();

    // Only the front popup ages. Once it is off it stays at the front until the HUD pops it, and
    // those behind it wait with their time at 0.
    if (m_popupList.empty() || !m_popupList.front().show) return;
    ScoreDataEventPopup& popup = m_popupList.front();
    popup.displayTime += timeStep;
    // The limit is chosen anew on each call: a popup that has stood alone for 3 seconds goes off
    // on the next one if another has joined, since 3 is over 2.5.
    popup.show = popup.displayTime <= (m_popupList.size() == 1 ? k_idealScorePopupDuration : k_minScorePopupDuration);
}

void ScoreData::OnAttackableKilled(const AttackableObject& attackable, std::string_view scoreDef, float fTimeAlive) {
    const ScoreDef* def = score_data::Defs().Get(scoreDef);
    if (!def) return;
    if (def->m_killTotal) ++m_currentData.m_kills;
    // The kill comes first because it may raise the multiplier, and the bonuses below then score
    // with the raised value.
    ScoreEvent(EScoreEvent::Kill, *def, attackable.GetLevel());
    // A swift death time of 0 in the definition turns this bonus off.
    if (def->m_swiftDeathTime > 0 && fTimeAlive < def->m_swiftDeathTime) ScoreEvent(EScoreEvent::SwiftDeath, *def, 0);
    if (score_data::HasUnitsAboard(attackable)) ScoreEvent(EScoreEvent::KillBeforeSpawnUnits, *def, 0);
    ExtendKillStreak();
}

void ScoreData::ExtendKillStreak() {
    using namespace score_data;
    m_streak.timer = kKillStreakTimeOut;
    // Matches only the exact counts, so each level is announced once per streak. The tenth kill
    // finds index 1, which gives level 2 and the definition "KillStreak2"; the eleventh finds
    // nothing.
    const auto reached = std::ranges::find(kKillStreakValues, ++m_streak.kills);
    if (reached == kKillStreakValues.end()) return;
    // Set before the event is scored, as ScoreEvent reads the level from m_streak.
    m_streak.level = static_cast<int>(reached - kKillStreakValues.begin()) + 1;
    ScoreEvent(EScoreEvent::KillStreak, fmt::format("KillStreak{}", m_streak.level));
    if (m_streak.kills != kKillStreakValues.back()) return;
    GameData::GetInstance().GetQuestSystem().HandleQuestEvent(EQuestEvent::Massacre);
    AchievementManager::GetInstance().OnMassacre();
}

void ScoreData::OnAttackableMissed(std::string_view scoreDef) {
    // Uses the same m_killTotal test as the kills, so that both totals cover the same kinds of
    // target.
    if (const ScoreDef* def = score_data::Defs().Get(scoreDef); def && def->m_killTotal) ++m_currentData.m_misses;
}

void ScoreData::ScoreEvent(EScoreEvent type, std::string_view scoreDefID) {
    if (const ScoreDef* def = score_data::Defs().Get(scoreDefID)) ScoreEvent(type, *def, 0);
}

void ScoreData::ScoreEvent(EScoreEvent type, const ScoreDef& def, int enemyLevel) {
    using namespace score_data;
    const ScoreDefParams& params = Defs().GetScoringParams();
    switch (type) {
    case EScoreEvent::Kill: CountStatistic(def); return AddStandardScore(def, enemyLevel);
    case EScoreEvent::DropCombo:
    case EScoreEvent::Melee: return AddStandardScore(def, 0);
    // Swift deaths and kills with units aboard arrive with the definition of the kill just scored;
    // counting its statistic here as well would count that enemy twice.
    case EScoreEvent::SwiftDeath: return AddBonusScore(type, def, params.m_swiftDeathBonusScale, 0);
    case EScoreEvent::Execution: return AddBonusScore(type, def, params.m_executionBonusScale, 0);
    case EScoreEvent::KillBeforeSpawnUnits: return AddBonusScore(type, def, params.m_killBeforeSpawnUnitsBonusScale, 0);
    case EScoreEvent::KillStreak: CountStatistic(def); return AddBonusScore(type, def, 1, m_streak.level);
    }
}

void ScoreData::AddStandardScore(const ScoreDef& def, int enemyLevel) {
    if (def.m_multiplierIncrement > 0) RaiseMultiplier(def.m_multiplierIncrement);
    if (def.m_multiplierIncrement < 0) DrainMultiplier(-def.m_multiplierIncrement);
    // The longer freeze wins, so a small event can't cut short one that is already running.
    m_multiplierFreezeTimer = std::max(m_multiplierFreezeTimer, def.m_multiplierFreezeTime);
    // The multiplier applies to points alone. Experience below grows with the enemy's level
    // instead, and level 0 brings none.
    if (def.m_baseScore > 0) m_currentData.m_score += def.m_baseScore * GetMultiplier();
    if (enemyLevel > 0 && def.m_xp > 0)
        m_currentData.m_xp += GameDataLevelling::GetEnemyScalingData(enemyLevel).fKillXPScale * def.m_xp;
}

void ScoreData::AddBonusScore(EScoreEvent type, const ScoreDef& def, float scale, int level) {
    if (def.m_baseScore <= 0) return;
    // With a base of 50, a multiplier of 4 and a scale of 0.5 this gives 100 points.
    const int points = Math::RoundToInt(def.m_baseScore * GetMultiplier() * scale);
    m_currentData.m_score += points;
    AddPopup(type, points, level);
}

void ScoreData::AddPopup(EScoreEvent type, int points, int level) {
    auto popup = std::ranges::find(m_popupList, type, &ScoreDataEventPopup::eventType);
    // Starts at a count of 0, because the next line adds the first one.
    if (popup == m_popupList.end()) popup = m_popupList.insert(popup, {.eventType = type, .level = level, .count = 0});
    // A higher level restarts the count: streak level 1 followed by level 2 shows level 2 without
    // "x2", though the points of both are summed. The same level again makes it "x2".
    popup->count = level > popup->level ? 1 : popup->count + 1;
    popup->level = std::max(popup->level, level);
    popup->score += points;
    // The merged popup gets its full time again, even if it had already gone off but was not yet
    // popped.
    popup->displayTime = 0;
    popup->show = true;
    popup->text = score_data::TextOf(type, popup->level);
    if (popup->count > 1) popup->text = fmt::format("{} x{}", popup->text, popup->count);
}

const ScoreDataEventPopup* ScoreData::GetCurrentScoreEventPopup() const {
    return m_popupList.empty() ? nullptr : &m_popupList.front();
}

void ScoreData::PopScorePopup() {
    if (!m_popupList.empty()) m_popupList.pop_front();
}

int ScoreData::GetMultiplier() const { return score_data::kMultiplierValues[m_multiplierLevel]; }

int ScoreData::GetHighestReachedMultiplier() const { return score_data::kMultiplierValues[m_hReachedMultiplierLevel]; }

void ScoreData::ResetMultiplier() {
    // The highest level is cleared too, so that a new run reports its combos to the achievements
    // again.
    m_multiplierLevel = m_hReachedMultiplierLevel = 0;
    m_multiplierBar = 0;
}

void ScoreData::RaiseMultiplier(float increment) {
    using namespace score_data;
    // Whatever goes beyond a full bar is dropped, so one event raises the multiplier by one level
    // at most. At the top level the bar just stays full.
    m_multiplierBar = std::min(1.f, m_multiplierBar + increment / kMultiplierBarSizes[m_multiplierLevel]);
    if (m_multiplierBar < 1 || m_multiplierLevel == kTopLevel) return;
    m_multiplierBar = 0;
    // Climbing back to a level already reached in this run is not reported again.
    if (++m_multiplierLevel <= m_hReachedMultiplierLevel) return;
    m_hReachedMultiplierLevel = m_multiplierLevel;
    AchievementManager::GetInstance().OnCombo(GetMultiplier());
}

void ScoreData::DrainMultiplier(float amount) {
    // A drain can cross several levels, each lower one starting with a full bar. At level 2 with
    // the bar at 0.3, an amount of 0.5 uses up 0.3, falls to level 1 and leaves the bar at 0.8. At
    // level 0 the rest is lost.
    for (; amount >= m_multiplierBar && m_multiplierLevel > 0; --m_multiplierLevel)
        amount -= std::exchange(m_multiplierBar, 1);
    m_multiplierBar = std::max(0.f, m_multiplierBar - amount);
}

void ScoreData::DecayMultiplier(float timeStep) {
    if (m_multiplierFreezeTimer > 0) {
        // After a freeze the decay picks up speed from zero again, over m_multiplierDecayAccTime
        // seconds.
        m_multiplierDecaySpeed = 0;
        m_multiplierFreezeTimer = std::max(0.f, m_multiplierFreezeTimer - timeStep);
        return;
    }
    const ScoreDefParams& params = score_data::Defs().GetScoringParams();
    m_multiplierDecaySpeed = std::min(1.f, m_multiplierDecaySpeed + timeStep / params.m_multiplierDecayAccTime);
    m_multiplierBar = std::max(0.f, m_multiplierBar - m_multiplierDecaySpeed * params.m_multiplierDecayRate * timeStep);
    if (m_multiplierBar > 0 || m_multiplierLevel == 0) return;
    --m_multiplierLevel;
    // The lower level begins with a full bar, and the decay speed is kept, so the fall goes on
    // without a pause.
    m_multiplierBar = 1;
}

void ScoreData::FreezeMultiplierForCutscene() {
    m_multiplierFreezeTimer =
        std::max(m_multiplierFreezeTimer, score_data::Defs().GetScoringParams().m_multiplierFreezeAfterCutscene);
}

std::string ScoreData::FormatTimeString(float time, bool showHundredths, int monoSpace, bool allowNegativeTime) {
    if (!allowNegativeTime) time = std::max(0.f, time);
    // Whole seconds are rounded up, so a countdown with 0.2 seconds left still reads 00:01. With
    // hundredths the value is cut off, as the rest is shown separately.
    const int whole = showHundredths ? Math::TruncateToInt(time) : Math::CeilToInt(time);
    const char* sign = whole < 0 ? "-" : "";
    const int minutes = std::abs(whole / 60), seconds = std::abs(whole % 60);
    if (!showHundredths) return fmt::format("{}{:02}:{:02}", sign, minutes, seconds);

    const int hundredths = std::abs(Math::TruncateToInt((time - whole) * 100));
    std::string digits = fmt::format("{:02}{}{:02}", seconds, Culture::DecimalSeparator(), hundredths);
    // Minutes appear only from 60 seconds on: 75.25 gives 01:15 and then 25 after the culture's
    // separator, while 15.25 has no minutes.
    if (whole >= 60) digits = fmt::format("{:02}:{}", minutes, digits);
    return sign + (monoSpace > 0 ? fmt::format("<mspace={}>{}</mspace>", monoSpace, digits) : digits);
}

std::string ScoreData::FormatTimeSpan(TimeSpan ts, bool forTimer) {
    // From a full day on, only the number of days is shown and the hours are left out.
    if (ts.Days() != 0) return GameText::GetDays(ts.Days());
    return GameText::Format(forTimer ? "STR_TIMESPAN_BUTTON_TIMER" : "STR_TIMESPAN", ts.Hours(), ts.Minutes(),
                            ts.Seconds());
}
