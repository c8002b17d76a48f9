#pragma once

#include <memory>
#include <optional>
#include <string>

#include "game/foundation/data/DateTime.h"
#include "game/items/PlayerStats.h"
#include "game/online/facade/BackEndFriend.h"
#include "game/online/transport/NRequestData.h"

class KnightState;

// What a player's career comes to, as other players see it.
class KnightProfileStats : public NDataHelper {
public:
    void PopulateForLocalPlayer();
    void Serialise(NRequestData& data) const;
    void Deserialise(const NData& data);  // 0 for what is missing or unreadable

    int m_NumPatrolMedals = 0;
    int m_NumCampaignMedals = 0;  // stars
    int m_NumMissionsCompleted = 0;
    int m_TotalMissions = 0;
    int m_TotalScore = 0;
    int m_NumDailyEventsEntered = 0;
    int m_NumDeaths = 0;
    int m_NumUlveksKilled = 0;
    int m_NumZovovKilled = 0;

private:
    static void VisitKeys(auto& stats, const auto& visit);
};

// A player's knight as the server sends it. One's own always shows what it is like now.
class KnightProfile : public NDataHelper {
public:
    KnightProfile(std::shared_ptr<KnightState> knightState, const KnightProfileStats& stats, const NData& reply);

    const std::string& GetAccountName() const { return m_accountName; }  // as typed, as is the next
    const std::string& GetSocialName() const { return m_socialName; }
    const std::shared_ptr<KnightState>& GetKnightState() const { return m_profileKnightState; }
    const KnightProfileStats& GetProfileStats() const { return m_profileKnightStats; }
    const BackEndFriend* GetFriend() const { return m_friend ? &*m_friend : nullptr; }
    const PlayerStats& GetPlayerStats() const { return m_playerStats; }
    bool IsLocalPlayer() const { return m_isLocalPlayer; }

    // For the player to read. Empty without a date.
    std::string GetLastOnlineString() const;
    std::string GetViewCountString() const;  // also empty unless the language is English
    std::string GetLastOnlineDate() const;

private:
    std::shared_ptr<KnightState> m_profileKnightState;
    KnightProfileStats m_profileKnightStats;
    int m_viewCount;
    std::optional<DateTime> m_lastUpdated;  // when its owner was last online
    std::optional<DateTime> m_lastViewed;
    std::string m_lastViewedDisplayName, m_lastViewedUID;  // of who viewed it then
    std::string m_playerId, m_displayName;
    bool m_isLocalPlayer;
    std::optional<BackEndFriend> m_friend;
    std::string m_accountName;
    std::string m_socialName;
    PlayerStats m_playerStats;
};
