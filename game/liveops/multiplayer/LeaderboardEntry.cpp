#include "game/liveops/multiplayer/LeaderboardEntry.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/liveops/multiplayer/LeaderboardPanel.h"
#include "game/online/calls/LeaderboardReplies.h"
#include "game/ui/screens/UINavButton.h"

void LeaderboardEntry::Describe(Fields<LeaderboardEntry>& f) {
    f.Base<Component>();
    FIELD(m_rank).Required();
    FIELD(m_playerName).Required();
    FIELD(m_level).Required();
    FIELD(m_gearRating).Required();
    FIELD(m_score).Required();
    FIELD(m_levelFrame).Required();
    FIELD(m_image).Required();
    FIELD(m_background).Required();
    FIELD(m_highlight).Required();
    FIELD(m_bgCol0);
    FIELD(m_bgCol1);
    FIELD(m_whiteCol);
    FIELD(m_invertedTextCol);
    FIELD(m_standardTexCol);
    FIELD(m_standardNameCol);
    FIELD(m_yellowTexCol);
    FIELD(m_button).Required();
    FIELD(m_leaderboard);
    OPERATION(OnRowTapped);
}

void LeaderboardEntry::Init(const LeaderboardUser& user, bool allowViewKnightProfile) {
    m_playerID = user.strUID;
    m_score->SetText(Culture::Format("{0:n0}", user.iScore));
    m_rank->SetText(Culture::Format("#{0:n0}", user.iRank));
    m_playerName->SetPlainText(user.strDisplayName);
    m_button->SetInteractable(allowViewKnightProfile);
    m_image->Object().SetActive(user.texAvatar != nullptr);
    if (user.texAvatar) m_image->SetTexture(user.texAvatar);
    ShowStanding(user);
    Colour(user);
}

void LeaderboardEntry::ShowStanding(const LeaderboardUser& user) {
    constexpr int kLevelsBeyondTheCap = 10;  // of a newer version's players; what lies higher is no level
    const int cap = GameDataLevelling::GetPlayerLevelCap();
    const int highest = cap + kLevelsBeyondTheCap;
    const int level = user.iLevel > highest ? cap : std::clamp(user.iLevel, 0, highest);
    m_levelFrame->SetActive(level > 0);
    m_level->SetText(std::to_string(level));
    m_gearRating->Object().SetActive(user.iGearRating > 0);
    m_gearRating->SetText(GameText::GetGearScoreString(user.iGearRating));
}

void LeaderboardEntry::Colour(const LeaderboardUser& user) {
    const bool own = user.bIsLocalPlayer;
    m_background->SetColor(own ? m_whiteCol : user.iRank % 2 != 0 ? m_bgCol0 : m_bgCol1);
    m_score->SetColor(own ? m_invertedTextCol : m_standardTexCol);
    m_playerName->SetColor(own ? m_invertedTextCol : m_standardNameCol);
    m_rank->SetColor(own ? m_invertedTextCol : m_yellowTexCol);
    m_highlight->Object().SetActive(own);
}

void LeaderboardEntry::OnRowTapped() {
    if (m_leaderboard) m_leaderboard->OnEntryTapped(m_playerID);
}
