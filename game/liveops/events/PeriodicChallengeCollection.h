#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/Signal.h"
#include "game/foundation/data/DateTime.h"
#include "game/gamedata/hub/ISaveGameHandler.h"

class GameDataPeriodicChallengeBase;
class NData;
struct PeriodicChallengeData;

// The events that the server has announced, by their ids, with the player's attempts at each. An event that the server
// no longer names keeps its last data.
class PeriodicChallengeCollection final : public ISaveGameHandler, public Referable {
public:
    using EventPtr = std::shared_ptr<GameDataPeriodicChallengeBase>;

    void RefreshPeriodicChallengesIfNeeded();  // in the hangar, every frame
    void RefreshWithAllAvailablePeriodicChallenges();
    void OnAllAvailablePeriodicChallengesReceived(const std::vector<NData>& challenges);
    void Apply(const std::vector<std::shared_ptr<const PeriodicChallengeData>>& challenges);
    void ResetRanksOnAccountChange();
    // Calls back while the result is kept.
    Subscription SubscribeToPCRefreshed(std::function<void()> callback) {
        return m_periodicChallengesHaveBeenRefreshed.Listen(std::move(callback));
    }
    static void UnSubscribeFromPCRefreshed(Subscription& callback) { callback.End(); }

    std::vector<EventPtr> GetChallengeList() const;
    EventPtr GetChallengeByID(std::string_view id) const;  // may be none
    EventPtr GetPCByID(std::string_view id) const { return GetChallengeByID(id); }
    int ChallengeCount() const;
    int GetNumAvailableUnplayedEvents() const;  // without the season, which has a page and a button of its own
    TimeSpan GetLowestTimeRemainingOnAPeriodicChallenge() const;

    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

private:
    using Registry = std::map<std::string, EventPtr, std::less<>>;

    static void LoadCounters(const ZRKeyValueStore& store, GameDataPeriodicChallengeBase& event);

    std::optional<Registry> m_periodicChallengesDict;  // none before the first reply
    DateTime m_nextChallengeCollectionLastRefreshTime = DateTime::UnixEpoch();
    Signal<> m_periodicChallengesHaveBeenRefreshed;
};
