#include "game/liveops/events/PeriodicChallengeCollection.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "game/foundation/save/ZRCloudSaveKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/BackEndTime.h"
#include "game/online/transport/NData.h"
#include "game/services/purchases/ZRStoreManager.h"

namespace periodic_challenges {

constexpr TimeSpan kRefreshInterval = TimeSpan::FromMinutes(10);
constexpr int m_monthlyPassAttemptMax = 2;  // with the pass an event counts as unplayed below this
constexpr TimeSpan kTimeRemainingBeforeAnyReply = TimeSpan(0, 13, 37);

bool IsBeingPlayed(const GameDataPeriodicChallengeBase* event) {
    const GameData& data = GameData::GetInstance();
    return event && data.IsPeriodicChallengeActive() && data.GetActivePeriodicChallenge() == event;
}

}  // namespace periodic_challenges

void PeriodicChallengeCollection::RefreshPeriodicChallengesIfNeeded() {
    const GameData& data = GameData::GetInstance();
    if (data.IsPeriodicChallengeActive()) return;  // on the way into a run, which would ignore the answer
    if (!data.IsFeatureUnlocked(FeatureAccess::DailyChallenge) && !data.IsFeatureUnlocked(FeatureAccess::Multiplayer))
        return;
    const BackEnd* backEnd = BackEnd::IfLoggedIn();
    if (!backEnd || !backEnd->IsSyncedTimeValid()) return;

    const DateTime now = BackEndTime::GetCurrentSyncedUTCTime();
    const TimeSpan wait = m_nextChallengeCollectionLastRefreshTime - now;
    if (wait >= TimeSpan::Zero() && wait <= periodic_challenges::kRefreshInterval)
        return;  // it is longer once the clock was set back
    m_nextChallengeCollectionLastRefreshTime = now + periodic_challenges::kRefreshInterval;
    RefreshWithAllAvailablePeriodicChallenges();
}

void PeriodicChallengeCollection::RefreshWithAllAvailablePeriodicChallenges() {
    BackEnd* backEnd = BackEnd::IfLoggedIn();
    if (!backEnd) return;
    backEnd->GetAllAvailablePeriodicChallenges([collection = Ref(this)](const std::vector<NData>& challenges) {
        if (collection) collection->OnAllAvailablePeriodicChallengesReceived(challenges);
    });
}

// All are read before any is applied: a reply that lacks a list changes nothing.
void PeriodicChallengeCollection::OnAllAvailablePeriodicChallengesReceived(const std::vector<NData>& challenges) {
    std::vector<std::shared_ptr<const PeriodicChallengeData>> usable;
    try {
        for (const NData& challenge : challenges) {
            const auto data = std::make_shared<PeriodicChallengeData>();
            data->Init(challenge);
            const std::string_view missing = data->WhatIsMissing();
            if (missing.empty())
                usable.push_back(data);
            else
                Log::Warning(
                    fmt::format("The server's event '{}' lacks {}, and is left out", data->m_challengeID, missing));
        }
    } catch (const NData::ParseFailure& failure) {
        return Log::Warning(fmt::format("The server's events cannot be read: {}", failure.what()));
    }
    Apply(usable);
}

// The counters are loaded before the refresh, which compares the occurrence that they belong to with the new one.
void PeriodicChallengeCollection::Apply(const std::vector<std::shared_ptr<const PeriodicChallengeData>>& challenges) {
    if (!m_periodicChallengesDict) m_periodicChallengesDict.emplace();
    for (const auto& challenge : challenges) {
        EventPtr& event = (*m_periodicChallengesDict)[challenge->m_challengeID];
        // A login in mid-mission may bring the next occurrence, but the run counts for its own. The hangar asks again.
        if (periodic_challenges::IsBeingPlayed(event.get())) {
            m_nextChallengeCollectionLastRefreshTime = DateTime::UnixEpoch();
            continue;
        }
        if (!event) {
            event = std::make_shared<GameDataPeriodicChallengeBase>();
            event->Init(challenge);
            if (const ZRKeyValueStore* store = GameData::GetInstance().GetSaveData()) LoadCounters(*store, *event);
        }
        event->RefreshPeriodicChallengeData(challenge);
        event->RemoveOldEntriesFromRecentlyEnteredEvents();
    }
    m_periodicChallengesHaveBeenRefreshed.Emit();
}

void PeriodicChallengeCollection::ResetRanksOnAccountChange() {
    for (const EventPtr& event : GetChallengeList()) event->ResetRanksOnAccountChange();
}

std::vector<PeriodicChallengeCollection::EventPtr> PeriodicChallengeCollection::GetChallengeList() const {
    std::vector<EventPtr> list;
    if (m_periodicChallengesDict)
        for (const auto& [id, event] : *m_periodicChallengesDict) list.push_back(event);
    return list;
}

PeriodicChallengeCollection::EventPtr PeriodicChallengeCollection::GetChallengeByID(std::string_view id) const {
    if (!m_periodicChallengesDict) return nullptr;
    const auto found = m_periodicChallengesDict->find(id);
    return found == m_periodicChallengesDict->end() ? nullptr : found->second;
}

int PeriodicChallengeCollection::ChallengeCount() const {
    return m_periodicChallengesDict ? static_cast<int>(m_periodicChallengesDict->size()) : 0;
}

int PeriodicChallengeCollection::GetNumAvailableUnplayedEvents() const {
    if (!m_periodicChallengesDict) return 0;
    const int attemptsThatCountAsUnplayed =
        ZRStoreManager::IsSubscriptionValid() ? periodic_challenges::m_monthlyPassAttemptMax : 1;
    return static_cast<int>(std::ranges::count_if(*m_periodicChallengesDict, [&](const auto& entry) {
        const GameDataPeriodicChallengeBase& event = *entry.second;
        if (event.GetSpecialType() == PeriodicChallengeSpecialType::Multiplayer) return false;
        return event.AttemptCount < attemptsThatCountAsUnplayed && event.IsChallengeEnterable() &&
               event.DoesPlayerMeetRequirements() && !event.ShouldWarnPlayerAboutLevel();
    }));
}

TimeSpan PeriodicChallengeCollection::GetLowestTimeRemainingOnAPeriodicChallenge() const {
    if (!m_periodicChallengesDict) return periodic_challenges::kTimeRemainingBeforeAnyReply;
    TimeSpan lowest = TimeSpan::MaxValue();
    for (const auto& [id, event] : *m_periodicChallengesDict) lowest = std::min(lowest, event->TimeRemaining());
    return lowest;
}

// The cloud's game may hold another day's attempts. The next refresh tells, and so comes at once.
void PeriodicChallengeCollection::Load(const ZRKeyValueStore& store) {
    for (const EventPtr& event : GetChallengeList()) LoadCounters(store, *event);
    m_nextChallengeCollectionLastRefreshTime = DateTime::UnixEpoch();
}

void PeriodicChallengeCollection::LoadCounters(const ZRKeyValueStore& store, GameDataPeriodicChallengeBase& event) {
    const std::string id = event.GetChallengeID();
    event.LastChallengeIndexAvailable = store.GetInt(id + ".LastIndexAvailable");
    event.AttemptCount = store.GetInt(id + ".AttemptCount");
    event.NextTimeResetCosts = store.GetDateTime(id + ".NextTimeResetCosts");
    event.HardCurrencyAttemptCount = store.GetInt(id + ".HardAttemptCount");
    event.AdvertAttemptCount = store.GetInt(id + ".AdvertAttemptCount");
    event.RecentlyEnteredEvents = store.GetStringList(id + ".RecentlyEntered");
}

void PeriodicChallengeCollection::Save(ZRKeyValueStore& store) {
    for (const EventPtr& event : GetChallengeList()) {
        const std::string id = event->GetChallengeID();
        store.SetInt(id + ".LastIndexAvailable", event->LastChallengeIndexAvailable);
        store.SetInt(id + ".AttemptCount", event->AttemptCount);
        store.SetDateTime(id + ".NextTimeResetCosts", event->NextTimeResetCosts);
        store.SetInt(id + ".HardAttemptCount", event->HardCurrencyAttemptCount);
        store.SetInt(id + ".AdvertAttemptCount", event->AdvertAttemptCount);
        store.SetStringList(id + ".RecentlyEntered", event->RecentlyEnteredEvents);
    }
}
