/*
 * Holds the events by ID and tells subscribers when the set changes. Refresh replaces the whole
 * map, so an event that is left out of the new one is gone from it. Events are shared, so one that
 * a caller still holds outlives that.
 */
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/core/Signal.h"

class GameDataPeriodicChallengeBase;

// The events that the server has announced, by their IDs. Without a server there are none.
class PeriodicChallengeCollection {
public:
    using EventPtr = std::shared_ptr<GameDataPeriodicChallengeBase>;

    // Null for an unknown ID.
    EventPtr GetChallengeByID(const std::string& id) const {
        return m_challenges.contains(id) ? m_challenges.at(id) : nullptr;
    }
    Subscription SubscribeToPCRefreshed(std::function<void()> callback) {
        return m_refreshed.Listen(std::move(callback));
    }
    void Refresh(std::map<std::string, EventPtr> challenges) {
        m_challenges = std::move(challenges);
        // Sent after the swap, so that callbacks look up the new events.
        m_refreshed.Emit();
    }
    void RefreshPeriodicChallengesIfNeeded() {}
    int ChallengeCount() const { return static_cast<int>(m_challenges.size()); }
    int GetNumAvailableUnplayedEvents() const { return 0; }

private:
    std::map<std::string, EventPtr> m_challenges;
    Signal<> m_refreshed;
};
