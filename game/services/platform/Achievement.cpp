/*
 * Keeps one achievement's progress, unlocks it, saves it and tells the games service about it. A
 * change of progress goes through NoteChange, which marks both the achievement and the manager,
 * before it is reported; without a connection the reports set the manager's pending mark instead.
 * A binary achievement is unlocked by a call, the counting ones by CheckCount once the target is
 * reached. That the unlock has been shown is kept apart from the unlock itself, so a toast can
 * still follow in a later session.
 */
#include "game/services/platform/Achievement.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/services/platform/AchievementManager.h"
#include "game/services/platform/ZRGPGServicesManager.h"

namespace achievement {

// How the saved game writes an achievement's state.
constexpr int kLocked = 1, kUnlocked = 2, kUnlockedAndShown = 3;

// Both limits are inclusive: 10 points are Bronze, 11 to 29 Silver, and 30 or more Gold.
constexpr int kMostBronzePoints = 10, kMostSilverPoints = 29;

template <class Number>
bool IsReached(Number counter, Number target) {
    // The sign of the target gives the direction. With a target of -5 the counter -4 has not
    // reached it, -5 and -7 have. A target of 0 is reached by a counter of 0.
    return target >= 0 ? counter >= target : counter <= target;
}

template <class Number>
Number LimitedTo(Number target, Number counter) {  // beyond the target there is nothing to count
    // With a target of 250 a counter of 260 becomes 250; with -5, a counter of -7 becomes -5.
    return target >= 0 ? std::min(counter, target) : std::max(counter, target);
}

// Two negatives give a positive share: -2 of -5 is 40 percent. A counter on the wrong side of zero
// gives 0, and a zero target is caught before the division.
float PercentOf(float counter, float target) { return target == 0 ? 0 : std::max(0.f, counter / target * 100); }

}  // namespace achievement

Achievement::Achievement(std::string gameID, int textNumber, int value, bool visible)
    : m_strGameID(std::move(gameID)),
      m_strName(fmt::format("STR_ACHI_NAME_{}", textNumber)),
      m_strDescription(fmt::format("STR_ACHI_DESC_{}", textNumber)),
      m_strUnlockText(fmt::format("STR_ACHI_UNLOCK_{}", textNumber)),
      m_value(value),
      m_isHidden(!visible) {}

std::string Achievement::Description() const { return m_isHidden ? "STR_ACHI_HIDDEN_DESCRIPTION" : m_strDescription; }

AchievementRank Achievement::GetRank() const {
    if (m_value <= achievement::kMostBronzePoints) return AchievementRank::Bronze;
    return m_value <= achievement::kMostSilverPoints ? AchievementRank::Silver : AchievementRank::Gold;
}

void Achievement::Reset() { m_isUnlocked = m_hasUnlockDisplayed = false; }

void Achievement::Save(ZRKeyValueStore& store) const {
    using namespace achievement;
    // Two flags are stored as one number. A shown flag without an unlock is written as locked.
    store.SetInt(SaveLoadKey(), !m_isUnlocked ? kLocked : m_hasUnlockDisplayed ? kUnlockedAndShown : kUnlocked);
}

void Achievement::Load(const ZRKeyValueStore& store) {
    // A missing key reads as locked. Loading raises flags but does not lower them, so an
    // achievement has to be reset before it is loaded again.
    const int state = store.GetInt(SaveLoadKey(), achievement::kLocked);
    if (state == achievement::kUnlockedAndShown) m_isUnlocked = m_hasUnlockDisplayed = true;
    if (state == achievement::kUnlocked) m_isUnlocked = true;
}

void Achievement::DisplayFinishedCallback() {
    // Counts only while the manager still has this achievement on display, so a toast that ends
    // after a reset does not mark it as shown.
    if (AchievementManager::GetInstance().GetDisplayedAchievementUnlock() == this) m_hasUnlockDisplayed = true;
}

// Two marks are needed: the manager's asks for a synchronisation, and this one tells that round
// which achievements have changed.
void Achievement::NoteChange() {
    AchievementManager::GetInstance().FlagSynchronisationRequired();
    m_needsToSync = true;
}

void Achievement::ReportUnlockedAchievementOnline(bool reportAll) {
    if (!m_needsToSync && !reportAll) return;
    // Returns before m_needsToSync is cleared, so a later round tries this achievement again.
    if (!ZRInternet::IsConnected()) return AchievementManager::GetInstance().SetPendingOnlineNotifications(true);
    const std::string* platformID = AchievementManager::FindMapping(m_strGameID);
    if (!platformID) return;
    // A count that was reached while nobody listened would otherwise stay open there.
    if (PercentComplete() >= 100) ZRGPGServicesManager::GetInstance().UnlockAchievement(*platformID);
    m_needsToSync = false;
}

void Achievement::ReportIncrementalAchievementOnline(int increment) {
    if (increment <= 0) return;
    ZRGPGServicesManager& service = ZRGPGServicesManager::GetInstance();
    if (!ZRInternet::IsConnected() || !service.IsAuthenticated())
        return AchievementManager::GetInstance().SetPendingOnlineNotifications(true);
    const std::string* platformID = AchievementManager::FindMapping(m_strGameID);
    if (!platformID)
        return AchievementManager::s_Log.WriteError(
            "Achievement.IncrementAchievement() - could not find achievementID for " + m_strName);
    AchievementManager::s_Log.Write(
        fmt::format("Achievement.IncrementAchievement() - achievementID {} {}%", *platformID, PercentComplete()));
    service.IncrementAchievement(*platformID, increment);
}

void Achievement_Binary::Unlock() {
    if (m_isUnlocked) return;
    // NoteChange and the unlock both have to come before the report, which returns early without
    // the mark and sends nothing below 100 percent.
    NoteChange();
    m_isUnlocked = true;
    ReportUnlockedAchievementOnline(false);
}

Achievement_Counter::Achievement_Counter(std::string gameID, int textNumber, int value, int countTarget, int counter)
    : Achievement(std::move(gameID), textNumber, value), m_countTarget(countTarget), m_counter(counter) {
    // An achievement that starts at or beyond its target is unlocked from the outset.
    CheckCount();
}

float Achievement_Counter::PercentComplete() const {
    return m_isUnlocked ? 100
                        : achievement::PercentOf(static_cast<float>(m_counter), static_cast<float>(m_countTarget));
}

void Achievement_Counter::Reset() {
    Achievement::Reset();
    m_counter = 0;
}

void Achievement_Counter::Save(ZRKeyValueStore& store) const {
    Achievement::Save(store);
    store.SetInt(SaveLoadKey() + ".int", m_counter);
}

void Achievement_Counter::Load(const ZRKeyValueStore& store) {
    Achievement::Load(store);
    const int saved = store.GetInt(SaveLoadKey() + ".int");
    // A saved count on the wrong side of zero is dropped: with a target of 250, a saved -3 becomes
    // 0.
    m_counter = m_countTarget >= 0 ? std::max(saved, 0) : std::min(saved, 0);
}

void Achievement_Counter::Increment(int increment) {
    // Added in 64 bits, since a counter near the end of the int range could overflow. With a
    // target of 250, a counter of 248 and an increment of 5 make 253, which is cut to 250 and so
    // fits an int again.
    const int64_t sum = static_cast<int64_t>(m_counter) + increment;
    const int before = std::exchange(m_counter, static_cast<int>(achievement::LimitedTo<int64_t>(m_countTarget, sum)));
    if (m_counter != before) NoteChange();
    ReportIncrementalAchievementOnline(increment);
    CheckCount();
}

bool Achievement_Counter::IsCountFulfilled() const { return achievement::IsReached(m_counter, m_countTarget); }

// Or-ing can unlock but not lock again, so a count that falls later leaves the unlock in place.
void Achievement_Counter::CheckCount() { m_isUnlocked |= IsCountFulfilled(); }

Achievement_Float::Achievement_Float(std::string gameID, int textNumber, int value, float target, float counter)
    : Achievement(std::move(gameID), textNumber, value), m_fTarget(target), m_fCounter(counter) {
    // If the start value already reaches the target, this goes through NoteChange and the report,
    // and so asks for the manager during construction.
    CheckCount();
}

float Achievement_Float::PercentComplete() const {
    return m_isUnlocked ? 100 : achievement::PercentOf(m_fCounter, m_fTarget);
}

void Achievement_Float::Reset() {
    Achievement::Reset();
    m_fCounter = 0;
}

void Achievement_Float::Save(ZRKeyValueStore& store) const {
    Achievement::Save(store);
    store.SetFloat(SaveLoadKey() + ".float", m_fCounter);
}

void Achievement_Float::Load(const ZRKeyValueStore& store) {
    Achievement::Load(store);
    m_fCounter = store.GetFloat(SaveLoadKey() + ".float");
}

void Achievement_Float::Increment(float increment) {
    const float before = std::exchange(m_fCounter, achievement::LimitedTo(m_fTarget, m_fCounter + increment));
    if (m_fCounter != before) NoteChange();
    CheckCount();
}

void Achievement_Float::CheckCount() {
    // The early return for an unlocked achievement keeps later increments from announcing the same
    // unlock again.
    if (m_isUnlocked || !achievement::IsReached(m_fCounter, m_fTarget)) return;
    m_isUnlocked = true;
    NoteChange();
    ReportUnlockedAchievementOnline(false);
}
