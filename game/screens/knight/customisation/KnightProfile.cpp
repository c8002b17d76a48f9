/*
 * Builds a viewable profile of a knight from a server reply, and adds up the local player's career
 * into the same set of numbers. The constructor does the work in order: it reads the reply, swaps
 * in local data if the profile is the player's own, looks for a matching friend, and last works
 * out the player stats. The string getters then format what it stored. Serialise and Deserialise
 * share one list of keys, so both directions agree.
 */
#include "game/screens/knight/customisation/KnightProfile.h"

#include "engine/math/Math.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/items/knight/KnightState.h"
#include "game/online/facade/BackEnd.h"

// The stats parameter is a template so that the same list serves a const object when writing and a
// mutable one when reading. Changing a key here changes what is sent and what is looked up alike.
void KnightProfileStats::VisitKeys(auto& stats, const auto& visit) {
    visit("patrolMedals", stats.m_NumPatrolMedals);
    visit("campaignMedals", stats.m_NumCampaignMedals);
    visit("missionsCompleted", stats.m_NumMissionsCompleted);
    visit("totalMissions", stats.m_TotalMissions);
    visit("totalScore", stats.m_TotalScore);
    visit("dailyEventsEntered", stats.m_NumDailyEventsEntered);
    visit("deaths", stats.m_NumDeaths);
    visit("ulveksKilled", stats.m_NumUlveksKilled);
    visit("zovovKilled", stats.m_NumZovovKilled);
}

// Everything is reset first, because the mission loop adds to its totals and a second call would
// otherwise count twice.
void KnightProfileStats::PopulateForLocalPlayer() {
    *this = {};
    const GameData& data = GameData::GetInstance();
    for (const GameDataChallenge* mission : GameDataUnlocking::GetCampaignMissions()) {
        ++m_TotalMissions;
        // One star is enough to count as completed; a mission without stars still adds to the
        // total and brings its best score.
        if (mission->GetBestStars() > 0) ++m_NumMissionsCompleted;
        m_TotalScore += mission->GetBestScore();
    }
    m_NumPatrolMedals = data.GetPlayerData().GetNumPatrolMedals();
    m_NumCampaignMedals = GameDataUnlocking::GetCurrentTotalStars();

    const GameDataStatTracker& career = data.GetStatTracker();
    m_NumDailyEventsEntered = Math::TruncateToInt(career.GetValue("DailyChallengesEntered"));
    m_NumDeaths = Math::TruncateToInt(career.GetValue("PlayerDeaths"));
    m_NumUlveksKilled = Math::TruncateToInt(career.GetTotalCountContaining("Ulvek", "Kill"));
    m_NumZovovKilled = Math::TruncateToInt(career.GetTotalCountContaining("Zovov", "Kill"));
}

void KnightProfileStats::Serialise(NRequestData& data) const {
    VisitKeys(*this, [&](const char* key, int value) { data.AddNumber(key, value); });
}

void KnightProfileStats::Deserialise(const NData& data) {
    // Every field is assigned, so nothing from before the call survives, even where the reply
    // lacks a key.
    VisitKeys(*this, [&](const char* key, int& value) { value = GetIntFromJson(data, "BaseData", key, 0); });
}

KnightProfile::KnightProfile(std::shared_ptr<KnightState> knightState, const KnightProfileStats& stats,
                             const NData& reply)
    : m_profileKnightState(std::move(knightState)), m_profileKnightStats(stats) {
    // Day, month and year as eight digits without separators, so the stored times are exact only
    // to the day.
    constexpr std::string_view kDay = "ddMMyyyy";
    m_viewCount = GetIntWithDefault(reply, "numViews", 1);
    m_lastUpdated = DateTime::ParseExact(GetStringWithDefault(reply, "lastOnline", ""), kDay);
    m_lastViewed = DateTime::ParseExact(GetStringWithDefault(reply, "lastView", ""), kDay);
    m_lastViewedDisplayName = GetStringWithDefault(reply, "lastViewBy", "");
    m_lastViewedUID = GetStringWithDefault(reply, "lastViewByPlayerId", "");
    m_playerId = GetStringWithDefault(reply, "playerId", "");
    m_displayName = GetStringWithDefault(reply, "playerDisplayName", "");

    const BackEnd* backEnd = BackEnd::GetInstance();
    // Without a back end no profile counts as the player's own, and the data passed in is kept.
    m_isLocalPlayer = backEnd && m_playerId == backEnd->NakamaUserID();
    if (m_isLocalPlayer) {
        // Writes into the state object that the caller passed in, so others who share that pointer
        // see the change as well.
        m_profileKnightState->CopyFrom(*GameData::GetInstance().GetMainKnightState());
        m_profileKnightStats.PopulateForLocalPlayer();
    }

    const BackEndFriend* known = backEnd ? backEnd->GetFriends().GetFriendByUserID(m_playerId) : nullptr;
    // The friend is copied, so the profile doesn't depend on the friend list keeping its entry.
    if (known) m_friend = *known;
    m_accountName = m_displayName;
    // A friend can only have been found through the back end, so backEnd isn't null here. For a
    // player who isn't in the list the social name stays empty.
    if (m_friend)
        m_socialName = m_friend->bIsLocalPlayer ? backEnd->GetPlayerSocialName(false) : m_friend->GetSocialName();
    // Has to follow the copy above, so that the stats of one's own knight are those of its present
    // state.
    m_profileKnightState->CalcStats(m_playerStats);
}

std::string KnightProfile::GetLastOnlineString() const {
    if (!m_lastUpdated) return {};
    return GameText::Get("STR_KNIGHT_PROFILE_LAST_ONLINE") + " " + GetLastOnlineDate();
}

std::string KnightProfile::GetViewCountString() const {
    const ZRLanguage language = ZRLanguages::GetCurrentLanguage();
    // The label below is plain English text and not a text id, hence the check of the language.
    if (!m_lastUpdated || (language != ZRLanguage::en_GB && language != ZRLanguage::en_US)) return {};
    return "Profile Views: " + std::to_string(m_viewCount);
}

std::string KnightProfile::GetLastOnlineDate() const {
    return m_lastUpdated ? Culture::ToString(*m_lastUpdated, "d") : "";
}
